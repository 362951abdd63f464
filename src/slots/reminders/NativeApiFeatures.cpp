/*
 * Plans local notifications, registers for push messages, clears the badge and asks for ratings,
 * each behind switches from the start-up parameters except the badge. Listening starts at
 * construction, but notifications and push wait for begin(), which needs the player and his
 * options. Local reminders take two steps: the old ones are cancelled and the server is asked for
 * texts, then its answer is turned into notifications. The push token may come at once or later by
 * an event, and both ways end in the same method.
 */
#include "slots/reminders/NativeApiFeatures.h"

#include "runtime/mvc/Context.h"

namespace zumo {

namespace {
constexpr auto appName = "Slots Zumo - Free Slots Casino";
constexpr int hoursOfWeek = 168;

/// When those who stay away hear which text of the server.
struct Reminder {
    enum For { newcomers, others, everybody } whom;
    std::string_view text;
    int hours;
    int weeks = 1; ///< so many times, a week apart
};
// The server's answer is searched for these names, and a name without a text there sets nothing.
// Rows with a number of weeks repeat: 168 hours with 10 weeks gives 168, 336 and so on up to 1680.
constexpr Reminder reminders[] = {
    {Reminder::newcomers, "install_hour1", 1},
    {Reminder::newcomers, "install_hour4", 4},
    {Reminder::newcomers, "install_hour24", 24},
    {Reminder::newcomers, "install_hour48", 48},
    {Reminder::newcomers, "install_hour72", 72},
    {Reminder::newcomers, "install_hour168", hoursOfWeek, 10},
    {Reminder::others, "not_login_day1", 24},
    {Reminder::others, "not_login_day2", 48},
    {Reminder::others, "not_login_day7", hoursOfWeek, 10},
    {Reminder::everybody, "not_login_day30", 720},
    {Reminder::everybody, "not_login_day60", 1440},
    {Reminder::everybody, "not_login_day90", 2160},
};

struct UserSetTokenStateDataVO final : AMFDataVOBase {
    std::string token;
    std::int32_t enabled = 0;
    void fields(Fields& f) override {
        AMFDataVOBase::fields(f);
        f("token", token)("enabled", enabled);
    }
};
} // namespace

void NativeApiFeatures::postConstruct() {
    listen(NativeInterruptsEvent::INVOKE, &NativeApiFeatures::updateNotificationBadge);
    listen(ApplicationEvent::ACTIVATED, &NativeApiFeatures::appEnteredForeground);
    listen(UserModelUpdatedEvent::LAST_BONUS_COLLECTED_UPDATED, &NativeApiFeatures::setCustomLocalNotification);
}

void NativeApiFeatures::begin() {
    showRatingsDialog();
    processLocalNotificationPermisions();
    processPushNotificationPermisions();
}

void NativeApiFeatures::updateNotificationBadge() { make<MobileDevice>()->updateBadgeVal("0"); }

// The caller picks the device's method by a member pointer, so that both occasions share these
// conditions. Without a store id nothing is asked.
void NativeApiFeatures::askForRating(Rating how) {
    auto store = _parameters->text("itunes_app_id");
    if (!_parameters->isOn("enable_ratings_dialog") || store.empty()) return;
    ((*make<MobileDevice>()).*how)(store, appName, application());
}

bool NativeApiFeatures::mayNotify() const {
    return _options->isOn(OptionsEvent::LOCAL_NOTIFICATIONS) && _parameters->isOn("enable_local_notifications");
}

void NativeApiFeatures::processLocalNotificationPermisions() {
    // Cancelling comes before the check, so that a player who has switched notifications off also
    // loses those planned earlier. It also keeps a second run from doubling them.
    make<MobileDevice>()->cancelAllLocalNotifications();
    if (!mayNotify()) return;
    // That of the next bonus is gone with the others.
    setCustomLocalNotification();
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("User.notification", make<AMFDataVOBase>(),
                                           AMFCallVO::Answer(this, &NativeApiFeatures::onTexts)));
}

void NativeApiFeatures::onTexts(const Value& answer) {
    // An empty answer returns before the mark of a new installation is cleared, so the next answer
    // with texts can still treat the player as a newcomer.
    if (!truthy(answer) || answer.empty()) return;
    // The mark must be read before it is forgotten. Newcomers get their own set this once; after a
    // later answer, the set for others applies.
    auto whom = _store->isNewInstall() ? Reminder::newcomers : Reminder::others;
    _store->forgetNewInstall();
    auto device = make<MobileDevice>();
    for (auto& reminder : reminders) {
        auto message = text(answer["local_notify"][reminder.text]);
        if (message.empty() || (reminder.whom != whom && reminder.whom != Reminder::everybody)) continue;
        for (int week = 0; week < reminder.weeks; ++week)
            device->setLocalNotification(appName, message, message, application(),
                                         std::to_string(reminder.hours + week * hoursOfWeek));
    }
}

void NativeApiFeatures::setCustomLocalNotification() {
    constexpr auto message = "Your Slots Zumo Bonus Is Ready! Collect Now!";
    auto seconds = _player->vo().login_bonus_ttl;
    // Nothing is planned when the bonus is already due. Otherwise the wait is passed on in hours,
    // so 7200 seconds become 2.
    if (!mayNotify() || seconds <= 0) return;
    make<MobileDevice>()->setLocalNotification("Collect Bonus", message, message, application(),
                                               text(Value(seconds / 3600)));
}

void NativeApiFeatures::processPushNotificationPermisions() {
    if (!_parameters->isOn("enable_push_notifications")) return;
    // The listener is in place before registering, so a token that comes by event during or after
    // the call is heard. An empty result is simply ignored by onPushToken().
    listeners().listen(*_push, MobileDevice::PUSH_REG_ID_EVENT,
                       [this](Event& event) { onPushToken(dynamic_cast<NativeStatusEvent&>(event).level); });
    onPushToken(_push->registerForAPNS(_parameters->text("push_sender_id")));
    dispatch<ApplicationEvent>(ApplicationEvent::SEND_PUSH_NOTIFICATION_PAYLOAD, _push->getPushNoticationTrack());
}

void NativeApiFeatures::onPushToken(const std::string& token) {
    if (token.empty()) return;
    auto& known = _player->pushNotifyInfo;
    bool isOff = known.has("enabled") && (!truthy(known["enabled"]) || looselyEqual(known["enabled"], 0));
    // Worked out before the record is overwritten below. The server is told if there was no
    // record, if its token was empty or if it was switched off; a record with a token and switched
    // on sends nothing.
    bool isDue = !known.isRecord() || (known.has("token") && text(known["token"]).empty()) || isOff;
    known = Value::record({{"enabled", 1}, {"token", token}});
    if (!isDue) return;
    auto params = make<UserSetTokenStateDataVO>();
    params->token = token;
    params->enabled = 1;
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, make<AMFCallVO>("User.setTokenState", params));
}

void installReminders(Context& context) {
    context.injector().mapSingleton<NativeApiFeatures>();
    context.injector().get<NativeApiFeatures>(); // hears the application come and go from the start
}

} // namespace zumo
