/*
 * Opens dialogs in a running game after the login and checks how they end: by a button, the back
 * key, their time, a call from the code, a failure while opening, or a restart. Dialogs are
 * requested on the bus, found by the names of their parts in one container, and counted through
 * the PopupManager. Each ending must be told to the one who asked, once, and must leave nothing on
 * stage. Further tests cover a small screen, the pay table and the links in the settings.
 */
#include "runtime/vector/TextField.h"
#include "slots/popups/PopupManager.h"
#include "slots/popups/PopupOptions.h"
#include "slots/popups/PopupPlaques.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

class DialogTest : public testing::Test, protected PlayedGame {
protected:
    // Logs in as part of the construction, so each test begins in a running game. The size can be
    // chosen by a derived fixture.
    explicit DialogTest(int width = 1280, int height = 800) : PlayedGame(tests::pack, width, height) { logIn(); }
    std::size_t open() const { return get<PopupManager>()->onStage(); }
    vec::Sprite& onScreen() const { return *ui()->viewPort().flashDisplaysContainer; }
    // Follows the result of find() without a check, so the part has to be on stage already.
    Point button(std::string_view name) const {
        return onScreen().find(name)->boundsIn(ui()->viewPort().nativeStage()).center();
    }
    void pressBack() {
        program.key(KeyEvent::BACK);
        wait(0.1);
    }
};

// closed receives the name of the button, INTERRUPT for the back key, and an empty name when time
// or code ends the dialog. Each dialog must report exactly once.
TEST_F(DialogTest, EveryDialogTellsItsEndOnceWhoeverClosesIt) {
    auto popups = get<PopupManager>();
    std::vector<std::string> told;
    auto ask = [&](bool immediate) {
        auto plaque = PlaqueParamVO::message("Well?", "Are you there?");
        // The case "its time" waits 31 seconds, one more than this.
        plaque->seconds = 30;
        plaque->closed = {game.get(), [&](const std::string& button) { told.push_back(button); }};
        bus().dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, immediate);
    };
    // Two ways first put a second dialog behind the open one with ask(false). Closing by name
    // takes one dialog per call, so two calls give two answers, while closeAllPopups() must answer
    // for the waiting one as well.
    const struct {
        const char* what;
        std::function<void()> close;
        std::vector<std::string> told;
    } ways[] = {
        {"button", [&] { program.click(button("btn_1")); }, {"btn_1"}},
        {"back key", [&] { pressBack(); }, {"INTERRUPT"}},
        {"its time", [&] { wait(31); }, {""}},
        {"its name", [&] { popups->closePopup("generic"); }, {""}},
        {"its name, while another waits",
         [&] { ask(false), popups->closePopup("generic"), popups->closePopup("generic"); },
         {"", ""}},
        {"everything", [&] { ask(false), popups->closeAllPopups(); }, {"", ""}},
    };
    for (auto& way : ways) {
        told.clear();
        ask(true);
        wait(0.2);
        way.close();
        wait(0.2);
        EXPECT_EQ(told, way.told) << way.what;
        EXPECT_EQ(open(), 0u) << way.what;
    }
    // After all these endings the game beneath must take touches again.
    EXPECT_TRUE(ui()->viewPort().contents().touchable());
}

TEST_F(DialogTest, TwoDialogsOfOneNameStandSideBySide) {
    // A weak reference, so that the test itself does not keep the clip alive and the last check
    // can see it go.
    Weak<vec::Clip> first;
    for (const char* level : {"2", "3"}) {
        bus().dispatch<PlaqueEvent>(PlaqueEvent::SHOW,
                                    make<PlaqueParamVO>("level_up", Value::record({{"txt_lvl", level}})), true);
        wait(0.1);
    }
    std::vector<std::string> levels;
    onScreen().forEachBelow([&](vec::DisplayObject& part) {
        if (part.name() == "txt_lvl") levels.push_back(dynamic_cast<vec::TextField&>(part).text());
        if (part.name() == "level_up" && !first) first = Weak<vec::Clip>(dynamic_cast<vec::Clip*>(&part));
    });
    // Both texts must be found, 2 and then 3: the second dialog neither replaces the first nor
    // writes into it.
    EXPECT_EQ(levels, (std::vector<std::string>{"2", "3"}));
    EXPECT_TRUE(first);
    get<PopupManager>()->closeAllPopups();
    // Whether the clip is gone is looked at after the sweep, not directly after closing.
    Turn::sweep();
    EXPECT_FALSE(first) << "it is made anew when it is needed";
}

// A popup can fail in two ways here: open() throws, or the drawing that it asks for does not
// exist. In both cases its end must be told once and one message must take its place.
TEST_F(DialogTest, APopupThatCannotBeShownEndsAndSaysSo) {
    struct Broken final : SlotsPopup {};
    struct BrokenMediator final : SlotsPopupMediator<Broken> {
        void open() override {
            if (truthy(view().param()->data())) throw std::runtime_error("expected by a test");
            loadArt("no such asset");
        }
    };
    // The mapping has to be there before the request, as it ties the popup to the mediator whose
    // open() fails.
    game->context()->mediators().map<Broken, BrokenMediator>();
    for (bool atOnce : {true, false}) {
        int ended = 0;
        // atOnce travels as the popup's data, and open() reads it to choose the way of failing.
        auto param = make<PopupParamVO>(atOnce);
        param->closed = {game.get(), [&](const std::string&) { ++ended; }};
        bus().dispatch<PopupRequest<Broken>>(PopupCreateEvent::CREATE, param);
        wait(0.5);
        EXPECT_EQ(ended, 1);
        ASSERT_EQ(open(), 1u) << "the message";
        program.click(button("btn_1"));
        EXPECT_EQ(open(), 0u);
    }
}

// Two errors in quick succession give one message. The second round shows that closing it clears
// the way, so that a later failure is told again.
TEST_F(DialogTest, TheBackKeyClosesAMessage) {
    for (int time = 0; time < 2; ++time) {
        for (auto* why : {"Not now.", "It did not work."})
            bus().dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::serverWarningFirst, why);
        wait(0.2);
        EXPECT_EQ(open(), 1u) << "one failure, one message";
        pressBack();
        EXPECT_EQ(open(), 0u);
    }
}

class SmallScreenDialogTest : public DialogTest {
protected:
    SmallScreenDialogTest() : DialogTest(1024, 600) {}
};

TEST_F(SmallScreenDialogTest, AMessageStandsInTheMiddle) {
    bus().dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::serverWarningFirst, "Not now.");
    wait(0.2);
    // button() would follow a null pointer without this check.
    ASSERT_TRUE(onScreen().find("btn_1"));
    Point middle = button("btn_1");
    // The middle is sought at 384, give or take 3, in units of the native stage; half of the
    // window's 1024 would be 512.
    EXPECT_NEAR(middle.x, 768 / 2, 3);
    program.click(middle);
    EXPECT_EQ(open(), 0u);
}

TEST_F(SmallScreenDialogTest, ThePaytableHasItsPagesAndGoesWithItsRoom) {
    enter("101");
    press(Console::help);
    until("pay table", [&] { return onScreen().find("page_tf"); });
    auto page = [&] { return onScreen().find<vec::TextField>("page_tf")->text(); };
    EXPECT_EQ(page(), "1/3");
    program.click(button("rightBtn"));
    EXPECT_EQ(page(), "2/3");
    wait(1);
    program.click(button("backBtn"));
    wait(0.2);
    EXPECT_EQ(open(), 0u);
    leave();
    // Leaving the room must also give up the clip, not just take it off the stage.
    EXPECT_FALSE(ui()->paytableClip());
}

// The addresses behind the links come from the start parameters. Two links are followed, one to a
// web page and one to a local file, and the device may be asked to open just the first.
TEST_F(DialogTest, TheSettingsLeadToWebPagesOnly) {
    bus().dispatch<PopupRequest<PopupOptions>>(PopupCreateEvent::CREATE);
    until("settings", [&] { return onScreen().find("gameInfo"); });
    auto follow = [&](const char* link) {
        onScreen().find("gameInfo")->dispatch<vec::LinkEvent>(vec::TextField::LINK, link);
    };
    auto parameters = get<StartupParams>();
    parameters->set("support_url", "https://example.com/help?game=1");
    parameters->set("company_privacy_policy", "file:///etc/passwd");
    follow("tapHere");
    follow("privacyPolicy");
    auto opened = device->asked("openUrl");
    ASSERT_EQ(opened.size(), 1u);
    // The address already has a query, so device and user are joined to it with "&" and not with a
    // second "?".
    EXPECT_THAT(text(opened[0].arguments[0]),
                testing::StartsWith("https://example.com/help?game=1&device=androidp&user_id=" + player().id()));
}

TEST_F(DialogTest, AnUncaughtErrorIsSaidAndStartsTheGameAnew) {
    // Held weakly, so it becomes empty when the game lets go of its old context, which is how the
    // test sees the restart.
    auto context = Weak<Context>(game->context());
    // The errors are thrown from within the loop and not from the test body, where they would end
    // the test. Two of them must give one message.
    for (int time = 0; time < 2; ++time)
        Loop::current().later(game.get(), [] { throw std::runtime_error("expected by a test"); });
    until("message", [&] { return onScreen().find("btn_1"); });
    EXPECT_EQ(open(), 1u);
    // Not even the end of all dialogs hides it.
    get<PopupManager>()->closeAllPopups();
    until("restart", [&] { return !context; });
}

} // namespace
} // namespace zumo
