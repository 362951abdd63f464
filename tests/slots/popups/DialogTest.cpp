#include "runtime/vector/TextField.h"
#include "slots/popups/PopupManager.h"
#include "slots/popups/PopupPlaques.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class DialogTest : public testing::Test, protected PlayedGame {
protected:
    explicit DialogTest(int width = 1280, int height = 800) : PlayedGame(tests::pack, width, height) { logIn(); }
    std::size_t open() const { return get<PopupManager>()->onStage(); }
    void pressBack() {
        program.key(KeyEvent::BACK);
        wait(0.1);
    }
};

TEST_F(DialogTest, TheSameDialogComesAgainWithNewTexts) {
    for (const char* level : {"2", "3"}) {
        auto plaque = make<PlaqueParamVO>("level_up", Value::record({{"txt_lvl", level}}));
        plaque->showClose = true;
        bus().dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
        wait(0.2);
        ASSERT_EQ(open(), 1u);
        auto art = get<GamePlaquesData>()->getPlaqueByName("level_up");
        ASSERT_TRUE(art && art->stage()) << level;
        EXPECT_EQ(art->find<vec::TextField>("txt_lvl")->text(), level);
        pressBack();
        EXPECT_EQ(open(), 0u);
    }
}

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
    auto& dialogs = *ui()->viewPort().flashDisplaysContainer;
    auto* okay = dialogs.find("btn_1");
    ASSERT_TRUE(okay);
    Point middle = okay->boundsIn(ui()->viewPort().nativeStage()).center();
    EXPECT_NEAR(middle.x, 768 / 2, 3);
    program.click(middle);
    EXPECT_EQ(open(), 0u);
}

} // namespace
} // namespace zumo
