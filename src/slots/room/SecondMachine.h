#pragma once

#include "runtime/core/Callback.h"
#include "slots/actions/Flows.h"
#include "slots/reels/SlotMachineView.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/SpinVO.h"
#include "slots/server/InRoomCall.h"

namespace zumo {

/// A machine beside the room's own: that of a bonus game, or of a round. It spins with a bet of its own and stays until
/// remove().
///
///     _machine->add(room->model().getMainMachineModelClass());
///     _machine->load(id, record, {this, &NineReels::onLoaded});
class SecondMachine final : public SlotsActor {
public:
    using Place = std::function<void(const Ref<SlotMachineView>&)>;

    /// Nothing is seen of it yet. `place` takes its view; without one it lies among the room's machines.
    SlotMachineModel& add(const Class& model, Place place = {});
    /// For the spins of this bonus game, with the bet that the server's record of it tells.
    void load(const std::string& bonusGameId, const Value& record, Callback<FlowEnd> loaded);
    /// For whatever this call is for.
    void load(Ref<AMFDataInRoomVO> call, Callback<FlowEnd> loaded);
    /// In the place of the machine that is played, or behind it again.
    void show(bool instead = true);
    void spin(Callback<FlowEnd> ended);
    /// Ends its spin, too. Nothing happens when it is not there.
    void remove();

    SlotMachineModel& model() const { return *_model; }
    /// What it spins with.
    RoomSpinVO& settings() const { return *_settings; }

private:
    Ref<SlotMachineModel> _model;
    Ref<RoomSpinVO> _settings = make<RoomSpinVO>();
    Place _place;
    bool _isShown = false;
    Inject<SlotRoom> room;
    Inject<Flows> flows;
};

} // namespace zumo
