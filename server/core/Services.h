#pragma once

#include "server/GameServer.h"
#include "server/content/Content.h"
#include "server/machine/Dice.h"
#include "server/player/Players.h"
#include "server/protocol/Speech.h"
#include "server/socket/Online.h"

#include <chrono>

namespace zumo::server {

class Catalogue;
class Circle;
class Company;
class Credits;
class FreePlays;
class Journal;
class Notices;
class Popups;
class Regulars;
class Replays;
class Reports;
class Rounds;
class Seats;
class SocialBars;
class Tournaments;

/// What all parts of the server share. Everything here belongs to the server's thread.
///
/// Features are known by their names only: whoever asks one includes its header.
struct Services {
    explicit Services(const Options& options);
    ~Services();

    Options options;
    std::shared_ptr<const Content> pack;
    const Content& content;
    Database database;
    Players players;
    Dice dice;
    Speech speech;
    Online online;

private:
    struct Features;
    std::unique_ptr<Features> _features;

public:
    Catalogue& catalogue;
    Circle& circle;
    Company& company;
    Credits& credits;
    FreePlays& freePlays;
    Journal& journal;
    Notices& notices;
    Popups& popups;
    Regulars& regulars;
    Replays& replays;
    Reports& reports;
    Rounds& rounds;
    Seats& seats;
    SocialBars& socialBars;
    Tournaments& tournaments;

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
