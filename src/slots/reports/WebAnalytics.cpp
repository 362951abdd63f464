/*
 * Translates the game's tracking names into category, action, label and value, and passes them to
 * two trackers through PartnerServices. Nothing is heard until start is called. From then on
 * onTracking takes each name: a login or a purchase has its own method, because it makes several
 * calls, and other names are looked up in the table of groups by trackedOf and sent by track. A
 * name that the table does not cover is dropped.
 */
#include "slots/reports/WebAnalytics.h"

#include <fmt/ranges.h>

#include <sstream>

namespace zumo {

namespace {
/// Tracking names with the same beginning. "*" stands for the rest of the name.
struct Group {
    // A name matches when the prefix followed by one of the words in `rests`, which are parted by
    // blanks, makes up the whole of it.
    std::string_view prefix, rests;
    std::string_view category, action;
    std::string_view label;    ///< before what `labelKey` names
    std::string_view labelKey; ///< in the event's data
    std::string_view value;    ///< the same; "1" counts as itself
};
// The first row that matches wins. Several rows share a prefix because their words take the value
// from different data: HUD_CLICK_COLLECT_BONUS reports the amount, the other HUD clicks count 1.
// PLAY_LEVEL_UP at level 12 becomes PLAY, LEVEL_UP, NEW_LEVEL_12 with the value 12.
constexpr Group groups[] = {
    {"MACHINE_", "ENTER", "MACHINE", "*", "", "machineName", "coinsBalance"},
    {"MACHINE_", "SPIN AUTO_SPIN", "MACHINE", "*", "", "machineName", "numOfLinesBet"},
    {"MACHINE_", "WIN AUTO_WIN", "MACHINE", "*", "", "machineName", "totalCoinsWon"},
    {"MACHINE_", "BET AUTO_BET", "MACHINE", "*", "", "machineName", "totalCoinsBet"},
    {"", "GAMBLE_COLOR GAMBLE_SUIT", "MACHINE", "*", "", "machineName", "timesBet"},
    {"", "GAMBLE_COLOR_BET GAMBLE_SUIT_BET", "MACHINE", "*", "", "machineName", "coinsBet"},
    {"", "GAMBLE_COLOR_WIN GAMBLE_SUIT_WIN", "MACHINE", "*", "", "machineName", "coinsWon"},
    {"PLAY_", "LEVEL_UP", "PLAY", "*", "NEW_LEVEL_", "level", "level"},
    {"HUD_CLICK_", "SETTINGS PROFILE INBOX BROWSE_LADDER_LEFT BROWSE_LADDER_RIGHT BUY_COINS", "HUD", "CLICK", "*", "",
     "1"},
    {"HUD_CLICK_", "COLLECT_BONUS", "HUD", "CLICK", "*", "", "amount"},
    {"LOBBY_CLICK_", "FRIEND_PROFILE", "HUD", "CLICK", "*", "", "1"},
    {"HUD_SETTINGS_", "MUTE NOTIFICATIONS EMAIL SHARING", "HUD", "SETTINGS", "*", "", "state"},
    {"HUD_SETTINGS_", "SWITCH_USER", "HUD", "SETTINGS", "*", "", ""},
    {"PROFILE_SELF_", "EDIT_NAME EDIT_PICTURE TAB_FRIENDS TAB_GIFTS", "PROFILE", "SELF", "*", "", ""},
    {"PROFILE_OTHERS_", "ADD JOIN REPORT SEND_GIFT", "PROFILE", "OTHERS", "*", "", ""},
    {"INBOX_FRIEND_REQUEST_", "ACCEPT DENY", "INBOX", "FRIEND_REQUEST", "*", "", ""},
    {"INVITE_FRIENDS_PROFILE_", "FACEBOOK EMAIL FRIEND_CODE", "INVITE_FRIENDS", "PROFILE", "*", "", ""},
    {"INVITE_FRIENDS_ROOM_", "FACEBOOK EMAIL FRIEND_CODE", "INVITE_FRIENDS", "ROOM", "*", "", ""},
    {"GIFTS_", "COLLECT GIFT_BACK SEND SEND_ROOM", "GIFTS", "*", "GIFT_", "giftID", ""},
};

// Compares whole words. A plain search in the text would also find BET inside AUTO_BET, or accept
// AUTO alone.
bool isAmong(std::string_view words, std::string_view word) {
    std::istringstream all{std::string(words)};
    for (std::string one; all >> one;)
        if (one == word) return true;
    return false;
}
} // namespace

void WebAnalytics::start() {
    listen(AnalyticsEvent::MAKE_TRACKING_CALLS, &WebAnalytics::onTracking);
    // The handle is read here and now, so the startup parameters must have arrived before start is
    // called.
    _services->tell(PartnerServices::WEB_TRACKER, "trackPage",
                    {fmt::format("/{}-ipad/", _parameters->text("fb_appHandle"))});
}

std::optional<WebAnalytics::Tracked> WebAnalytics::trackedOf(std::string_view name, const Value& data) {
    for (auto& group : groups) {
        if (!name.starts_with(group.prefix)) continue;
        auto rest = name.substr(group.prefix.size());
        // A prefix that fits is not enough, and the search goes on. MACHINE_AUTO_SPIN passes the
        // ENTER row by, then matches the next one with the rest AUTO_SPIN, and reports
        // numOfLinesBet as its value.
        if (!isAmong(group.rests, rest)) continue;
        // Replaces only a text that is nothing but "*"; a star within a longer text would stay as
        // it is.
        auto full = [&](std::string_view text) { return std::string(text == "*" ? rest : text); };
        return Tracked{std::string(group.category), full(group.action),
                       full(group.label) + (group.labelKey.empty() ? "" : text(data[group.labelKey])),
                       group.value == "1" ? 1 : whole(data[group.value])};
    }
    return {};
}

void WebAnalytics::onTracking(AnalyticsEvent& event) {
    if (event.name == "USER_LOGIN") return trackLogin();
    if (event.name == "INAPP_SUCCESS") return trackPurchase(event.data());
    if (auto tracked = trackedOf(event.name, event.data())) track(*tracked);
}

void WebAnalytics::track(const Tracked& event) {
    // Only the web tracker is given the number. The event tracker gets an empty text in its place.
    _services->tell(PartnerServices::WEB_TRACKER, "trackEvent",
                    {event.category, event.action, event.label, std::to_string(event.value)});
    _services->tell(PartnerServices::EVENT_TRACKER, "logEvent", {event.category, event.action, event.label, ""});
}

void WebAnalytics::trackLogin() {
    auto& player = _player->userVO();
    auto& past = player.urchin;
    // The coins are the event's value: at level 12, with created_at_week 30 and 500 coins, this
    // sends LOGIN, LEVEL_12, JOINED_30 and 500.
    track({"LOGIN", "LEVEL_" + player.level, "JOINED_" + text(past["created_at_week"]), player.coins});

    const std::pair<std::string, std::string> variables[] = {
        {"promo_mobile_ipad", player.promo},
        {"created_" + text(past["created_at_week"]), text(past["day_of_year"])},
        {"level_" + text(past["level_range"]), player.level},
        {"whale", text(past["is_whale"])},
        {"user", _player->isFacebookUser() ? "F-" : "G-"}};
    // Variables are numbered from 1 by their place in the list, promo being 1 and user 5.
    // Inserting or moving one renumbers those after it.
    int index = 0;
    for (auto& [name, value] : variables)
        _services->tell(PartnerServices::WEB_TRACKER, "setCustomVariable", {std::to_string(++index), name, value});

    // The label rounds to even hours, and the value to whole ones: 5 hours give 2.5, rounded up to
    // 3, so HOURS_6 with the value 5. Without the entry the hours are 0 and nothing is sent.
    if (auto hours = number(past["login_after_hours"], 0); hours != 0)
        track({"LOGIN", "SESSION", fmt::format("HOURS_{}", 2 * std::lround(hours / 2)), std::llround(hours)});
    // Zero days send none of the three. Only the last of them carries the days; the first two keep
    // the default value 0.
    if (auto days = whole(past["login_after_days"]); days != 0) {
        track({"LOGIN", "PROMO", player.promo});
        track({"LOGIN", "CREATED_AT", text(past["day_of_year"])});
        track({"LOGIN", "LOGIN_LEVEL", "LEVEL_" + text(past["level_range"]), days});
    }
}

void WebAnalytics::trackPurchase(const Value& purchase) {
    auto field = [&](const char* key) { return text(purchase[key]); };
    auto amount = std::to_string(whole(purchase["amount"]));
    constexpr const char* category = "ITUNES_INAPP";
    _services->tell(PartnerServices::WEB_TRACKER, "trackEvent", {category, field("itemName"), field("itemId"), amount});
    // The name told to the tracker, then the key in the purchase's data. They are not always
    // alike: credits is read from credit.
    const std::pair<const char*, const char*> items[] = {
        {"order_id", "orderId"}, {"item_id", "itemId"}, {"amount", "amount"},    {"name", "itemName"},
        {"unit", "unit"},        {"credits", "credit"}, {"discount", "discount"}};
    std::vector<std::string> words;
    // Names and values alternate in one flat list, which is joined to a single text such as
    // "order_id,77,item_id,5" and so on.
    for (auto& [name, key] : items) words.insert(words.end(), {name, field(key)});
    _services->tell(PartnerServices::EVENT_TRACKER, "logEvent2",
                    {category, fmt::format("{}", fmt::join(words, ",")), ""});
    // The arguments go by position, so their order must stay. The amount is passed here as its own
    // text, while trackEvent above gets it as a whole number.
    _services->tell(PartnerServices::WEB_TRACKER, "addTransaction",
                    {field("orderId"), field("amount"), "iTunes iPad", "0", "0", field("itemId"), field("amount"), "1",
                     field("itemName"), field("itemId")});
}

} // namespace zumo
