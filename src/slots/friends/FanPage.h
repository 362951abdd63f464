#pragma once

#include "slots/core/FacebookEvent.h"
#include "slots/friends/BuddyCommand.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Popup.h"

namespace zumo {

/// The game's page in the social network, over the whole screen.
class PopupFanPage final : public SlotsPopup {
public:
    PopupFanPage() { id = "fan_page"; }
};

class PopupFanPageMediator final : public SlotsPopupMediator<PopupFanPage> {
    void open() override { loadArt(config->getParam("fan_page_swf"), "fan_page"); }
    void onArt() override;
    void showLiked(bool liked);
    Inject<ConfigManager> config;
};

/// Shows the page and brings what the server pays for looking at it. Who has no account there is led to get one.
class FacebookLikeCommand final : public BuddyCommand {
    void execute() override;
    void onSeen(const std::string&);
    void onReward(const ServerAnswer& rewards);
    void onCollected(const std::string&);
    void onFailed(const Value&) override {}

    CallPlace call; ///< that brought the reward
    std::int64_t earned = 0;
    Inject<SlotsPlayer> player;
};

} // namespace zumo
