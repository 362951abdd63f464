#pragma once

#include "server/rounds/RoundGame.h"

#include <set>

namespace zumo::server {

struct Call;
struct Person;
struct Played;
struct Services;

/// Now and then, all players of a machine that has rounds play one together. Each room of the socket server has its
/// own.
///
/// A round is all about now. A server that dies in one ends it without a pot; what its players have staked and won with
/// their spins is settled as everywhere.
///
/// It moves on when what it pays and says is kept, and not before: whatever happens to a round happens to a copy first.
class Rounds {
public:
    void passSecond(Services& services);

    /// Begins a round when it is time for one. In a round, adds to the answer what the player's game has to report.
    void onSpin(Call& call, Played& played);
    /// Whether there is one in the room where he is.
    bool isOn(const Services& services, const PlayerId& player) const;
    /// He says whether he can take part. Tells whether he does.
    bool onAnswer(Call& call);
    /// He reports a spin, by the number that its answer bore.
    void onReport(Services& services, const PlayerId& player, std::int64_t number);

    // For tests: the machine's rooms begin one now; what goes on there lasts so many seconds more; a regular has that
    // score in all rounds.
    void announce(Services& services, std::string_view machine);
    void leave(std::string_view machine, std::int64_t seconds, std::int64_t now);
    std::map<PlayerId, std::int64_t> wishedScores;

private:
    enum class State { rest, asked, countdown, play };
    struct Note {
        PlayerId player;
        RoundSpin spin;
    };
    struct Round {
        socket::Room room{};
        State state = State::rest;
        std::int64_t until = 0;  ///< when the state ends; a rest ends with the next spin after it
        std::int64_t played = 0; ///< until when the regulars have
        std::shared_ptr<RoundGame> game{};
        std::set<PlayerId> answered{};
        std::map<std::int64_t, Note> notes{}; ///< spins that are not reported yet

        void enter(State next, std::int64_t seconds, std::int64_t now) {
            state = next;
            until = now + seconds;
        }
    };

    const Round* roundAround(const Services& services, const PlayerId& player) const;
    const Round* roundOf(const PlayerId& participant) const;
    static Round copyOf(const Round& round);
    void put(Services& services, Round round);

    // A second of each state.
    void pass(Services& services, Round& round) const;
    static void passQuestion(Services& services, Round& round, std::int64_t now);
    static void passCountdown(Services& services, Round& round, std::int64_t now);
    void passPlay(Services& services, Round& round, std::int64_t now) const;

    static void announce(Services& services, Round& round, const Person& by);
    void playRegulars(const Services& services, Round& round) const;
    void note(Call& call, Played& played, Round& round);
    static RoundSpin noteOf(Call& call, Played& played, const Round& round);
    static void pay(Services& services, const Round& round);

    std::map<int, Round> _rounds; ///< by their room at the socket server
    std::int64_t _lastNote = 0;
    std::int64_t _lastSecond = 0; ///< that has passed here
};

void passSecondOfRounds(Services& services);

} // namespace zumo::server
