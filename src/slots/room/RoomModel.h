#pragma once

#include "slots/actions/ActionList.h"
#include "slots/room/BonusEvents.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/SpinVO.h"

namespace zumo {

/// Sounds for wins of less than so many times the bet; one of them is picked.
struct GradedWinSound {
    double multiple = 0;
    std::vector<std::string> soundIds;
};

/// The steps of a spin, for rooms whose machines have no others. The folder of spins brings them.
struct SpinSteps final : Object {
    std::function<ActionList()> spin;
    std::function<ActionList(const SpinVO&)> result;
    std::function<ActionList()> levelUp;
    std::function<ActionList()> opened; ///< what follows when the machine stands there
    std::function<ActionList(const Ref<BonusTrigger>&)> bonus;
};

/// How a room plays: the steps of its flows, the classes of its machine, and its switches.
///
/// A machine of its own kind derives from this model and changes what is different: it edits the lists of steps, names
/// its own classes, and sets the switches in init(). The engine itself is never changed for a machine.
class RoomModel : public SlotsActor {
public:
    virtual void init();

    AmbientLoop music;
    bool isHighRoller = false;
    bool isHideLevelUpPopup = false;
    bool isHideConsoleBtnForceStop = false;
    bool isAllWayWinLines = false; ///< wins count on all ways instead of lines; the server says so
    std::string paysBtnClickSoundID = "S_16";
    int bonusFreeSpinMachineId = -1; ///< the machine that runs a bonus game's free spins just now

    const Ref<RoomSpinVO> roomSpinVO = make<RoomSpinVO>(); ///< what the console spins with
    std::vector<GradedWinSound> gradedWinSounds;           ///< smallest wins first

    virtual const Class& getMainMachineModelClass() const;
    /// Puts the room's tiles behind the symbols, and borders between the reels.
    void addTiles(MachineVO& machine) const;

    /// What lies in the room, the first lowest.
    virtual std::vector<Ref<Sprite>> createComponents() const;
    virtual Ref<Sprite> createConsole() const;

    virtual ActionList getRoomInitActionList() const;
    /// From the click until the reels stand and the answer is understood.
    virtual ActionList getSpinActionList(const SpinVO& spin) const;
    /// Everything that the spin came to.
    virtual ActionList getSpinResultActionList(const SpinVO& spin) const;
    virtual ActionList getXPLevelUpUpdateActionList() const;
    /// From the win that leads to a bonus game, if there was one, to the end of the game.
    virtual ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const;

protected:
    /// The room parameters that name the machine's art. A bonus game's machine has its own.
    virtual std::string_view tileParam(int machineId) const;
    virtual std::string_view borderParam(int machineId) const;

    Inject<SlotRoom> room;
    Inject<SlotRoomExtendedVersions> extensions;

private:
    Inject<SpinSteps> _steps;
};

} // namespace zumo
