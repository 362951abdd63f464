/*
 * Lets a tapped bonus symbol reveal which bonus was won, and keeps wild symbols in place through
 * free spins. For a bonus the trigger action sends DISPLAY_VIEW and stays open; the machine's
 * mediator offers the symbols, plays the reveal and answers with START_PICKED_BONUS, which leads
 * to the action's completion. For free spins ActionStickyWildSymbols sends SHOW_STICKY_BONUS; the
 * mediator puts the wilds into the reels' data and the view lays copies of them over the reels.
 * The mediator holds _bonus for the offer and _display for the wilds.
 */
#include "slots/machines/tapping/StickyWilds.h"

#include "runtime/motion/Tween.h"
#include "slots/bonus/Sounds.h"
#include "slots/core/SoundEvents.h"
#include "slots/toolkit/DigitalNumberSprite.h"

namespace zumo {

namespace {
/// What a tapped symbol turns into, by the bonus that was won.
struct Reveal {
    std::string_view bonusId, animation;
    std::string_view digits = {}, sound = {}; ///< of the coins that it shows then
};
// Only 28 and 36 have digits, so only they show coins before the bonus starts. A bonus that is not
// listed starts on the tap without an animation.
const Reveal reveals[] = {{"26", "TST_sym_bonus_SG"},
                          {"27", "TST_sym_bonus_MM"},
                          {"28", "TST_sym_bonus_WW", "tstWWNum", sound::WARDROBE_END},
                          {"35", "MOB_Sym_Bonus_MM"},
                          {"36", "MOB_Sym_Bonus_FM", "MOB_FM", sound::MARKET_END},
                          {"37", "MOB_Sym_Bonus_FFS"}};
} // namespace

ActionList Ext_TST_16_RoomModel::getSpinResultActionList(const SpinVO& spin) const {
    auto steps = RoomModel::getSpinResultActionList(spin);
    if (playsFreeSpins(spin.machineId)) steps.addAfter<ActionMachineShow, ActionStickyWildSymbols>();
    return steps;
}

ActionList Ext_TST_16_RoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return RoomModel::getBonusActionList(bonus).replace<ActionTriggerBonus, Ext_TST_16_ActionTriggerBonus>();
}

const Class* Ext_TST_16_SlotMachineModel::viewClass() const { return &classOf<Ext_TST_16_MachineView>(); }

// Builds the layer anew each time and hidden, because the reels at rest show the same symbols;
// startSpin makes it visible. Each cell must already have its symbol in the reel's data, as both
// refresh and the copy rely on it. An empty list leaves an empty layer.
void Ext_TST_16_MachineView::showStickyWilds(const std::vector<Cell>& cells, const Ref<Texture>& glow) {
    if (_stickyContainer) _stickyContainer->cleanUp();
    _stickyContainer = add<Sprite>();
    _stickyContainer->setTouchable(false);
    _stickyContainer->setVisible(false);
    const auto before = std::exchange(_cells, cells);
    for (auto& cell : cells) {
        auto [index, row] = cell;
        auto& reel = *vo().reels[static_cast<std::size_t>(index)];
        reels()[static_cast<std::size_t>(index)]->refresh(row);

        auto middle = vo().centerOf(index, row);
        auto place = [&](Sprite& layer, const Ref<Texture>& texture) {
            if (!texture) return Ref<Image>();
            auto image = layer.add<Image>(texture);
            image->centerPivot();
            image->setPosition(middle);
            return image;
        };
        // The reel turns behind its tile.
        if (auto tile = static_cast<std::size_t>(row); tile < reel.tiles.size())
            place(*_stickyContainer, reel.tiles[tile]);
        place(*_stickyContainer, reel.shownIn(row).shown().image);
        if (auto light = place(*_stickyContainer, glow))
            animate(clock(), _stickyContainer.get(), light, 0.5, ease::quadInOut)
                .alpha(0.35)
                .repeat(Motion::forever)
                .yoyo();
        // Only a wild that was not there last time flashes: after (1,0), a list of (1,0) and (2,2)
        // flashes (2,2) alone. The flash hangs on the view itself, since the layer is still
        // hidden.
        if (std::ranges::find(before, cell) != before.end()) continue;
        if (auto flash = place(*this, glow)) {
            flash->setTouchable(false);
            animate(clock(), flash.get(), flash, 0.6).scale(1.7).alpha(0).onEnd([flash = flash.get()] {
                flash->removeFromParent();
            });
        }
    }
}

void Ext_TST_16_MachineView::startSpin(const MachineSpinVO& spin) {
    if (_stickyContainer) _stickyContainer->setVisible(true);
    TappingMachineView::startSpin(spin);
}

void Ext_TST_16_MachineMediator::onRegister() {
    SlotMainMachineMediator::onRegister();
    listen(pickMe::DISPLAY_VIEW, &Ext_TST_16_MachineMediator::onDisplayView);
    listen(pickMe::SHOW_STICKY_BONUS, &Ext_TST_16_MachineMediator::onShowStickyBonus);
    listen(SlotMachineEvent::STATE_LOADED, &Ext_TST_16_MachineMediator::onMachineLoaded);
}

void Ext_TST_16_MachineMediator::onDisplayView(OfferEvent& event) {
    if (event.machineId != view().vo().id) return;
    _bonus = event.bonus;
    soundOffer();
    // Without a symbol to tap the bonus starts at once.
    if (!machine().offer(*_bonus->win, "TST_sym_bonus_pickMe_loop", {this, &Ext_TST_16_MachineMediator::onTap}))
        startPickedBonus();
}

void Ext_TST_16_MachineMediator::soundOffer() {
    dispatch<RoomSwitchEvent>(RoomEvent::PLAY_AMBIENT_BG_SOUND, true);
    playSound(sound::WARDROBE_KNOCK, "Bonus_Intro_TST");
}

void Ext_TST_16_MachineMediator::onTap(TappedSymbol& symbol) {
    for (auto& other : machine().offered())
        if (other != &symbol) other->play("TST_sym_bonus");
    auto reveal = std::ranges::find(reveals, _bonus->bonusGameId, &Reveal::bonusId);
    if (reveal == std::end(reveals)) return startPickedBonus();
    // The callback runs when the animation ends, or at once if the symbol's rig is not ready, so
    // the bonus starts either way.
    symbol.play(std::string(reveal->animation), {this, [this, &symbol, reveal] {
                                                     if (reveal->digits.empty()) return startPickedBonus();
                                                     playSound(std::string(reveal->sound), "bonus_result");
                                                     showCoins(symbol, reveal->digits);
                                                 }});
}

void Ext_TST_16_MachineMediator::showCoins(TappedSymbol& symbol, std::string_view digits) {
    auto coins = symbol.add<DigitalNumberSprite>(room->pictures(digits));
    coins->setOffset(-2);
    coins->setGrouped(true);
    coins->setValue(static_cast<double>(whole(_bonus->initData["coins"])));
    auto& cell = *view().vo().reels[0];
    coins->setPosition(cell.symbolWidth / 2, cell.symbolHeight * 0.8);
    // High bets win long numbers; they may reach a little over their cell.
    const double size = std::min(0.75, cell.symbolWidth * 1.1 / std::max(coins->width(), 1.0));
    // In a cell 150 wide a number 300 wide gets 165 / 300 = 0.55; one 200 wide would get 0.825 and
    // is held to 0.75.
    coins->setScale(size);
    // Added again, the symbol comes in front of its neighbours, which could otherwise cover the
    // ends of a long number.
    symbol.parent()->addChild(Ref<DisplayObject>(&symbol));
    constexpr int beats = 4;
    constexpr double beat = 0.3;
    animate(*clock, this, coins, beat, ease::cubicIn).scale(size * 1.3).repeat(2 * beats).yoyo();
    // That is 7 times 0.3 = 2.1 seconds, one beat less than the eight that the pulse is given.
    clock->after((2 * beats - 1) * beat, this, [this] { startPickedBonus(); });
}

void Ext_TST_16_MachineMediator::startPickedBonus() {
    dispatch<SlotMachineEvent>(pickMe::START_PICKED_BONUS, view().vo().id);
}

void Ext_TST_16_MachineMediator::onShowStickyBonus(SlotMachineEvent& event) {
    if (event.machineId == view().vo().id) showStickyWilds(event.data(), tellsOnlySticky());
}

// Free spins that were cut off go on with the wilds that they had.
void Ext_TST_16_MachineMediator::onMachineLoaded(SlotMachineEvent& event) {
    if (event.machineId != view().vo().id || !room->model().playsFreeSpins(event.machineId)) return;
    for (auto& bonus : event.data()["bonus_pending_data"].items())
        if (bonus["display"].isList()) showStickyWilds(bonus["display"]);
}

// Without a list in display the last one is used again, so a spin that tells nothing new keeps the
// wilds it had.
void Ext_TST_16_MachineMediator::showStickyWilds(const Value& display, bool tellsOnlySticky) {
    if (display.isList()) _display = display;
    auto wild = room->symbols().wild;
    std::vector<Ext_TST_16_MachineView::Cell> cells;
    for (auto& reel : view().vo().reels)
        for (int row = 0; row < reel->rows; ++row) {
            const auto id = text(_display[reel->id][row]);
            // With a wild whose id is 9, a reel of 3, 9, 9 keeps rows 1 and 2. Where only sticky
            // symbols are told, a reel of empty, 7, empty keeps row 1, whatever symbol 7 is. If
            // the room has no wild symbol, the first way keeps none.
            if (tellsOnlySticky ? id.empty() : !wild || id != wild->id) continue;
            cells.emplace_back(reel->id, row);
            reel->put(row, room->symbols().get(id));
        }
    // Without the glow picture the wilds still stay, just with no light and no flash.
    auto glow = room->pictures("sticky_wild_glow");
    machine().showStickyWilds(cells, glow.empty() ? nullptr : glow[0]);
}

// Listens before it dispatches, because a machine without a symbol to tap answers at once. Without
// a record in initData there is nothing to reveal, and the action ends.
void Ext_TST_16_ActionTriggerBonus::playBonusSymbolAnimation() {
    if (!bonus->initData.isRecord()) return actionCompleted();
    listen(pickMe::START_PICKED_BONUS, &Ext_TST_16_ActionTriggerBonus::onPicked);
    dispatch<OfferEvent>(pickMe::DISPLAY_VIEW, spin().machineId, bonus);
}

void Ext_TST_16_ActionTriggerBonus::onPicked() {
    dispatch<RoomSwitchEvent>(RoomEvent::PLAY_AMBIENT_BG_SOUND, false);
    actionCompleted();
}

void ClassicPickMeTriggerBonus::playBonusSymbolAnimation() {
    dispatch<WinEvent>(WinEvent::PLAY_LINE_WIN, spin().machineId, std::vector<Ref<WinLineVO>>{bonus->win});
    after(2, [this] {
        dispatch<WinEvent>(WinEvent::STOP_LINE_WIN, spin().machineId);
        Ext_TST_16_ActionTriggerBonus::playBonusSymbolAnimation();
    });
}

// soundOffer is empty in classic rooms, so no ambient sound has to be turned off here; the wait
// leaves the revealed symbol in view.
void ClassicPickMeTriggerBonus::onPicked() {
    after(2, [this] { actionCompleted(); });
}

// Completes in the same call, so the flash of new wilds does not hold up the steps that follow.
void ActionStickyWildSymbols::execute() {
    if (!spin().win.bonusPendingData.empty())
        dispatch<SlotMachineEvent>(pickMe::SHOW_STICKY_BONUS, spin().machineId, spin().win.featureData["display"]);
    actionCompleted();
}

void installStickyWilds(SlotRoomExtendedVersions& machines, Manners& manners) {
    manners.inClassicRooms([](Manner& classic) {
        classic.replace<Ext_TST_16_ActionTriggerBonus, ClassicPickMeTriggerBonus>();
        classic.replace<Ext_TST_16_MachineMediator, ClassicStickyWildsMediator>();
    });
    for (auto* key : {"ext_tst_16", "ext_mob"})
        machines.add(key, MachineExtension()
                              .roomModel<Ext_TST_16_RoomModel>()
                              .music({.quiet = 0.24, .idleSeconds = 10, .reelsAreHeard = true})
                              .machineModel<Ext_TST_16_SlotMachineModel>()
                              .stopGaps({.normal = 0.6, .forced = 0.4})
                              .mediator<Ext_TST_16_MachineView, Ext_TST_16_MachineMediator>());
}

} // namespace zumo
