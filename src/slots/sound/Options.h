#pragma once

#include "slots/core/GameState.h"
#include "slots/core/LocalSettingsStore.h"
#include "slots/settings/OptionsEvent.h"
#include "slots/sound/SoundManager.h"

namespace zumo {

/// The switches that the player has: sounds, notifications, e-mails, sharing. They hold at once and for the next start.
class Options final : public SlotsActor {
public:
    void postConstruct() override;

    /// Brings back what the player chose last time. What he never touched is on.
    void restore();

private:
    void onSwitch(OptionSwitchEvent& event);

    Inject<GameState> _state;
    Inject<LocalSettingsStore> _store;
    Inject<SoundManager> _sounds;
};

} // namespace zumo
