/*
 * Runs jobs that make files and skips those whose result still holds. Each job has a key made from
 * its layout and the contents of its inputs, and a record below made/ keeps that key with notes on
 * what was written. run() spreads the jobs over threads; for each, finish() tries the job's own
 * earlier files, then those of other packs, and only then makes them. A Product writes a job's
 * files and collects the notes, while a Sheet packs pictures into pages and passes these to a
 * Product. removeOthers() belongs after run(), which fills the list of files to keep.
 */
#include "content/packer/Pack.h"

#include "runtime/core/Json.h"
#include "runtime/storage/Folder.h"

#include <atomic>
#include <fstream>
#include <mutex>
#include <thread>

namespace zumo::packer {

namespace {
constexpr auto packedFolder = "application/com/varnock/slots/root/builds/Android/build_22";
constexpr int widestSheet = 2048;

std::string fileName(std::string text) {
    std::replace(text.begin(), text.end(), '/', '-');
    return text;
}
fs::path recordOf(const std::string& layout, const std::string& job) {
    return fs::path("made") / (fileName(layout + "-" + job) + ".json");
}

/// What counts of a file that something is made of: comments of the packer's own sources do not.
std::string inputText(const fs::path& file) {
    auto text = readFile(file);
    if (file.extension() != ".cpp" && file.extension() != ".h") return text;
    std::string code;
    for (std::size_t begin = 0, end; begin < text.size(); begin = end) {
        end = std::min(text.find('\n', begin), text.size() - 1) + 1;
        const auto first = text.find_first_not_of(' ', begin);
        // Drops only lines that hold nothing but a // comment. One that stands behind code still
        // counts and changes the key.
        if (text.compare(first, 2, "//") != 0) code.append(text, begin, end - begin);
    }
    return code;
}
} // namespace

// The 64-bit FNV-1a hash as 16 hex digits. The bytes must be unsigned, or those above 127 would be
// sign-extended before the xor.
std::string digest(std::string_view bytes) {
    std::uint64_t hash = 14695981039346656037ull;
    for (unsigned char c : bytes) hash = (hash ^ c) * 1099511628211ull;
    return fmt::format("{:016x}", hash);
}

std::vector<std::uint8_t> bytesOf(std::string_view text) { return {text.begin(), text.end()}; }

std::string readFile(const fs::path& file) {
    auto content = zumo::readFile(file);
    if (!content) throw DataError(fmt::format("{}: cannot be read", file.string()));
    return std::move(*content);
}

// Equal bytes are not written again, so the file keeps its time. New ones go into a file beside it
// that is then renamed, so a reader finds the old content or the new, not half of it. That file's
// name is fixed: two threads must not write the same file at once.
void writeFile(const fs::path& file, std::string_view bytes) {
    std::error_code none;
    if (fs::file_size(file, none) == bytes.size() && !none && readFile(file) == bytes) return;
    fs::create_directories(file.parent_path());
    const fs::path aside = file.string() + ".new";
    std::ofstream(aside, std::ios::binary).write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush();
    // The stream does not throw, so a full disk shows only in the size.
    if (fs::file_size(aside) != bytes.size()) throw DataError(fmt::format("{}: cannot be written", file.string()));
    fs::rename(aside, file);
}

std::string Product::address(const std::string& path) const { return fmt::format("assets/{}/{}", _layout.name, path); }

void Product::write(const fs::path& file, const std::vector<std::uint8_t>& bytes) {
    writeFile(_out / file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    // By these notes the workshop later checks, copies and keeps files; one written past this
    // method would be unknown to it.
    notes.edit("files").push(file.string());
}

void Product::builtin(const std::string& path, const std::vector<std::uint8_t>& bytes) {
    write(fs::path("application/builtin") / path, bytes);
}

void Product::file(const std::string& path, const std::vector<std::uint8_t>& bytes) {
    write("content/" + address(path), bytes);
}

void Product::asset(const std::string& id, const std::string& path, std::string_view type, Priority priority,
                    const std::vector<std::uint8_t>& bytes) {
    const auto url = address(path);
    write("content/" + url, bytes);
    if (_packed) write(fs::path(packedFolder) / url, bytes);

    // A sheet is two files below one stem; both come here, and its version is that of both.
    const bool sheet = type == "spritesheet";
    auto& entry = notes.edit("assets").edit(id);
    // Has to be read before the entry is replaced: for a sheet's second file it still holds the
    // version of the first.
    const auto version = digest({reinterpret_cast<const char*>(bytes.data()), bytes.size()}) + text(entry["version"]);
    entry = Value::record({{"id", id},
                           {"remote_url", sheet ? url.substr(0, url.rfind('.')) : url},
                           {"is_packed", _packed ? "1" : "0"},
                           {"is_to_be_stored_in_device", "1"},
                           {"version", digest(version).substr(0, 8)},
                           {"type", type},
                           {"priority", fmt::format("{}", static_cast<int>(priority))}});
}

void Product::sound(const std::string& soundId, const std::string& assetId) {
    notes.edit("sounds").push(Value::record({{"id", soundId}, {"asset_id", assetId}}));
}

// Frames count from 1 with four digits: three frames of "coin" become coin_0001 to coin_0003,
// which fit the prefix "coin_". What `more` holds is set last and wins over the fields above.
void Sheet::animation(const std::string& id, const std::vector<paint::Picture>& frames, bool button, Value more) {
    auto entry = Value::record({{"prefix", id + "_"}, {"length", frames.size()}});
    if (button) entry.set("classname", "VistrelButton");
    for (auto& [key, value] : more.members()) entry.set(key, value);
    _animations.emplace_back(id, entry);
    for (std::size_t i = 0; i < frames.size(); ++i) texture(fmt::format("{}_{:04}", id, i + 1), frames[i]);
}

void Sheet::texture(const std::string& name, paint::Picture picture) {
    _pictures.emplace_back(name, std::move(picture));
}

// Brings no pixels of its own. leaveIn() lists it as a second name for the left `width` of the
// picture `of`; where no picture has that name, nothing is listed.
void Sheet::part(const std::string& name, const std::string& of, double width) { _parts.push_back({name, of, width}); }

// Lays out all pictures, then draws and hands over each page, and the animations at the end. It
// scales their x and y in place, so a second call would scale them again.
void Sheet::leaveIn(Product& product, const std::string& folder) {
    struct Place {
        std::size_t picture;
        int x, y;
    };
    struct Page {
        int width = 0, height = 0;
        std::vector<Place> places;
    };
    // Shelves: the tallest first, each row as high as its first picture. Every picture's outermost pixels go on around
    // it: shown a little larger or between two pixels, it never mixes with its neighbours. All lie on even places,
    // since four pixels share a colour when they are written.
    constexpr int edge = 2;
    // Adds the edge on both sides and rounds up to an even number: 30 pixels take 34, and 31 take
    // 36.
    const auto room = [](int pixels) { return (pixels + 2 * edge + 1) / 2 * 2; };
    std::vector<std::size_t> order(_pictures.size());
    for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
    // Only indices are sorted. Pictures of equal height keep the order they came in, so the same
    // input gives the same sheet.
    std::stable_sort(order.begin(), order.end(),
                     [&](auto a, auto b) { return _pictures[a].second.rows() > _pictures[b].second.rows(); });
    std::vector<Page> pages;
    const auto place = [&](int limit) {
        pages.assign(1, {});
        int x = 0, y = 0, shelf = 0;
        for (auto i : order) {
            const int w = room(_pictures[i].second.columns()), h = room(_pictures[i].second.rows());
            // The row must break before the page is tested, since that test needs the new y. With
            // a limit of 512, a third picture of 200 would end at 600 and so begins a new row.
            if (x + w > limit) x = 0, y += shelf, shelf = 0;
            if (y + h > widestSheet) pages.emplace_back(), x = y = shelf = 0;
            shelf = std::max(shelf, h);
            pages.back().places.push_back({i, x, y});
            x += w;
            pages.back().width = std::max(pages.back().width, x);
            pages.back().height = std::max(pages.back().height, y + h);
        }
    };
    int limit = widestSheet;
    // A picture wider than the usual limit widens the sheet, as it would fit in no row otherwise.
    for (auto& [name, picture] : _pictures) limit = std::max(limit, room(picture.columns()));
    place(limit);
    // A narrower sheet is often nearly square and wastes less.
    for (int narrow : {512, 1024, 1536}) {
        const auto wide = pages;
        place(narrow);
        const bool fits = std::all_of(_pictures.begin(), _pictures.end(),
                                      [&](auto& p) { return room(p.second.columns()) <= narrow; });
        // Keeps the first width that takes everything on one page no higher than wide; otherwise
        // the wide layout comes back. At 512 a height of 900 is refused, at 1024 one of 500 is
        // taken.
        if (fits && pages.size() == 1 && pages[0].height <= narrow) break;
        pages = wide;
    }

    for (std::size_t i = 0; i < pages.size(); ++i) {
        const auto id = i ? fmt::format("{}_{}", _id, i + 1) : _id;
        paint::Picture sheet(pages[i].width, pages[i].height);
        paint::Pen pen(sheet);
        std::string xml = fmt::format("<TextureAtlas imagePath=\"{}.png\">\n", id);
        for (auto& at : pages[i].places) {
            const auto& [name, picture] = _pictures[at.picture];
            const paint::Picture pixels = picture; // drawn pixel by pixel, whatever its scale
            cairo_surface_set_device_scale(pixels.surface(), 1, 1);
            // SOURCE replaces pixels instead of blending them, so transparency arrives unchanged.
            cairo_set_operator(pen, CAIRO_OPERATOR_SOURCE);
            // The rectangle is larger than the picture, and PAD fills the rest from its outermost
            // pixels. Placed at 0, a picture 31 wide lies on 2 to 32, and the fill covers 0 to 35.
            cairo_rectangle(pen, at.x, at.y, room(pixels.columns()), room(pixels.rows()));
            cairo_set_source_surface(pen, pixels.surface(), at.x + edge, at.y + edge);
            cairo_pattern_set_extend(cairo_get_source(pen), CAIRO_EXTEND_PAD);
            cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_NEAREST);
            cairo_fill(pen);
            cairo_surface_set_device_scale(pixels.surface(), picture.scale(), picture.scale());
            const auto tell = [&](const std::string& what, int width) {
                xml += fmt::format("<SubTexture name=\"{}\" x=\"{}\" y=\"{}\" width=\"{}\" height=\"{}\"/>\n", what,
                                   at.x + edge, at.y + edge, width, pixels.rows());
            };
            tell(name, pixels.columns());
            // A part shares the picture's corner and height; only its width differs, and that is
            // given before scaling.
            for (auto& part : _parts)
                if (part.of == name) tell(part.name, static_cast<int>(std::lround(part.width * picture.scale())));
        }
        const auto stem = folder + "/" + id;
        product.asset(id, stem + ".xml", "spritesheet", _priority, bytesOf(xml + "</TextureAtlas>\n"));
        // The name ends in .png, as the atlas says, though the bytes come from webp().
        product.asset(id, stem + ".png", "spritesheet", _priority, sheet.webp());
        product.notes.edit("spritesheet").set(id, Value::record({{"asset_id", id}}));
    }
    for (auto& [id, entry] : _animations) {
        for (auto place : {"x", "y"})
            if (entry.has(place)) entry.set(place, entry[place].asReal() * product.scale());
        product.animation(id, entry);
    }
}

namespace {
/// A source that was changed after this program had been built: what it says, others paint. What is made now is kept
/// under a key of its own, or it would be taken for the new.
std::string ifNotBuilt(const fs::path& source) {
    static const auto built = fs::last_write_time(fs::canonical("/proc/self/exe"));
    // The source's text is in the key already, so the time of the build is enough here. Once the
    // program is built anew, this addition goes and the job is made again.
    return fs::last_write_time(source) > built ? fmt::format(" {}", built.time_since_epoch().count()) : "";
}
} // namespace

Workshop::Workshop(fs::path content, fs::path out) : _content(std::move(content)), _out(std::move(out)) {}

// A missing input gives no files and no error. Folders are sorted because a directory walk has no
// fixed order, while the key depends on it.
std::vector<fs::path> Workshop::filesOf(const std::string& input) const {
    const auto path = _content / input;
    if (!fs::is_directory(path)) return fs::exists(path) ? std::vector{path} : std::vector<fs::path>();
    std::vector<fs::path> files;
    for (auto& entry : fs::recursive_directory_iterator(path))
        if (entry.is_regular_file()) files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

// Each file's name and text are folded into the key so far, so the order of the inputs counts.
// Only a pointer to the layout is kept: it must live until run() is over.
void Workshop::job(const std::string& name, const Layout& layout, const std::vector<std::string>& inputs,
                   std::function<void(Product&)> make) {
    auto key = fmt::format("made of what was built: {} {} {}", layout.name, layout.scale, layout.thinBars);
    for (auto& input : inputs)
        for (auto& file : filesOf(input)) {
            key = digest(key + file.filename().string() + inputText(file));
            if (!input.starts_with("packer/")) continue;
            key += ifNotBuilt(file);
            // Named sources stay out of keyOfOtherSources(), so a change to one remakes only the
            // jobs that name it.
            _namedSources.insert(file);
        }
    _jobs.push_back({name, &layout, key, std::move(make)});
}

// Sources that no job names count for every job. Which these are is known only after the last call
// of job().
std::string Workshop::keyOfOtherSources() const {
    std::string key;
    for (auto& file : filesOf("packer"))
        if (!_namedSources.contains(file))
            key = digest(key + file.filename().string() + inputText(file)) + ifNotBuilt(file);
    return key;
}

// With machines chosen, a job such as "reels/gold" is left alone unless gold is among them. One
// without a slash belongs to no single machine and is left only if its inputs are the same.
bool Workshop::isLeft(const Job& job, bool hasSameInputs) const {
    if (_machines.empty()) return false;
    const auto slash = job.name.find('/');
    return slash == std::string::npos ? hasSameInputs : !_machines.contains(job.name.substr(slash + 1));
}

std::optional<Value> Workshop::notesIn(const fs::path& pack, const Job& job) const {
    const auto record = pack / recordOf(job.layout->name, job.name);
    if (!fs::exists(record)) return {};
    const auto last = parseJson(readFile(record), record.string());
    const bool isSame = last["key"].asText() == job.key;
    // A result under another key counts only in the pack's own folder, and only for a job that is
    // left alone this time.
    if (!isSame && !(pack == _out && isLeft(job, isSame))) return {};
    const auto& files = last["notes"]["files"].items();
    // A record is not enough: every file it lists must still be there.
    const bool isWhole = std::ranges::all_of(files, [&](auto& file) { return fs::exists(pack / file.asText()); });
    return isWhole ? std::optional(last["notes"]) : std::nullopt;
}

bool Workshop::takeOver(const fs::path& pack, const Job& job, const Value& notes) const {
    for (auto& file : notes["files"].items()) writeFile(_out / file.asText(), readFile(pack / file.asText()));
    return notesIn(pack, job).has_value(); // or its own packer has just begun to make it anew
}

Value Workshop::finish(const Job& job) {
    if (auto notes = notesIn(_out, job)) return *notes;
    const auto record = _out / recordOf(job.layout->name, job.name);
    fs::remove(record); // whoever is stopped now leaves no new files with an old record
    Product product(_out, *job.layout);
    const auto isTaken = [&](const fs::path& pack) {
        const auto notes = notesIn(pack, job);
        if (!notes || !takeOver(pack, job, *notes)) return false;
        product.notes = *notes;
        return true;
    };
    if (std::ranges::none_of(_others, isTaken)) {
        job.make(product);
        ++_made;
    }
    // Comes last, so a job that throws on the way has no record and is made again next time.
    writeFile(record, toJson(Value::record({{"key", job.key}, {"notes", product.notes}})));
    return product.notes;
}

void Workshop::write(const std::string& file, std::string_view bytes) {
    writeFile(_out / file, bytes);
    _files.insert(file);
}

// Deletes what the last list names and this run did not keep, then renews the list. Called before
// run(), it would delete the jobs' files from last time.
void Workshop::removeOthers() const {
    // Only what this list names: the folder may hold files of others.
    const auto list = _out / "made/files.json";
    const auto last = fs::exists(list) ? parseJson(readFile(list), list.string()) : Value::list();
    for (auto& file : last.items())
        if (!_files.contains(file.asText())) fs::remove(_out / file.asText());
    auto files = Value::list();
    for (auto& file : _files) files.push(file);
    writeFile(list, toJson(files));
}

std::map<std::string, Value> Workshop::run() {
    std::map<std::string, Value> notes;
    std::mutex lock;
    std::exception_ptr failure;
    std::atomic<std::size_t> next = 0;
    const auto others = keyOfOtherSources();
    // Changes the stored keys, so a second run() would digest them again and no longer match the
    // records.
    for (auto& job : _jobs) job.key = digest(job.key + others);
    const auto work = [&] {
        for (std::size_t i; (i = next++) < _jobs.size();) {
            try {
                auto result = finish(_jobs[i]);
                std::lock_guard guard(lock);
                // Must come before the notes are moved away in the next statement. The lock guards
                // both collections, which all threads fill.
                for (auto& file : result["files"].items()) _files.insert(file.asText());
                notes[std::string(_jobs[i].layout->name) + "/" + _jobs[i].name] = std::move(result);
                if (_tell) _tell(notes.size(), _jobs.size());
            } catch (...) {
                std::lock_guard guard(lock);
                if (!failure) failure = std::current_exception();
                // No further job is handed out; those already begun go on to their end.
                next = _jobs.size();
            }
        }
    };
    std::vector<std::thread> workers;
    // Counts from 1 because this thread works too: 8 cores give 7 more threads.
    // hardware_concurrency() may return 0, which max() turns into 1.
    for (unsigned i = 1; i < std::max(1u, std::thread::hardware_concurrency()); ++i) workers.emplace_back(work);
    work();
    for (auto& worker : workers) worker.join();
    // Thrown only after all threads are joined, since destroying one that is still joinable ends
    // the program.
    if (failure) std::rethrow_exception(failure);
    return notes;
}

} // namespace zumo::packer
