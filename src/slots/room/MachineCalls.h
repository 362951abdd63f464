#pragma once

#include "slots/player/TakenFreePlays.h"
#include "slots/reels/SlotMachineModel.h"
#include "slots/room/RoomCalls.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/SpinVO.h"

namespace zumo {

/// What a room asks the server about its machines. Whatever the server says, the room hears one language.
///
///     calls->send(calls->load(record), {this, answered}, {this, refused});
class MachineCalls : public SlotsActor {
public:
    struct Call {
        std::string api;
        Ref<AMFDataInRoomVO> record;
    };

    /// The state of a machine: strips, lines, where the reels stood at the last visit.
    virtual Call load(Ref<AMFDataInRoomVO> record) const;
    virtual Call spin(const SpinVO& spin) const;
    /// Tells where the reels stand, when there is something to tell.
    virtual std::optional<Call> save(const SlotMachineModel& machine) const;
    /// A move in a bonus game, and its end.
    virtual Call gameStart(Ref<AMFDataInRoomVO> record) const { return {"BonusGame.gameStart", std::move(record)}; }
    virtual Call gameEnd(Ref<AMFDataInRoomVO> record) const { return {"BonusGame.gameEnd", std::move(record)}; }

    /// Signs the record and asks. The place is for the coins that belong to the call.
    CallPlace send(const Call& call, AMFCallVO::Answer answered = {}, AMFCallVO::Answer refused = {});

protected:
    /// Who asks, and from where.
    virtual void sign(AMFDataInRoomVO& record) const { record.room_id = room->id(); }
    /// What the requests for a spin have in common, whichever record they are.
    void describe(const SpinVO& spin, AMFDataSpinVO& call) const;
    /// Puts an answer into the words of the newer engine.
    virtual Value read(const Call&, const Value& answer) const { return answer; }

    Inject<SlotRoom> room;
    Inject<TakenFreePlays> freePlays;
};

} // namespace zumo
