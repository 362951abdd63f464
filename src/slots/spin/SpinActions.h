#pragma once

#include "slots/actions/ActionList.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/room/MachineCalls.h"
#include "slots/room/RoomPurse.h"

namespace zumo {

/// A step of a spin.
class SpinAction : public Action {
public:
    /// Which of the spin's results it shows. Without it, the spin as a whole, which ends on the last one.
    std::optional<std::size_t> board;

protected:
    SpinVO& spin() const { return data<SpinVO>(); }
    SpinResultVO& result() const { return *spin().results.at(board.value_or(spin().results.size() - 1)); }
    /// Coins of the boards that come after this one.
    std::int64_t stillToWin() const;
    /// std::logic_error when it has left the room.
    Ref<SlotMachineModel> machine() const;

    Inject<SlotRoom> room;
};

/// Sets the reels turning.
class ActionSpinStart final : public SpinAction {
    void execute() override;
};

/// Clears the last win from the console.
class ActionResetComponents final : public SpinAction {
    void execute() override;
};

/// The server's answer to a spin is there; the reels may still turn.
class SpinAnsweredEvent final : public SlotGameEvent {
public:
    SpinAnsweredEvent(EventType type, Ref<SpinVO> spin) : SlotGameEvent(type, spin->answer), spin(std::move(spin)) {}
    const Ref<SpinVO> spin;
};

/// Asks the server for the spin and waits for its answer, while the reels turn. Where the stop positions come ahead of
/// the answer, on the socket, the reels begin to stop with them.
class ActionGetSpinData final : public SpinAction {
public:
    /// Carries a SpinAnsweredEvent, for those who read more in the answer than the engine.
    static constexpr EventType SPIN_RESPONSE{"ActionGetSpinData.spinResponse"};

    void execute() override;

private:
    void onAnswer(const Value& answer);
    void onEarlyStops(GameEvent& event);
    void onReelsStand(SlotMachineEvent& event);
    Inject<MachineCalls> calls;
    Inject<ZumoGameEnvironment> environment;
    Inject<RoomPurse> purse;
};

/// Stops the reels and waits until they stand.
class ActionSpinStop : public SpinAction {
    void execute() override;
    void onReelsStand(SlotMachineEvent& event);
};

/// Turns the answer into wins.
class ActionProcessSpinData : public SpinAction {
public:
    void execute() override;

protected:
    /// The parts of the answer that each tell of one board: {wins, totalWin}.
    virtual std::vector<Value> boards() const { return {spin().answer}; }

private:
    Ref<SpinResultVO> read(const Value& board) const;
};

/// Does nothing: here machines show what they do with the board before it pays.
class ActionMachineShow final : public Action {};

} // namespace zumo
