#include "slots/popups/PopupOptions.h"

#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"
#include "slots/core/SoundEvents.h"
#include "slots/popups/Plaque.h"
#include "slots/settings/OptionsEvent.h"

namespace zumo {

namespace {

/// The art decides which of them the player sees.
struct Switch {
    std::string_view button;
    EventType event;
    bool GameState::*state;
};
constexpr Switch switches[] = {
    {"gameSoundsBtn", OptionsEvent::GAME_SOUNDS, &GameState::isPlaySoundsEnabled},
    {"pushNotifyBtn", OptionsEvent::LOCAL_NOTIFICATIONS, &GameState::isLocalNotificationsAllowed},
    {"emailNotifyBtn", OptionsEvent::EMAIL_NOTIFICATIONS, &GameState::isEmailNotificationsAllowed},
    {"shareWithFrndsBtn", OptionsEvent::SHARE_WITH_FRIENDS, &GameState::isSocialShareAllowed},
};

std::string versionText(const ZumoGameEnvironment& environment) {
    using Stage = ZumoGameEnvironment::Stage;
    std::string_view suffix = environment.environment == Stage::development ? "d"
                              : environment.environment == Stage::staging   ? "s"
                                                                            : "";
    return fmt::format("v1.{}.{}{}", environment.versionMajor, environment.versionMinor, suffix);
}

} // namespace

void PopupOptionsMediator::onRegister() {
    SlotsPopupMediator::onRegister();
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, _config->getParam("popup_options_swf"),
                             AssetLoaded(this, &PopupOptionsMediator::onArt),
                             Callback<>(this, &PopupOptionsMediator::onNoArt));
}

void PopupOptionsMediator::onArt(const AssetContent& content) {
    auto file = content.as<vec::Clip>();
    Ref<vec::Clip> art(file ? file->childNamed<vec::Clip>("options") : nullptr);
    if (!art) return onNoArt();
    if (auto* version = art->find<vec::TextField>("version")) version->setText(versionText(*_environment));
    if (auto* userId = art->find<vec::TextField>("userId")) userId->setText(_player->id());
    if (auto* close = art->find("mc_close"))
        close->addListener(vec::MouseEvent::CLICK, &view(), [this](Event&) { view().close(); });
    if (auto* switchAccounts = art->find("switchBtn"))
        switchAccounts->addListener(vec::MouseEvent::CLICK, &view(), [this](Event&) { askToSwitchAccounts(); });
    bindSwitches(*art);
    view().addView(art);
}

void PopupOptionsMediator::bindSwitches(const vec::Clip& art) {
    for (auto& entry : switches) {
        auto* button = art.find<vec::Clip>(entry.button);
        if (!button) continue;
        button->setButtonMode(true);
        button->gotoAndStop((*_state).*entry.state ? "on" : "off");
        button->addListener(vec::MouseEvent::CLICK, &view(), [this, button, &entry](Event&) {
            bool on = !((*_state).*entry.state);
            button->playToNextLabel();
            dispatch<OptionSwitchEvent>(entry.event, on);
            if (on && entry.event == OptionsEvent::GAME_SOUNDS)
                dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, "S_16", SoundOptions{.key = "click"});
        });
    }
}

void PopupOptionsMediator::askToSwitchAccounts() {
    auto question = make<PlaqueParamVO>(
        "generic", Value::record({{"txt_1", "Switch Accounts"},
                                  {"txt_2", "To switch accounts, other user will need to be connected using Facebook. "
                                            "Do you want to log yourself out?"},
                                  {"btn_1", "OKAY"}}));
    question->showClose = true;
    question->closed = Callback<const std::string&>(this, [this](const std::string& button) {
        if (button == "btn_1") dispatch<OptionsEvent>(OptionsEvent::SWITCH);
    });
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, question, true);
}

} // namespace zumo
