#pragma once

#include "slots/core/LocalSettingsStore.h"
#include "slots/settings/OptionsEvent.h"
#include "slots/sound/SoundManager.h"

#include <set>

namespace zumo {

/// The switches that the player has: sounds, notifications, e-mails, sharing. They hold at once and for the next start.
class Options final : public SlotsActor {
public:
    void postConstruct() override;

    /// Brings back what the player chose last time. What he never touched is on.
    void restore();
    /// By the event that switches it: OptionsEvent::GAME_SOUNDS.
    bool isOn(EventType option) const { return _on.contains(option.text()); }

private:
    void onSwitch(OptionSwitchEvent& event);

    std::set<std::string_view> _on;
    Inject<LocalSettingsStore> _store;
    Inject<SoundManager> _sounds;
};

} // namespace zumo
