#pragma once

#include "runtime/device/NativeExtension.h"

namespace zumo {

/// Videos that pay coins to whoever watches them to the end.
class RewardedVideo final : public NativeExtension {
public:
    /// `level` is what the service says: "AdStarted", "AdFinished", "V4VCReward|true|500" (paid or not, how much).
    static constexpr EventType STATUS{"rewardedVideo.status"};

    RewardedVideo() : NativeExtension("rewardedVideo") {}

    bool isSupported() { return call("isSupported").asBoolean(); }
    void configure(const std::string& version, const std::string& appId, const std::string& zone) {
        call("configure", {version, appId, zone});
    }
    bool isVideoAvailable(const std::string& zone) { return call("isVideoAvailable", {zone}).asBoolean(); }
    void showVideo(const std::string& zone) { call("showVideo", {zone}); }
    void setCustomId(const std::string& id) { call("setCustomId", {id}); }
};

/// Tells the attribution service where players come from.
class KochavaSDK final : public NativeExtension {
public:
    KochavaSDK() : NativeExtension("com.varnock.KochavaSDKExt") {}
    static Ref<KochavaSDK> getKochavaInstance() { return NativeDevice::current().shared<KochavaSDK>(); }

    void setKochavaSDKAppID(const std::string& id) { call("setKochavaSDKAppID", {id}); }
    void kochavaTrackEvent(const std::string& id, const std::string& title, const std::string& value) {
        call("kochavaTrackEvent", {id, title, value});
    }
    void stopKochavaSession(const std::string& id) { call("stopKochavaSession", {id}); }
};

/// Counts events for the analytics service. Further functions of the extension are reached by call().
class FlurryAnalytics final : public NativeExtension {
public:
    FlurryAnalytics() : NativeExtension("com.varnock.Flurry") {}

    void startSession(const std::string& key) { call("startSession", {key}); }
    void stopSession() { call("stopSession"); }
    void setUserID(const std::string& id) { call("setUserID", {id}); }
    /// With a `time`, the event lasts until endTimedEvent().
    void logEvent(const std::string& name, const std::string& key = {}, const std::string& value = {},
                  const std::string& time = {}) {
        call("logEvent", {name, key, value, time});
    }
    void logEvent2(const std::string& name, const Value& parameters, const std::string& time = {}) {
        call("logEvent2", {name, parameters, time});
    }
    void endTimedEvent(const std::string& name, const std::string& key, const std::string& value) {
        call("endTimedEvent", {name, key, value});
    }
};

} // namespace zumo
