/*
 * Puts together the parameters that the client gets at its start, and the smaller set that it asks
 * for again later. Both are built in layers, from fixed defaults up to the administrator's
 * changes. The full set takes in the smaller one as its last layer, so that the two agree wherever
 * they overlap.
 */
#include "server/startup/Startup.h"

#include "server/core/StagedAnswers.h"
#include "server/reports/Reports.h"
#include "server/startup/Notices.h"

namespace zumo::server {

Value startupFlags(const Services& services) {
    auto flags = Value::record({{"client_log_level", "3"}, // errors and worse
                                {"client_log_url", services.address + "/slots/app/api/amf_log.php"}});
    // The order decides who wins: a `client_log_level` in `startup.json` takes the place of the
    // "3" above, and `startupChanges` goes over both. All that the file holds is merged, so a
    // change to `app_maintenance` also reaches a client that is already running.
    mergeInto(flags, services.notices.parameters());
    mergeInto(flags, services.startupChanges);
    return flags;
}

Value startupParameters(const Services& services, const Value& request) {
    auto& address = services.address;
    auto& content = services.content.addresses();
    auto& settings = content["gamesettings_url"];
    // The screen picks the address of the settings: "ipad3" is turned into "androidt1" below, and
    // a layout that the content does not list falls back to "androidp1".
    auto layout = text(request["resolution"]);
    // Other screens show the art of the largest phone.
    if (layout.starts_with("ipad") || layout.starts_with("iphone")) layout = "androidt1";
    auto parameters = Value::record({
        {"amf_gateway_url", address + "/slots/app/api/gateway.php"},
        {"base_url", address + "/content/"},
        {"base_url_backup", address + "/content/"},
        {"gamesettings_url", text(settings[settings.has(layout) ? layout : "androidp1"])},
        {"message_url", text(content["message_url"])},
        {"config_version", text(content["config_version"])},
        {"internet_ping_url", address + "/ping"},
        {"app_maintenance", "0"},
        {"app_maintenance_message", ""},
        {"app_build_min_supported", "0"},
        {"app_build_latest", "22"},
        {"app_suggest_update", "0"},
        {"app_login_message", ""},
        {"retry_timeout_in_secs", "10"},
        {"inbox_count_refresh_interval", "60"},
        {"ladder_refresh_interval", "60"},
        {"max_name_character_length", std::to_string(longestName)},
        {"in_app_asset", "1079"},
        {"buy_coins_popular", "5"},
        {"enable_social_bar", "1"},
        {"enable_adcolony", "1"},
        // Services of other firms. Where they are on, the device plays them and writes down what it was told.
        {"enable_flurry_session_pings", "1"},
        {"enable_flurry_analytics", "1"},
        {"enable_flurry_logs", "0"},
        {"enable_google_analytics", "1"},
        {"enable_kochava", "1"},
        {"enable_kochava_session_pings", "1"},
        {"enable_chartbooost", "0"},
        {"enable_chartbooost_session_pings", "0"},
        {"enable_playhaven", "0"},
        {"enable_playhaven_session_pings", "0"},
        {"enable_fb_pixel_tracking", "0"},
        {"enable_fb_publish_install_tracking", "0"},
    });
    mergeInto(parameters, services.reports.parameters(address));
    // Merged last, so that the administrator's values replace the defaults above and those of the
    // reports: with "app_maintenance" at "1" in `startup.json`, the "0" above does not reach the
    // client.
    mergeInto(parameters, startupFlags(services));
    return parameters;
}

} // namespace zumo::server
