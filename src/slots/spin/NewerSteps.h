#pragma once

#include "slots/room/Manner.h"

namespace zumo {

/// The order of all flows in rooms of the newer engine. A manner that has some of them in another order derives from
/// this.
class NewerSteps : public SpinSteps {
public:
    ActionList opening() const override;
    ActionList spin(const SpinVO& spin) const override;
    ActionList result(const SpinVO& spin) const override;
    ActionList resumed() const override;
    ActionList levelUp() const override;
    ActionList bonus(const Ref<BonusTrigger>& bonus) const override;

protected:
    /// The coins, and what is made of them.
    static ActionList payout();
    /// The room is the player's again, and his win may be gambled.
    static ActionList unlocking();
};

} // namespace zumo
