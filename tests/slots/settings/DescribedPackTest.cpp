#include "rules/ClassicRoom.h"
#include "slots/bonus/BonusGame.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/tapping/TappingMachine.h"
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
    std::filesystem::remove(path); // a link to that of the pack
    std::ofstream(path) << toJson(value);
}

void describe(Value& settings) {
    auto& params = settings.edit("assets_pre_load").edit("device_params");
    erase(params, ownParams);
    for (auto list : naming) {
        const auto names = parseJson(text(params[list]));
        for (auto& [key, name] : names.members()) params.erase(text(name));
    }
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

/// The pack as others would write it who know the described keys alone.
class DescribedPack {
public:
    DescribedPack() {
        namespace fs = std::filesystem;
        fs::copy(tests::pack, described, fs::copy_options::recursive | fs::copy_options::create_hard_links);
        const auto config = described / "content/config/androidp1";
        auto settings = readJsonFile(config / "game_settings.json");
        describe(settings);
        write(config / "game_settings.json", settings);
        for (auto& file : std::vector<fs::path>(fs::directory_iterator(config / "rooms"), {})) {
            auto room = readJsonFile(file);
            describeRoom(room);
            write(file, room);
        }
    }
    ~DescribedPack() { std::filesystem::remove_all(described); }

    /// Beside the pack, so that links do for all other files.
    const std::filesystem::path described = tests::pack.parent_path() / fmt::format("described-{}", getpid());
};

class DescribedPackTest : public testing::Test, DescribedPack, protected PlayedGame {
protected:
    DescribedPackTest() : PlayedGame(described) {
        logIn();
        next(R"({"players": {"level": 90, "coins": 90000000}})");
        program.setFrameRate(20);
        bus().addListener(ApplicationEvent::HANDLE_ERROR, game.get(),
                          [](Event& event) { ADD_FAILURE() << dynamic_cast<ErrorEvent&>(event).message; });
    }
    const char* spinCall() { return isClassicRoom(get<SlotRoom>()->entry()) ? "Game.spin" : "Game.machineSpin"; }
    Animation* playButton() {
        auto buttons = all<Animation>();
        auto found = std::ranges::find(buttons, "btn_play", &Animation::id);
        return found == buttons.end() ? nullptr : *found;
    }
    void playBonus(const char* bonus) {
        next(fmt::format(R"({{"call": "{}", "bonus": "{}", "spins": 2}})", spinCall(), bonus));
        press(Console::spin);
        int games = 0;
        count(BonusGameCloseEvent::CLOSE, games);
        until("end of the bonus game", [&] {
            for (auto* symbol : all<TappedSymbol>()) program.click(*symbol);
            for (double y : {644.0, 620.0}) program.click({640, y});
            return games > 0;
        });
        finishSpin();
    }
};

TEST_F(DescribedPackTest, MachinesAreEnteredByTheirButtonsAndShowWhatIsTheirs) {
    std::string music; // of bonus games
    bus().addListener(SoundPlayEvent::PLAY, game.get(), [&](Event& event) {
        auto& sound = dynamic_cast<SoundPlayEvent&>(event);
        if (sound.options.key == "bonus_bg_loop") music = sound.soundId;
    });
    until("a machine's button", [this] { return playButton() != nullptr; });
    program.click(*playButton());
    until("room", [this] { return ui()->roomView() && ui()->roomView()->visible() && console().activated(); });
    spin();
    leave();

    const std::pair<const char*, std::vector<const char*>> rooms[] = {
        {"101", {}},     {"209", {"18"}},  {"217", {"29"}}, {"220", {"33"}},
        {"229", {"36"}}, {"8229", {"36"}}, {"8217", {"29"}}};
    for (auto& [room, bonuses] : rooms) {
        SCOPED_TRACE(room);
        enter(room);
        EXPECT_EQ(get<SlotRoom>()->machines().main()->getVO()->reels[0]->rows, std::string_view(room) == "220" ? 4 : 3);
        spin();
        for (auto* bonus : bonuses) playBonus(bonus);
        if (room == std::string_view("217")) EXPECT_EQ(music, "S_18");
        if (room == std::string_view("8217")) EXPECT_EQ(music, "S_492");
        leave();
    }
    for (auto* room : {"15", "815"}) {
        SCOPED_TRACE(room);
        enter(room);
        const auto stops =
            stopsFor("15", [](auto& spin) { return !spin.told["wins"].empty() && spin.started.empty(); });
        next(toJson(Value::record({{"call", spinCall()}, {"stops", stops}})));
        spin();
        leave();
    }
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
}

TEST_F(DescribedPackTest, RoundsArePlayedInBothEngines) {
    for (auto* room : {"202", "8202", "8205"}) {
        SCOPED_TRACE(room);
        enter(room);
        spin();
        next(fmt::format(R"({{"round": "{}"}})", room));
        auto hurry = [&] { next(fmt::format(R"({{"round": "{}", "left": 0}})", room)); };
        until("invitation", [this] { return !all<PopupSocialBonusTriggered>().empty(); });
        EXPECT_TRUE(get<SocialBonusModel>()->isUserInSocialRound);
        hurry();
        until("countdown", [this] { return !all<PopupSocialBonus3SecCounter>().empty(); });
        hurry();
        until("play", [this] { return console().activated() && get<PopupManager>()->onStage() == 0; });
        spin();
        hurry();
        until("result", [this] { return !all<PopupSocialBonusResults>().empty(); });
        get<PopupManager>()->closeAllPopups();
        until("end", [this] { return !get<SocialBonusModel>()->isUserInSocialRound && console().activated(); });
        leave();
    }
}

} // namespace
} // namespace zumo
