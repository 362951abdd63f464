/*
 * Builds the parameters in layers, where the later one wins: built-in defaults, then the
 * deployment's settings, then the server's document. The first merge() lays all three; later ones
 * add only their document.
 */
#include "slots/core/StartupParams.h"

namespace zumo {

namespace {

/// In force until the server says otherwise.
const std::pair<std::string_view, std::string_view> defaults[] = {
    {"height", "786"},
    {"width", "1024"},
    {"device_id", "1"},
    {"fb_appName", "Slots Zumo"},
    {"fb_perms", "email,publish_actions"},
    {"buy_coins_popular", "5"},
    {"enable_ratings_dialog", "1"},
    {"enable_push_notifications", "1"},
    {"enable_local_notifications", "1"},
    {"enable_flurry_session_pings", "1"},
    {"enable_flurry_analytics", "1"},
    {"enable_flurry_logs", "1"},
    {"flurry_log_level", "7"},
    {"enable_google_analytics", "1"},
    {"enable_kochava", "1"},
    {"enable_kochava_session_pings", "1"},
    {"enable_chartbooost", "1"},
    {"enable_chartbooost_session_pings", "1"},
    {"enable_playhaven", "1"},
    {"enable_playhaven_session_pings", "1"},
    {"enable_fb_pixel_tracking", "1"},
    {"enable_fb_publish_install_tracking", "1"},
    {"app_login_message_title", "Hi!"},
    {"app_login_message", "Have Fun playing Slots"},
    {"app_maintenance", "0"},
    {"app_maintenance_message", ""},
    {"app_build_latest", "1"},
    {"app_build_min_supported", "0"},
    {"app_suggest_update", "0"},
    {"in_app_asset", "1079"},
};

} // namespace

void StartupParams::merge(const Value& document) {
    // Laying the defaults again would undo earlier documents: an "app_maintenance" of "1" would
    // fall back to "0" if the next document left it out. A value put in by set() before the first
    // merge() is overwritten where a layer has the same name.
    if (!std::exchange(_loaded, true)) {
        for (auto& [key, value] : defaults) _values.set(key, value);
        if (_environment)
            for (auto& [key, value] : _environment->deployment.members()) _values.set(key, value);
    }
    // Names that the document lacks keep their value.
    for (auto& [key, value] : document.members()) _values.set(key, value);
}

} // namespace zumo
