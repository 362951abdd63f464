#pragma once

#include "slots/friends/BSInbox.h"
#include "slots/friends/BuddyCommand.h"

namespace zumo {

/// The gifts that the player was given and may show on his profile.
class GetUserGiftsListCommand final : public BuddyCommand {
    void execute() override { ask("Gifts.activeGifts", {}, &GetUserGiftsListCommand::onGifts); }
    void onGifts(const Value& rows);
    Inject<GiftItems> catalogue;
};

/// Shows one of them, unless its time is over.
class UserDisplayGiftCommand final : public BuddyCommand {
    void execute() override;
    void onAnswer(const Value& answer);
};

/// Sends a gift that is paid in coins, also one that answers another gift.
class SendVirtualGiftCommand final : public BuddyCommand {
    void execute() override;
    void onAnswer(const ServerAnswer& agreed);
    void onFailed(const Value& answer) override;
    Inject<BSInbox> inbox;
};

/// Takes the coins out of a gift.
class CollectCoinsPackCommand final : public BuddyCommand {
    void execute() override;
    void onAnswer(const ServerAnswer& agreed);
    Inject<BSInbox> inbox;
};

/// Lets the players of the room see that a gift was sent.
class SlotsSocialCommand final : public BuddyCommand {
    void execute() override;
    void onReceiver(const Value& profile) { show(text(profile["name"]), text(profile["image_url"])); }
    void onFailed(const Value&) override {}
    void show(const std::string& name, const std::string& picture);
};

} // namespace zumo
