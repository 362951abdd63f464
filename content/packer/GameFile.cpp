#include "content/packer/GameFile.h"

#include "content/packer/Pack.h"

#include <set>

namespace zumo::packer {

namespace {
constexpr auto gameFile = "settings/game.json";

struct Known {
    const Value& game;
    const std::vector<Machine>& machines;
};

bool isAmount(const Value& said, const Known&) {
    const auto digits = text(said);
    return !digits.empty() && digits.find_first_not_of("0123456789") == digits.npos;
}
bool areAmounts(const Value& said, const Known& known) {
    return !said.empty() && std::ranges::all_of(said.items(), [&](auto& one) { return isAmount(one, known); });
}
bool isPrice(const Value& said, const Known& known) {
    const auto price = text(said);
    const auto point = price.find('.');
    return point != price.npos && point + 3 == price.size() && isAmount(price.substr(0, point), known) &&
           isAmount(price.substr(point + 1), known);
}
bool isMachine(const Value& said, const Known& known) {
    return std::ranges::find(known.machines, text(said), &Machine::id) != known.machines.end();
}
bool isProduct(const Value& said, const Known& known) {
    return std::ranges::any_of(known.game["coinpacks"].items(),
                               [&](auto& pack) { return text(pack["product_id"]) == text(said); });
}

struct Kind {
    bool (*isRight)(const Value& said, const Known& known);
    const char* name;
};
constexpr Kind amount{isAmount, "a number without commas"}, amounts{areAmounts, "a list of such numbers"},
    price{isPrice, "a price like 4.99"}, machineId{isMachine, "the id of a machine"},
    productId{isProduct, "a product of the coinpacks"};

/// What the records of the lists have to say.
constexpr struct {
    const char *list, *member;
    Kind kind;
    bool mayBeMissing = false;
} wantedMembers[] = {
    {"coinpacks", "coins", amount},
    {"coinpacks", "dollar", price},
    {"coinpacks", "free_plays", amount, true},
    {"coinpacks", "instead_of", productId, true},
    {"bonus_resell", "id", productId},
    {"classics", "machine", machineId},
    {"classics", "unlock_level", amount},
    {"tournaments", "machine", machineId},
    {"tournaments", "unlock_level", amount},
    {"tournaments", "entry_cost", amount},
    {"tournaments", "prizes", amounts},
    {"tournaments", "credits_given", amount},
    {"tournaments", "credits_per_spin", amount},
    {"tournaments", "bet_per_line", amount},
    {"tournaments", "max_users", amount},
    {"tournaments", "time_limit", amount},
};

/// And what no two of them say.
constexpr std::pair<const char*, const char*> uniqueMembers[] = {
    {"coinpacks", "product_id"}, {"classics", "machine"}, {"tournaments", "machine"}};

/// The parser keeps no lines. So the record is looked for as toJson() writes it, in the file without its blanks.
std::size_t lineOf(std::string_view file, const Value& record, const char* member) {
    std::string letters;
    std::vector<std::size_t> lines;
    std::size_t line = 1;
    bool isQuoted = false;
    for (std::size_t i = 0; i < file.size(); ++i) {
        if (file[i] == '"' && file[i - 1] != '\\') isQuoted = !isQuoted;
        if (file[i] == '\n') ++line;
        if (!isQuoted && std::isspace(static_cast<unsigned char>(file[i]))) continue;
        letters += file[i];
        lines.push_back(line);
    }
    auto at = letters.find(toJson(record));
    if (at != letters.npos && record.has(member)) at = letters.find(fmt::format("\"{}\":", member), at);
    return at == letters.npos ? 1 : lines[at];
}
} // namespace

Value readGame(const std::filesystem::path& content, const std::vector<Machine>& machines) {
    const auto file = readFile(content / gameFile);
    const auto game = parseJson(file, gameFile);
    const auto fail = [&](const Value& record, const char* member, const std::string& what) {
        throw DataError(fmt::format("{}:{}: \"{}\" is {}", gameFile, lineOf(file, record, member), member, what));
    };
    for (auto& [list, member] : uniqueMembers) {
        std::set<std::string> others;
        for (auto& record : game[list].items())
            if (!others.insert(text(record[member])).second)
                fail(record, member, toJson(record[member]) + ", as in another record");
    }
    for (auto& [list, member, kind, mayBeMissing] : wantedMembers)
        for (auto& record : game[list].items()) {
            auto& said = record[member];
            if (said.isMissing() ? mayBeMissing : kind.isRight(said, {game, machines})) continue;
            fail(record, member, fmt::format("{}, not {}", said.isMissing() ? "missing" : toJson(said), kind.name));
        }
    return game;
}

const Value& entryOf(const Value& list, const Machine& machine) {
    static const Value none;
    auto& all = list.items();
    auto found = std::ranges::find_if(all, [&](auto& one) { return text(one["machine"]) == machine.id; });
    return found == all.end() ? none : *found;
}

} // namespace zumo::packer
