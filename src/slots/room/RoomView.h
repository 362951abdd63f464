#pragma once

#include "slots/core/GameState.h"
#include "slots/core/RoomEvents.h"
#include "slots/reels/SlotMachineView.h"
#include "slots/room/RoomMusic.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/SpinEvents.h"
#include "slots/shell/Screens.h"

namespace zumo {

/// Views on their way into the room.
class RoomViewEvent final : public RoomEvent {
public:
    /// Components, the first lowest.
    static constexpr EventType ADD_VIEWS{"RoomEvent.addViews"};
    static constexpr EventType ADD_ROOM_MACHINE{"RoomEvent.addRoomMachine"};

    RoomViewEvent(EventType type, std::vector<Ref<Sprite>> views) : RoomEvent(type), views(std::move(views)) {}
    const std::vector<Ref<Sprite>> views;
};

/// A room of the newer engine: background, machines, console and bars, one above the other. They come with the room's
/// opening.
class RoomView : public RoomScreen {};

class RoomMediator : public SlotsMediator<RoomView> {
public:
    void onRegister() override;
    void onRemove() override;

protected:
    Inject<RoomMusic> music;

private:
    void onAddViews(RoomViewEvent& event);
    void onRemoveRoom() { view().removeFromParent(); }
    void onAmbientSound(RoomSwitchEvent& event) { music->play(event.on); }
    void onSpinClickSound();
    void onHelpSound();
    void onDeactivated();

    Inject<SlotRoom> room;
    Inject<GameState> gameState;
};

/// Which pictures the room shows around its machine: names of room parameters. One that has no such pictures keeps its
/// own.
struct RoomBackGroundVO {
    std::string bgAssetIDs = "room_bg_ids";
    std::string titleAssetID = "room_title";
    /// A game's own goes first: a picture for all, {id, x, y, scale}, or a list of the four pieces, {id, scale}.
    Value picture{};
};

/// Bonus games bring backgrounds of their own and take them away again.
class RoomBackgroundEvent final : public GameEvent {
public:
    static constexpr EventType CHANGE{"RoomBackgroundEvent.change"};
    static constexpr EventType REMOVE{"RoomBackgroundEvent.remove"};

    explicit RoomBackgroundEvent(EventType type, RoomBackGroundVO bgVO = {}) : GameEvent(type), bgVO(std::move(bgVO)) {}
    const RoomBackGroundVO bgVO;
};

class RoomBackground final : public VistrelSprite {};

class RoomBackgroundMediator final : public SlotsMediator<RoomBackground> {
    void onRegister() override;
    void onChange(RoomBackgroundEvent& event);
    void onBack();
    void show();
    void load(const RoomBackGroundVO& vo);
    void put(const Ref<Sprite>& background, const std::string& titleParam);
    Ref<Sprite> createRoomBackGround(const RoomBackGroundVO& vo) const;

    Inject<SlotRoom> room;
    std::vector<RoomBackGroundVO> _backgrounds; ///< the last one shows, the first one stays
    int _changes = 0;                           ///< so that a picture that comes too late is not shown
};

/// Holds the main machine, and those of bonus games while they run.
class MachineContainer : public VistrelSprite {
public:
    void removeMachine(int machineId);
};

class MachineContainerMediator final : public SlotsMediator<MachineContainer> {
    void onRegister() override;
    void onAdd(RoomViewEvent& event);
    void onRemoveMachine(SlotMachineEvent& event) { view().removeMachine(event.machineId); }
};

/// A console that the room can lock.
class InteractiveComponent {
public:
    virtual ~InteractiveComponent() = default;
    virtual void activateListeners(bool on) = 0;
};

/// The consoles, of which the one on top shows: the room's own, and those of free spins while they last.
class ConsoleContainer final : public VistrelSprite {
public:
    void addConsole(const Ref<Sprite>& console);
    /// The first one stays.
    void removeConsole();
    DisplayObject& top() const { return *children().back(); }
};

class ConsoleContainerMediator final : public SlotsMediator<ConsoleContainer> {
    void onRegister() override;
    void onEnable(RoomSwitchEvent& event);
    void onChange(ConsoleChangeEvent& event) { view().addConsole(event.console); }
    void onBack() { view().removeConsole(); }
    void onSlide(ConsoleSlideEvent& event);

    Inject<Clock> clock{"room"};
};

} // namespace zumo
