/*
 * Checks how a feature changes the way a room works without touching the room. A condition and a
 * function are added to Manners, and the function puts its own calls, purse, console or steps into
 * the Manner of a room that meets the condition. The contest classes below are such parts. Two
 * further tests install features ahead of the room they extend, and let a listener hold up the way
 * to the lobby.
 */
#include "tests/slots/room/RoomFixture.h"

#include "slots/classic/Classic.h"
#include "slots/classic/ClassicSteps.h"
#include "slots/room/Console.h"
#include "slots/room/LeaveRoom.h"
#include "slots/room/MachineCalls.h"
#include "slots/socialbar/SlotSocialUIView.h"
#include "slots/socialbar/SocialBar.h"
#include "slots/spin/WinActions.h"

namespace zumo {
namespace {

class ContestConsole final : public Console {
public:
    ContestConsole() : Console(spinOnly()) {}

private:
    // Static, because it runs before the base whose argument it makes exists.
    static Table spinOnly() {
        auto table = ofRoom();
        std::erase_if(table.buttons, [](auto& button) { return button.id != spin; });
        return table;
    }
};

// Leans on the base for the spin's record and for signing, and changes only the call's name and
// one more field. An answer is unwrapped just when it has a spin in it; others pass as they are.
class ContestCalls final : public MachineCalls {
    Call spin(const SpinVO& spin) const override { return {"Contest.spin", MachineCalls::spin(spin).record}; }
    void sign(AMFDataInRoomVO& record) const override {
        MachineCalls::sign(record);
        record.user_tournament_id = 12;
    }
    Value read(const Call&, const Value& answer) const override { return answer.has("spin") ? answer["spin"] : answer; }
};

/// Credits that are worth nothing outside.
class ContestPurse final : public RoomPurse {
public:
    // Static, so that the test can set and read it without holding the purse the room makes from
    // the class.
    static inline std::int64_t credits = 0;

private:
    std::int64_t content() const override { return credits; }
    void add(CallPlace, std::int64_t amount) override { credits += amount; }
    void set(CallPlace, std::int64_t amount) override { credits = amount; }
};

using MannerTest = RoomFixture;

TEST_F(MannerTest, ACallAConsoleAPurseAndAStepLeftOutAreALineEach) {
    bool isContest = true;
    // The condition refers to isContest itself, so it is judged anew for the room entered after
    // the flag is cleared.
    context->injector().get<Manners>()->add([&](auto&) { return isContest; },
                                            [](Manner& contest) {
                                                contest.calls = ClassOf<ContestCalls>();
                                                contest.purse = ClassOf<ContestPurse>();
                                                contest.console = ClassOf<ContestConsole>();
                                                contest.replace<ActionShowSpaghetti, ActionDoNothing>();
                                            });
    std::size_t buttons = 0;
    hear<RoomViewEvent>(RoomViewEvent::ADD_VIEWS, [&](RoomViewEvent& event) {
        auto& console = dynamic_cast<ConsoleContainer&>(*event.views.at(2)).top();
        buttons = dynamic_cast<Console&>(console).table().buttons.size();
    });

    enter();
    EXPECT_EQ(buttons, 1u);
    ContestPurse::credits = 500;
    context->bus().dispatch<SpinEvent>(SpinEvent::CLICK, room->machines().mainMachineId(), room->model().roomSpinVO);
    EXPECT_EQ(calls.back().api, "Contest.spin");
    EXPECT_EQ(whole(calls.back().params["user_tournament_id"]), 12);
    answer(R"({"spin": {"stops": [2, 0, 1], "coins": 620, "totalWin": 120, "totalBet": 20, "wins": [
        {"symbol_id": 1, "mode": "line", "payline": [0, 0, 1], "count": 3, "pays": 100, "payline_number": 1},
        {"symbol_id": 2, "mode": "line", "payline": [1, 1, 1], "count": 2, "pays": 20, "payline_number": 2}]}})");
    wait(2);
    EXPECT_EQ(heard(), "lock turn win0 stop win120 open +100");
    // The click went over the bus, so no console took a stake: 500 plus the win of 120 is 620,
    // which is also what the answer says.
    EXPECT_EQ(ContestPurse::credits, 620);
    EXPECT_EQ(balance(), 1000);

    context->bus().dispatch<SpinEvent>(SpinEvent::CLICK, room->machines().mainMachineId(), room->model().roomSpinVO);
    // A failure puts the stake of 20 back, and as no console had started this spin either, 620
    // becomes 640.
    calls.back().vo->failure(parseJson(R"({"err": 7})"));
    EXPECT_EQ(ContestPurse::credits, 640) << "what the console had taken";
    EXPECT_EQ(balance(), 1000);

    isContest = false;
    room->cleanUp();
    enter();
    click();
    EXPECT_EQ(calls.back().api, "Game.machineSpin");
    EXPECT_GT(buttons, 1u);
}

struct ClassicFirst : RoomFixture {
    ClassicFirst() : RoomFixture({installClassic, installSocialBar, installRoom, installSpin}) {}
};

TEST_F(ClassicFirst, FellowPlayersStandBesideTheMachineInWhateverOrderFeaturesCome) {
    open("", "0");
    EXPECT_TRUE(dynamic_cast<const ClassicSteps*>(room->manner().steps.get()));
    EXPECT_EQ(**room->manner().side, classOf<SlotSocialUIView>());
}

TEST_F(MannerTest, AQuestionStandsBeforeTheWayOut) {
    enter();
    std::vector<Callback<bool>> questions;
    bool answersAtOnce = false;
    hear<LeavingEvent>(LeavingEvent::LEAVING, [&](LeavingEvent& event) {
        questions.push_back(event.hold());
        if (answersAtOnce) questions.back()(false);
    });
    hear<RoomEvent>(LeavingEvent::STAYS, [&](auto&) { say("stays"); });
    auto press = [&] { context->bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK); };
    press();
    press();
    // The second press finds the first question still open and asks no other.
    ASSERT_EQ(questions.size(), 1u);
    questions[0](false);
    wait(6);
    EXPECT_EQ(heard(), "open stays");
    // From here the answer comes inside the event itself, and the room must be open again without
    // any wait. heard() starts afresh after each reading, so the next "open stays" is a second
    // one.
    answersAtOnce = true;
    press();
    EXPECT_EQ(heard(), "open stays");
    answersAtOnce = false;
    press();
    questions.back()(true);
    wait(6);
    EXPECT_EQ(heard(), "lobby");
}

} // namespace
} // namespace zumo
