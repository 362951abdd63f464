#pragma once

#include "content/packer/paint/Picture.h"
#include "runtime/core/Value.h"

#include <atomic>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace zumo::packer {

namespace fs = std::filesystem;

/// A screen size that art is made for. All design numbers are those of 1280 x 800.
struct Layout {
    const char* name; ///< as the client names it to the server
    double scale;
    bool thinBars = false; ///< the older top bar and console, which the largest layout keeps
};

/// When the client loads a file.
enum class Priority { preloader = 0, background = 1, onDemand = 10, lobbySheet = 100, roomSheet = 200 };

/// What one job of the packer leaves behind: files, and what the settings must say about them.
class Product {
public:
    Product(fs::path out, const Layout& layout) : _out(std::move(out)), _layout(layout) {}

    const Layout& layout() const { return _layout; }
    double scale() const { return _layout.scale; }
    bool thinBars() const { return _layout.thinBars; }

    /// A file that the client knows by its id. Types: "image", "swf" (timeline art), "mp3" (any sound), "json", "scml".
    void asset(const std::string& id, const std::string& path, std::string_view type, Priority priority,
               const std::vector<std::uint8_t>& bytes);
    /// A file that is known by its address alone.
    void file(const std::string& path, const std::vector<std::uint8_t>& bytes);
    /// A file of the client's own folder, which has no id.
    void builtin(const std::string& path, const std::vector<std::uint8_t>& bytes);
    /// From now on assets lie in the client's own folder as well, or no longer.
    void packed(bool value) { _packed = value; }
    /// The address of an asset, for settings that name files.
    std::string address(const std::string& path) const;

    void animation(const std::string& id, Value entry) { notes.edit("animations").set(id, std::move(entry)); }
    void sound(const std::string& soundId, const std::string& assetId);

    /// Records `assets`, `spritesheet`, `animations`, `params`, `room_sounds` (by what a machine needs them for),
    /// `bonuses` and `bonus_data` (what settings say of their art and their play, by their ids), and the list `sounds`,
    /// in the form of the settings.
    Value notes = Value::record({{"assets", Value::record()},
                                 {"spritesheet", Value::record()},
                                 {"animations", Value::record()},
                                 {"sounds", Value::list()},
                                 {"params", Value::record()},
                                 {"room_sounds", Value::record()},
                                 {"bonuses", Value::record()},
                                 {"bonus_data", Value::record()},
                                 {"files", Value::list()}});

private:
    void write(const fs::path& file, const std::vector<std::uint8_t>& bytes);

    fs::path _out;
    const Layout& _layout;
    bool _packed = false;
};

/// Collects the frames of animations and loose pictures, and leaves them as sprite sheets.
class Sheet {
public:
    Sheet(std::string id, Priority priority) : _id(std::move(id)), _priority(priority) {}

    /// Frames are called prefix0001 and so on. `button` makes the client show a button: up, down, disabled. `more` are
    /// properties of what is shown, `x` and `y` in design units among them.
    void animation(const std::string& id, const std::vector<paint::Picture>& frames, bool button = false,
                   Value more = {});
    /// A texture that is looked up by its name.
    void texture(const std::string& name, paint::Picture picture);
    /// The left side of a texture that the sheet has, under a name of its own.
    void part(const std::string& name, const std::string& of, double width);
    /// Writes STEM.png and STEM.xml, more than one pair when the sheet grows too large.
    void leaveIn(Product& product, const std::string& folder);

private:
    std::string _id;
    Priority _priority;
    std::vector<std::pair<std::string, paint::Picture>> _pictures;
    std::vector<std::pair<std::string, Value>> _animations;
    struct Part {
        std::string name, of;
        double width;
    };
    std::vector<Part> _parts;
};

/// Runs the jobs side by side, and only those whose inputs have changed since the last time.
class Workshop {
public:
    Workshop(fs::path content, fs::path out);

    /// For whoever works on these machines: what was made of others stays as it is, though the packer has changed.
    void only(std::set<std::string> machines) { _machines = std::move(machines); }

    /// Packs of other working trees. What was made there of the same inputs is taken over.
    void takeFrom(std::vector<fs::path> packs) { _others = std::move(packs); }

    /// Hears after each job how many are finished, and of how many.
    void tell(std::function<void(std::size_t, std::size_t)> progress) { _tell = std::move(progress); }

    /// `inputs` are files or folders below content/, the packer's own sources among them. Sources that no job names are
    /// inputs of all.
    void job(const std::string& name, const Layout& layout, const std::vector<std::string>& inputs,
             std::function<void(Product&)> make);
    /// Finishes all jobs. Their notes, by name; the first failure is thrown.
    std::map<std::string, Value> run();

    /// A file that goes with the parts.
    void write(const std::string& file, std::string_view bytes);
    /// Clears away what the last run made and this one did not.
    void removeOthers() const;

    const fs::path& content() const { return _content; }
    int made() const { return _made; }

private:
    struct Job {
        std::string name;
        const Layout* layout;
        std::string key;
        std::function<void(Product&)> make;
    };
    std::vector<fs::path> filesOf(const std::string& input) const;
    std::string keyOfOtherSources() const;
    bool isLeft(const Job& job, bool hasSameInputs) const;
    /// What the job has left in this pack; nothing when that is missing or made of other inputs.
    std::optional<Value> notesIn(const fs::path& pack, const Job& job) const;
    bool takeOver(const fs::path& pack, const Job& job, const Value& notes) const;
    Value finish(const Job& job);

    fs::path _content, _out;
    std::vector<fs::path> _others;
    std::set<fs::path> _namedSources;
    std::set<std::string> _machines;
    std::vector<Job> _jobs;
    std::function<void(std::size_t, std::size_t)> _tell;
    std::set<std::string> _files;
    std::atomic<int> _made = 0;
};

std::string digest(std::string_view bytes);
std::vector<std::uint8_t> bytesOf(std::string_view text);
std::string readFile(const fs::path& file);
/// Writes aside and renames, and leaves a file alone that already says the same.
void writeFile(const fs::path& file, std::string_view bytes);

} // namespace zumo::packer
