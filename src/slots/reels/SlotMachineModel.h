#pragma once

#include "runtime/mvc/Actor.h"
#include "slots/reels/MachineRecords.h"

namespace zumo {

/// A slot machine as the server describes it: strips, stops, lines, and the symbols that stand in for others.
///
/// It decides nothing: where the reels stop comes with each spin's answer. A room has one main machine, and bonus games
/// may add others. A machine with measures or timing of its own overrides arrangeReel() and getSpinVO().
class SlotMachineModel : public Actor {
public:
    /// What all machines of a room go by.
    struct Room {
        Ref<RoomSymbols> symbols;
        SpinSpeeds speeds;
        double symbolHeightVariation = 0;
        int rows = 3;                            ///< in sight; of more, each is lower, and the symbols are smaller
        std::function<void(MachineVO&)> dress{}; ///< gives the reels their tiles and borders
    };
    void init(int id, Room room);
    int id() const { return _vo->id; }

    /// Builds the reels from the server's strips, with every reel at stop 0. std::invalid_argument for strips that
    /// cannot be shown; the machine is then as it was.
    virtual void configure(const Value& strips);
    /// The same for a machine that is there: it goes on showing what it shows, until it turns.
    void changeStrips(const Value& strips);
    /// Lines of a payline template, which bear their numbers, in any order.
    void setPaylines(const Value& entries);
    /// The lines of a classic room, by their ids: the lowest is line 1.
    void countPaylines(const Value& byId);

    /// Shared with the machine's view; a new record after each configure().
    const Ref<MachineVO>& getVO() const { return _vo; }
    virtual MachineSpinVO getSpinVO() const;
    /// The view class; none for the engine's own.
    virtual const Class* viewClass() const { return nullptr; }

    /// One position a reel. What is missing is 0, what lies beyond the strip starts again at its beginning.
    void updateStopPositions(const Value& stops);
    std::vector<int> stopPositions() const;
    /// What the server says to lie there, symbol ids by reel and row, lies on the reels until they stop again. A board
    /// that does not fit this machine is left out.
    void showBoard(const Value& board);

    /// Symbol ids and those that take their place. They are shown from the next time that a reel moves.
    void replaceSymbols(const Value& replacementById);
    void undoSymbolsReplace();
    /// From now on this symbol is as good as a wild one, and looks like it.
    void paintWild(const std::string& symbolId, const Ref<Texture>& face = nullptr);

    /// A new spin: what the last one did to single symbols is over.
    void forgetWins();
    void setWinMultiplier(const std::string& symbolId, int multiplier);

    /// What the server is told of machines that it hasn't named yet.
    static constexpr auto unnamed = "85";

    bool isBonusPending = false; ///< the answer to the present spin says so
    std::string serverId;        ///< what the server calls this machine's configuration, once a spin has told it
    Value newStrips;             ///< from a spin's answer, for the next spin

protected:
    /// Rows, symbol views and measures of one reel.
    virtual void arrangeReel(ReelVO& reel) const;
    /// A symbol as it looks here by now: painted, say.
    Ref<SymbolVO> symbolNamed(const std::string& id) const;

private:
    Room _room;
    Ref<MachineVO> _vo = make<MachineVO>();
    std::vector<Ref<SymbolVO>> _replaced;
};

/// The machine that the console spins. Its reels anticipate a bonus when the first ones show enough bonus symbols.
class SlotMainMachineModel : public SlotMachineModel {
public:
    bool anticipationEnabled = true;
    /// Counts the bonus symbols of all reels before; otherwise the last of them must show one too.
    bool bonusScatterMode = true;
    int bonusAnticipationMinSym = 2;

protected:
    void arrangeReel(ReelVO& reel) const override;
};

/// The machines of a room, the main one first. The others come and go with bonus games.
class RoomMachines final : public Actor {
public:
    Ref<SlotMachineModel> add(const Class& modelClass, const SlotMachineModel::Room& room);
    void remove(int id);
    Ref<SlotMachineModel> get(int id) const;
    Ref<SlotMainMachineModel> main() const;
    int mainMachineId() const { return _machines.empty() ? -1 : _machines.front()->id(); }
    void clear() { _machines.clear(); }

private:
    std::vector<Ref<SlotMachineModel>> _machines;
};

} // namespace zumo
