#include "content/packer/Machine.h"

#include <random>

namespace zumo::packer {

namespace {
constexpr std::size_t mostDescription = 76;
constexpr double leastReturn = 0.94, mostReturn = 0.96;

Symbol readSymbol(const Outline& line, const std::string& id) {
    Symbol symbol;
    symbol.name = line.text();
    symbol.id = id;
    if (symbol.name.empty()) line.fail("a symbol needs a name");
    if (auto type = line.find("type"))
        symbol.type = static_cast<Symbol::Type>(type->choice(type->text(), {"normal", "wild", "bonus"}));
    symbol.look = &line.one("look");
    symbol.look->each();
    symbol.moves = line.textOf("moves", symbol.type == Symbol::Type::normal ? "pulse" : "turn");
    if (auto& known = symbolMoves(); std::find(known.begin(), known.end(), symbol.moves) == known.end()) {
        const auto close = nearest(symbol.moves, known);
        line.one("moves").fail(fmt::format("no symbol can \"{}\"{}", symbol.moves,
                                           close.empty() ? "" : "; did you mean \"" + close + "\"?"));
    }

    // "5 20 100" is for three, four and five of a kind; a fourth number in front is for two.
    const auto& pays = line.one("pays");
    const auto count = static_cast<int>(pays.words().size());
    if (count < 3 || count > reelCount) pays.fail("\"pays\" wants the pays for 3, 4 and 5 of a kind, or for 2 to 5");
    for (int i = 0; i < count; ++i)
        symbol.pays[static_cast<std::size_t>(reelCount - count + 1 + i)] =
            static_cast<int>(pays.number(static_cast<std::size_t>(i)));
    return symbol;
}

void readStrips(Machine& machine) {
    std::vector<std::string> names;
    for (auto& symbol : machine.symbols) names.push_back(symbol.name);
    const auto& strips = machine.theme->one("strips");
    const auto reels = strips.all("reel");
    if (reels.size() != reelCount) strips.fail(fmt::format("{} reels, not {}", reelCount, reels.size()));
    for (int reel = 0; reel < reelCount; ++reel) {
        auto& strip = machine.strips[static_cast<std::size_t>(reel)];
        const auto& line = *reels[static_cast<std::size_t>(reel)];
        for (auto& word : line.words()) {
            const auto found = std::find(names.begin(), names.end(), word);
            if (found == names.end()) {
                const auto close = nearest(word, names);
                line.fail(fmt::format("there is no symbol \"{}\"{}", word,
                                      close.empty() ? "" : "; did you mean \"" + close + "\"?"));
            }
            strip.push_back(static_cast<int>(found - names.begin()));
        }
        if (strip.size() < 10) line.fail("a strip has 10 symbols or more");
        for (std::size_t i = 0; i < strip.size(); ++i)
            for (std::size_t gap = 1; gap < rowCount; ++gap)
                if (machine.symbols[static_cast<std::size_t>(strip[i])].type == Symbol::Type::bonus &&
                    strip[i] == strip[(i + gap) % strip.size()])
                    line.fail("two bonus symbols are in sight at once");
    }
}
} // namespace

const Symbol* Machine::symbol(Symbol::Type type) const {
    for (auto& symbol : symbols)
        if (symbol.type == type) return &symbol;
    return nullptr;
}

Machine readMachine(const std::filesystem::path& file) {
    Machine machine;
    machine.key = file.stem().string();
    const auto& theme =
        *(machine.theme = std::make_shared<Outline>(Outline::load(file, "machines/" + file.filename().string())));
    machine.id = theme.one("id").text();
    machine.name = theme.one("name").text();
    machine.description = theme.one("description").text();
    if (machine.description.size() > mostDescription)
        theme.one("description").fail("this is longer than the two lines that the loading screen has");
    machine.unlockLevel = static_cast<int>(theme.one("unlock").number());
    machine.order = static_cast<int>(theme.one("order").number());
    machine.highRollerLevel = static_cast<int>(theme.numberOf("high_roller", 0));
    machine.spinsThroughSocket = theme.textOf("spins_through", "http") == "socket";
    for (auto line : theme.all("symbol"))
        machine.symbols.push_back(readSymbol(*line, fmt::format("{}{:02}", machine.id, machine.symbols.size() + 1)));
    readStrips(machine);
    const double total = oddsOf(machine).total();
    if (total < leastReturn || total > mostReturn)
        theme.one("strips").fail(fmt::format("the machine returns {:.2f} %, not {:.0f} to {:.0f}", total * 100,
                                             leastReturn * 100, mostReturn * 100));
    return machine;
}

const std::vector<PaylineRows>& paylines() {
    static const std::vector<PaylineRows> rows{
        {1, 1, 1, 1, 1}, {0, 0, 0, 0, 0}, {2, 2, 2, 2, 2}, {0, 1, 2, 1, 0}, {2, 1, 0, 1, 2},
        {0, 0, 1, 2, 2}, {2, 2, 1, 0, 0}, {1, 0, 0, 0, 1}, {1, 2, 2, 2, 1}, {1, 0, 1, 2, 1},
        {1, 2, 1, 0, 1}, {0, 1, 1, 1, 0}, {2, 1, 1, 1, 2}, {0, 1, 0, 1, 0}, {2, 1, 2, 1, 2},
        {1, 1, 0, 1, 1}, {1, 1, 2, 1, 1}, {0, 0, 2, 0, 0}, {2, 2, 0, 2, 2}, {0, 2, 2, 2, 0},
    };
    return rows;
}

int linePays(const Machine& machine, const std::array<int, reelCount>& line) {
    const auto at = [&](std::size_t reel) -> const Symbol& {
        return machine.symbols[static_cast<std::size_t>(line[reel])];
    };
    std::size_t wilds = 0;
    while (wilds < reelCount && at(wilds).type == Symbol::Type::wild) ++wilds;
    const int asWilds = wilds ? at(0).pays[wilds] : 0;
    if (wilds == reelCount || at(wilds).type == Symbol::Type::bonus) return asWilds;

    const auto& kind = at(wilds);
    std::size_t count = wilds + 1;
    while (count < reelCount && (at(count).type == Symbol::Type::wild || line[count] == line[wilds])) ++count;
    return std::max(asWilds, kind.pays[count]);
}

Odds oddsOf(const Machine& machine) {
    // The rows of a reel are equally likely to hold each place of its strip, so one line stands for all.
    const auto kinds = machine.symbols.size();
    std::array<std::vector<double>, reelCount> chance;
    for (std::size_t reel = 0; reel < reelCount; ++reel) {
        chance[reel].resize(kinds);
        for (int symbol : machine.strips[reel])
            chance[reel][static_cast<std::size_t>(symbol)] += 1.0 / static_cast<double>(machine.strips[reel].size());
    }
    Odds odds;
    std::array<int, reelCount> line{};
    const auto walk = [&](auto& self, std::size_t reel, double likely) -> void {
        if (reel == reelCount) {
            odds.lines += likely * linePays(machine, line);
            return;
        }
        for (std::size_t symbol = 0; symbol < kinds; ++symbol) {
            if (chance[reel][symbol] == 0) continue;
            line[reel] = static_cast<int>(symbol);
            self(self, reel + 1, likely * chance[reel][symbol]);
        }
    };
    walk(walk, 0, 1);

    if (auto bonus = machine.symbol(Symbol::Type::bonus)) {
        const auto index = static_cast<std::size_t>(bonus - machine.symbols.data());
        std::array<double, reelCount + 1> inSight{1};
        for (std::size_t reel = 0; reel < reelCount; ++reel) {
            const double seen = chance[reel][index] * rowCount;
            for (std::size_t n = reel + 1; n > 0; --n) inSight[n] = inSight[n] * (1 - seen) + inSight[n - 1] * seen;
            inSight[0] *= 1 - seen;
        }
        for (std::size_t n = 0; n <= reelCount; ++n) odds.bonus += inSight[n] * bonus->pays[n];
    }
    return odds;
}

Feel feelOf(const Machine& machine, int spins) {
    std::mt19937 chance(1);
    Feel feel{};
    const auto bonus = machine.symbol(Symbol::Type::bonus);
    for (int spin = 0; spin < spins; ++spin) {
        std::array<std::array<int, reelCount>, rowCount> shown;
        std::size_t bonuses = 0;
        for (std::size_t reel = 0; reel < reelCount; ++reel) {
            const auto& strip = machine.strips[reel];
            const auto stop = chance() % strip.size();
            for (std::size_t row = 0; row < rowCount; ++row) {
                shown[row][reel] = strip[(stop + row) % strip.size()];
                bonuses += bonus == &machine.symbols[static_cast<std::size_t>(shown[row][reel])];
            }
        }
        double win = 0;
        for (auto& rows : paylines()) {
            std::array<int, reelCount> line;
            for (std::size_t reel = 0; reel < reelCount; ++reel)
                line[reel] = shown[static_cast<std::size_t>(rows[reel])][reel];
            win += linePays(machine, line);
        }
        win /= static_cast<double>(paylines().size());
        if (bonus) win += bonus->pays[bonuses];
        feel.winsPerSpin += win > 0;
        feel.payback += win;
        feel.above10 += win >= 10;
        feel.above50 += win >= 50;
        feel.largest = std::max(feel.largest, win);
    }
    for (auto share : {&feel.winsPerSpin, &feel.payback, &feel.above10, &feel.above50}) *share /= spins;
    return feel;
}

} // namespace zumo::packer
