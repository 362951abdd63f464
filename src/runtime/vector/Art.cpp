/*
 * Makes display trees out of timeline art. The constructor parses the SVG once into a document,
 * and each create() walks that document with a new Builder, so the trees share the drawings of the
 * nodes but no display objects. read() wraps the constructor and puts a built-in board in the
 * place of a file that fails.
 */
#include "runtime/vector/Art.h"

#include "runtime/core/Log.h"
#include "runtime/vector/ArtReader.h"
#include "runtime/vector/Drawing.h"
#include "runtime/vector/Shape.h"

namespace zumo::vec {

namespace {

/// Builds one tree. Parts that nobody named get the names that code knows to pass over.
class Builder {
public:
    Ref<DisplayObject> build(const ArtNode& node) {
        Point origin;
        auto object = make(node, origin);
        // With an origin of (10, 20) buildClip moves the children by (-10, -20) and this moves the
        // clip by (10, 20): the picture stays where it was, but the clip now turns and scales
        // about that point.
        object->setMatrix(node.matrix * Matrix{1, 0, 0, 1, origin.x, origin.y});
        object->setAlpha(node.alpha);
        object->setVisible(node.visible);
        // The parts of a clip are built first, so they get lower numbers than the clip itself.
        object->setName(node.name.empty() ? fmt::format("instance{}", ++_unnamed) : node.name);
        if (!node.filters.empty()) object->setFilters(node.filters);
        if (node.mask) {
            auto mask = build(*node.mask);
            // The mask is drawn in the coordinates the children had before the origin moved them,
            // so it has to move with them.
            mask->setPosition(-origin.x, -origin.y);
            object->setMask(mask);
        }
        return object;
    }

    /// `origin`: where the clip's own place is in the file's coordinates.
    Ref<Clip> buildClip(const ArtNode& node, Point& origin) {
        auto clip = zumo::make<Clip>();
        for (auto& child : node.children) clip->addChild(build(child));
        if (node.origin) {
            // The centre can be measured only now that all children are in the clip.
            origin = node.originInCenter ? clip->localBounds().center() : *node.origin;
            for (auto& child : clip->children()) child->setPosition(child->x() - origin.x, child->y() - origin.y);
        }
        clip->setTimeline(node.frameCount, node.labels);
        // The children were added in the order of the nodes, so one index fits both.
        for (std::size_t i = 0; i < node.children.size(); ++i)
            if (auto& part = node.children[i]; !part.frames.empty() || !part.keys.empty())
                clip->addPart(clip->children()[i], part.frames, part.keys);
        clip->setFrameRate(node.frameRate);
        clip->setLooping(node.play != ArtNode::Play::once);
        if (node.play != ArtNode::Play::no) clip->setAutoPlay(true);
        if (node.button) {
            clip->setButtonMode(true);
            clip->setMouseChildren(false);
            clip->setEnabled(true);
        }
        return clip;
    }

private:
    // Only a clip changes `origin`; for a text, a drawing or a box it stays as build() made it.
    Ref<DisplayObject> make(const ArtNode& node, Point& origin) {
        if (node.text) return buildText(*node.text);
        if (node.drawing) return zumo::make<Drawing>(node.drawing);
        if (node.box) return zumo::make<Shape>(*node.box, node.boxColor, node.boxAlpha);
        return buildClip(node, origin);
    }

    static Ref<DisplayObject> buildText(const ArtText& text) {
        auto field = zumo::make<TextField>(text.box.width, text.box.height, text.content, text.style);
        field->setAlign(text.style.align, text.vertical);
        field->setGradient(text.gradient);
        field->setWrap(text.wrap);
        field->setFit(text.fit);
        if (text.autoSize) field->setAutoSize(text.style.align);
        if (text.longestInput > 0) field->setInput(text.longestInput);
        return field;
    }

    int _unnamed = 0;
};

constexpr std::string_view standIn =
    R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300"><g data-name="broken">
    <path d="M5 5h390v290h-390zL395 295M395 5L5 295" fill="#d81b99" stroke="#fff" stroke-width="10"/></g></svg>)";

} // namespace

Art::Art(std::string_view svg, std::string_view name) {
    try {
        _document = std::make_unique<ArtDocument>(readArt(svg));
    } catch (const std::exception& error) {
        // The name goes in front, so that the log tells which file is broken.
        throw std::runtime_error(fmt::format("{}: {}", name, error.what()));
    }
}

Art::~Art() = default;

Ref<Art> Art::read(std::string_view svg, std::string_view name) {
    Ref<Art> art;
    if (!log::guarded("Art", [&] { art = make<Art>(svg, name); })) art = make<Art>(standIn, "stand-in");
    return art;
}

Ref<Clip> Art::create() const {
    Point origin;
    return Builder().buildClip(_document->root, origin);
}
Ref<Clip> Art::create(std::string_view child) const {
    // Looks only at the direct children of the root and takes the first of that name. Unlike the
    // root clip, it keeps the place, name and effects it has in the file.
    for (auto& node : _document->root.children)
        if (node.name == child) return cast<Clip>(Builder().build(node));
    return nullptr;
}
double Art::width() const { return _document->width; }
double Art::height() const { return _document->height; }

} // namespace zumo::vec
