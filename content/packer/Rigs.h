#pragma once

#include "content/packer/Art.h"

#include <functional>

namespace zumo::packer {

/// Where a part of a rig is at one moment. Design units, y downwards, degrees clockwise.
struct Pose {
    static constexpr double cell = 164, middle = cell / 2;
    double x = middle, y = middle, turn = 0, wide = 1, tall = 1, alpha = 1;
};
struct Part {
    int file;
    std::function<Pose(double)> at; ///< by the share of the time that has passed
};
struct RigAnimation {
    std::string name;
    int milliseconds;
    std::vector<Part> parts;
    int piece = 60; ///< milliseconds between two moments
};

/// A skeletal file whose parts move without bones. Their curves are cut into short straight pieces. `size` moves the
/// parts together, as their pictures shrink by themselves.
Value rig(const std::vector<std::string>& files, const std::vector<RigAnimation>& animations, double size = 1);

/// Swells and falls `times` times.
double waves(double t, int times);
/// Pieces that fly out of a cell's middle, each its own way, and fall by `weight`.
void scatter(std::vector<Part>& parts, int file, int count, double reach, double weight, double begin = 0);
/// Shines up and is gone.
Part flash(int file);

/// The rigs of symbols that the player taps. Each names its pieces, in a folder of the machine's own.
std::vector<std::pair<std::string, Value>> tappedRigs();
/// Her who turns the big wheel.
Value wheelLady();

} // namespace zumo::packer
