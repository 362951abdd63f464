#pragma once

#include "runtime/core/Class.h"
#include "runtime/core/Value.h"
#include "runtime/display/Texture.h"
#include "runtime/motion/Ease.h"
#include "slots/shell/SlotViewConfig.h"

#include <map>

namespace zumo {

/// "a,b,c" as settings write lists; empty entries stay.
std::vector<std::string> splitList(std::string_view list);

/// A room's lines by their ids, which are numbers.
std::vector<Value> linesInOrder(const Value& byId);

/// What the room's settings say about a symbol.
struct SymbolSettings final : Object {
    std::string id;
    std::string type;    ///< "NORMAL", "BONUS", "SCATTER", "WILD" or "QUICKPAY"
    std::string imageId; ///< the still image in the animation pool
    Ref<Texture> image;  ///< the image itself, once the room's art is there
    std::string soundId;
    std::string description;
    bool isGlobal = false;         ///< drawn from the game's pool instead of the room's
    std::vector<std::string> rigs; ///< files of the skeletal animations, one a display mode
    std::vector<std::string> rigFolders;
    int mode = 0;          ///< which of the rigs plays when it wins
    std::string animation; ///< and which of the rig's animations; "": the first

    /// The name under which the room registers one of the symbol's rigs.
    std::string rigName(int of) const { return fmt::format("sym_spriter_anim_{}_{}", id, of); }
    std::string rigName() const { return rigName(mode); }
};

/// The room's symbols by their ids.
struct RoomSymbols final : Object {
    explicit RoomSymbols(const Value& symbols = {});
    std::map<std::string, Ref<SymbolSettings>, std::less<>> byId;
    Ref<SymbolSettings> wild;

    /// A symbol that the settings don't know is logged and shows as nothing.
    Ref<SymbolSettings> get(const std::string& id);
};

/// One position on a strip. Machine, reels and symbol views share it, so a change is seen by all.
struct SymbolVO final : Object {
    explicit SymbolVO(Ref<SymbolSettings> original) : original(std::move(original)) {}
    const Ref<SymbolSettings> original; ///< the symbol that the server's strip names
    Ref<SymbolSettings> replacement;    ///< stands in for it, when there is one
    Ref<SymbolSettings> painted;        ///< the same, for as long as the machine is there
    int winMultiplier = 1;

    const SymbolSettings& shown() const { return replacement ? *replacement : painted ? *painted : *original; }
};

/// The symbols of a reel in their order, without an end: the first follows the last.
class ReelStrip {
public:
    /// std::invalid_argument for an empty strip, which no reel could show.
    explicit ReelStrip(std::vector<Ref<SymbolVO>> symbols);

    int length() const { return static_cast<int>(_symbols.size()); }
    /// The same place within the strip, for any number.
    int wrap(std::int64_t position) const;
    const Ref<SymbolVO>& operator[](std::int64_t position) const { return _symbols[std::size_t(wrap(position))]; }

    auto begin() const { return _symbols.begin(); }
    auto end() const { return _symbols.end(); }

private:
    std::vector<Ref<SymbolVO>> _symbols;
};

/// A reel: its strip, where that stands, and its measures. Rows count from the top of the window.
struct ReelVO final : Object {
    ReelVO(int id, ReelStrip strip) : id(id), strip(std::move(strip)) {}
    const int id; ///< 0 is the leftmost
    ReelStrip strip;
    int stopPosition = 0; ///< the strip position in the top row when the reel stands
    /// What lies in the rows instead of the strip, until the next stop: symbols that fell or changed, or a board that
    /// no strip contains. Empty when it is the strip.
    std::vector<Ref<SymbolVO>> board;
    int rows = 3;
    int symbolViews = 9; ///< those above the window scroll into it
    double symbolWidth = 0;
    double symbolHeight = 0;
    double symbolHeightVariation = 0;       ///< how much lower than its cell a symbol is drawn
    std::optional<Point> place;             ///< in the machine; without it the reels stand side by side
    const Class* viewClass = nullptr;       ///< a machine's own ReelView
    const Class* symbolViewClass = nullptr; ///< a machine's own SymbolView

    std::vector<Ref<Texture>> tiles;   ///< behind each shown row; some may be missing
    std::vector<Ref<Texture>> borders; ///< to the right of each row, likewise

    const Ref<SymbolVO>& at(int row) const {
        return board.empty() || row >= rows ? strip[stopPosition + row] : board[static_cast<std::size_t>(row)];
    }
    const SymbolVO& shownIn(int row) const { return *at(row); }
    /// Another symbol takes the place of the one in this row. It wins as much.
    void put(int row, const Ref<SymbolSettings>& symbol);
};

struct PaylineVO {
    explicit PaylineVO(const Value& entry);
    int id; ///< the payline's number
    bool leftToRight;
    std::uint32_t color;
    std::vector<Point> points; ///< one a reel, in the room's coordinates
};

/// Everything that a machine shows.
struct MachineVO final : Object {
    int id = 0;
    std::vector<Ref<ReelVO>> reels;
    double distanceBetweenReels = 0;
    std::vector<PaylineVO> paylines; ///< by their numbers
    double paylineThickness = 0;

    const PaylineVO* payline(int number) const;
    /// The middle of a cell, in the machine's coordinates.
    Point centerOf(int reel, int row) const;
};

/// The room's "spin_speed": seconds for a symbol height, and waits. The forced ones count after the stop button.
struct SpinSpeeds {
    double spin = 0.5, stop = 0.5, gap = 0.5;
    double forcedSpin = 0.5, forcedStop = 0.5, forcedGap = 0.5;
    double delay = 0.5;      ///< before the first reel stops
    bool haveClocks = false; ///< each reel stops by its own: the gap is that between its stop and the sound of it

    static SpinSpeeds read(std::string_view list);
    /// Six of them, for reels with clocks.
    static SpinSpeeds readClocks(std::string_view list);
};

/// How one reel turns in one spin.
struct ReelSpinVO {
    struct Pace {
        double spin, stop; ///< seconds for a symbol height
        Ease spinEase, stopEase;
        int rowsBeforeStop = 0; ///< travelled on the way into the stop position, besides the shown ones
    };
    Pace normal, forced;
    int rowsPerTween = 0;
    double delayScale = 1; ///< below 1 while a bonus is in the air
    bool isForced = false;

    const Pace& pace() const { return isForced ? forced : normal; }
    double spinDelay() const { return pace().spin * delayScale; }
    double stopDelay() const { return pace().stop * delayScale; }
};

/// How one machine turns in one spin.
struct MachineSpinVO {
    std::vector<ReelSpinVO> reels;
    double stopGap = 0; ///< between a reel's stop and the next one's
    double forcedStopGap = 0;
    double delayBeforeStop = 0;
    double rest = 0.3;       ///< after the last reel, until the spin is over
    bool haveClocks = false; ///< as in SpinSpeeds
};

} // namespace zumo
