#pragma once

#include "slots/core/LogsHandler.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SlotsCommand.h"
#include "slots/player/User.h"
#include "slots/player/UserLoginDataVO.h"
#include "slots/settings/DeviceManager.h"

namespace zumo {

/// Whether he is asked if this device's guest shall go into his social account: not again for the account that was the
/// last to play here.
bool mayBringGuest(const SlotsPlayer& player);

/// Tells the game server who plays: the guest of this device, or a social account. The answer names the account, which
/// this device then remembers.
class UserLoginCommand final : public SlotsCommand {
    void execute() override;
    void onLogin(const Value& answer);
    void onRefused(const Value&);
    bool isSocial() const;

    Inject<User> player;
    Inject<DeviceManager> device;
    Inject<LogsHandler> logs;
};

} // namespace zumo
