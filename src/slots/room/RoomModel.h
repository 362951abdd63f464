#pragma once

#include "slots/core/Sounds.h"
#include "slots/room/Manner.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/SlotRoomExtendedVersions.h"
#include "slots/room/SpinVO.h"

namespace zumo {

/// Sounds for wins of less than so many times the bet; one of them is picked.
struct GradedWinSound {
    double multiple = 0;
    std::vector<std::string> soundIds;
};

/// What a room's machine does: the classes of its reels, its switches, and what it changes in the steps that the room's
/// manner gives it.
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
    bool bonusSymbolsAreHeard = true; ///< when they win a bonus game
    std::string paysBtnClickSoundID = sound::TAP;
    bool changesTiles = true; ///< behind the symbols, for free spins
    bool hasSpun = false;     ///< the player, since he came

    /// Wins count on all ways instead of lines: the server says so of the machine, a bonus game of its free spins.
    bool paysAllWays() const { return _paysAllWays || _gamePaysAllWays; }
    void setPaysAllWays(bool all) { _paysAllWays = all; }
    void setGamePaysAllWays(bool all) { _gamePaysAllWays = all; }

    /// Whoever plays a bonus game's free spins says on which machine.
    void beginFreeSpins(int machineId) { _freeSpinMachineId = machineId; }
    void endFreeSpins() { _freeSpinMachineId = -1; }
    bool isInFreeSpins() const { return _freeSpinMachineId != -1; }
    bool playsFreeSpins(int machineId) const { return machineId == _freeSpinMachineId; }

    int roundMachineId = -1; ///< the machine that takes the main one's place on the console for a while
    /// The round that he plays with all others here, as his spins and loads tell the server.
    struct SocialRound {
        std::string gameId;
        int sfsRoomId = 0;
    };
    std::optional<SocialRound> socialRound;

    /// The machine that the console spins.
    int playedMachineId() const;

    const Ref<RoomSpinVO> roomSpinVO = make<RoomSpinVO>(); ///< what the console spins with
    std::vector<GradedWinSound> gradedWinSounds;           ///< smallest wins first

    virtual const Class& getMainMachineModelClass() const;
    /// Puts the room's tiles behind the symbols, and borders between the reels.
    void addTiles(MachineVO& machine) const;

    /// What lies in the room, the first lowest.
    virtual std::vector<Ref<Sprite>> createComponents() const;

    // The flows of the room's SpinSteps
    virtual ActionList getRoomInitActionList() const;
    virtual ActionList getSpinActionList(const SpinVO& spin) const;
    virtual ActionList getSpinResultActionList(const SpinVO& spin) const;
    virtual ActionList getXPLevelUpUpdateActionList() const;
    virtual ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const;

protected:
    /// The room parameters that name the machine's art. A bonus game's machine has its own.
    virtual std::string_view tileParam(int machineId) const;
    virtual std::string_view borderParam(int machineId) const;

    Inject<SlotRoom> room;
    Inject<SlotRoomExtendedVersions> extensions;

private:
    bool _paysAllWays = false, _gamePaysAllWays = false;
    int _freeSpinMachineId = -1;
    Inject<Manners> _manners;
};

} // namespace zumo
