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

} // namespace zumo
