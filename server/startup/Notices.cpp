/*
 * Reads two JSON files from one folder: changed start-up parameters and a message for the players.
 * The parameters are read anew at each call to `parameters` and checked name by name against a
 * fixed list, and `_parameters` holds the last version that passed. The message is handed out once
 * and its file deleted. Both files go through `readRecord`, which throws a `DataError` naming the
 * file when it cannot be read or holds no record.
 */
#include "server/startup/Notices.h"

#include "runtime/core/Json.h"
#include "server/core/Say.h"

#include <fmt/format.h>

namespace zumo::server {

namespace {
constexpr std::string_view startup = "startup.json", word = "word.json";

/// What games listen to, each name between blanks.
constexpr std::string_view parameterNames =
    " "
    "adcolony_app_id adcolony_version adcolony_zone_id adx_app_id adx_client_id adx_platform_id amf_gateway_url "
    "app_build_latest app_build_min_supported app_login_message app_login_message_title app_maintenance "
    "app_maintenance_message app_suggest_update base_url base_url_backup buy_coins_popular chartboost_id "
    "chartboost_signature client_log_level client_log_url company_privacy_policy company_url config_version "
    "enable_adcolony enable_button_analytics enable_chartbooost enable_chartbooost_session_pings "
    "enable_fb_pixel_tracking enable_fb_publish_install_tracking enable_flurry_analytics enable_flurry_logs "
    "enable_flurry_session_pings enable_google_analytics enable_kochava enable_kochava_session_pings "
    "enable_local_notifications enable_playhaven enable_playhaven_session_pings enable_push_notifications "
    "enable_ratings_dialog enable_social_bar enable_tapjoy enable_tapjoy_session_pings enable_vertica fb_appHandle "
    "fb_appId fb_appName fb_appUrl fb_app_install_pixel fb_perms fb_pixel_client_token flurry_key flurry_log_level "
    "gamesettings_url in_app_asset inbox_count_refresh_interval internet_ping_url itunes_app_id itunes_app_url "
    "kochava_id ladder_refresh_interval m_ga_property_id m_ga_sample_rate max_name_character_length message_url "
    "playhaven_secret playhaven_token purchase_identifier_key push_sender_id qel_analytics_url retry_timeout_in_secs "
    "support_url tapjoy_action_id tapjoy_action_params tapjoy_id tapjoy_secret vertica_params vertica_pass "
    "vertica_url vertica_user viral_url ";

// The blanks around the name make it match only as a whole: "fb_app" occurs within "fb_appId", but
// " fb_app " is nowhere in the list. A name with a blank of its own is refused first, or two
// neighbours such as "tapjoy_id tapjoy_secret" would pass as one.
bool isParameter(const std::string& name) {
    return name.find(' ') == name.npos && parameterNames.find(" " + name + " ") != parameterNames.npos;
}

Value readRecord(const Folder& folder, std::string_view name, const std::optional<std::string>& content) {
    const auto file = (folder.root() / name).string();
    if (!content) throw DataError(fmt::format("{} cannot be read", file));
    auto record = parseJson(*content, file);
    if (!record.isRecord()) throw DataError(fmt::format("{} is not of the form {{...}}", file));
    return record;
}
} // namespace

Value Notices::readParameters() const {
    if (!_folder.has(startup)) return Value::record();
    auto parameters = readRecord(_folder, startup, _folder.read(startup));
    for (auto& [name, value] : parameters.members())
        if (!isParameter(name))
            throw DataError(fmt::format("{}: there is no parameter \"{}\"", (_folder.root() / startup).string(), name));
    return parameters;
}

const Value& Notices::parameters() {
    try {
        // Assigned only after reading and checking have succeeded, so a file with a mistake leaves
        // the former parameters whole. A file that is gone is no mistake: it gives an empty
        // record, and the changes end.
        _parameters = readParameters();
    } catch (const DataError& e) {
        say(e.what());
    }
    return _parameters;
}

Value Notices::takeWord() {
    if (!_folder.has(word)) return {};
    const auto content = _folder.read(word);
    // Removed before it is parsed, so that a message with a mistake is complained of once and not
    // at every call.
    _folder.remove(word);
    auto message = readRecord(_folder, word, content);
    if (text(message["message"]).empty()) throw DataError(fmt::format("{} has no \"message\"", word));
    return message;
}

} // namespace zumo::server
