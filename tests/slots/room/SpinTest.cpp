/*
 * Checks a spin from the click to the end of its celebration, by the words that the fixture writes
 * into its diary. Most tests enter a room, click, answer as the server would and compare both the
 * order of events and the balance. Others disturb that path with a refusal, an early stop, a level
 * gained, a change of room or a way out to the lobby. The waits are part of what is tested, since
 * the reels take one second to stand and the celebration has its own timing.
 */
#include "tests/slots/room/RoomFixture.h"

#include "slots/core/Plaque.h"
#include "slots/core/SlotsCommand.h"
#include "slots/room/LeaveRoom.h"
#include "slots/server/SocketEvents.h"
#include "slots/spin/SpinActions.h"

namespace zumo {
namespace {

// Numbers come both bare and as text, and both must be understood. The sums fit the fixture: 1000
// coins less the stake of 20 plus 100 and 20 won make 1100.
constexpr auto twoLines = R"({"stops": [2, 0, 5], "coins": 1100, "totalWin": 120, "totalBet": 20,
    "machine_id": "86", "wins": [
        {"symbol_id": 1, "symbol_type": "NORMAL", "mode": "line", "payline": [0, 0, 1], "count": 3, "pays": 100,
         "payline_number": 1},
        {"symbol_id": "2", "symbol_type": "NORMAL", "mode": "line", "payline": [1, 1, 1], "count": 2, "pays": "20",
         "payline_number": 2}]})";

using SpinTest = RoomFixture;

TEST_F(SpinTest, TurnsUntilTheAnswerThenStopsThereAndShowsWhatWasWon) {
    enter();
    click();
    EXPECT_EQ(calls.back().api, "Game.machineSpin");
    // The lengths of the three strips that enter() delivers.
    EXPECT_EQ(toJson(calls.back().params["reeldata"]), "[3,2,4]");
    EXPECT_EQ(calls.back().params["lines"].asText(), "2");
    EXPECT_EQ(calls.back().params["bet_per_line"].asText(), "10");
    wait(5);
    EXPECT_EQ(heard(), "lock turn win0");

    answer(twoLines);
    // The third stop is 5 on a strip of four symbols, so it wraps round to 1.
    EXPECT_EQ(room->machines().main()->stopPositions(), (std::vector{2, 0, 1}));
    // The reels need a full second, so after 0.9 nothing but the order to stop may be heard; the
    // next 0.1 brings the wins.
    wait(0.9);
    EXPECT_EQ(heard(), "stop");
    wait(0.1);
    EXPECT_EQ(heard(), "all2");
    wait(1);
    EXPECT_EQ(heard(), "win120");
    EXPECT_EQ(balance(), 1100);
    wait(0.5);
    EXPECT_EQ(heard(), "open +100");
    // A line shows for 2.4 seconds, and the first began within the last wait. Six of them are
    // three rounds of both lines; stopping 0.1 short of that leaves the end for the wait below.
    wait(2.4 * 6 - 0.1);
    EXPECT_EQ(heard(), "+20 +100 +20 +100 +20");
    wait(0.5);
    EXPECT_EQ(heard(), "end over");
    EXPECT_EQ(context->commands().detained(), 0u);
}

TEST_F(SpinTest, AClickDuringTheCelebrationStartsExactlyOneNewSpin) {
    enter();
    click();
    answer(twoLines);
    wait(5);
    heard();
    auto before = calls.size();
    click();
    // The old celebration has to end before the room is locked for the new spin.
    EXPECT_EQ(heard(), "end lock turn win0");
    wait(10);
    EXPECT_EQ(heard(), "");
    EXPECT_EQ(calls.size(), before + 1);
}

TEST_F(SpinTest, ASpinThatFailsGivesRoomAndStakeBack) {
    enter();
    // The first pass is refused with an error, the second gets a success without content. Both
    // must stop the reels, open the room and return the 20 coins, which brings 980 back to 1000.
    for (bool refused : {true, false}) {
        click();
        heard();
        auto& call = *calls.back().vo;
        refused ? call.failure(parseJson(R"({"err": 7})")) : call.success({});
        EXPECT_EQ(heard(), "stop open");
        EXPECT_EQ(balance(), 1000);
        // Lets the reels come to a stand, which takes a second, before the next click.
        wait(2);
    }
    click();
    answer(twoLines);
    wait(1);
    EXPECT_EQ(heard(), "lock turn win0 stop all2");
}

TEST_F(SpinTest, StopPositionsThatComeAheadOfTheAnswerStopTheReelsAtOnce) {
    enter();
    click();
    heard();
    context->bus().dispatch<GameEvent>(SFSExtResponseEvent::STOP_POSITIONS, parseJson(R"({"positions": [2, 0, 1]})"));
    wait(2);
    // The reels stand by now, but the wins are known only from the answer. When that comes they
    // show at once, with no second order to stop.
    EXPECT_EQ(heard(), "stop");
    answer(twoLines);
    EXPECT_EQ(heard(), "all2");
}

TEST_F(SpinTest, NewStripsTurnFromTheNextSpinOn) {
    enter();
    click();
    answer(R"({"stops": [0, 0, 0], "replace_reel_data": 1, "reels": [[9], [9], [9, 1]]})");
    // The new first strip has one symbol, so 3 is still the length of the old one. The new lengths
    // appear in the request of the next spin.
    EXPECT_EQ(room->machines().main()->getVO()->reels[0]->strip.length(), 3);
    wait(3);
    click();
    EXPECT_EQ(toJson(calls.back().params["reeldata"]), "[1,1,2]");
}

TEST_F(SpinTest, ANewLevelPaysItsBonusOnce) {
    enter();
    std::string most;
    hear<PlaqueEvent>(PlaqueEvent::SHOW, [&](auto& event) {
        most = text(event.plaque->data()["txt_maxBet"]);
        // Closes the plaque as soon as it is shown, as the player would.
        event.plaque->closed("");
    });
    click();
    answer(R"({"stops": [0, 0, 0], "coins": 980, "xp": 50, "totalWin": 0})");
    wait(1);
    EXPECT_EQ(calls.back().api, "UserLevel.levelUp");
    answer(R"({"current_level": 2, "level_up_bonus": 500, "max_bet": 100, "denominations": [10, 50, 100]})");
    wait(3);
    // 980 coins after the spin and the bonus of 500.
    EXPECT_EQ(balance(), 1480);
    EXPECT_EQ(room->model().roomSpinVO->console->maxBet(), 100);
    EXPECT_EQ(most, "200") << "on both lines";

    // He has risen once more, in an answer that was lost.
    click();
    // 1480 less the stake of 20. The refusal that follows carries the level and its bets, which
    // are taken over, but no bonus.
    answer(R"({"stops": [0, 0, 0], "coins": 1460, "xp": 90, "totalWin": 0})");
    wait(1);
    calls.back().vo->failure(parseJson(R"({"err": 425, "current_level": 3, "current_level_max_xp": 200, "max_bet": 250,
                                           "denominations": [10, 250]})"));
    wait(3);
    EXPECT_EQ(context->injector().get<SlotsPlayer>()->level(), 3);
    EXPECT_EQ(room->model().roomSpinVO->console->maxBet(), 250);
    click();
    answer(R"({"stops": [0, 0, 0], "coins": 1440, "xp": 110, "totalWin": 0})");
    wait(3);
    EXPECT_EQ(calls.back().api, "Game.machineSpin") << "he need not ask again";
    EXPECT_EQ(balance(), 1440);
}

TEST_F(SpinTest, NobodyAsksForMachinesThatAreStillToCome) {
    enter();
    click();
    // Held back until the next room is opening, so that the answer arrives while that room has not
    // had its machine data.
    const auto late = calls.back().vo;
    open(); // the next room, which loads its art
    late->success(parseJson(twoLines));
    context->bus().dispatch<SlotMachinSpinEvent>(SlotMachinSpinEvent::SPIN, 1, room->model().roomSpinVO);
    context->bus().dispatch(SaveMachineStateCommand::SAVE_MACHINE_STATE);
    wait(10);
    // A command still detained here would be waiting for machines that this spin cannot reach.
    EXPECT_EQ(context->commands().detained(), 0u);
}

TEST(BonusWinTest, OfTwoGamesOfAKindTheNewestIsPlayedOrTheFirstThatIsListed) {
    const std::pair<const char*, const char*> lists[] = {
        {R"([{"bonus_game_id": 6, "is": "a"}, {"bonus_game_id": "7", "is": "b"}, {"bonus_game_id": "7", "is": "c"}])",
         "b"},
        {R"([{"bonus_game_id": "7", "pending_id": "9", "is": "a"}, {"bonus_game_id": "7", "pending_id": "10", "is": "b"}])",
         "b"},
        {R"([{"bonus_game_id": "7", "pending_id": 2, "is": "a"}, {"bonus_game_id": "7", "pending_id": 1, "is": "b"}])",
         "a"},
        {"[]", ""}};
    // Ids match whether number or text, and the highest pending_id wins. It has to be compared as
    // a number, since as text "9" would come after "10". With no pending_id the first match
    // counts: 6 is passed over and "b" comes before "c". An empty list leaves the field empty.
    for (auto& [pending, played] : lists)
        EXPECT_EQ(text(BonusWinVO(parseJson(R"({"bonus_game_id": 7})"), parseJson(pending)).bonusInitData["is"]),
                  played)
            << pending;
}

TEST_F(SpinTest, WhoeverSpinsHearsHowItEnded) {
    enter();
    // One entry for each of the four calls of spin(); the click() between them passes no callback
    // and adds none. In order they are refused, finished, cut short by that click, and cut short
    // by leaving.
    std::vector<FlowEnd> ends;
    auto spin = [&] {
        context->bus().dispatch<SlotMachinSpinEvent>(
            SlotMachinSpinEvent::SPIN, room->machines().mainMachineId(), room->model().roomSpinVO,
            Callback<FlowEnd>(context.get(), [&](FlowEnd end) { ends.push_back(end); }));
    };
    spin();
    calls.back().vo->failure(parseJson(R"({"err": 7})"));
    wait(2);
    spin();
    answer(R"({"stops": [0, 0, 0], "coins": 980, "totalWin": 0})");
    wait(2);
    spin();
    answer(twoLines);
    wait(5);
    click();
    answer(twoLines);
    wait(20);
    spin();
    context->bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
    // The answer comes after 4.5 seconds and the lobby is due by 5.1, which is less than the
    // second that the reels need to stand. The win must be credited all the same.
    wait(4.5);
    answer(R"({"stops": [0, 0, 0], "coins": 1500, "totalWin": 500})");
    wait(0.6);
    EXPECT_NE(heard().find("lobby"), std::string::npos) << "before the reels stand";
    EXPECT_EQ(balance(), 1500);
    EXPECT_EQ(ends, (std::vector{FlowEnd::failed, FlowEnd::completed, FlowEnd::aborted, FlowEnd::aborted}));
}

TEST_F(SpinTest, LeavesInTheMiddleOfASpinAndTheNextRoomSpins) {
    enter();
    click();
    context->bus().dispatch<UserModelEvent>(UserModelEvent::COLLECT_BONUS);
    context->bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
    wait(5.1);
    EXPECT_NE(heard().find("lobby"), std::string::npos);
    // calls[0] asked for the room's data, calls[1] is the spin and calls[2] the bonus.
    auto late = calls[1].vo;
    room->cleanUp();
    EXPECT_EQ(context->commands().detainedOf<RoomCommand>().size(), 0u);
    calls[2].vo->success("300");
    // 1000 less the stake of 20 plus 300.
    EXPECT_EQ(balance(), 1280) << "the bonus has nothing to do with the room";

    enter();
    // The answer to the spin of the room he left must not show or stop anything in the new one.
    late->success(parseJson(twoLines));
    wait(1);
    EXPECT_EQ(heard(), "");
    click();
    answer(twoLines);
    wait(1);
    EXPECT_EQ(heard(), "lock turn win0 stop all2");
}

} // namespace
} // namespace zumo
