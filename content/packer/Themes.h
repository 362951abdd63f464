#pragma once

#include "content/packer/Machine.h"

namespace zumo::packer {

/// All machines, in the order of their files' names. What is right in one theme can be wrong beside the others or in
/// the client: an id that another machine has, or a bonus game that nobody plays there, so that its win never comes.
std::vector<Machine> readMachines(const std::filesystem::path& content);

} // namespace zumo::packer
