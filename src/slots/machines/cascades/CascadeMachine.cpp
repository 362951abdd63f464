/*
 * Runs a machine whose symbols fall instead of turning: winning ones burn, the rest drop into the
 * gaps, and new ones follow from above. The mediator passes two events on to the view, the blast
 * and then the filling, both with the same winning lines. The model's removeWinning belongs
 * between them, because the blast reads from the reel data what is to burn, while the filling
 * shows what the data holds afterwards. Rows travel as bit masks that winningRows makes from the
 * lines, so model and view agree on what has gone.
 */
#include "slots/machines/cascades/CascadeMachine.h"

#include "runtime/motion/Tween.h"
#include "slots/machines/cascades/Sounds.h"
#include "slots/shell/Layout.h"
#include "spriter/SpriterMCFactory.h"

#include <bit>

namespace zumo {

namespace {
/// How symbols are destroyed. The effect is the room parameter that names its rig, and the rig's name from then on.
struct Blast {
    std::string_view effect, sound, channel;
    std::set<std::string_view> symbols;
};
// The first match counts. The last entry, with no symbols, must stay last and stay there: it makes
// the search in blastOf find something for every symbol.
const Blast blasts[] = {
    {"BL_effects_major_explosion",
     sound::FIRE,
     "FireSound",
     {"175", "183", "184", "185", "186", "187", "188", "189", "190", "191"}},
    {"BL_effects_minor_explosion", sound::DUST, "DustSound", {"176", "177", "178", "179", "180", "181", "182"}},
    {"BL_effects_shatter", sound::SHATTER, "GlassSound", {"192", "194", "195", "196"}},
    {"BL_effects_shatter", "", "", {}}, // all others
};
/// A machine that has this one uses it for all symbols.
const Blast clearing{"sym_clear", sound::HARVEST, "Symbol_Clear", {}};

bool clearsAll() { return SpriterMCFactory::has(std::string(clearing.effect)); }

// Gives a reference into the tables above, never a copy, so that onBlast can tell blasts apart by
// address.
const Blast& blastOf(const SymbolVO& symbol) {
    if (clearsAll()) return clearing;
    return *std::ranges::find_if(
        blasts, [&](auto& blast) { return blast.symbols.empty() || blast.symbols.contains(symbol.shown().id); });
}

/// The rows of a reel, a bit each, whose symbols lie on a winning line.
unsigned winningRows(const std::vector<Ref<WinLineVO>>& lines, int reel) {
    // Rows 0 and 2 give binary 101. A row on several lines sets its bit once, and the range check
    // keeps the shift within mostRows.
    unsigned rows = 0;
    for (auto& line : lines)
        if (line->mode == WinMode::line)
            for (int row : line->rowsOn(reel))
                if (row >= 0 && row < CascadeReel::mostRows) rows |= 1u << row;
    return rows;
}

/// Falls faster and faster, and springs back a little.
double bounce(double time) {
    constexpr double landing = 0.7;
    // Half way to the landing, at 0.35, a quarter of the path is done; at 0.7 all of it. At 0.85
    // the symbol is back at 0.95, and at 1 it is home.
    if (time < landing) return time * time / (landing * landing);
    return 1 - 0.05 * std::sin((time - landing) / (1 - landing) * std::numbers::pi);
}
} // namespace

const Class* Ext_BL_14_SlotMachineModel::viewClass() const { return &classOf<Ext_BL_14_MachineView>(); }

void Ext_BL_14_SlotMachineModel::arrangeReel(ReelVO& reel) const {
    // Comes first, so that the settings below have the last word.
    SlotMainMachineModel::arrangeReel(reel);
    reel.symbolViews = reel.rows; // nothing scrolls in from above
    reel.viewClass = &classOf<Ext_BL_14_ReelView>();
}

void Ext_BL_14_SlotMachineModel::removeWinning(const std::vector<Ref<WinLineVO>>& lines, const Value& next) {
    auto& reels = getVO()->reels;
    // An empty board means that nothing has been removed since the reels stopped, so the strips
    // are taken up at their stop positions. Later removals find a filled board and go on from
    // where _reels stands.
    if (reels.at(0)->board.empty()) {
        _reels.clear();
        for (auto& reel : reels) _reels.emplace_back(reel->strip.length(), reel->stopPosition, reel->rows);
    }
    for (std::size_t i = 0; i < reels.size(); ++i) {
        auto& reel = *reels[i];
        const auto gone = winningRows(lines, reel.id);
        // Before position() is asked below, which has to account for the symbols that moved in.
        _reels[i].remove(gone);
        std::vector<Ref<SymbolVO>> board;
        // New symbols take the top rows and the survivors keep their order below. With rows 0 and
        // 2 of three gone, two new ones come in and the old row 1 becomes row 2. What `next` tells
        // goes before the strip.
        for (int row = 0; row < std::popcount(gone); ++row) {
            auto& told = next[reel.id][row];
            board.push_back(present(told) ? symbolNamed(text(told)) : reel.strip[_reels[i].position(row)]);
        }
        for (int row = 0; row < reel.rows; ++row)
            if (!(gone >> row & 1)) board.push_back(reel.at(row));
        // Put in place only now, since the loop above still reads the old symbols through at().
        reel.board = std::move(board);
    }
}

// Nothing turns here.
MachineSpinVO Ext_BL_14_SlotMachineModel::getSpinVO() const {
    auto spin = SlotMainMachineModel::getSpinVO();
    spin.haveClocks = false;
    return spin;
}

void Ext_BL_14_ReelView::setOff(bool) {
    for (int row = 0; row < vo().rows; ++row) stopMotionsOf(&symbolIn(row)); // it may still be filling up
    animate(*art()->clock, this, 0.2, ease::cubicIn).alpha(0);
}

void Ext_BL_14_ReelView::runOut() {
    animate(*art()->clock, this, 0.2, ease::cubicIn).alpha(1);
    // From the bottom up: with three rows the delays are 0.25, 0.375 and 0.5 seconds. Row 0 lands
    // last, so its end is the end of the reel.
    for (int row = vo().rows - 1; row >= 0; --row) {
        auto landing = fall(row, -1, (vo().rows + 1 - row) / 8.0, 0.3);
        if (row == 0) landing->onEnd([this] { rest(); });
    }
}

Ref<Motion> Ext_BL_14_ReelView::fall(int row, int from, double delay, double seconds) {
    auto& symbol = symbolIn(row);
    stopMotionsOf(&symbol);
    symbol.show(vo().shownIn(row));
    symbol.setVisible(true);
    // Set at once, so the symbol waits at its starting row while the delay runs.
    symbol.setY(from * vo().symbolHeight);
    return animate(*art()->clock, this, &symbol, seconds, bounce).y(row * vo().symbolHeight).delay(delay).onEnd([this] {
        dispatch(SYMBOL_LANDED, true);
    });
}

void Ext_BL_14_ReelView::blast(int row) {
    auto& shown = vo().shownIn(row);
    // Hidden before the checks below, so the symbol goes even when there is no effect to play.
    symbolIn(row).setVisible(false);
    std::string effect(blastOf(shown).effect);
    if (!SpriterMCFactory::has(effect)) return;
    auto clip =
        SpriterMCFactory::generateInstance(effect, SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
    // A rig that is still to come would burn on the symbols after this one.
    if (!clip->isReady()) return;
    clip->setTexture("symbol.png", shown.shown().image); // its own picture burns
    clip->setLoop(false);
    clip->setTouchable(false);
    clip->setY(row * vo().symbolHeight);
    clip->addListener(SpriterMC::COMPLETE, clip.get(), &SpriterMC::cleanUp);
    winLayer().addChild(clip); // flames reach beyond the window
    clip->play();
}

void Ext_BL_14_ReelView::fillGap(unsigned rows, bool inTurn) {
    int from = vo().rows;
    for (int row = vo().rows - 1; row >= 0; --row) {
        // Looks for the next survivor above. If only the bottom one of three rows is gone, rows 2
        // and 1 are filled from 1 and 0, and row 0 gets -1, a new symbol. The test for 0 comes
        // first because a shift by a negative number is undefined.
        do --from;
        while (from >= 0 && (rows >> from & 1));
        // Nothing below it has gone, so it stays where it is.
        if (from == row) continue;
        if (inTurn) {
            // Reel 2 starts after 0.4 seconds, just as reel 1 has landed. A second new symbol
            // starts from -2, above the first.
            fall(row, from, 0.2 * vo().id, 0.2);
            continue;
        }
        // What was in sight falls at once. The new ones follow one by one, through all reels.
        if (from >= 0)
            fall(row, from, 0, 0.2);
        else
            fall(row, -1, 0.5 + 0.04 * (vo().rows * vo().id + vo().rows - row), 0.2);
    }
}

DisplayObject* Ext_BL_14_MachineView::hitTest(Point local) {
    // The machine takes touches for its whole area itself, so that onTouch hears them wherever
    // they fall. Without reels there is no last one to measure by.
    if (!visible() || !touchable() || reels().empty()) return nullptr;
    auto& last = *reels().back();
    const Rectangle area{0, 0, last.x() + last.vo().symbolWidth, last.vo().rows * last.vo().symbolHeight};
    return area.contains(local) ? this : nullptr;
}

void Ext_BL_14_MachineView::stopReel(std::size_t index) {
    reels()[index]->stopSpin();
    // Each reel stops the next a tenth of a second later; five reels take 0.4 seconds.
    if (index + 1 < reels().size()) clock().after(0.1, this, [this, index] { stopReel(index + 1); });
}

void Ext_BL_14_MachineView::blast(const std::vector<Ref<WinLineVO>>& lines) {
    for (std::size_t i = 0; i < reels().size(); ++i)
        for (int row = 0; row < reel(i).vo().rows; ++row)
            if (winningRows(lines, reel(i).vo().id) >> row & 1) reel(i).blast(row);
}

void Ext_BL_14_MachineView::fillGaps(const std::vector<Ref<WinLineVO>>& lines, bool inTurn) {
    for (std::size_t i = 0; i < reels().size(); ++i) reel(i).fillGap(winningRows(lines, reel(i).vo().id), inTurn);
}

void Ext_BL_14_MachineMediator::onRegister() {
    SlotMachineMediator::onRegister();
    listen(PLAY_EFFECT_ANIMATION, &Ext_BL_14_MachineMediator::onBlast);
    listen(UPDATE_REELS, &Ext_BL_14_MachineMediator::onUpdateReels);
    listeners().listen(view(), Ext_BL_14_ReelView::SYMBOL_LANDED, &Ext_BL_14_MachineMediator::onSymbolLanded);
    listeners().listen(view(), TouchEvent::TOUCH, &Ext_BL_14_MachineMediator::onTouch);
    loadEffects();
}

void Ext_BL_14_MachineMediator::onTouch(TouchEvent& event) {
    if (event.on(view(), TouchPhase::began)) dispatch<SlotMachineEvent>(HURRY, view().vo().id);
}

void Ext_BL_14_MachineMediator::onSymbolLanded() {
    auto& pace = CascadePace::of(*room);
    // Each name serves as its own channel too, and an empty one is passed over.
    for (auto sound : {pace.landing, clearsAll() ? pace.clearing : ""})
        if (!sound.empty()) playRoomSound(std::string(sound), std::string(sound));
}

void Ext_BL_14_MachineMediator::loadEffects() {
    auto load = [this](const Blast& blast) {
        std::string name(blast.effect);
        auto rig = config->getAsset(room->getParam(name));
        // Rooms without such an asset go without the effect, and a rig the factory already has is
        // not loaded again.
        if (!rig || SpriterMCFactory::has(name)) return;
        auto folder = name + "/";
        SpriterMCFactory::loadRig(name, rig->remoteUrl, {room->animations().getAtlasPool(folder), folder});
    };
    for (auto& blast : blasts) load(blast);
    load(clearing);
}

void Ext_BL_14_MachineMediator::onBlast(WinEvent& event) {
    if (event.machineId != view().vo().id) return;
    // However many symbols burn, it is one fire.
    std::set<const Blast*> heard;
    // Must run before the winners leave the reel data, or the sounds would be chosen by their
    // successors.
    for (auto& reel : view().vo().reels)
        for (int row = 0; row < reel->rows; ++row)
            if (winningRows(event.lines, reel->id) >> row & 1) heard.insert(&blastOf(reel->shownIn(row)));
    for (auto* blast : heard) playSound(std::string(blast->sound), std::string(blast->channel));
    machine().blast(event.lines);
}

void Ext_BL_14_MachineMediator::onUpdateReels(WinEvent& event) {
    if (event.machineId == view().vo().id) machine().fillGaps(event.lines, CascadePace::of(*room).inTurn);
}

} // namespace zumo
