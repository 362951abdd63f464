#include "slots/classic/ClassicCalls.h"

#include "rules/ClassicAnswer.h"
#include "slots/classic/ClassicRooms.h"
#include "slots/room/RoomModel.h"

namespace zumo {

namespace {
constexpr std::string_view loadApi = "Game.instantiate", spinApi = "Game.spin";
}

MachineCalls::Call ClassicCalls::load(Ref<AMFDataInRoomVO> record) const {
    return {std::string(loadApi), MachineCalls::load(std::move(record)).record};
}

MachineCalls::Call ClassicCalls::spin(const SpinVO& spin) const {
    auto call = make<AMFDataPowerupVO>();
    describe(spin, *call);
    call->machine_id = room->machineId;
    call->filter_line_number = -1;
    if (classicRoomOf(*room).cascades) {
        call->filter_line_number = 0;
        if (auto machine = room->machines().get(spin.machineId))
            for (auto& reel : machine->getVO()->reels) call->reeldata.push_back(reel->strip.length() - 1);
    }
    return {std::string(spinApi), call};
}

std::optional<MachineCalls::Call> ClassicCalls::save(const SlotMachineModel& machine) const {
    if (machine.serverId == room->machineId) return {};
    auto call = make<AMFDataPowerupVO>();
    call->send_immediate = true;
    call->machine_id = machine.serverId;
    for (auto& reel : machine.getVO()->reels) {
        call->stops.push(reel->stopPosition);
        auto& rows = call->display.push(Value::list());
        for (int row = 0; row < reel->rows; ++row) rows.push(reel->shownIn(row).shown().id);
    }
    return Call{"Game.saveMachineState", call};
}

Value ClassicCalls::read(const Call& call, const Value& answer) const {
    if (call.api == loadApi) return classic::newerLoadFrom(answer);
    return call.api == spinApi ? classic::newerSpinFrom(answer) : answer;
}

} // namespace zumo
