/*
 * Turns the room's settings into the records that a machine is shown and spun from. RoomSymbols
 * holds one settings object for each id, which symbols on strips and boards can share. A reel
 * shows its strip until put() lays a board over the visible rows. Lists such as the rigs and spin
 * speeds all go through splitList().
 */
#include "slots/reels/MachineRecords.h"

#include "runtime/core/Log.h"
#include "slots/shell/Layout.h"

namespace zumo {

// "a,,b" gives three parts, the middle one empty. An empty text gives one empty part, so the
// result always has at least one.
std::vector<std::string> splitList(std::string_view list) {
    std::vector<std::string> parts;
    for (std::size_t from = 0;;) {
        auto comma = list.find(',', from);
        parts.emplace_back(list.substr(from, comma == list.npos ? comma : comma - from));
        if (comma == list.npos) return parts;
        from = comma + 1;
    }
}

std::vector<Value> linesInOrder(const Value& byId) {
    std::multimap<std::int64_t, Value> lines;
    for (auto& [id, line] : byId.members()) lines.emplace(whole(Value(id)), line);
    std::vector<Value> inOrder;
    for (auto& [id, line] : lines) inOrder.push_back(line);
    return inOrder;
}

RoomSymbols::RoomSymbols(const Value& symbols) {
    for (auto& [id, entry] : symbols.members()) {
        auto settings = make<SymbolSettings>();
        settings->id = id;
        settings->type = text(entry["type"]);
        settings->imageId = text(entry["symbol_image_id"]);
        settings->soundId = text(entry["sound_id"]);
        settings->description = text(entry["description"]);
        settings->isGlobal = looselyEqual(entry["is_global"], 1);
        settings->rigs = splitList(text(entry["animation_config_path"]));
        settings->rigFolders = splitList(text(entry["animation_folder_path"]));
        byId.emplace(id, settings);
        // The word counts in whichever member it stands, not just the type. Of several such
        // symbols the last one read is kept.
        if (std::ranges::any_of(entry.members(), [](auto& member) { return looselyEqual(member.second, "WILD"); }))
            wild = settings;
    }
}

Ref<SymbolSettings> RoomSymbols::get(const std::string& id) {
    if (auto found = byId.find(id); found != byId.end()) return found->second;
    log::error("RoomSymbols", "symbol {} is on a strip but not in the room's settings", id);
    auto unknown = make<SymbolSettings>();
    unknown->id = id;
    return byId.emplace(id, unknown).first->second;
}

ReelStrip::ReelStrip(std::vector<Ref<SymbolVO>> symbols) : _symbols(std::move(symbols)) {
    // wrap() divides by the length, so an empty strip must not get past here.
    if (_symbols.empty()) throw std::invalid_argument("a reel's strip is empty");
}

int ReelStrip::wrap(std::int64_t position) const {
    // The remainder takes the sign of the position: on a strip of 20, -3 stays -3 and becomes 17
    // below, while 43 gives 3.
    auto rest = static_cast<int>(position % length());
    return rest < 0 ? rest + length() : rest;
}

PaylineVO::PaylineVO(const Value& entry)
    : id(static_cast<int>(whole(entry["payline_number"]))),
      leftToRight(looselyEqual(entry["orientation"], "L")),
      color(static_cast<std::uint32_t>(number(entry["payline_color"], 0))) {
    double scale = SlotViewConfig::unit();
    for (auto& point : entry["reelwise_coordinates"].items())
        points.push_back({number(point["x"], 0) * scale, number(point["y"], 0) * scale});
}

void ReelVO::put(int row, const Ref<SymbolSettings>& symbol) {
    if (row < 0 || row >= rows) return;
    // The first change copies the visible rows from the strip; later ones find the board full and
    // keep what was put there before.
    for (int next = static_cast<int>(board.size()); next < rows; ++next) board.push_back(strip[stopPosition + next]);
    auto& place = board[static_cast<std::size_t>(row)];
    // A new record instead of a change to the old one, which the strip shares: the strip must keep
    // its own symbol.
    auto other = make<SymbolVO>(symbol);
    other->winMultiplier = place->winMultiplier;
    place = other;
}

const PaylineVO* MachineVO::payline(int number) const {
    auto found = std::ranges::find(paylines, number, &PaylineVO::id);
    return found == paylines.end() ? nullptr : &*found;
}

// Reckons with the first reel's measures for all. With cells of 164 and a distance of 9, reel 2,
// row 1 has its middle at 428, 246.
Point MachineVO::centerOf(int reel, int row) const {
    if (reels.empty()) return {};
    double width = reels[0]->symbolWidth, height = reels[0]->symbolHeight;
    return {(width + distanceBetweenReels) * reel + width / 2, (row + 0.5) * height};
}

SpinSpeeds SpinSpeeds::read(std::string_view list) {
    SpinSpeeds speeds;
    auto parts = splitList(list);
    double* fields[] = {&speeds.spin,       &speeds.stop,      &speeds.gap,  &speeds.forcedSpin,
                        &speeds.forcedStop, &speeds.forcedGap, &speeds.delay};
    // "0.2,-1" sets spin to 0.2 and stop to 0, and the rest stay at 0.5. Entries beyond the
    // seventh are ignored.
    for (std::size_t i = 0; i < parts.size() && i < std::size(fields); ++i)
        *fields[i] = std::max(0.0, number(parts[i], 0.5));
    return speeds;
}

SpinSpeeds SpinSpeeds::readClocks(std::string_view list) {
    constexpr double fastest = 0.01;
    auto speeds = read(list);
    // Only the two spin times have this floor; stops and gaps may be 0. A seventh entry in the
    // list gives way to the fixed delay.
    speeds.spin = std::max(speeds.spin, fastest);
    speeds.forcedSpin = std::max(speeds.forcedSpin, fastest);
    speeds.delay = 0.25;
    speeds.haveClocks = true;
    return speeds;
}

} // namespace zumo
