#pragma once

#include "content/packer/Machine.h"
#include "server/machine/Returns.h"

#include <functional>

namespace zumo::packer {

constexpr auto lineTemplate = "lines_20";

/// A machine as the game server plays it.
Value serverMachine(const Machine& machine);
/// The lines of a square of nine reels, which are counted column by column from the top.
const std::vector<std::array<int, 3>>& boxLines();
/// The same for high bets, made from that.
Value highRollerTable(const Machine& machine, const Value& file);
inline std::string classicId(const Machine& machine) { return "8" + machine.id; }
/// The same as it was played earlier; `classic` is an entry of settings/game.json.
Value classicTable(const Machine& machine, const Value& file, const Value& classic);
inline std::string tournamentId(const Machine& machine) { return "7" + machine.id; }
/// The same machine for contests; `tournament` is an entry of settings/game.json.
Value tournamentTable(const Machine& machine, const Value& file, const Value& tournament);

/// A bonus comes once in so many spins. Where players begin, the first one should not keep them waiting.
constexpr double mostSpinsPerBonus = 150;
inline double leastSpinsPerBonus(const Machine& machine) { return machine.unlockLevel <= 3 ? 40 : 80; }

constexpr int measuredSpins = 5'000'000;
/// What it gives back in so many spins. Too much, too little, and a bonus that nobody meets are mistakes in its theme.
server::Returns returnsOf(const Machine& machine, int spins = measuredSpins);

/// Strips with which the machine returns what it should, as its theme has to say them: its own, changed symbol by
/// symbol, or new ones when it has none. Fails when there are none for its pays and its bonus games. It takes minutes,
/// and `tell` hears meanwhile how near it is.
std::string findStrips(Machine machine, const std::function<void(const std::string&)>& tell);

} // namespace zumo::packer
