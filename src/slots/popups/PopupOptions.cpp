/*
 * Fills the settings dialog once its art is there and ties the art's parts to actions. The
 * switches read their state from the options and answer a press with an event, so the dialog keeps
 * no state of its own. Links in the info text are looked up in the start-up parameters before a
 * page is opened. Switching accounts asks first, and only a yes sends the event for it.
 */
#include "slots/popups/PopupOptions.h"

#include "runtime/device/MobileDevice.h"
#include "runtime/net/HttpClient.h"
#include "slots/core/Plaque.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/settings/OptionsEvent.h"

namespace zumo {

namespace {

// Ties a button's name in the art to an option. The same event type serves to ask for the state
// and to announce the change.
struct Switch {
    std::string_view button;
    EventType event;
};
constexpr Switch switches[] = {
    {"gameSoundsBtn", OptionsEvent::GAME_SOUNDS},
    {"pushNotifyBtn", OptionsEvent::LOCAL_NOTIFICATIONS},
    {"emailNotifyBtn", OptionsEvent::EMAIL_NOTIFICATIONS},
    {"shareWithFrndsBtn", OptionsEvent::SHARE_WITH_FRIENDS},
};

/// What the text below leads to: the start-up parameters with the addresses.
constexpr std::pair<std::string_view, std::string_view> links[] = {
    {"name", "company_url"}, {"tapHere", "support_url"}, {"privacyPolicy", "company_privacy_policy"}};
// The href values are keys, not addresses: onLink() looks them up in the table above, so the two
// must change together.
constexpr auto aboutText = "<a href='name'><u>Slots Zumo</u></a><br>"
                           "<a href='tapHere'><u>Tap Here</u></a> for Support/Feedback/Report a problem<br>"
                           "<a href='privacyPolicy'><u>Privacy Policy</u></a>";

std::string versionText(const ZumoGameEnvironment& environment) {
    using Stage = ZumoGameEnvironment::Stage;
    // Major 3 and minor 12 give "v1.3.12s" on staging and "v1.3.12d" in development; any other
    // stage adds no letter.
    std::string_view suffix = environment.environment == Stage::development ? "d"
                              : environment.environment == Stage::staging   ? "s"
                                                                            : "";
    return fmt::format("v1.{}.{}{}", environment.versionMajor, environment.versionMinor, suffix);
}

} // namespace

void PopupOptionsMediator::onArt() {
    write("version", versionText(*_environment));
    write("userId", _player->id());
    bind("mc_close", [this] { view().close(); });
    bind("switchBtn", &PopupOptionsMediator::askToSwitchAccounts);
    bindSwitches();
    showLinks();
}

void PopupOptionsMediator::bindSwitches() {
    for (auto& entry : switches) {
        auto* button = art().find<vec::Clip>(entry.button);
        // Art without one of the buttons is fine: that switch is left out and the others still
        // work.
        if (!button) continue;
        button->setButtonMode(true);
        button->gotoAndStop(_options->isOn(entry.event) ? "on" : "off");
        // The handler outlives this loop and keeps a reference to the entry, which holds because
        // the table is static.
        bind(entry.button, [this, button, &entry] {
            // Asked anew at each press, so the event carries the state that is wanted now, not the
            // one from when the dialog opened.
            bool on = !_options->isOn(entry.event);
            button->playToNextLabel();
            dispatch<OptionSwitchEvent>(entry.event, on);
            // Turning the sounds on is confirmed with a sound; turning them off is not.
            if (on && entry.event == OptionsEvent::GAME_SOUNDS)
                dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
        });
    }
}

void PopupOptionsMediator::showLinks() {
    auto* info = art().find<vec::TextField>("gameInfo");
    if (!info) return;
    info->setHtml(aboutText);
    listeners().listen(*info, vec::TextField::LINK, &PopupOptionsMediator::onLink);
}

void PopupOptionsMediator::onLink(vec::LinkEvent& event) {
    auto device = MobileDevice::sharedInstance();
    auto link = std::ranges::find(links, event.link, [](auto& known) { return known.first; });
    // An unknown link leaves the address empty instead of reading past the end of the table.
    auto address = link == std::end(links) ? "" : _parameters->text(link->second);
    // They come from a server: nothing but web pages is opened.
    if (!isWebAddress(address)) return logError(fmt::format("no web page for {}", event.link));
    // Support gets the player and device in the query. Only the URL is taken from the request
    // built here; the page itself is opened by the device.
    if (event.link == "tapHere")
        address = HttpRequest::get(address, {{"device", _environment->buildTarget},
                                             {"user_id", _player->id()},
                                             {"build", _environment->versionMajor},
                                             {"odid", device->ids().openUdid},
                                             {"device_version", "Android " + device->facts().versionRelease},
                                             {"resolution", _environment->platform}})
                      .url;
    device->openUrl(address);
}

void PopupOptionsMediator::askToSwitchAccounts() {
    auto question =
        PlaqueParamVO::message("Switch Accounts", "To switch accounts, the other player needs to log in with "
                                                  "CONNECT WITH FRIENDS.\nDo you want to log out?");
    question->showClose = true;
    question->closed = {this, &PopupOptionsMediator::onSwitchAnswered};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, question, true);
}

// The answer is the name of the pressed part, so "close_btn" changes nothing.
void PopupOptionsMediator::onSwitchAnswered(const std::string& button) {
    if (button == "btn_1") dispatch<OptionsEvent>(OptionsEvent::SWITCH);
}

} // namespace zumo
