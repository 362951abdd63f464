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

/// What it answers to a spin. `wild` is the id of its wild symbol, if it has one.
Value spinFrom(const Value& newer, std::string_view wild);
Value newerSpinFrom(const Value& classic);

} // namespace classic
} // namespace zumo
