/*
 * Reads the balance from the player and turns changes into a CoinsEvent: CREDIT for a difference,
 * BALANCE for a new total.
 */
#include "slots/room/RoomPurse.h"

#include "slots/core/PlayerEvents.h"

namespace zumo {

std::int64_t RoomPurse::content() const { return _player->coins(); }

void RoomPurse::add(CallPlace call, std::int64_t amount) { dispatch<CoinsEvent>(CoinsEvent::CREDIT, call, amount); }

void RoomPurse::set(CallPlace call, std::int64_t amount) { dispatch<CoinsEvent>(CoinsEvent::BALANCE, call, amount); }

} // namespace zumo
