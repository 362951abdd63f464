/*
 * Opens the game for a player who is already known: restores his options, brings up the lobby,
 * reports the device to the server and then puts dialogs before him. Three strands run side by
 * side after that: the update hint that leads on to the login message, the thanks for connecting
 * that lead on to the operators' news, and the server's answer about an invitation. Where a strand
 * has to wait, expectAnswer is called first and answer() wraps the method that goes on.
 */
#include "slots/app/PostInitialize.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/FacebookEvent.h"
#include "slots/core/Formats.h"
#include "slots/core/Plaque.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/RoomCalls.h"
#include "slots/store/StoreEvents.h"

namespace zumo {

namespace {

struct AppInvokeFeedUrlVO final : AMFDataVOBase {
    // Stays unset when the game was started without a feed URL; the request goes out all the same.
    std::optional<std::string> params;
    void fields(Fields& f) override {
        AMFDataVOBase::fields(f);
        f("params", params);
    }
};

// The keys differ from the field names: openUdid travels as odid and rawMacAddress as mac, so a
// renamed field must keep its key here.
struct UserSaveDeviceIdDataVO final : AMFDataVOBase {
    DeviceIds ids;
    void fields(Fields& f) override {
        AMFDataVOBase::fields(f);
        f("udid", ids.udid)("odid", ids.openUdid)("idfa", ids.appleIdfa)("idfv", ids.appleIdfv)("imei", ids.imei);
        f("mac", ids.rawMacAddress)("android_id", ids.androidId);
    }
};

struct UserMetaSaveDeviceCountryLocaleDataVO final : AMFDataVOBase {
    DeviceFacts facts;
    void fields(Fields& f) override {
        AMFDataVOBase::fields(f);
        f("country_code", facts.countryCode)("country_name", facts.countryName);
        f("locale_system", facts.systemLocale)("locale_current", facts.currentLocale);
    }
};

// The search goes on behind the inserted text, so a replacement that contains the pattern is not
// replaced again: in "a$$$b" the match at 1 becomes a line break and the next search starts at 2.
// The pattern must not be empty, as that matches everywhere and the loop would not end.
std::string replaced(std::string text, std::string_view what, std::string_view with) {
    for (auto at = text.find(what); at != text.npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
    return text;
}

} // namespace

void PostInitializeCommand::execute() {
    viewPort->unlockTouches("start");
    options->restore();
    popups->init();
    gameUI->createWaitingScreen(settings->getParam("waiting_anim_swf"));
    // Must come before SHOW_LOBBY. ShowLobbyCommand asks isInLobby to tell a first arrival from a
    // return, and would take the start for a return from a machine.
    state->show(GameState::Screen::lobby);
    showLobby();
    tellServers();
    dispatch<FacebookEvent>(FacebookEvent::GET_FRIENDS);
    dispatch<InAppPurchaseEvent>(InAppPurchaseEvent::INITIALIZE);
    reminders->begin();
    suggestUpdate();
    thankForConnecting();
}

void PostInitializeCommand::showLobby() {
    dispatch<GameUIEvent>(GameUIEvent::SHOW_LOBBY);
    dispatch<PreloaderEvent>(PreloaderEvent::COMPLETE);
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_LOAD_SUCCESS);
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "USER_LOGIN");
}

/// Who has just connected to the social network hears so, and what it brought him.
void PostInitializeCommand::thankForConnecting() {
    // With neither a bonus nor a fresh sign-in there is nothing to thank for, and the news comes
    // at once. Otherwise it waits until the dialog is closed. A bonus decides which dialog is
    // shown, whether or not he has just signed in.
    if (player->fb_bonus <= 0 && !login->hasSignedIn()) return showOperatorsNews();
    Ref<PlaqueParamVO> plaque;
    if (player->fb_bonus <= 0) {
        plaque = make<PlaqueParamVO>("facebookSuccess");
    } else {
        // The configured text writes a line break as "$$$" and the amount as "%fb_bonus%".
        auto thanks = replaced(settings->getMessageByID("facebook_login_bonus"), "$$$", "\n");
        thanks = replaced(thanks, "%fb_bonus%", formatUint(player->fb_bonus));
        plaque = make<PlaqueParamVO>("facebookThanks", Value::record({{"headerLevelUp_txt", thanks}}));
    }
    plaque->showClose = true;
    expectAnswer();
    plaque->closed = answer(&PostInitializeCommand::showOperatorsNews);
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
}

// Takes a string because it also serves as the answer to a closed dialog; its value plays no part.
void PostInitializeCommand::showOperatorsNews(const std::string&) {
    dispatch<AdminPopupEvent>(AdminPopupEvent::LOAD_ADMIN_POPUP, AdminPopupEvent::STARTUP);
}

void PostInitializeCommand::tellServers() {
    // Refreshes the device's data before ids() and facts() are read below.
    device->update();
    auto feed = make<AppInvokeFeedUrlVO>();
    if (auto url = environment->appFeedURL; !url.empty()) {
        // Sends what follows ".php?", which is 5 characters long: in "start.php?a=1" it is found
        // at 5, and the text from 10 on is "a=1". A URL without it is sent whole.
        auto query = url.find(".php?");
        feed->params = query == url.npos ? url : url.substr(query + 5);
    }
    auto ids = make<UserSaveDeviceIdDataVO>();
    ids->ids = device->ids();
    auto locale = make<UserMetaSaveDeviceCountryLocaleDataVO>();
    locale->facts = device->facts();

    // One expectation for three calls, because the feed is the one whose answer is used; the other
    // two go out without callbacks.
    expectAnswer();
    call("Requests.acceptFeed", feed, answer(&PostInitializeCommand::onFeedAccepted));
    call("User.saveDeviceId", ids);
    call("UserMeta.saveDeviceCountryLocale", locale);
    socket->initService();
}

void PostInitializeCommand::call(const char* api, Ref<AMFDataVOBase> params, AMFCallVO::Answer success) {
    // Nothing here is worth a word to the player when it fails.
    AMFCallVO::Answer failure;
    // A caller that waits for success must hear of a failure too, or its expectation would stay
    // open. onRefused does nothing beyond being that answer.
    if (success) failure = answer(&PostInitializeCommand::onRefused);
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, make<AMFCallVO>(api, params, success, failure));
}

/// The player came by an invitation that pays.
void PostInitializeCommand::onFeedAccepted(const ServerAnswer& answer) {
    // Zero or less means that the invitation brought nothing, and no dialog appears.
    auto coins = whole(answer["coins"]);
    if (coins <= 0) return;
    auto plaque = make<PlaqueParamVO>("email_bonus", Value::record({{"title_txt", text(answer["title"])},
                                                                    {"headerLevelUp_txt", text(answer["message"])}}));
    plaque->showClose = true;
    // The dialog may outlast this command.
    plaque->closed = {player.get(), [bus = Ref<EventDispatcher>(&bus()), call = answer.call, coins](auto&) {
                          bus->dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::COINS,
                                                        SoundOptions{.key = "collectBonus"});
                          // Credited when the dialog closes, not when the server answers. The
                          // amount and the call are copied into the closure, since the answer
                          // itself is just a reference for the length of onFeedAccepted.
                          bus->dispatch<CoinsEvent>(CoinsEvent::CREDIT, call, coins);
                      }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
}

// The login message comes at once when no update is suggested, and otherwise after the player has
// declined it, so the two dialogs do not compete.
void PostInitializeCommand::suggestUpdate() {
    if (!parameters->isOn("app_suggest_update")) return showLoginMessage();
    auto text = fmt::format("A new version 1.{} is available on Store. Click to UPDATE now",
                            parameters->text("app_build_latest"));
    auto plaque = PlaqueParamVO::message("New Update Available!", text, "UPDATE");
    plaque->showClose = true;
    expectAnswer();
    plaque->closed = answer(&PostInitializeCommand::onUpdateAnswered);
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
}

void PostInitializeCommand::onUpdateAnswered(const std::string& button) {
    // Any answer but "btn_1" counts as a no and leads on to the login message. Whoever goes to the
    // store does not get that message in this run of the command.
    if (button != "btn_1") return showLoginMessage();
    MobileDevice::sharedInstance()->openUrl(parameters->text("itunes_app_url"));
}

void PostInitializeCommand::showLoginMessage() {
    auto message = parameters->text("app_login_message");
    if (message.empty()) return;
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW,
                          PlaqueParamVO::message(parameters->text("app_login_message_title"), message));
}

} // namespace zumo
