/*
 * Looks at the screen that stands before the lobby, through the sprites of the native stage. One
 * test has the server demand a newer build and reads the labels of the box that appears; the other
 * raises an error during a guest login and checks that a popup is still there in the lobby.
 */
#include "runtime/vector/TextField.h"
#include "slots/shell/ViewPort.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class PreloaderTest : public testing::Test, protected PlayedGame {
protected:
    PreloaderTest() : PlayedGame(tests::pack) {}
    vec::Sprite* part(std::string_view name) const {
        // Gives null until the game has a context, so until() can poll it from the very start.
        return game->context() ? get<ViewPort>()->nativeStage().find<vec::Sprite>(name) : nullptr;
    }
};

TEST_F(PreloaderTest, ItsBoxSaysWhatItsButtonDoes) {
    next(R"({"startup": {"app_build_min_supported": "99"}})");
    until("box", [&] { return part("connect_mc") && part("connect_mc")->visible(); });
    // Counted because the check within the loop would also pass if no label were found.
    int labels = 0;
    part("reconnect_btn")->forEachBelow([&](vec::DisplayObject& child) {
        if (child.name() != "label_tf") return;
        ++labels;
        EXPECT_EQ(dynamic_cast<vec::TextField&>(child).text(), "UPDATE");
    });
    EXPECT_GT(labels, 0);
    EXPECT_EQ(part("guest_button")->find<vec::TextField>("label_tf")->text(), "PLAY AS GUEST");
    EXPECT_FALSE(part("logo")->visible()) << "it would look out from behind the box";
}

TEST_F(PreloaderTest, TheLobbyDoesNotWipeAwayAFatalError) {
    bool ready = false;
    // The listener needs the bus of the context, so the context has to exist first.
    until("context", [&] { return game->context() != nullptr; });
    bus().addListener(PreloaderEvent::SHOW_LOGIN_BUTTONS, game.get(), [&](Event&) { ready = true; });
    until("login", [&] { return ready; });
    bus().dispatch<PreloaderEvent>(PreloaderEvent::GUEST_LOGIN);
    // Comes right after the login was asked for, so the lobby is still on its way when the error
    // box opens.
    bus().dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::remoteCallRetriesFailed);
    EXPECT_TRUE(part("connect_mc")->visible());
    untilLobby();
    EXPECT_EQ(get<PopupManager>()->onStage(), 1u);
}

} // namespace
} // namespace zumo
