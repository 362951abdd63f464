/*
 * Keeps three lists of requests together with their numbers of unseen ones, and reports the sum
 * for the badge. The server's counts and its lists arrive through separate setters; filling a list
 * does not touch its count. Whatever changes a count ends in tellCount(), which sends the sum only
 * when it differs from the last one sent.
 */
#include "slots/friends/BSInbox.h"

#include "slots/friends/BuddyCommand.h"

namespace zumo {

template<class Request>
void BSInbox::Part<Request>::remove(const BuddyBaseVO& request) {
    // Looks for the very same object, not an equal one. The inbox asks all three parts, and a part
    // that does not hold it changes nothing.
    auto place = std::ranges::find(requests, &request, &Ref<Request>::get);
    if (place == requests.end()) return;
    // With 2 unseen, removing the entry at index 1 leaves 1 unseen; removing the one at index 3
    // leaves 2.
    if (place - requests.begin() < unseen) --unseen; // the new ones come first
    requests.erase(place);
}

void BSInbox::remove(const BuddyBaseVO& request) {
    _friends.remove(request);
    _gifts.remove(request);
    _invites.remove(request);
    tellCount();
}

void BSInbox::close(bool isSeen) {
    if (isSeen) _gifts.unseen = _invites.unseen = 0;
    tellCount();
    _isOpen = false;
    letCount(true);
}

void BSInbox::tellCount() {
    auto count = _friends.unseen + _gifts.unseen + _invites.unseen;
    // _told starts at -1, so the first sum is sent even if it is 0.
    if (std::exchange(_told, count) != count)
        dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_EMAIL_NOTIFCATION_COUNT, count);
}

void BSInbox::setNotificationCount(const Value& counts) {
    constexpr std::int64_t most = 999; // that a badge can show
    // Limits each part by itself: 1200 becomes 999, and a negative number becomes 0.
    auto countOf = [&](const char* part) { return std::clamp<std::int64_t>(whole(counts[part]), 0, most); };
    _friends.unseen = countOf("friends");
    _gifts.unseen = countOf("gifts");
    _invites.unseen = countOf("invites");
    tellCount();
}

void BSInbox::setFriendRequsetList(const Value& rows) {
    // The lists may arrive after he has closed the inbox. Stopping the badge's requests then would
    // last, as close() has already allowed them again.
    if (_isOpen) letCount(false);
    _friends.requests.clear();
    for (auto& row : entriesOf(rows)) _friends.requests.push_back(make<FriendRequestVO>(friendOf(row, bus())));
}

void BSInbox::setGiftRequsetList(const Value& rows) {
    _gifts.requests.clear();
    for (auto& row : entriesOf(rows)) {
        auto gift = _catalogue->getGiftItemByID(text(row["gift_id"]));
        if (!gift) continue; // from a newer version of the game
        gift->giftSQLTableID = text(row["user_gift_id"]);
        gift->isGiftedBack = whole(row["gifted_back"]) == 1;
        _gifts.requests.push_back(make<GiftRequestVO>(friendOf(row, bus()), gift));
    }
}

void BSInbox::setIvitesRequsetList(const Value& rows) {
    _invites.requests.clear();
    for (auto& row : entriesOf(rows)) {
        auto& room = _settings->getRoom(text(row["room_id"]));
        if (!present(room)) continue; // the same
        auto invite = make<InviteRequestVO>(friendOf(row, bus()));
        invite->roomID = text(row["room_id"]);
        invite->sfsRoomID = text(row["sfs_room_id"]);
        invite->roomName = _settings->getMessageByID(text(room["name_id"]));
        _invites.requests.push_back(invite);
    }
}

} // namespace zumo
