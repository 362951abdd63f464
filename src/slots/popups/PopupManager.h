#pragma once

#include "slots/core/Plaque.h"
#include "slots/shell/Popup.h"

namespace zumo {

/// Shows popups one at a time, in the order in which they were asked for. Some are shown at once, over the others; some
/// wait while popups are blocked, as during free spins. While any is up, the GPU layers hear no touches.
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

    bool isBlocking() const { return _blocks > 0; }
    std::size_t onStage() const { return _active.size(); }

private:
    void onCreate(PopupCreateEvent& event);
    void onPlaque(PlaqueEvent& event);
    void onClose(PopupCloseEvent& event) { closePopup(event.id); }
    void onBlock() { ++_blocks; }
    void onUnblock() { _blocks = std::max(0, _blocks - 1); }
    void onTick();
    void show(const Ref<SlotsPopup>& popup);
    void closed(PopupClosedEvent& event);

    Inject<ViewPort> _viewPort;
    std::vector<Ref<SlotsPopup>> _queue;
    std::vector<Ref<SlotsPopup>> _active;
    int _blocks = 0;
};

} // namespace zumo
