/*
 * Reads one machine from its packed file and works out what it pays, for one board or averaged
 * over every outcome. The constructor takes rows, symbols and strips, then either paylines or the
 * price of a bet on all ways, and throws on what cannot work. After that nothing changes, and
 * strips, boards and wins name symbols by their index in `_symbols`. For a spin, board() turns
 * stops into what is in sight and wins() counts it by the given terms; returned() works from the
 * strips directly.
 */
#include "server/machine/SlotMachine.h"

#include "runtime/core/Json.h"

namespace zumo::server {

namespace {
constexpr std::pair<std::string_view, SlotMachine::Kind> kindNames[] = {{"NORMAL", SlotMachine::Kind::normal},
                                                                        {"WILD", SlotMachine::Kind::wild},
                                                                        {"SCATTER", SlotMachine::Kind::scatter},
                                                                        {"BONUS", SlotMachine::Kind::scatter},
                                                                        {"QUICKPAY", SlotMachine::Kind::scatter}};
} // namespace

SlotMachine::SlotMachine(const Value& file, std::string_view source)
    : _source(source), _rows(static_cast<int>(whole(file.has("rows") ? file["rows"] : Value(3)))) {
    if (_rows < 1 || _rows > static_cast<int>(mostRows)) fail("{} rows", _rows);
    // Strips name symbols by id, so these must be known first. Lines are checked against the
    // number of reels and ways look at the first strip, so both come last.
    readSymbols(file["symbols"]);
    readStrips(file["reels"]);
    _paysAllWays = whole(file["is_all_way_wins"]) == 1;
    if (_paysAllWays)
        readWays(file["total_bet_multiplier"]);
    else
        readLines(file["lines"]);
}

void SlotMachine::readSymbols(const Value& symbols) {
    for (auto& [id, entry] : symbols.members()) {
        auto kind = std::ranges::find(kindNames, text(entry["type"]), &std::pair<std::string_view, Kind>::first);
        if (kind == std::end(kindNames)) fail("symbol {} has the type \"{}\"", id, text(entry["type"]));
        Symbol symbol{id,
                      text(entry["name"]),
                      kind->second,
                      kind->first == "BONUS" || kind->first == "QUICKPAY",
                      kind->first == "QUICKPAY",
                      {}};
        for (auto& [key, value] : entry["pays"].members()) {
            auto count = number(key), pays = number(value);
            // Written as a negated range so that a NaN is refused too. The highest count, 36, is a
            // full board of nine reels and four rows.
            if (!(count >= 1 && count <= mostReels * mostRows && pays >= 0 && pays <= 1e6))
                fail("symbol {} pays {} for {}", id, text(value), key);
            // The count is the index, so a pay for 3 alone gives a table of four entries, with
            // zero in 0 to 2. The max keeps a longer table when a smaller count comes later.
            symbol.pays.resize(std::max(symbol.pays.size(), static_cast<std::size_t>(count) + 1));
            symbol.pays[static_cast<std::size_t>(count)] = static_cast<std::int64_t>(pays);
        }
        _symbols.push_back(std::move(symbol));
    }
    // Index 255 means `none`, so at most 254 symbols fit and no real index can be mistaken for it.
    if (_symbols.size() >= none) fail("too many symbols");
}

void SlotMachine::readStrips(const Value& reels) {
    if (reels.empty() || reels.size() > mostReels) fail("{} reels", reels.size());
    for (auto& reel : reels.items()) {
        auto& strip = _strips.emplace_back();
        for (auto& id : reel.items()) {
            auto symbol = std::ranges::find(_symbols, text(id), &Symbol::id);
            if (symbol == _symbols.end()) fail("reel {} has the unknown symbol {}", _strips.size(), text(id));
            strip.push_back(static_cast<SymbolIndex>(symbol - _symbols.begin()));
        }
        if (strip.size() < static_cast<std::size_t>(_rows)) fail("reel {} is too short", _strips.size());
        // With three rows the strip A B C D becomes A B C D A B, and stop 3 shows D A B without
        // wrapping. stripLength() takes the extra symbols off again, so chances must run over that
        // length and not over size().
        for (std::size_t row = 0; row + 1 < static_cast<std::size_t>(_rows); ++row) strip.push_back(strip[row]);
    }
}

void SlotMachine::readLines(const Value& lines) {
    for (auto& rows : lines.items()) {
        auto& line = _lines.emplace_back();
        if (rows.size() != reelCount()) fail("payline {} needs {} rows", _lines.size(), reelCount());
        for (std::size_t reel = 0; reel < reelCount(); ++reel) {
            auto row = whole(rows[reel]);
            if (row == -1) {
                line[reel] = passed;
                continue;
            }
            if (row < 0 || row >= _rows) fail("payline {} leaves the reels", _lines.size());
            line[reel] = static_cast<std::uint8_t>(row);
        }
    }
    if (_lines.empty()) fail("no lines");
}

void SlotMachine::readWays(const Value& betsPerSpin) {
    // Clamped before the cast, so that no large number is cut to a wrong int. A negative one
    // becomes 0 and is refused below, which also keeps returnedByWays() from dividing by zero.
    _betsPerSpin = static_cast<int>(std::clamp<std::int64_t>(whole(betsPerSpin), 0, 1000));
    if (_betsPerSpin == 0) fail("all ways pay, but \"total_bet_multiplier\" is missing");
    requireWays();
}

void SlotMachine::requireWays() const {
    // addWays() starts only from ordinary symbols, so a way that begins with a wild on the first
    // reel would pay nothing.
    for (auto symbol : _strips[0])
        if (_symbols[symbol].kind == Kind::wild) fail("where all ways pay, the first reel can have no wild");
}

std::int64_t SlotMachine::pays(std::size_t symbol, int count) const {
    auto& pays = _symbols[symbol].pays;
    return static_cast<std::size_t>(count) < pays.size() ? pays[count] : 0;
}

SlotMachine::SymbolIndex SlotMachine::find(std::string_view symbol) const {
    for (SymbolIndex index = 0; index < _symbols.size(); ++index)
        if (_symbols[index].id == symbol || _symbols[index].name == symbol) return index;
    return none;
}

SlotMachine::SymbolIndex SlotMachine::wild() const {
    auto wild = std::ranges::find(_symbols, Kind::wild, &Symbol::kind);
    return wild == _symbols.end() ? none : static_cast<SymbolIndex>(wild - _symbols.begin());
}

std::optional<SlotMachine::Stops> SlotMachine::stopsFrom(const Value& list) const {
    if (list.size() != reelCount()) return {};
    Stops stops{};
    for (std::size_t reel = 0; reel < reelCount(); ++reel) {
        auto stop = number(list[reel]);
        // Refuses NaN as well. A fraction is cut off only after the check: on a strip of 30, 29.9
        // passes and becomes 29.
        if (!(stop >= 0 && stop < static_cast<double>(stripLength(reel)))) return {};
        stops[reel] = static_cast<int>(stop);
    }
    return stops;
}

Value SlotMachine::listOf(const Stops& stops) const {
    return Value::list(std::vector<Value>(stops.begin(), stops.begin() + reelCount()));
}

Value SlotMachine::listOf(const Board& board) const {
    auto list = Value::list();
    for (std::size_t reel = 0; reel < reelCount(); ++reel) {
        auto& rows = list.push(Value::list());
        for (int row = 0; row < _rows; ++row) rows.push(symbol(board[reel][static_cast<std::size_t>(row)]).id);
    }
    return list;
}

bool SlotMachine::canShow(const Value& board) const {
    return std::ranges::all_of(board.items(), [&](auto& reel) {
        return std::ranges::all_of(reel.items(), [&](auto& id) { return find(text(id)) != none; });
    });
}

SlotMachine::Board SlotMachine::board(const Stops& stops) const {
    // Cells past the last reel or row stay 0, which is also a valid symbol index, so readers must
    // keep to reelCount() and _rows. Each stop must lie below stripLength(), or the copy runs past
    // the repeated start.
    Board board{};
    for (std::size_t reel = 0; reel < reelCount(); ++reel)
        std::copy_n(_strips[reel].begin() + stops[reel], _rows, board[reel].begin());
    return board;
}

/// Whatever the line begins with may be what it pays for: a run of wilds is one of its own, and helps the symbol behind
/// it.
SlotMachine::LineWin SlotMachine::lineWin(const Combination& shown, int length, const Terms& terms) const {
    // Each turn tries the symbol at `first` but counts from the line's start. Wild, wild, A, A, K
    // gives two wilds, then four A with wildUsed set, and ends there because A is not wild. The
    // better paid of them is kept.
    LineWin best;
    for (int first = 0; first < length; ++first) {
        const auto symbol = shown[first];
        const auto kind = _symbols[symbol].kind;
        if (kind == Kind::scatter) break;
        bool wildUsed = kind == Kind::wild;
        int count = 0;
        for (; count < length; ++count) {
            if (shown[count] == symbol) continue;
            // A true wild counts only its own run, as any other symbol ends it. A normal symbol
            // that the terms make wild still takes other wilds into its count.
            if (kind == Kind::wild || !isWild(shown[count], terms)) break;
            wildUsed = true;
        }
        // At equal pay the later candidate wins, so the symbol behind the wilds is named rather
        // than the wilds.
        if (auto paid = pays(symbol, count); paid > 0 && paid >= best.pays) best = {symbol, count, paid, wildUsed};
        if (!isWild(symbol, terms)) break;
    }
    return best;
}

std::vector<SlotMachine::Win> SlotMachine::wins(const Board& board, const Terms& terms) const {
    std::vector<Win> wins;
    if (terms.allWays || _paysAllWays)
        addWays(wins, board, terms);
    else
        addLines(wins, board, terms);
    addScatters(wins, board, terms);
    for (auto& win : wins) win.pays *= terms.multiplier;
    return wins;
}

void SlotMachine::addLines(std::vector<Win>& wins, const Board& board, const Terms& terms) const {
    const auto played = std::min(_lines.size(), static_cast<std::size_t>(terms.lines));
    for (std::size_t i = 0; i < played; ++i) {
        Combination shown{};
        int length = 0;
        // Passed reels are closed up: rows 1, -1, 0 give two symbols, from the first and the third
        // reel, and a win may run across the gap. Its count is therefore of reels touched.
        for (std::size_t reel = 0; reel < reelCount(); ++reel)
            if (auto row = _lines[i][reel]; row != passed) shown[length++] = board[reel][row];
        if (auto win = lineWin(shown, length, terms); win.pays > 0)
            wins.push_back({win.symbol, win.count, win.pays, static_cast<int>(i) + 1, _lines[i], win.wildUsed});
    }
}

/// Every way from the first reel on is a win of its own, so that each can be shown.
void SlotMachine::addWays(std::vector<Win>& wins, const Board& board, const Terms& terms) const {
    for (std::uint8_t first = 0; first < _rows; ++first) {
        auto symbol = board[0][first];
        if (_symbols[symbol].kind != Kind::normal) continue;
        std::vector<std::pair<Rows, bool>> ways{{Rows{first}, false}};
        int count = 1;
        for (; count < static_cast<int>(reelCount()); ++count) {
            decltype(ways) longer;
            // `rows` is a copy, so each matching row can overwrite the same place and store a way
            // of its own. One A on the first reel, two matches on the second and one on the third
            // make 1 * 2 * 1 = 2 ways.
            for (auto [rows, wildUsed] : ways)
                for (std::uint8_t row = 0; row < _rows; ++row) {
                    auto shown = board[count][row];
                    if (shown != symbol && !isWild(shown, terms)) continue;
                    rows[count] = row;
                    longer.emplace_back(rows, wildUsed || shown != symbol);
                }
            // `ways` still holds those that reached the reel before, and `count` the reels they
            // cover, so the shorter win is paid.
            if (longer.empty()) break;
            ways = std::move(longer);
        }
        auto paid = pays(symbol, count);
        if (paid == 0) continue;
        for (auto& [rows, wildUsed] : ways) wins.push_back({symbol, count, paid, 0, rows, wildUsed});
    }
}

void SlotMachine::addScatters(std::vector<Win>& wins, const Board& board, const Terms& terms) const {
    for (SymbolIndex symbol = 0; symbol < _symbols.size(); ++symbol) {
        if (_symbols[symbol].kind != Kind::scatter) continue;
        int count = 0;
        eachPlace(board, symbol, [&](std::size_t, int) { ++count; });
        // The table gives whole bets but a win is kept in bets per line, so a pay of 2 at 20 lines
        // becomes 40. Seeing none pays nothing, because readSymbols() takes no count below 1.
        if (auto paid = pays(symbol, count); paid > 0)
            wins.push_back({symbol, count, paid * terms.lines, 0, {}, false});
    }
}

double SlotMachine::returned() const {
    // Both parts are shares of a whole bet: one line against its own stake or ways divided by
    // their price, and scatters, whose table is in whole bets already.
    return (_paysAllWays ? returnedByWays() : returnedByLines()) + returnedByScatters();
}

/// All lines are alike, where none passes a reel by: each shows every position of every strip equally often. So one
/// line tells for all, and only how often a symbol stands on a strip matters.
double SlotMachine::returnedByLines() const {
    std::vector<std::vector<double>> chances(reelCount(), std::vector<double>(_symbols.size()));
    // Only the first stripLength() places count; the repeated start would weigh its symbols twice.
    for (std::size_t reel = 0; reel < reelCount(); ++reel)
        for (std::size_t i = 0; i < stripLength(reel); ++i)
            chances[reel][_strips[reel][i]] += 1.0 / static_cast<double>(stripLength(reel));
    Combination shown{};
    double sum = 0;
    // Goes reel by reel through every combination that can occur. Reels are taken as independent,
    // so chances multiply: 0.1 on each of three reels makes 0.001. All levels share `shown`, each
    // writing only its own reel.
    auto visit = [&](auto& self, std::size_t reel, double chance) -> void {
        if (reel == reelCount()) {
            sum += chance * static_cast<double>(lineWin(shown, static_cast<int>(reel), {.lines = 1}).pays);
            return;
        }
        for (std::size_t symbol = 0; symbol < _symbols.size(); ++symbol) {
            if (chances[reel][symbol] == 0) continue;
            shown[reel] = static_cast<std::uint8_t>(symbol);
            self(self, reel + 1, chance * chances[reel][symbol]);
        }
    };
    visit(visit, 0, 1);
    return sum;
}

double SlotMachine::returnedByWays() const {
    double sum = 0;
    for (std::size_t symbol = 0; symbol < _symbols.size(); ++symbol) {
        if (_symbols[symbol].kind != Kind::normal) continue;
        double ways = 1; // expected number of ways that reach this reel
        for (std::size_t reel = 0; reel < reelCount(); ++reel) {
            auto matching = [&](std::size_t of, std::size_t position) {
                auto shown = _strips[of][position];
                return shown == symbol || _symbols[shown].kind == Kind::wild;
            };
            double seen = 0;
            for (std::size_t i = 0; i < stripLength(reel); ++i) seen += matching(reel, i);
            // The expected matches in sight: 2 on a strip of 30 with three rows are 2 * 3 / 30 =
            // 0.2. Multiplied over the reels, they give the expected number of ways.
            ways *= seen * _rows / static_cast<double>(stripLength(reel));
            // The chance that the next reel shows no match, so that the ways end here; after the
            // last reel it is certain. It is counted by whole windows, because two matches in one
            // window still make only one stop that goes on.
            double ends = 1;
            if (auto next = reel + 1; next < reelCount()) {
                ends = 0;
                for (std::size_t stop = 0; stop < stripLength(next); ++stop) {
                    bool shows = false;
                    for (std::size_t row = 0; row < static_cast<std::size_t>(_rows); ++row)
                        shows |= matching(next, stop + row);
                    ends += !shows;
                }
                ends /= static_cast<double>(stripLength(next));
            }
            sum += ways * ends * static_cast<double>(pays(symbol, static_cast<int>(reel) + 1));
        }
    }
    return sum / _betsPerSpin;
}

double SlotMachine::returnedByScatters() const {
    double sum = 0;
    for (std::size_t symbol = 0; symbol < _symbols.size(); ++symbol) {
        if (_symbols[symbol].kind != Kind::scatter) continue;
        std::vector<double> chances{1}; // by the number seen on the reels so far
        for (std::size_t reel = 0; reel < reelCount(); ++reel) {
            // A reel adds at most _rows symbols. With three rows and one scatter on a strip of 30,
            // the first reel turns {1} into {0.9, 0.1, 0, 0}.
            std::vector<double> next(chances.size() + static_cast<std::size_t>(_rows));
            for (std::size_t stop = 0; stop < stripLength(reel); ++stop) {
                auto window = std::span(_strips[reel]).subspan(stop, static_cast<std::size_t>(_rows));
                auto seen = static_cast<std::size_t>(std::ranges::count(window, symbol));
                for (std::size_t count = 0; count < chances.size(); ++count)
                    next[count + seen] += chances[count] / static_cast<double>(stripLength(reel));
            }
            chances = std::move(next);
        }
        for (std::size_t count = 0; count < chances.size(); ++count)
            sum += chances[count] * static_cast<double>(pays(symbol, static_cast<int>(count)));
    }
    return sum;
}

} // namespace zumo::server
