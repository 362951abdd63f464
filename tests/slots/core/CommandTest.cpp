/*
 * Drives three things through a real context: commands that outlive their execute() while answers
 * are owed, a queue that holds back events of one type until another type reports completion, and
 * the values a remote call is turned into. The test event carries both the input (how many answers
 * to expect) and a log the command writes to. A test keeps the event, so it can still read how the
 * command ended, and call its callbacks, after the command is gone.
 */
#include "slots/core/ApplicationEvent.h"
#include "slots/core/EventQueue.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsCommand.h"

#include "runtime/mvc/Context.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

constexpr EventType ASK{"Test.ask"};
constexpr EventType DONE{"Test.done"};

struct AskEvent final : GameEvent {
    explicit AskEvent(EventType type, int answers) : GameEvent(type), answers(answers) {}
    int answers;
    std::vector<Callback<const Value&>> callbacks;
    std::string log;
};

struct AskCommand final : SlotsCommand {
    void execute() override {
        // Without this the command would not take part in the release request;
        // EndsOnRequestAndOnRestart relies on it for the "stop " in the log.
        releaseOnRequest();
        // Held by reference because onAnswer() and the cleanup write to the log long after
        // execute() has returned.
        ask = Ref<AskEvent>(&event<AskEvent>());
        // Each expected answer is paired with one callback. With 0 answers the loop is skipped,
        // nothing is owed and the command is cleaned up at once.
        for (int i = 0; i < ask->answers; ++i) {
            expectAnswer();
            ask->callbacks.push_back(answer(&AskCommand::onAnswer));
        }
        // A negative count skips the loop too, so this failure happens with no answer outstanding.
        if (ask->answers < 0) throw std::runtime_error("no such number");
    }
    void onAnswer(const Value& value) {
        if (!value.isText()) throw std::runtime_error("not a text");
        ask->log += value.asText();
    }
    void cleanUpOnReleaseRequest() override { ask->log += "stop "; }
    void cleanUp() override { ask->log += "clean"; }
    Ref<AskEvent> ask;
};

class CommandTest : public testing::Test {
protected:
    CommandTest() {
        context->startup();
        context->commands().map<AskCommand, AskEvent>(ASK);
        // Counts how often the bus announces that no command is left alive, which tells a finished
        // command from one still waiting.
        context->bus().addListener(SlotGameEvent::RELEASED_ALL_ALIVE_COMMANDS, listener.get(),
                                   [this](Event&) { ++quiet; });
    }
    Ref<AskEvent> ask(int answers) {
        auto event = make<AskEvent>(ASK, answers);
        context->bus().dispatch(*event);
        return event;
    }
    Ref<Context> context = make<Context>();
    Ref<Object> listener = make<Object>();
    int quiet = 0;
};

TEST_F(CommandTest, LivesUntilItsLastAnswer) {
    auto none = ask(0);
    EXPECT_EQ(none->log, "clean");
    EXPECT_EQ(quiet, 1);

    auto two = ask(2);
    // Answers come in reverse order. After "b " one is still owed, so quiet stays at 1 and no
    // "clean" is logged yet.
    two->callbacks[1]("b ");
    EXPECT_EQ(two->log, "b ");
    EXPECT_EQ(quiet, 1);
    two->callbacks[0]("a ");
    EXPECT_EQ(two->log, "b a clean");
    EXPECT_EQ(quiet, 2);
    // A callback used again after the command has ended must change nothing.
    two->callbacks[0]("late ");
    EXPECT_EQ(two->log, "b a clean");
    EXPECT_EQ(context->commands().detained(), 0u);
}

TEST_F(CommandTest, EndsWhenItFails) {
    EXPECT_EQ(ask(-1)->log, "clean");
    auto answered = ask(2);
    // A number is not a text, so onAnswer() throws. That ends the command although its second
    // answer never came.
    answered->callbacks[0](17);
    EXPECT_EQ(answered->log, "clean");
    EXPECT_EQ(quiet, 2);
}

TEST_F(CommandTest, EndsOnRequestAndOnRestart) {
    auto interrupted = ask(1);
    context->bus().dispatch<SlotGameEvent>(SlotGameEvent::RELEASE_ALL_ALIVE_COMMANDS);
    EXPECT_EQ(interrupted->log, "stop clean");
    auto restarted = ask(1);
    context->bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
    // A restart cleans up without the "stop " that a release request brings.
    EXPECT_EQ(restarted->log, "clean");
    EXPECT_EQ(quiet, 2);
}

TEST_F(CommandTest, QueueLetsOneEventThroughAtATime) {
    auto manager = context->injector().make<EventQManager>();
    manager->initService();
    manager->registerQueue(ASK, DONE);
    auto first = ask(0), second = ask(0), third = ask(0), fourth = ask(0);
    auto arrived = [&] { return first->log.size() + second->log.size() + third->log.size() + fourth->log.size(); };
    EXPECT_EQ(first->log, "clean");
    // "clean" has five letters, so 5 means that one of the four events got through and three are
    // held.
    EXPECT_EQ(arrived(), 5u);
    context->bus().dispatch(DONE);
    EXPECT_EQ(second->log, "clean");
    EXPECT_EQ(arrived(), 10u);
    // Removing the queue lets the remaining two go at once: 10 + 2 * 5 = 20. Later events pass
    // unhindered.
    manager->deRegister(ASK);
    EXPECT_EQ(arrived(), 20u);
    EXPECT_EQ(ask(0)->log, "clean");
}

TEST(RemoteCallTest, SendsTheFieldsOfBaseAndRecord) {
    struct GiftVO final : AMFDataVO {
        std::vector<std::string> friends{"a", "b"};
        int count = 0;
        void fields(Fields& f) override {
            // Supplies send_immediate and user_id; without it the call would carry just friends
            // and count.
            AMFDataVO::fields(f);
            f("friends", friends)("count", count);
        }
    };
    auto call = make<AMFCallVO>("Gifts.sendGift", make<GiftVO>());
    EXPECT_EQ(call->callData(), Value::list({"Gifts.sendGift", Value::record({{"send_immediate", false},
                                                                              {"user_id", ""},
                                                                              {"friends", Value::list({"a", "b"})},
                                                                              {"count", 0}})}));
    EXPECT_EQ(make<AMFCallVO>("Game.startUp")->callData(), Value::list({"Game.startUp", Value::list()}));
    // toObject() leaves out false, empty text and 0, whereas callData() above sends them.
    EXPECT_EQ(make<GiftVO>()->toObject(), Value::record({{"friends", Value::list({"a", "b"})}}));
}

} // namespace
} // namespace zumo
