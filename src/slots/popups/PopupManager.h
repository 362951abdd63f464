#pragma once

#include "slots/core/NamedLock.h"
#include "slots/core/Plaque.h"
#include "slots/core/PopupGate.h"
#include "slots/shell/Popup.h"

namespace zumo {

/// Shows popups one at a time, in the order in which they were asked for. Some are shown at once, over the others; some
/// wait while popups are blocked, as during free spins, also when they were to be shown at once. While any is up, the
/// GPU layers hear no touches.
///
/// Whoever waits for the end of a popup hears of it through its record, also when it is closed from here.
class PopupManager final : public SlotsActor {
public:
    void postConstruct() override;

    /// Until then popups only gather.
    void init();

    void add(Ref<SlotsPopup> popup, bool showImmediate = false);
    /// Shown or waiting.
    void closePopup(std::string_view id);
    void closeAllPopups();
    /// The back key: closes the popup on top, if it lets itself be closed. False when there is none.
    bool interruptActivePopup();

    /// When no popup is open and none is about to: at once, or after the last one.
    void whenNoneIsOpen(Callback<> call);

    bool isBlocking() const { return _gate.isHeld(); }
    std::size_t onStage() const { return _active.size(); }
    std::vector<Ref<SlotsPopup>> shown() const { return _active; }
    /// The last press may have been meant for what lay there before: nobody has read yet what has just appeared, and
    /// the second of two taps is no answer to what the first has uncovered.
    bool wasPressBlind() const { return _wasPressBlind; }
    /// A popup that is open asks another price, or offers something else. A press that is not over yet was for the old.
    void onNewOffer();

private:
    void onCreate(PopupCreateEvent& event);
    void onPlaque(PlaqueEvent& event);
    void onClose(PopupCloseEvent& event) { closePopup(event.id); }
    void onBlock(PopupGateEvent& event) { _gate.hold(event.holder); }
    void onUnblock(PopupGateEvent& event) { _gate.release(event.holder); }
    void onNewScreen() { _gate.releaseAll(); }
    void onTick();
    bool mayShow(const SlotsPopup& popup) const { return !_gate.isHeld() || !popup.isBlockable; }
    /// The first that may be shown; the end of the queue when there is none.
    std::vector<Ref<SlotsPopup>>::iterator next();
    void show(const Ref<SlotsPopup>& popup);
    void closed(PopupClosedEvent& event);
    void onPress(vec::MouseEvent& press);

    Inject<ViewPort> _viewPort;
    std::vector<Ref<SlotsPopup>> _queue;
    std::vector<Ref<SlotsPopup>> _active;
    std::vector<Callback<>> _waiting; ///< for the end of all popups
    NamedLock _gate;

    bool _wasPressBlind = false;
    Point _pressedAt;
    double _newUntil = 0, _uncoveredUntil = 0;
    Ref<PopupParamVO> _lastRead;
    Inject<Clock> _clock;
};

} // namespace zumo
