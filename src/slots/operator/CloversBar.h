#pragma once

#include "runtime/display/TextField.h"
#include "slots/core/SlotsActor.h"
#include "slots/operator/EventArt.h"
#include "slots/player/User.h"

namespace zumo {

/// How many clovers the player has, at the side of the machine. Of its three panels one is seen at a time: the task
/// that he follows, the clovers that he has, and those that a task has just brought.
class StPatricksEventView final : public VistrelSprite {
public:
    enum Panel { task, counter, won };

    StPatricksEventView(const ConfigManager& config, Clock& clock, const SpecialEvent& event);
    void postConstruct() override;

    /// What the machine tells of the event. The panels stay as they are.
    void initStatusBar(const Value& record) { _record = record; }
    /// The task that he follows, for long enough to read it.
    void showActiveChallengeMessage();
    /// Clovers that were won, for a while. They wait until the task has been read.
    void showMessage(const Value& completed);

private:
    void show(Panel panel);
    /// And back to the counter.
    void showFor(double seconds, Panel panel);
    double hiddenX(Panel panel) const;
    static double secondsOf(const Value& record);

    EventArt _art;
    Clock* _clock;
    Value _record;
    Ref<VistrelSprite> _panels[3];
    Ref<SpriterAnimation> _rigs[3];
    Ref<TextField> _text;
    Panel _shown = task;
    Ref<Timer> _back;
};

class StPatricksEventMediator final : public SlotsMediator<StPatricksEventView> {
    void onRegister() override;
    void onEarned(SpecialEventsEvent& event);

    Inject<SlotsPlayer> player;
};

} // namespace zumo
