#pragma once

#include "runtime/device/SocialNetwork.h"
#include "slots/core/FacebookEvent.h"
#include "slots/core/SlotsCommand.h"
#include "slots/core/StartupParams.h"
#include "slots/friends/BuddyEvents.h"
#include "slots/settings/ConfigManager.h"

namespace zumo {

/// Base of what waits for the social network. It says of no dialog and no post which of them has ended, so the first
/// word counts for all who wait.
class SocialCommand : public SlotsCommand {
protected:
    /// `request` asks the network for something that ends in one of its three words.
    void ask(const std::function<void(FBConnect&)>& request);
    virtual void onSent(NativeStatusEvent&) {}
    virtual void onCancelled() {}
    virtual void onFailed() {}

    Inject<SlotsPlayer> player;

private:
    void hear(NativeStatusEvent& status);
};

/// Posts a story to the player's friends; once more when the first try fails.
class FacebookPostFeedCommand final : public SocialCommand {
    void execute() override;
    void onFailed() override { post(*FBConnect::getFBConnect()); }
    void post(FBConnect& network) const;

    std::string caption, description, picture;
    Inject<ConfigManager> settings;
    Inject<StartupParams> parameters;
};

/// Opens the social network's dialog in which the player picks friends to call into the game.
class InviteFacebookFriendsCommand final : public SocialCommand {
    void execute() override;
    void onSent(NativeStatusEvent& status) override {
        tell(status.level.empty() ? InviteOutcome::cancelled : InviteOutcome::sent);
    }
    void onCancelled() override { tell(InviteOutcome::cancelled); }
    void onFailed() override { tell(InviteOutcome::failed); }
    void tell(InviteOutcome outcome) {
        dispatch<BSSet<InviteOutcome>>(BSSetDataEvent::INVITE_FRIEND_FEEDBACK, outcome, outcome == InviteOutcome::sent);
    }
    Inject<ConfigManager> settings;
};

/// Keeps the list of the player's friends in the social network.
class FetchFacebookFriends final : public SlotsCommand {
    void execute() override;
    void onFriends(const Value& answer);
    Inject<SlotsPlayer> player;
};

} // namespace zumo
