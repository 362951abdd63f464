#pragma once

#include "runtime/core/Value.h"
#include "slots/actions/Action.h"
#include "slots/core/RemoteCall.h"
#include "slots/reels/WinLineVO.h"

#include <optional>

namespace zumo {

/// The state of a console: what is staked on the next spin, and the win it shows.
struct ConsoleVO : Object {
    unsigned maxLines = 20;
    unsigned currentLines = 0;
    std::int64_t currentBet = 0; ///< on a line
    std::int64_t totalBet = 0;
    std::int64_t win = 0;
    std::vector<std::int64_t> denominations; ///< what may be staked on a line; the last is the most
    std::size_t defaultBetPerLineIndex = 0;
    bool isAutoSpinActive = false;

    std::int64_t maxBet() const { return denominations.empty() ? 0 : denominations.back(); }
};

/// What a spin is asked for with. The console and the machines of bonus games each have one of their own.
struct RoomSpinVO final : Object {
    /// Becomes that of a bonus game's free spins, which cost nothing and count as the server's record of them says.
    /// Where that tells no bet, the one of the room's console counts.
    void playFree(std::string id, const Value& record, const ConsoleVO& room);

    static constexpr int defaultWinLineAnimationCount = 3;

    Ref<ConsoleVO> console = make<ConsoleVO>();
    int maxWinLineAnimationCount = defaultWinLineAnimationCount; ///< how often the winning lines are gone through
    std::string bonusGameId;                                     ///< the bonus game that a free spin belongs to
    std::string pendingId;                                       ///< the number of the server's record of it
    std::int64_t earnings = 0;                                   ///< coins that these free spins have won so far
    bool isFreeSpin = false;
    bool isInventoryFreeSpin = false;
    bool isOfHighRoller = true; ///< in rooms for them
};

/// A win that leads into a bonus game.
struct BonusWinVO final : WinLineVO {
    BonusWinVO(const Value& entry, const Value& pendingBonuses);
    std::string bonusGameId;
    Value bonusInitData; ///< the server's record of the waiting bonus game, or null
};

/// What a spin came to. Bonus games raise it before it is shown.
struct WinVO final {
    explicit WinVO(const Value& answer = {});
    /// The answer to the end of a bonus game counts the spin's own win in.
    void addBonus(const Value& answer);
    std::optional<std::int64_t> coins; ///< the balance after the spin, when the server told it
    std::optional<std::int64_t> xp;
    std::int64_t totalWin;
    std::int64_t totalBet;
    bool allowToGamble;
    enum class Size { none, big, mega } size;
    Value bonusPendingData;
    Value featureData;
};

/// A board that a spin came to, and what it pays.
struct SpinResultVO final : Object {
    std::vector<Ref<WinLineVO>> wins; ///< all of them, as the server lists them
    std::vector<Ref<WinLineVO>> lineWins;
    std::int64_t totalWin = 0;
};

/// One spin of one machine, from the click to the last winning line. All its steps work on this record.
struct SpinVO : ActionVO {
    SpinVO(int machineId, Ref<RoomSpinVO> settings) : machineId(machineId), settings(std::move(settings)) {}

    const int machineId;
    const Ref<RoomSpinVO> settings;
    CallPlace call = CallPlace::next(); ///< the server's call, to which stake and balance belong
    Value answer;                       ///< the server's, as it came; machines read more in it than the engine
    enum class Reels { turning, stopping, standing } reels = Reels::turning;

    bool coinsUpdated = false; ///< the balance after it has been shown

    // What the answer means
    WinVO win;
    std::vector<Ref<SpinResultVO>> results; ///< one; where symbols fall again, one for each board
    std::vector<Ref<BonusWinVO>> bonusWins;
};

} // namespace zumo
