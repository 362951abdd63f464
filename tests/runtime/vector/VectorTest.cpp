/*
 * Builds small SVG drawings in memory, puts them on a stage and checks what a player would see and
 * hear: frames, motion, clicks, button states, sizes and typed text. Nearly all tests share one
 * fixture, whose stage is the root of everything shown. Drawings enter through show, pointer
 * events through press, move and release, and time through frames; listeners then write what
 * arrives into a list that is compared in order. The last test needs no stage, since it only
 * checks how broken files are refused.
 */
#include "runtime/display/Program.h"
#include "runtime/vector/Art.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"

#include <SDL_keycode.h>
#include <gtest/gtest.h>

namespace zumo::vec {
namespace {

// The view box makes drawing units and stage points the same numbers, so the tests can click at
// the coordinates written in the SVG.
std::string svg(std::string_view body) {
    return fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300">{}</svg>)", body);
}

// It is an Object itself because listeners are registered with an owner, here the fixture, and are
// removed again by that owner.
struct VectorTest : testing::Test, Object {
    Ref<Stage> stage = make<Stage>();
    Ref<Clip> art;
    std::vector<std::string> heard;

    // The returned reference is only good while the clip lives, which art and the stage see to. A
    // second call replaces art but leaves the earlier clip on the stage.
    Clip& show(std::string_view body) {
        art = make<Art>(svg(body), "test.svg")->create();
        stage->addChild(art);
        return *art;
    }
    void hear(DisplayObject& object, std::initializer_list<EventType> types) {
        for (auto type : types)
            object.addListener(type, this, [this](Event& event) {
                // The target is where the event began, not the object listened to, so a listener
                // on the stage writes down the names of things deep inside it. An unnamed target
                // leaves an entry that ends in a space.
                auto* target = dynamic_cast<DisplayObject*>(event.target());
                heard.push_back(fmt::format("{} {}", event.type().text(), target->name()));
            });
    }
    void press(Point at) { stage->pointer({PointerEvent::Action::press, at, 0}); }
    void release(Point at) { stage->pointer({PointerEvent::Action::release, at, 0}); }
    void move(Point at) { stage->pointer({PointerEvent::Action::move, at, 0}); }
    /// The name of the object that a click reaches.
    std::string clickAt(Point at) {
        // The word stays when no click arrives and also when the stage itself is the target, so
        // both count as having hit no drawing.
        std::string name = "nothing";
        stage->addListener(MouseEvent::CLICK, this, [&](Event& event) {
            if (event.target() != stage.get()) name = dynamic_cast<DisplayObject*>(event.target())->name();
        });
        press(at);
        release(at);
        // The listener holds a reference to the local name and must go before the return. Only the
        // owner is given here, so what hear has put on the stage for the same owner goes too.
        stage->removeListeners(this);
        return name;
    }
    void frames(int count) {
        // One step is a thirtieth of a second, which moves a playing clip on by one frame.
        for (int i = 0; i < count; ++i) stage->advance(1 / 30.0);
    }
};

TEST_F(VectorTest, APartIsThereInTheCallThatGoesToItsFrame) {
    auto& slot = *show(R"svg(<g data-name="slot">
        <rect data-label="normal0" data-name="a" width="10" height="10"/>
        <rect data-label="normal1 selected" data-name="b" width="20" height="10"/>
        <g data-frame="5-" data-name="late"><text data-name="label_tf">x</text></g></g>)svg")
                      .find<Clip>("slot");
    // Each label takes a frame of its own: normal0 is 1, normal1 is 2 and selected is 3. The part
    // with "5-" stretches the clip to 5, though nothing begins on frame 4.
    EXPECT_EQ(slot.totalFrames(), 5);
    auto* label = slot.find<TextField>("label_tf");
    ASSERT_TRUE(label) << "also before its frame";
    label->setText("kept");
    slot.gotoAndStop("selected");
    EXPECT_EQ(slot.currentFrame(), 3);
    EXPECT_EQ(slot.currentLabel(), "selected");
    EXPECT_EQ(slot.width(), 20);
    // An unknown label leaves the clip where it is, while a number past the end, such as 99, is
    // cut to the last frame.
    slot.gotoAndStop("nowhere");
    EXPECT_EQ(slot.currentFrame(), 3);
    slot.gotoAndStop(99);
    EXPECT_EQ(slot.currentFrame(), 5);
    // The text was set while its part was not in the frame. That it is still there shows that the
    // part is one lasting object and is not made anew when its frame comes.
    EXPECT_EQ(slot.find<TextField>("label_tf")->text(), "kept");
}

TEST_F(VectorTest, EveryClipOfAFileIsATreeOfItsOwn) {
    auto file = make<Art>(svg(R"(<g data-name="a"><text data-name="t">old</text></g>)"), "test.svg");
    auto one = file->create(), other = file->create();
    one->find<TextField>("t")->setText("new");
    // Removing a part and changing a text in one clip must not reach the other, even though both
    // come from the same Art.
    one->find("a")->removeFromParent();
    EXPECT_EQ(other->find<TextField>("t")->text(), "old");
}

TEST_F(VectorTest, ClipsPlayLoopStopAndRunOnToTheNextName) {
    auto& root = show(R"svg(<g data-name="loop" data-frames="3" data-play="loop"/>
        <g data-name="once" data-frames="3" data-play="once"/>
        <g data-name="toggle" data-frames="6" data-labels="on:1 off:4"/>
        <g data-name="box"><g data-frame="2" data-name="inner" data-frames="9" data-play="loop"/></g>)svg");
    auto clip = [&](const char* name) { return root.find<Clip>(name); };
    hear(*clip("loop"), {Clip::COMPLETE});
    clip("toggle")->playToNextLabel();
    frames(4);
    // Four steps take the loop through 2, 3, 1 and 2, so it passes its last frame once and
    // completes once. The clip that plays once stops at 3, and the toggle halts at 4, where "off"
    // begins.
    EXPECT_EQ(clip("loop")->currentFrame(), 2);
    EXPECT_EQ(heard, (std::vector<std::string>{"complete loop"}));
    EXPECT_EQ(clip("once")->currentFrame(), 3);
    EXPECT_EQ(clip("toggle")->currentLabel(), "off");
    clip("toggle")->playToNextLabel();
    // Ten steps are more than it needs: from 4 it runs through 5 and 6 and round to "on", then has
    // to stay there.
    frames(10);
    EXPECT_EQ(clip("toggle")->currentLabel(), "on") << "past the end";
    EXPECT_EQ(clip("inner")->currentFrame(), 1) << "what is not in the frame stands still";
    clip("box")->gotoAndStop(2);
    frames(2);
    EXPECT_EQ(clip("inner")->currentFrame(), 3);

    // Whoever waits for the last frame must see it, however slow the display is.
    clip("loop")->gotoAndStop(1);
    clip("loop")->play();
    std::vector<int> seen;
    for (int i = 0; i < 4; ++i) {
        // 0.2 seconds is six steps of a thirtieth, which would bring a loop of three frames back
        // to where it was. Yet each call moves it by one frame, so 3 is seen.
        stage->advance(0.2);
        seen.push_back(clip("loop")->currentFrame());
    }
    EXPECT_EQ(seen, (std::vector{2, 3, 1, 2}));
}

TEST_F(VectorTest, PartsMoveByTheirKeys) {
    auto& star = *show(R"svg(<g data-name="s" transform="translate(100 50) scale(2)" opacity=".5"
        data-move="1 y=-40 alpha=0; 5 y=0 alpha=1; 7; 9 x=10 scale=0 jump"/>)svg")
                      .find("s");
    // Keys are relative to the part's own place: x and y are added, scale and alpha multiplied. On
    // frame 1, y is 50 - 40 = 10 and alpha 0.5 * 0 = 0. Frame 3 is halfway to key 5, so y is 30
    // and alpha 0.25. The bare 7 holds the values, and "jump" keeps frame 8 unchanged until 9
    // takes over at once.
    auto at = [&](int frame) {
        art->gotoAndStop(frame);
        return fmt::format("{} {} {} {}", star.x(), star.y(), star.scaleX(), star.alpha());
    };
    EXPECT_EQ(art->totalFrames(), 9);
    EXPECT_EQ(at(1), "100 10 2 0");
    EXPECT_EQ(at(3), "100 30 2 0.25");
    EXPECT_EQ(at(8), "100 50 2 0.5");
    EXPECT_EQ(at(9), "110 50 0 0.5");
}

TEST_F(VectorTest, ClicksFindTheDeepestThingThatTakesThem) {
    auto& root = show(R"svg(<defs><clipPath id="left"><rect width="50" height="100"/></clipPath></defs>
        <g data-name="below"><rect width="400" height="300" fill="#fff"/></g>
        <g data-name="turned" transform="translate(100 100) rotate(45)"><rect width="100" height="20"/></g>
        <g data-name="cut" transform="translate(200 0)" clip-path="url(#left)"><rect width="100" height="100"/></g>
        <g data-name="ring" transform="translate(350 50)"><path d="M-40 0a40 40 0 1 0 80 0a40 40 0 1 0 -80 0M-30 0a30 30 0 0 1 60 0a30 30 0 0 1 -60 0"/></g>
        <g data-name="clear" transform="translate(0 200)"><rect width="50" height="50" fill-opacity="0"/></g>
        <g data-name="hollow" transform="translate(60 200)"><rect width="50" height="50" fill="none"/></g>
        <g data-name="outer" transform="translate(200 200)"><rect width="150" height="90"/>
            <g data-name="inner"><rect width="50" height="50"/><text x="0" y="20" font-size="30">WWW</text></g></g>)svg");
    // Several points lie inside a bounding box but outside the drawn form. (170, 110) is in the
    // box of the turned bar but not on the bar. (260, 50) is past the 50 units that the clip path
    // leaves. (350, 50) is in the hole of the ring, and (350, 15) lies 35 from its centre, between
    // the radii 30 and 40. A fill of opacity 0 takes clicks and a fill of "none" does not.
    struct Case {
        Point at;
        std::string_view target;
    } cases[] = {{{135, 150}, "turned"}, {{170, 110}, "below"}, {{240, 50}, "cut"},    {{260, 50}, "below"},
                 {{350, 15}, "ring"},    {{350, 50}, "below"},  {{20, 220}, "clear"},  {{80, 220}, "below"},
                 {{210, 210}, "inner"},  {{300, 280}, "outer"}, {{390, 299}, "below"}, {{500, 10}, "nothing"}};
    for (auto& c : cases) EXPECT_EQ(clickAt(c.at), c.target) << c.at.x << ", " << c.at.y;

    // These steps build on each other. With inner disabled, the click falls to the rectangle of
    // outer behind it. With the children of outer closed, outer answers for them, and that setting
    // still holds when outer itself is disabled, so nothing in it is left to take the click.
    auto& inner = *root.find<Sprite>("inner");
    inner.setAlpha(0);
    EXPECT_EQ(clickAt({210, 210}), "inner") << "transparent things are still there";
    inner.setMouseEnabled(false);
    EXPECT_EQ(clickAt({210, 210}), "outer");
    inner.setMouseEnabled(true);
    root.find<Sprite>("outer")->setMouseChildren(false);
    EXPECT_EQ(clickAt({210, 210}), "outer");
    root.find("outer")->setMouseEnabled(false);
    EXPECT_EQ(clickAt({210, 210}), "below");
    root.find("outer")->setScaleX(0);
    EXPECT_EQ(clickAt({210, 210}), "below");
    root.setVisible(false);
    EXPECT_EQ(clickAt({10, 10}), "nothing");
}

TEST_F(VectorTest, ButtonsShowTheirStatesAndActAsOnePiece) {
    auto& button = *show(R"svg(<g data-name="ok" data-button="true">
        <rect data-label="up" width="50" height="50"/><rect data-label="down" width="50" height="50"/>
        <rect data-label="disabled" width="50" height="50"/><rect data-label="hit" width="100" height="100"/>
        <g data-name="icon"><rect width="20" height="20"/></g></g>)svg")
                        .find<Clip>("ok");
    hear(*stage, {MouseEvent::OVER, MouseEvent::PRESS, MouseEvent::RELEASE, MouseEvent::CLICK, MouseEvent::OUT});
    move({10, 10});
    EXPECT_TRUE(stage->wantsHandCursor());
    EXPECT_EQ(button.currentLabel(), "up") << "there is no other for the pointer above it";
    // (90, 90) is outside the 50 by 50 pictures and inside the "hit" part, so that part alone
    // decides where the button can be pressed.
    press({90, 90});
    EXPECT_EQ(button.currentLabel(), "down");
    move({200, 10});
    EXPECT_EQ(button.currentLabel(), "up");
    // The pointer comes back without a move, so the release itself has to bring the out and over
    // events first. The click still counts, as press and release met the same button. The events
    // name "ok" even at (10, 10), where the icon lies.
    release({90, 90});
    EXPECT_EQ(heard, (std::vector<std::string>{"mouseOver ok", "mouseDown ok", "mouseOut ok", "mouseOver ", "mouseOut ",
                                               "mouseOver ok", "mouseUp ok", "click ok"}));
    button.setEnabled(false);
    EXPECT_EQ(button.currentLabel(), "disabled");
    EXPECT_EQ(clickAt({10, 10}), "nothing");
}

TEST_F(VectorTest, AnObjectMayBeDroppedByItsOwnClick) {
    auto& root = show(R"svg(<g data-name="popup"><g data-name="close"><rect width="50" height="50"/></g></g>)svg");
    root.find("close")->addListener(MouseEvent::PRESS, this, [&](Event&) {
        // This runs while the press is still being delivered. Afterwards the clip is off the stage
        // and root must not be used, yet the stage's listener still gets the event with a target
        // whose name can be read.
        art->cleanUp();
        art = nullptr;
        heard.push_back("closed");
    });
    hear(*stage, {MouseEvent::PRESS});
    press({10, 10});
    release({10, 10});
    EXPECT_EQ(heard, (std::vector<std::string>{"closed", "mouseDown close"}));
    EXPECT_TRUE(stage->children().empty());
}

TEST_F(VectorTest, SizesComeFromWhatIsDrawnHiddenThingsIncluded) {
    auto sprite = make<Sprite>();
    sprite->add<Shape>(Rectangle{10, 0, 100, 50});
    sprite->add<Shape>(Rectangle{0, 0, 10, 100})->setVisible(false);
    // The shapes reach from 0 to 10 and from 10 to 110, so the width is 110 only if the hidden one
    // counts.
    EXPECT_EQ(sprite->width(), 110);
    sprite->setWidth(55);
    sprite->setHeight(200);
    EXPECT_EQ(sprite->scaleX(), 0.5);
    EXPECT_EQ(sprite->height(), 200);
    sprite->setScaleX(0);
    // At scale 0 the present width is 0 and cannot be divided by. The scale has to come from the
    // unscaled width: 110 / 110 = 1.
    sprite->setWidth(110);
    EXPECT_EQ(sprite->scaleX(), 1) << "a flat one can grow again";
    sprite->setRotation(270);
    // Angles come back in the half turn to either side of 0. A quarter turn swaps the sides, so
    // the width becomes the height of 200, with a small rounding error from sine and cosine.
    EXPECT_EQ(sprite->rotation(), -90);
    EXPECT_NEAR(sprite->width(), 200, 1e-9);

    Matrix mirrored{-1, 0, 0, 2, 30, 40};
    sprite->setMatrix(mirrored);
    // The way back undoes the move before the scale: (30 - 30) / -1 = 0 and (42 - 40) / 2 = 1.
    EXPECT_EQ(sprite->toLocal({30, 42}), (Point{0, 1}));
    EXPECT_NEAR(sprite->matrix().a, -1, 1e-9);
}

TEST_F(VectorTest, EmbeddedPicturesHaveTheirSizeAndAreTouched) {
    auto& root = show(R"svg(<defs><image id="dot" width="60" height="60" href="data:image/png;base64,
        iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg=="/></defs>
        <g data-name="icon" fill="none"><use href="#dot" x="10" y="10"/></g>)svg");
    // The size comes from the image element and the offset from the use element. The fill of
    // "none" on the group does not keep the picture from being clicked, as it does with a drawn
    // shape.
    EXPECT_EQ(root.find("icon")->localBounds(), (Rectangle{10, 10, 60, 60}));
    EXPECT_EQ(clickAt({65, 65}), "icon");
    EXPECT_EQ(root.snapshot({40, 40, 1, 1}).pixels[0] >> 24, 0x7Fu);
}

TEST_F(VectorTest, TextsGrowFromTheirFixedEdgeAndFitTheirBox) {
    auto& root = show(R"svg(<text data-name="right" x="300" y="50" text-anchor="end" font-size="20">1</text>
        <text data-name="fit" x="200" y="100" text-anchor="middle" font-size="60" data-width="100" data-fit="true">1</text>)svg");
    auto& right = *root.find<TextField>("right");
    right.setText("1,000,000");
    // With the anchor at the end, x has to move left by as much as the text grows.
    EXPECT_NEAR(right.x() + right.width(), 300, 1e-6);
    EXPECT_GT(right.width(), 50);
    auto& fit = *root.find<TextField>("fit");
    fit.setText("CONGRATULATIONS");
    // The width is that of the box, and textWidth that of the shrunken letters. fontSize goes on
    // telling the size asked for, from which the next text is fitted again.
    EXPECT_EQ(fit.width(), 100);
    EXPECT_LE(fit.textWidth(), 100);
    EXPECT_EQ(fit.fontSize(), 60) << "a shorter text grows back";
}

TEST_F(VectorTest, PlayersTypeIntoFieldsAndPressLinks) {
    auto& field =
        *show(R"svg(<text data-name="name" x="10" y="50" font-size="20" data-width="200" data-input="5">ab</text>)svg")
             .find<TextField>("name");
    auto keys = make<EventDispatcher>();
    stage->listenTo(*keys);
    auto key = [&](int code) { keys->dispatch<KeyEvent>(Program::KEY_DOWN, code); };
    auto type = [&](const char* text) { // a keyboard tells of the key before its letter
        key(text[0]);
        keys->dispatch<KeyEvent>(Program::TEXT, 0, text);
    };
    hear(field, {TextField::FOCUS_IN, TextField::CHANGE, TextField::FOCUS_OUT});
    type("x");
    // The point is in the box, which runs from 10 to 210, but right of the letters, so the caret
    // goes to the end. The "x" typed before had no field to go to.
    press({190, 45});
    type("é€xyz");
    EXPECT_EQ(field.text(), "abé€x") << "five letters, whatever their bytes";
    // The caret steps over whole letters: from before the x, backspace takes the three bytes of
    // the euro sign, and delete at the start takes the a.
    key(SDLK_LEFT);
    key(SDLK_BACKSPACE);
    key(SDLK_HOME);
    key(SDLK_DELETE);
    EXPECT_EQ(field.text(), "béx");
    key(KeyEvent::SELECT_ALL);
    type("abcdef");
    EXPECT_EQ(field.text(), "abcde");
    key(KeyEvent::SELECT_ALL);
    key(SDLK_LEFT);
    key(SDLK_DELETE);
    EXPECT_EQ(field.text(), "bcde") << "before all that was selected";
    key(KeyEvent::SELECT_ALL);
    key(SDLK_DELETE);
    EXPECT_EQ(field.text(), "");
    press({300, 200});
    type("x");
    // There are six changes, one for each edit that altered the text. Moving the caret and
    // selecting tell nothing, nor does typing without focus.
    EXPECT_EQ(heard, (std::vector<std::string>{"focusIn name", "change name", "change name", "change name",
                                               "change name", "change name", "change name", "focusOut name"}));

    std::string link;
    field.setHtml("<a href=\"event:tapHere\">Tap Here</a> for <b>R&amp;D</b>");
    EXPECT_EQ(field.text(), "Tap Here for R&D");
    field.addListener(TextField::LINK, this, [&](Event& event) { link = dynamic_cast<LinkEvent&>(event).link; });
    // The press at 150 is beyond the words of the link and the one at 15 is on them. The link
    // arrives without its "event:" prefix.
    press({150, 45});
    EXPECT_EQ(link, "");
    press({15, 45});
    EXPECT_EQ(link, "tapHere");
}

TEST(VectorArt, BadFilesAreNamedAndShowAsABoard) {
    std::string deep, loop = R"(<defs><g id="a"><g data-name="x"/><use href="#a"/></g></defs><use href="#a"/>)";
    for (int i = 0; i < 5000; ++i) deep += "<g>";
    std::string many = "<defs><g id='n0' data-name='x'/>";
    // Each group uses the one before it ten times, so the last stands for 10 to the power of 11
    // copies of a short file. It has to be refused without being unfolded.
    for (int i = 1; i < 12; ++i) {
        many += fmt::format("<g id='n{}'>", i);
        for (int k = 0; k < 10; ++k) many += fmt::format("<use href='#n{}'/>", i - 1);
        many += "</g>";
    }
    many += "</defs><use href='#n11'/>";
    for (auto& text : {std::string("no xml"), std::string("<html/>"), std::string(), svg("<g>"), svg(deep), svg(loop),
                       svg(many), std::string(33 << 20, ' ')}) {
        try {
            make<Art>(text, "popups/sale.svg");
            ADD_FAILURE() << text.substr(0, 100);
        } catch (const std::runtime_error& error) {
            EXPECT_TRUE(std::string_view(error.what()).starts_with("popups/sale.svg: ")) << error.what();
        }
    }
    // The same bad text that makes the constructor throw gives a clip here that can be shown, so a
    // caller of read needs no handler for it.
    EXPECT_GT(Art::read("no xml", "popups/sale.svg")->create()->width(), 100);
}

} // namespace
} // namespace zumo::vec
