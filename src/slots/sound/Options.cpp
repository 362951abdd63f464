/*
 * Keeps the player's switches in a set of those that are on, and mirrors each change to the store,
 * the sounds and the tracking. One table ties event, key and tracking name together. Until
 * restore() has run, a switch counts as on only if an event has turned it on.
 */
#include "slots/sound/Options.h"

#include "slots/analytics/AnalyticsEvents.h"

namespace zumo {

namespace {

struct Option {
    EventType event;
    std::string_view key;
    const char* tracking;
};
constexpr Option options[] = {
    {OptionsEvent::GAME_SOUNDS, "play_sound_settings", "HUD_SETTINGS_MUTE"},
    {OptionsEvent::LOCAL_NOTIFICATIONS, "local_notification_settings", "HUD_SETTINGS_NOTIFICATIONS"},
    {OptionsEvent::EMAIL_NOTIFICATIONS, "email_notification_settings", "HUD_SETTINGS_EMAIL"},
    {OptionsEvent::SHARE_WITH_FRIENDS, "social_share_settings", "HUD_SETTINGS_SHARING"},
};

} // namespace

void Options::postConstruct() {
    for (auto& option : options) listen(option.event, &Options::onSwitch);
}

void Options::restore() {
    for (auto& option : options) {
        // Never stored means on: "" becomes "1" and enters the set, while a stored "0" stays out.
        if (_store->getProperty(option.key).empty()) _store->setProperty(option.key, "1");
        if (whole(_store->getProperty(option.key)) == 1) _on.insert(option.event.text());
    }
    if (!isOn(OptionsEvent::GAME_SOUNDS)) _sounds->mute();
}

void Options::onSwitch(OptionSwitchEvent& event) {
    // Always found, as postConstruct() listens only for events of this table.
    auto& option = *std::ranges::find(options, event.type(), &Option::event);
    _on.erase(option.event.text());
    if (event.enable) _on.insert(option.event.text());
    if (event.type() == OptionsEvent::GAME_SOUNDS) event.enable ? _sounds->unmute() : _sounds->mute();
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, option.tracking,
                             Value::record({{"state", event.enable ? "on" : "off"}}));
    _store->setProperty(option.key, event.enable ? "1" : "0");
}

} // namespace zumo
