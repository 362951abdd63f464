/*
 * Writes the server's answers into the record of another player. List rows and the two kinds of
 * profile share the same readers, and the order matters where a later one overwrites an earlier
 * one.
 */
#include "slots/friends/Friend.h"

namespace zumo {

namespace {
// Only exactly 1 counts as set: 0, 2 or a negative number is false.
bool isOne(const Value& flag) { return whole(flag) == 1; }
} // namespace

// The cast holds because the constructor always gives the player a FriendVO.
FriendVO& Friend::record() { return static_cast<FriendVO&>(edit({})); }

Ref<Friend> Friend::createFriendByID(const std::string& id) {
    auto player = make<Friend>();
    player->record().id = id;
    player->showAddBtn = player->isPlayingWithUser = true;
    return player;
}

void Friend::setListData(const Value& row) {
    auto& vo = record();
    vo.id = text(row["user_id"]);
    vo.firstname = text(row["first_name"]);
    vo.name = text(row["name"]);
    vo.level = text(row["level"]);
    vo.imageUrl = text(row["image_url"]);
    vo.isAppFriend = isOne(row["is_app_friend"]);
    vo.isFacebookUser = isOne(row["is_fb_user"]);
    vo.isOnline = isOne(row["is_online"]);
    // A row without a room leaves the known one as it is, unlike setFigures, which overwrites it.
    if (row.has("room_id")) vo.roomId = text(row["room_id"]);
    vo.source = FriendVO::SOURCE_FB;
}

void Friend::setProfileData(const Value& profile) {
    auto title = text(profile["level_title"]);
    record().levelTitle = title.empty() ? "Level King" : title;
    setFigures(profile);
}

void Friend::setSocialProfileData(const Value& profile) {
    // A copy, since setListData replaces the id with the row's user_id. The id by which the player
    // was first known is put back afterwards.
    auto id = vo().id;
    setListData(profile);
    auto& vo = record();
    vo.id = id;
    vo.isOnline = true; // he could not be met otherwise
    vo.levelTitle = text(profile["level_title"]);
    setFigures(profile);
}

void Friend::setFigures(const Value& profile) {
    auto& vo = record();
    vo.coins = whole(profile["coins"]);
    vo.level = text(profile["level"]);
    vo.lifetimeBonusGamesPlayed = whole(profile["lifetime_bonus_games_played"]);
    vo.lifetimeCoinsWon = whole(profile["lifetime_coins_won"]);
    vo.roomId = text(profile["room_id"]);
    // The server's "0" stands for no room and becomes "", which is how the record says that he
    // does not play.
    if (vo.roomId == "0") vo.roomId.clear();
    vo.totalFriends = whole(profile["number_of_friends"]);
    vo.friendCode = text(profile["friend_code"]);
    vo.configURL = text(profile["config_url"]);
    vo.serverIp = text(profile["ip"]);
    vo.sfsRoomId = text(profile["sfs_room_id"]);
    isReported = isOne(profile["is_reported"]);
}

void Friend::setGift(const std::string& id, const std::string& iconAsset) {
    record().giftID = id;
    record().giftIconURL = iconAsset;
}

} // namespace zumo
