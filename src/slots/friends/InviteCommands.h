#pragma once

#include "slots/core/StartupParams.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/friends/BSInbox.h"
#include "slots/friends/BuddyCommand.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// Calls friends into the player's machine.
class InviteFriendsToRoomCommand final : public BuddyCommand {
    void execute() override;
    void onAnswer(const Value&);
};

/// Follows an invitation from the inbox, or does not.
class UserJoinInvitedRoomCommand final : public BuddyCommand {
    void execute() override;
    Inject<BSInbox> inbox;
};

/// Follows a friend to where he plays just now.
class UserJoinFriendRoomCommand final : public BuddyCommand {
    void execute() override;
    void onRoom(const Value& room);
    void onFailed(const Value& answer) override;
    void cleanUp() override { lock(false); }
    /// While he waits: a tap would lead him elsewhere.
    void lock(bool locked);

    bool isLocked = false;
    Inject<ViewPort> viewPort;
    Inject<Clock> clock;
};

/// Opens the device's mail program with an invitation to the game.
class EmailBuddyCommand final : public SlotsCommand {
    void execute() override;
    std::string message() const;
    Inject<ConfigManager> settings;
    Inject<StartupParams> parameters;
    Inject<ZumoGameEnvironment> environment;
};

} // namespace zumo
