/*
 * Checks the toolkit's widgets one at a time: buttons, panning, number and text fields, particles,
 * pooled animations and scripted movement. Most tests build a small stage, feed it touches or
 * steps of time by hand, and read back positions, frames or the events that were heard. The pool's
 * fixture instead plays the loader: it holds each request until the test answers it, so the order
 * of requests and late answers can be tested.
 */
#include "runtime/display/Stage.h"
#include "slots/shell/PanContainer.h"
#include "slots/toolkit/AnimationsPool.h"
#include "slots/toolkit/DigitalNumberSprite.h"
#include "slots/toolkit/LayerdTextField.h"
#include "slots/toolkit/MovieclipButton.h"
#include "slots/toolkit/PS_AssetInstances.h"
#include "slots/toolkit/ScriptAnimator.h"
#include "slots/toolkit/VistrelButton.h"

#include "runtime/core/Json.h"
#include "runtime/mvc/Context.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class ButtonTest : public testing::Test {
protected:
    ButtonTest() {
        stage->addChild(button);
        button->nativeDispatcher().addListener(VistrelButton::TRIGGERED, stage.get(), [this](Event& event) {
            auto& pressed = dynamic_cast<ButtonEvent&>(event);
            // The end of a long press is asked for first, so an event with both flags counts as
            // the end.
            heard += pressed.isLongPressTouchEnd ? "end " : pressed.isLongPress ? "long " : "tap ";
            if (onTrigger) onTrigger();
        });
    }
    // Plays one whole touch and returns only what was heard during it. The time passes in two
    // equal steps, so 1.2 s is two steps of 0.6 s. A handler set in onTrigger stays in force for
    // later calls until it is replaced.
    std::string hold(double seconds, Point releaseAt = {50, 20}) {
        heard.clear();
        stage->press({50, 20}, 0);
        stage->advance(seconds / 2);
        stage->advance(seconds / 2);
        stage->move(releaseAt, 0);
        stage->release(releaseAt, 0);
        return heard;
    }
    Ref<Stage> stage = make<Stage>(1280, 800);
    Ref<VistrelButton> button = make<VistrelButton>();
    std::string heard;
    std::function<void()> onTrigger;
};

TEST_F(ButtonTest, TellsTapsAndLongPressesApart) {
    EXPECT_EQ(hold(0.3), "tap ");
    EXPECT_EQ(hold(1.2), "long ") << "told at the release";
    // Until now a long press was told once, at the release. From here on it is told while the
    // finger is down, and the release adds its end.
    button->setLongPress(true);
    EXPECT_EQ(hold(0.3), "tap ");
    EXPECT_EQ(hold(1.2), "long end ");
    EXPECT_EQ(hold(1.2), "long end ") << "each press anew";
    // At y 200 the release is too far away to count, while y 80 still does. A long press has been
    // told by then, so slipping off only takes away its end.
    EXPECT_EQ(hold(0.3, {50, 200}), "") << "slipped off";
    EXPECT_EQ(hold(1.2, {50, 200}), "long ");
    EXPECT_EQ(hold(0.3, {50, 80}), "tap ") << "close by";
    // Called from inside the listener, this makes one hold tell its long press twice, and no end
    // follows.
    onTrigger = [&] { button->triggerAgain(); };
    EXPECT_EQ(hold(1.2), "long long ");
    // The button stays disabled after this hold, which is why the next one is silent.
    onTrigger = [&] { button->setEnabled(false); };
    EXPECT_EQ(hold(1.2), "long ") << "disabled while it was held";
    EXPECT_EQ(hold(0.3), "");
}

TEST(MovieclipButtonTest, LooksAsItIsTouched) {
    auto stage = make<vec::Stage>();
    auto clip = make<vec::Clip>();
    // The three frames are the button's looks: 1 at rest, 2 while pressed, 3 when selected.
    clip->setTimeline(3, {});
    clip->addChild(make<vec::Shape>(Rectangle{0, 0, 100, 50}));
    // Set before the button is made, to see that resetMode leaves the clip with the filter it came
    // with.
    clip->setFilters({vec::Glow{}});
    stage->addChild(clip);
    int clicks = 0;
    auto button = make<MovieclipButton>(clip, [&] { ++clicks; });
    auto point = [&](PointerEvent::Action action, Point at) {
        stage->pointer({action, at, 0});
        return clip->currentFrame();
    };
    using Action = PointerEvent::Action;
    EXPECT_EQ(point(Action::press, {10, 10}), 2);
    EXPECT_EQ(point(Action::release, {10, 10}), 1);
    EXPECT_EQ(point(Action::press, {10, 10}), 2);
    // Slipping off brings back frame 1, and the release out there adds no click.
    EXPECT_EQ(point(Action::move, {300, 10}), 1) << "slipped off";
    point(Action::release, {300, 10});
    EXPECT_EQ(clicks, 1);

    button->selectedMode();
    EXPECT_EQ(point(Action::press, {10, 10}), 3) << "out of play";
    point(Action::release, {10, 10});
    button->resetMode();
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(clip->filters().size() == 1 && std::holds_alternative<vec::Glow>(clip->filters()[0]));
    point(Action::press, {10, 10});
    point(Action::release, {10, 10});
    EXPECT_EQ(clicks, 2);
}

TEST(PanContainerTest, ItsContentFollowsTheFingerToItsEdges) {
    auto stage = make<Stage>(1280, 800);
    auto pan = stage->add<PanContainer>(Rectangle{0, 0, 400, 300});
    pan->setPosition(100, 100);
    // The content is 1000 wide in a view of 400, so its x can go from 0 down to 400 - 1000 = -600.
    // Its height equals the view's, so the 50 that each drag goes down move nothing.
    pan->container().add<Quad>(1000, 300);
    auto drag = [&](double distance) {
        stage->press({300, 200}, 0);
        stage->move({300 + distance, 250}, 0);
        stage->release({300 + distance, 250}, 0);
        return pan->container().position();
    };
    EXPECT_EQ(drag(50), Point()) << "nothing lies beyond its edge";
    EXPECT_EQ(drag(-150), (Point{-150, 0}));
    // From -150 this would lead to -850, and the edge holds it at -600.
    EXPECT_EQ(drag(-700), (Point{-600, 0}));
    // A quarter of the content's width is 250, which takes x from -600 to -350.
    pan->move(0.25, true);
    EXPECT_EQ(pan->container().x(), -350);
    pan->horizontalScrollLocked = true;
    EXPECT_EQ(drag(100).x, -350);
}

TEST(InteractiveObjectTest, TriggersWhereTheTouchEnds) {
    auto stage = make<Stage>(1280, 800);
    auto view = stage->add<VistrelInteractiveObject>();
    view->add<Quad>(100, 40);
    int tree = 0, own = 0;
    view->addListener(VistrelInteractiveObject::TRIGGERED, stage.get(), [&](Event&) { ++tree; });
    view->nativeDispatcher().addListener(VistrelInteractiveObject::TRIGGERED, stage.get(), [&](Event&) { ++own; });
    // The second touch ends 5 below the 40 high quad and does not count; there is no margin here
    // as there is for VistrelButton. Both counters therefore stay at one.
    for (Point end : {Point{50, 20}, Point{50, 45}}) {
        stage->press({5, 5}, 0);
        stage->release(end, 0);
    }
    EXPECT_EQ(tree, 1);
    EXPECT_EQ(own, 1);
    view->setEnabled(false);
    stage->press({5, 5}, 0);
    stage->release({5, 5}, 0);
    EXPECT_EQ(tree, 1);
}

TEST(DigitalNumberTest, DrawsOneGlyphForEachCharacter) {
    std::vector<Ref<Texture>> glyphs;
    for (int i = 0; i < 14; ++i) glyphs.push_back(Texture::filled(0, 10, 20));
    auto number = make<DigitalNumberSprite>(glyphs);
    // Lists the index of each child's texture among the glyphs. It compares the textures
    // themselves, so it does not matter that they look alike, and it relies on each child being an
    // Image.
    auto shown = [&] {
        std::string frames;
        for (auto& child : number->children()) {
            auto& texture = static_cast<Image&>(*child).texture();
            frames += fmt::format("{} ", std::ranges::find(glyphs, texture) - glyphs.begin());
        }
        return frames;
    };
    number->setValue(1234.5);
    // Digits 1 to 9 use glyphs 0 to 8, and 0 uses glyph 9. 1234.5 is rounded to 1235, hence 0 1 2
    // 4.
    EXPECT_EQ(shown(), "0 1 2 4 ");
    number->setGrouped(true);
    number->setValue(1234.5);
    // Glyph 10 separates the thousands; the text below uses the same one for its point.
    EXPECT_EQ(shown(), "0 10 1 2 4 ");
    number->setGrouped(false);
    number->setValue(1234.5);
    // Takes effect on the number already shown: 1235 is filled up to 001235.
    number->setMinNumOfDigits(6);
    EXPECT_EQ(shown(), "9 9 0 1 2 4 ");
    // Six glyphs of 10 by 20 are 60 wide, and the number is centred on its origin.
    EXPECT_EQ(number->boundsIn(*number), (Rectangle{-30, -10, 60, 20}));
    number->setMinNumOfDigits(0);
    number->setText("2.5K A1");
    // K has glyph 12. The space and the A have none of their own and appear as glyph 9, so each
    // character still takes up one place.
    EXPECT_EQ(shown(), "1 10 4 12 9 9 0 ");

    number = make<DigitalNumberSprite>(std::vector(glyphs.begin(), glyphs.begin() + 10));
    number->setGrouped(true);
    number->setValue(1234);
    EXPECT_EQ(shown(), "0 1 2 3 ") << "there is no sign for thousands";
}

TEST(LayerdTextTest, BreaksAndAlignsLines) {
    auto label = make<LayerdTextField>(
        200, std::vector<LayerdTextField::Layer>{{Font::IMPACT, 30}, {Font::ARIAL, 24, 0xFFFFFF, true, {0, -2}}}, 4);
    // The text holds a backslash and an n, not a line break, and the field must break there too.
    // The second part is too wide for 200 and wraps, which makes three lines or more.
    label->setText("WWW \\n  you win every day ");
    auto& lines = label->children();
    ASSERT_GE(lines.size(), 3u);
    EXPECT_EQ(static_cast<Sprite&>(*lines[0]).children().size(), 1u);
    double middle = lines[0]->boundsIn(*label).center().x;
    EXPECT_NEAR(middle, 100, 0.6);
    // The larger font size, 30, and the spacing of 4 make 34.
    EXPECT_NEAR(lines[2]->y() - lines[1]->y(), 34, 1e-9);
    label->setAlign(Align::start);
    for (auto& line : label->children()) EXPECT_EQ(line->x(), 0);
}

TEST(ParticleTest, ReadsDesignersFilesAndLeavesATrail) {
    std::string file = R"(<particleEmitterConfig><emitterType value="0"/><maxParticles value="200"/>
        <particleLifeSpan value="2"/><FinishParticleSizeVariance value="3"/><speed value="0"/><angle value="90"/>
        <startParticleSize value="10"/><startColor red="1" green="1" blue="1" alpha="1"/>
        <blendFuncSource value="770"/><blendFuncDestination value="1"/></particleEmitterConfig>)";
    auto config = ParticleConfig::parse(file, "stars.pex");
    EXPECT_EQ(config.lifespan.value, 2);
    EXPECT_EQ(config.endSize.variance, 3);
    EXPECT_NEAR(config.emitAngle.value, std::numbers::pi / 2, 1e-9);

    auto stars = make<PDParticleSystem_2>(config, Texture::filled(0xFFFFFF, 16, 16));
    // 200 particles that live 2 s each make 100 a second. After one second about 100 are there,
    // and none has yet reached its end.
    EXPECT_EQ(stars->emissionRate(), 100);
    stars->setEmitterX(100);
    stars->start();
    stars->advanceTime(1);
    EXPECT_NEAR(stars->particles(), 100, 1);

    auto injector = make<Injector>();
    injector->mapValue(make<GameFolders>(Folders::under("nowhere", "nowhere")));
    // Files that are not there give a system with room for no particles, not an exception.
    EXPECT_EQ(injector->make<PS_AssetInstances>()->create("gone", "gone")->capacity(), 0);

    // Changes only the source of the blending to a number the parser does not accept. That must be
    // refused just as broken XML is.
    file.replace(file.find("770"), 3, "776");
    EXPECT_THROW(ParticleConfig::parse(file, "stars.pex"), DataError);
    EXPECT_THROW(ParticleConfig::parse("<particle", "stars.pex"), DataError);
}

class AnimationsPoolTest : public testing::Test {
protected:
    AnimationsPoolTest() {
        context->bus().addListener(LoadAssetEvent::LOAD, context.get(), [this](Event& event) {
            auto& load = dynamic_cast<LoadAssetEvent&>(event);
            asked += load.assetId + " ";
            // Keeps the event alive after the dispatch, so that a test can answer it later, or not
            // at all.
            waiting.push_back(Ref<LoadAssetEvent>(&load));
        });
    }
    /// The sheet asked for last arrives with these textures.
    void arrive(std::vector<std::string> names) {
        AssetContent content;
        auto atlas = make<TextureAtlas>(Texture::filled(0, 10, 10));
        for (auto& name : names) atlas->addPart(name, {0, 0, 10, 10});
        content.object = atlas;
        // The request stays in the list after its answer, so the test must let the pool ask again
        // before it answers the next sheet.
        waiting.back()->success(content);
    }
    std::size_t frames(std::string_view id) { return pool->getAnimationModel(id)->textures.size(); }

    Ref<Context> context = make<Context>();
    Ref<AnimationsPool> pool = context->injector().make<AnimationsPool>();
    std::vector<Ref<LoadAssetEvent>> waiting;
    std::string asked;
    int done = 0, failures = 0;
    Callback<> finished{context.get(), [this] { ++done; }};
    Callback<> failed{context.get(), [this] { ++failures; }};
    // The length may be a string or a number. No test offers a texture for "later" while the pool
    // still wants one, so that animation must not come into being.
    Value settings = parseJson(R"({
        "spritesheet": {"lobby": {"asset_id": 7}, "room": {"asset_id": 8}},
        "animations": {"coin": {"prefix": "coin_", "length": "3", "rotation": -90, "loop": 0},
                       "button": {"prefix": "button_", "length": 2, "classname": "VistrelButton"},
                       "later": {"prefix": "later_", "length": 1}}})");
};

TEST_F(AnimationsPoolTest, LoadsSheetsOneByOneAndCutsAnimationsFromThem) {
    // Gives the room's sheet its priority of 200, by which it is thrown out at the end of the
    // test.
    auto room = make<AssetVO>(parseJson(R"({"id": 8, "remote_url": "r", "priority": 200})"));
    pool->init(settings, {room}, true, finished, failed);
    EXPECT_EQ(asked, "7 ");
    // Frames 1 and 3 of the coin come with the first sheet, 1 and 2 with the second. Together they
    // make three, and frame 1 is taken from the sheet that came later.
    arrive({"coin_0001", "coin_0003", "button_0001"});
    EXPECT_EQ(asked, "7 8 ");
    EXPECT_EQ(done, 0);
    arrive({"coin_0001", "coin_0002", "button_0002"});
    EXPECT_EQ(done, 1);

    EXPECT_EQ(frames("coin"), 3u);
    EXPECT_EQ(pool->getAnimationModel("coin")->textures[0], pool->getAtlas("room")->texture("coin_0001"))
        << "the newer sheet counts";
    auto coin = pool->getAnimation("coin");
    // The -90 of the settings reads back as 270.
    EXPECT_NEAR(coin->rotationDegree(), 270, 1e-9);
    EXPECT_FALSE(coin->loop());
    EXPECT_TRUE(dynamic_cast<VistrelButton*>(&pool->getAnimation("button")->display()));
    EXPECT_FALSE(pool->isAnimationKeyExist("later"));

    // Removes the room's sheet and with it the coin that used its frames. The lobby's sheet stays,
    // so there is still an atlas with coin textures.
    pool->cleanSpriteSheetByPriority(200);
    EXPECT_FALSE(pool->getAnimation("coin"));
    EXPECT_TRUE(pool->getAtlasPool("coin_"));
}

TEST_F(AnimationsPoolTest, ASheetThatNeverComesIsAFailureThatCanBeMadeGood) {
    pool->init(settings, {}, false, finished, failed);
    arrive({"coin_0001"});
    waiting.back()->failure();
    EXPECT_EQ(done, 0);
    EXPECT_EQ(failures, 1);
    EXPECT_FALSE(pool->initialized());
    // The first sheet is kept after the failure, so only sheet 8 is asked for again.
    pool->init(settings, {}, false, finished, failed);
    EXPECT_EQ(asked, "7 8 8 ") << "asks again for what is missing";
    arrive({"coin_0002"});
    EXPECT_EQ(done, 1);
    // Frame 3 is in neither sheet, and the coin makes do with the two that came.
    EXPECT_EQ(frames("coin"), 2u);

    pool->cleanUp();
    pool->init(settings, {}, false, finished, failed);
    pool->cleanUp();
    // Answers a request made before the last cleanUp. It must no longer report success, so done
    // stays at one.
    arrive({"later_0001"});
    EXPECT_EQ(done, 1);
}

TEST(AnimationTest, PlaysThroughAndSaysSo) {
    auto stage = make<Stage>(1280, 800);
    auto model = make<AnimationModel>("coin", parseJson(R"({"loop": 0})"));
    for (int i = 0; i < 4; ++i) model->textures.push_back(Texture::filled(0, 10, 10));
    auto coin = stage->add<Animation>(*model, 10);
    int complete = 0;
    coin->addListener(FrameClip::COMPLETE, stage.get(), [&](Event&) { ++complete; });
    // Four frames at 10 a second last 0.4 s. The clip does not loop, so after a full second it has
    // completed once and rests on its last frame, 3.
    for (int i = 0; i < 10; ++i) stage->advance(0.1);
    EXPECT_EQ(complete, 1);
    EXPECT_EQ(coin->currentFrame(), 3);
    coin->gotoAndPlay(0);
    coin->stopAt(2);
    for (int i = 0; i < 10; ++i) stage->advance(0.1);
    // Frames count from 0 here, but stopAt(2) means the second one, which is index 1.
    EXPECT_EQ(coin->currentFrame(), 1);
}

TEST(ScriptAnimatorTest, MovesChildrenFrameByFrame) {
    // Eleven frames with keys from 1: frame i puts the child at x = 10 * i, while the parent stays
    // at 5. So a child's x tells which frame was applied.
    Value script = Value::record();
    for (int i = 1; i <= 11; ++i)
        script.set(std::to_string(i),
                   parseJson(fmt::format(R"({{"x": 5, "a": 1, "ch": [{{"x": {}, "y": 0, "sX": 1, "sY": 1, "a": 0.5,
                                              "fl": [{{"type": "glow", "c": 255}}, {{"type": "blur"}}]}}]}})",
                                         i * 10)));
    struct Case {
        double step;
        // The frames seen after each sixtieth of a second. A step of 1.5 gives 3, 4.5, 6, 7.5, 9
        // and 10.5, with halves shown as the next frame, and the last frame is held. A step of 0.4
        // moves on by whole frames, just as 1 does.
        std::string frames;
    } cases[] = {{1, "2 3 4 5 6 7 8 9 10 11 11 "}, {2, "4 6 8 10 11 11 "}, {1.5, "3 5 6 8 9 11 11 "}, {0.4, "2 3 4 "}};
    for (auto& [step, expected] : cases) {
        auto stage = make<vec::Stage>();
        auto coins = make<vec::Sprite>();
        auto coin = coins->add<vec::Sprite>();
        auto animator = stage->add<ScriptAnimator>(coins, script, 11, step);
        // Frame 12 lies beyond the script's eleven, and playing starts from the beginning.
        animator->gotoAndPlay(12);
        std::string frames;
        // Stops by the length of the text, so wrong frames end the loop too and show up in the
        // comparison.
        while (frames.size() < expected.size()) {
            stage->advance(1 / 60.0);
            frames += fmt::format("{} ", animator->currentFrame());
        }
        EXPECT_EQ(frames, expected);
        EXPECT_EQ(coins->x(), 5);
        EXPECT_EQ(coin->x(), animator->currentFrame() * 10);
        // The script names two filters, a glow and a blur, and one of them reaches the child.
        EXPECT_EQ(coin->filters().size(), 1u);

        int done = 0, frameCount = 0;
        animator->playTimes(2, Callback<>(stage.get(), [&] { ++done; }));
        // The limit of 1000 steps turns a callback that never comes into a failed check rather
        // than an endless loop.
        for (; done == 0 && frameCount < 1000; ++frameCount) stage->advance(1 / 60.0);
        EXPECT_GE(frameCount, 10);
        EXPECT_LT(frameCount, 1000);
    }
    // Asking for 12 frames of a script that has 11 is refused at construction.
    EXPECT_THROW(make<ScriptAnimator>(make<vec::Sprite>(), script, 12), DataError);
}

} // namespace
} // namespace zumo
