/*
 * Covers reel cells with symbols of its own that can be tapped, and reports one tap per offer.
 * offer fills _offered and keeps the callback; onTap uses the callback up but leaves the symbols
 * standing for the reveal, until endOffer or the next spin clears them. An offer has to be ended
 * before the next, as offer only adds to the list.
 */
#include "slots/machines/tapping/TappingMachine.h"

#include "slots/shell/Layout.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

TappedSymbol::TappedSymbol(const SymbolSettings& symbol, const Ref<Texture>& tile, double width, double height) {
    // The tile hides the symbol on the reel, and gives the finger the whole cell.
    add<Quad>(width, height, 0x140A20);
    if (tile) add<Image>(tile);
    auto still = symbol.image ? add<Image>(symbol.image) : nullptr;
    // A symbol without a rig stays a still image: show, loop and pose then do nothing, and play
    // only calls ended.
    if (!SpriterMCFactory::has(symbol.rigName())) return;
    _clip = SpriterMCFactory::generateInstance(symbol.rigName(),
                                               SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
    addChild(_clip);
    if (still) _clip->takePlaceOf(still);
}

void TappedSymbol::show(const std::string& animation, bool loop) {
    if (!_clip) return;
    // An animation that is cut short must not report its end later, so its listener goes first.
    _clip->removeListeners(this);
    _clip->setAnimationByName(animation, false);
    _clip->setLoop(loop);
    _clip->setCurrentFrame(0);
}

void TappedSymbol::loop(const std::string& animation) {
    show(animation, true);
    if (_clip) _clip->play();
}

void TappedSymbol::play(const std::string& animation, const Callback<>& ended) {
    show(animation, false);
    // Whoever has tapped does not wait for a rig that is still to come.
    const bool isSeen = _clip && _clip->isReady();
    if (isSeen)
        _clip->addListener(SpriterMC::COMPLETE, this, [this, ended](Event&) {
            _clip->removeListeners(this);
            ended();
        });
    if (_clip) _clip->play();
    if (!isSeen) ended();
}

void TappedSymbol::pose(const std::string& animation) {
    show(animation, false);
    if (_clip) _clip->pause();
}

bool TappingMachineView::offer(const WinLineVO& win, const std::string& animation, Callback<TappedSymbol&> tapped) {
    _tapped = std::move(tapped);
    for (auto& reel : vo().reels)
        for (int row : win.rowsOn(reel->id)) {
            // Rows outside the reel are skipped. If no cell is left, offer returns false and no
            // tap will come, so the caller must go on by itself.
            if (row < 0 || row >= reel->rows) continue;
            const auto width = reel->symbolWidth, height = reel->symbolHeight;
            auto place = static_cast<std::size_t>(row);
            auto symbol = add<TappedSymbol>(reel->shownIn(row).shown(),
                                            place < reel->tiles.size() ? reel->tiles[place] : nullptr, width, height);
            auto middle = vo().centerOf(reel->id, row);
            symbol->setPosition(middle.x - width / 2, middle.y - height / 2);
            symbol->loop(animation);
            symbol->addListener(VistrelInteractiveObject::TRIGGERED, this,
                                [this, symbol = symbol.get()](Event&) { onTap(*symbol); });
            _offered.push_back(symbol);
        }
    return !_offered.empty();
}

void TappingMachineView::onTap(TappedSymbol& symbol) {
    for (auto& one : _offered) one->setEnabled(false);
    // The member is emptied before the call, so the callback serves a single tap even if it leads
    // back here.
    std::exchange(_tapped, {})(symbol);
}

void TappingMachineView::endOffer() {
    for (auto& symbol : std::exchange(_offered, {})) symbol->cleanUp();
}

void TappingMachineView::startSpin(const MachineSpinVO& spin) {
    endOffer();
    SlotMainMachineView::startSpin(spin);
}

} // namespace zumo
