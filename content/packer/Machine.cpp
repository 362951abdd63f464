/*
 * Reads the description of a slot machine from an outline file and answers questions about its
 * symbols. readMachine() takes the plain settings first, then rules, bonuses and symbols, and the
 * strips last, because these are stored as indices into the list of symbols. Mistakes are reported
 * at the line they stand on, with a similar word suggested where a name is unknown. Symbols and
 * bonuses keep pointers into the outline, which the machine holds on to by its shared `theme`.
 * canShow() and mostOf() then work out from strips and rules what can appear on the reels.
 */
#include "content/packer/Machine.h"

#include "rules/MachineRows.h"

namespace zumo::packer {

namespace {
constexpr std::size_t mostDescription = 76;

Symbol readSymbol(const Outline& line, const std::string& id) {
    Symbol symbol;
    symbol.name = line.text();
    symbol.id = line.textOf("id", id);
    if (symbol.name.empty()) line.fail("a symbol needs a name");
    // The position of the word in this list becomes the enumerator, so the list has to keep the
    // order of Symbol::Type.
    if (auto type = line.find("type"))
        symbol.type =
            static_cast<Symbol::Type>(type->choice(type->text(), {"normal", "wild", "bonus", "scatter", "quickpay"}));
    symbol.look = &line.one("look");
    symbol.look->each();
    symbol.moves = line.textOf("moves", symbol.type == Symbol::Type::normal ? "pulse" : "turn");
    if (auto& known = symbolMoves(); std::find(known.begin(), known.end(), symbol.moves) == known.end()) {
        const auto close = nearest(symbol.moves, known);
        line.one("moves").fail(fmt::format("no symbol can \"{}\"{}", symbol.moves,
                                           close.empty() ? "" : "; did you mean \"" + close + "\"?"));
    }

    symbol.stack = static_cast<int>(line.amountOf("stack", 1));
    symbol.large = line.find("couples");
    if (!symbol.large) symbol.large = line.find("grows");

    // "5 20 100" is for three, four and five of a kind; a fourth number in front is for two.
    const auto& pays = line.one("pays");
    const auto count = static_cast<int>(pays.words().size());
    if (count < 3 || count > reelCount) pays.fail("\"pays\" wants the pays for 3, 4 and 5 of a kind, or for 2 to 5");
    // The index in `pays` is how many of a kind it is for. With five reels, three numbers go to 3,
    // 4 and 5, and four numbers to 2 to 5; counts without a number keep their initial value.
    for (int i = 0; i < count; ++i)
        symbol.pays[static_cast<std::size_t>(reelCount - count + 1 + i)] =
            static_cast<int>(pays.amountAt(static_cast<std::size_t>(i), 0));
    return symbol;
}

Bonus readBonus(const Outline& line, const Outline& theme) {
    if (line.words().size() != 2) line.fail("a bonus has an id and the name of its game");
    // The values must follow the order of the fields in Bonus. The list given to below() names
    // what stays out of the server's settings; "stones", for one, is not in it and is looked up in
    // bonus.server further down. A new line that is meant for the pictures alone belongs in that
    // list.
    Bonus bonus{line.words()[0],
                line.one("name").text(),
                line.one("description").text(),
                line.textOf("view", ""),
                line.textOf("summary", "bonus_result"),
                line.find("thing"),
                line.find("place"),
                line.all("house"),
                line.all("spot"),
                line.all("team"),
                line.find("doors"),
                line.below({"name",  "description", "view", "intro",  "summary", "thing", "place",
                            "house", "spot",        "team", "doors",  "at",      "host",  "road",
                            "sight", "face",        "back", "reveal", "cell",    "words", "sounds"}),
                &line};
    // Comes before the checks, so that the theme's place satisfies them too.
    if (!bonus.place) bonus.place = theme.find("place");
    if (!bonus.houses.empty() && bonus.houses.size() != 3) line.fail("a street has three houses");
    const bool hasPlace = !bonus.houses.empty() || !bonus.spots.empty() || bonus.server.has("stones");
    if (!bonus.place && (hasPlace || line.words()[1] == "hi-lo" || line.words()[1] == "risk-wheel"))
        line.fail("this game wants a \"place\"");
    // Called just for its failure when the line is missing; the pointer itself was set by find()
    // above.
    if (line.words()[1] == "hi-lo" || line.words()[1] == "risk-wheel") line.one("thing"); // who plays with him
    if (line.words()[1] == "race" && (bonus.teams.size() != 2 || !bonus.place))
        line.fail("a race wants two teams and a \"place\"");
    bonus.server.set("game", line.words()[1]);
    return bonus;
}

// Needs machine.symbols and machine.rows to be set, and the symbols must not be reordered
// afterwards. Without "strips" in the theme, the strips stay empty.
void readStrips(Machine& machine) {
    std::vector<std::string> names;
    for (auto& symbol : machine.symbols) names.push_back(symbol.name);
    if (!machine.theme->find("strips")) return; // a new machine, for which they are yet to be found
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
        // The strip is a ring: on one of 10 symbols with three rows, position 9 is compared with 0
        // and 1. Only equal symbols clash, so two different ones that pay anywhere may be
        // neighbours. This way a reel shows such a symbol once at most, which agrees with mostOf()
        // adding one for each reel.
        for (std::size_t i = 0; i < strip.size(); ++i)
            for (std::size_t gap = 1; gap < static_cast<std::size_t>(machine.rows); ++gap)
                if (machine.symbols[static_cast<std::size_t>(strip[i])].paysAnywhere() &&
                    strip[i] == strip[(i + gap) % strip.size()])
                    line.fail("two of those that pay anywhere are in sight at once");
    }
}
} // namespace

// Sorted by width, since makeLargeSymbols() paints the last and cuts the others from it. A symbol
// without a large form has no parts.
std::vector<Symbol::LargePart> Symbol::largeParts() const {
    std::vector<LargePart> parts;
    if (large && large->word() == "grows") return {{"expand_", 1}};
    for (int reels = 2; large && reels <= reelCount; ++reels) parts.push_back({fmt::format("{}x3_", reels), reels});
    return parts;
}

// The first of its type, or null. The pointer holds as long as the list of symbols isn't changed.
const Symbol* Machine::symbol(Symbol::Type type) const {
    for (auto& symbol : symbols)
        if (symbol.type == type) return &symbol;
    return nullptr;
}

// How many of a kind can turn up at best, at one for each reel. A symbol found on reels 0, 1 and
// 3, with no wild to help, gets 2 if it pays on lines, as reel 2 ends the row, but 3 if it pays
// anywhere. Wilds stand in for normal symbols only.
int Machine::mostOf(const Symbol& symbol) const {
    int most = 0;
    for (std::size_t reel = 0; reel < reelCount; ++reel) {
        const auto* wild = this->symbol(Symbol::Type::wild);
        const bool isHelped = symbol.type == Symbol::Type::normal && wild && canShow(*wild, reel);
        if (canShow(symbol, reel) || isHelped)
            ++most;
        else if (!symbol.paysAnywhere())
            break; // lines and ways begin at the left
    }
    return most;
}

/// Rules put symbols where no strip has them.
bool Machine::canShow(const Symbol& symbol, std::size_t reel) const {
    const auto stands = [&](std::string_view name) {
        return std::ranges::any_of(strips[reel],
                                   [&](int index) { return symbols[static_cast<std::size_t>(index)].name == name; });
    };
    const auto name = rules["name"].asText();
    // Under these two rules a wild counts as possible on each reel, whatever the strips say.
    if (symbol.type == Symbol::Type::wild && (name == "free-spin-meter" || name == "sticky-wilds")) return true;
    // A symbol that the mystery symbol may hide can show wherever the mystery symbol stands.
    if (name == "mystery-symbols" && stands(rules["mystery"].asText()) &&
        std::ranges::any_of(rules["hides"].items(), [&](auto& hidden) { return text(hidden) == symbol.name; }))
        return true;
    return stands(symbol.name);
}

Machine readMachine(const std::filesystem::path& file) {
    Machine machine;
    machine.key = file.stem().string();
    // The outline lives on the heap, so pointers into it stay valid when the machine is moved or
    // copied.
    const auto& theme =
        *(machine.theme = std::make_shared<Outline>(Outline::load(file, "machines/" + file.filename().string())));
    machine.id = theme.one("id").text();
    machine.name = theme.one("name").text();
    machine.description = theme.one("description").text();
    if (machine.description.size() > mostDescription)
        theme.one("description").fail("this is longer than the two lines that the loading screen has");
    machine.unlockLevel = static_cast<int>(theme.one("unlock").amountAt(0, 0));
    machine.order = static_cast<int>(theme.one("order").amount());
    machine.highRollerLevel = static_cast<int>(theme.amountOf("high_roller", 0));
    machine.spinsThroughSocket = theme.textOf("spins_through", "http") == "socket";
    machine.rows = static_cast<int>(theme.amountOf("rows", 3));
    machine.ways = static_cast<int>(theme.amountOf("ways", 0));
    if (machine.rows != 3 && !machine.ways) theme.one("rows").fail("only three rows have lines; \"ways\" is missing");
    machine.isHidden = theme.find("hidden") != nullptr;
    machine.identifier = theme.find("key") ? "ext_" + theme.one("key").text() : "house";
    if (const int shown = rowsOfMachine(machine.identifier); machine.rows != shown)
        theme.fail(fmt::format("machines of its key show {} rows", shown));
    if (auto rules = theme.find("rules")) {
        machine.rules = rules->below();
        // Set after below(), so that the rule's own name wins over a line called "name" beneath
        // it.
        machine.rules.set("name", rules->text());
    }
    for (auto line : theme.all("bonus")) machine.bonuses.push_back(readBonus(*line, theme));
    // A symbol without an "id" gets the machine's id and its place in two digits, so the third of
    // "m" is "m03". Inserting a symbol therefore changes the ids of those after it.
    for (auto line : theme.all("symbol"))
        machine.symbols.push_back(readSymbol(*line, fmt::format("{}{:02}", machine.id, machine.symbols.size() + 1)));
    readStrips(machine);
    return machine;
}

// A row from 0 to 2 for each reel, from left to right. They fit three rows only, and so
// readMachine() wants "ways" from machines of another height.
const std::vector<PaylineRows>& paylines() {
    static const std::vector<PaylineRows> rows{
        {1, 1, 1, 1, 1}, {0, 0, 0, 0, 0}, {2, 2, 2, 2, 2}, {0, 1, 2, 1, 0}, {2, 1, 0, 1, 2},
        {0, 0, 1, 2, 2}, {2, 2, 1, 0, 0}, {1, 0, 0, 0, 1}, {1, 2, 2, 2, 1}, {1, 0, 1, 2, 1},
        {1, 2, 1, 0, 1}, {0, 1, 1, 1, 0}, {2, 1, 1, 1, 2}, {0, 1, 0, 1, 0}, {2, 1, 2, 1, 2},
        {1, 1, 0, 1, 1}, {1, 1, 2, 1, 1}, {0, 0, 2, 0, 0}, {2, 2, 0, 2, 2}, {0, 2, 2, 2, 0},
    };
    return rows;
}

} // namespace zumo::packer
