#pragma once

#include "runtime/device/NativeExtension.h"

namespace zumo {

/// What the device tells about itself.
struct DeviceFacts {
    std::string countryCode, countryName;
    std::string currentLocale, systemLocale;
    std::string deviceName; ///< "emulator" on an emulator
    std::string machineName, deviceModel, manufacturer;
    std::string versionRelease; ///< of the operating system
};

/// By what servers and partners know the device. Empty where there is none.
struct DeviceIds {
    std::string rawMacAddress, udid, openUdid, appleIdfa, appleIdfv, androidId, imei;
};

/// Facts and ids of the device, its folders, notifications, the badge and the rating prompt.
///
/// Whoever needs a call or two makes one and disposes it. Further functions of the extension are reached by call().
class MobileDevice final : public NativeExtension {
public:
    /// `level` is the id under which push messages reach this device.
    static constexpr EventType PUSH_REG_ID_EVENT{"PUSH_REG_ID_EVENT"};
    static constexpr EventType ADVERTISING_ID{"ADVERTISING_ID"};

    MobileDevice() : NativeExtension("com.varnock.nativeutilities") {}
    static Ref<MobileDevice> sharedInstance() { return NativeDevice::current().shared<MobileDevice>(); }

    DeviceFacts facts();
    DeviceIds ids();
    /// False also when the device cannot say.
    static bool isTablet();

    std::string getDocumentDirectoryPath() { return text("getDocumentDirectoryPath"); }
    std::string getCacheDirectoryPath() { return text("getCacheDirectoryPath"); }

    /// The application it opens is named by its package. `hours` from now, as a decimal text.
    void setLocalNotification(const std::string& title, const std::string& tickerText, const std::string& message,
                              const std::string& package, const std::string& hours);
    void cancelAllLocalNotifications() { call("cancelAllLocalNotifications"); }
    void updateBadgeVal(const std::string& number) { call("updateBadgeVal", {number}); }

    /// The push registration id when it is known already; otherwise it comes as PUSH_REG_ID_EVENT.
    std::string registerForAPNS(const std::string& sender) { return zumo::text(call("registerForAPNS", {sender})); }
    /// What the push message said that opened the application; "" when none did.
    std::string getPushNoticationTrack() { return zumo::text(call("getPushNoticationTrack")); }

    /// The device decides whether it is time to ask for a rating.
    void AR_appLaunched(const std::string& storeId, const std::string& title, const std::string& application);
    void AR_appEnteredForeground(const std::string& storeId, const std::string& title, const std::string& application);

    /// Opens a web page outside the game; any other address is refused.
    void openUrl(const std::string& url);

private:
    void onStatus(const std::string& code, const std::string& level) override;
};

/// The device's mail and message composers.
class SmsEmailUtils final : public NativeExtension {
public:
    /// `level` says how it ended: "MAIL_SENT", "MAIL_CANCELED" ...
    static constexpr EventType MAIL_COMPOSER_EVENT{"MAIL_COMPOSER_EVENT"};

    SmsEmailUtils() : NativeExtension("com.varnock.messaging") {}

    void launchEmail(const std::string& recipient, const std::string& subject, const std::string& body) {
        call("LaunchEmail", {recipient, subject, body});
    }
    void launchSms(const std::string& message) { call("LaunchSms", {message}); }
    bool IsMailComposerAvailable() { return call("IsMailComposerAvailable").asBoolean(); }
    bool IsSMSComposerAvailable() { return call("IsSMSComposerAvailable").asBoolean(); }

private:
    void onStatus(const std::string& code, const std::string& level) override;
};

} // namespace zumo
