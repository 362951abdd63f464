#pragma once

#include "content/packer/Machine.h"
#include "content/packer/Pack.h"

namespace zumo::packer {

// What the packer draws and plays, a job each. Names and sizes are those that the client's views ask for.

void makeMachine(Product& product, const Machine& machine);  ///< symbols, scenery, tile and loading pictures, paytable
void makeLobby(Product& product, const fs::path& content);   ///< background, tiles, tabs, friends ladder
void makeTopBar(Product& product);                           ///< the bar over lobby and machines, and loading bars
void makeConsole(Product& product);                          ///< the buttons under the reels
void makeWins(Product& product);                             ///< big and mega win, coins, sparkles
void makeBuiltin(Product& product, const fs::path& content); ///< splash picture, preloader, generic dialog, particles
void makeDialogs(Product& product, const fs::path& content);
void makeRigs(Product& product);
void makeSounds(Product& product, const fs::path& content, const std::string& file);
void makePaytable(Product& product, const Machine& machine, const fs::path& content);
void makeMachineSounds(Product& product, const Machine& machine);

} // namespace zumo::packer
