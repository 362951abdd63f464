/*
 * Turns machines, the jobs' notes and the game data into the JSON files for the client and the
 * game server. For each layout, writeSettings builds a document for each machine with
 * roomSettings, lets addRounds and addClassic extend it, writes it, and gathers the rooms in that
 * layout's game settings. The server's files follow, one set for all layouts. Client configs go
 * through one lambda that chains their content into a digest, so startup.json, which carries the
 * digest, has to be written after them. bonusGames and writeSettings count message ids separately
 * and have to stay in step.
 */
#include "content/packer/Settings.h"

#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/Friends.h"
#include "content/packer/GameFile.h"
#include "content/packer/ServerMachine.h"
#include "runtime/core/Json.h"

#include <cctype>
#include <numeric>

namespace zumo::packer {

namespace {
constexpr int highRollerLobby = 5, classicLobby = 7; ///< the `lobby_type_id`

/// Of the machines that have lines.
const ReelArea reels(3);

const char* const lineColours[] = {"0xFF3B5C", "0x35D0FF", "0xFFD12E", "0x58E06B", "0xFF7AE0",
                                   "0xFF9838", "0x9A7BFF", "0x2EE6C5", "0xF8F8FF", "0xC6F03A"};

/// Where the lines' markers stand at one side of the reels: beside the row that the line has there, as far as all of
/// them find room.
std::vector<double> markers(bool right) {
    // Lines are sorted by their path as seen from this side and then spread evenly over the height
    // of the reels, so no two markers share a height and neighbours begin in nearby rows.
    const auto& rows = paylines();
    // The path starts with the reel next to the markers. For the right side it is reversed, so
    // that the last reel decides first and the reels further in only break ties.
    const auto from = [&](std::size_t line) {
        auto path = rows[line];
        if (right) std::reverse(path.begin(), path.end());
        return path;
    };
    std::vector<std::size_t> order(rows.size());
    std::iota(order.begin(), order.end(), 0);
    // Afterwards order[place] is the line that stands at that place from the top. Lines with equal
    // paths would keep the order of their numbers.
    std::stable_sort(order.begin(), order.end(), [&](auto a, auto b) { return from(a) < from(b); });
    // This is indexed by line, not by place, so that lines() can look up a marker directly. With
    // four lines, the places are at 1/8, 3/8, 5/8 and 7/8 of the height.
    std::vector<double> heights(rows.size());
    for (std::size_t place = 0; place < order.size(); ++place)
        heights[order[place]] =
            reelsY + reelsHeight * (static_cast<double>(place) + 0.5) / static_cast<double>(rows.size());
    return heights;
}

/// Lines begin and end beside the reels, each at the marker with its number, and run a little apart from each other.
Value lines() {
    auto list = Value::record();
    const auto& rows = paylines();
    const auto left = markers(false), right = markers(true);
    for (std::size_t n = 0; n < rows.size(); ++n) {
        const double apart = static_cast<double>(n % 7) * 7 - 21;
        // A line has two points more than there are reels: the markers, 14 outside the reels at
        // either side. These don't get the offset, as their heights already differ.
        auto points = Value::list({Value::record({{"x", reels.x - 14}, {"y", left[n]}})});
        // Each point is in the middle of its reel. Row 1, for example, gives 1.5 cells below the
        // top of the reels, and then the line's own offset.
        for (int reel = 0; reel < reelCount; ++reel)
            points.push(
                Value::record({{"x", reels.reelX(reel) + reels.cell / 2},
                               {"y", reelsY + reels.cell * (rows[n][static_cast<std::size_t>(reel)] + 0.5) + apart}}));
        points.push(Value::record({{"x", reels.x + reels.width + 14}, {"y", right[n]}}));
        const auto number = fmt::format("{}", n + 1);
        list.set(number,
                 Value::record({{"payline_number", number},
                                {"orientation", "L"},
                                {"payline_color", lineColour(n)},
                                {"reelwise_positions", Value::list(std::vector<Value>(rows[n].begin(), rows[n].end()))},
                                {"reelwise_coordinates", points}}));
    }
    return list;
}

/// The same in classic rooms, which know a line by its key. Every other one has its marker at the right.
Value classicLines() {
    // Edits what lines() returns, so the keys built here have to be the same numbers from 1 as
    // there. Colours and coordinates stay as they are.
    auto list = lines();
    const auto& rows = paylines();
    for (std::size_t n = 0; n < rows.size(); ++n) {
        auto& line = list.edit(fmt::format("{}", n + 1));
        line.erase("payline_number");
        line.set("orientation", n % 2 ? "R" : "L");
    }
    return list;
}

// Each bonus game takes two numbers from here on, its name and then its description: the first
// game has 3 and 4, the second 5 and 6. A different count here or in one of the two loops would
// show wrong texts.
constexpr int bonusMessages = 3; ///< the first two are the machine's own name and description
std::string messageId(const Machine& machine, int which) { return fmt::format("M_{}{}", machine.id, which); }
std::string highRollerNameId(const Machine& machine) { return fmt::format("M_{}1", machine.highRollerId()); }

/// Settings hold texts only: what has parts is written as JSON in a text.
Value asText(const Value& value) {
    return value.isRecord() || value.isList() ? Value(toJson(value)) : Value(text(value));
}

// Works on the top level only: where both have a key, the value of `from` replaces the other one
// whole, even if both are records. The order of merges therefore decides who wins.
void merge(Value& into, const Value& from) {
    for (auto& [key, value] : from.members()) into.set(key, value);
}

/// The client asks for these by the bonus id, also where it knows the classes by itself.
Value bonusGames(const Machine& machine, const Value& art, const Value& data) {
    auto games = Value::record();
    int message = bonusMessages;
    for (auto& bonus : machine.bonuses) {
        auto assets = Value::record({{"popup_asset_id", fmt::format("{}_bonus_{}", machine.id, bonus.id)},
                                     {"bg_asset_id", machine.id + "_place"}});
        // Comes after the defaults, so what was painted for this bonus game can replace its popup
        // or its background.
        merge(assets, art[bonus.id]);
        games.set(bonus.id, Value::record({{"id", bonus.id},
                                           {"bonus_class_name", bonus.view},
                                           {"name_id", messageId(machine, message)},
                                           {"description_id", messageId(machine, message + 1)},
                                           {"data", data.has(bonus.id) ? data[bonus.id] : Value::record()},
                                           {"assets", assets},
                                           {"type", "packed"}}));
        message += 2;
    }
    return games;
}

/// Adds what the classic form of a room wants. Both have one file, and the newer one doesn't look there.
void addClassic(Value& settings, const Machine& machine, const Value& classic) {
    // A machine without a classic form keeps its document unchanged.
    if (classic.isMissing()) return;
    settings.set("room_class", classic["room_class"]);
    auto& assets = settings.edit("room_assets");
    if (!machine.ways) assets.set("paylines", classicLines());
    // The machine's music, by the name that it has there.
    auto sounds = assets["sounds"].clone();
    // New entries go into the clone, so the list that is being walked doesn't grow meanwhile. The
    // added sound has the classic id but the same asset as the machine's sound 1, so one recording
    // answers to both names.
    for (auto& sound : assets["sounds"].items())
        if (classic.has("music") && text(sound["id"]) == roomSound(machine, 1))
            sounds.push(Value::record({{"id", classic["music"]}, {"asset_id", sound["asset_id"]}}));
    assets.set("sounds", sounds);
}

/// What the players of the room play together now and then. `art` has the names and places that its painter has left.
void addRounds(Value& room, const Value& rounds, const Value& art) {
    if (rounds.isMissing()) return;
    // Rounds are merged over what the room has already, so their sounds and params win where the
    // names are equal.
    merge(room.edit("room_sounds"), rounds["room_sounds"]);
    auto& assets = room.edit("room_assets");
    merge(assets.edit("room_params"), rounds["params"]);
    // Only the first game of the entry is used, and writeSettings gives the server the id of that
    // same one. It is cloned because the entry serves several layouts, while the art set below
    // belongs to one.
    auto game = rounds["social_games"][0].clone();
    // Assets that the game brings itself take precedence over the painted ones. Either way they
    // end up as JSON in a text.
    const auto own = game["assets_json"];
    game.set("assets_json", toJson(own.isMissing() ? art : own));
    assets.set("social_games", Value::record({{text(game["id"]), game}}));
}

// Builds the document in layers: defaults that hold for all machines first, then the notes over
// them. `notes` has to contain the shared sounds of the machine already, which writeSettings
// merges in beforehand.
Value roomSettings(const Machine& machine, const Value& notes, const Layout& layout) {
    // Hides the constant of the same name above, which is for three rows. This machine may have
    // another number of them, and its cells and play area depend on that.
    const ReelArea reels(machine.rows);
    // The rectangle is x, y, width and height, multiplied by the scale because the client wants it
    // in the layout's own pixels: a width of 900 becomes 450 at scale 0.5. The other values are
    // names of assets.
    auto params = Value::record({
        {"playarea_rect", fmt::format("{},{},{},{}", reels.x * layout.scale, reelsY * layout.scale,
                                      reels.width * layout.scale, reelsHeight * layout.scale)},
        {"room_bg_ids", "room_bg_top,room_bg_right,room_bg_bottom,room_bg_left"},
        {"room_title", "room_title"},
        {"machine_bg_tile", "machine_bg_tile"},
        {"machine_border", "machine_border"},
        {"room_btns_bet", "room_btns_bet"},
        {"room_btns_lines", "room_btns_lines"},
        {"room_btns_totalBet", "room_btns_totalBet"},
        {"room_btns_reward", "room_btns_reward"},
    });
    // Bonus rooms reuse the tile and border of the ordinary room under further names. Notes merged
    // below can still give them their own.
    if (!machine.bonuses.empty())
        merge(params, Value::record({{"bonus_room_bg_ids", "bonus_room_bg_top,bonus_room_bg_right,bonus_room_bg_bottom,"
                                                           "bonus_room_bg_left"},
                                     {"room_bns_bg", "bonus_room_bg_top,bonus_room_bg_right,bonus_room_bg_bottom,"
                                                     "bonus_room_bg_left"},
                                     {"bonus_machine_bg_tile", "machine_bg_tile"},
                                     {"bonus_machine_border", "machine_border"},
                                     {"machine_bns_bg_tile", "machine_bg_tile"},
                                     {"machine_bns_border", "machine_border"},
                                     {"bonus_spin_bg", "bonus_spin_bg"},
                                     {"room_meter", "room_meter"},
                                     {"bone", "bone"}}));
    merge(params, notes["params"]);
    auto symbols = Value::record(), paytable = Value::record();
    auto flashing = Value::list(), everyRow = Value::list();
    for (int row = 0; row < machine.rows; ++row) everyRow.push(row);
    for (auto& symbol : machine.symbols) {
        const auto rigFile = [&](const std::string& rig) {
            return fmt::format("assets/{}/rigs/{}.json", layout.name, rig);
        };
        // What it plays on one cell, then on whole reels, with the pictures that it has there.
        auto rigs = rigFile(rigOf(symbol.moves, machine.rows)), folders = rigFolder(symbol);
        // Both texts are lists separated by commas that belong together by position: the second
        // rig plays with the pictures of the second folder. Whatever is added to one needs its
        // counterpart in the other.
        for (auto& part : symbol.largeParts()) {
            rigs += "," + rigFile(largeRig(part.reels));
            folders += fmt::format(",symbol_{}_{}", symbol.name, part.name);
        }
        // The cast is needed because std::toupper is undefined for negative values, which a plain
        // char can have.
        auto described = symbol.name; // begins a sentence
        described[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(described[0])));
        // Bonus and quickpay symbols share the machine's sound 6, a wild has 5 and all others 4.
        // For machine 101 a wild therefore gets S_10105.
        symbols.set(symbol.id,
                    Value::record({{"type", symbol.typeName()},
                                   {"is_global", "0"},
                                   {"symbol_image_id", "symbol_" + symbol.name},
                                   {"animation_config_path", rigs},
                                   {"animation_folder_path", folders},
                                   {"sound_id", roomSound(machine, symbol.type == Symbol::Type::bonus ||
                                                                           symbol.type == Symbol::Type::quickpay
                                                                       ? 6
                                                                   : symbol.type == Symbol::Type::wild ? 5
                                                                                                       : 4)},
                                   {"description", described}}));
        // `pays` is indexed by the count itself, so it needs an entry for reelCount. Counts that
        // pay nothing are left out, and a single symbol is not looked at. A symbol with id 3 that
        // pays 50 for four gives the key 3_4 with multiplier 50.
        for (int count = reelCount; count > 1; --count)
            if (const int pays = symbol.pays[static_cast<std::size_t>(count)])
                paytable.set(fmt::format("{}_{}", symbol.id, count),
                             Value::record({{"symbol_id", symbol.id}, {"symbol_count", count}, {"multiplier", pays}}));
        // These may flash on each of the five reels and in each row of this machine, so with three
        // rows `pos` is 0, 1, 2.
        if (symbol.type == Symbol::Type::bonus || symbol.type == Symbol::Type::quickpay)
            flashing.push(
                Value::record({{"id", symbol.id}, {"reels", Value::list({0, 1, 2, 3, 4})}, {"pos", everyRow}}));
    }
    // Written as a text because params hold texts only. It is set after the notes were merged, so
    // they can't replace it.
    params.set("flash_symbols", toJson(Value::record({{"symbols", flashing}})));

    auto sounds = Value::record({{"bg_loop", roomSound(machine, 1)},
                                 {"btn_click", "S_16"},
                                 {"spin_click_sound", "S_17"},
                                 {"coin_loop", "S_18"},
                                 {"win_2", roomSound(machine, 6)},
                                 {"bonus_intro", "S_330"},
                                 {"bonus_bg_loop", "S_329"},
                                 {"bonus_outro", "S_331"},
                                 {"bone_highlight", "S_333"},
                                 {"paw", "S_499"},
                                 {"reel_cascade", "S_334"},
                                 {"column_wild", "S_335"},
                                 {"reelWheel", "S_336"},
                                 {"bet_up", "S_19"},
                                 {"bet_down", "S_20"}});
    // Gives S_21 to S_25 for reels 1 to 5.
    for (int n = 1; n <= reelCount; ++n) sounds.set(fmt::format("reel_spin_{}", n), fmt::format("S_{}", 20 + n));
    // The five stop sounds S_31 to S_35 repeat after the fifth reel: reel 6 has S_31 again and
    // reel 9 has S_34.
    for (int n = 0; n < 9; ++n) // some bonus games have so many reels
        sounds.set(fmt::format("reel_stop_{}", n + 1), fmt::format("S_{}", 31 + n % reelCount));
    // Where symbols fall it is that of one that has found its place.
    if (machine.rules["name"].asText() == "cascades") sounds.set("reel_spin_1", "S_31");
    // Has to follow all the defaults, also the one for cascades, so that a machine's own sounds
    // win.
    merge(sounds, notes["room_sounds"]);
    // The bet multiplier is the number of ways where a machine has them, else the number of lines.
    // addClassic replaces `room_class` later for machines with a classic form.
    return Value::record(
        {{"room_assets", Value::record({{"room_params", params},
                                        {"symbols", symbols},
                                        {"assets", notes["assets"]},
                                        {"sounds", notes["sounds"]},
                                        {"spritesheet", notes["spritesheet"]},
                                        {"animations", notes["animations"]},
                                        {"bonus_games", bonusGames(machine, notes["bonuses"], notes["bonus_data"])}})},
         {"paytable", paytable},
         {"room_sounds", sounds},
         {"payline_templates", Value::record({{lineTemplate, lines()}})},
         {"total_bet_multiplier", machine.ways ? machine.ways : static_cast<int>(paylines().size())},
         {"room_class", ""}});
}

} // namespace

const char* lineColour(std::size_t line) { return lineColours[line % std::size(lineColours)]; }

// Two digits keep ids of different machines apart: without them, number 11 of machine 10 and
// number 1 of machine 101 would both be S_1011. This holds for numbers below 100.
std::string roomSound(const Machine& machine, int number) { return fmt::format("S_{}{:02}", machine.id, number); }

// `notes` needs an entry for each machine under "<layout>/machine/", "shared/machine/" and
// "shared/returns/", followed by its key. The lookups use at(), so a missing one throws, possibly
// after some files have been written.
void writeSettings(Workshop& workshop, const std::vector<Machine>& machines, const std::map<std::string, Value>& notes,
                   const std::vector<Layout>& layouts) {
    const auto read = [&](const char* name) {
        return parseJson(readFile(workshop.content() / "settings" / name), fmt::format("settings/{}", name));
    };
    const auto game = readGame(workshop.content(), machines);
    auto messages = read("messages.json");
    for (auto& machine : machines) {
        messages.set(messageId(machine, 1), machine.name);
        messages.set(messageId(machine, 2), machine.description);
        // Friends read where somebody plays: this door may be locked for them when the other is open.
        if (machine.highRollerLevel) messages.set(highRollerNameId(machine), machine.name + " (High Roller)");
        // Counts exactly as bonusGames does, which puts the ids of these texts into the room
        // settings.
        int message = bonusMessages;
        for (auto& bonus : machine.bonuses) {
            messages.set(messageId(machine, message++), bonus.name);
            messages.set(messageId(machine, message++), bonus.description);
        }
    }
    const Society society(workshop.content());
    const auto gifts = society.gifts(messages);
    std::string version;
    // Each digest includes the one before it, so a change in any config, or in their order,
    // changes the final version. The path returned lacks the "content/" of the place where the
    // file is written, and goes into other documents as the address.
    const auto config = [&](const std::string& path, const Value& value) {
        const auto json = toJson(value);
        version = digest(version + json);
        workshop.write("content/" + path, json);
        return path;
    };

    const auto isOf = [](const Value& lobby, int type) { return looselyEqual(lobby["lobby_type_id"], type); };
    // Without such a lobby the client gets no classic rooms, though the server's tables for them
    // are still written below.
    const bool hasClassicLobby =
        std::ranges::any_of(game["lobbies_new"].items(), [&](auto& lobby) { return isOf(lobby, classicLobby); });
    auto settingsUrls = Value::record();
    for (auto& layout : layouts) {
        auto assets = Value::record(), sheets = Value::record(), animations = Value::record();
        auto sounds = Value::list();
        auto params = Value::record();
        // The slash keeps a layout from taking the notes of another one whose name merely begins
        // the same way.
        const std::string prefix = std::string(layout.name) + "/";
        for (auto& [name, left] : notes) {
            if (!name.starts_with(prefix) && !name.starts_with("shared/")) continue;
            // What belongs to one machine is put into its own room settings instead, and doesn't
            // burden the start of the game.
            if (name.find("/machine/") != name.npos) continue;
            // The map is sorted by name, so where two jobs use the same key the one with the later
            // name wins.
            merge(assets, left["assets"]), merge(sheets, left["spritesheet"]), merge(animations, left["animations"]);
            for (auto& sound : left["sounds"].items()) sounds.push(sound);
            // An animation can be asked for by its own name; settings may give it others.
            for (auto& [id, entry] : left["animations"].members()) params.set(id, id);
            // Comes after the animations' own names, so that the params of the same job can point
            // a name elsewhere.
            merge(params, left["params"]);
        }
        // Checks the names while they are only those from the notes, before the game's own device
        // params join them.
        refuseUnpainted(workshop.content(), params);
        // These are set last and so override what the jobs left.
        for (auto& [key, value] : game["device_params"].members()) params.set(key, asText(value));

        auto rooms = Value::record();
        std::string roomList, highRollerList, classicList;
        // Puts a comma before each id but the first, as in "101,102".
        const auto append = [](std::string& list, const std::string& id) { list += (list.empty() ? "" : ",") + id; };
        for (auto& machine : machines) {
            // A clone, because the notes are read only and the shared part is merged into it here.
            // roomSettings and asset() below both rely on that merge being done.
            auto left = notes.at(prefix + "machine/" + machine.key).clone();
            const auto& heard = notes.at("shared/machine/" + machine.key);
            for (auto* part : {"assets", "params", "room_sounds"}) merge(left.edit(part), heard[part]);
            // Sounds are a list and have no keys to merge by, so the shared list takes the place
            // of any that the layout's notes had.
            left.edit("sounds") = heard["sounds"];
            // Does two things: it returns an id such as 101_lobby and also copies that asset into
            // the layout's common assets. Asking twice, as for the icon, just sets the same entry
            // again.
            const auto asset = [&](const char* what) {
                auto id = fmt::format("{}_{}", machine.id, what);
                assets.set(id,
                           left["assets"][id]); // the lobby and the loading screen need it before the room's settings
                return id;
            };
            // The document has to be complete before `room` is built, because config() writes it
            // at once.
            auto document = roomSettings(machine, left, layout);
            addRounds(document, game["rounds"][machine.id], left["round_art"]);
            const auto& classic = entryOf(game["classics"], machine);
            addClassic(document, machine, classic);
            // The other forms of the machine below are clones of this record. They keep its
            // config_url, and so share one settings file, unless it is replaced.
            auto room = Value::record(
                {{"id", machine.id},
                 {"config_url", config(fmt::format("config/{}/rooms/{}.json", layout.name, machine.id), document)},
                 {"is_new_code", "1"},
                 {"room_identifier", machine.identifier},
                 {"is_spin_through_sfs", machine.spinsThroughSocket ? "1" : "0"},
                 {"sfs_group_id", machine.id},
                 {"name_id", messageId(machine, 1)},
                 {"description_id", messageId(machine, 2)},
                 {"unlock_level", fmt::format("{}", machine.unlockLevel)},
                 {"room_display_order", fmt::format("{}", machine.order)},
                 {"lobby_image_id", asset("lobby")},
                 {"loader_icon_id", asset("loader")},
                 {"room_icon_id", asset("icon")},
                 {"freeplay_icon_id", asset("icon")},
                 {"paytable", asset("paytable")}});
            rooms.set(machine.id, room);
            // A hidden machine is still among the rooms and can be opened by id, but it isn't in
            // the list for the lobbies.
            if (!machine.isHidden) append(roomList, machine.id);
            if (auto& tournament = entryOf(game["tournaments"], machine); !tournament.isMissing()) {
                auto contest = room.clone();
                // Members of the tournament entry override those of the room. "machine" is dropped
                // again afterwards, as it is no property of a room.
                for (auto& [key, value] : tournament.members()) contest.set(key, value);
                contest.erase("machine");
                // Set after the entry's members, so that they can't change the id. For machine 101
                // it is 7101, the same as in the name of the server's file.
                contest.set("id", tournamentId(machine));
                contest.set("sfs_group_id", tournamentId(machine));
                rooms.set(tournamentId(machine), contest);
            }
            // Players hear of them once there is a lobby for them.
            if (hasClassicLobby && !classic.isMissing()) {
                auto old = room.clone();
                old.set("id", classicId(machine));
                old.set("sfs_group_id", classicId(machine));
                old.set("is_new_code", "0");
                old.set("unlock_level", text(classic["unlock_level"]));
                if (auto& rounds = game["rounds"][classicId(machine)]; !rounds.isMissing()) {
                    // Only a classic room with rounds of its own needs a separate file. Working on
                    // a clone keeps these rounds out of the document that the other rooms share.
                    auto own = document.clone();
                    addRounds(own, rounds, left["round_art"]);
                    old.set("config_url",
                            config(fmt::format("config/{}/rooms/{}.json", layout.name, classicId(machine)), own));
                }
                rooms.set(classicId(machine), old);
                // Unlike the other two lists, this one also takes hidden machines.
                append(classicList, classicId(machine));
            }
            // Level 0 means that there is no table for high bets. Anything added to the loop below
            // this line is skipped for such machines.
            if (!machine.highRollerLevel) continue;
            auto table = room.clone();
            table.set("id", machine.highRollerId());
            table.set("sfs_group_id", machine.highRollerId());
            table.set("name_id", highRollerNameId(machine));
            table.set("unlock_level", fmt::format("{}", machine.highRollerLevel));
            // Only the lobby and room pictures differ. The loader, the free play icon and the pay
            // table stay those of the ordinary room.
            table.set("lobby_image_id", asset("lobby_high"));
            table.set("room_icon_id", asset("icon_high"));
            rooms.set(machine.highRollerId(), table);
            if (!machine.isHidden) append(highRollerList, machine.highRollerId());
        }
        // Has to wait until the loop over the machines has filled the three lists. Each layout
        // fills in its own clone, as `game` is shared by all.
        auto lobbies = game["lobbies_new"].clone();
        for (std::size_t i = 0; i < lobbies.size(); ++i)
            if (lobbies[i]["room_list"].asText().empty() && !lobbies[i].has("data"))
                lobbies.edit(i).set("room_list", isOf(lobbies[i], highRollerLobby) ? highRollerList
                                                 : isOf(lobbies[i], classicLobby)  ? classicList
                                                                                   : roomList);

        // Sizes are rounded to whole pixels: scale 0.8 gives 1024 by 640.
        auto settings = Value::record(
            {{"device", Value::record({{"width", std::lround(1280 * layout.scale)},
                                       {"height", std::lround(800 * layout.scale)}})},
             {"rooms", rooms},
             {"lobbies_new", lobbies},
             {"plaques", Value::list({Value::record({{"plaque_name", "generic"}, {"asset_id", "dialogs"}})})}});
        for (auto key : {"appdata", "coinpacks", "bonus_resell"}) settings.set(key, game[key]);
        settings.set("gifts", gifts);
        settings.set("assets_pre_load",
                     Value::record({{"device_params", params}, {"spritesheet", sheets}, {"animations", animations}}));
        // Nothing is loaded later, but the three parts are present as empty records.
        settings.set("assets_lazy_load", Value::record({{"device_params", Value::record()},
                                                        {"spritesheet", Value::record()},
                                                        {"animations", Value::record()}}));
        settings.set("sounds", sounds);
        settings.set("assets", assets);
        // Written after the rooms, because it contains their addresses.
        settingsUrls.set(layout.name, config(fmt::format("config/{}/game_settings.json", layout.name), settings));
    }
    // One file serves all layouts. Like the settings, it counts towards the version.
    const auto messageUrl = config("config/messages.json", messages);

    for (auto& machine : machines) {
        auto file = serverMachine(machine);
        // Has to come before the tables below, which are derived from `file` and are to start from
        // these measured values too.
        merge(file, notes.at("shared/returns/" + machine.key)["returns"]);
        // What the server must know of the rounds in this room.
        const auto withRounds = [&](Value table) {
            // Looks rounds up by the id of the table itself, so a classic table finds those of its
            // classic room and not those of the machine.
            if (auto& rounds = game["rounds"][text(table["id"])]; !rounds.isMissing())
                table.set("rounds", Value::record({{"game", rounds["game"]}, {"id", rounds["social_games"][0]["id"]}}));
            return toJson(table);
        };
        // The rounds go into a clone, so that the other tables are made from `file` without them.
        workshop.write("gameserver/machines/" + machine.id + ".json", withRounds(file.clone()));
        if (auto& tournament = entryOf(game["tournaments"], machine); !tournament.isMissing()) {
            auto table = tournamentTable(machine, file, tournament);
            table.set("name_id", messageId(machine, 1)); // the player's history names it
            workshop.write("gameserver/machines/" + tournamentId(machine) + ".json", toJson(table));
        }
        if (auto& classic = entryOf(game["classics"], machine); !classic.isMissing())
            workshop.write("gameserver/machines/" + classicId(machine) + ".json",
                           withRounds(classicTable(machine, file, classic)));
        if (machine.highRollerLevel)
            workshop.write("gameserver/machines/" + machine.highRollerId() + ".json",
                           toJson(highRollerTable(machine, file)));
    }
    workshop.write("application/deployment.json", toJson(read("deployment.json"), true));
    // Goes one level deep and keeps just the file names, so pages are not sorted into directories.
    for (auto& page : fs::directory_iterator(workshop.content() / "pages"))
        workshop.write("content/pages/" + page.path().filename().string(), readFile(page.path()));
    // The same gifts as in the client's settings, so that both sides agree on them.
    workshop.write("gameserver/friends.json", toJson(society.forServer(gifts)));
    workshop.write(
        "gameserver/store.json",
        toJson(Value::record({{"coinpacks", game["coinpacks"]}, {"sale", game["sale"]}, {"replay", game["replay"]}})));
    // Has to stay behind the last call of config(), or the version would miss what follows. Eight
    // characters of the digest are enough to tell one set of files from another.
    workshop.write("gameserver/startup.json", toJson(Value::record({{"config_version", version.substr(0, 8)},
                                                                    {"message_url", messageUrl},
                                                                    {"gamesettings_url", settingsUrls}}),
                                                     true));
}

} // namespace zumo::packer
