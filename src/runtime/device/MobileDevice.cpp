/*
 * Turns typed requests into calls of native functions by name, and filters the statuses that come
 * back. Two tables pair the fields of the fact and id structs with the functions that fill them,
 * and one template walks either table. Statuses reach listeners only if their code is on a list
 * here; the rest are dropped.
 */
#include "runtime/device/MobileDevice.h"

#include "runtime/core/Log.h"
#include "runtime/net/HttpClient.h"

namespace zumo {

namespace {
// One row of a table: a pointer to a text member of T, and the native function whose answer goes
// there.
template<class T>
struct Source {
    std::string T::*field;
    const char* function;
};
constexpr Source<DeviceFacts> factSources[] = {
    {&DeviceFacts::countryCode, "getCountryCode"},
    {&DeviceFacts::countryName, "getCountryName"},
    {&DeviceFacts::currentLocale, "getCurrentLocale"},
    {&DeviceFacts::systemLocale, "getSystemLocale"},
    {&DeviceFacts::deviceName, "getDeviceName"},
    {&DeviceFacts::machineName, "getMachineName"},
    {&DeviceFacts::deviceModel, "getDeviceModel"},
    {&DeviceFacts::manufacturer, "getManufacturer"},
    {&DeviceFacts::versionRelease, "getDeviceVersionRelease"},
};
constexpr Source<DeviceIds> idSources[] = {
    {&DeviceIds::rawMacAddress, "getRawMacAddress"},
    {&DeviceIds::udid, "getUDID"},
    {&DeviceIds::openUdid, "getOpenUDID"},
    {&DeviceIds::appleIdfa, "getAppleIDFA"},
    {&DeviceIds::appleIdfv, "getAppleUUIDForVender"},
    {&DeviceIds::androidId, "getAndroidID"},
    {&DeviceIds::imei, "getIMEI"},
};

// Asks the device once for each row, anew at every call, since nothing is cached. N is deduced
// from the table, so a new row needs no other change here. This uses the free text(), not the
// member that throws on a missing answer; but a NativeError from call() ends the whole filling.
template<class T, std::size_t N>
T filled(NativeExtension& device, const Source<T> (&sources)[N]) {
    T result;
    for (auto& [field, function] : sources) result.*field = text(device.call(function));
    return result;
}

/// All others are the device's own business.
constexpr std::string_view passedOn[] = {
    "CAN_OPEN_URL",       "SHOW_ALERT_VIEW",     "PUSH_REG_ID_EVENT",     "PUSH_ON_MESSAGE",
    "PUSH_ON_ERROR",      "PUSH_UNREG_ID_EVENT", "PUSH_ON_REC_ERROR",     "MOVIE_PLAY_FINISHED",
    "MOVIE_PLAY_STARTED", "ADVERTISING_ID",      "IAD_ATTRIBUTION_EVENT",
};
} // namespace

DeviceFacts MobileDevice::facts() { return filled(*this, factSources); }
DeviceIds MobileDevice::ids() { return filled(*this, idSources); }

bool MobileDevice::isTablet() {
    try {
        // sharedInstance() belongs inside the try: it throws a NativeError too when there is no
        // current device.
        return sharedInstance()->call("isTablet").asBoolean();
    } catch (const NativeError&) {
        return false;
    }
}

void MobileDevice::setLocalNotification(const std::string& title, const std::string& tickerText,
                                        const std::string& message, const std::string& package,
                                        const std::string& hours) {
    call("setNotification", {title, tickerText, message, package, hours});
}

// The native side wants the title last.
void MobileDevice::AR_appLaunched(const std::string& storeId, const std::string& title,
                                  const std::string& application) {
    call("AR_appLaunched", {storeId, application, title});
}
// Takes its arguments in the same order as AR_appLaunched() and swaps the last two likewise. All
// three are strings, so the compiler would not notice a mix-up.
void MobileDevice::AR_appEnteredForeground(const std::string& storeId, const std::string& title,
                                           const std::string& application) {
    call("AR_appEnteredForeground", {storeId, application, title});
}

// A refused address is only logged; the caller gets no exception and the device is not asked.
void MobileDevice::openUrl(const std::string& url) {
    if (!isWebAddress(url)) return log::error("MobileDevice", "not a web page: \"{}\"", url);
    call("openUrl", {url});
}

void MobileDevice::onStatus(const std::string& code, const std::string& level) {
    if (std::ranges::find(passedOn, code) != std::end(passedOn)) NativeExtension::onStatus(code, level);
}

// Only the mail composer's outcome is passed on; any other code ends here.
void SmsEmailUtils::onStatus(const std::string& code, const std::string& level) {
    if (code == MAIL_COMPOSER_EVENT.text()) NativeExtension::onStatus(code, level);
}

} // namespace zumo
