/*
 * Checks a spin whose win comes in several falls, by the log of what the room does. Each test lays
 * down an answer, lets time run and compares the words collected by heard(), which also empties
 * the log. The fixture adds the balance to that log at each line win, so the order of payments can
 * be read from it.
 */
#include "slots/machines/cascades/Cascades.h"
#include "tests/slots/room/RoomFixture.h"

namespace zumo {
namespace {

class CascadeSpinTest : public RoomFixture {
protected:
    CascadeSpinTest() {
        // Installed before the room is entered, so that entering finds the cascades.
        installCascades(*context->injector().get<SlotRoomExtendedVersions>(), *context->injector().get<Manners>());
        enter("ext_bl_14");
        hear<WinEvent>(WinEvent::PLAY_LINE_WIN, [this](auto&) { say(fmt::format("({})", balance())); });
        // Starts a first spin and throws away what was heard up to then.
        click();
        heard();
    }
};

TEST_F(CascadeSpinTest, EachFallTellsItsPartOfTheWinAndEndsAlsoWhenNoSymbolGoes) {
    // The balance is told in parts: 1130 less the whole win of 150 is 980, then 1080 after the
    // first fall and 1130 after the second.
    answer(R"({"stops": [0, 0, 0], "coins": 1130, "totalWin": 150, "winning_objects": [
        {"totalWin": 100, "wins": [{"mode": "line", "payline": [0, 0, 1], "count": 3, "pays": 100}]},
        {"totalWin": 50, "wins": [{"mode": "scatter", "highlight": [], "count": 3, "pays": 50}]},
        {"totalWin": 0, "wins": []}]})");
    wait(15);
    EXPECT_EQ(heard(), "stop win100 +100 (1080) end win150 +50 (1130) end open over");
}

TEST_F(CascadeSpinTest, ASpinWithoutFallsStillTellsTheBalance) {
    for (auto* boards : {"[]", R"([{"totalWin": 0, "wins": []}])"}) {
        answer(fmt::format(R"({{"stops": [0, 0, 0], "coins": 990, "winning_objects": {}}})", boards).c_str());
        wait(3);
        EXPECT_EQ(heard(), "stop win0 open over");
        EXPECT_EQ(balance(), 990);
        click();
        heard();
    }
}

TEST_F(CascadeSpinTest, ABonusIsShownByItsSymbolsOrWithoutThemByTheLadder) {
    hear<AccumulatorEvent>(AccumulatorEvent::PLAY_ACCUMULATOR, [this](auto&) { say("rung"); });
    const std::pair<const char*, const char*> marked[] = {
        {R"("highlight": [[1, 0, 0], [0, 1, 0], [0, 0, 1]], )", "+0"}, {R"("highlight": [], )", "rung"}, {"", "rung"}};
    for (auto& [highlight, shown] : marked) {
        SCOPED_TRACE(highlight);
        answer(fmt::format(R"({{"stops": [0, 0, 0], "winning_objects": [], "wins": [
            {{"symbol_type": "BONUS", "mode": "scatter", {}"count": 3, "bonus_game_id": "25"}}]}})",
                           highlight)
                   .c_str());
        wait(3);
        EXPECT_NE(heard().find(shown), std::string::npos);
        // Enters the room anew, so that one case does not reach into the next.
        enter("ext_bl_14");
        click();
        heard();
    }
}

} // namespace
} // namespace zumo
