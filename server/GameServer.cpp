/*
 * Starts, runs and stops the game server. `GameServer` keeps the options and owns a `Running`,
 * which holds the services, the HTTP and socket servers and a thread for their common event loop.
 * A timer on that loop does the regular work once a second, and wishes that steer the server, from
 * `next` or through `_http`, end in `obey`. `start` has to come before `port`, `socketPort` and
 * `next`, which use `_running` without a check.
 */
#include "server/GameServer.h"

#include "server/core/Say.h"
#include "server/core/Tick.h"
#include "server/friends/Company.h"
#include "server/friends/Regulars.h"
#include "server/room/Seats.h"
#include "server/rounds/Rounds.h"
#include "server/rounds/SocialBars.h"
#include "server/socket/SocketServer.h"
#include "server/startup/Notices.h"
#include "server/tournament/Tournaments.h"
#include "server/web/HttpServer.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/use_future.hpp>

#include <future>
#include <thread>

namespace zumo::server {

namespace {
/// Players have coins and scores at the machines. A server that lacks them would tell everybody that they are gone.
void refuseWithoutMachines(const Services& services) {
    auto& content = services.content;
    if (content.rooms().empty())
        throw std::runtime_error(fmt::format("there are no machines in \"{}\"", services.options.content.string()));
    for (auto& contest : services.tournaments.running())
        for (auto& fault : content.faults())
            if (fault.file == contest.room + ".json")
                throw std::runtime_error("players are in a tournament at a machine that is broken: " + fault.what);
}
} // namespace

class GameServer::Running {
public:
    // The ports are known once both servers are built. The check for machines comes before
    // sessions are ended, prizes paid and gone machines noted, so that a broken pack changes none
    // of these. The thread starts last: until then nothing else touches the services, and an
    // exception leaves no running thread behind.
    explicit Running(const Options& options)
        : _services(options),
          _gateway(_services, _staged),
          _messages(_services, _staged, {roomMessages(), tournamentMessages(), socialBarMessages(), roundMessages()}),
          _http(_loop, _services, _gateway, _staged, [this](const Value& wish) { obey(wish); }),
          _socket(_loop, _services, _gateway, _messages) {
        _services.socketPorts = _socket.ports();
        _services.address = fmt::format("http://127.0.0.1:{}", _http.port());
        for (auto& fault : _services.content.faults()) say(fault.what);
        refuseWithoutMachines(_services);
        _services.players.endSessionsOfOtherPacks(_services.content.version());
        payPrizesOfGoneTournaments(_services);
        noteGoneMachines(_services);
        passSecond();
        _thread = std::thread([this] { run(); });
    }
    ~Running() {
        // `stop` makes `_loop.run()` return, which ends `run`; the thread must be joined before
        // the members that it uses are destroyed.
        _loop.stop();
        _thread.join();
    }

    std::uint16_t port() const { return _http.port(); }
    std::uint16_t socketPort() const { return _services.socketPorts.front(); }

    // Hands the wish to the loop's thread and waits until it is done, so the references stay
    // valid. What `obey` throws comes out here, at the caller, and not in `run`. Called on the
    // loop's own thread it would wait for itself forever.
    void next(const Value& wish) {
        boost::asio::post(_loop, boost::asio::use_future([&] { obey(wish.clone()); })).get();
    }

private:
    /// Whoever throws here ends what he was doing, and nothing else.
    void run() {
        // After an exception the loop can simply be run again and goes on with the next handler.
        // It returns normally when it is stopped; the timer's pending wait keeps it from running
        // out of work.
        for (;;) {
            try {
                _loop.run();
                return;
            } catch (const std::exception& e) {
                say(e.what());
            }
        }
    }

    /// What features do by themselves. A new one adds its function here.
    static constexpr std::array<Tick, 4> everySecond{passSecondOfTournaments, passSecondOfSocialBars,
                                                     passSecondOfRounds, payWhatGoneMachinesOwe};

    void passSecond() {
        _second.expires_after(std::chrono::seconds(1)); // first: the next one comes whatever happens in this
        // A cancelled wait arrives with an error and ends the chain.
        _second.async_wait([this](boost::system::error_code error) {
            if (!error) passSecond();
        });
        _socket.closeTheSilent();
        tick(_services, everySecond);
        // With nobody there it waits.
        if (_services.online.count() > 0)
            if (auto word = _services.notices.takeWord(); present(word)) _socket.tellAllAsAdministrator(word);
    }

    // The first name in the table that the wish has decides; its other entries are details for
    // that order. A wish with "tournament" and "regular" therefore goes to the tournament, which
    // reads "regular" itself, so the order of the rows matters.
    void obey(const Value& wish) {
        const std::pair<std::string_view, std::function<void(const Value&)>> orders[] = {
            {"startup", [&](auto& changes) { mergeInto(_services.startupChanges, changes); }},
            {"advance",
             [&](auto& seconds) {
                 // However far the clock jumps, the regular work is done once, not once for each
                 // second skipped.
                 _services.ahead += std::chrono::seconds(whole(seconds));
                 tick(_services, everySecond);
             }},
            {"players", [&](auto& changes) { _services.players.change(changes); }},
            {"push",
             [&](auto& command) {
                 push({text(command), wish["data"]}, wish);
             }},
            {"tournament", [&](auto& room) { direct(wish, text(room)); }},
            {"round", [&](auto& machine) { directRounds(wish, text(machine)); }},
            {"regular", [&](auto& id) { direct(PlayerId(id), wish); }},
            {"administrator", [&](auto& message) { _socket.tellAllAsAdministrator(message); }},
            {"stranger", [&](auto& is) { _services.speech.isStranger = whole(is) == 1; }},
            {"hangUp", [&](auto&) { _socket.hangUp(); }},
        };
        for (auto& [name, order] : orders)
            if (wish.has(name)) return order(wish[name]);
        _staged.add(wish); // waits for the answer that it is about
    }

    /// A test tells a regular where to play, or what to do for a player.
    void direct(const PlayerId& id, const Value& wish) {
        // An id that belongs to no regular is passed over in silence. A wish may both seat him and
        // let him act; the seat comes first.
        auto* regular = _services.regulars.find(id);
        if (!regular) return;
        // The largest number as the end means that he stays seated.
        if (wish.has("plays"))
            _services.regulars.seat(id, text(wish["plays"]), std::numeric_limits<std::int64_t>::max());
        if (wish.has("does")) _services.company.act(_services, PlayerId(wish["for"]), *regular, text(wish["does"]));
    }

    /// It ends in so many seconds, or a regular plays as well as the test wants.
    void direct(const Value& wish, const std::string& room) {
        auto& tournaments = _services.tournaments;
        // Both details may stand in one wish. The tick afterwards makes their effects show before
        // the wish returns, without waiting for the timer.
        if (wish.has("left")) tournaments.leave(room, whole(wish["left"]), _services.seconds());
        if (wish.has("regular")) tournaments.wishedScores[PlayerId(wish["regular"])] = whole(wish["score"]);
        tick(_services, everySecond);
    }

    /// The machine's players begin a round, or what goes on there ends in so many seconds.
    void directRounds(const Value& wish, const std::string& machine) {
        auto& rounds = _services.rounds;
        tick(_services, everySecond); // somebody may have come just now
        // Unlike in a tournament, only one of these happens: a regular's score goes before "left",
        // and without either a round is announced.
        if (wish.has("regular"))
            rounds.wishedScores[PlayerId(wish["regular"])] = whole(wish["score"]);
        else if (wish.has("left"))
            rounds.leave(machine, whole(wish["left"]), _services.seconds());
        else
            rounds.announce(_services, machine);
        tick(_services, everySecond);
    }

    void push(const News& news, const Value& wish) {
        // The narrowest audience wins: one player, else one room, else everybody.
        if (wish.has("player")) return _services.online.tellPlayer(PlayerId(wish["player"]), news);
        if (wish.has("room")) return _services.online.tellRoom(static_cast<int>(whole(wish["room"])), news);
        _services.online.tellAll(news);
    }

    // The order of these members counts. The servers hold references to what stands above them, so
    // they are built after it and destroyed before it.
    Services _services;
    StagedAnswers _staged;
    Gateway _gateway;
    Messages _messages;
    boost::asio::io_context _loop{1}; // ends before what its connections use
    HttpServer _http;
    SocketServer _socket;
    boost::asio::steady_timer _second{_loop};
    std::thread _thread;
};

GameServer::GameServer(Options options) : _options(std::move(options)) {}
GameServer::~GameServer() = default;

// The database is seen to before `Running` is built on the same options. The ports really in use
// are written back, so that a start after a stop asks for the same ones.
void GameServer::start() {
    if (!_options.data.empty()) std::filesystem::create_directories(_options.data);
    _loss = rescue(_options.database(), _options.isAtHome || _options.mayLose);
    _running = std::make_unique<Running>(_options);
    _options.port = port();
    _options.socketPort = socketPort();
}
// Destroying `Running` stops the loop and waits for its thread. Without a start before it, this
// does nothing.
void GameServer::stop() { _running.reset(); }
std::uint16_t GameServer::port() const { return _running->port(); }
std::uint16_t GameServer::socketPort() const { return _running->socketPort(); }
void GameServer::next(const Value& wish) { _running->next(wish); }

} // namespace zumo::server
