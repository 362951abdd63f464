#pragma once

#include "runtime/core/Clock.h"
#include "runtime/device/Advertising.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/core/StartupParams.h"

namespace zumo {

/// Videos that pay coins to whoever watches them.
class AdColonyEvent : public GameEvent {
public:
    /// Shows one. WATCH_ADS_STATUS follows, once.
    static constexpr EventType ADCOLONY_EVENT{"AdColonyEvent.Adcolony_event"};
    /// Carries a WatchAdsStatusEvent.
    static constexpr EventType WATCH_ADS_STATUS{"AdColonyEvent.watchadsStatus"};

    using GameEvent::GameEvent;
};

/// How a video ended: with coins, which the server has already credited, or with the reason why not.
class WatchAdsStatusEvent final : public AdColonyEvent {
public:
    WatchAdsStatusEvent(EventType type, std::int64_t rewardValue, std::string errorType = {},
                        std::string errorMessage = {})
        : AdColonyEvent(type),
          rewardValue(rewardValue),
          errorType(std::move(errorType)),
          errorMessage(std::move(errorMessage)) {}
    const std::int64_t rewardValue; ///< 0 when there is none
    const std::string errorType, errorMessage;
};

/// The game's end of the video service.
class AdColonyHandler final : public SlotsActor {
public:
    void postConstruct() override;

private:
    void start();
    void playVideo();
    void onStatus(Event& event);
    void end(std::int64_t reward, const char* errorType = "", const char* errorMessage = "");

    Ref<RewardedVideo> _service;
    Ref<Timer> _silence; ///< the video is over, and the service has not said yet what it pays
    bool _isPlaying = false;
    Inject<SlotsPlayer> _player;
    Inject<StartupParams> _parameters;
};

} // namespace zumo
