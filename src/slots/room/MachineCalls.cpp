/*
 * Fills the records for loading, spinning and saving a machine, and sends them. The builders only
 * return a Call; send signs its record, makes the request and passes the answer through read
 * before the caller hears it. Builders, sign and read are virtual, so that a room's manner can
 * bring a class that words them differently.
 */
#include "slots/room/MachineCalls.h"

#include "slots/room/RoomModel.h"

namespace zumo {

MachineCalls::Call MachineCalls::load(Ref<AMFDataInRoomVO> record) const {
    record->send_immediate = true;
    record->machine_id = SlotMachineModel::unnamed;
    // Both the room and the record must be of the high roller kind; one alone gives "0".
    record->is_high_roller = room->model().isHighRoller && record->isOfHighRoller ? "1" : "0";
    if (auto& round = room->model().socialRound) record->social_game_id = round->gameId;
    return {"Game.machineLoad", std::move(record)};
}

void MachineCalls::describe(const SpinVO& spin, AMFDataSpinVO& call) const {
    auto& settings = *spin.settings;
    call.send_immediate = true;
    call.is_general_inventory = freePlays->areForAnyMachine();
    call.lines = fmt::to_string(settings.console->currentLines);
    call.bet_per_line = fmt::to_string(settings.console->currentBet);
    call.bonus_game_id = settings.bonusGameId;
    call.pending_id = settings.pendingId;
    if (settings.isFreeSpin) call.is_freespin = "1";
    // A free spin goes before one from the inventory: with both set, is_freespin is "1" and this
    // is false.
    call.inventory_free_spin = settings.isInventoryFreeSpin && !settings.isFreeSpin;
    if (auto& round = room->model().socialRound) call.social_game_id = round->gameId;
}

MachineCalls::Call MachineCalls::spin(const SpinVO& spin) const {
    auto call = make<AMFDataMachineSpin>();
    describe(spin, *call);
    call->is_high_roller = room->model().isHighRoller && spin.settings->isOfHighRoller ? "1" : "0";
    if (auto& round = room->model().socialRound) call->sfs_room_id = round->sfsRoomId;
    // Tells the length of each strip, in the order of the reels; without a machine the list stays
    // as it was.
    if (auto machine = room->machines().get(spin.machineId))
        for (auto& reel : machine->getVO()->reels) call->reeldata.push_back(reel->strip.length());
    return {"Game.machineSpin", call};
}

std::optional<MachineCalls::Call> MachineCalls::save(const SlotMachineModel& machine) const {
    auto call = make<AMFDataMachineSpin>();
    call->send_immediate = true;
    call->machine_id = machine.serverId.empty() ? SlotMachineModel::unnamed : machine.serverId;
    for (int stop : machine.stopPositions()) call->stops.push(stop);
    return Call{"Game.saveMachineState", call};
}

CallPlace MachineCalls::send(const Call& call, AMFCallVO::Answer answered, AMFCallVO::Answer refused) {
    sign(*call.record);
    // Holds copies of call and answered, since the answer may come after send has returned.
    auto heard = [this, call, answered](const ServerAnswer& answer) {
        answered(ServerAnswer(read(call, answer), answer.call));
    };
    // An empty answered is passed on unwrapped, because the wrapper would call it.
    auto asked = make<AMFCallVO>(call.api, call.record, answered ? AMFCallVO::Answer(this, heard) : answered,
                                 std::move(refused));
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, asked);
    return asked->place();
}

} // namespace zumo
