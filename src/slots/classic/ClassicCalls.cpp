/*
 * Builds the calls with which a classic room loads, spins and saves its reels, and turns the
 * answers to loads and spins into what newer rooms read. The api name put into a call is what
 * tells its answer apart later, so both sides share the same constants. Whether the room cascades
 * changes the spin's record as well as the reading of its answer.
 */
#include "slots/classic/ClassicCalls.h"

#include "rules/ClassicAnswer.h"
#include "slots/classic/ClassicRooms.h"
#include "slots/room/RoomModel.h"

namespace zumo {

namespace {
constexpr std::string_view loadApi = "Game.instantiate", spinApi = "Game.spin";
}

// Only a record that is an AMFDataSpinVO gets a stake. It is filled in before the record is moved
// on into the call.
MachineCalls::Call ClassicCalls::load(Ref<AMFDataInRoomVO> record) const {
    // At his first load he has staked nothing yet.
    if (auto* later = dynamic_cast<AMFDataSpinVO*>(record.get())) {
        auto& console = *room->model().roomSpinVO->console;
        later->lines = fmt::to_string(console.currentLines);
        later->bet_per_line = fmt::to_string(console.currentBet);
    }
    return {std::string(loadApi), MachineCalls::load(std::move(record)).record};
}

MachineCalls::Call ClassicCalls::spin(const SpinVO& spin) const {
    auto call = make<AMFDataPowerupVO>();
    describe(spin, *call);
    call->machine_id = room->machineId;
    call->filter_line_number = -1;
    if (!room->model().socialRound) call->sfs_room_id = _socket->roomId();
    // Rooms that cascade send 0 instead of -1, and the last index of each reel's strip: 29 for a
    // strip of 30 symbols.
    if (classicRoomOf(*room).cascades) {
        call->filter_line_number = 0;
        if (auto machine = room->machines().get(spin.machineId))
            for (auto& reel : machine->getVO()->reels) call->reeldata.push_back(reel->strip.length() - 1);
    }
    return {std::string(spinApi), call};
}

std::optional<MachineCalls::Call> ClassicCalls::save(const SlotMachineModel& machine) const {
    if (machine.serverId.empty()) return {};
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
    if (call.api != spinApi) return answer;
    // Null for a record of another kind, which then counts as no free spin.
    const auto* record = dynamic_cast<const AMFDataSpinVO*>(call.record.get());
    const classic::Played spin{.cascades = classicRoomOf(*room).cascades,
                               .isFree = record && record->is_freespin == "1"};
    if (!spin.cascades || spin.isFree) return classic::newerSpinFrom(answer, spin);
    // There whatever is listed begins.
    auto played = answer.clone();
    // The answer is const, so games that have broken off too often are taken out of a copy, before
    // the spin is read from it.
    if (played.has("bonus_pending_data"))
        played.set("bonus_pending_data", _owed->playable(played["bonus_pending_data"]));
    return classic::newerSpinFrom(played, spin);
}

} // namespace zumo
