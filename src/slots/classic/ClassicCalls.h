#pragma once

#include "slots/classic/OwedGames.h"
#include "slots/room/MachineCalls.h"
#include "slots/server/SmartFoxConnector.h"

namespace zumo {

/// What classic rooms ask the server. Their answers say the same as those of newer rooms, in other words.
class ClassicCalls final : public MachineCalls {
public:
    Call load(Ref<AMFDataInRoomVO> record) const override;
    Call spin(const SpinVO& spin) const override;
    /// Nothing before the first spin of a visit: the reels are as the server has them.
    std::optional<Call> save(const SlotMachineModel& machine) const override;

private:
    Value read(const Call& call, const Value& answer) const override;

    Inject<SmartFoxConnector> _socket;
    Inject<OwedGames> _owed;
};

} // namespace zumo
