/*
 * Runs three screens: the ways to new friends, the search by code, and the invitation to the
 * player's machine. Each initView() listens for the answers before a button can ask. What comes
 * back opens a plaque on top or fills the lists, and a code that was found replaces the screen
 * with that player's profile. Where a button sends something, onTyped() or enableButton() judges
 * anew whether it may be pressed when the input changes.
 */
#include "slots/buddy/FindingFriends.h"

#include "runtime/vector/TextField.h"
#include "slots/buddy/GenericPlaques.h"

namespace zumo {

namespace {
char capital(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }
} // namespace

// The ways to new friends

void BSAddBuddiesMediator::initView() {
    art().find("clipAlpha")->setVisible(isCoveringAnother());
    listen(BSSetDataEvent::INVITE_FRIEND_FEEDBACK, &BSAddBuddiesMediator::onInvited);
    art().find("fbBtn")->setVisible(player->isFacebookUser() || player->mayConnect());
    bind("fbBtn", &BSAddBuddiesMediator::inviteFacebookFriends);
    bind("emailBtn", [this] {
        dispatch<BSGetDataEvent>(BSGetDataEvent::EMAIL_BUDDY);
        track("EMAIL");
    });
    bind("friendCodeBtn", [this] {
        push(BuddyPopupParamVO::ADD_FRIEND);
        track("FRIEND_CODE");
    });
}

// The press is tracked before the ways part, so it counts for both. Without a connection nothing
// is asked; the plaque offers to connect instead.
void BSAddBuddiesMediator::inviteFacebookFriends() {
    track("FACEBOOK");
    if (player->isFacebookUser())
        return ask<BSGetDataEvent>(BSGetDataEvent::SEND_INVITE_FRIENDS_REQUEST, BSSetDataEvent::INVITE_FRIEND_FEEDBACK);
    push(GenericPlaques::connectToInvite());
}

void BSAddBuddiesMediator::onInvited(BSSet<InviteOutcome>& event) {
    push(GenericPlaques::inviteFriendRequsetFeedback(event.what));
}

/// It lies over his own profile, or was opened beside a machine.
void BSAddBuddiesMediator::track(std::string_view way) {
    auto name = fmt::format("INVITE_FRIENDS_{}_{}", isCoveringAnother() ? "PROFILE" : "ROOM", way);
    BSContainerMediator::track(name.c_str());
}

// The search

void BSAddFriendMediator::initView() {
    listen(BSSetDataEvent::SEARCH_FRIEND_FEEDBACK, &BSAddFriendMediator::onFound);
    listeners().listen(*art().find("friendCode"), vec::TextField::CHANGE, &BSAddFriendMediator::onTyped);
    bind("submit_btn", &BSAddFriendMediator::search);
    onTyped();
}

void BSAddFriendMediator::onTyped() {
    const auto code = art().find<vec::TextField>("friendCode")->text();
    // Capitals and small letters count as the same, so ab12 is his own code when the profile says
    // AB12. Two empty codes are equal too, which is why the hint below also asks that something
    // was typed.
    const bool isOwn = std::ranges::equal(code, user->userVO().friendCode, {}, capital, capital);
    enableBtn("submit_btn", !code.empty() && !isOwn);
    write("hint",
          isOwn && !code.empty() ? "That's your own code." : "You will find the code on your friend's profile.");
}

void BSAddFriendMediator::search() {
    // Turned off so that a second tap does not ask again. onFailed() goes to onTyped(), which
    // turns it on for the code that still stands there.
    enableBtn("submit_btn", false);
    write("hint", "Searching ...");
    ask<BSGet<std::string>>(BSGetDataEvent::SEARCH_FRIEND, BSSetDataEvent::SEARCH_FRIEND_FEEDBACK,
                            art().find<vec::TextField>("friendCode")->text());
}

/// His profile takes the place of this screen.
void BSAddFriendMediator::onFound(BSSet<Ref<Friend>>& event) {
    if (event.what) {
        // The popup is fetched first, since the next line takes away the screen that this mediator
        // serves. That screen is removed and not closed, because closing the last one would close
        // the popup before the profile is there.
        auto& stack = popup();
        stack.removeContainerAtTop();
        stack.initViewContainer(make<BuddyPopupParamVO>(BuddyPopupParamVO::OTHERS_PROFILE, event.what));
        return;
    }
    // onTyped() writes the hint as well, so it has to run before the message, and after the field
    // is emptied, to turn the button off.
    write("friendCode", "");
    onTyped();
    write("hint", "Nobody has this code. Did you type it correctly?");
}

// Friends for the player's machine

void BSInviteFriendsMediator::initView() {
    listen(BSSetDataEvent::GET_USER_FRIENDS_LIST, &BSInviteFriendsMediator::onFriends);
    listen(BSSetDataEvent::INVITE_FRIENDS_SELECTED_FEEDBACK, &BSInviteFriendsMediator::onInvited);
    bind("sendBtn", &BSInviteFriendsMediator::invite);
    for (int i : {0, 1}) {
        auto& shown = _sections[i];
        shown.list = makeList(section(i), {.fill =
                                               [&](auto& row, auto index) {
                                                   auto& vo = shown.friends[index]->friendVO();
                                                   row.write("pName", vo.name);
                                                   row.write("level", "Level " + text(vo.level));
                                                   row.show("holder", vo.imageUrl);
                                                   row.show("giftIconHolder", vo.giftIconURL);
                                               },
                                           .pressed = [this](auto, auto&) { enableButton(); },
                                           .choice = BuddySpriteList::Choice::many});
    }
    // Both lists exist by now, which initSections() needs: enableButton() reads the list of the
    // open tab.
    setTab(0);
    ask<BSGetDataEvent>(BSGetDataEvent::GET_FRIENDS_LIST, BSSetDataEvent::GET_USER_FRIENDS_LIST);
}

void BSInviteFriendsMediator::initSections(int) { enableButton(); }

void BSInviteFriendsMediator::onFriends(BSSet<Friends>& event) {
    for (auto& shown : _sections) shown.friends.clear();
    const auto isHere = [&](const Friend& one) {
        return (room->isOpen() && one.friendVO().roomId == room->id()) ||
               std::ranges::count(data().roomUsers, one.id());
    };
    bool isAnybodyHere = false;
    // A friend who is here goes into neither section. With one friend here and one offline, the
    // first tab is empty and its text says that all who are online are here already.
    for (auto& one : event.what)
        if (isHere(*one))
            isAnybodyHere = true;
        else
            _sections[one->friendVO().isOnline ? 0 : 1].friends.push_back(one);
    for (auto& shown : _sections) shown.list->initSwipeList(shown.friends.size());
    write("no_online_txt", !_sections[0].friends.empty() ? ""
                           : isAnybodyHere               ? "All friends who are online are already here."
                                                         : "None of your friends are online right now.");
    // initSwipeList() has cleared the choice, so the button is judged after it.
    enableButton();
}

void BSInviteFriendsMediator::enableButton() const { enableBtn("sendBtn", !_sections[tab()].list->chosen().empty()); }

void BSInviteFriendsMediator::invite() {
    auto& shown = _sections[tab()];
    std::vector<std::string> ids;
    // The choice holds positions in the friends of this tab, so both must come from the same
    // section; ticks on the other tab are not sent.
    for (auto index : shown.list->chosen()) ids.push_back(shown.friends[index]->id());
    ask<BSGet<std::vector<std::string>>>(BSGetDataEvent::INVITE_FRIENDS_SELECTED,
                                         BSSetDataEvent::INVITE_FRIENDS_SELECTED_FEEDBACK, ids);
}

void BSInviteFriendsMediator::onInvited(BSSet<std::vector<std::string>>& event) {
    push(GenericPlaques::inviteFriendSuccess(event.res));
}

} // namespace zumo
