/*
 * Turns the server's values into the record that a machine's view draws from, and keeps the list
 * of a room's machines. configure() builds a whole new record from the strips, carrying the
 * paylines over; stops, boards, replacements and multipliers are then written into that record's
 * reels and symbols. getSpinVO() works out the timing of a spin from the room's speeds and the
 * measures of the reels, so it depends on the record as it is at that moment.
 */
#include "slots/reels/SlotMachineModel.h"

#include "runtime/core/Log.h"
#include "slots/reels/Layout.h"

namespace zumo {

namespace {
using Layout = SlotViewConfig;
namespace RoomKey = SlotViewConfigRoomKeys;
} // namespace

void SlotMachineModel::init(int id, Room room) {
    _vo->id = id;
    _room = std::move(room);
}

void SlotMachineModel::configure(const Value& strips) {
    if (strips.empty() || !strips.isList()) throw std::invalid_argument("a machine without reels");
    auto vo = make<MachineVO>();
    vo->id = _vo->id;
    vo->paylines = _vo->paylines;
    vo->paylineThickness = _vo->paylineThickness;
    vo->distanceBetweenReels = Layout::value(RoomKey::MACHINE_TILE_BORDER_WIDTH_RC);
    for (auto& strip : strips.items()) {
        std::vector<Ref<SymbolVO>> symbols;
        for (auto& id : strip.items()) symbols.push_back(make<SymbolVO>(_room.symbols->get(text(id))));
        vo->reels.push_back(make<ReelVO>(static_cast<int>(vo->reels.size()), ReelStrip(std::move(symbols))));
        arrangeReel(*vo->reels.back());
    }
    if (_room.dress) _room.dress(*vo);
    // Assigned only when the new record is complete, so an exception on the way leaves the old one
    // in use.
    _vo = vo;
    // The list points at symbols of the record just given up; the new reels have symbols of their
    // own.
    _replaced.clear();
}

void SlotMachineModel::changeStrips(const Value& strips) {
    // A copy of the list, because configure() replaces _vo and this method still needs the old
    // reels.
    const auto before = _vo->reels;
    configure(strips);
    // The old rows become the board of the new reel, over its strip. A reel without a counterpart,
    // or with another number of rows, shows its new strip at once.
    for (std::size_t i = 0; i < std::min(before.size(), _vo->reels.size()); ++i)
        if (before[i]->rows == _vo->reels[i]->rows)
            for (int row = 0; row < before[i]->rows; ++row) _vo->reels[i]->board.push_back(before[i]->at(row));
}

void SlotMachineModel::arrangeReel(ReelVO& reel) const {
    reel.rows = _room.rows;
    reel.symbolViews = 3 * reel.rows;
    // Three tiles high in all, whatever the rows: with a tile of 100, 4 rows make symbols of 75 by
    // 75.
    reel.symbolWidth = reel.symbolHeight = Layout::value(RoomKey::TILE_DIMENSION) * 3 / reel.rows;
    reel.symbolHeightVariation = _room.symbolHeightVariation;
}

void SlotMainMachineModel::arrangeReel(ReelVO& reel) const {
    SlotMachineModel::arrangeReel(reel);
    // For 3 rows that is 6 views instead of 9, so a stretch of the spin covers 3 rows rather than
    // 6.
    reel.symbolViews = 2 * reel.rows;
}

void SlotMachineModel::setPaylines(const Value& entries) {
    _vo->paylines.clear();
    for (auto& [key, entry] : entries.members()) {
        auto& line = _vo->paylines.emplace_back(entry);
        // An entry that bears no number takes its key for one, so such a key has to be a whole
        // number.
        if (!entry.has("payline_number")) line.id = static_cast<int>(whole(Value(key)));
    }
    std::ranges::stable_sort(_vo->paylines, {}, &PaylineVO::id);
    _vo->paylineThickness = Layout::value(RoomKey::MACHINE_PAYLINE_THICKNESS);
}

void SlotMachineModel::countPaylines(const Value& byId) {
    _vo->paylines.clear();
    for (auto& entry : linesInOrder(byId)) {
        auto& line = _vo->paylines.emplace_back(entry);
        line.id = static_cast<int>(_vo->paylines.size());
    }
    _vo->paylineThickness = Layout::value(RoomKey::MACHINE_PAYLINE_THICKNESS);
}

MachineSpinVO SlotMachineModel::getSpinVO() const {
    auto& speeds = _room.speeds;
    ReelSpinVO reel{.normal = {speeds.spin, speeds.stop, ease::linear, ease::backOut},
                    .forced = {speeds.forcedSpin, speeds.forcedStop, ease::linear, ease::sineOut}};
    MachineSpinVO spin{{}, speeds.gap, speeds.forcedGap, speeds.delay};
    if (speeds.haveClocks) spin.haveClocks = true, spin.rest = 0.1;
    for (auto& vo : _vo->reels) {
        if (speeds.haveClocks) {
            // However many rows come in, their time is that of two.
            reel.normal.stop = 2 * speeds.stop / vo->rows;
            reel.forced.stop = 2 * speeds.forcedStop / vo->rows;
        }
        // As many rows as there are spare views: with 9 views and 3 rows the topmost goes from row
        // -6 to row 0 in a stretch of 6, and one more would open a gap above it. At least 1, since
        // a stretch of 0 rows would repeat without moving.
        reel.rowsPerTween = std::max(1, vo->symbolViews - vo->rows);
        spin.reels.push_back(reel);
    }
    return spin;
}

void SlotMachineModel::updateStopPositions(const Value& stops) {
    if (stops.size() < _vo->reels.size())
        log::error("SlotMachineModel", "{} stop positions for {} reels", stops.size(), _vo->reels.size());
    for (auto& reel : _vo->reels) {
        reel->stopPosition = reel->strip.wrap(whole(stops[reel->id]));
        // The last board would otherwise lie over the new stop position. For the same reason
        // showBoard() has to come after this call, not before it.
        reel->board.clear();
    }
}

void SlotMachineModel::showBoard(const Value& board) {
    auto fits = [&](auto& reel) {
        auto& rows = board[reel->id];
        return std::ssize(rows.items()) == reel->rows &&
               std::ranges::all_of(rows.items(), [&](auto& id) { return _room.symbols->byId.contains(text(id)); });
    };
    // Every reel is checked for its number of rows and for known ids before one is changed, so a
    // board is taken whole or not at all.
    if (!std::ranges::all_of(_vo->reels, fits)) return;
    for (auto& reel : _vo->reels) {
        reel->board.clear();
        for (auto& id : board[reel->id].items()) reel->board.push_back(symbolNamed(text(id)));
    }
}

// Hands out the strip's own object, not a copy, so later changes reach the board as well. The
// first match will do, because replacing, painting and multiplying here go by id and treat its
// namesakes alike. An id on no strip gets a new object.
Ref<SymbolVO> SlotMachineModel::symbolNamed(const std::string& id) const {
    // What happens to a symbol happens to it wherever it is.
    for (auto& reel : _vo->reels)
        for (auto& symbol : reel->strip)
            if (symbol->original->id == id) return symbol;
    return make<SymbolVO>(_room.symbols->get(id));
}

std::vector<int> SlotMachineModel::stopPositions() const {
    std::vector<int> stops;
    for (auto& reel : _vo->reels) stops.push_back(reel->stopPosition);
    return stops;
}

void SlotMachineModel::replaceSymbols(const Value& replacementById) {
    _replaced.clear();
    for (auto& reel : _vo->reels)
        for (auto& symbol : reel->strip)
            if (auto& id = replacementById[symbol->original->id]; present(id)) {
                symbol->replacement = _room.symbols->get(text(id));
                _replaced.push_back(symbol);
            }
}

void SlotMachineModel::undoSymbolsReplace() {
    // The exchange empties the list first, so a second call finds nothing to undo.
    for (auto& symbol : std::exchange(_replaced, {})) symbol->replacement = nullptr;
}

void SlotMachineModel::paintWild(const std::string& symbolId, const Ref<Texture>& face) {
    auto wild = _room.symbols->wild;
    if (face && wild) {
        // The wild's settings belong to the whole room, so a face for this machine goes into a
        // copy. Id and type stay those of the wild; without a face, the shared settings are used
        // as they are.
        auto own = make<SymbolSettings>();
        own->id = wild->id;
        own->type = wild->type;
        own->soundId = wild->soundId;
        own->image = face;
        own->mode = 1; // without a rig: that of the wild would show another picture
        wild = own;
    }
    for (auto& reel : _vo->reels)
        for (auto& symbol : reel->strip)
            if (symbol->shown().id == symbolId) symbol->painted = wild;
}

void SlotMachineModel::forgetWins() {
    for (auto& reel : _vo->reels)
        for (auto& symbol : reel->strip) symbol->winMultiplier = 1;
}

void SlotMachineModel::setWinMultiplier(const std::string& symbolId, int multiplier) {
    for (auto& reel : _vo->reels)
        for (auto& symbol : reel->strip)
            if (symbol->shown().id == symbolId) symbol->winMultiplier = multiplier;
}

Ref<SlotMachineModel> RoomMachines::add(const Class& modelClass, const SlotMachineModel::Room& room) {
    static int lastId = 0; // never one that an earlier room's machine had
    auto machine = cast<SlotMachineModel>(injector().make(modelClass));
    // Checked before init() and the list, so a class of the wrong kind uses up no id and leaves
    // the room as it was.
    if (!machine) throw std::logic_error(std::string(modelClass.name()) + " is no machine model");
    machine->init(++lastId, room);
    _machines.push_back(machine);
    return machine;
}

void RoomMachines::remove(int id) {
    std::erase_if(_machines, [id](auto& machine) { return machine->id() == id; });
}

Ref<SlotMachineModel> RoomMachines::get(int id) const {
    auto found = std::ranges::find(_machines, id, [](auto& machine) { return machine->id(); });
    return found == _machines.end() ? nullptr : *found;
}

Ref<SlotMainMachineModel> RoomMachines::main() const {
    // The machine added first counts as the main one. If it is of another class, the cast gives
    // null, just as an empty room does.
    return _machines.empty() ? nullptr : cast<SlotMainMachineModel>(_machines.front());
}

} // namespace zumo
