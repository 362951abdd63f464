#pragma once

#include "slots/core/GameState.h"
#include "slots/core/LocalSettingsStore.h"
#include "slots/core/ScreenEvents.h"
#include "slots/hud/HUDBadge.h"
#include "slots/hud/HUDCollectBonus.h"
#include "slots/player/TakenFreePlays.h"
#include "slots/popups/PopupManager.h"
#include "slots/shell/ViewPort.h"
#include "slots/store/StoreEvents.h"

namespace zumo {

/// In the lobby a button with the number of the player's free plays; in a machine, how many of them are left to play.
class HUDFreeGame final : public HUDCompBase {
public:
    void createComps(const ConfigManager& config, Clock& clock) override;
    void setEnabled(bool enabled) override;

    void showInLobby(bool isAllowed, std::int64_t count);
    void showInRoom(std::int64_t left);
    /// Says where they come from, or what to do with them, until something is touched that is no popup.
    void showFreePlayHelp(const char* tip, const PopupManager& popups);

private:
    void hideHelp();

    Ref<HUDBadge> _badge;
    Ref<VistrelSprite> _counter, _help;
    Ref<TextField> _left;
    const ConfigManager* _config = nullptr;
};

/// Keeps the number in step with the server's.
class HUDFreeGameMediator final : public SlotsMediator<HUDFreeGame> {
public:
    void onRegister() override;

private:
    void onClick(HUDEvent& event);
    void onGiven(FreePlaysGivenEvent& event);
    void onPurchase(InAppPurchaseEvent& event);
    void onAllowed(HUDUpdateEvent& event);
    void onCountChanged();

    /// Asks the server. `isChoosing`: and opens the choice, or says that there is none.
    void fetch(bool isChoosing = false);
    void onInventory(const Value& list, bool isChoosing);
    void show();

    bool _isAllowed = false; ///< in the lobby on show
    Inject<User> player;
    Inject<GameState> gameState;
    Inject<TakenFreePlays> taken;
    Inject<LocalSettingsStore> settings;
    Inject<ViewPort> viewPort;
    Inject<PopupManager> popups;
};

} // namespace zumo
