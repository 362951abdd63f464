/*
 * Breaks a spin whose answer holds several boards into one fall per board that has another after
 * it. Ext_BL_14_RoomModel puts the falls into the list of steps, and the win line action carries
 * each one out by the clock: lines shown, rung lit, symbols blasted, reels filled again. The
 * action changes the machine's record directly but reaches the reels and the ladder through
 * events, so neither has to exist for the spin to go on. The times come from the room model's
 * pace, which a derived model may replace.
 */
#include "slots/machines/cascades/Cascades.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/cascades/ClassicCascades.h"
#include "slots/machines/cascades/Layout.h"
#include "slots/machines/cascades/Sounds.h"
#include "slots/room/FreeSpins.h"
#include "slots/room/MessageBar.h"
#include "slots/spin/SpecialEventActions.h"

namespace zumo {

namespace {
/// The pictures of the rungs. The lowest ones promise nothing.
constexpr std::string_view lowest = "accumulator_blood", lowestInGardens = "accumulator_blank";
// The index is the number of the board, from zero: the fourth winning board has index 3 and lights
// "accumulator_7".
constexpr std::string_view rungs[] = {lowest,           lowest,           lowest,           "accumulator_7",
                                      "accumulator_10", "accumulator_15", "accumulator_25", "accumulator_50"};

/// One way to go for all symbols.
bool isGarden(const SlotRoom& room) { return !room.getParam("sym_clear").empty(); }
} // namespace

// Works just for rooms whose model derives from Ext_BL_14_RoomModel; with another one the cast
// throws std::bad_cast.
const CascadePace& CascadePace::of(const SlotRoom& room) {
    return dynamic_cast<Ext_BL_14_RoomModel&>(room.model()).pace();
}

// Handed out by reference, so an override too must return something that outlives the call, such
// as a static.
const CascadePace& Ext_BL_14_RoomModel::pace() const {
    static constexpr CascadePace pace;
    return pace;
}

void Ext_BL_14_RoomModel::init() {
    RoomModel::init();
    isHideConsoleBtnForceStop = true;
}

std::vector<Ref<Sprite>> Ext_BL_14_RoomModel::createComponents() const {
    auto components = RoomModel::createComponents();
    components.push_back(make<Ext_BL_14_Accumulators>());
    return components;
}

std::string_view Ext_BL_14_RoomModel::tileParam(int machineId) const {
    return playsFreeSpins(machineId) ? "bonus_machine_bg_tile" : "machine_bg_tile";
}

ActionList Ext_BL_14_RoomModel::getSpinActionList(const SpinVO& spin) const {
    return RoomModel::getSpinActionList(spin).replace<ActionProcessSpinData, Ext_BL_14_ActionProcessSpinData>();
}

// Takes the base's steps for showing wins out and puts the falls in their place, right after the
// machine has shown its reels. What the base has after that step then follows the last fall.
ActionList Ext_BL_14_RoomModel::getSpinResultActionList(const SpinVO& spin) const {
    const bool isBonus = playsFreeSpins(spin.machineId);
    ActionList falls;
    // Written as a sum because size() - 1 would wrap around for an empty list. Three results give
    // falls for boards 0 and 1; board 2 is the one that stays.
    for (std::size_t board = 0; board + 1 < spin.results.size(); ++board) falls.add(fall(board, isBonus));
    auto steps = RoomModel::getSpinResultActionList(spin);
    steps.remove<ActionShowSpaghetti>().remove<ActionPlayWinLineAnimation>().remove<ActionCheckPuzzleEvent>();
    // The last fall has told all that was won, unless a bonus game adds to it.
    if (!isBonus && !falls.steps().empty() && spin.bonusWins.empty())
        steps.remove<ActionUpdateBalance>().remove<ActionUpdateCoinsWon>();
    // Taken out of the base's list above and put back behind the falls, even when there are none.
    // Within free spins it is not put back.
    if (!isBonus) falls.add<ActionCheckPuzzleEvent>();
    steps.addAfter<ActionMachineShow>(falls);
    if (spin.results.size() < 2) return steps;
    if (isBonus) return steps.add<Ext_BL_14_ActionRest>();
    // The rest has to stand before the step that triggers the next spin, or that spin would begin
    // without it. With fewer than two results nothing has fallen, and the list has been returned
    // already.
    if (spin.settings->console->isAutoSpinActive && !spin.settings->isInventoryFreeSpin)
        steps.addBefore<ActionTriggerAutoSpin, Ext_BL_14_ActionRest>();
    return steps;
}

// Each step is told the number of its board. The win line action uses it again to choose the rung
// and to find the board that follows.
ActionList Ext_BL_14_RoomModel::fall(std::size_t board, bool isFree) const {
    auto show = [board](SpinAction& step) { step.board = board; };
    ActionList steps;
    steps.add<ActionShowSpaghetti>(show);
    if (isFree)
        steps.add<ActionUpdateBonusFreeSpinWin>(show);
    else
        steps.add<ActionUpdateBalance>(show).add<ActionUpdateCoinsWon>(show);
    return steps.add<Ext_BL_14_ActionPlayWinLineAnimation>(show);
}

ActionList Ext_BL_14_RoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return RoomModel::getBonusActionList(bonus).replace<ActionTriggerBonus, Ext_BL_14_ActionTriggerBonus>();
}

// One result per entry of the list. An empty list leaves the choice to the base.
std::vector<Value> Ext_BL_14_ActionProcessSpinData::boards() const {
    auto& boards = spin().answer["winning_objects"].items();
    return boards.empty() ? ActionProcessSpinData::boards() : std::vector<Value>(boards.begin(), boards.end());
}

void Ext_BL_14_ActionPlayWinLineAnimation::playWinLineAnimation() {
    // One event per line, all sent at the same moment, with nothing in between that would stop the
    // lines before.
    for (auto& line : lines()) dispatch<WinEvent>(WinEvent::PLAY_LINE_WIN, spin().machineId, std::vector{line});
    tellBoard();
    // Two ways lead on from here, this clock and a tap, and both end in goOn, which lets the first
    // one through.
    after(CascadePace::of(*room).shown, [this] { goOn(); });
    // Whoever has seen enough of them taps the reels.
    listen(Ext_BL_14_MachineMediator::HURRY, &Ext_BL_14_ActionPlayWinLineAnimation::onHurry);
}

// Names the last line alone, with its pays and count, and so needs a board that has at least one
// line.
void Ext_BL_14_ActionPlayWinLineAnimation::tellBoard() {
    auto& last = *lines().back();
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.linePays = MessageLinePaysVO{last.pays, last.count}});
}

void Ext_BL_14_ActionPlayWinLineAnimation::onHurry(SlotMachineEvent& event) {
    // The event reaches the steps of other machines as well, so the id decides whose lines were
    // tapped away.
    if (event.machineId == spin().machineId) goOn();
}

void Ext_BL_14_ActionPlayWinLineAnimation::goOn() {
    // After a tap at one second the clock still calls at 2.4, finds the flag set and leaves.
    // Without the flag the symbols would be blasted twice and the step completed twice.
    if (std::exchange(_linesShown, true)) return;
    endAnimation();
    dispatch<AccumulatorEvent>(AccumulatorEvent::PLAY_ACCUMULATOR, board.value_or(0));
    auto& pace = CascadePace::of(*room);
    if (pace.rungsAreHeard)
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, isGarden(*room) ? sound::GARDEN_LADDER_STEP : sound::LADDER_STEP,
                                 SoundOptions{.key = "accumulator"});
    after(pace.climbs, [this] { blast(); });
}

// The wait is the mediator's own duration, so the new symbols come when the blast is over.
void Ext_BL_14_ActionPlayWinLineAnimation::blast() {
    dispatch<WinEvent>(Ext_BL_14_MachineMediator::PLAY_EFFECT_ANIMATION, spin().machineId, lines());
    after(Ext_BL_14_MachineMediator::blastDuration, [this] { updateReels(); });
}

// The clock ends this step, also when no symbol has gone.
void Ext_BL_14_ActionPlayWinLineAnimation::updateReels() {
    // Board 0 reads entry 1. A fall is made just for boards that have a successor, so the index
    // stays inside the results.
    const auto& next = spin().answer["winning_objects"][board.value_or(0) + 1]["board"];
    // The record must change before the event goes out, because the reels fill their gaps from
    // what it holds by then. The old lines go along with the event to tell which rows are empty.
    dynamic_cast<Ext_BL_14_SlotMachineModel&>(*machine()).removeWinning(lines(), next);
    dispatch<WinEvent>(Ext_BL_14_MachineMediator::UPDATE_REELS, spin().machineId, lines());
    after(CascadePace::of(*room).falls, [this] { actionCompleted(); });
}

void Ext_BL_14_ActionRest::execute() {
    after(CascadePace::of(*room).rests, [this] { actionCompleted(); });
}

void Ext_BL_14_ActionTriggerBonus::playBonusSymbolAnimation() {
    // Highlighted symbols get the usual animation. Without them the ladder is the winner, and its
    // rung pulses instead.
    if (!bonus->win->highlight.empty()) return ActionTriggerBonus::playBonusSymbolAnimation();
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, room->sound("win_2"), SoundOptions{.key = "win2"});
    // A count of 5 gives index 4, "accumulator_10". The clamp keeps 0 on the lowest rung and 12 on
    // the highest, index 7.
    auto rung = std::clamp<int>(bonus->win->count, 1, std::size(rungs)) - 1;
    dispatch<AccumulatorEvent>(AccumulatorEvent::PLAY_ACCUMULATOR, static_cast<std::size_t>(rung));
    after(1.2, [this] { actionCompleted(); });
}

// Stacks the rungs upwards from the lowest, whose centre is the sprite's own origin. With pictures
// 40 high and a gap of 4 the centres lie at 0, -44 and -88.
void Ext_BL_14_Accumulators::addAccumulators(const std::vector<Looks>& rungs) {
    auto place = SlotViewConfig::row(SlotViewConfigRoomKeys::BASE_GAME_BL_POS);
    setPosition(place[1], place[2]);
    setTouchable(false);
    double y = 0;
    for (auto& looks : rungs) {
        // A rung left out leaves no hole, neither in the height nor in the numbering: those above
        // it move down by one.
        if (looks.size() < 2) continue; // the machine has no picture of it
        auto image = add<Image>(looks[0]);
        image->centerPivot();
        image->setPosition(0, y);
        y -= looks[0]->height() + place[0];
        _rungs.push_back({image, looks});
    }
}

// The rung keeps its lit picture after the pulse, so the ladder fills up fall by fall until the
// next spin resets it. Falls beyond the top rung change nothing.
void Ext_BL_14_Accumulators::playAccumulatorAnimation(std::size_t rung, Clock& clock) {
    if (rung >= _rungs.size()) return;
    auto& image = _rungs[rung].image;
    image->setTexture(_rungs[rung].looks[1]);
    addChild(image); // above its neighbours
    auto pulse = make<Timeline>(this);
    pulse->then(tween(this, image, 0.2).scale(1.2));
    pulse->then(tween(this, image, 0.1).scale(1));
    pulse->start(clock);
}

void Ext_BL_14_Accumulators::resetAccumulatorAnimation() {
    for (auto& rung : _rungs) rung.image->setTexture(rung.looks[0]);
}

void Ext_BL_14_AccumulatorsMediator::onRegister() {
    std::vector<Ext_BL_14_Accumulators::Looks> looks;
    for (auto rung : rungs) {
        // Compares the text, so it catches all three of the lowest entries. `rung` is a copy, and
        // the table stays as it is.
        if (rung == lowest && isGarden(*room)) rung = lowestInGardens;
        looks.push_back(room->pictures(rung));
    }
    view().addAccumulators(looks);
    listen(AccumulatorEvent::PLAY_ACCUMULATOR, &Ext_BL_14_AccumulatorsMediator::onFall);
    listen(SlotMachineEvent::START_SPIN, &Ext_BL_14_AccumulatorsMediator::onSpin);
    // Its numbers promise free spins, and within these there are no more to win.
    listen(MachineVisibilityEvent::SET_VIEW_VISIBILITY, &Ext_BL_14_AccumulatorsMediator::onMachine);
    listen(freeSpins::BEGIN, [this](Event&) { view().setVisible(false); });
    listen(freeSpins::END, [this](Event&) { view().setVisible(true); });
}

void Ext_BL_14_AccumulatorsMediator::onMachine(MachineVisibilityEvent& event) {
    // Other machines of the room may come and go without touching the ladder, which belongs to the
    // main one.
    if (event.machineId == room->machines().mainMachineId()) view().setVisible(event.visible);
}

void installCascades(SlotRoomExtendedVersions& machines, Manners& manners) {
    installClassicCascades(manners);
    // Both keys get the same classes. Where their looks or sounds differ, the code asks the room,
    // as isGarden does.
    for (auto* key : {"ext_bl_14", "ext_gnm_18"})
        machines.add(key, MachineExtension()
                              .roomModel<Ext_BL_14_RoomModel>()
                              .machineModel<Ext_BL_14_SlotMachineModel>()
                              .mediator<Ext_BL_14_MachineView, Ext_BL_14_MachineMediator>()
                              .mediator<Ext_BL_14_Accumulators, Ext_BL_14_AccumulatorsMediator>());
}

} // namespace zumo
