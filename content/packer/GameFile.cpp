/*
 * Checks the game's settings against the machines there are and returns them parsed. The text is
 * first read as an Outline, which can fail with the line of a value; namesIn gathers what may be
 * referred to, tables of members give each record its checks, and checkOthers looks after what
 * does not fit the tables. A lookup counts as reading, so whatever nothing has looked up by the
 * end is refused. A second pass compares the picture names with what was painted.
 */
#include "content/packer/GameFile.h"

#include "content/packer/Pack.h"
#include "server/machine/BonusGames.h"

#include <sstream>

namespace zumo::packer {

namespace {
constexpr auto gameFile = "settings/game.json";

/// Names that something answers to.
struct Known {
    std::vector<std::string> machines, rooms, products;
};

/// Each fails with the line of what is said there. `record` is the one that says it.
using Check = void (*)(const Outline& said, const Outline& record, const Known& known);

void anything(const Outline&, const Outline&, const Known&) {}
void amount(const Outline& said, const Outline&, const Known&) { said.amount(); }
void level(const Outline& said, const Outline&, const Known&) { said.amountAt(0, 0); } // 0 is closed to all
void amounts(const Outline& said, const Outline&, const Known&) { said.amounts(); }
void coins(const Outline& said, const Outline& record, const Known&) {
    if (!record.find("replay")) said.amount(); // that pack is a bonus game, and has none
}
void price(const Outline& said, const Outline&, const Known&) {
    const auto& text = said.text();
    // "4.99" passes: four characters, its only point third from the end, the rest digits. ".99" is
    // too short, "10.5" has its point in the wrong place, and "1,000.00" falls to the comma.
    const bool isPrice = text.size() > 3 && text[text.size() - 3] == '.' && std::ranges::count(text, '.') == 1 &&
                         text.find_first_not_of("0123456789.") == text.npos;
    if (!isPrice) said.fail(fmt::format("\"{}\" wants a price like 4.99, not \"{}\"", said.word(), text));
}
void machine(const Outline& said, const Outline&, const Known& known) { said.choice(said.text(), known.machines); }
void product(const Outline& said, const Outline&, const Known& known) { said.choice(said.text(), known.products); }
void rooms(const Outline& said, const Outline&, const Known& known) {
    std::istringstream list(said.text());
    // Each id is looked up as it stands between the commas, blanks included. An empty text gives
    // no ids and so passes, but "a,,b" asks for an empty one in the middle.
    for (std::string id; std::getline(list, id, ',');) said.choice(id, known.rooms);
}
void game(const Outline& said, const Outline&, const Known&) {
    for (auto& name : said.words())
        if (!server::bonusGame(name)) said.fail(fmt::format("there is no bonus game \"{}\"", name));
}
void badge(const Outline& said, const Outline&, const Known&) { said.choice(said.text(), {"popular", "best"}); }

void classicRoom(const Outline& said, const Outline&, const Known&) {
    // As the client has them.
    static const std::vector<std::string> rooms{
        ".bar.SlotRoomViewBAR",        ".bl.SlotRoomViewBL",
        ".bsd.SlotRoomViewBSD",        ".ccc.SlotRoomViewCCC",
        ".coc.SlotRoomViewCarnival",   ".gm.SlotRoomViewGM",
        ".gnomemercy.SlotRoomViewGNM", ".grandetour.SlotRoomViewGrandeTour",
        ".hfb.SlotRoomViewHFB",        ".jb.SlotRoomViewJB",
        ".luckykitty.SlotRoomViewLK",  ".midnightexpresso.SlotRoomViewMidnightExpresso",
        ".mob.SlotRoomViewMOB",        ".rg.SlotRoomViewRG",
        ".rt.SlotRoomViewRT",          ".rw.SlotRoomViewRW",
        ".showdogz.SlotRoomViewSHD",   ".splashdance.SlotRoomViewSplashDance",
        ".tot.SlotRoomViewTOT",        ".tst.SlotRoomViewTST",
        ".wom.SlotRoomViewWOM",        ".SlotRoomView"};
    if (!said.text().empty()) said.choice(said.text(), rooms);
}

struct Member {
    const char* name;
    // With only a name in the braces, a member must be there but may say anything.
    Check check = anything;
    bool mayBeMissing = false;
};

/// All that the records of the lists can say.
const struct {
    const char* list;
    std::vector<Member> members;
} lists[] = {
    {"lobbies_new",
     {{"lobby_type_id"},
      {"display_order", amount},
      {"button_key"},
      {"ribbon", anything, true},
      {"room_list", rooms, true},
      {"is_freeplay_enabled"},
      {"sfs_group_id"},
      {"data", anything, true}}},
    {"coinpacks",
     {{"id", anything, true},
      {"product_id"},
      {"dollar", price},
      {"coins", coins},
      {"free_plays", amount, true},
      {"conversion", amount, true},
      {"description", anything, true},
      {"highlight", badge, true},
      {"selected", anything, true},
      {"instead_of", product, true},
      {"only_in_popup", anything, true},
      {"replay", anything, true}}},
    {"bonus_resell", {{"id", product}}},
    {"classics",
     {{"machine", machine},
      {"unlock_level", level},
      {"room_class", classicRoom, true},
      {"music", anything, true},
      {"bonus_games", anything, true}}},
    {"tournaments",
     {{"machine", machine},
      {"unlock_level", level},
      {"room_display_order", amount, true},
      {"entry_cost", amount},
      {"prizes", amounts},
      {"credits_given", amount},
      {"credits_per_spin", amount},
      {"bet_per_line", amount},
      {"max_users", amount},
      {"time_limit", amount},
      {"time_text", anything, true},
      {"win_rule_text", anything, true}}},
};

/// And what no two of them say.
constexpr std::pair<const char*, const char*> uniqueMembers[] = {
    {"coinpacks", "product_id"}, {"classics", "machine"}, {"tournaments", "machine"}};

void check(const Outline& record, const std::vector<Member>& members, const Known& known) {
    // A member that may be missing goes through `find`, and null skips its check; the others go
    // through `one`, whose result is used without a test. Here `check` is the member's own
    // function, which hides the outer one, so nothing recurses. The whole record goes along
    // because `coins` has to look at a sibling.
    for (auto& [name, check, mayBeMissing] : members)
        if (auto* said = mayBeMissing ? record.find(name) : &record.one(name)) check(*said, record, known);
}

/// The lists may be missing, and so may what stands there once.
std::vector<const Outline*> recordsOf(const Outline& file, const char* list) {
    auto* line = file.find(list);
    return line ? line->each() : std::vector<const Outline*>();
}

/// What stands there once, or by the ids of rooms.
void checkOthers(const Outline& file, const Known& known, const std::vector<Machine>& machines) {
    if (auto* sale = file.find("sale")) check(*sale, {{"hours", amount}, {"every_hours", amount}}, known);
    if (auto* replay = file.find("replay")) check(*replay, {{"product_id", product}, {"games", game}}, known);
    // Nothing is compared here: the lookups only mark these names as read, so that refuseUnread
    // does not trip over them. Another name in `appdata` has to be added here before the settings
    // may contain it.
    if (auto* told = file.find("appdata")) // what the client asks for by these names
        for (auto* name : {"IBUNDLE_ID", "IPUR_PRFX", "photo_service", "fb_feed_levelup", "fb_feed_unlock",
                           "fb_feed_bonus_outro", "fb_feed_freeplay", "fb_feed_tournament", "fb_feed_social"})
            told->find(name);
    // Tiles are records inside a lobby's `data`, which the table lets through with `anything`.
    // Unlike a lobby, a tile must have a `room_list`.
    for (auto* lobby : recordsOf(file, "lobbies_new"))
        for (auto* tile : recordsOf(*lobby, "data"))
            check(*tile, {{"lobby_type_id"}, {"display_order", amount}, {"image_key"}, {"room_list", rooms}}, known);
    for (auto* room : recordsOf(file, "rounds")) {
        room->choice(room->word(), known.rooms);
        auto& game = room->one("game");
        game.choice(game.text(), {"race", "clams"});
        for (auto* round : room->one("social_games").each()) {
            round->one("id");
            auto& view = round->one("social_class_name");
            view.choice(view.text(), {".tot.SocialRoundTOTView", ".splashdance.SocialRoundSplashDance"});
        }
        room->leave({"params", "room_sounds"});
    }
    for (auto* room : recordsOf(file, "classics")) {
        auto* games = room->find("bonus_games");
        // The result is used below without a test against the end. That rests on the lists being
        // checked first, where `machine` refuses an id that is not among these same machines.
        const auto machine = std::ranges::find(machines, room->one("machine").text(), &Machine::id);
        for (auto* bonus : games ? games->each() : std::vector<const Outline*>()) {
            if (std::ranges::find(machine->bonuses, bonus->word(), &Bonus::id) == machine->bonuses.end())
                bonus->fail(fmt::format("{} has no bonus {}", machine->name, bonus->word()));
            bonus->below(); // whose numbers it reads
        }
    }
}

Known namesIn(const Outline& file, const std::vector<Machine>& machines) {
    Known known;
    for (auto& machine : machines) {
        known.machines.push_back(machine.id);
        known.rooms.push_back(machine.id);
        if (machine.highRollerLevel) known.rooms.push_back(machine.highRollerId());
    }
    // A classic room is the machine's id behind an 8, a tournament behind a 7: machine "12" in
    // `classics` makes room "812". The default of `textOf` lets a record without a machine pass
    // here; the checks of its list deal with it.
    for (auto [list, kind] : {std::pair("classics", "8"), std::pair("tournaments", "7")})
        for (auto* room : recordsOf(file, list)) known.rooms.push_back(kind + room->textOf("machine", ""));
    for (auto* pack : recordsOf(file, "coinpacks")) known.products.push_back(pack->textOf("product_id", ""));
    return known;
}
} // namespace

Value readGame(const std::filesystem::path& content, const std::vector<Machine>& machines) {
    // The text is kept because it is read twice, as an outline for the checks and as the value
    // that is returned.
    const auto text = readFile(content / gameFile);
    const auto file = Outline::json(text, gameFile);
    const auto known = namesIn(file, machines);
    for (auto& [list, members] : lists)
        for (auto* record : recordsOf(file, list)) check(*record, members, known);
    for (auto& [list, member] : uniqueMembers)
        if (auto* records = file.find(list)) records->refuseTwice(member);
    checkOthers(file, known, machines);
    // Its pictures are looked at in refuseUnpainted, so here it is only excused from being read.
    file.leave({"device_params"});
    // Comes after the checks, since a member counts as unread until one of them has looked it up.
    file.refuseUnread();
    return parseJson(text, gameFile);
}

void refuseUnpainted(const std::filesystem::path& content, const Value& painted) {
    const auto file = Outline::json(readFile(content / gameFile), gameFile);
    // Null and empty text both mean that no picture is wanted.
    const auto check = [&](const Outline* said) {
        if (said && !said->text().empty() && !painted.has(said->text()))
            said->fail(fmt::format("there is no picture \"{}\"", said->text()));
    };
    const auto checkLobby = [&](const Outline& record) {
        // Lobbies and tiles share this list though they differ in members; `find` gives null for
        // the ones a record lacks.
        for (auto* member : {"button_key", "ribbon", "image_key"}) check(record.find(member));
    };
    for (auto* lobby : recordsOf(file, "lobbies_new")) {
        checkLobby(*lobby);
        for (auto* tile : recordsOf(*lobby, "data")) checkLobby(*tile);
    }
    if (auto* params = file.find("device_params"))
        for (auto* list : {"lobby_assets_data", "gamble_assets_data"})
            for (auto* said : recordsOf(*params, list)) check(said);
}

const Value& entryOf(const Value& list, const Machine& machine) {
    // The result is a reference, so a miss needs something that outlives the call. A hit points
    // into `list`, which the caller must keep. The first match wins; in `classics` and
    // `tournaments` readGame refuses a second.
    static const Value none;
    auto& all = list.items();
    auto found = std::ranges::find_if(all, [&](auto& one) { return text(one["machine"]) == machine.id; });
    return found == all.end() ? none : *found;
}

} // namespace zumo::packer
