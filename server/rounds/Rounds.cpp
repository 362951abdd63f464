/*
 * Takes the rounds of each room from rest through the question, the countdown and the play back to
 * rest. A player's spin starts the question and `onAnswer` admits those who want to play, while
 * `passSecond` moves every round on by the clock and in the end pays the shares. During play a
 * spin is first noted under a number, and counts when the client reports that number or when time
 * is up. Most changes are made to a deep copy of the round, which `put` stores through `whenTold`.
 */
#include "server/rounds/Rounds.h"

#include "server/core/Tick.h"
#include "server/friends/People.h"
#include "server/friends/Regulars.h"
#include "server/room/Rooms.h"
#include "server/socket/Messages.h"

namespace zumo::server {

namespace {
// A round lasts at most 8 + 3 + 90 = 101 seconds from the question to the end of play, unless
// `leave` moves its end. `nextTry` replaces `betweenRounds` when nobody wanted to take part.
constexpr std::int64_t betweenRounds = 3 * 60, nextTry = 60, timeToAnswer = 8, welcome = 3, countdown = 3,
                       playTime = 90; // seconds

// Gives an empty value, not an error, where the machine is unknown. It is static because a
// reference to it is returned.
const Value& roundsOf(const Services& services, const socket::Room& room) {
    static const Value none;
    auto* machine = services.content.room(room.group);
    return machine ? machine->settings["rounds"] : none;
}

std::unique_ptr<RoundGame> newGame(const Value& settings, Dice& dice) {
    constexpr std::pair<std::string_view, std::unique_ptr<RoundGame> (*)(const Value&, Dice&)> games[] = {
        {"race", race}, {"clams", clams}};
    for (auto& [name, make] : games)
        if (text(settings["game"]) == name) return make(settings, dice);
    // `announce` calls this before it changes anything else, so an unknown name leaves the round
    // at rest.
    throw DataError("there are no rounds of " + text(settings["game"]));
}

/// The house keeps company: regulars without a machine come to this one until there are enough of them.
void seatRegulars(Services& services, const socket::Room& room, const RoundGame& game) {
    const auto now = services.seconds();
    auto there = std::ranges::count_if(peopleIn(services, room),
                                       [&](auto& person) { return services.regulars.find(person.id) != nullptr; });
    auto& regulars = services.regulars.all();
    // Each regular is looked at once at most, so there may be fewer than wanted in the end if the
    // others are busy.
    for (std::size_t i = 0; i < regulars.size() && there < static_cast<std::ptrdiff_t>(game.regulars()); ++i) {
        // The place to begin moves on every minute, so that it isn't always the same ones who
        // come: with 10 regulars, minute 27 begins at index 7.
        auto& regular = regulars[(static_cast<std::size_t>(now / 60) + i) % regulars.size()];
        if (!personOf(services, regular.id)->room.empty()) continue;
        // For 3 + 90 + 60 = 153 seconds, which is a minute longer than the countdown and the play.
        services.regulars.seat(regular.id, room.group, now + countdown + playTime + nextTry);
        ++there;
    }
}

// Whether the house's part counts for him is settled here, on admission, and holds for the whole
// round.
Participant participant(const Services& services, const Player& player) {
    const auto person = *personOf(services, player.id);
    return {.id = player.id,
            .name = person.name,
            .picture = person.picture,
            .isWithHouse = player.rounds.areWithHouse(services.seconds())};
}

// `say` makes a message for each player by himself, as pots, teams and shares depend on who hears
// of them. Regulars have nobody to tell.
template<class Say>
void tellEach(Services& services, const RoundGame& game, Say say) {
    for (auto& one : game.participants())
        if (!one.isRegular) services.online.tellPlayer(one.id, say(one));
}
} // namespace

// Negative numbers become 0, and what an int can't hold becomes its maximum: 3000000000 is told as
// 2147483647.
int counted(std::int64_t number) {
    return static_cast<int>(std::clamp<std::int64_t>(number, 0, std::numeric_limits<int>::max()));
}

// The pointer leads into the vector, so it doesn't outlive the next `admit`.
Participant* RoundGame::find(const PlayerId& id) {
    auto found = std::ranges::find(_participants, id, &Participant::id);
    return found == _participants.end() ? nullptr : &*found;
}

// Goes by the room he is in now, whether he takes part or not; null if he is in none, or in one
// without rounds.
const Rounds::Round* Rounds::roundAround(const Services& services, const PlayerId& player) const {
    auto room = services.online.roomOf(player);
    auto found = room ? _rounds.find(room->id) : _rounds.end();
    return found == _rounds.end() ? nullptr : &found->second;
}

/// He may have left its room in the meantime.
const Rounds::Round* Rounds::roundOf(const PlayerId& participant) const {
    for (auto& [id, round] : _rounds)
        if (round.game && round.game->find(participant)) return &round;
    return nullptr;
}

Rounds::Round Rounds::copyOf(const Round& round) {
    auto copy = round;
    // Copying a `Round` copies just the pointer to its game. Without a game of its own, counting
    // in the copy would change the stored round at once.
    if (copy.game) copy.game = copy.game->copy();
    return copy;
}

// The stored round stays as it was until the callback runs. Whatever throws before this call
// leaves no half-made change behind.
void Rounds::put(Services& services, Round round) {
    services.online.whenTold([this, round = std::move(round)] { _rounds[round.room.id] = round; });
}

void Rounds::onSpin(Call& call, Played& played) {
    auto& [services, request, player, staged] = call;
    auto* found = roundAround(services, player.id);
    auto& spin = played.spin;
    // Only paid spins at the machine of the room he is in matter here.
    if (!found || found->room.group != played.room.id || spin.isFree() || !player.pace.counts()) return;
    auto round = copyOf(*found);
    // What is celebrated for long would keep its player from taking part.
    const bool isShort =
        spin.started.empty() && !truthy(played.answer["isBigWin"]) && !truthy(played.answer["isMegaWin"]);
    // The clock alone doesn't start a round: once the rest is over, it takes a spin to do so.
    if (round.state == State::rest && services.seconds() >= round.until && isShort)
        announce(services, round, *personOf(services, player.id));
    // `announce` has set another state, so the spin that starts a round is not counted in it.
    if (round.state == State::play && truthy(request["social_game_id"]) && round.game->find(player.id))
        note(call, played, round);
    put(services, std::move(round));
}

void Rounds::note(Call& call, Played& played, Round& round) {
    const auto spin = noteOf(call, played, round);
    // The numbers run on through all rooms and rounds, so a late report can't hit a spin of a
    // later round. The counter isn't part of the copy: a number is used up even if the copy is
    // never stored.
    round.notes[++_lastNote] = {call.player.id, spin};
    auto told = Value::record(
        {{"totalBet", spin.stake}, {"totalWin", spin.won}, {"data_encrypted", std::to_string(_lastNote)}});
    if (round.game->hasSymbols()) told.set("social_symbol_count", spin.symbols);
    played.answer.set("sfs_data", told);
}

/// Each cell in sight may have something to collect on it.
RoundSpin Rounds::noteOf(Call& call, Played& played, const Round& round) {
    constexpr std::size_t cellsForOne = 6;
    RoundSpin note{.stake = played.spin.bet.total(), .won = played.spin.won};
    if (!round.game->hasSymbols()) return note;
    // Taken for its shape only; every cell is overwritten with 1 or 0 below.
    auto cells = played.room.rules->machine().listOf(played.spin.landings.front().board);
    for (std::size_t reel = 0; reel < cells.size(); ++reel)
        for (std::size_t row = 0; row < cells[reel].size(); ++row) {
            // One cell in six on average, so 15 cells bring 2.5 symbols.
            const bool isMarked = call.services.dice.below(cellsForOne) == 0;
            cells.edit(reel).edit(row) = isMarked ? 1 : 0;
            note.symbols += isMarked;
        }
    // Replaces the number that is counted, while the cells stay as they were diced.
    if (call.staged.has("marked")) note.symbols = whole(call.staged["marked"]);
    played.answer.set("social_symbol_position", cells);
    return note;
}

void Rounds::announce(Services& services, Round& round, const Person& by) {
    round.game = newGame(roundsOf(services, round.room), services.dice);
    round.answered.clear();
    round.enter(State::asked, timeToAnswer, services.seconds());
    services.online.tellRoom(round.room.id,
                             {"SB_Starting", Value::record({{"TriggeredBy", by.name}, {"pic", by.picture}})});
}

bool Rounds::isOn(const Services& services, const PlayerId& player) const {
    auto* round = roundAround(services, player);
    return round && round->state != State::rest;
}

// Tells whether he is in the round after his answer. A refusal is remembered like a consent,
// because the question ends early when everybody in the room has answered.
bool Rounds::onAnswer(Call& call) {
    auto& [services, request, player, staged] = call;
    auto* found = roundAround(services, player.id);
    if (!found || found->state != State::asked) return false;
    // `insert` is false for a second answer, so nobody is admitted twice; he still hears correctly
    // whether he is in.
    auto round = copyOf(*found);
    // Who has left a round is still in it: one at a time.
    const bool isNew = round.answered.insert(player.id).second && !roundOf(player.id);
    const bool canPlay = services.content.room(round.room.group)->unlockLevel <= player.level;
    if (isNew && canPlay && truthy(request["Eligible_For_SocialBonus"]))
        round.game->admit(participant(services, player));
    const auto there = services.online.playersIn(round.room.id);
    // Only those who are there now are waited for. The minimum keeps this from prolonging the
    // question: with 6 seconds left it becomes 3, with 2 left it stays 2.
    if (std::ranges::all_of(there, [&](auto& id) { return round.answered.contains(id); }))
        round.until = std::min(round.until, services.seconds() + welcome);
    // Read before `put`, which moves the round away.
    const bool isIn = round.game->find(player.id) != nullptr;
    put(services, std::move(round));
    return isIn;
}

// Looks for the round he takes part in, not the one around him, so that a report still counts
// after he has left the room.
void Rounds::onReport(Services& services, const PlayerId& player, std::int64_t number) {
    auto* found = roundOf(player);
    if (!found || found->state != State::play) return;
    auto round = copyOf(*found);
    auto note = round.notes.find(number);
    // Notes of all players of the round stand together, so the number must be one of his own.
    if (note == round.notes.end() || note->second.player != player) return;
    round.game->count(*round.game->find(player), note->second.spin);
    // Once counted the note is gone. A repeated report finds nothing, and the end of play doesn't
    // count the spin again.
    round.notes.erase(note);
    put(services, std::move(round));
}

void Rounds::passSecond(Services& services) {
    const auto now = services.seconds();
    // If the last second was 1000, a round lasts until 1050 and the clock now says 940, `back` is
    // 60 and the end moves to 990: 50 seconds are left, as before.
    if (const auto back = _lastSecond - now; back > 0) // the clock was set back, and nothing lasts longer for that
        for (auto& [id, round] : _rounds) {
            round.until -= back;
            round.played -= back;
        }
    _lastSecond = now;
    // A room gets its entry when it is first seen with a machine that has rounds, and starts with
    // a full rest of three minutes.
    for (auto& room : services.online.rooms())
        if (!_rounds.contains(room.id) && !roundsOf(services, room).isMissing())
            _rounds[room.id] = {.room = room, .until = now + betweenRounds};
    for (auto& entry : _rounds)
        attempt(services, [&] {
            auto round = copyOf(entry.second);
            pass(services, round);
            put(services, std::move(round));
        });
    // Only rounds at rest are dropped with their empty room. One that is being played goes on,
    // since its participants are still to be paid.
    std::erase_if(_rounds, [&](auto& one) {
        return one.second.state == State::rest && services.online.playersIn(one.first).empty();
    });
}

void Rounds::pass(Services& services, Round& round) const {
    const auto now = services.seconds();
    switch (round.state) {
    // Nothing to do by the clock: `onSpin` compares `until` itself.
    case State::rest: return;
    case State::asked: return passQuestion(services, round, now);
    case State::countdown: return passCountdown(services, round, now);
    case State::play: return passPlay(services, round, now);
    }
}

void Rounds::passQuestion(Services& services, Round& round, std::int64_t now) {
    if (round.until > now) return;
    auto& game = round.game;
    if (game->participants().empty()) {
        game.reset();
        return round.enter(State::rest, nextTry, now);
    }
    // Before the people of the room are read below, so that regulars who have just sat down are
    // among them.
    seatRegulars(services, round.room, *game);
    // More regulars may sit in the room than the game wants; those beyond its number look on. They
    // are admitted after the players, who have joined during the question.
    auto places = game->regulars();
    for (auto& person : peopleIn(services, round.room))
        if (services.regulars.find(person.id) && places > 0) {
            game->admit({.id = person.id, .name = person.name, .picture = person.picture, .isRegular = true});
            --places;
        }
    round.enter(State::countdown, countdown, now);
    tellEach(services, *game, [&](auto& one) { return game->countdown(one, countdown); });
}

void Rounds::passCountdown(Services& services, Round& round, std::int64_t now) {
    auto& game = *round.game;
    if (const auto left = round.until - now; left > 0)
        return tellEach(services, game, [&](auto& one) { return game.countdown(one, left); });
    // The regulars' spins are played from `played` on, so it must start with the play.
    round.notes.clear();
    round.played = now;
    round.enter(State::play, playTime, now);
    tellEach(services, game, [&](auto& one) { return game.beginning(one, playTime); });
}

void Rounds::passPlay(Services& services, Round& round, std::int64_t now) const {
    auto& game = *round.game;
    // The last second runs in this order: open notes are counted, the regulars catch up, the
    // shares are paid, and only then is the game dropped, which `pay` still reads.
    const auto left = round.until - now;
    // A bonus game may still keep its player from telling of his spin.
    if (left <= 0)
        for (auto& [number, note] : round.notes)
            if (auto* one = game.find(note.player)) game.count(*one, note.spin);
    playRegulars(services, round);
    if (left > 0) {
        for (auto& one : game.participants())
            if (!one.isRegular)
                for (auto& news : game.course(one, left)) services.online.tellPlayer(one.id, news);
        return;
    }
    round.notes.clear();
    pay(services, round);
    round.game.reset();
    round.enter(State::rest, betweenRounds, now);
}

// Plays every second since the last call, so that a late tick loses none: after 3 seconds there
// are three turns. It stops at the end of the round, however late the tick comes.
void Rounds::playRegulars(const Services& services, Round& round) const {
    const auto end = std::min(services.seconds(), round.until);
    while (round.played < end) {
        ++round.played;
        for (auto& regular : services.regulars.all())
            if (auto* one = round.game->find(regular.id))
                if (auto won = Regulars::spin(regular, round.played))
                    round.game->count(*one, {.won = *won, .symbols = 1 + round.played % 4});
    }
    // After the spins, because counting in a race reckons the regulars' scores anew and would
    // overwrite these.
    for (auto& [regular, score] : wishedScores)
        if (auto* one = round.game->find(regular)) one->score = score;
}

void Rounds::pay(Services& services, const Round& round) {
    for (auto& one : round.game->participants()) {
        // The heir may have another id than the participant, so everything below that concerns the
        // person goes by `player`, and what concerns the round by `one`.
        auto player = services.players.heirOf(one.id);
        if (!player) continue;
        const auto share = round.game->shareOf(one);
        // Merely being admitted doesn't count as a round with the house; he must have spun.
        if (one.hasSpun && one.isWithHouse) player->rounds.add(services.seconds());
        player->coins += share;
        player->coinsWon += share;
        auto result = round.game->result(one);
        // In classic rooms he may stake it on cards.
        auto* machine = services.content.room(round.room.group);
        // Not offered if he has gone to another room in the meantime. It comes before `save`, so
        // that whatever the offer changes in the player is kept.
        if (auto there = services.online.roomOf(player->id);
            machine && machine->isClassic() && there && there->id == round.room.id)
            result.object.set("allow_to_gamble", player->offerGamble(share) ? 1 : 0);
        services.players.save(*player);
        services.online.tellPlayer(player->id, result);
    }
}

// Starts rounds at once in all rooms of a machine that are at rest and not empty, without waiting
// for `until`. It works on the stored rounds themselves, and names the first player there as the
// one who started it.
void Rounds::announce(Services& services, std::string_view machine) {
    for (auto& [id, round] : _rounds)
        if (auto players = services.online.playersIn(id);
            round.room.group == machine && round.state == State::rest && !players.empty())
            announce(services, round, *personOf(services, players.front()));
}

// In whatever state a round is, its present stage now ends after `seconds`; at rest, that is when
// a spin may start the next one.
void Rounds::leave(std::string_view machine, std::int64_t seconds, std::int64_t now) {
    for (auto& [id, round] : _rounds)
        if (round.room.group == machine) round.until = now + seconds;
}

void passSecondOfRounds(Services& services) { services.rounds.passSecond(services); }

namespace {
Reply userEligibility(Call& call) {
    if (!call.services.rounds.isOn(call.services, call.player.id)) return {}; // nobody has asked him
    // Whoever answers after the question is over is told here that he is not in, even if he was
    // admitted earlier.
    const bool isIn = call.services.rounds.onAnswer(call);
    return {.news = {"SB_Confirmation", Value::record({{"Eligible", isIn}})}};
}
// Sends nothing back; the new score shows in what the players hear with the next second.
Reply userBet(Call& call) {
    call.services.rounds.onReport(call.services, call.player.id, whole(call.request["Data"]));
    return {};
}
} // namespace

// Both names for the bet lead to the same function. The table is static, as the span only points
// to it.
std::span<const Message> roundMessages() {
    static constexpr Message messages[] = {
        {"SocialBonus_UserEligibility", userEligibility}, {"SocialBonus_UserBet", userBet}, {"SB_UserBet", userBet}};
    return messages;
}

} // namespace zumo::server
