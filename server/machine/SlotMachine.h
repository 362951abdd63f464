#pragma once

#include "runtime/core/Json.h"

#include <fmt/format.h>

#include <array>
#include <span>

namespace zumo::server {

/// The mathematics of one slot machine: strips, lines and pay table. It knows no player and draws no outcome.
///
/// Pays count in bets per line. A line or a way pays from the first reel on, its best win only; wilds stand in for
/// ordinary symbols; scatters pay anywhere, in whole bets.
class SlotMachine {
public:
    static constexpr int visibleRows = 3;
    static constexpr std::size_t mostReels = 9;

    enum class Kind : std::uint8_t { normal, wild, scatter };
    struct Symbol {
        std::string id;
        Kind kind = Kind::normal;
        std::vector<std::int64_t> pays; ///< by the number of symbols; what lies beyond pays nothing
    };
    using Rows = std::array<std::uint8_t, mostReels>;

    struct Win {
        const Symbol* symbol;
        int count;         ///< reels covered; for scatters the symbols seen
        std::int64_t pays; ///< in bets per line
        int line;          ///< payline number, 0 for ways and scatters
        Rows rows;         ///< where it lies on each reel; not for scatters
        bool wildUsed;
    };

    /// Reads a packed machine file. What cannot work is a DataError that says where and why.
    SlotMachine(const Value& file, std::string_view source);

    std::size_t reelCount() const { return _strips.size(); }
    std::size_t stripLength(std::size_t reel) const { return _strips[reel].size() - (visibleRows - 1); }
    const Symbol& symbolAt(std::size_t reel, int stop, int row) const { return _symbols[_strips[reel][stop + row]]; }

    bool paysAllWays() const { return _paysAllWays; }
    /// Bets per line in one whole bet: the lines, or what a bet on all ways costs.
    int mostLines() const { return _paysAllWays ? _betsPerSpin : static_cast<int>(_lines.size()); }

    /// Everything that pays when the reels show these strip positions in their top rows.
    std::vector<Win> wins(std::span<const int> stops, int lines) const;

    /// The share of all bets that the machine gives back in the long run, computed over every outcome.
    double returned() const;

private:
    struct LineWin {
        std::uint8_t symbol = 0;
        int count = 0;
        std::int64_t pays = 0;
        bool wildUsed = false;
    };
    using Combination = std::array<std::uint8_t, mostReels>;

    template<class... A>
    [[noreturn]] void fail(fmt::format_string<A...> problem, A&&... args) const {
        throw DataError(_source + ": " + fmt::format(problem, std::forward<A>(args)...));
    }
    void readSymbols(const Value& symbols);
    void readStrips(const Value& reels);
    void readLines(const Value& lines);
    void readWays(const Value& betsPerSpin);
    std::int64_t pays(std::size_t symbol, int count) const;
    LineWin lineWin(const Combination& shown) const;
    void addWays(std::vector<Win>& wins, std::span<const int> stops) const;
    void addScatters(std::vector<Win>& wins, std::span<const int> stops, int lines) const;
    double returnedByLines() const;
    double returnedByWays() const;
    double returnedByScatters() const;

    std::string _source;
    std::vector<Symbol> _symbols;
    std::vector<std::vector<std::uint8_t>> _strips; ///< each goes on with its own start, so that no window wraps
    std::vector<Rows> _lines;
    bool _paysAllWays = false;
    int _betsPerSpin = 0;
};

} // namespace zumo::server
