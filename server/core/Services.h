#pragma once

#include "server/GameServer.h"
#include "server/content/Content.h"
#include "server/core/Journal.h"
#include "server/freeplays/FreePlays.h"
#include "server/friends/Circle.h"
#include "server/friends/Company.h"
#include "server/machine/Dice.h"
#include "server/operator/Popups.h"
#include "server/player/Players.h"
#include "server/reports/Reports.h"
#include "server/room/Seats.h"
#include "server/rounds/Rounds.h"
#include "server/rounds/SocialBars.h"
#include "server/socket/Online.h"
#include "server/store/Catalogue.h"
#include "server/store/Credits.h"
#include "server/store/Replays.h"
#include "server/tournament/Tournaments.h"

#include <chrono>

namespace zumo::server {

/// What all parts of the server share. Everything here belongs to the server's thread.
struct Services {
    explicit Services(const Options& options)
        : options(options),
          pack(options.read ? options.read : std::make_shared<const Content>(options.content)),
          content(*pack),
          database(options.data.empty() ? std::filesystem::path() : options.data / "server.db"),
          players(database),
          seats(database),
          reports(database),
          circle(database),
          regulars(content.friends()["people"]),
          company(database, options.seed),
          popups(database),
          freePlays(database),
          catalogue(content.store()),
          credits(database),
          replays(database),
          tournaments(database),
          journal(options.log) {}

    Options options;
    std::shared_ptr<const Content> pack;
    const Content& content;
    Database database;
    Players players;
    Seats seats;
    Reports reports;
    Circle circle;
    Regulars regulars;
    Company company;
    Popups popups;
    FreePlays freePlays;
    Catalogue catalogue;
    Credits credits;
    Replays replays;
    Tournaments tournaments;
    SocialBars socialBars;
    Rounds rounds;
    Journal journal;
    Dice dice;
    Online online;
    std::string address; ///< "http://127.0.0.1:8080"
    std::vector<std::uint16_t> socketPorts;
    Value startupChanges = Value::record(); ///< by tests
    std::chrono::seconds ahead{0};          ///< by tests, too: how far the server's clock has been put forward

    /// The date, in milliseconds since 1970.
    std::int64_t milliseconds() const {
        using namespace std::chrono;
        return duration_cast<std::chrono::milliseconds>(system_clock::now().time_since_epoch() + ahead).count();
    }
    std::int64_t seconds() const { return milliseconds() / 1000; }
};

} // namespace zumo::server
