/*
 * Lays out a machine's reels and runs a spin over all of them. startSpin() sets them off together,
 * stopSpin() stops them in turn after a delay, and each reel's completion event comes back to
 * onReelComplete(), which reports the end of the spin once none is moving. Delayed steps are put
 * on the clock in this view's name, so one cancel clears whatever a spin has left. The main
 * machine's view adds anticipation: it holds back a reel when those before it show enough bonus
 * symbols.
 */
#include "slots/reels/SlotMachineView.h"

namespace zumo {

namespace {
constexpr Color allWaysColor = 0xFF2A2A;
}

void SlotMachineView::update(Ref<MachineVO> machine, Ref<MachineArt> art) {
    // Waiting calls hold indices into _reels, which is about to be emptied. Before the first
    // update there is no art and nothing to cancel.
    if (_art) clock().cancel(this);
    _vo = std::move(machine);
    _art = std::move(art);
    for (auto& child : std::vector(children())) child->cleanUp();
    _reels.clear();
    _spinning = false;

    // The order of these declarations is the order of the layers: wins lie over the paylines,
    // those over the covers, and the tiles are at the bottom.
    auto tiles = add<Sprite>(), reels = add<Sprite>(), covers = add<Sprite>(), lines = add<Sprite>(),
         wins = add<Sprite>();
    tiles->setTouchable(false);
    if (auto area = _art->playArea)
        tiles->setClipRect(Rectangle{area->x - this->x(), area->y - y(), area->width, area->height});
    double next = 0;
    for (auto& vo : _vo->reels) {
        const auto [x, y] = vo->place.value_or(Point{next, 0});
        auto place = [&](const Ref<Texture>& texture, double left, double top) {
            if (texture) tiles->add<Image>(texture)->setPosition(left, top);
        };
        for (std::size_t row = 0; row < vo->tiles.size(); ++row)
            place(vo->tiles[row], x, y + static_cast<double>(row) * vo->symbolHeight);
        for (std::size_t row = 0; row < vo->borders.size(); ++row)
            if (auto& border = vo->borders[row])
                place(border, x + vo->symbolWidth, y + static_cast<double>(row) * border->height());

        auto reel = vo->viewClass ? cast<ReelView>(vo->viewClass->create()) : make<ReelView>();
        reel->init(vo, _art);
        reel->setPosition(x, y);
        reels->addChild(reel);
        for (auto [layer, place] : {std::pair(&reel->coverLayer(), covers), {&reel->winLayer(), wins}}) {
            layer->setPosition(x, y);
            place->addChild(Ref<Sprite>(layer));
        }
        reel->addListener(ReelView::SPIN_ANIMATION_COMPLETE, this,
                          [this, index = _reels.size()](Event&) { onReelComplete(index); });
        _reels.push_back(reel);
        // With a width of 100 and a distance of 5, reels without a place of their own start at 0,
        // 105 and 210. One that has a place moves those after it along.
        next = x + vo->symbolWidth + _vo->distanceBetweenReels;
    }
    _paylines = lines->add<SlotMachinePaylinesView>(_vo, _art);
    // Undoes the view's own offset, since the points of the lines are not counted from the view.
    _paylines->setPosition(-this->x(), -y());
}

void SlotMachineView::startSpin(const MachineSpinVO& spin) {
    stopWins();
    // The reels may still be running out: what remains of their stop would stop this spin, too.
    clock().cancel(this);
    // forceStop() takes a pointer here for a wait that is still running, so a cancelled one must
    // not stay.
    _beforeStop = nullptr;
    _spin = spin;
    _began = clock().now();
    _spinning = true;
    _forced = false;
    for (std::size_t i = 0; i < _reels.size(); ++i) _reels[i]->startSpin(spin.reels[i]);
}

void SlotMachineView::stopSpin(bool isBonusPending) {
    if (!_spinning || _reels.empty()) return;
    _gap = _forced ? _spin.forcedStopGap : _spin.stopGap;
    const bool atOnce = _forced || (isBonusPending && _spin.haveClocks);
    _beforeStop = clock().after(atOnce ? 0 : _spin.delayBeforeStop, this, [this] {
        _beforeStop = nullptr;
        _spin.haveClocks ? stopByClocks() : stopReel(0);
    });
}

// They turn in passes of one and a half rows. Each waits a little longer than the one before it, for the end of a pass,
// and for some passes more.
void SlotMachineView::stopByClocks() {
    for (std::size_t index = 0; index < _reels.size(); ++index) {
        const auto place = static_cast<double>(index);
        clock().after(_forced ? 0 : 0.1 * (place + 1), this, [this, index, place] {
            const double pass = 1.5 * _reels[index]->spin().spinDelay();
            // With a spin delay of 0.1 a pass takes 0.15. At 0.4 after the start, 0.1 of the third
            // pass is over and 0.05 remains; the reel with index 2 then waits two passes more,
            // 0.35 in all.
            const double rest = pass - std::fmod(clock().now() - _began, pass);
            clock().after(rest + place * pass, this, [this, index] {
                _reels[index]->stopSpin();
                clock().after(_forced ? _spin.forcedStopGap : _spin.stopGap, this,
                              [this, index] { dispatchNativeEvent<ReelEvent>(REEL_STOPPING, index); });
            });
        });
    }
}

void SlotMachineView::forceStop() {
    if (!_spinning || std::exchange(_forced, true)) return;
    for (auto& reel : _reels) reel->spin().isForced = true;
    // Without a wait, either stopSpin() is still to come and will find _forced set, or the reels
    // are stopping already and just take up the faster pace. With one, it is dropped and
    // stopSpin() starts over, this time with no delay.
    if (!_beforeStop) return;
    _beforeStop->cancel();
    stopSpin();
}

void SlotMachineView::stopReel(std::size_t index) {
    auto& reel = *_reels[index];
    // The time of one window of rows. With 3 rows at 0.1 and a gap of 0.2, REEL_STOPPING goes out
    // after 0.3 and the next reel's turn comes after 0.5.
    double time = reel.vo().rows * reel.spin().spinDelay();
    reel.stopSpin();
    clock().after(time, this, [this, index] { dispatchNativeEvent<ReelEvent>(REEL_STOPPING, index); });
    if (index + 1 < _reels.size()) clock().after(_gap + time, this, [this, index] { stopReel(index + 1); });
}

void SlotMachineView::onReelComplete(std::size_t index) {
    dispatchNativeEvent<ReelEvent>(REEL_STOPPED, index);
    // A reel is idle before it sends its event, so the one reporting no longer counts, and the
    // last to finish finds none spinning.
    if (std::ranges::any_of(_reels, &ReelView::spinning)) return onReelStop(index);
    onLastReelStop();
    // _spinning holds through this rest. A startSpin() within it cancels the call, and the old
    // spin then sends no completion event.
    clock().after(_spin.rest, this, [this] {
        _spinning = false;
        dispatchNativeEvent(SPIN_ANIMATION_COMPLETE);
    });
}

void SlotMachineView::playWinLine(const WinLineVO& win) {
    stopWins();
    showWin(win);
    if (win.mode == WinMode::line) _paylines->showPaylines({win.paylineNumber});
}

void SlotMachineView::showWin(const WinLineVO& win) {
    auto* line = win.mode == WinMode::line ? _vo->payline(win.paylineNumber) : nullptr;
    // A line win whose number the machine has no line for gets the colour of the all-ways wins.
    Color color = line ? line->color : win.mode == WinMode::scatter ? _art->scatterColor : allWaysColor;
    const bool glows = _art->bonusesGlow || !win.triggersBonus();
    for (auto& reel : _reels) reel->showWin(win, color, glows ? _vo->paylineThickness : 0, true);
}

void SlotMachineView::showAllWins(const std::vector<Ref<WinLineVO>>& wins) {
    std::vector<int> lines;
    for (auto& win : wins) {
        // Line wins show just their lines here, all-ways wins are held still on their symbols, and
        // other modes add nothing.
        if (win->mode == WinMode::line) lines.push_back(win->paylineNumber);
        if (win->mode != WinMode::lineAllWay) continue;
        for (auto& reel : _reels) reel->showWin(*win, allWaysColor, _vo->paylineThickness, false);
    }
    _paylines->showPaylines(lines);
}

void SlotMachineView::stopWins() {
    for (auto& reel : _reels) reel->stopWins();
    if (_paylines) _paylines->hidePaylines();
}

// Reads the rows the records show, so the stops must be in them already. startSpin() clears the
// result, so this belongs after it and before the reels are told to stop.
void SlotMainMachineView::anticipate(const SlotMainMachineModel& model, double delay) {
    _delay = delay;
    _anticipated.assign(reels().size(), false);
    if (!model.anticipationEnabled) return;
    std::vector<std::pair<std::string, int>> seen; // bonus symbols by how many show so far, first seen first
    for (std::size_t i = 0; i + 1 < reels().size(); ++i) {
        auto& reel = reels()[i]->vo();
        std::set<std::string> here;
        for (int row = 0; row < reel.rows; ++row) {
            auto& symbol = reel.shownIn(row);
            if (!symbolEligibleForAnticipation(symbol)) continue;
            auto& id = symbol.shown().id;
            here.insert(id);
            auto known = std::ranges::find(seen, id, &std::pair<std::string, int>::first);
            // The insertion may move the vector's contents, so the iterator is taken anew from
            // insert().
            if (known == seen.end()) known = seen.insert(known, {id, 0});
            ++known->second;
        }
        if (seen.empty()) continue;
        // Among equal counts the first entry wins, that is, the symbol seen first.
        auto& [leader, count] = *std::ranges::max_element(seen, {}, &std::pair<std::string, int>::second);
        auto& next = reels()[i + 1]->vo().strip;
        // The count must match exactly. With a minimum of 2 and one bonus symbol on each of reels
        // 0, 1 and 2, reel 2 is held back after a count of 2, but reel 3 is not, as the count is 3
        // by then. The next strip must also contain the symbol, or waiting for it would be idle.
        _anticipated[i + 1] =
            count == model.bonusAnticipationMinSym && (model.bonusScatterMode || here.contains(leader)) &&
            std::ranges::any_of(next, [&leader = leader](auto& symbol) { return symbol->shown().id == leader; }) &&
            satisfiesBonusCondition(i);
    }
}

void SlotMainMachineView::startSpin(const MachineSpinVO& spin) {
    _anticipated.clear();
    if (std::exchange(_soundPlays, false)) dispatchNativeEvent(ANTICIPATION_END_SOUND);
    SlotMachineView::startSpin(spin);
}

void SlotMainMachineView::stopReel(std::size_t reel) {
    // The list is empty when anticipate() was not called for this spin, hence the check of its
    // size.
    if (reel < _anticipated.size() && _anticipated[reel])
        clock().after(_delay, this, [this, reel] { SlotMachineView::stopReel(reel); });
    else
        SlotMachineView::stopReel(reel);
}

void SlotMainMachineView::onReelStop(std::size_t reel) {
    bool waiting = reel + 1 < _anticipated.size() && _anticipated[reel + 1];
    // Set for all reels still to come, and back to 1 as soon as a reel stops with no anticipated
    // one after it.
    for (std::size_t i = reel + 1; i < reels().size(); ++i) reels()[i]->spin().delayScale = waiting ? 0.5 : 1;
    // Sound events go out on a change alone, so two anticipated reels in a row keep one sound
    // going.
    if (waiting == _soundPlays) return;
    _soundPlays = waiting;
    dispatchNativeEvent(waiting ? ANTICIPATION_START_SOUND : ANTICIPATION_END_SOUND);
}

} // namespace zumo
