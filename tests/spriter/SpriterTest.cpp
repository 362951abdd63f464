/*
 * Checks how skeletal animations are read from JSON or XML and how clips made from them are
 * played. The clip tests take a clip from the factory, hand it a rig through arrive() at a moment
 * of their choosing, and move time on with advanceTime(), whose seconds become milliseconds on the
 * animation's clock. The last tests build ScmlData directly, to look at its keys, defaults and
 * refusals without any clip. Most tests share the rig in wave, and some break one reference in a
 * copy of its text.
 */
#include "spriter/SpriterMCFactory.h"

#include "runtime/core/Json.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

using spriter::ScmlData;

/// An arm that turns by 90 degrees within 400 ms, and a hand at its end. The hand shows another file from 200 ms on.
const char* const wave = R"({
  "folder": [{"name": "", "file": [{"name": "arm.png"}, {"name": "1.png"}, {"name": "2.png"}]}],
  "entity": [{"animation": [
    {"name": "wave", "length": 1000, "looping": "false",
     "mainline": {"key": [
        {"id": 0, "bone_ref": [{"id": 0, "timeline": 0, "key": 0}],
                  "object_ref": [{"id": 0, "timeline": 1, "key": 0, "parent": 0}]},
        {"id": 1, "time": 200, "bone_ref": [{"id": 0, "timeline": 0, "key": 0}],
                  "object_ref": [{"id": 0, "timeline": 1, "key": 1, "parent": 0}]},
        {"id": 2, "time": 400, "bone_ref": [{"id": 0, "timeline": 0, "key": 1}],
                  "object_ref": [{"id": 0, "timeline": 1, "key": 1, "parent": 0}]}]},
     "timeline": [
        {"id": 0, "key": [{"id": 0, "bone": {"x": 10, "angle": 0}},
                          {"id": 1, "time": 400, "bone": {"x": 10, "angle": 90}}]},
        {"id": 1, "key": [{"id": 0, "object": {"folder": 0, "file": 1, "x": 100, "pivot_x": 0.5, "pivot_y": 0.5}},
                          {"id": 1, "time": 200, "object": {"folder": 0, "file": 2, "x": 100, "pivot_x": 0.5,
                                                            "pivot_y": 0.5}}]}]},
    {"name": "empty", "length": 0, "mainline": {"key": [{"id": 0, "object_ref": []}]}, "timeline": []}]}]})";

class SpriterTest : public testing::Test {
protected:
    // The loader loads nothing and keeps the callback, so that a test can use a clip before its
    // rig is there. All parts share one 20 by 10 area, so textures are told apart by identity, and
    // {10, 5} is the middle of the hand.
    SpriterTest() {
        SpriterMCFactory::setLoader([this](const std::string&, SpriterMCFactory::Loaded done) { arrive = done; });
        auto sheet = Texture::filled(0xFFFFFF, 20, 10);
        atlas = make<TextureAtlas>(sheet);
        for (auto name : {"arm", "0", "1", "2", "7", "blank"}) atlas->addPart(name, {0, 0, 20, 10});
    }
    // The loader captures this fixture, so it is replaced before the fixture goes. The factory is
    // emptied as well, or a rig could reach the next test.
    ~SpriterTest() override {
        SpriterMCFactory::cleanUp();
        SpriterMCFactory::setLoader({});
    }
    Ref<SpriterMC> clip() { return SpriterMCFactory::createSpriterMC<SpriterMC>("wave", "wave.json", {atlas}); }
    /// Where the middle of the hand is.
    static Point hand(SpriterMC& mc) { return mc.currentAnimation()->drawn().at(0).matrix * Point{10, 5}; }

    Ref<TextureAtlas> atlas;
    // Set when a clip asks for its rig, so clip() has to come before any call of it.
    SpriterMCFactory::Loaded arrive;
};

TEST_F(SpriterTest, PosesPicturesOnTheirBones) {
    auto mc = clip();
    arrive(parseJson(wave));
    ASSERT_TRUE(mc->isReady());
    // The bone lies at 10 and the hand 100 further along it, at an angle of 0.
    EXPECT_NEAR(hand(*mc).x, 110, 1e-9);

    mc->play();
    mc->advanceTime(0.2);
    EXPECT_EQ(mc->currentFrame(), 1);
    EXPECT_EQ(mc->currentAnimation()->drawn()[0].file, 2);
    // Halfway to the key at 400 ms the arm has turned by 45 degrees, so the hand is about 70.7 to
    // the right of the bone and as far up. Up is negative, as the y of the stage grows downwards.
    EXPECT_NEAR(hand(*mc).x, 10 + 100 * std::sqrt(0.5), 1e-9);
    EXPECT_NEAR(hand(*mc).y, -100 * std::sqrt(0.5), 1e-9) << "up is up";
    // 500 ms is past the last key of the arm, which keeps its 90 degrees.
    mc->advanceTime(0.3);
    EXPECT_NEAR(hand(*mc).y, -100, 1e-9);
}

TEST_F(SpriterTest, DoesInOrderWhatWasAskedBeforeTheRigArrived) {
    auto mc = clip();
    int ended = 0;
    mc->addListener(SpriterMC::COMPLETE, mc.get(), [&](Event&) { ++ended; });
    // The calls are kept until the rig arrives and then done in this order. Frame 99 is beyond the
    // last one and lands at the end, 1000 ms, from where the negative speed plays back to 0.
    mc->setPlaybackSpeed(-1);
    mc->setCurrentFrame(99);
    mc->play();
    EXPECT_FALSE(mc->isPlaying());
    arrive(parseJson(wave));
    EXPECT_TRUE(mc->isPlaying());
    EXPECT_EQ(mc->currentAnimation()->currentTime(), 1000);
    // 1 ms is left after this, so COMPLETE must not have come yet. It comes with the step that
    // reaches 0.
    mc->advanceTime(0.999);
    EXPECT_EQ(ended, 0);
    mc->advanceTime(0.001);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(mc->currentFrame(), 0);
}

TEST_F(SpriterTest, KeepsTimeInWholeMilliseconds) {
    auto mc = clip();
    arrive(parseJson(wave));
    mc->play();
    int steps = 0;
    while (!mc->isComplete() && steps < 100) mc->advanceTime(1 / 60.0), ++steps;
    // A step of 16.67 ms counts as 16: 62 steps make 992, and the 63rd passes 1000.
    EXPECT_EQ(steps, 63);

    mc->setLoop(true);
    mc->play();
    mc->currentAnimation()->setCurrentTime(990);
    mc->advanceTime(0.016);
    // 990 + 16 = 1006, and the loop carries the 6 ms beyond the end into the next round.
    EXPECT_EQ(mc->currentAnimation()->currentTime(), 6);
    mc->currentAnimation()->setCurrentTime(0);
    // Half a millisecond alone would be cut to nothing, so such short steps have to add up: 1000
    // of them make 500 ms.
    for (int i = 0; i < 1000; ++i) mc->advanceTime(0.0005);
    EXPECT_EQ(mc->currentAnimation()->currentTime(), 500) << "many short frames still move it";
    // A huge step has to be got through in a loop too. The animation of length 0 after it has no
    // round to wrap into, so its time must stay at 0.
    mc->advanceTime(1e9);
    mc->setAnimationByName("empty");
    mc->advanceTime(1);
    EXPECT_EQ(mc->currentAnimation()->currentTime(), 0);
}

TEST_F(SpriterTest, CallsAtFramesThatPlayingReaches) {
    auto mc = clip();
    arrive(parseJson(wave));
    std::string calls;
    auto& animation = *mc->currentAnimation();
    for (int frame : {0, 1, 2, 3})
        animation.addFrameCallback(frame, mc.get(),
                                   Callback<>(mc.get(), [&calls, frame] { calls += std::to_string(frame); }));
    animation.setLoop(true);
    mc->play();
    mc->advanceTime(0.1);
    EXPECT_EQ(calls, "") << "the first frame was there before";
    // Goes from 100 to 500 ms, past frame 1 at 200 and into frame 2 at 400, so just 2 is called.
    // The next step wraps to 100 ms and calls 0.
    mc->advanceTime(0.4);
    mc->advanceTime(0.6);
    EXPECT_EQ(calls, "20") << "frames in between are passed over";
    // Setting a frame by hand calls nothing. The 300 ms that follow reach frame 2 again, whose
    // callback is gone by then.
    mc->setCurrentFrame(1);
    animation.removeFrameCallback(2, mc.get());
    mc->advanceTime(0.3);
    EXPECT_EQ(calls, "20");
}

TEST_F(SpriterTest, ShowsDigitsInOneClipOnly) {
    auto first = clip();
    // Both clips wait for the same rig, and one arrival has to serve them.
    auto second = SpriterMCFactory::generateInstance<SpriterMC>("wave");
    arrive(parseJson(wave));
    // Turns textures back into their names in the atlas, in the order of the rig's files.
    auto names = [&](SpriterMC& mc) {
        std::string found;
        for (auto& texture : mc.textures())
            for (auto name : {"arm", "0", "1", "2", "7", "blank"})
                if (atlas->texture(name) == texture) found += name + std::string(" ");
        return found;
    };
    // The characters go in order to the files with numbers for names, and the arm is left alone.
    // In "7,0" the comma takes the second place as a blank, and nothing is left for the 0.
    first->replaceTextures("70");
    EXPECT_EQ(names(*first), "arm 7 0 ");
    first->replaceTextures("7,0");
    EXPECT_EQ(names(*first), "arm 7 blank ");
    // Textures belong to the clip and not to the shared rig, so the second still shows its own.
    EXPECT_EQ(names(*second), "arm 1 2 ");
}

TEST_F(SpriterTest, ExchangesThePictureOfAFileThatItHas) {
    auto mc = clip();
    arrive(parseJson(wave));
    const auto usual = mc->textures();
    mc->setTexture("symbol.png", atlas->texture("7"));
    // A name that the rig doesn't have is passed over without an error or a change.
    EXPECT_EQ(mc->textures(), usual);
    mc->setTexture("1.png", atlas->texture("7"));
    EXPECT_EQ(mc->textures(), (std::vector{usual[0], atlas->texture("7"), usual[2]}));
}

TEST_F(SpriterTest, BrokenRigsEndWhatWaitsForThem) {
    auto mc = clip();
    int ended = 0;
    mc->addListener(SpriterMC::COMPLETE, mc.get(), [&](Event&) { ++ended; });
    mc->play();
    // An empty value is no rig, yet the clip must become ready and complete, or whoever waits for
    // COMPLETE would wait for ever. The second step checks that it comes just once.
    arrive({});
    EXPECT_TRUE(mc->isReady());
    mc->advanceTime(0.1);
    mc->advanceTime(0.1);
    EXPECT_EQ(ended, 1);
}

TEST(ScmlDataTest, BothFormsReadAlike) {
    std::string xml = R"(<spriter_data><folder><file name="arm.png"/></folder><entity><animation name="a" length="500">
        <mainline><key id="0"><object_ref timeline="0" key="0"/><object_ref timeline="1" key="0"/></key>
                  <key id="1" time="400"><object_ref timeline="0" key="0"/></key></mainline>
        <timeline id="0"><key id="0" spin="-1"><object x="3.5" a="0.5"/></key></timeline><timeline id="1"/>
        </animation></entity><entity><animation name="b"/></entity></spriter_data>)";
    ScmlData rig(Value(xml), "a.scml");
    // Animations of both entities are gathered in one list.
    ASSERT_EQ(rig.animations.size(), 2u);
    auto& animation = rig.animations[0];
    // The last written key is at 400 and the length is 500, so a key is added at 500.
    ASSERT_EQ(animation.mainKeys.size(), 3u) << "one more, at the end";
    EXPECT_EQ(animation.mainKeys[2].time, 500u);
    EXPECT_EQ(animation.mainKeys[0].objects.size(), 1u) << "a timeline without keys has nothing to show";
    auto& key = animation.timelines[0].keys[0];
    EXPECT_EQ(key.pose, (spriter::Transform{3.5}));
    // The spin and alpha are read from the text, while the pivot of 0 and 1 is the default for an
    // object that names none.
    EXPECT_EQ(std::tuple(key.spin, key.pivotX, key.pivotY, key.alpha), std::tuple(-1, 0.0, 1.0, 0.5));
}

TEST(ScmlDataTest, RefusesReferencesThatLeadNowhere) {
    // Each pair changes one reference to something that isn't there: a third key of two, a
    // timeline 9, a second bone of one, a fourth file of three, and a negative folder.
    struct Case {
        std::string there, instead;
    } cases[] = {
        {R"("timeline": 0, "key": 1})", R"("timeline": 0, "key": 2})"},
        {R"("timeline": 1, "key": 1, "parent": 0)", R"("timeline": 9, "key": 1, "parent": 0)"},
        {R"("timeline": 1, "key": 1, "parent": 0)", R"("timeline": 1, "key": 1, "parent": 1)"},
        {R"("folder": 0, "file": 2)", R"("folder": 0, "file": 3)"},
        {R"("folder": 0, "file": 2)", R"("folder": -1, "file": 0)"},
    };
    for (auto& [there, instead] : cases) {
        std::string broken = wave;
        // Changes the first match, in a fresh copy for every case. Should wave no longer hold the
        // text, replace() throws out_of_range and the case can't pass unnoticed.
        broken.replace(broken.find(there), there.size(), instead);
        EXPECT_THROW(ScmlData(parseJson(broken), "wave"), DataError) << instead;
    }
    EXPECT_THROW(ScmlData(Value("<spriter_data"), "wave"), DataError);
}

TEST(ScmlDataTest, APictureWithoutItsKeyIsNotShown) {
    std::string broken = wave;
    // The 23 is the length of the text that is replaced, and the first match is in the main key at
    // 200 ms. Unlike a bone's missing key, a picture's costs it just that frame.
    broken.replace(broken.find(R"("timeline": 1, "key": 1)"), 23, R"("timeline": 1, "key": 2)");
    ScmlData rig(parseJson(broken), "wave");
    std::vector<std::size_t> shown;
    for (auto& key : rig.animations.at(0).mainKeys) shown.push_back(key.objects.size());
    // The fourth number is for the key added at 1000 ms, which shows what the one at 400 does.
    EXPECT_EQ(shown, (std::vector<std::size_t>{1, 0, 1, 1}));
}

TEST(ScmlDataTest, RestoresCompactedDocuments) {
    auto document = parseJson(R"({"scon_version": 1, "folder": [{"file": [{"name": "a"}]}], "entity": [{"animation": [{
        "name": "a", "length": 500, "timeline": [{"id": 0, "key": [
            {"id": 0, "spin": 0, "object": {"folder": 0, "file": 0, "x": 7}}, {},
            {"id": 2, "time": 200, "object": {"folder": 0, "file": 0}}]}],
        "mainline": {"key": [{"id": 0, "object_ref": [{"timeline": 0}]}, {"id": 1, "time": 250,
                     "object_ref": [{"timeline": 0}]}]}}]}]})");
    ScmlData rig(document, "a");
    auto& animation = rig.animations[0];
    // The empty key in the middle is filled in: it gets a time of 1 and the pose of the key before
    // it, with its x of 7.
    EXPECT_EQ(animation.timelines[0].keys[1].time, 1u);
    EXPECT_EQ(animation.timelines[0].keys[1].pose.x, 7);
    EXPECT_EQ(animation.mainKeys[0].objects[0].key, 0);
    // A reference without a key takes the latest one at or before its own time: at 250 ms that is
    // the key at 200, which has index 2.
    EXPECT_EQ(animation.mainKeys[1].objects[0].key, 2);
    // The filling in must happen in a copy, so the caller's document still has its empty key.
    EXPECT_TRUE(document["entity"][0]["animation"][0]["timeline"][0]["key"][1].empty()) << "others read it too";
}

} // namespace
} // namespace zumo
