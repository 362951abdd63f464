/*
 * Talks to the social network: posts stories, opens the invitation dialog and fetches the list of
 * friends. Posts and invitations go through SocialCommand, which listens for the three closing
 * words, sends the request and leaves it to the subclass to react. A story is put together from a
 * table row and the event's share data before it is posted. Fetching friends takes a direct answer
 * instead and stores it in the player.
 */
#include "slots/friends/SocialCommands.h"

#include "runtime/device/MobileDevice.h"
#include "slots/core/Formats.h"

namespace zumo {

namespace {
constexpr const char* appName = "Slots Zumo";
constexpr std::string_view socialRound = "TREASURE RACE SOCIAL ROUND!";

/// A story: where its picture is, what stands for the subject's id in the picture's address, and its words.
struct Story {
    EventType request;
    const char* picture;
    const char* place;
    const char* message;
    const char* caption;
};
constexpr Story stories[] = {
    {FacebookEvent::POST_FEED_BONUS_REQUEST, "fb_feed_bonus_outro", "<#bonus_game_id#>", "M_111", "Bonus Winnings"},
    {FacebookEvent::POST_FEED_LEVEL_UP_REQUEST, "fb_feed_levelup", "", "M_112", "Level Up"},
    {FacebookEvent::POST_FEED_UNLOCK_LEVEL_REQUEST, "fb_feed_unlock", "<#room_id#>", "M_113", "Game Unlock"},
    {FacebookEvent::POST_FEED_FREE_GAME_REQUEST, "fb_feed_freeplay", "", "M_178", "Big Wins for Free!"},
    {FacebookEvent::POST_FEED_TOURNAMENT_REQUEST, "fb_feed_tournament", "", "M_197", "Tournament Winnings!"},
};
/// A free game that was won by a whole team.
constexpr Story teamStory{FacebookEvent::POST_FEED_FREE_GAME_REQUEST, "fb_feed_social", "<#social_game_id#>", "M_181",
                          "Big Wins in the Treasure Race!"};

void replaceFirst(std::string& text, std::string_view what, std::string_view with) {
    // An empty mark must be ruled out, because find would report it at position 0 and the word
    // would be put in front of the text. Stories without an id in their picture have such a mark.
    if (auto at = text.find(what); !what.empty() && at != text.npos) text.replace(at, what.size(), with);
}
} // namespace

void SocialCommand::ask(const std::function<void(FBConnect&)>& request) {
    expectAnswer();
    auto network = FBConnect::getFBConnect();
    // The listeners are set before the request goes out, so that even an answer given at once is
    // heard.
    for (auto word : {FBConnect::REQUEST_SENT, FBConnect::REQUEST_CANCELLED, FBConnect::REQUEST_FAILED})
        listeners().listen(*network, word, &SocialCommand::hear);
    request(*network);
}

void SocialCommand::hear(NativeStatusEvent& status) {
    // Stops listening before the handler runs. The second post that FacebookPostFeedCommand sends
    // from onFailed is thus not heard, and a second failure cannot start a third try.
    FBConnect::getFBConnect()->removeListeners(this);
    if (status.type() == FBConnect::REQUEST_SENT) onSent(status);
    if (status.type() == FBConnect::REQUEST_CANCELLED) onCancelled();
    if (status.type() == FBConnect::REQUEST_FAILED) onFailed();
    answerArrived();
}

void FacebookPostFeedCommand::execute() {
    if (!player->canShare()) return;
    auto& request = event<FacebookEvent>();
    auto& share = *request.share;
    auto nameOf = [&](const std::string& room) {
        return settings->getMessageByID(text(settings->getRoom(room)["name_id"]));
    };
    if (request.type() == FacebookEvent::POST_FEED_REWARD_POPUP_REQUEST) {
        picture = share.imageUrl;
        // The share holds only the message's number: "12" is looked up as "M_12".
        caption = settings->getMessageByID("M_" + share.imageTitle);
        description = settings->getMessageByID("M_" + share.imageDesc);
    } else {
        // The row is used without a check, so each type that gets here must have one in the table.
        auto* story = std::ranges::find(stories, request.type(), &Story::request);
        // Both kinds of free game come with the same event type; only the title tells the team's
        // round apart.
        if (story->request == teamStory.request && share.title == socialRound) story = &teamStory;
        picture = settings->getAppData(story->picture);
        // The room stands in when the share names no subject of its own.
        replaceFirst(picture, story->place, share.id.empty() ? share.roomId : share.id);
        caption = story->caption;
        description = settings->getMessageByID(story->message);
    }
    // Both branches leave a path that is relative to the base address.
    picture.insert(0, parameters->text("base_url"));
    const std::pair<const char*, std::string> words[] = {
        {"%win%", formatUint(share.winnings)},
        {"%amount%", formatUint(share.winnings)},
        {"%bns%", share.title},
        {"%title%", share.title},
        {"%rwd%", share.title},
        {"%rm%", nameOf(share.roomId)},
        {"%level%", player->vo().level},
        {"%device%", MobileDevice::sharedInstance()->facts().deviceName},
        {"%u%", player->vo().name}, // last: a name may look like any of the above
    };
    // Runs in the order of the table, and each mark is replaced once: a text with %win% twice
    // keeps the second. Marks that the text lacks are passed over.
    for (auto& [place, word] : words) replaceFirst(description, place, word);
    ask([this](FBConnect& network) { post(network); });
}

void FacebookPostFeedCommand::post(FBConnect& network) const {
    network.postFBFeedWithoutDialog(appName, caption, description, "", parameters->text("viral_url"), picture);
}

void InviteFacebookFriendsCommand::execute() {
    if (!player->isFacebookUser()) return;
    ask([this](FBConnect& network) {
        network.openFBInviteRequestDialog(settings->getMessageByID("M_87"), "Vizor Ave",
                                          settings->getMessageByID("M_88"), "");
    });
}

void FetchFacebookFriends::execute() {
    if (!player->isFacebookUser()) return;
    expectAnswer();
    FBConnect::getFBConnect()->requestWithGraphPath("me/friends", {}, "GET", answer(&FetchFacebookFriends::onFriends));
}

void FetchFacebookFriends::onFriends(const Value& answer) {
    auto& friends = answer["data"];
    // An empty answer keeps the friends known so far; any other replaces them.
    if (friends.empty()) return;
    player->fbFriends = friends;
    player->fbFriendIds.clear();
    // Someone without an id stays in fbFriends but not in fbFriendIds, so the two need not be
    // equally long.
    for (auto& one : friends.items())
        if (auto id = text(one["id"]); !id.empty()) player->fbFriendIds.push_back(whole(id));
}

} // namespace zumo
