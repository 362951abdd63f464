/*
 * Varies the cascades for classic rooms by taking the step lists of Ext_BL_14_RoomModel and
 * exchanging or removing single steps, so a change to those lists shows here too. Its own fall
 * says other things in the bar and lets the music make way before the blast.
 */
#include "slots/machines/cascades/ClassicCascades.h"
#include "slots/bonus/Sounds.h"
#include "slots/room/MessageBar.h"

namespace zumo {

// A fall takes 2 + 0.3 + 0.9 + 1 = 4.2 seconds with the blast, against 5.5 in the default pace.
const CascadePace& ClassicCascadeRoomModel::pace() const {
    static constexpr CascadePace pace{.shown = 2,
                                      .climbs = 0.3,
                                      .falls = 1,
                                      .rests = 0.5,
                                      .inTurn = true,
                                      .landing = "reel_spin_1",
                                      .clearing = "",
                                      .rungsAreHeard = true};
    return pace;
}

ActionList ClassicCascadeRoomModel::getSpinResultActionList(const SpinVO& spin) const {
    auto steps = Ext_BL_14_RoomModel::getSpinResultActionList(spin).remove<ActionPlayGradedWinSound>();
    // The celebration of the whole spin stays just where a bonus was won.
    if (spin.bonusWins.empty()) steps.remove<ActionPlayWinAnimation>();
    return steps;
}

ActionList ClassicCascadeRoomModel::fall(std::size_t board, bool isFree) const {
    ActionList steps;
    // The sound comes before the lines of its board, and free spins go without it.
    if (!isFree) steps.add<ActionPlayBoardSound>([board](auto& step) { step.board = board; });
    return steps.add(Ext_BL_14_RoomModel::fall(board, isFree))
        .replace<Ext_BL_14_ActionPlayWinLineAnimation, ClassicFall>();
}

void ClassicFall::tellBoard() {
    MessageParts parts{.message = scrollMessage(spin().answer)};
    // Matches the wording of the message itself, so a changed text would pass through as it is.
    const bool isGood = parts.message && (parts.message->text == "YOU TRIGGERED THE BONUS!" ||
                                          parts.message->text.find("Additional") != std::string::npos);
    if (isGood) parts.message->text = "Congratulations!";
    // A spin with a win size of its own leaves the board's pay out of the bar.
    if (spin().win.size == WinVO::Size::none) parts.gamePays = result().totalWin;
    dispatch<MessageEvent>(MessageEvent::MESSAGE, parts);
}

// The music has to give way first, since the base sends the blast at once.
void ClassicFall::blast() {
    _music->makeWay();
    Ext_BL_14_ActionPlayWinLineAnimation::blast();
}

ActionList ClassicCascadeRoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return Ext_BL_14_RoomModel::getBonusActionList(bonus).add<ActionKeepMusic>();
}

void ActionKeepMusic::execute() {
    auto& music = room->model().music;
    // Quiet music keeps its sound and key. Either way the step completes immediately.
    if (!music.quiet) {
        music.sound = sound::MIDNIGHT_MUSIC;
        music.key = "bonus_free_spin";
    }
    actionCompleted();
}

void installClassicCascades(Manners& manners) {
    manners.inClassicRooms([](Manner& classic) { classic.replace<Ext_BL_14_RoomModel, ClassicCascadeRoomModel>(); });
}

} // namespace zumo
