#pragma once

#include "runtime/core/Json.h"

#include <fmt/format.h>

#include <array>
#include <optional>
#include <span>

namespace zumo::server {

/// The mathematics of one slot machine: strips, lines and pay table. It knows no player and draws no outcome.
///
/// Pays count in bets per line. A line or a way pays from the first reel on, its best win only; wilds stand in for
/// ordinary symbols; scatters pay anywhere, in whole bets.
class SlotMachine {
public:
    static constexpr std::size_t mostReels = 9, mostRows = 4;

    enum class Kind : std::uint8_t { normal, wild, scatter };
    struct Symbol {
        std::string id, name;
        Kind kind = Kind::normal;
        bool startsBonus = false;
        bool isQuickPay = false;        ///< its bonus is played on the reels
        std::vector<std::int64_t> pays; ///< by the number of symbols; what lies beyond pays nothing
    };
    using SymbolIndex = std::uint8_t;
    using Stops = std::array<int, mostReels>;
    using Rows = std::array<std::uint8_t, mostReels>;
    /// What is in sight: a symbol for each row, top to bottom, of each reel.
    using Board = std::array<std::array<SymbolIndex, mostRows>, mostReels>;
    static constexpr SymbolIndex none = 255;
    static constexpr std::uint8_t passed = 255; ///< the row of a line on a reel that it does not touch

    struct Win {
        SymbolIndex symbol;
        int count;         ///< reels covered; for scatters the symbols seen
        std::int64_t pays; ///< in bets per line
        int line;          ///< payline number, 0 for ways and scatters
        Rows rows;         ///< where it lies on each reel; not for scatters
        bool wildUsed;
    };

    /// How a board is counted. Free spins may be kinder than the machine itself.
    struct Terms {
        int lines;
        bool allWays = false;
        SymbolIndex alsoWild = none; ///< stands in for others, and for itself
        int multiplier = 1;
    };

    /// Reads a packed machine file. What cannot work is a DataError that says where and why.
    SlotMachine(const Value& file, std::string_view source);

    std::size_t reelCount() const { return _strips.size(); }
    int rowCount() const { return _rows; }
    std::size_t stripLength(std::size_t reel) const {
        return _strips[reel].size() - static_cast<std::size_t>(_rows - 1);
    }
    SymbolIndex symbolAt(std::size_t reel, int place) const { return _strips[reel][static_cast<std::size_t>(place)]; }

    const std::vector<Symbol>& symbols() const { return _symbols; }
    const Symbol& symbol(SymbolIndex index) const { return _symbols[index]; }
    /// By its id or by the name that its theme gives it; `none` when there is no such symbol.
    SymbolIndex find(std::string_view symbol) const;
    /// The first symbol that stands in for others.
    SymbolIndex wild() const;

    bool paysAllWays() const { return _paysAllWays; }
    /// Throws where ways cannot pay.
    void requireWays() const;
    /// Bets per line in one whole bet: the lines, or what a bet on all ways costs.
    int mostLines() const { return _paysAllWays ? _betsPerSpin : static_cast<int>(_lines.size()); }

    /// Stops as they come from outside and go there. Nothing when they do not fit the strips.
    std::optional<Stops> stopsFrom(const Value& list) const;
    Value listOf(const Stops& stops) const;
    /// Ids by reel and row.
    Value listOf(const Board& board) const;
    /// Whether it has all symbols of such a list.
    bool canShow(const Value& board) const;

    /// What the reels show with these strip positions in their top rows.
    Board board(const Stops& stops) const;
    /// Calls back with reel and row of each place where the symbol lies.
    template<class Visit>
    void eachPlace(const Board& board, SymbolIndex symbol, Visit visit) const {
        for (std::size_t reel = 0; reel < reelCount(); ++reel)
            for (int row = 0; row < _rows; ++row)
                if (board[reel][static_cast<std::size_t>(row)] == symbol) visit(reel, row);
    }
    /// Everything that pays.
    std::vector<Win> wins(const Board& board, const Terms& terms) const;

    /// The share of all bets that lines, ways and scatters give back in the long run, computed over every outcome.
    double returned() const;

    template<class... A>
    [[noreturn]] void fail(fmt::format_string<A...> problem, A&&... args) const {
        throw DataError(_source + ": " + fmt::format(problem, std::forward<A>(args)...));
    }

private:
    struct LineWin {
        SymbolIndex symbol = 0;
        int count = 0;
        std::int64_t pays = 0;
        bool wildUsed = false;
    };
    using Combination = std::array<SymbolIndex, mostReels>;

    void readSymbols(const Value& symbols);
    void readStrips(const Value& reels);
    void readLines(const Value& lines);
    void readWays(const Value& betsPerSpin);
    bool isWild(SymbolIndex symbol, const Terms& terms) const {
        return _symbols[symbol].kind == Kind::wild || symbol == terms.alsoWild;
    }
    std::int64_t pays(std::size_t symbol, int count) const;
    /// The first `length` symbols of a line.
    LineWin lineWin(const Combination& shown, int length, const Terms& terms) const;
    void addLines(std::vector<Win>& wins, const Board& board, const Terms& terms) const;
    void addWays(std::vector<Win>& wins, const Board& board, const Terms& terms) const;
    void addScatters(std::vector<Win>& wins, const Board& board, const Terms& terms) const;
    double returnedByLines() const;
    double returnedByWays() const;
    double returnedByScatters() const;

    std::string _source;
    std::vector<Symbol> _symbols;
    std::vector<std::vector<SymbolIndex>> _strips; ///< each goes on with its own start, so that no window wraps
    std::vector<Rows> _lines;
    int _rows;
    bool _paysAllWays = false;
    int _betsPerSpin = 0;
};

} // namespace zumo::server
