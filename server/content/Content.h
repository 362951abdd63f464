#pragma once

#include "rules/ClassicRoom.h"
#include "server/machine/Rules.h"

#include <filesystem>
#include <optional>
#include <vector>

namespace zumo::server {

/// A machine as players find it in the lobby.
struct Room {
    std::string id;
    int unlockLevel; ///< players below it stay outside; 0 is closed to all
    Value settings;  ///< the packed file: strips and bets go to the client as they stand there
    std::unique_ptr<Rules> rules;

    /// One for contests, which plays like a machine but is none: nobody enters it without an entry.
    bool isTournament() const { return settings.has("credits_given"); }
    /// A machine as it was played earlier, with calls of its own.
    bool isClassic() const { return isClassicRoom(settings); }
};

/// A file of the pack that cannot be read.
struct Fault {
    std::string file; ///< "101.json"
    std::string what;
};

/// The pack: the files that clients download, and the machines that the server plays.
class Content {
public:
    /// Machines that cannot be read are left out and named in faults().
    explicit Content(const std::filesystem::path& pack);

    const Room* room(std::string_view id) const;
    const std::vector<Room>& rooms() const { return _rooms; }
    const std::vector<Fault>& faults() const { return _faults; }
    /// Where clients find their settings, by the layout they run.
    const Value& addresses() const { return _addresses; }
    /// The coin packs and when they are on sale.
    const Value& store() const { return _store; }
    /// What operators have to show to players.
    const std::vector<Value>& popups() const { return _popups.items(); }

    /// {gifts, people}: what players can send each other, and the regulars.
    const Value& friends() const { return _friends; }

    /// The file that an address names. Nothing for what is missing or lies outside the clients' part of the pack.
    std::optional<std::filesystem::path> file(std::string_view address) const;

private:
    std::filesystem::path _downloads;
    std::vector<Room> _rooms;
    std::vector<Fault> _faults;
    Value _addresses = Value::record();
    Value _friends = Value::record();
    Value _store = Value::record();
    Value _popups = Value::list();
};

} // namespace zumo::server
