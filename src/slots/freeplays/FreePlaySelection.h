#pragma once

#include "slots/core/SlotsCommand.h"
#include "slots/lobby/SlotsLobbiesModel.h"
#include "slots/player/TakenFreePlays.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/SlotViewConfig.h"
#include "slots/shell/ViewPort.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// A line that beats three times, so that it is read.
void addMessage(VistrelSprite& to, const std::string& text, const LayoutRow& place, Clock& clock);

/// Lies over the lobby while the player picks the machine for his free plays: only machines can be touched, and the
/// button that gives up.
class FreePlaySelection final : public VistrelSprite {
public:
    static constexpr EventType GIVEN_UP{"FreePlaySelection.givenUp"};
    void build(const ConfigManager& config, Clock& clock);
};

class FreePlaySelectionMediator final : public SlotsMediator<FreePlaySelection> {
public:
    void onRegister() override;
    void onRemove() override;

private:
    void onGivenUp();

    Inject<ConfigManager> config;
    Inject<TakenFreePlays> freePlays;
    Inject<Clock> clock;
};

class ShowFreePlaySelectionCommand final : public SlotsCommand {
    void execute() override;
    void leadToFreeMachines();
    Inject<ViewPort> viewPort;
    Inject<SlotsLobbiesModel> lobbies;
};

} // namespace zumo
