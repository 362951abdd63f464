#pragma once

#include "content/packer/Machine.h"

namespace zumo::packer {

/// settings/game.json. What would cost somebody coins, or lead nowhere, is refused with its line: an amount with a
/// comma in it, a product that stands for two packs, a tournament on no machine, a word that nobody reads.
Value readGame(const std::filesystem::path& content, const std::vector<Machine>& machines);
/// Fails where a screen names a picture that is not among what was `painted`, by its names.
void refuseUnpainted(const std::filesystem::path& content, const Value& painted);
/// What one of its lists says of this machine, or missing.
const Value& entryOf(const Value& list, const Machine& machine);

} // namespace zumo::packer
