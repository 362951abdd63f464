#pragma once

#include "runtime/vector/Clip.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Popup.h"

namespace zumo {

class GameUI;
class RoomLoadEvent;

/// Covers the display from the choice of a machine until its room is ready: logo, description, and a bar, which
/// never goes back whatever order the stages come in.
class RoomLoadingScreen final : public VistrelSprite {
public:
    /// `room`: the machine's entry in the settings.
    explicit RoomLoadingScreen(Value room) : room(std::move(room)) {}

    void init(const ConfigManager& config);
    void setProgress(double percent);
    void showLogo(const Ref<Texture>& logo, Clock& clock);

    const Value room;

private:
    Ref<VistrelImage> _fill;
    double _percent = 0;
};

/// Takes part in the loading: fetches the logo and the pay table, and says when the room can be shown.
class RoomLoadingScreenMediator final : public SlotsMediator<RoomLoadingScreen> {
public:
    void onRegister() override;

private:
    void onStage(RoomLoadEvent& event);
    void onLogo(const AssetContent& content);
    void logoArrived();
    void onStartUiInit();
    void onPaytable(const AssetContent& content);
    void onNoPaytable();
    void buildRoomView();
    void onRoomUiInit();

    Inject<ConfigManager> config;
    Inject<GameUI> gameUI;
    Inject<Clock> clock;
};

/// Covers the way back from a machine.
class LobbyLoadingScreen final : public VistrelSprite {
public:
    void init(const ConfigManager& config);
};

class LobbyLoadingScreenMediator final : public SlotsMediator<LobbyLoadingScreen> {
public:
    void onRegister() override { view().init(*config); }

private:
    Inject<ConfigManager> config;
};

/// A shade with a spinner, over everything, while the player waits for an answer. Built once, then shown and hidden.
class WaitingScreen final : public SlotsPopup {
public:
    void setArt(const Ref<vec::Clip>& art) { _art = art; }

protected:
    void onAddedToStage() override;

private:
    Ref<vec::Clip> _art;
};

class WaitingScreenMediator final : public SlotsPopupMediator<WaitingScreen> {
    void popupAppearListener() override { viewPort->waitingScreenFlashContainer->addChild(view().flashContent()); }
};

} // namespace zumo
