/*
 * Checks that the packer names slips in a set of game files by file and line. complaint writes the
 * whole set to a temporary folder with one spot changed, reads it step by step and gives back the
 * first DataError's text, or nothing when the set is accepted. The test with the long table relies
 * on the unchanged set being accepted. The other two call a single step: finishTimeline for parts
 * that cannot be found, readMachines for two themes with one id.
 */
#include "content/packer/Friends.h"
#include "content/packer/GameFile.h"
#include "content/packer/Popups.h"
#include "content/packer/Themes.h"
#include "content/packer/Timeline.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo::packer {
namespace {

/// Two machines, two packs, a tournament, two popups and somebody with a gift, in which everything fits together.
const std::map<std::string, std::string> files{
    {"machines/one.theme", R"(id 1
name One
description The first
unlock 1
order 1
bonus 33 free-spins
    name Spins
    description Some
    view .whitehorse::BonusGameWH
bonus 50 hi-lo
    name Guess
    description High or low
    view .bar.hilo::BonusGameHilo
    thing emoji
    place
)"},
    {"machines/two.theme", "id 2\nname Two\ndescription The second\nunlock 1\norder 2\n"},
    {"settings/game.json", R"({"device_params": {"lobby_assets_data": {"lobby_bg": "lobby_bg"}}, "coinpacks": [
    {"product_id": "coins_1", "dollar": "1.99", "coins": 60000},
    {"product_id": "coins_2", "dollar": "4.99",
     "coins": 175000, "instead_of": "coins_1"}],
"tournaments": [
    {"machine": "1", "unlock_level": "1", "entry_cost": "1000", "prizes": [5000, 3000], "credits_given": "400",
     "credits_per_spin": "10", "bet_per_line": "10", "max_users": "10", "time_limit": "300"}],
"replay": {"product_id": "coins_1", "games": ["free-spins"]},
"classics": [{"machine": "1", "unlock_level": "1", "room_class": ".rt.SlotRoomViewRT"}],
"rounds": {
    "2": {"game": "race", "social_games": [{"id": "1", "social_class_name": ".tot.SocialRoundTOTView"}]}}})"},
    {"settings/friends.json", R"({"gifts": [
    {"id": "1", "name": "A Rose", "art": "🌹", "minutes": 0, "coins": 100}],
"people": [
    {"name": "Mia", "face": "🌹", "level": 14, "mood": "shy"}], "faces": ["🌹"]})"},
    {"settings/messages.json", "{}"},
    {"operator/first.popup", R"(art note
from_level 2
to_level 9
season 1 of 2
text amount 5,000
button ONE
    does room 1
button TWO
    does buy coins_2
button THREE
    does popup second
button FOUR
    does tournament 71
button FIVE
    does page https://example.org
)"},
    {"operator/second.popup", "art note\nseason 2 of 2\ngift 5000\npackage 100 200 300\nwhen lobby\ntimes 1\n"},
    {"timeline/operator/note.svg", R"(<svg><text data-name="amount_tf"/></svg>)"},
};

/// What the packer says when this stands in one of the files instead.
std::string complaint(const std::string& file, const std::string& from, const std::string& to) {
    // The process id keeps test runs that go on at once out of each other's folder.
    const auto folder = fs::temp_directory_path() / fmt::format("zumo-slips-{}", getpid());
    for (auto [name, text] : files) {
        if (name == file) text.replace(text.find(from), from.size(), to);
        fs::create_directories((folder / name).parent_path());
        std::ofstream(folder / name) << text;
    }
    std::string said;
    try {
        // The machines are read first, as readGame is given them to check the settings against.
        // The steps stop at the first DataError, so one call shows one slip.
        readGame(folder, readMachines(folder));
        // This is the only picture there is, as popup_note below is the only art, so a file that
        // names lobby_gb or the art nota is refused.
        refuseUnpainted(folder, parseJson(R"({"lobby_bg": "lobby_bg"})"));
        const Society society(folder);
        Workshop workshop(folder, folder / "pack");
        writePopups(workshop, parseJson(R"({"assets": {"popup_note": {}}})"));
    } catch (const DataError& error) {
        said = error.what();
    }
    // Runs after the catch, so the folder is gone even when there was a complaint. The next call
    // uses the same folder and should not find files of this one.
    fs::remove_all(folder);
    return said;
}

TEST(Slips, WhatDoesNotFitTogetherIsNamedWithFileAndLine) {
    // The file name is empty and matches none, so nothing is changed. The set has to be accepted
    // as it stands, or a case below could be refused for a reason other than its slip.
    EXPECT_EQ(complaint("", "", ""), "");
    // Begins with a line break, so that it can be put several times behind a line. The last case
    // does so four times, one more than the popup has room for.
    const std::string task = "\n    challenge Warm-up\n        text Spin\n        reward 100\n        asks 5 spins";
    const struct {
        std::string file, from, to, says;
    } cases[] = {
        {"machines/two.theme", "id 2", "id 1", "machines/two.theme:1: id 1 belongs to one.theme"},
        {"machines/two.theme", "id 2", "id 91", "machines/two.theme:1: id 91 belongs to one.theme"},
        {"machines/one.theme", "bonus 50", "bonus 19", "machines/one.theme:10: in the client bonus 19 is .shd::"},
        {"machines/one.theme", "hi-lo", "race", "machines/one.theme:10: "},
        {"machines/one.theme", "    view .bar.hilo::BonusGameHilo\n", "", "machines/one.theme:10: \"view\" is missing"},
        {"machines/one.theme", "GameHilo", "GameHiLo",
         "one.theme:13: the client has no \".bar.hilo::BonusGameHiLo\"; did"},
        {"machines/two.theme", "order 2", "order 2\nkey shd_12",
         "machines/two.theme:6: \"shd_12\" is unknown; did you"},
        {"settings/game.json", "175000", R"("175,000")",
         R"(settings/game.json:4: "coins" wants a whole number above 0)"},
        {"settings/game.json", "175000", "175.000", R"(in digits alone, not "175.000")"},
        {"settings/game.json", "175000", "0", R"(settings/game.json:4: "coins" wants)"},
        {"settings/game.json", "5000, 3000", "5000, -3000", R"(settings/game.json:6: "prizes" wants)"},
        {"settings/game.json", "175000", R"(175000, "highlight": "populer")",
         R"(settings/game.json:4: "populer" is unknown; did you mean "popular"?)"},
        {"settings/game.json", R"("replay")", R"("appdata": {"fb_feed_lvelup": "levelup.jpg"}, "replay")",
         R"(settings/game.json:8: "fb_feed_lvelup" means nothing here; did you mean "fb_feed_levelup"?)"},
        {"settings/game.json", R"("lobby_bg"})", R"("lobby_gb"})",
         "settings/game.json:1: there is no picture \"lobby_gb\""},
        {"settings/game.json", "instead_of", "instead_off", "settings/game.json:4: \"instead_off\" means nothing here"},
        {"settings/game.json", "tournaments", "turnaments", "settings/game.json:5: \"turnaments\" means nothing here"},
        {"settings/game.json", R"("coins_1", "games")", R"("coins_3", "games")",
         "settings/game.json:8: \"coins_3\" is"},
        {"settings/game.json", R"("2": {)", R"("3": {)", "settings/game.json:11: \"3\" is"},
        {"settings/game.json", "ViewRT", "ViewTR", "settings/game.json:9: \".rt.SlotRoomViewTR\" is unknown; did you"},
        {"settings/friends.json", "100", "1.5", "settings/friends.json:2: \"coins\" wants a whole number"},
        {"settings/friends.json", R"("gifts": [)",
         R"("gifts": [{"id": "1", "name": "A Kiss", "art": "💋", "minutes": 5, "coins": 50},)",
         "settings/friends.json:2: another record has the id \"1\""},
        {"settings/friends.json", "shy", "sly", "settings/friends.json:4: \"sly\" is unknown; did you mean \"shy\"?"},
        {"settings/game.json", "coins\": 175000", "coin\": 175000", R"(settings/game.json:3: "coins" is missing)"},
        {"settings/game.json", "4.99", "4,99", R"(settings/game.json:3: "dollar" wants a price like 4.99)"},
        {"settings/game.json", R"("coins_2")", R"("coins_1")",
         "settings/game.json:3: another record has the product_id \"coins_1\""},
        {"settings/game.json", R"("1000")", R"("1,000")", "settings/game.json:6: \"entry_cost\" wants a whole"},
        {"settings/game.json", R"("machine": "1")", R"("machine": "7")", "settings/game.json:6: \"7\" is unknown"},
        {"operator/first.popup", "room 1", "room 3", "operator/first.popup:7: \"room 3\" leads nowhere"},
        {"operator/first.popup", "coins_2", "coins_3",
         "operator/first.popup:9: \"buy coins_3\" leads nowhere; did you"},
        {"operator/first.popup", "second", "third", "operator/first.popup:11: \"popup third\" leads nowhere"},
        {"operator/first.popup", "71", "72", "operator/first.popup:13: \"tournament 72\" leads nowhere"},
        {"operator/first.popup", "https://example.org", "news.html", "operator/first.popup:15: a page has an address"},
        {"operator/first.popup", "text amount", "text amuont",
         "first.popup:5: the art \"note\" has no text \"amuont\""},
        {"operator/first.popup", "from_level 2", "from_level 12", "operator/first.popup:3: nobody has such a level"},
        {"operator/second.popup", "2 of 2", "2 of 3", "operator/second.popup:2: other popups have seasons \"of 2\""},
        {"operator/second.popup", "art note", "art nota", "operator/second.popup:1: there is no art \"nota\""},
        {"operator/second.popup", "gift 5000", "gift -5000", "operator/second.popup:3: \"gift\" wants a whole number"},
        {"operator/second.popup", "gift 5000", "gift 5 000", "operator/second.popup:3: \"gift\" wants a whole number"},
        {"operator/second.popup", "times 1\n", "", "operator/second.popup:3: everybody could have that over and over"},
        {"operator/second.popup", "when lobby", "when lobby\nbutton_in_lobby event", "second.popup:3: everybody could"},
        {"operator/second.popup", "200", "2.500", "operator/second.popup:4: \"package\" wants a whole number"},
        {"operator/second.popup", "times 1", "times 1\npuzzle 10\n    jackpot 5000\n    piece 1 100 Left",
         "operator/second.popup:7: the picture has 6 pieces, not 1"},
        {"operator/second.popup", "times 1", "times 1\nchallenges 7 days" + task + task + task + task,
         "operator/second.popup:7: the popup has room for 3 challenges"},
    };
    // The expected words may be a part of the complaint, so a case can leave out the rest. The
    // complaint on the right is worked out again only when the check fails.
    for (auto& [file, from, to, says] : cases)
        EXPECT_NE(complaint(file, from, to).find(says), std::string::npos) << complaint(file, from, to);
}

/// Code that looks for a name passes over clips that have none.
TEST(Slips, APartThatNobodyWouldFindIsNamedWithFileAndLine) {
    const std::pair<const char*, const char*> cases[] = {
        {R"(<g data-name="a"><g><text data-name="tf"/></g></g>)", ""},
        {R"(<defs><g id="slot" data-frames="3"><text data-name="tf"/></g></defs>)", ""},
        {"<g data-name=\"a\">\n<g data-move=\"1; 5 x=3\"><g><text data-name=\"tf\"/></g></g></g>",
         "art.svg:2: nobody finds \"tf\""},
        {R"(<g data-frame="1"><button name="ok_btn" width="90" height="50" fill="#ffffff"/></g>)",
         "art.svg:1: nobody finds \"ok_btn\""},
    };
    for (auto& [drawn, says] : cases) {
        std::string said;
        try {
            finishTimeline(fmt::format("<svg>{}</svg>", drawn), "art.svg", "", 1);
        } catch (const DataError& error) {
            said = error.what();
        }
        // Any text starts with an empty one, so the second half asks that there be no complaint
        // just where none is expected.
        EXPECT_TRUE(said.starts_with(says) && said.empty() == std::string_view(says).empty()) << drawn << said;
    }
}

/// Whoever copies a theme forgets the id in the copy, whatever that is called.
TEST(Slips, OfTwoThemesWithOneIdTheNewerIsToBlame) {
    const auto folder = fs::temp_directory_path() / fmt::format("zumo-copies-{}", getpid());
    fs::create_directories(folder / "machines");
    const auto& theme = files.at("machines/two.theme");
    std::ofstream(folder / "machines/old.theme") << theme;
    std::ofstream(folder / "machines/a-copy.theme") << theme;
    const auto now = fs::last_write_time(folder / "machines/a-copy.theme");
    // Both files are written within moments, so their times could be equal; an hour between them
    // settles which is newer. By name a-copy.theme comes first, so blaming the second in that
    // order would accuse old.theme.
    fs::last_write_time(folder / "machines/old.theme", now - std::chrono::hours(1));
    try {
        readMachines(folder);
        // Does not leave the test as FAIL would, so the folder is still removed.
        ADD_FAILURE();
    } catch (const DataError& error) {
        EXPECT_STREQ(error.what(), "machines/a-copy.theme:1: id 2 belongs to old.theme");
    }
    fs::remove_all(folder);
}

} // namespace
} // namespace zumo::packer
