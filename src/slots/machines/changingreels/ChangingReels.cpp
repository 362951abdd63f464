/*
 * Changes what reels show after they have stopped: single cells turn over or ride through a gate,
 * or one large symbol covers several reels until they turn again. ActionChangeReels sends a
 * request with the spin's data and waits for the answer event or its own time limit. Mediators
 * derived from ChangingMachineMediator do the change and send the answer with its helpers. The
 * record of a cell must be changed before its view is, because the view draws from the record.
 */
#include "slots/machines/changingreels/ChangingReels.h"

#include "runtime/core/Log.h"
#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/shell/Layout.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

// The symbol shrinks to no width while it moves to the middle, so a symbol 100 wide goes to x = 50
// and seems to turn about its own axis. At that moment it cannot be seen, and refresh puts the new
// one there.
void ChangingReelView::turnOver(int row) {
    auto& symbol = symbolIn(row);
    constexpr double half = ChangingMachineView::turningTime / 2;
    double middle = vo().symbolWidth / 2;
    auto turn = make<Timeline>(this);
    turn->then(tween(this, &symbol, half, ease::sineIn).x(middle).scaleX(0).onEnd([this, row] { refresh(row); }));
    turn->then(tween(this, &symbol, half, ease::sineOut).x(0).scaleX(1));
    turn->start(*art()->clock);

    auto beams = art()->texture("fx_beams");
    if (!beams) return;
    auto light = winLayer().add<Image>(beams);
    light->setTouchable(false);
    light->centerPivot();
    light->setPosition(middle, (row + 0.5) * vo().symbolHeight);
    light->setScale(0.2);
    // Lasts 0.6 seconds against 0.4 for the turn, so the light fades out after the new symbol
    // stands.
    animate(*art()->clock, light.get(), light, 3 * half).scale(1.3).rotation(1).alpha(0).onEnd([light = light.get()] {
        light->removeFromParent();
    });
}

// The record must hold the new symbol at the call, as it is drawn at once, under the gate. Without
// a gate the symbol still rides up.
void ChangingReelView::rideThrough(int row, const Ref<Texture>& gate) {
    refresh(row);
    constexpr double afar = 0.25, seconds = ChangingMachineView::turningTime;
    const Point size{vo().symbolWidth, vo().symbolHeight}, place{0, row * size.y};
    auto& symbol = symbolIn(row);
    symbol.setScale(afar);
    // Keeps the small symbol in the centre of its cell: at a quarter of a width of 100 it is 25
    // wide and starts at 37.5.
    symbol.setPosition(place + size * ((1 - afar) / 2));
    animate(*art()->clock, this, &symbol, seconds, ease::quadIn).x(place.x).y(place.y).scale(1);

    if (!gate) return;
    auto passed = winLayer().add<Image>(gate);
    passed->setTouchable(false);
    passed->centerPivot();
    passed->setPosition(place + size * 0.5);
    animate(*art()->clock, passed.get(), passed, 1.5 * seconds, ease::quadIn)
        .scale(2.2)
        .alpha(0)
        .onEnd([passed = passed.get()] { passed->removeFromParent(); });
}

// Called on the leftmost reel, which owns the picture and the win animation for the whole width.
// `looks` must not be null, so a result of enlarged has to be checked first.
void ChangingReelView::cover(const LargeSymbolVO& symbol, double width) {
    const double rowHeight = vo().symbolHeight, height = vo().rows * rowHeight - vo().symbolHeightVariation;
    const Rectangle whole{0, 0, width, height};
    _large = make<SymbolVO>(symbol.looks);
    _picture = coverLayer().add<Sprite>();
    _picture->setTouchable(false);
    if (auto& picture = symbol.looks->image)
        _picture->add<Image>(picture)->setSize(width, height);
    else
        _picture->addChild(playing(*symbol.looks));
    _win = winLayer().add<SymbolAnimation>(art(), width, height);
    // With rows 100 high, row 1 opens from a strip at y = 100 over the full width. Without a row
    // it opens from a point in the centre.
    open(symbol.row ? Rectangle{0, *symbol.row * rowHeight, width, rowHeight} : Rectangle{width / 2, height / 2, 0, 0},
         whole);
    _isCovered = true;
}

/// Its rig fills the reels by itself.
Ref<SpriterAnimation> ChangingReelView::playing(const SymbolSettings& looks) {
    auto rig = SpriterMCFactory::generateInstance(looks.rigName(),
                                                  SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
    rig->setAnimationByName(looks.animation, false);
    rig->setLoop(false);
    rig->play();
    return rig;
}

void ChangingReelView::open(Rectangle from, const Rectangle& whole) {
    // The picture has its full size from the start, and just the clip grows. The small symbols are
    // still seen around it until stopWins hides them at the end.
    _picture->setClipRect(from);
    animate(*art()->clock, this, _picture, ChangingMachineView::openingTime, ease::quadInOut)
        .number(0, 1,
                [picture = _picture.get(), from, whole](double share) {
                    picture->setClipRect(Rectangle{mix(from.x, whole.x, share), mix(from.y, whole.y, share),
                                                   mix(from.width, whole.width, share),
                                                   mix(from.height, whole.height, share)});
                })
        .onEnd([this] { stopWins(); });
}

// `_large` stays empty here, so showWin draws nothing on this reel and the one where the symbol
// begins shows the win for both.
void ChangingReelView::beCovered() { _isCovered = true; }

void ChangingReelView::showWin(const WinLineVO& win, Color color, double thickness, bool moving) {
    if (!_isCovered) return ReelView::showWin(win, color, thickness, moving);
    // A line that has no row on this reel leaves the large symbol as it is.
    if (!_large || win.rowsOn(vo().id).empty()) return;
    _picture->setVisible(false);
    auto show = moving ? &SymbolAnimation::play : &SymbolAnimation::hold;
    (_win.get()->*show)(*_large, nullptr, color, thickness);
}

// Also runs when the large symbol has opened. The base goes first, so the small symbols are hidden
// whatever it has done to them.
void ChangingReelView::stopWins() {
    ReelView::stopWins();
    if (!_isCovered) return;
    // They would shine through where the large one moves.
    for (int row = 0; row < vo().rows; ++row) symbolIn(row).setVisible(false);
    if (!_large) return;
    _win->stop();
    _picture->setVisible(true);
}

void ChangingReelView::setOff(bool fromRest) {
    // The flag has to fall before stopWins is called below, which would otherwise hide the small
    // symbols again. Reels that were merely covered have neither part, hence the check for null.
    if (std::exchange(_isCovered, false)) {
        for (auto* part : {static_cast<Sprite*>(_picture.get()), static_cast<Sprite*>(_win.get())})
            if (part) part->cleanUp();
        _large = nullptr;
        _picture = nullptr;
        _win = nullptr;
        stopWins();
    }
    ReelView::setOff(fromRest);
}

void ChangingMachineView::cover(const LargeSymbolVO& symbol) {
    auto& first = reel(symbol.reel);
    // Counts the gaps between the reels too: three reels of 100 with a distance of 10 make 320.
    first.cover(symbol, symbol.reels * first.vo().symbolWidth + (symbol.reels - 1) * vo().distanceBetweenReels);
    for (int next = 1; next < symbol.reels; ++next) reel(symbol.reel + static_cast<std::size_t>(next)).beCovered();
}

void ChangingMachineModel::arrangeReel(ReelVO& reel) const {
    SlotMainMachineModel::arrangeReel(reel);
    // The machine view casts its reels to this class, and the cast would throw for another one.
    reel.viewClass = &classOf<ChangingReelView>();
}

void ActionChangeReels::execute() {
    // Listens before it asks, so an answer that comes at once is not missed.
    listen(_answer, &ActionChangeReels::onChanged);
    after(5, [this] { actionCompleted(); }); // whatever has become of the machine
    dispatch<ReelChangeEvent>(_request, spin().machineId, spin().win.featureData, result().wins);
}

void ActionChangeReels::onChanged(SlotMachineEvent& event) {
    if (event.machineId == spin().machineId) actionCompleted();
}

void ChangingMachineMediator::answer(EventType type, double seconds) {
    clock->after(seconds, this, [this, type] { dispatch<SlotMachineEvent>(type, view().vo().id); });
}

void ChangingMachineMediator::turnOver(std::size_t reel, int row, const Ref<SymbolSettings>& back) {
    // The record comes first, since the view reads it halfway through the turn.
    view().vo().reels.at(reel)->put(row, back);
    machine().reel(reel).turnOver(row);
}

// Looks for a picture first and gives it the rig of `mode`. The row matters just when there is no
// picture.
Ref<SymbolSettings> ChangingMachineMediator::enlarged(const std::string& symbolId, std::string_view part, int mode,
                                                      std::optional<int> row) const {
    auto large = make<SymbolSettings>();
    large->id = symbolId;
    large->image = room->pictureOf(*room->symbols().get(symbolId), part, mode);
    if (large->image) {
        large->mode = mode;
        return large;
    }
    if (row && SpriterMCFactory::has(large->rigName()))
        if (auto names = SpriterMCFactory::generateInstance(large->rigName())->getAnimationNames();
            *row < std::ssize(names)) {
            // Relies on the order of the rig's animations: row 0 takes the first name, row 1 the
            // second. A row beyond the last name ends in the error below and a null result.
            large->animation = names[static_cast<std::size_t>(*row)];
            return large;
        }
    log::error("ChangingReels", "room {} has no picture \"{}\" of symbol {}", room->id(), part, symbolId);
    return nullptr;
}

} // namespace zumo
