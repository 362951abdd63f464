/*
 * Makes the messages of the screens for friends and runs the screen that shows them. Each function
 * in GenericPlaques returns a PlaquesVO with its texts and, where the button has more to do than
 * close, an action. BSPlaquesMediator reads it back from data(), and closePlaques() carries out
 * the action, called by the button or by the clock.
 */
#include "slots/buddy/GenericPlaques.h"

#include "slots/settings/OptionsEvent.h"
#include "slots/store/StoreEvents.h"

namespace zumo {

namespace {
constexpr double secondsOfFeedback = 3;
constexpr auto again = "Please try again.";

// Picks title and text together: on success the body, otherwise the reason, which is the plea to
// try again unless the caller has a better one. The plaque keeps strings of its own, so reason
// only has to last for the call.
Ref<PlaquesVO> outcome(bool done, const char* success, const char* failure, const std::string& body,
                       const char* reason = again) {
    return make<PlaquesVO>(done ? success : failure, done ? body : reason);
}
} // namespace

namespace GenericPlaques {

// The title is the same either way, and accepted only matters when done is true: a denial that
// went through reads Friend Request Denied, one that failed asks to try again.
Ref<PlaquesVO> friendRequsetFeedback(bool done, bool accepted) {
    return outcome(done, "Friend Request", "Friend Request",
                   accepted ? "Friend Request Accepted" : "Friend Request Denied");
}
Ref<PlaquesVO> coinsGiftRequsetFeedback(bool done) {
    return outcome(done, "Congratulations!", "Not Collected!", "Coins Collected!");
}
Ref<PlaquesVO> inviteFriendRequsetFeedback(InviteOutcome how) {
    auto plaque = make<PlaquesVO>("Friend Invite Request", how == InviteOutcome::sent        ? "Request Sent"
                                                           : how == InviteOutcome::cancelled ? "Request Canceled"
                                                                                             : "Request Failed");
    plaque->isAutoClose = true;
    return plaque;
}
Ref<PlaquesVO> sendGiftSuccess(bool done, const SendGiftVO& gift) {
    // A notice replaces the text in both cases, under the usual titles. Without one, a gift for
    // everybody reads Gift Sent to All, and a failure asks to try again.
    return outcome(done, "Congratulations!", "Send Failed!",
                   gift.notice.empty() ? "Gift Sent to " + (gift.isForEverybody ? "All" : gift.name) : gift.notice,
                   gift.notice.empty() ? again : gift.notice.c_str());
}
Ref<PlaquesVO> addFriendSuccess(bool done, bool isFriend) {
    return outcome(done, isFriend ? "Congratulations!" : "Friend Request", "Send Failed!",
                   isFriend ? "Friend Added" : "Request Sent");
}
Ref<PlaquesVO> displayGiftSuccess(bool done) {
    return outcome(done, "Congratulations!", "Display Gift Failed!", "Your gift is now active", "Gift Expired");
}
Ref<PlaquesVO> inviteFriendSuccess(bool done) {
    return outcome(done, "Congratulations!", "Sending Failed!", "Invitation sent");
}
Ref<PlaquesVO> buyGiftsSuccess() { return make<PlaquesVO>("Congratulations!", "Gift has been Sent."); }
Ref<PlaquesVO> buyGiftsFailed() {
    return make<PlaquesVO>("Transaction Failed!", "Purchase Failed, Please try again after some time.");
}
Ref<PlaquesVO> buyCoins() {
    return make<PlaquesVO>("Not Enough Coins!", "You can get more coins from the store or Choose a lesser pack.", "Buy",
                           PlaquesVO::Action::buyCoins);
}
Ref<PlaquesVO> buyCoinsGiftBack() {
    return make<PlaquesVO>("Not Enough Coins!", "Get more coins from the Store.", "Buy", PlaquesVO::Action::buyCoins);
}
Ref<PlaquesVO> switchToFaceBookForEditrPic() {
    return make<PlaquesVO>("Connect With Friends!",
                           "Your picture can't be changed here.\nOKAY takes you to the title screen,\n"
                           "where you can connect with friends.",
                           "OKAY", PlaquesVO::Action::switchToFacebook);
}
Ref<PlaquesVO> connectToInvite() {
    return make<PlaquesVO>("Connect With Friends!",
                           "To invite your friends, connect with them first.\nFor that, the game has to start again.",
                           "CONNECT", PlaquesVO::Action::connect);
}

} // namespace GenericPlaques

void BSPlaquesMediator::initView() {
    // The cast throws when the screen was pushed with anything but a PlaquesVO.
    auto& plaque = dynamic_cast<const PlaquesVO&>(data());
    write("header", plaque.headerTxt);
    write("body", plaque.bodyTxt);
    write("okBtn", plaque.okButtonLabel);
    bind("okBtn", &BSPlaquesMediator::closePlaques);
    if (!plaque.isAutoClose) return;
    // With both buttons hidden the player cannot close it by them, so the clock calls
    // closePlaques() after 3 seconds, the same way that the button takes.
    for (auto* button : {"okBtn", "close_btn"}) art().find(button)->setVisible(false);
    clock->after(secondsOfFeedback, this, &BSPlaquesMediator::closePlaques);
}

void BSPlaquesMediator::closePlaques() {
    switch (dynamic_cast<const PlaquesVO&>(data()).onOKButtonClicked) {
    case PlaquesVO::Action::close: return popup().closeContainer();
    case PlaquesVO::Action::buyCoins:
        // Takes only the plaque away, so screens below it stay while the store opens.
        popup().closeContainer();
        dispatch<StorePopupOpenEvent>(StorePopupOpenEvent::OPEN);
        return;
    case PlaquesVO::Action::switchToFacebook:
        // The whole popup goes before the switch is asked for. This case and the next differ only
        // in fbAutoConnect, which goes along for Action::connect.
        popup().closePopup();
        dispatch<OptionsEvent>(OptionsEvent::SWITCH);
        return;
    case PlaquesVO::Action::connect:
        popup().closePopup();
        dispatch<OptionsEvent>(OptionsEvent::SWITCH, Value::record({{"fbAutoConnect", true}}));
    }
}

} // namespace zumo
