/*
 * Sends presses, moves and releases with rising times into a stage and checks who is hit, which
 * buttons trigger and what gestures report. The fixture drives the GPU stage and counts triggers
 * for each button; the last test drives a classic vector stage through its own pointer events.
 * Most expectations depend on the order of events, since a touch remembers where it began and a
 * gesture remembers its last move.
 */
#include "runtime/display/Button.h"
#include "runtime/display/Stage.h"
#include "runtime/input/Gesture.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace zumo;

namespace {

struct TouchTest : testing::Test {
    Ref<Stage> stage = make<Stage>(1000, 1000);
    // In milliseconds. Each event comes 16 later than the one before, about one frame at 60 a
    // second, and a test may add a rest of its own. It must not run backwards, as speeds are
    // worked out from it.
    std::uint64_t now = 0;

    void press(Point at) { stage->press(at, now += 16); }
    void move(Point at) { stage->move(at, now += 16); }
    void release(Point at) { stage->release(at, now += 16); }
    void click(Point at) {
        press(at);
        release(at);
    }
    // Covers 100 x 50 from the given corner, which the distances in the tests rely on.
    static Ref<Button> button(Sprite& parent, double x, double y) {
        auto button = parent.add<Button>(Texture::filled(0xFFFFFF, 100, 50));
        button->setPosition(x, y);
        return button;
    }
    /// Counts how often each is triggered.
    std::map<const Object*, int> triggered;
    // The button is both the sender and the owner of its listener. Asking the map for a button
    // that never triggered gives 0.
    void watch(Button& button) {
        button.addListener(Button::TRIGGERED, &button, [this](Event& event) { ++triggered[event.target()]; });
    }
};

} // namespace

TEST_F(TouchTest, finds_what_is_seen_and_touchable) {
    // A board that is turned by a quarter, with a window cut into it, in a group that is twice as large.
    auto group = stage->add<Sprite>();
    // Together the group and the board put the board's origin at 500, 100 on the stage, with each
    // unit two wide. The window of 50 x 40 then covers x 420 to 500 and y 100 to 200, and the tile
    // x 300 to 500 and y 100 to 300.
    group->setPosition(100, 100);
    group->setScale(2);
    auto board = group->add<Sprite>();
    board->setPosition(200, 0);
    board->setRotation(std::numbers::pi / 2); // its x points down on the screen, its y to the left
    auto window = board->add<Sprite>();
    window->setClipRect(Rectangle{0, 0, 50, 40});
    auto tile = window->add<Quad>(100, 100);
    auto glass = stage->add<Quad>(1000, 1000);

    struct Case {
        const char* what;
        std::function<void()> change;
        Point at;
        DisplayObject* hit;
    };
    // The changes add up: each case starts from what those before it left behind, so they cannot
    // be reordered or run alone. Empty space on the stage hits the stage itself, while a point
    // beyond its edge hits nothing, even where a child reaches out that far.
    const Case cases[] = {
        {"the glass lies above everything", [&] {}, {490, 110}, glass.get()},
        {"beyond the edge of the stage", [&] { glass->setWidth(2000); }, {1500, 110}, nullptr},
        {"what is transparent is still touched", [&] { glass->setAlpha(0); }, {490, 110}, glass.get()},
        {"what is hidden is not", [&] { glass->setVisible(false); }, {490, 110}, tile.get()},
        {"inside the window", [&] {}, {422, 198}, tile.get()},
        {"left of the window", [&] {}, {418, 110}, stage.get()},
        {"below the window", [&] {}, {490, 202}, stage.get()},
        {"no window any more", [&] { window->setClipRect({}); }, {490, 202}, tile.get()},
        {"a group is touched as one", [&] { board->setTouchGroup(true); }, {490, 110}, board.get()},
        {"an untouchable parent lets all through", [&] { group->setTouchable(false); }, {490, 110}, stage.get()},
        {"shrunk to nothing",
         [&] {
             // Undoes the case before, so that the miss comes from the scale alone.
             group->setTouchable(true);
             board->setScaleX(0);
         },
         {490, 110},
         stage.get()},
        {"off the stage", [&] { stage->setTouchable(false); }, {490, 110}, nullptr},
    };
    for (auto& test : cases) {
        test.change();
        EXPECT_EQ(stage->hitTest(test.at), test.hit) << test.what;
    }
}

TEST_F(TouchTest, buttons_trigger_when_the_touch_began_and_ended_on_them) {
    auto one = button(*stage, 0, 0), other = button(*stage, 0, 200);
    watch(*one);
    watch(*other);
    click({10, 10});
    EXPECT_EQ(triggered[one.get()], 1);
    press({10, 10});
    // This point lies on the other button, which must not trigger either, as the touch did not
    // begin there.
    release({10, 210}); // it began elsewhere
    press({10, 10});
    // The button ends at y 50, so this is 49 below it and still counts as held.
    move({10, 99}); // a slip of the finger
    release({10, 99});
    EXPECT_EQ(triggered[one.get()], 2);
    EXPECT_EQ(triggered[other.get()], 0);

    press({10, 10});
    // At 51 below the edge the button lets go, and coming back to it before the release does not
    // bring the press back.
    move({10, 101});
    EXPECT_FALSE(one->pressed());
    release({10, 10});
    one->setEnabled(false);
    click({10, 10});
    EXPECT_EQ(triggered[one.get()], 2);
}

TEST_F(TouchTest, a_popup_may_close_itself_from_its_own_button) {
    auto popup = stage->add<Sprite>();
    auto close = button(*popup, 0, 0);
    bool whole = false;
    Weak<Sprite> watched(popup);
    // The listener takes a plain pointer that hides the outer name. A Ref kept in it would hold
    // the popup alive, and its last owner could not let go.
    close->addListener(Button::TRIGGERED, close.get(), [&, popup = popup.get()](Event&) {
        popup->cleanUp();
        whole = close->cleaned() && popup->children().empty();
    });
    // From here on the tree alone keeps the popup, so it can go away in the middle of its own
    // click.
    popup = nullptr;
    click({10, 10});
    // Inside the listener the clean-up had already reached the button and emptied the popup.
    EXPECT_TRUE(whole);
    EXPECT_FALSE(watched);
    click({10, 10}); // nothing there any more
}

TEST_F(TouchTest, a_drag_goes_on_when_its_target_is_taken_away) {
    auto list = stage->add<Sprite>();
    auto tile = list->add<Quad>(100, 100);
    std::vector<TouchPhase> phases;
    list->addListener(TouchEvent::TOUCH, list.get(), [&](Event& event) {
        // There may be no touch on the list, and hovering is left out, as it can come before or
        // after the drag itself.
        auto* touch = static_cast<TouchEvent&>(event).on(*list);
        if (touch && touch->phase != TouchPhase::hover) phases.push_back(touch->phase);
    });
    press({10, 10});
    // The target was settled by the press. Neither this nor the removal of the tile may keep the
    // list from hearing the moves and the end.
    list->setTouchable(false);
    move({500, 500});
    tile->removeFromParent();
    release({600, 600});
    EXPECT_EQ(phases, (std::vector{TouchPhase::began, TouchPhase::moved, TouchPhase::ended}));
}

TEST_F(TouchTest, hovering_asks_for_the_hand_and_tells_who_is_left) {
    auto one = button(*stage, 0, 0);
    std::vector<bool> on;
    one->addListener(TouchEvent::TOUCH, one.get(),
                     [&](Event& event) { on.push_back(static_cast<TouchEvent&>(event).on(*one)); });
    move({10, 10});
    EXPECT_TRUE(stage->wantsHandCursor());
    move({500, 10});
    EXPECT_FALSE(stage->wantsHandCursor());
    EXPECT_EQ(on, (std::vector{true, false}));
}

TEST_F(TouchTest, pans_begin_past_the_slop_and_tell_each_move) {
    auto area = stage->add<Quad>(1000, 1000);
    auto pan = make<PanGesture>(area.get());
    pan->direction = Gesture::Direction::horizontal;
    std::vector<std::pair<Gesture::State, double>> heard;
    pan->addListener(Gesture::STATE, pan.get(), [&](Event&) { heard.emplace_back(pan->state(), pan->offset().x); });
    using State = Gesture::State;

    press({100, 100});
    // 200 down but just 8 to the side, which is not enough for a horizontal pan.
    move({108, 300}); // far, but not sideways
    move({115, 300});
    move({95, 300});
    release({95, 300});
    // The offset is the step since the last move, not the way from the start: 115 - 108 = 7, then
    // 95 - 115 = -20. The release repeats the last step, and the return to possible clears it.
    EXPECT_EQ(heard, (std::vector<std::pair<State, double>>{
                         {State::began, 7}, {State::changed, -20}, {State::ended, -20}, {State::possible, 0}}));
    heard.clear();
    click({100, 100});
    // A press without a pan is reported as failed before the gesture is ready again.
    EXPECT_EQ(heard, (std::vector<std::pair<State, double>>{{State::failed, 0}, {State::possible, 0}}));
}

TEST_F(TouchTest, pans_know_how_fast_the_finger_let_go) {
    auto pan = make<PanGesture>(stage->add<Quad>(1000, 1000).get());
    // Ten moves of 40 in 16 ms make 2.5 units a millisecond, which the range of 2.0 to 2.8 allows
    // for. The rest is added between the last move and the release, and after 200 ms the speed
    // must be exactly 0.
    auto drag = [&](std::uint64_t rest) { // 40 units every 16 ms
        press({100, 100});
        for (int x = 140; x <= 500; x += 40) move({double(x), 100});
        now += rest;
        release({500, 100});
        return pan->velocity().x;
    };
    EXPECT_NEAR(drag(0), 2.4, 0.4);
    EXPECT_EQ(drag(200), 0) << "it rested first";
}

TEST_F(TouchTest, pans_follow_classic_art_in_the_same_units) {
    auto classic = make<vec::Stage>();
    auto layer = make<vec::Sprite>();
    // Movement on the stage counts half in the list: 60 becomes 30 and 840 becomes 420.
    layer->setScale(2); // the layout is shown twice as large
    classic->addChild(layer);
    auto list = make<vec::Sprite>();
    list->addChild(make<vec::Shape>(Rectangle{0, 0, 100, 100}));
    layer->addChild(list);
    auto pan = make<PanGesture>(list.get());
    std::vector<double> moves;
    pan->addListener(Gesture::STATE, pan.get(), [&](Event&) { moves.push_back(pan->offset().y); });
    auto point = [&](PointerEvent::Action action, Point at) { classic->pointer({action, at, now += 16}); };
    point(PointerEvent::Action::press, {100, 100});
    point(PointerEvent::Action::move, {100, 160});
    point(PointerEvent::Action::move, {100, 1000}); // outside, and still dragged
    point(PointerEvent::Action::release, {100, 1000});
    // Nothing is pressed any more, so this adds no entry. The last two are the end, with the step
    // repeated, and the reset to 0.
    point(PointerEvent::Action::move, {100, 100});
    EXPECT_EQ(moves, (std::vector<double>{30, 420, 420, 0}));
}
