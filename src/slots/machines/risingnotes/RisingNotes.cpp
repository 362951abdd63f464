/*
 * Sounds a rising series of notes while the reels stop, if a chosen symbol is going to win. An
 * action put in front of the stop sends the wins of the answer to the mediator, which works out
 * how many reels may sing and then follows each reel as it stops. The order start, wins, stops
 * matters, because the start clears what the wins set and the stops read it. The view decides
 * separately when a reel is worth waiting for, and the room model adds a sound to further win
 * lines.
 */
#include "slots/machines/risingnotes/RisingNotes.h"

#include "runtime/core/Json.h"
#include "slots/core/SoundEvents.h"
#include "slots/room/MachineMediators.h"
#include "slots/room/RoomModel.h"
#include "slots/spin/WinActions.h"

// RW_19: Farmyard Choir
namespace zumo {

namespace {
/// Tells the machine what the spin wins, before the first reel stops.
class ActionEscalatingWins final : public SpinAction {
public:
    /// Data: the "wins" of the server's answer.
    static constexpr EventType SHOW_ESCALATE_WINNING{"SlotMachineEvent.showEscalateWinning"};

    // It completes at once, so the reels' stop is not held up.
    void execute() override {
        dispatch<SlotMachineEvent>(SHOW_ESCALATE_WINNING, spin().machineId, spin().answer["wins"]);
        actionCompleted();
    }
};

/// The first time round, each further line gets a sound of its own.
class Ext_RW_19_ActionPlayWinLineAnimation final : public ActionPlayWinLineAnimation {
    void playExtraSymAnimation(const WinLineVO& line, int round) override {
        auto sound = room->getParam("win_line_anim_sound");
        // The first line is recognised by its address, so `line` has to be the very object held in
        // lines(), not a copy of it.
        if (round == 1 && &line != lines().front().get() && !sound.empty())
            dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound, SoundOptions{.key = "symbol_win_sound"});
        ActionPlayWinLineAnimation::playExtraSymAnimation(line, round);
    }
};

class Ext_RW_19_RoomModel final : public RoomModel {
public:
    void init() override {
        RoomModel::init();
        paysBtnClickSoundID = room->sound("btn_click");
    }
    ActionList getSpinActionList(const SpinVO& spin) const override {
        // Before the stop, so that _reelsToSing is known when the first REEL_STOPPED arrives.
        return RoomModel::getSpinActionList(spin).addBefore<ActionSpinStop, ActionEscalatingWins>();
    }
    ActionList getSpinResultActionList(const SpinVO& spin) const override {
        return RoomModel::getSpinResultActionList(spin)
            .replace<ActionPlayWinLineAnimation, Ext_RW_19_ActionPlayWinLineAnimation>();
    }
};

class Ext_RW_19_SlotMachineView final : public SlotMainMachineView {
    static constexpr std::string_view suspense = "318"; ///< the symbol that makes the player wait

    bool symbolEligibleForAnticipation(const SymbolVO& symbol) const override {
        return SlotMainMachineView::symbolEligibleForAnticipation(symbol) || symbol.shown().id == suspense;
    }
    /// Two of them, the first on the first reel, and never more than one reel without.
    bool satisfiesBonusCondition(std::size_t reel) const override {
        // The count runs over all visible rows from the first reel up to this one. With one such
        // symbol on reel 0 and one on reel 1 it goes 1, 2, and the answer for reel 1 is true. If
        // reel 0 shows none, it is false at once.
        int count = 0;
        for (std::size_t i = 0; i <= reel; ++i) {
            auto& vo = reels()[i]->vo();
            for (int row = 0; row < vo.rows; ++row) count += vo.shownIn(row).shown().id == suspense;
            if (count < static_cast<int>(i) + 1 || count > 2) return false;
        }
        return count == 2;
    }
};

class Ext_RW_19_SlotMachineModel final : public SlotMainMachineModel {
    // This must be the view class that installRisingNotes pairs with the mediator.
    const Class* viewClass() const override { return &classOf<Ext_RW_19_SlotMachineView>(); }
};

class Ext_RW_19_SlotMachineMediator final : public SlotMainMachineMediator {
public:
    void onRegister() override {
        SlotMainMachineMediator::onRegister();
        // A setting that cannot be read does not stop the machine from registering. If the list
        // stays empty, no win raises _reelsToSing and nothing sings.
        log::guarded("escalating_symbols", [this] {
            auto list = parseJson(room->getParam("escalating_symbols"), "escalating_symbols");
            for (auto& entry : list["symbols"].items()) _symbols.push_back(text(entry["id"]));
        });
        listen(SlotMachineEvent::START_SPIN, &Ext_RW_19_SlotMachineMediator::onStart);
        listen(ActionEscalatingWins::SHOW_ESCALATE_WINNING, &Ext_RW_19_SlotMachineMediator::onWins);
        listenToView(SlotMachineView::REEL_STOPPED, &Ext_RW_19_SlotMachineMediator::sing);
    }

private:
    // Without this reset the maximum taken in onWins would carry over from the spin before.
    void onStart() {
        _reelsToSing = _stopped = 0;
        _singing = true;
    }
    /// The longest win of a symbol that sings: no reel beyond it does.
    void onWins(SlotMachineEvent& event) {
        // Wins of other symbols are passed over. If singing symbols win with counts of 3 and 4,
        // the result is 4; if none wins, it stays 0 and the first stop ends the song.
        for (auto& win : event.data().items())
            if (std::ranges::find(_symbols, text(win["symbol_id"])) != _symbols.end())
                _reelsToSing = std::max(_reelsToSing, whole(win["count"]));
    }
    // The stops are counted from 1. With _reelsToSing at 3, the fourth stop fails the comparison
    // and the reels stay silent until the next start. The note depends on the reel's own number:
    // reel 0 plays "bonus_1".
    void sing(ReelEvent& event) {
        ++_stopped;
        auto& reel = *view().vo().reels[event.reel];
        bool heard = false;
        for (auto& symbol : _symbols) {
            _singing &= _stopped <= _reelsToSing;
            for (int row = 0; row < reel.rows && _singing; ++row)
                if (reel.shownIn(row).shown().id == symbol) {
                    playRoomSound(fmt::format("bonus_{}", event.reel + 1), "flash_event");
                    heard = true;
                }
            // A reel without it ends the song.
            _singing &= heard;
        }
    }

    std::vector<std::string> _symbols;
    // The number of reels that may sing in this spin, and the number that have stopped so far.
    std::int64_t _reelsToSing = 0, _stopped = 0;
    // Within a spin it can only go from true to false, as sing() changes it with &= alone.
    bool _singing = false;
};
} // namespace

void installRisingNotes(SlotRoomExtendedVersions& machines) {
    machines.add("ext_rw_19", MachineExtension()
                                  .roomModel<Ext_RW_19_RoomModel>()
                                  .music({.volume = 0.5, .quiet = 0.25, .idleSeconds = 10})
                                  .machineModel<Ext_RW_19_SlotMachineModel>()
                                  .mediator<Ext_RW_19_SlotMachineView, Ext_RW_19_SlotMachineMediator>());
}

} // namespace zumo
