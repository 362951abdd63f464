#pragma once

#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsCommand.h"
#include "slots/core/SlotsPlayer.h"

namespace zumo {

/// Collects the timed bonus: the server says how many coins it is, the countdown begins anew. Whoever offers the bonus
/// hears HUDEvent::TRIGGER_COLLECT_BONUS_SUCCEEDED or, to offer it again, ..._FAILED.
class CollectUserBonusCommand final : public SlotsCommand {
    void execute() override;
    void onCollected(const ServerAnswer& coins);
    void onRefused(const Value& answer);

    Inject<SlotsPlayer> player;
};

} // namespace zumo
