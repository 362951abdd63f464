#pragma once

#include "server/core/Call.h"

namespace zumo::server {

/// The room that a call names, if its player may be there.
const Room& roomOf(const Call& call);

/// Whether a win gets a show of its own. Smaller ones have graded sounds.
void sizeWin(Value& answer, std::int64_t win, std::int64_t bet);

/// Adds what a free play, or the bonus game that it led to, has won. Who has won nothing with all of them is consoled.
/// `goesOn`: a bonus game follows. What it comes to is for the answer's "inventory".
Value countFreePlay(Call& call, FreePlayRun& run, std::int64_t won, const Bet& bet, bool goesOn);

} // namespace zumo::server
