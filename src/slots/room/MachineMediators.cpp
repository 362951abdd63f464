/*
 * Stands between one machine's view and the room: events drive the view, and what the view reports
 * becomes sounds and events. Each mediator hears the events of all machines, so the handlers
 * compare the machine's id first. A spin begins in startSpin, passes reel by reel through
 * onReelStopping and onReelStopped, and ends in onReelsStand. _finds begins anew with each spin
 * and is asked at each stopped reel, while _reelSpinSound keeps the key of the running loop. The
 * main machine adds the anticipation before its stop.
 */
#include "slots/room/MachineMediators.h"

#include "runtime/core/Chance.h"
#include "runtime/core/Json.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/room/RoomModel.h"

namespace zumo {

void SlotMachineMediator::onRegister() {
    for (auto type : {SlotMachineEvent::START_SPIN, SlotMachineEvent::STOP_SPIN, SlotMachineEvent::FORCE_STOP,
                      SlotMachineEvent::MODEL_UPDATED})
        listen(type, &SlotMachineMediator::onMachineEvent);
    for (auto type :
         {WinEvent::PLAY_LINE_WIN, WinEvent::STOP_LINE_WIN, WinEvent::SHOW_SPAGHETTI, WinEvent::HIDE_SPAGHETTI})
        listen(type, &SlotMachineMediator::onWinEvent);
    listen(MachineVisibilityEvent::SET_VIEW_VISIBILITY, &SlotMachineMediator::onVisibility);
    listenToView(SlotMachineView::SPIN_ANIMATION_COMPLETE, &SlotMachineMediator::onReelsStand);
    listenToView(SlotMachineView::REEL_STOPPING, &SlotMachineMediator::onReelStopping);
    listenToView(SlotMachineView::REEL_STOPPED, &SlotMachineMediator::onReelStopped);
    // The room's manner chooses the class, so the room must be set up before the view is
    // registered.
    _finds = cast<Finds>(injector().make(*room->manner().finds));
}

void SlotMachineMediator::cleanUp() {
    // The loop has to be stopped by its key while that is still known; otherwise it could go on
    // without its machine.
    stopSound(std::exchange(_reelSpinSound, {}));
    SlotsMediator<SlotMachineView>::cleanUp();
}

Ref<SlotMachineModel> SlotMachineMediator::model() const {
    return room->isOpen() ? room->machines().get(view().vo().id) : nullptr;
}

void SlotMachineMediator::onMachineEvent(SlotMachineEvent& event) {
    if (event.machineId != view().vo().id) return;
    if (event.type() == SlotMachineEvent::START_SPIN) startSpin();
    if (event.type() == SlotMachineEvent::STOP_SPIN) stopSpin();
    if (event.type() == SlotMachineEvent::FORCE_STOP) view().forceStop();
    if (event.type() == SlotMachineEvent::MODEL_UPDATED) view().update(model()->getVO(), room->art());
}

void SlotMachineMediator::stopSpin() {
    auto machine = model();
    // The view is told to stop even when the model is gone; that counts as no bonus pending.
    view().stopSpin(machine && machine->isBonusPending);
}

void SlotMachineMediator::onVisibility(MachineVisibilityEvent& event) {
    if (event.machineId == view().vo().id) view().setVisible(event.visible);
}

// PLAY_LINE_WIN must bring at least one line, as at(0) throws on none. Both STOP_LINE_WIN and
// HIDE_SPAGHETTI end in stopWins.
void SlotMachineMediator::onWinEvent(WinEvent& event) {
    if (event.machineId != view().vo().id) return;
    if (event.type() == WinEvent::PLAY_LINE_WIN)
        view().playWinLine(*event.lines.at(0));
    else if (event.type() == WinEvent::SHOW_SPAGHETTI)
        view().showAllWins(event.lines);
    else
        view().stopWins();
}

void SlotMachineMediator::startSpin() {
    auto spin = model()->getSpinVO();
    // Who doesn't spin himself sees what has landed, before all turns again.
    if (spin.haveClocks && room->model().roomSpinVO->console->isAutoSpinActive) spin.rest = 1;
    view().startSpin(spin);
    _finds->begin();
    // Stops what an earlier spin may have left playing, before its key is overwritten. The
    // exchange leaves the key empty in case this spin turns silently.
    stopSound(std::exchange(_reelSpinSound, {}));
    if (!room->model().music.reelsAreHeard || room->model().playsFreeSpins(view().vo().id)) return;
    // With 3 loops a chance() of 0.5 gives 1 + 1, thus "reel_spin_2". The name is also the key by
    // which the loop is stopped.
    _reelSpinSound = fmt::format("reel_spin_{}", 1 + static_cast<int>(chance() * room->model().music.reelLoops));
    playRoomSound(_reelSpinSound, _reelSpinSound, -1);
}

void SlotMachineMediator::onReelsStand() {
    stopSound(std::exchange(_reelSpinSound, {}));
    dispatch<SlotMachineEvent>(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, view().vo().id);
}

void SlotMachineMediator::onReelStopping(ReelEvent& event) {
    // Sound names count from 1 and keys from 0: reel 0 plays "reel_stop_1" under "key_0".
    playRoomSound(fmt::format("reel_stop_{}", event.reel + 1), fmt::format("key_{}", event.reel));
}

void SlotMachineMediator::onReelStopped(ReelEvent& event) {
    const auto found = _finds->on(*view().vo().reels[event.reel]);
    if (found.empty()) return;
    Value sounds;
    // Text that can't be parsed is caught here, so that a bad parameter costs the sounds and not
    // the handling of the reel.
    if (auto told = room->getParam("flash_progressive_sound"); !told.empty())
        log::guarded("SlotMachineMediator", [&] { sounds = parseJson(told, "flash_progressive_sound"); });
    for (int number : found) playSound(text(sounds[fmt::format("sound_{}", number)]), "flash_event");
}

void SlotMachineMediator::playRoomSound(const std::string& name, std::string key, int loops) {
    playSound(room->sound(name), std::move(key), loops);
}

void SlotMachineMediator::playSound(const std::string& id, std::string key, int loops) {
    // An empty id means that there is no sound for this, and is passed over silently.
    if (!id.empty())
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, id, SoundOptions{.key = std::move(key), .loops = loops});
}

void SlotMachineMediator::stopSound(std::string key) {
    if (!key.empty()) dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, std::move(key));
}

void SlotMainMachineMediator::onRegister() {
    SlotMachineMediator::onRegister();
    listenToView(SlotMainMachineView::ANTICIPATION_START_SOUND, &SlotMainMachineMediator::onAnticipation);
    listenToView(SlotMainMachineView::ANTICIPATION_END_SOUND, &SlotMainMachineMediator::onAnticipationEnd);
}

void SlotMainMachineMediator::stopSpin() {
    // The view learns of the anticipation before the base class tells it to stop. Reels with their
    // own clocks go without it; where the room names no wait, it is 2.
    if (auto main = cast<SlotMainMachineModel>(model()); main && !room->manner().reelsHaveClocks) {
        auto wait = room->getParam("bonus_anticipate_spin_speed_global");
        dynamic_cast<SlotMainMachineView&>(view()).anticipate(*main, wait.empty() ? 2 : number(wait, 2));
    }
    SlotMachineMediator::stopSpin();
}

void SlotMainMachineMediator::onAnticipation() {
    const bool isReplaced = room->model().roundMachineId != -1;
    // While a round's machine replaces the main one, the main one keeps silent, or both could play
    // the same loop.
    if (isReplaced && view().vo().id == room->machines().mainMachineId()) return;
    // onAnticipationEnd stops the loop by this very key, so the two must stay alike.
    playSound(room->getParam("bonus_anticipation"), "mainMachineAnticipationSound", -1);
}

} // namespace zumo
