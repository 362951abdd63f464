#pragma once

#include "rules/ClassicRoom.h"
#include "server/machine/Rules.h"

#include <atomic>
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
    /// Tells one pack from another, wherever it lies.
    const std::string& version() const { return _version; }

    /// {gifts, people}: what players can send each other, and the regulars.
    const Value& friends() const { return _friends; }

    /// What clients get at an address. Nothing for what is missing or lies outside their part of the pack.
    std::optional<std::string> download(std::string_view address) const;

private:
    /// Where the file lies, if clients may have it.
    std::optional<std::filesystem::path> file(std::string_view address) const;

    std::filesystem::path _downloads;
    std::filesystem::file_time_type _readAt = std::filesystem::file_time_type::clock::now();
    mutable std::atomic_flag _hasToldOfNews;
    /// They say which machines there are, and must not speak of others than this server has: whoever packs into its
    /// folder changes the files, and these only with the next start.
    std::map<std::string, std::string, std::less<>> _settings;
    std::vector<Room> _rooms;
    std::vector<Fault> _faults;
    Value _addresses = Value::record();
    Value _friends = Value::record();
    Value _store = Value::record();
    Value _popups = Value::list();
    std::string _version;
};

} // namespace zumo::server
