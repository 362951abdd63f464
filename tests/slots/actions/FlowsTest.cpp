/*
 * Checks how Flows runs a list of steps on one shared record, and how it stops them. The steps
 * here write marks into a Diary, so that one string shows which of them ran, in what order and how
 * far. The fixture's run() starts a flow and collects its end in ends, abort() sends the reason
 * over the bus, and time passes only through the test's own Clock. Answers and advanced time
 * therefore decide exactly when a waiting step goes on.
 */
#include "slots/actions/Flows.h"
#include "runtime/mvc/Context.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

using Reason = ActionAbortionReason;
constexpr EventType ANSWER{"answer"};

// The marks: a word for a Say, "!" before it for a Shout, "(" and ")" around a wait, "|" for lines
// cut short.
struct Diary : ActionVO {
    std::string text;
};
struct Say : Action {
    void execute() override {
        data<Diary>().text += word;
        actionCompleted();
    }
    std::string word = "a";
};
struct Shout : Say {
    void execute() override {
        data<Diary>().text += "!";
        Say::execute();
    }
};
/// Waits for an answer or for a second, whichever comes first.
struct Wait : Action {
    // Both ways lead to finish(), so whichever is left over must lapse with the step, or ")" would
    // be written twice.
    void execute() override {
        data<Diary>().text += "(";
        listen(ANSWER, &Wait::finish);
        after(1, [this] { finish(); });
    }
    void finish() {
        data<Diary>().text += ")";
        actionCompleted();
    }
};
// Gives way to a spin click alone; for other reasons it waits to its end as a Wait does.
struct ShowLines : Wait {
    bool shouldAbortForThisReason(Reason reason) const override { return reason == Reason::SPIN_CLICK; }
    void abortExecution() override { data<Diary>().text += "|"; }
};
struct ThrowAtOnce : Action {
    void execute() override { throw std::runtime_error("expected by a test"); }
};
struct ThrowLater : Wait {
    void execute() override {
        after(0.5, [] { throw std::runtime_error("expected by a test"); });
    }
};
struct ThrowOnAnswer : Action {
    void execute() override { listen(ANSWER, &ThrowOnAnswer::onAnswer); }
    void onAnswer() { throw std::runtime_error("expected by a test"); }
};
// Asks for a record of another type than the Diary that its flow carries.
struct WrongRecord : Action {
    struct Other : ActionVO {};
    void execute() override { data<Other>(); }
};

/// Runs steps of its own.
struct Chapter : Action {
    // Goes on however the inner flow ended, since the callback does not look at its FlowEnd.
    void execute() override {
        run(ActionList::of<Say, ShowLines, Say>(), [this](FlowEnd) { actionCompleted(); });
    }
};
struct Pay : Say {
    static constexpr bool isDuty = true;
};

class FlowsTest : public testing::Test {
protected:
    FlowsTest() {
        context->injector().mapValue<Clock>(clock, "room");
        installActions(*context);
        context->startup();
        flows = context->injector().get<Flows>();
    }
    // Without obeys the flow takes no notice of aborts.
    void run(ActionList steps, std::function<bool(const ActionExecutionAbortEvent&)> obeys = {}) {
        flows->run(owner.get(), {steps, diary, obeys, [this](FlowEnd end) { ends.push_back(end); }});
    }
    void abort(Reason reason) {
        context->bus().dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, reason);
    }

    Turn turn;
    Ref<Context> context = make<Context>();
    Ref<Clock> clock = make<Clock>();
    Ref<Object> owner = make<Object>();
    Ref<Diary> diary = make<Diary>();
    Ref<Flows> flows;
    std::vector<FlowEnd> ends;
};

TEST_F(FlowsTest, StepsRunOneAfterAnother) {
    run(ActionList::of<Say, Wait>().add<Say>([](Say& say) { say.word = "b"; }).add<Wait>());
    EXPECT_EQ(diary->text, "a(");
    context->bus().dispatch(ANSWER);
    EXPECT_EQ(diary->text, "a()b(");
    EXPECT_TRUE(ends.empty());
    clock->advanceTime(1); // the first wait's own second is over too, and means nothing any more
    EXPECT_EQ(diary->text, "a()b()");
    EXPECT_EQ(ends, std::vector{FlowEnd::completed});
    EXPECT_EQ(flows->running(), 0u);
}

TEST_F(FlowsTest, AMachineChangesTheListAndItsStepsAreToldWhatTheOthersWere) {
    auto steps = ActionList::of<ShowLines>().add<Say>([](Say& say) { say.word = "b"; }).add<Wait>();
    // The pairs apply at once and not in turn: both Says become Shouts, but these do not go on to
    // become Waits. The first keeps its "b", as a Shout is a Say too.
    steps.addAfter<Say, Say>().replace({{&classOf<Say>(), &classOf<Shout>()}, {&classOf<Shout>(), &classOf<Wait>()}});
    steps.remove<ShowLines>().replace<Wait, ActionDoNothing>();
    run(steps);
    EXPECT_EQ(diary->text, "!b!a");
    EXPECT_EQ(ends, std::vector{FlowEnd::completed});
}

TEST_F(FlowsTest, AnAbortStopsTheFlowsThatObey) {
    auto spinClick = [](auto& event) { return event.reason == Reason::SPIN_CLICK; };
    run(ActionList::of<ShowLines, Say>(), spinClick);
    run(ActionList::of<ShowLines>());
    abort(Reason::GAMBLE_CLICK);
    EXPECT_EQ(diary->text, "((");
    // Two must agree, the flow by obeys and the step by its own answer. The second flow has no
    // obeys, so its lines stay.
    abort(Reason::SPIN_CLICK);
    EXPECT_EQ(diary->text, "((|");
    EXPECT_EQ(ends, std::vector{FlowEnd::aborted});
    clock->advanceTime(2);
    EXPECT_EQ(diary->text, "((|)");
    EXPECT_EQ(ends, (std::vector{FlowEnd::aborted, FlowEnd::completed}));
}

TEST_F(FlowsTest, AStepThatWillNotBeCutShortFinishesAlone) {
    run(ActionList::of<Wait, Say>(), [](auto&) { return true; });
    abort(Reason::BACK_TO_LOBBY);
    // The flow reports its end at once, while its Wait still runs; the Say after it is dropped.
    EXPECT_EQ(ends, std::vector{FlowEnd::aborted});
    clock->advanceTime(1);
    EXPECT_EQ(diary->text, "()");
    run(ActionList::of<Wait, Say>());
    // Abandoned steps neither finish nor report an end, so ends keeps its one entry.
    flows->abandonAll();
    clock->advanceTime(1);
    EXPECT_EQ(diary->text, "()(");
    EXPECT_EQ(ends.size(), 1u);
}

TEST_F(FlowsTest, AStepThatFailsEndsItsFlowWhereverTheErrorComesFrom) {
    // The errors come from execute(), the clock, the bus, a wrong record and a class that is no
    // Action.
    for (auto step : {&classOf<ThrowAtOnce>(), &classOf<ThrowLater>(), &classOf<ThrowOnAnswer>(),
                      &classOf<WrongRecord>(), &classOf<Object>()}) {
        ends.clear();
        run(ActionList::of<Say, Wait, Say>().replace({{&classOf<Wait>(), step}}));
        context->bus().dispatch(ANSWER);
        clock->advanceTime(1);
        EXPECT_EQ(ends, std::vector{FlowEnd::failed}) << step->name();
    }
    // One "a" for each of the five flows: the Say behind the failing step did not run.
    EXPECT_EQ(diary->text, "aaaaa");
}

TEST_F(FlowsTest, AFlowGoesNoFurtherWhenItsOwnerIsGone) {
    run(ActionList::of<Wait, Say>());
    owner = nullptr;
    clock->advanceTime(1);
    // The step under way still finishes, but the Say is not begun and no end is told.
    EXPECT_EQ(diary->text, "()");
    EXPECT_TRUE(ends.empty());
}

TEST_F(FlowsTest, StepsOfAStepRunInItsPlaceAndAreAbortedWithIt) {
    run(ActionList::of<Chapter, Shout>());
    EXPECT_EQ(diary->text, "a(");
    clock->advanceTime(1);
    EXPECT_EQ(diary->text, "a()a!a");
    run(ActionList::of<Chapter, Shout>(), [](auto&) { return true; });
    abort(Reason::SPIN_CLICK);
    clock->advanceTime(1);
    // The inner flow was given no obeys, yet the abort of the outer one reaches its ShowLines.
    EXPECT_EQ(diary->text, "a()a!aa(|");
    EXPECT_EQ(ends, (std::vector{FlowEnd::completed, FlowEnd::aborted}));
}

TEST_F(FlowsTest, DutiesAreDoneAlsoAfterAnAbort) {
    auto steps = ActionList::of<Wait, Shout>().add<Pay>([](Pay& pay) { pay.word = "$"; }).add<Shout>();
    run(steps, [](auto&) { return true; });
    abort(Reason::SPIN_CLICK);
    EXPECT_EQ(diary->text, "(");
    clock->advanceTime(1);
    // Both Shouts are skipped and the Pay between them is not.
    EXPECT_EQ(diary->text, "()$");
    EXPECT_EQ(ends, std::vector{FlowEnd::aborted});
    run(steps, [](auto&) { return true; });
    abort(Reason::BACK_TO_LOBBY);
    flows->abandonAll();
    // Abandoning does the duty at once, without the ")" of the wait before it.
    EXPECT_EQ(diary->text, "()$($") << "nobody waits for the rest";
}

TEST_F(FlowsTest, APlaceThatIsMissingIsAMistake) {
    auto steps = ActionList::of<Say>();
    EXPECT_THROW((steps.addAfter<Wait, Say>()), std::logic_error);
    EXPECT_THROW((steps.addBefore<Wait, Say>()), std::logic_error);
}

} // namespace
} // namespace zumo
