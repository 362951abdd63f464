#pragma once

#include "runtime/vector/Clip.h"
#include "runtime/vector/Drawing.h"
#include "runtime/vector/TextField.h"

namespace zumo::vec {

/// A text of an art file.
struct ArtText {
    std::string content;
    TextStyle style;
    TextField::Gradient gradient;
    Rectangle box; ///< its place is in the node's matrix
    Align vertical = Align::start;
    bool autoSize = true;
    bool wrap = false;
    bool fit = false;
    int longestInput = 0;
};

/// What an art file says of one object: a clip, or a text, a drawing or a box of one colour.
struct ArtNode {
    std::string name;
    Matrix matrix;
    double alpha = 1;
    bool visible = true;
    std::vector<Filter> filters;
    std::unique_ptr<ArtNode> mask;

    // Its part in the timeline around it.
    Clip::Frames frames;
    std::vector<Clip::Key> keys;

    std::string partLabels;

    std::optional<ArtText> text;
    Ref<DrawingPart> drawing;
    std::string drawingId;
    Softness softness;
    std::optional<Rectangle> plain;
    std::optional<Rectangle> box;
    Color boxColor = 0;
    double boxAlpha = 1;

    // A clip.
    enum class Play { no, loop, once };
    std::vector<ArtNode> children;
    int frameCount = 1;
    std::vector<std::pair<std::string, int>> labels;
    double frameRate = 30;
    Play play = Play::no;
    bool button = false;
    std::optional<Point> origin;
    bool originInCenter = false;
};

struct ArtDocument {
    ArtNode root;
    double width = 0, height = 0;
};

/// Takes an SVG apart: live things become nodes, and all that lies between them becomes drawings.
/// Throws std::runtime_error when the text is no SVG or is far too large.
ArtDocument readArt(std::string_view svg);

} // namespace zumo::vec
