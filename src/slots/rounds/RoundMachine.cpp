/*
 * Two ways of giving the player the reels of a round. One loads a second machine with the room and
 * swaps it with the room's own, the other reloads the room's own machine at the start and the end
 * of play. Both put a hold named "machines" on the end of a spin while they change over, and
 * release it when the reels are in place.
 */
#include "slots/rounds/RoundMachine.h"

#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"

namespace zumo {

namespace {
constexpr std::string_view machines = "machines of a round";
}

void SecondRoundMachine::postConstruct() {
    // This flag decides in change() whether the swap runs at once or waits until the spin is over.
    listen(RoomEvent::BEFORE_BONUS_START, [this](Event&) { _isBonusRunning = true; });
    listen(RoomEvent::AFTER_BONUS_END, [this](Event&) { _isBonusRunning = false; });
}

const RoundMachine::Ways& SecondRoundMachine::ways() const {
    static constexpr Ways ways{.musicKey = AmbientLoop::CHANNEL,
                               .hasBuiltinArt = true,
                               .waitsForWins = false,
                               .reportsAtOnce = false,
                               .leavesAtOnce = false,
                               .goesOn = false,
                               .offersGamble = false};
    return ways;
}

void SecondRoundMachine::open(const std::string& socialGameId) {
    _machine->add(_room->model().getMainMachineModelClass());
    auto call = make<AMFDataInRoomVO>();
    call->social_game_id = socialGameId;
    _machine->load(call, {this, &SecondRoundMachine::onLoaded});
}

/// Without it the room is what all others are.
void SecondRoundMachine::onLoaded(FlowEnd end) {
    // If loading fails, isReady() stays false, and SocialRound::answer then tells the server that
    // the player cannot take part.
    _isReady = end == FlowEnd::completed;
    if (!_isReady) return _machine->remove();
    dispatch<MachineVisibilityEvent>(MachineVisibilityEvent::SET_VIEW_VISIBILITY, _machine->model().id(), false);
}

// The wish is kept in a field and not handed to swap(), so a swap that had to wait follows the
// latest one. With change(true) and then change(false) during a bonus, swap() finds no round
// wanted and roundMachineId still at -1, so it leaves the machines as they are and only releases
// the hold.
void SecondRoundMachine::change(bool toRound) {
    _isWanted = toRound;
    _spinEnd->hold(machines);
    if (_isBonusRunning)
        _spinEnd->whenOver({this, &SecondRoundMachine::swap});
    else
        swap();
}

void SecondRoundMachine::swap() {
    auto& model = _room->model();
    if (_isWanted != (model.roundMachineId != -1)) {
        if (_isWanted) _machine->show();
        model.roundMachineId = _isWanted ? _machine->model().id() : -1;
        if (!_isWanted) _machine->show(false);
        // Nobody sees any more what the last spin has won.
        dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, ActionAbortionReason::SPIN_CLICK,
                                            model.roomSpinVO);
    }
    _spinEnd->release(machines);
}

// As leavesAtOnce is set, SocialRound::endPlay resets the room model's socialRound before it calls
// end(), so the second reload starts when the player is already out of the round.
const RoundMachine::Ways& ReloadedRoundMachine::ways() const {
    static constexpr Ways ways{.musicKey = "social_bg_loop_key",
                               .hasBuiltinArt = false,
                               .waitsForWins = true,
                               .reportsAtOnce = true,
                               .leavesAtOnce = true,
                               .goesOn = true,
                               .offersGamble = true};
    return ways;
}

/// Nobody spins in between: the server would not know for what. Free spins that are under way keep what they have made
/// of the machine.
void ReloadedRoundMachine::change() {
    _spinEnd->hold(machines);
    _spinEnd->whenOver({this, &ReloadedRoundMachine::reload});
}

void ReloadedRoundMachine::reload() {
    // The hold is released however the flow ends; a failed reload would otherwise leave it
    // standing.
    _flows->run<ActionReloadMachine>(this, [this](FlowEnd) { _spinEnd->release(machines); });
}

} // namespace zumo
