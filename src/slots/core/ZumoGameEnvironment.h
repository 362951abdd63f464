#pragma once

#include "runtime/core/Value.h"

namespace zumo {

/// What is fixed before any server has answered: the build, the device, the screen. One for the whole process; it
/// survives restarts. Found by injection.
class ZumoGameEnvironment final : public Object {
public:
    enum class Stage { development = 0, staging = 1, production = 2 };

    Stage environment = Stage::production;
    bool debug = false;
    std::string runMode = "device"; ///< "emulator" shows no operator popups
    std::string versionMajor = "22";
    std::string versionMinor = "0";

    std::string buildTarget = "androidp"; ///< "androidt" on a tablet
    std::string brand = "android";
    std::string storeName = "GPLAY";
    std::string platform = "androidp1"; ///< the layout's name; told to servers as the resolution
    std::string deviceModel = "default";
    std::string deviceVersion; ///< maker // model // system

    std::string wantedLayout;  ///< a name that layoutNamed() knows; else the one that fits the screen
    double screenWidth = 1280; ///< the longer side: the game is always laid out in landscape
    double screenHeight = 800;

    int internetMonitorMaxRetry = 3;
    int internetMonitorRetryDelay = 4000; ///< milliseconds, as those below
    int internetMonitorTimerDelay = 8000;
    int sfsKeepAliveDelay = 5000;

    std::string appStateJsonFileName = "slots_app_state.json";
    std::string appFeedURL; ///< what the application was started with, if anything

    /// Settings of this deployment: server addresses, account ids, pages of the maker. They stand in for start-up
    /// parameters that no server has sent, under the same names.
    Value deployment = Value::record();
};

} // namespace zumo
