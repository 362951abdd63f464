/*
 * Gathers an analytics event into one record and sends a selection of it to two HTTP collectors.
 * onEventFire is the path: it reads the settings again with checkActive, looks up the field list
 * for the event's code, has prepareVO fill the record and arranged cut it down, then hands the
 * result to pingVertica by position and to pingQEL by name. Clicks in popups take a detour:
 * onClick turns them into an analytics event of their own.
 */
#include "slots/reports/VerticaAnalytics.h"

#include "runtime/core/Json.h"

namespace zumo {

namespace {
/// What only events supply. They stand in every record, so that a list of values keeps its places.
constexpr const char* eventFields[] = {
    "other_data",       "error_type",       "birth_year",       "current_periodic_bonus",
    "machine_id",       "from_where",       "coins_gained",     "item_type",
    "item_id",          "spin_type",        "bonus_game_id",    "social_game_id",
    "lines_bet",        "coins_per_line",   "max_bet_placed",   "coins_used",
    "model_id",         "powerup1_balance", "powerup2_balance", "powerup3_balance",
    "powerup4_balance", "powerup5_balance", "line_numbers_won", "xps_gained",
    "lines_won",        "message_type",     "other_user_id"};

// NaN counts as nothing because JSON has no way to write it; such a number goes out as null
// instead.
bool saysNothing(const Value& value) {
    return !present(value) || (value.isText() && value.asText().empty()) ||
           (value.isNumber() && std::isnan(number(value)));
}
Value orNull(const std::string& text) { return text.empty() ? Value(nullptr) : Value(text); }
} // namespace

void VerticaAnalytics::onInit() {
    // Taken once, so that the events of one session share an ID.
    _sessionStart = Loop::current().wallMilliseconds();
    listen(VerticaForPopupsEvent::POPUP_CLICKED, &VerticaAnalytics::onClick);
    checkActive();
}

std::int64_t VerticaAnalytics::sessionID() const {
    // A session begun at 1700000000000 is reported as -1700000000000 for a test player, so the
    // sign alone separates the two.
    return _player->vo().verticaVO->is_test_user != 0 ? -_sessionStart : _sessionStart;
}

void VerticaAnalytics::checkActive() {
    // Lists are merged into those already held. A code that is missing from newer parameters keeps
    // the list it had.
    for (auto& [code, fields] : (*_parameters)["vertica_params"].members()) _fields.set(code, fields);
    // Runs at the start and again on each event. When the switch turns out to be off, the event in
    // hand is still reported, and later ones are no longer heard.
    if (_parameters->whole("enable_vertica") > 0)
        listen(VerticaAnalyticsEvent::VERTICA_EVENT, &VerticaAnalytics::onEventFire);
    else
        unlisten(VerticaAnalyticsEvent::VERTICA_EVENT, &VerticaAnalytics::onEventFire);
}

void VerticaAnalytics::onEventFire(VerticaAnalyticsEvent& event) {
    checkActive();
    auto& fields = _fields[event.code.text()];
    if (fields.empty()) return;
    auto record = prepareVO(event.data());
    // The game server's connection gets the same session ID as the collectors. It is read from the
    // finished record, so a value that the event itself brought counts here too.
    _socket->setAnalyticsSession(text(record["session_id"]));
    auto report = arranged(fields, record);
    pingVertica(event.code, report.values);
    pingQEL(event.code, report.members, record);
}

VerticaAnalytics::Report VerticaAnalytics::arranged(const Value& fields, const Value& record) {
    Report report{Value::list(), Value::record()};
    // With the fields level, foo and mac_id, and a record where level is 7, mac_id is null and foo
    // is unknown, the values are [7, null] and the members hold level alone. A null keeps its
    // place in the list, while an unknown name takes none and moves up what follows.
    for (auto& field : fields.items()) {
        auto name = text(field);
        if (!record.has(name)) continue;
        auto& value = record[name];
        report.values.push(saysNothing(value) ? Value(nullptr) : value);
        if (!saysNothing(value)) report.members.set(name, value);
    }
    return report;
}

Value VerticaAnalytics::prepareVO(const Value& eventData) const {
    auto& player = _player->userVO();
    auto& device = _device->facts();
    auto& ids = _device->ids();
    auto record = Value::record();
    // The record is filled in layers, and a later one replaces the same name in an earlier one:
    // empty event fields, the player's profile, the known facts, then the event's data. Changing
    // the order changes which value wins.
    for (auto* name : eventFields) record.set(name, nullptr);
    const auto profile = fieldsOf(*player.verticaVO);
    for (auto& [name, value] : profile.members()) record.set(name, value);

    // An empty player ID becomes null rather than being read as a number. A missing device_id is
    // the word "null", which counts as text and is sent, whereas an empty odid is turned into null
    // by arranged.
    const std::initializer_list<Value::Member> known = {
        {"user_id", player.id.empty() ? Value(nullptr) : Value(whole(player.id))},
        {"session_id", sessionID()},
        {"app_build", fmt::format("v1.{}.{}", _environment->versionMajor, _environment->versionMinor)},
        {"device_platform", _environment->buildTarget},
        {"device_os_version", device.versionRelease},
        {"tutorial_status", "S"},
        {"level", whole(player.level)},
        {"xp", player.xp},
        {"coin_balance", player.coins},
        {"discount", 0},
        {"max_bet_allowed", player.bets.empty() ? 0 : player.bets.back()},
        {"device_id", ids.openUdid.empty() ? "null" : ids.openUdid},
        {"device_model", device.deviceModel},
        {"deviceFamily", device.machineName},
        {"device_brand", "android"},
        {"local_time_zone_offset", _device->localTimeZone()},
        {"user_country", device.countryCode},
        {"mac_id", orNull(ids.rawMacAddress)},
        {"idfa", orNull(ids.appleIdfa)},
        {"idfv", orNull(ids.appleIdfv)},
        {"odid", ids.openUdid},
        {"android_id", orNull(ids.androidId)},
        {"store", "GPLAY"},
        {"gender", player.gender},
        {"friends", player.totalFriends},
        {"source", player.promo},
    };
    for (auto& [name, value] : known) record.set(name, value);
    // The event has the last word: one that brings its own coin_balance or discount replaces the
    // player's balance or the 0 above.
    for (auto& [name, value] : eventData.members()) record.set(name, value);
    return record;
}

std::string VerticaAnalytics::storeParameter(const char* name) const {
    // Only null falls back to the deployment. An empty text from the server is returned as it is,
    // and as vertica_url it keeps pingVertica from sending.
    if (!(*_parameters)[name].isNull()) return _parameters->text(name);
    logError("Missing Vertica data from backend");
    return text(_environment->deployment[name]);
}

void VerticaAnalytics::pingVertica(EventType code, const Value& values) {
    auto url = storeParameter("vertica_url");
    if (url.empty()) return;
    // The values travel as a JSON list without names, so the collector can tell them apart only by
    // their order in the field list.
    _http->send(HttpRequest::get(url, {{"User", storeParameter("vertica_user")},
                                       {"Password", storeParameter("vertica_pass")},
                                       {"Procedure", std::string(code.text())},
                                       {"Parameters", toJson(values)}}),
                this, [](HttpResponse&) {});
}

void VerticaAnalytics::pingQEL(EventType code, const Value& members, const Value& record) {
    auto url = _parameters->text("qel_analytics_url");
    if (url.empty()) return;
    auto body = Value::record({{"event_name", code.text()}});
    // Set after event_name, so a member with that same name would replace the code.
    for (auto& [name, value] : members.members()) body.set(name, value);
    auto request = HttpRequest::json(url, body, "application/json;source=zumo;v=1");
    // These come from the whole record and not from the chosen members, so the device's IDs are
    // sent even when the field list for this code does not name them.
    const std::pair<const char*, Value> headers[] = {
        {"event_name", code.text()},
        {"mac", record["mac_id"]},
        {"idfa", record["idfa"]},
        {"androidid", record["android_id"]},
        {"googleadid", (*_parameters)["m_ga_property_id"]},
        {"idfv", record["idfv"]},
        {"odid", record["odid"]},
        {"platform", record["device_model"]},
        {"hardware", record["deviceFamily"]},
    };
    // A null mac_id means no x-qel-mac header at all, rather than an empty one.
    for (auto& [name, value] : headers)
        if (!saysNothing(value)) request.headers.emplace_back(fmt::format("x-qel-{}", name), text(value));
    _http->send(std::move(request), this, [](HttpResponse&) {});
}

void VerticaAnalytics::onClick(VerticaForPopupsEvent& event) {
    // This has a switch of its own, but the event it sends is heard by onEventFire only while
    // enable_vertica is on. Both are needed for a click to be reported.
    if (_parameters->text("enable_button_analytics") == "1")
        dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_GENERIC_EVENT,
                                        Value::record({{"other_data", event.label}}));
}

} // namespace zumo
