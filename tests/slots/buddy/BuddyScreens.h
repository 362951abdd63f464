/*
 * Lets tests open the screens for friends, find their parts by name, and tap and read them as a
 * player would. open() dispatches the request and waits in untilScreen(); part(), read() and
 * press() then work on whichever screen is on top at that moment. They need a popup on stage,
 * whereas popup() and top() also cope with none.
 */
#pragma once

#include "runtime/vector/TextField.h"
#include "slots/buddy/BuddyPopup.h"
#include "slots/friends/BSInbox.h"
#include "slots/lobby/FriendsLadder.h"
#include "slots/popups/PopupPlaques.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

namespace zumo {

/// A player and the screens for friends, with the house's people around him.
struct BuddyScreens : PlayedGame {
    using Type = BuddyPopupParamVO;
    BuddyScreens() : PlayedGame(tests::pack) { logIn(); }

    BuddyPopup* popup() {
        auto popups = all<BuddyPopup>();
        return popups.empty() ? nullptr : popups.back();
    }
    /// The screen on top, or "".
    std::string top() {
        auto* shown = popup();
        return shown && !shown->bsContainerList().empty() ? shown->bsContainerList().back()->data->type : "";
    }
    /// Until it is there and takes taps.
    void untilScreen(std::string_view type) {
        // The order counts: art() and isWaiting() reach into the popup, and top() == type has
        // shown by then that there is one.
        until(type, [&] { return top() == type && art().visible() && !isWaiting(); });
        wait(0.1);
    }
    bool isWaiting() { return popup()->flashContent()->childNamed("disableBtn")->visible(); }
    vec::Clip& art() { return *popup()->bsContainerList().back()->container; }
    // Ask just for names that the top screen has, as the result of find() is used as it comes.
    vec::DisplayObject& part(std::string_view name) { return *art().find(name); }
    std::string read(std::string_view name) { return dynamic_cast<vec::TextField&>(part(name)).text(); }
    Point placeOf(const vec::DisplayObject& object) { return object.boundsIn(ui()->viewPort().nativeStage()).center(); }
    void press(std::string_view name) {
        program.click(placeOf(part(name)));
        wait(0.1);
    }
    vec::Sprite& gift(int row) {
        return *art().find<vec::Sprite>("sect3")->find<vec::Sprite>(fmt::format("list{}", row));
    }
    void open(std::string_view type, const Ref<Friend>& player = {}) {
        bus().dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(type, player));
        untilScreen(type);
    }
    /// Somebody of the lobby's row, who plays.
    Ref<Friend> somebody(const char* id, const char* machine) {
        next(fmt::format(R"({{"regular": "{}", "plays": "{}"}})", id, machine));
        bus().dispatch<FriendsLadderEvent>(FriendsLadderEvent::GET_FRIENDS_LIST);
        Ref<Friend> player;
        until("somebody", [&] {
            // A place in the row may have no player, so that is tested before the id is read.
            for (auto* item : all<LobbyFriendItem>())
                if (item->player() && item->player()->id() == id) player = item->player();
            return player != nullptr;
        });
        return player;
    }
    std::string message() {
        auto plaques = all<PopupPlaquesView>();
        return plaques.empty() ? "" : text(plaques.back()->param().data()["txt_2"]);
    }
    // A negative y moves the finger up: -120 takes it from 500 over 440 to 380. The wait gives the
    // list time to come to rest.
    void swipe(double y) {
        program.press({640, 500});
        program.move({640, 500 + y / 2});
        program.move({640, 500 + y});
        program.release({640, 500 + y});
        wait(0.6);
    }
};

} // namespace zumo
