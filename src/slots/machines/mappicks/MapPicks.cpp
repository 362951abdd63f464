/*
 * Sets up the machine "ext_gt_3", where the music gives way to the sounds of wins. Its spin result
 * steps send a WinSoundEvent instead of playing the sound themselves; the room mediator pauses the
 * loop, plays the sound and counts how many are unfinished. The last one to finish brings the loop
 * back, unless a new spin has done so already. The map games are registered here as well.
 */
#include "slots/machines/mappicks/MapPicks.h"

#include "slots/core/GameState.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/mappicks/MapGame.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"
#include "slots/spin/WinActions.h"

// GT_3: Balloon Post, and The Quiet Umbrella after it
namespace zumo {

namespace {
/// A sound that wants to be heard alone.
class WinSoundEvent final : public GameEvent {
public:
    static constexpr EventType PLAY{"Ext_GT_3_WinSoundEvent.play"};

    WinSoundEvent(EventType type, std::string soundId, std::string_view channel)
        : GameEvent(type), soundId(std::move(soundId)), channel(channel) {}
    const std::string soundId, channel;
};

// Wraps a step that has playWinSound and changes nothing else in it. The base depends on the
// template parameter, hence "this->template" in the call.
template<class Step>
class Ext_GT_3_WinSound final : public Step {
    void playWinSound(const std::string& soundId, std::string_view channel) override {
        this->template dispatch<WinSoundEvent>(WinSoundEvent::PLAY, soundId, channel);
    }
};

// Line wins go through playSymbolSound, which brings no channel, so the wrapper above does not fit
// and the channel is set here.
class Ext_GT_3_ActionPlayWinLineAnimation final : public ActionPlayWinLineAnimation {
    void playSymbolSound(const std::string& soundId) override {
        dispatch<WinSoundEvent>(WinSoundEvent::PLAY, soundId, SYMBOL_WIN_SOUND);
    }
};

class Ext_GT_3_RoomModel final : public RoomModel {
public:
    ActionList getSpinResultActionList(const SpinVO& spin) const override {
        // The base still decides which steps a spin gets; three kinds of them are swapped for
        // versions that send the event.
        return RoomModel::getSpinResultActionList(spin)
            .replace<ActionPlayGradedWinSound, Ext_GT_3_WinSound<ActionPlayGradedWinSound>>()
            .replace<ActionPlayWinAnimation, Ext_GT_3_WinSound<ActionPlayWinAnimation>>()
            .replace<ActionPlayWinLineAnimation, Ext_GT_3_ActionPlayWinLineAnimation>();
    }

protected:
    // Free spins are played on reels that look the same.
    std::string_view tileParam(int) const override { return "machine_bg_tile"; }
    std::string_view borderParam(int) const override { return "machine_border"; }
};

// Adds nothing, but as a type of its own it ties the mediator below to this machine's view.
class Ext_GT_3_RoomView final : public RoomView {};

/// Lowers the music while reels turn, and silences it for as long as wins are heard. It comes back slowly.
class Ext_GT_3_RoomMediator final : public RoomMediator {
public:
    // The room's music is installed with the same full value, so it starts at the level to which
    // the fades return.
    static constexpr double full = 0.45, quiet = 0.2, winVolume = 0.8;

    void onRegister() override {
        RoomMediator::onRegister();
        listen(SlotMachineEvent::START_SPIN, &Ext_GT_3_RoomMediator::onSpin);
        listen(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, &Ext_GT_3_RoomMediator::onReelsStand);
        listen(WinSoundEvent::PLAY, &Ext_GT_3_RoomMediator::onWinSound);
    }

private:
    void onSpin() {
        ++_spin;
        _isSpinning = true;
        // Must come before chooseLoop: the loop that was paused is the one to resume, and _loop
        // may name another afterwards.
        if (std::exchange(_winSounds, 0) > 0) change(SoundChangeEvent::RESUME_SOUND);
        chooseLoop();
        fade(quiet, 1);
    }
    void onReelsStand() {
        _isSpinning = false;
        _clock->after(1, this, [this] {
            // Asked again after the second has passed, since a new spin or a win may have begun by
            // then, and the music must stay down for both.
            if (!_isSpinning && _winSounds == 0) fade(full, 2);
        });
    }
    void onWinSound(WinSoundEvent& event) {
        // Dropped before it is counted, because each counted sound holds the music back until it
        // finishes.
        if (event.soundId.empty()) return;
        // Only the first of several sounds pauses the loop. If a second joins, the count goes to
        // 2, and the music waits until both are done.
        if (_winSounds++ == 0) {
            chooseLoop(); // a bonus game may have ended since the last spin
            // A fade may still be under way from the spin or from the reels' stop; it is taken off
            // before the loop is paused.
            change(SoundChangeEvent::REMOVE_SMOOTH_CHANGE_VOLUME);
            change(SoundChangeEvent::PAUSE_SOUND);
        }
        // Whatever is still heard of an earlier spin has no say any more.
        auto finished = [this, spin = _spin] {
            // The spin is compared first, so a late sound of an earlier spin leaves the count of
            // the new one alone.
            if (spin != _spin || --_winSounds > 0) return;
            change(SoundChangeEvent::RESUME_SOUND);
            // Down to 0 first, so that the resumed loop rises from silence over two seconds
            // instead of breaking in.
            change(SoundChangeEvent::CHANGE_VOLUME, 0);
            fade(full, 2);
        };
        dispatch<SoundPlayEvent>(
            SoundPlayEvent::PLAY, event.soundId,
            SoundOptions{.key = event.channel, .volume = winVolume, .finished = Callback<>(this, finished)});
    }

    void chooseLoop() { _loop = _gameState->isBonusGameRunning() ? "bonus_bg_loop" : AmbientLoop::CHANNEL; }
    void change(EventType type, double volume = 1) {
        dispatch<SoundChangeEvent>(type, std::string(_loop), true, volume);
    }
    void fade(double volume, double seconds) {
        dispatch<SoundChangeEvent>(SoundChangeEvent::SMOOTH_CHANGE_VOLUME, std::string(_loop), true, volume, seconds);
    }

    std::string_view _loop = AmbientLoop::CHANNEL; ///< what is lowered and silenced
    int _spin = 0, _winSounds = 0;
    bool _isSpinning = false;
    Inject<GameState> _gameState;
    Inject<Clock> _clock{"room"};
};
} // namespace

void installMapPicks(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners) {
    machines.add("ext_gt_3", MachineExtension()
                                 .roomModel<Ext_GT_3_RoomModel>()
                                 .roomView<Ext_GT_3_RoomView>()
                                 .music({.volume = Ext_GT_3_RoomMediator::full})
                                 .mediator<Ext_GT_3_RoomView, Ext_GT_3_RoomMediator>());
    // Registers each map in the theme table, not just the one that belongs to this machine.
    installMapGames(games, manners);
}

} // namespace zumo
