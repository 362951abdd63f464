/*
 * Draws another player's profile from what is at hand and, when that is incomplete, asks for the
 * rest and draws again. The same show() serves both passes, so it has to cope with half-filled
 * data. The buttons follow the state of the shared Friend object: answers change it or arrive for
 * it, and the buttons are then set from it once more.
 */
#include "slots/buddy/BSOthersMediator.h"

#include "runtime/vector/TextField.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/buddy/GenericPlaques.h"
#include "slots/settings/RoomEntry.h"

namespace zumo {

void BSOthersMediator::initView() {
    listen(BSSetDataEvent::FRIEND_PROFILE_DATA, &BSOthersMediator::onProfile);
    listen(BSSetDataEvent::ADD_FRIEND_FEEDBACK, &BSOthersMediator::onAdded);
    bind("joinBtn", &BSOthersMediator::join);
    bind("addBtn", &BSOthersMediator::addFriend);
    bind("reportBtn", &BSOthersMediator::report);
    bind("reportCancelBtn", &BSOthersMediator::report);
    bind("sendGiftBtn", [this] {
        track("PROFILE_OTHERS_SEND_GIFT");
        push(BuddyPopupParamVO::SEND_GIFTS, other(), data().roomUsers);
    });
    _profile = make<PlayerProfileView>(art(), *pictures);
    show();
    // A player picked from a list lacks his friend code; the server is asked for the whole of him
    // while the short version is already on view.
    if (!isComplete())
        ask<BSSet<Ref<Friend>>>(BSSetDataEvent::GET_FRIEND_PROFILE_DATA, BSSetDataEvent::FRIEND_PROFILE_DATA, other());
}

void BSOthersMediator::onProfile(BSSet<Ref<Friend>>& event) {
    // Answers about other players come by the same event and are passed over.
    if (event.what == other()) show();
}

// A profile that stayed incomplete closes its screen. The other two failures put the buttons back
// to what the Friend object says, since addFriend() has switched its button off.
void BSOthersMediator::onFailed(EventType question) {
    if (question == BSSetDataEvent::GET_FRIEND_PROFILE_DATA && !isComplete()) return popup().closeContainer();
    if (question == BSGetDataEvent::ADD_FRIEND) enableBtn("addBtn", other()->showAddBtn);
    if (question == BSGetDataEvent::REPORT_FRIEND) showReported();
}

void BSOthersMediator::show() {
    auto& vo = other()->friendVO();
    write("fieldProfileName", vo.name);
    _profile->setProfileGameData(vo, isComplete());
    _profile->setGiftIcon(vo.giftIconURL);
    if (auto* code = art().find("code")) code->setVisible(vo.isAppFriend);

    auto status = gameStatus();
    // Kept for join(), which hands it on with the player.
    _roomName = status.roomName;
    write("fieldGameStatus", isComplete() ? status.text : "");
    if (auto* field = art().find<vec::TextField>("fieldGameStatus")) field->setColor(vo.isOnline ? 0x9CF08A : 0xB8C8D8);
    if (auto* lock = art().find("joinLock")) lock->setVisible(status.isLocked);
    enableBtn("joinBtn", status.canJoin);
    enableBtn("addBtn", other()->showAddBtn && !vo.isAppFriend);
    showReported();
}

// The checks run from the least known to the most: offline, then online but in no room (an id of 0
// or less), then in a room the config lacks, which reads as offline with a lock. The level is
// compared only for a room that is known.
BSOthersMediator::Status BSOthersMediator::gameStatus() const {
    auto& vo = other()->friendVO();
    const auto offline = config->getMessageByID("M_93");
    if (!vo.isOnline) return {.text = offline};
    if (whole(vo.roomId) <= 0) return {.text = config->getMessageByID("M_92")};
    auto& entry = config->getRoom(vo.roomId);
    if (!present(entry)) return {.text = offline, .isLocked = true};

    auto name = config->getMessageByID(text(entry["name_id"]));
    const auto unlockLevel = whole(entry["unlock_level"]);
    // An unlock level of 0 counts as locked. With 15, a player of level 14 finds it locked and one
    // of level 15 finds it open.
    const bool isLocked = unlockLevel == 0 || unlockLevel > player->level();
    const bool isHere = other()->isPlayingWithUser || (room->isOpen() && room->id() == vo.roomId);
    return {.text = config->getMessageByID("M_90") + " " + name,
            .roomName = name,
            .isLocked = isLocked,
            .canJoin = !isLocked && !isHere && !state->isBonusGameRunning() && !holdsContests(room->entry())};
}

void BSOthersMediator::join() {
    track("PROFILE_OTHERS_JOIN");
    dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Join button");
    popup().closePopup();
    dispatch<FriendsLadderEvent>(FriendsLadderEvent::FRIEND_ACTION_JOIN, other(), _roomName);
}

void BSOthersMediator::addFriend() {
    track("PROFILE_OTHERS_ADD");
    // Off until the answer comes, so that a second press does not ask again.
    enableBtn("addBtn", false);
    ask<BSGet<Ref<Friend>>>(BSGetDataEvent::ADD_FRIEND, BSSetDataEvent::ADD_FRIEND_FEEDBACK, other());
}

void BSOthersMediator::onAdded(BSSet<Ref<Friend>>& event) {
    if (!(event.what == other())) return;
    // Remembered in the Friend object, so that a later show() does not offer the button again
    // after a success.
    other()->showAddBtn = !event.res;
    enableBtn("addBtn", !event.res);
    push(GenericPlaques::addFriendSuccess(event.res, other()->friendVO().isAppFriend));
}

/// Or takes the report back.
void BSOthersMediator::report() {
    // Both report buttons end here. The redraw comes after the dispatch because it goes by
    // isReported as it stands then.
    track("PROFILE_OTHERS_REPORT");
    dispatch<BSGet<Ref<Friend>>>(BSGetDataEvent::REPORT_FRIEND, other());
    showReported();
}

// One of the two buttons is in sight at a time, as both hang on the same flag.
void BSOthersMediator::showReported() const {
    for (auto [button, isSeen] :
         {std::pair("reportBtn", !other()->isReported), {"reportCancelBtn", other()->isReported}})
        if (auto* found = art().find(button)) found->setVisible(isSeen);
}

} // namespace zumo
