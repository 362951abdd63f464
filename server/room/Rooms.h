#pragma once

#include "server/core/Call.h"

namespace zumo::server {

/// The room that a call names, if its player may be there.
const Room& roomOf(const Call& call);

/// Whether a win gets a show of its own. Smaller ones have graded sounds.
void sizeWin(Value& answer, std::int64_t win, std::int64_t bet);

} // namespace zumo::server
