/*
 * Plays a logged-in game while its server drops downloads, stops and starts again. The tests tell
 * apart a file that keeps failing, which ends in a message and a return to the lobby, from a
 * server that is gone, where the game waits and then goes on without any dialog.
 */
#include "slots/assets/SlotsAssetLoader.h"
#include "slots/core/InternetEvent.h"
#include "slots/core/RoomEvents.h"
#include "slots/reels/ReelView.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// A player whose servers come and go.
struct OutageTest : testing::Test, PlayedGame {
    OutageTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
    }
};

TEST_F(OutageTest, AMachineWithoutItsSymbolsIsNotOpened) {
    // Each attempt takes several: a connection that breaks is made anew at once.
    for (int i = 0; i < 10 * SlotsAssetLoader::ATTEMPTS; ++i) next(R"({"call": "101_symbols.png", "drop": true})");
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "101");
    until("message", [&] { return dialogs > 0; });
    EXPECT_TRUE(all<ReelView>().empty());
    untilLobby();
    until("end of message", [&] {
        program.click({640, 530});
        return get<PopupManager>()->onStage() == 0;
    });
    int steps = 0;
    // Counts reports strictly between 35 and 70, leaving out 40. More than five of them show that
    // the bar moves in small steps while the art loads.
    bus().addListener(RoomLoadEvent::ROOM_LOADING_STAGE, game.get(), [&](Event& event) {
        auto percent = dynamic_cast<RoomLoadEvent&>(event).progress();
        steps += percent > 35 && percent < 70 && percent != 40;
    });
    enter("102");
    EXPECT_GT(steps, 5) << "the bar stands still while the art comes";
    EXPECT_EQ(all<ReelView>().size(), 5u);
}

TEST_F(OutageTest, ASpinOutlivesItsServer) {
    enter("101");
    int errors = 0;
    count(ApplicationEvent::HANDLE_ERROR, errors);
    press(Console::spin);
    // The spin has been asked for when the server goes, so it has to be finished after the restart
    // without an error.
    server.stop();
    wait(3);
    server.start();
    finishSpin();
    EXPECT_EQ(errors, 0);
    // Both sides must agree on the coins; a spin lost or charged twice on one side would show
    // here.
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
}

TEST_F(OutageTest, ArtWaitsForTheInternet) {
    bool isAway = false;
    bus().addListener(InternetEvent::CHANGED, game.get(),
                      [&](Event& event) { isAway = !dynamic_cast<InternetEvent&>(event).isAvailable; });
    // The server stops before the room is clicked, so the outage meets the room's loading from the
    // start.
    server.stop();
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "101");
    until("outage", [&] { return isAway; });
    wait(8);
    server.start();
    until("room", [&] { return ui()->roomView() && ui()->roomView()->visible() && console().activated(); });
    EXPECT_EQ(dialogs, 0);
}

} // namespace
} // namespace zumo
