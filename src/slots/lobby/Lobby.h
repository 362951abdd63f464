#pragma once

namespace zumo {

class Context;

/// Where the player chooses his machine: rows of tiles, one row a lobby.
void installLobby(Context& context);

} // namespace zumo
