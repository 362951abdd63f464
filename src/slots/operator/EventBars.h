#pragma once

#include "slots/core/SlotsCommand.h"
#include "slots/operator/ChallengesBar.h"
#include "slots/operator/CloversBar.h"
#include "slots/operator/HeartsBar.h"
#include "slots/room/MachineSide.h"

namespace zumo {

/// Puts a bar beside the machine for each seasonal event that is on.
class EventBars final : public SlotsActor {
public:
    void postConstruct() override;

private:
    void onMachine(SpecialEventsEvent& event);
    template<class View>
    void show(Weak<View>& bar, const Value& events, std::string_view type);

    Weak<ChristmasEvent2014View> _challenges;
    Weak<ValentineEventView> _hearts;
    Weak<StPatricksEventView> _clovers;
    Inject<MachineSide> _side;
    Inject<ConfigManager> _config;
    Inject<Clock> _clock;
};

/// Whoever leaves the machine at once still sees what a task has brought him.
class ShowTaskCommand final : public RoomCommand {
    void execute() override;
    Inject<Clock> clock;
};

} // namespace zumo
