#pragma once

#include "content/packer/Machine.h"
#include "content/packer/paint/Shapes.h"

namespace zumo::packer {

/// Where the reels stand on the stage of 1280 x 800. More rows make smaller cells.
constexpr double reelsY = 144, reelsHeight = 492, gap = 9;
struct ReelArea {
    explicit ReelArea(int rows) : cell(reelsHeight / rows) {}

    double cell, width = reelCount * cell + (reelCount - 1) * gap, x = 641 - width / 2;

    double reelX(int reel) const { return x + reel * (cell + gap); }
};

/// What a machine is built of:
///
///     frame METAL COLOUR [TRIM [EMOJI]]
///
/// METAL is gold, silver, bronze, coral, wood, ebony or lacquer; the colour is that of the reels' glass; the trim runs
/// along the frame: lamps, frieze, pearls, vine, rope, airmail or pennants. The figure sits on its upper corners.
///
///     lettering FACE [METAL|COLOUR]
///
/// is how its name is written, there and in the lobby: with a face that Scenery.h lists, of gold, silver, bronze, coral
/// or coloured enamel; swinging gold when the line is left out.
struct Frame {
    enum class Trim { lamps, frieze, pearls, vine, rope, airmail, pennants };

    const paint::Material* metal;
    paint::Colour glass;
    Trim trim = Trim::lamps;
    std::string figure;
    paint::Font face = paint::fonts::script;
    paint::Material letters = paint::gold;

    explicit Frame(const Outline& theme);
};

/// Puts the frame with its empty reels before the scene, and the machine's name on it.
void frameReels(paint::Pen& pen, const paint::Picture& scene, const Frame& frame, const Machine& machine, double scale);

/// What the machine's dialogs are written on: a frame of the same make before its world, with two of its symbols at the
/// sides. And a title on a plate, to hang on the upper edge.
paint::Picture framedBoard(const paint::Picture& scene, const Frame& frame, const Machine& machine, double scale);
paint::Picture framedTitle(const std::string& text, const Frame& frame, double scale);

} // namespace zumo::packer
