#pragma once

#include "content/packer/Outline.h"
#include "content/packer/paint/Effects.h"

namespace zumo::packer {

/// Where the reels stand on the stage of 1280 x 800.
constexpr double reelsX = 213, reelsY = 144, cell = 164, gap = 9, reelsWidth = 5 * cell + 4 * gap,
                 reelsHeight = 3 * cell;

/// What a machine is built of:
///
///     frame METAL COLOUR [TRIM [EMOJI]]
///
/// METAL is gold, silver, bronze or coral; the colour is that of the reels' glass; the trim runs along the frame:
/// lamps, frieze, pearls or vine. The figure sits on its upper corners.
struct Frame {
    enum class Trim { lamps, frieze, pearls, vine };

    const paint::Material* metal;
    paint::Colour glass;
    Trim trim = Trim::lamps;
    std::string figure;

    explicit Frame(const Outline& theme);
};

/// Puts the frame with its empty reels before the scene, and the machine's name on it.
void frameReels(paint::Pen& pen, const paint::Picture& scene, const Frame& frame, const std::string& name,
                double scale);

} // namespace zumo::packer
