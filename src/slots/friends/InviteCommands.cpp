/*
 * Calls friends to a room, follows them there, and writes invitations by mail. Both ways into a
 * room end in a JoinRoomEvent, but an invitation already names its room, while a friend's room has
 * to be asked from the server first. That second way locks touches while it waits and keeps the
 * command open until a short timer has fired.
 */
#include "slots/friends/InviteCommands.h"

#include "runtime/core/Json.h"
#include "runtime/device/MobileDevice.h"
#include "slots/core/Plaque.h"
#include "slots/core/ScreenEvents.h"
#include "slots/server/InRoomCall.h"

namespace zumo {

namespace {
constexpr int secondsOfPlaque = 2;
constexpr double secondsBeforeJoin = 1;
} // namespace

void InviteFriendsToRoomCommand::execute() {
    auto& ids = asked<std::vector<std::string>>();
    ask("Invites.inviteToPlay", {{"friend_ids", Value::list({ids.begin(), ids.end()})}},
        &InviteFriendsToRoomCommand::onAnswer);
}

void InviteFriendsToRoomCommand::onAnswer(const Value&) {
    dispatch<BSSet<std::vector<std::string>>>(BSSetDataEvent::INVITE_FRIENDS_SELECTED_FEEDBACK,
                                              asked<std::vector<std::string>>());
}

void UserJoinInvitedRoomCommand::execute() {
    auto& answer = *asked<Ref<RequestAcceptVO>>();
    // Only an invitation may come here: the cast to a reference throws std::bad_cast for another
    // kind of request.
    auto& invite = dynamic_cast<const InviteRequestVO&>(*answer.request);
    tell("Invites.deleteInvitation", {{"sender_user_id", invite.sender->id()}});
    // The invitation leaves the inbox whether it is accepted or not. The answer still holds the
    // request, so its room can be read afterwards.
    inbox->remove(invite);
    if (answer.accept) dispatch<JoinRoomEvent>(JoinRoomEvent::JOIN, invite.roomID);
}

void UserJoinFriendRoomCommand::execute() {
    lock(true);
    auto question = make<AMFDataSFSVO>();
    question->player_id = event<FriendsLadderEvent>().player->id();
    ask("User.getUserRoomData", question, &UserJoinFriendRoomCommand::onRoom);
}

void UserJoinFriendRoomCommand::lock(bool locked) {
    // Passes on changes only. cleanUp calls lock(false) after onRoom has already done so, and the
    // view port must not be unlocked twice for one lock.
    if (std::exchange(isLocked, locked) == locked) return;
    locked ? viewPort->lockTouches("joining a friend") : viewPort->unlockTouches("joining a friend");
}

// A failure counts as an empty room record, which has no group_id and so leads to the plaque
// below.
void UserJoinFriendRoomCommand::onFailed(const Value&) { onRoom({}); }

void UserJoinFriendRoomCommand::onRoom(const Value& room) {
    lock(false);
    auto id = text(room["group_id"]);
    if (id.empty())
        return static_cast<void>(dispatch<PlaqueEvent>(
            PlaqueEvent::SHOW, PlaqueParamVO::message("Unable to Join", "Friend may have left the room !!!"), true));
    auto& request = event<FriendsLadderEvent>();
    auto plaque =
        make<PlaqueParamVO>("connectToFriendsGame",
                            Value::record({{"name_tf", request.player->vo().name}, {"roomName_tf", request.roomName}}));
    plaque->seconds = secondsOfPlaque;
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, true);
    // Keeps the command waiting until the timer has fired, as the callback uses it. The two ids
    // are copied into the callback because the answer is only lent to this method.
    expectAnswer();
    clock->after(secondsBeforeJoin, this, [this, id, sfsRoomId = static_cast<int>(whole(room["room_id"]))] {
        dispatch<JoinRoomEvent>(JoinRoomEvent::JOIN, id, sfsRoomId);
        answerArrived();
    });
}

void EmailBuddyCommand::execute() {
    auto link = parameters->text("viral_url");
    auto body = message();
    constexpr std::string_view place = "<#VIRAL_LINK#>";
    // A text without the mark goes out as it is; with it, only the first one is replaced.
    if (auto at = body.find(place); at != body.npos) body.replace(at, place.size(), link);
    make<SmsEmailUtils>()->launchEmail("", settings->getMessageByID("M_69"), body);
}

/// The text depends on the kind of device.
std::string EmailBuddyCommand::message() const {
    auto ids = parseJson(settings->getParam("email_msg_id"), "email_msg_id");
    auto& target = environment->buildTarget;
    // A build target that has no entry of its own gets the one under "default".
    return settings->getMessageByID(text(ids[ids.has(target) ? target : "default"]));
}

} // namespace zumo
