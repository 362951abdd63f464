#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace zumo {

/// The whole content, or nothing when there is no such file or it cannot be read.
std::optional<std::string> readFile(const std::filesystem::path& file);

/// A folder that no name from outside leads out of. Names are relative, with "/" between their parts; one that is
/// absolute or holds ".." names nothing: it reads as a file that is not there, and writing it fails.
class Folder {
public:
    explicit Folder(std::filesystem::path root = {}) : _root(std::move(root)) {}

    const std::filesystem::path& root() const { return _root; }
    Folder folder(std::string_view name) const { return Folder(path(name).value_or(std::filesystem::path())); }

    /// The place of a name on the disk.
    std::optional<std::filesystem::path> path(std::string_view name) const;
    /// Whether there is a file of that name with something in it: an empty one counts as missing.
    bool has(std::string_view name) const { return size(name) > 0; }
    std::uintmax_t size(std::string_view name) const;

    std::optional<std::string> read(std::string_view name) const;
    /// Written aside, then renamed: at any moment there is either the old file or the whole new one. Makes the folders
    /// on the way. False when the disk refuses; the reason is in the log.
    bool write(std::string_view name, std::string_view content) const;
    bool write(std::string_view name, std::span<const std::uint8_t> content) const;
    /// Removes a file or a folder with all that is in it. What is not there is fine.
    void remove(std::string_view name) const;

private:
    std::filesystem::path _root;
};

/// Where the game keeps its files.
struct Folders {
    Folder application; ///< what came with the program; never written to
    Folder documents;   ///< what must not be lost: settings, accounts
    Folder cache;       ///< what can be fetched again
    Folder neighbour;   ///< another application's, which stays when the player deletes all of this game's

    /// Documents and cache lie under one folder, which an option of the program names.
    static Folders under(const std::filesystem::path& data, const std::filesystem::path& application);
};

} // namespace zumo
