#pragma once

#include "slots/core/SlotsCommand.h"
#include "slots/player/User.h"

namespace zumo {

/// The one place where the player's record changes. When the dispatch of a request returns, the record holds the new
/// value and everybody has heard of it.
class UserModelUpdateCommand final : public SlotsCommand {
    void execute() override;

    Inject<User> player;
};

/// Fills the record from the answer that opens a session.
class SetPlayerDataCommand final : public SlotsCommand {
    void execute() override;
};

} // namespace zumo
