/*
 * Turns names into places under a root folder and reads, measures, writes and removes what lies
 * there. Each Folder operation asks path() first, and a refused name ends it before the disk is
 * touched. Writing fills a temporary file beside the target and renames it over the target only
 * when every step before has succeeded.
 */
#include "runtime/storage/Folder.h"

#include "runtime/core/Log.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <fstream>

namespace zumo {

namespace fs = std::filesystem;

std::optional<std::string> readFile(const fs::path& file) {
    std::error_code error;
    if (!fs::is_regular_file(file, error)) return {};
    auto size = fs::file_size(file, error);
    std::ifstream in(file, std::ios::binary);
    if (error || !in) return {};
    std::string content(size, '\0');
    // A file that has shrunk since it was measured gives a short read and counts as unreadable.
    if (!in.read(content.data(), static_cast<std::streamsize>(size))) return {};
    return content;
}

std::optional<fs::path> Folder::path(std::string_view name) const {
    fs::path relative(name);
    // System calls stop at a NUL, so a name holding one would reach another file than the one
    // checked here.
    if (_root.empty() || name.empty() || relative.is_absolute() || name.find('\0') != name.npos) return {};
    for (auto& part : relative)
        if (part == ".." || part == ".") return {};
    return _root / relative;
}

std::uintmax_t Folder::size(std::string_view name) const {
    auto file = path(name);
    std::error_code error;
    auto size = file && fs::is_regular_file(*file, error) ? fs::file_size(*file, error) : 0;
    // On failure file_size gives the largest number there is, which has() would take for content.
    return error ? 0 : size;
}

std::optional<std::string> Folder::read(std::string_view name) const {
    auto file = path(name);
    return file ? readFile(*file) : std::nullopt;
}

bool Folder::write(std::string_view name, std::string_view content) const {
    auto refuse = [&](std::string_view reason) {
        log::error("Folder", "\"{}\" was not written: {}", name, reason);
        return false;
    };
    auto file = path(name);
    if (!file) return refuse("the name leads out of its folder");
    std::error_code error;
    fs::create_directories(file->parent_path(), error);
    if (error) return refuse(error.message());

    static std::atomic<unsigned> number = 0;
    // The process and the counter keep two writers apart; the same folder keeps the rename within
    // one file system.
    auto aside = file->parent_path() / fmt::format(".new-{}-{}", getpid(), ++number);
    auto failed = [&] {
        // The reason is taken first, because the removal may change errno.
        auto reason = std::generic_category().message(errno);
        fs::remove(aside, error);
        return refuse(reason);
    };
    int out = open(aside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (out < 0) return failed();
    bool whole = true;
    for (std::string_view rest = content; whole && !rest.empty();) {
        auto count = ::write(out, rest.data(), rest.size());
        // An interrupted call is tried again, and a partial one goes on with the rest.
        whole = count > 0 || (count < 0 && errno == EINTR);
        if (count > 0) rest.remove_prefix(static_cast<std::size_t>(count));
    }
    // A power cut must not leave nothing where something was. New files may come out empty, which counts as missing.
    if (fs::exists(*file, error)) whole = whole && fdatasync(out) == 0;
    whole = close(out) == 0 && whole;
    if (!whole) return failed();
    return rename(aside.c_str(), file->c_str()) == 0 || failed();
}
bool Folder::write(std::string_view name, std::span<const std::uint8_t> content) const {
    return write(name, std::string_view(reinterpret_cast<const char*>(content.data()), content.size()));
}

void Folder::remove(std::string_view name) const {
    std::error_code ignored;
    if (auto file = path(name)) fs::remove_all(*file, ignored);
}

Folders Folders::under(const fs::path& data, const fs::path& application) {
    const auto documents = data / "documents";
    // "/home/p/game" gives "/home/p/game-network"; going by way of "documents" makes a trailing
    // slash in `data` harmless.
    const auto neighbour = fs::absolute(documents).lexically_normal().parent_path().string() + "-network";
    return {Folder(application), Folder(documents), Folder(data / "cache"), Folder(neighbour)};
}

} // namespace zumo
