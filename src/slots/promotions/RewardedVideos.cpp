/*
 * Runs one video for coins at a time and reports how it ended. start() sets up the service if the
 * parameters allow it, playVideo() opens a round, and the service's status texts or a refusal lead
 * to end(), which closes it. _isPlaying marks the open round, and _silence closes it when no word
 * of a reward comes.
 */
#include "slots/promotions/RewardedVideos.h"

#include "runtime/core/Loop.h"
#include "slots/analytics/AnalyticsEvents.h"

namespace zumo {

namespace {
constexpr double longestSilence = 10; // seconds
}

void AdColonyHandler::postConstruct() {
    listen(ApplicationEvent::POST_INITIALIZE, &AdColonyHandler::start);
    listen(AdColonyEvent::ADCOLONY_EVENT, &AdColonyHandler::playVideo);
}

void AdColonyHandler::start() {
    if (_service || !_parameters->isOn("enable_adcolony")) return;
    auto service = make<RewardedVideo>();
    if (!service->isSupported()) return logError("there are no videos for coins on this device");
    _service = service;
    // Listening starts before the configuration, so that a status sent during it is heard.
    listeners().listen(*_service, RewardedVideo::STATUS, [this](Event& event) { onStatus(event); });
    _service->configure(_parameters->text("adcolony_version"), _parameters->text("adcolony_app_id"),
                        _parameters->text("adcolony_zone_id"));
    _service->setCustomId(text(_player->vo().ads["custom_id"]));
}

void AdColonyHandler::playVideo() {
    if (_isPlaying) return;
    // Set before the checks below, because end() drops a result without coins when no round is
    // open.
    _isPlaying = true;
    if (!_service) return end(0, "Sorry", "Ads not supported on this Device");
    auto zone = _parameters->text("adcolony_zone_id");
    if (!_service->isVideoAvailable(zone))
        return end(0, "Come Back Soon", "Ads not available at the moment. Please try again later");
    _service->showVideo(zone);
}

void AdColonyHandler::onStatus(Event& event) {
    constexpr std::string_view reward = "V4VCReward|true|";
    auto& level = dynamic_cast<NativeStatusEvent&>(event).level;
    auto none = [this] { end(0, "Sorry", "No Reward at the moment. Please try later"); };
    if (level.starts_with(reward)) {
        // What follows the prefix is the amount: "V4VCReward|true|50" pays 50.
        auto coins = whole(Value(level.substr(reward.size())));
        end(coins);
        dispatch<VerticaAnalyticsEvent>(
            VerticaAnalyticsEvent::APP_COLLECT_BONUS,
            Value::record(
                {{"coins_gained", coins}, {"coin_balance", _player->coins() + coins}, {"max_periodic_bonus", coins}}));
    } else if (level.starts_with("V4VCReward")) {
        none();
    } else if (level.starts_with("AdFinished")) {
        // The reward may come after the video's end, so it gets ten seconds. If it came earlier,
        // the round is closed already and end() ignores this timer's zero.
        _silence = Loop::current().realClock().after(longestSilence, this, none);
    }
}

void AdColonyHandler::end(std::int64_t reward, const char* errorType, const char* errorMessage) {
    if (auto silence = std::exchange(_silence, nullptr)) silence->cancel();
    // Coins are reported even when the round is already closed, as after a late reward; a result
    // without coins is not.
    if (!std::exchange(_isPlaying, false) && reward <= 0) return;
    dispatch<WatchAdsStatusEvent>(AdColonyEvent::WATCH_ADS_STATUS, reward, errorType, errorMessage);
}

} // namespace zumo
