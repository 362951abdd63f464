#pragma once

#include "content/packer/Pack.h"

namespace zumo::packer {

/// What the lobby and its dialogs show of tournaments.
void makeTournaments(Product& product, const fs::path& content);

} // namespace zumo::packer
