#pragma once

#include "server/core/Call.h"

namespace zumo::server {

/// The room that a call names, if its player may be there.
const Room& roomOf(const Call& call);

/// A machine as its player finds it.
struct Loaded {
    Value answer; ///< to "Game.machineLoad"; other calls may say the same in other words
    const Room& room;
    Seat seat;
    Value bonus; ///< the one whose free spins are played next, or missing
};
/// The machine that the call names. With `social_game_id` it is the one on which the room's rounds are played: it has a
/// seat of its own, and free plays, events and owed bonus games are no matter of the answer.
Loaded loadMachine(Call& call);

/// What a spin has come to.
struct Played {
    Value answer; ///< to "Game.machineSpin"
    const Room& room;
    std::string_view purpose;   ///< of the seat
    std::unique_ptr<Seat> seat; ///< the spin's
    Spin spin;
};
/// Plays the spin that the call asks for, and settles it. `social_game_id` means the same as above.
Played spinMachine(Call& call);

/// The place of the bonus that a call is about, among those that are owed to its player; their count when there is
/// none.
std::size_t placeOfBonus(const Call& call, const Seat& seat);

/// He has got a bonus game. Notes with it what it needs until it is paid: the seat that won it, and its worth for the
/// day on which the machine knows it no more.
void noteOwed(Call& call, const Room& room, const Seat& seat, Value bonus, std::string_view purpose = {});

/// Whether a win gets a show of its own. Smaller ones have graded sounds.
void sizeWin(Value& answer, std::int64_t win, std::int64_t bet);

} // namespace zumo::server
