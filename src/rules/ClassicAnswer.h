#pragma once

#include "runtime/core/Value.h"

namespace zumo {

/// The game plays all its rooms in one language, that of the newer machines; answers about a classic room come in
/// another. Both say the same: the server turns its own into classic ones, and the game turns them back.
///
/// What a board shows, which newer rooms know from their strips, stands in `board`: symbol ids by reel and row. So it
/// does in each of the `winning_objects`.
namespace classic {

/// What a machine answers when it is loaded.
Value loadFrom(const Value& newer);
Value newerLoadFrom(const Value& classic);

/// Whether a win, or a pending game, is that of a reel wheel. It turns beside the reels, and no game begins with it.
bool isWheel(const Value& game);

/// What it answers to a spin. `wild` is the id of its wild symbol, if it has one.
Value spinFrom(const Value& newer, std::string_view wild);

/// What that answer doesn't say of itself.
struct Played {
    bool cascades = false; ///< symbols fall in that room instead of turning
    bool isFree = false;   ///< it is a free spin of a bonus game
};
Value newerSpinFrom(const Value& classic, const Played& spin = {});

} // namespace classic
} // namespace zumo
