/*
 * Plays the game on a copy of the pack whose settings, rooms and one machine are rewritten in the
 * described words alone, and checks that machines, backgrounds, rigs and rounds still work.
 * DescribedPack writes the copy and removes it at the end; PlayedGame runs on it. A test fixes
 * through next what the coming spin or round brings, acts by clicks and waits with until. What the
 * expectations name, such as pictures and sounds, is largely set by the describe functions, so a
 * change there has to be followed in the tests.
 */
#include "rules/ClassicRoom.h"
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusGame.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/freespinmeter/FreeSpinMeter.h"
#include "slots/machines/scenery/Horses.h"
#include "slots/machines/tapping/TappingMachine.h"
#include "slots/room/RoomView.h"
#include "slots/rounds/RoundPopups.h"
#include "slots/rounds/SocialRound.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

using Names = std::vector<std::string_view>;

/// What only our own pack says, for art that others needn't have.
const Names ownParams{"fan_page_swf",     "hud_level_word",       "tournament_bar",
                      "tournament_board", "tournament_board_row", "tournament_plate"},
    ownRoomParams{"horse_bonus_anim", "shield_panel"},
    ownRoomSounds{"column_wild", "reel_cascade", "bonus_4", "social_after"};
/// Parameters that name animations. Where others use these names, they needn't be parameters themselves.
const Names naming{"lobby_assets_data", "gamble_assets_data"};

void erase(Value& record, const Names& keys) {
    for (auto key : keys) record.erase(key);
}

void write(const std::filesystem::path& path, const Value& value) {
    // Opening the file as it is would empty the pack's own, since both names lead to the same
    // data. Removing the name first gives the copy a file of its own.
    std::filesystem::remove(path); // a link to that of the pack
    std::ofstream(path) << toJson(value);
}

// Takes out of the settings what others don't write and turns the assets from a record by id into
// a plain list.
void describe(Value& settings) {
    auto& params = settings.edit("assets_pre_load").edit("device_params");
    erase(params, ownParams);
    for (auto list : naming) {
        // Each list is a JSON text whose values are the names of further parameters. Those
        // parameters go; the list itself stays, so the names must do without them.
        const auto names = parseJson(text(params[list]));
        for (auto& [key, name] : names.members()) params.erase(text(name));
    }
    // Runs over a clone because the rooms themselves are edited in the loop.
    const auto rooms = settings["rooms"].clone();
    for (auto& [id, room] : rooms.members())
        if (text(room["room_identifier"]) == "house") settings.edit("rooms").edit(id).erase("room_identifier");
    auto assets = Value::list();
    for (auto& [id, asset] : settings["assets"].members()) assets.push(asset);
    settings.set("assets", assets);
}

void describeRoom(Value& room) {
    erase(room.edit("room_assets").edit("room_params"), ownRoomParams);
    erase(room.edit("room_sounds"), ownRoomSounds);
    room.edit("room_sounds").set("bonus_bg_loop", "S_18"); // theirs, where the game has none of its own
}

/// What only some rooms say, in the described words.
void describeArt(const std::string& id, Value& room) {
    auto& assets = room.edit("room_assets");
    // From a room to its bonus game and that game's art: room 229 gives game 37 four pieces under
    // bgData. The empty record of 213 adds nothing, so its free spins have to make do with the
    // room's own background.
    const std::map<std::string_view, std::pair<const char*, const char*>> backgrounds{
        {"211", {"19", R"({"anims": {"bg": {"id": "211_lobby", "x": "0", "y": "0", "scale": "1"}}})"}},
        {"229", {"37", R"({"bgData": [{"id": "bonus_room_bg_top", "scale": "1.5"}, {"id": "bonus_room_bg_right"},
                                      {"id": "bonus_room_bg_bottom"}, {"id": "bonus_room_bg_left"}]})"}},
        {"213", {"21", "{}"}}};
    if (auto found = backgrounds.find(id); found != backgrounds.end()) {
        erase(assets.edit("room_params"), {"bonus_room_bg_ids", "room_bns_bg"});
        auto& [game, told] = found->second;
        const auto words = parseJson(told);
        for (auto& [key, value] : words.members()) assets.edit("bonus_games").edit(game).edit("assets").set(key, value);
    }
    // Moves these two rooms from one pair of keys to the other, with pictures that the free spins
    // test expects by name on tiles and borders.
    if (id == "214" || id == "216") {
        auto& params = assets.edit("room_params");
        erase(params, {"machine_bns_bg_tile", "machine_bns_border"});
        params.set("bonus_machine_bg_tile", "bonus_room_bg_left");
        params.set("bonus_machine_border", "bonus_room_bg_top");
    }
    // Loses both pairs, so the free spins fall back on the room's machine_bg_tile and
    // machine_border.
    if (id == "213")
        erase(assets.edit("room_params"),
              {"machine_bns_bg_tile", "machine_bns_border", "bonus_machine_bg_tile", "bonus_machine_border"});
    // Borrows a picture that every test can look up; the machines test counts it once in the
    // meter.
    if (id == "217") assets.edit("room_params").set("meter_spinsEarned", "room_bg_left");
    if (id == "101") assets.erase("paylines");
    // Names a rig for the horse, where the rigs test expects one running animation.
    if (id == "220") assets.edit("room_params").set("horse_anim", "rig_greet");
    if (id == "209") {
        // No picture of its own shows it on a whole reel, but its rig does.
        auto& wild = assets.edit("symbols").edit("20901");
        // The wild borrows the picture of symbol 20903, so what covers a whole reel must come from
        // the rig named below.
        wild.set("symbol_image_id", assets["symbols"]["20903"]["symbol_image_id"]);
        wild.set("animation_config_path", "assets/androidp1/rigs/knock.json");
        wild.set("animation_folder_path", "");
    }
}

/// The pack as others would write it who know the described keys alone.
class DescribedPack {
public:
    DescribedPack() {
        namespace fs = std::filesystem;
        // Links instead of copies make this quick and small. They need both folders on the same
        // file system.
        fs::copy(tests::pack, described, fs::copy_options::recursive | fs::copy_options::create_hard_links);
        const auto config = described / "content/config/androidp1";
        auto settings = readJsonFile(config / "game_settings.json");
        describe(settings);
        write(config / "game_settings.json", settings);
        // The names are gathered first, because write removes and creates files in this folder,
        // and a directory iterator needn't cope with that.
        for (auto& file : std::vector<fs::path>(fs::directory_iterator(config / "rooms"), {})) {
            auto room = readJsonFile(file);
            describeRoom(room);
            // The file's name without its ending is the room's id, by which describeArt chooses.
            describeArt(file.stem(), room);
            write(file, room);
        }
        const auto machine = described / "gameserver/machines/8101.json";
        auto rules = readJsonFile(machine);
        // Appends the first five lines once more, so the rules of 8101 have five lines more than
        // in the pack. The test of the lines expects 25 there.
        for (int more = 0; more < 5; ++more) rules.edit("lines").push(rules["lines"][more]);
        write(machine, rules);
    }
    // Removes the links and the rewritten files; the pack keeps its own names for the linked data.
    ~DescribedPack() { std::filesystem::remove_all(described); }

    /// Beside the pack, so that links do for all other files.
    const std::filesystem::path described = tests::pack.parent_path() / fmt::format("described-{}", getpid());
};

// The order of the bases matters: DescribedPack is built before PlayedGame opens the copy, and
// destroyed after the game that reads it.
class DescribedPackTest : public testing::Test, DescribedPack, protected PlayedGame {
protected:
    DescribedPackTest() : PlayedGame(described) {
        logIn();
        next(R"({"players": {"level": 90, "coins": 90000000}})");
        program.setFrameRate(20);
        // An error event fails whichever test is running, even one that doesn't look for errors.
        bus().addListener(ApplicationEvent::HANDLE_ERROR, game.get(),
                          [](Event& event) { ADD_FAILURE() << dynamic_cast<ErrorEvent&>(event).message; });
    }
    // Classic rooms spin by another call, and what is given to next has to name the call it is
    // meant for.
    const char* spinCall() { return isClassicRoom(get<SlotRoom>()->entry()) ? "Game.spin" : "Game.machineSpin"; }
    // Null while no such button is on the stage, so that a test can poll for it.
    Animation* playButton() {
        auto buttons = all<Animation>();
        auto found = std::ranges::find(buttons, "btn_play", &Animation::id);
        return found == buttons.end() ? nullptr : *found;
    }
    // Doubled braces are fmt's way to write single ones. For bonus 18 in room 209 this gives
    // {"call": "Game.machineSpin", "bonus": "18", "spins": 2}. Returns as soon as the spin is
    // started.
    void beginBonus(const char* bonus) {
        next(fmt::format(R"({{"call": "{}", "bonus": "{}", "spins": 2}})", spinCall(), bonus));
        press(Console::spin);
    }
    // Clicks at every poll before it looks at the condition: on symbols that wait to be tapped and
    // at two heights in the middle, where buttons may be. Bonus games thereby get on without the
    // test knowing their steps.
    void playOnUntil(std::string_view what, const std::function<bool()>& condition) {
        until(what, [&] {
            for (auto* symbol : all<TappedSymbol>()) program.click(*symbol);
            for (double y : {644.0, 620.0}) program.click({640, y});
            return condition();
        });
    }
    void playBonus(const char* bonus) {
        beginBonus(bonus);
        int games = 0;
        // Counts from after the press but before the loop is awaited, so the close of this game is
        // the one that ends the wait.
        count(BonusGameCloseEvent::CLOSE, games);
        playOnUntil("end of the bonus game", [&] { return games > 0; });
        finishSpin();
    }
    template<class View>
    std::vector<Ref<Texture>> picturesIn() {
        // Takes the first view of the type; at(0) throws when there is none. The textures are held
        // by reference count, so a list taken before a bonus can still be compared after it.
        std::vector<Image*> images;
        collect(*all<View>().at(0), images);
        std::vector<Ref<Texture>> pictures;
        for (auto* image : images) pictures.push_back(image->texture());
        return pictures;
    }
    std::vector<Ref<Texture>> background() { return picturesIn<RoomBackground>(); }
};

TEST_F(DescribedPackTest, MachinesAreEnteredByTheirButtonsAndShowWhatIsTheirs) {
    std::string music; // of bonus games
    // Keeps the last sound played under this key, and so tells what the latest bonus game used.
    bus().addListener(SoundPlayEvent::PLAY, game.get(), [&](Event& event) {
        auto& sound = dynamic_cast<SoundPlayEvent&>(event);
        if (sound.options.key == "bonus_bg_loop") music = sound.soundId;
    });
    until("a machine's button", [this] { return playButton() != nullptr; });
    // The first machine is entered by its button in the lobby, the later ones by enter().
    program.click(*playButton());
    until("room", [this] { return ui()->roomView() && ui()->roomView()->visible() && console().activated(); });
    spin();
    leave();

    const std::pair<const char*, std::vector<const char*>> rooms[] = {
        {"101", {}},     {"209", {"18"}},  {"217", {"29"}},  {"220", {"33"}},
        {"229", {"36"}}, {"8229", {"36"}}, {"8217", {"29"}}, {"8102", {"42"}}};
    for (auto& [room, bonuses] : rooms) {
        SCOPED_TRACE(room);
        enter(room);
        EXPECT_EQ(get<SlotRoom>()->machines().main()->getVO()->reels[0]->rows, std::string_view(room) == "220" ? 4 : 3);
        if (room == std::string_view("217"))
            EXPECT_EQ(
                std::ranges::count(picturesIn<Ext_SHD_11_BoneAccumulator>(), get<SlotRoom>()->picture("room_bg_left")),
                1);
        spin();
        for (auto* bonus : bonuses) playBonus(bonus);
        // describeRoom wrote S_18 into every room. It is heard where the game has no music of its
        // own; in 8217 the game's S_492 goes before it.
        if (room == std::string_view("217") || room == std::string_view("8102")) EXPECT_EQ(music, "S_18");
        if (room == std::string_view("8217")) EXPECT_EQ(music, "S_492");
        leave();
    }
    for (auto* room : {"15", "815"}) {
        SCOPED_TRACE(room);
        enter(room);
        // Both rooms use stops looked up under "15": a spin that wins and starts nothing else.
        const auto stops =
            stopsFor("15", [](auto& spin) { return !spin.told["wins"].empty() && spin.started.empty(); });
        next(toJson(Value::record({{"call", spinCall()}, {"stops", stops}})));
        spin();
        leave();
    }
    // After all rooms, the coins counted by the game must equal those the server keeps.
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
}

TEST_F(DescribedPackTest, AClassicRoomHasTheLinesThatItListsOr25) {
    for (auto& [room, lines] : {std::pair("8101", 25u), {"8102", 20u}}) {
        enter(room);
        const auto before = player().coins();
        auto& staked = *get<SlotRoom>()->model().roomSpinVO->console;
        EXPECT_EQ(staked.currentLines, lines);
        // The stops are chosen to win nothing, so the coins fall by exactly the stake: lines times
        // the bet per line.
        next(toJson(Value::record(
            {{"call", "Game.spin"}, {"stops", stopsFor(room, [](auto& spin) { return spin.won == 0; })}})));
        spin();
        EXPECT_EQ(before - player().coins(), lines * staked.currentBet);
        leave();
    }
}

TEST_F(DescribedPackTest, FreeSpinsInClassicRoomsHaveTheBackgroundOfTheirGame) {
    // The third entry lists the pictures expected during free spins, in the order of drawing. It
    // is empty for 8211, whose game has one picture for the whole background.
    const std::tuple<const char*, const char*, std::vector<const char*>> games[] = {
        {"8211", "19", {}},
        {"8229", "37", {"bonus_room_bg_top", "bonus_room_bg_right", "bonus_room_bg_bottom", "bonus_room_bg_left"}},
        {"8213", "21", {"room_bg_top", "room_bg_right", "room_bg_bottom", "room_bg_left"}}};
    for (auto& [room, bonus, pieces] : games) {
        SCOPED_TRACE(room);
        enter(room);
        // Taken before the bonus, to see below that the room gets its own background back.
        const auto usual = background();
        beginBonus(bonus);
        playOnUntil("free spins", [&] { return !all<BonusFreeSpinConsole>().empty(); });
        std::vector<Ref<Texture>> expected;
        for (auto* piece : pieces) expected.push_back(get<SlotRoom>()->picture(piece));
        if (pieces.empty())
            until("one picture for all", [&] { return background().size() == 1; });
        else
            EXPECT_EQ(background(), expected);
        playOnUntil("end", [&] { return all<BonusFreeSpinConsole>().empty(); });
        finishSpin();
        EXPECT_EQ(background(), usual);
        leave();
    }
}

TEST_F(DescribedPackTest, FreeSpinsHaveTilesAndBordersOfTheirOwnOrTheRooms) {
    const std::array<const char*, 4> games[] = {{"8214", "25", "bonus_room_bg_left", "bonus_room_bg_top"},
                                                {"8216", "26", "bonus_room_bg_left", "bonus_room_bg_top"},
                                                {"213", "21", "machine_bg_tile", "machine_border"}};
    for (auto& [room, bonus, tile, border] : games) {
        SCOPED_TRACE(room);
        enter(room);
        beginBonus(bonus);
        playOnUntil("free spins", [&] { return !all<BonusFreeSpinConsole>().empty(); });
        const auto reels = all<ReelView>(); // newer rooms have a second machine for them
        // Five from the end is the first reel of the machine added last, at five reels a machine.
        // In a room without a second machine it is the first reel of the only one.
        auto& reel = reels.at(reels.size() - 5)->vo();
        EXPECT_EQ(reel.tiles.at(0), get<SlotRoom>()->picture(tile));
        EXPECT_EQ(reel.borders.at(0), get<SlotRoom>()->picture(border));
        playOnUntil("end", [&] { return all<BonusFreeSpinConsole>().empty(); });
        finishSpin();
        leave();
    }
}

TEST_F(DescribedPackTest, RigsShowWhatOurOwnArtHasPicturesOf) {
    enter("8209");
    const auto rules = server::readRules(readJsonFile(pack / "gameserver/machines/8209.json"), "8209");
    // Looks for a spin that starts no bonus and whose landed board differs from what the stops
    // alone would show, so that something was laid over the reels.
    const auto stops = stopsFor("8209", [&](auto& spin) {
        return spin.started.empty() && rules->machine().board(spin.landings[0].stops) != spin.landings[0].board;
    });
    next(toJson(Value::record({{"call", "Game.spin"}, {"stops", stops}})));
    spin();
    std::vector<SpriterAnimation*> wilds;
    // The cover layers are where the rig must have been put, since the wild's own picture was
    // taken from another symbol.
    for (auto* reel : all<ReelView>()) collect(reel->coverLayer(), wilds);
    EXPECT_FALSE(wilds.empty());
    leave();

    enter("220");
    auto& horses = *all<Ext_WH_20_AnimContainer>().at(0);
    bus().dispatch<WHEvent>(WHEvent::PLAY_HORSE_ANIM);
    // Waits for the gallop to begin first; otherwise the wait for its end could be over before it
    // started.
    until("the horse", [&] { return horses.isGalloping(); });
    std::vector<SpriterAnimation*> running;
    collect(horses, running);
    EXPECT_EQ(running.size(), 1u);
    until("its end", [&] { return !horses.isGalloping(); });
}

TEST_F(DescribedPackTest, RoundsArePlayedInBothEngines) {
    for (auto* room : {"202", "8202", "8205"}) {
        SCOPED_TRACE(room);
        enter(room);
        spin();
        next(fmt::format(R"({{"round": "{}"}})", room));
        // Sets the time left in the current phase to 0, so the round moves on without the test
        // waiting it out.
        auto hurry = [&] { next(fmt::format(R"({{"round": "{}", "left": 0}})", room)); };
        until("invitation", [this] { return !all<PopupSocialBonusTriggered>().empty(); });
        EXPECT_TRUE(get<SocialBonusModel>()->isUserInSocialRound);
        hurry();
        until("countdown", [this] { return !all<PopupSocialBonus3SecCounter>().empty(); });
        hurry();
        // The console alone is not enough: the countdown's popup has to be gone from the stage
        // before the spin.
        until("play", [this] { return console().activated() && get<PopupManager>()->onStage() == 0; });
        spin();
        hurry();
        until("result", [this] { return !all<PopupSocialBonusResults>().empty(); });
        // Clears the result away, after which the round must end and the console come back before
        // the room can be left.
        get<PopupManager>()->closeAllPopups();
        until("end", [this] { return !get<SocialBonusModel>()->isUserInSocialRound && console().activated(); });
        leave();
    }
}

} // namespace
} // namespace zumo
