/*
 * Builds small display trees and checks what they announce, how they measure themselves, who gets
 * frames and how they are cleaned up. A watcher on the stage writes down names as objects enter
 * and leave, and may change the tree from inside those calls. The measuring test carries one tree
 * through many changes, so each expectation builds on the steps before it. The last test plays a
 * film clip by hand, without a clock.
 */
#include "runtime/display/FrameClip.h"
#include "runtime/display/Stage.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace zumo;

namespace {

// Writes down the name first and calls the handler afterwards, so a handler that changes the tree
// already finds its own object in the list. Both handlers do nothing until a test sets them.
struct Watcher final : Object, TreeObserver {
    std::vector<std::string> heard;
    std::function<void(DisplayObject&)> onEntered = [](auto&) {};
    std::function<void(DisplayObject&)> onLeft = [](auto&) {};
    void entered(Object& view) override {
        auto& object = dynamic_cast<DisplayObject&>(view);
        heard.push_back("+" + object.name());
        onEntered(object);
    }
    void left(Object& view) override {
        auto& object = dynamic_cast<DisplayObject&>(view);
        heard.push_back("-" + object.name());
        onLeft(object);
    }
};

// The name is set before the object joins a tree, as the watcher reads it at the moment of
// entering.
template<class T = Sprite, class... Args>
Ref<T> named(const char* name, Args&&... args) {
    auto object = make<T>(std::forward<Args>(args)...);
    object->setName(name);
    return object;
}

using Names = std::vector<std::string>;

} // namespace

TEST(Tree, tells_of_parents_first_and_of_what_their_handlers_add) {
    auto stage = make<Stage>(100, 100);
    auto watcher = make<Watcher>();
    stage->addObserver(watcher.get());
    auto room = named("room"), reel = named("reel"), tile = named("tile");
    room->addChild(reel);
    // The room's mediator adds to a part that nobody has announced yet: both are known when its call returns.
    watcher->onEntered = [&](DisplayObject& view) {
        if (&view != room.get()) return;
        // The reel is in the tree but its turn has not come yet. Adding to it has to announce the
        // reel first and then the tile, and the outer walk must not announce them again, which the
        // same check after addChild shows.
        reel->addChild(tile);
        EXPECT_EQ(watcher->heard, (Names{"+room", "+reel", "+tile"}));
    };
    stage->addChild(room);
    EXPECT_EQ(watcher->heard, (Names{"+room", "+reel", "+tile"}));

    watcher->heard.clear();
    stage->addChild(tile); // moved, not removed
    EXPECT_TRUE(watcher->heard.empty());
    // Back into the reel, so that the removal below goes through three levels.
    reel->addChild(tile);

    // A mediator cleans its view while the removal goes on.
    watcher->onLeft = [&](DisplayObject& view) { view.cleanUp(); };
    room->removeFromParent();
    EXPECT_EQ(watcher->heard, (Names{"-tile", "-reel", "-room"}));
    EXPECT_TRUE(stage->children().empty());
    EXPECT_TRUE(tile->cleaned());
}

TEST(Tree, measures_and_resizes) {
    auto stage = make<Stage>(1000, 1000);
    auto box = stage->add<Sprite>();
    box->setPosition(100, 50);
    box->setScale(2);
    // Without content the box has no size, but it still has a place.
    EXPECT_EQ(box->boundsIn(*stage), (Rectangle{100, 50, 0, 0}));
    auto near = box->add<Quad>(40, 20), far = box->add<Quad>(10, 10);
    far->setPosition(90, 90);
    far->setVisible(false);                      // hidden children count
    box->add<Sprite>()->setPosition(5000, 5000); // empty ones do not
    // The far quad ends at 90 + 10 = 100 both ways, and the scale of 2 makes that 200.
    EXPECT_EQ(box->boundsIn(*stage), (Rectangle{100, 50, 200, 200}));
    EXPECT_EQ(near->boundsIn(*far), (Rectangle{-90, -90, 40, 20}));
    // The width is reached through the horizontal scale alone: 100 units shown as 50 make it 0.5,
    // and the height stays 200. The window of 50 x 30 then measures 25 x 60 on the stage.
    box->setWidth(50);
    EXPECT_EQ(box->width(), 50);
    EXPECT_EQ(box->height(), 200);
    box->setClipRect(Rectangle{0, 0, 50, 30});
    EXPECT_EQ(box->boundsIn(*stage), (Rectangle{100, 50, 25, 60}));

    near->setRotation(std::numbers::pi / 2);
    // The quarter turn about the corner puts the 40 x 20 quad at x -20 to 0 and y 0 to 40. Moving
    // the pivot to the middle must leave it there, or the edges checked next would be -10 and 20.
    near->centerPivot();
    Rectangle turned = near->boundsIn(*box);
    EXPECT_NEAR(turned.x, -20, 1e-9);
    EXPECT_NEAR(turned.bottom(), 40, 1e-9);
    near->setScaleX(0 / 0.0); // shown nowhere rather than anywhere
    EXPECT_TRUE(near->boundsIn(*stage).empty());
    // 100 + 10 * 0.5 is 105 and 50 + 10 * 2 is 70; the window does not matter to the conversion.
    EXPECT_EQ(stage->toLocal(box->toGlobal({10, 10})), (Point{105, 70}));
}

TEST(Tree, sends_frames_to_who_listens_and_is_there) {
    auto stage = make<Stage>(100, 100);
    auto view = make<Sprite>();
    double time = 0;
    view->addListener(DisplayObject::ENTER_FRAME, view.get(),
                      [&](Event& event) { time += static_cast<FrameEvent&>(event).seconds; });
    // The times are powers of two, so the sum tells which frames arrived: 2 + 8 = 10 are the two
    // sent while the view was on the stage.
    stage->advance(1);
    stage->addChild(view);
    stage->advance(2);
    view->removeFromParent();
    stage->advance(4);
    stage->addChild(view);
    stage->advance(8);
    EXPECT_EQ(time, 10);
}

TEST(Tree, cleans_up_every_level_whatever_fails) {
    struct Faulty final : Sprite {
        void cleanUp() override { throw std::runtime_error("on purpose"); }
    };
    auto stage = make<Stage>(100, 100);
    auto screen = stage->add<Sprite>();
    // Added ahead of its sibling, so that its exception comes while there is still something left
    // to clean, one level further down.
    auto faulty = screen->add<Faulty>();
    auto button = screen->add<Sprite>()->add<Quad>(10, 10);
    screen->cleanUp();
    // Cleaning twice must do no harm.
    screen->cleanUp();
    EXPECT_TRUE(screen->cleaned() && button->cleaned());
    EXPECT_FALSE(faulty->parent());
    EXPECT_TRUE(stage->children().empty());
}

TEST(FrameClipTest, completes_after_its_last_frame) {
    std::vector<Ref<Texture>> frames;
    for (int i = 0; i < 3; ++i) frames.push_back(Texture::filled(0, 1, 1));
    // Three frames at 10 a second make a round of 0.3 s.
    auto clip = make<FrameClip>(frames, 10);
    int completed = 0;
    clip->addListener(FrameClip::COMPLETE, clip.get(), [&](Event&) { ++completed; });
    auto play = [&](double seconds) {
        // The number of steps is rounded, since 0.29 * 100 may come out slightly below 29 and
        // would then be compared wrongly.
        for (int i = 0; i < std::lround(seconds * 100); ++i) clip->advanceTime(0.01);
    };
    play(0.29);
    EXPECT_EQ(std::pair(clip->currentFrame(), completed), std::pair(2, 0));
    play(0.31);
    // 0.29 + 0.31 is 0.6 s, exactly two rounds, so the clip is back at its first frame.
    EXPECT_EQ(std::pair(clip->currentFrame(), completed), std::pair(0, 2));
    clip->setLoop(false);
    play(1);
    // Without the loop it stays on the last frame and completes once more, however long it goes
    // on.
    EXPECT_EQ(std::pair(clip->currentFrame(), completed), std::pair(2, 3));
    clip->removeFrame(2);
    clip->removeFrame(0);
    // One frame is left by now, and a clip must keep at least that one.
    EXPECT_THROW(clip->removeFrame(0), std::logic_error);
}
