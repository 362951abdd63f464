#pragma once

#include "content/packer/Machine.h"
#include "content/packer/Pack.h"

namespace zumo::packer {

/// Puts together what the jobs left: game settings and room settings for each layout, messages, and the game server's
/// files.
void writeSettings(Workshop& workshop, const std::vector<Machine>& machines, const std::map<std::string, Value>& notes,
                   const std::vector<Layout>& layouts);

/// Of the line with this number - 1.
const char* lineColour(std::size_t line);

/// Sound ids that belong to one machine: "S_10101" and so on.
std::string roomSound(const Machine& machine, int number);

} // namespace zumo::packer
