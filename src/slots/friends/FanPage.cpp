/*
 * Opens the fan page and then pays out what the server grants for it. The command runs as a chain:
 * the page closes, the server is asked for the reward, a plaque shows it, and closing the plaque
 * credits the coins. Liking on the page itself only swaps two pieces of art and has no part in the
 * reward.
 */
#include "slots/friends/FanPage.h"

#include "slots/core/Plaque.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/settings/OptionsEvent.h"

namespace zumo {

void PopupFanPageMediator::onArt() {
    bind("close_btn", [this] { view().close(); });
    bind("like_btn", [this] { showLiked(true); });
    showLiked(false);
}

void PopupFanPageMediator::showLiked(bool liked) {
    // Either piece may be absent from the loaded art; the other is still switched.
    if (auto* button = art().find("like")) button->setVisible(!liked);
    if (auto* thumb = art().find("liked")) thumb->setVisible(liked);
}

void FacebookLikeCommand::execute() {
    if (!player->isFacebookUser()) return static_cast<void>(dispatch<OptionsEvent>(OptionsEvent::SWITCH));
    auto page = make<PopupParamVO>();
    expectAnswer();
    // The closing handler has to be in place before the page is dispatched, since closing is what
    // carries the command on.
    page->closed = answer(&FacebookLikeCommand::onSeen);
    dispatch<PopupRequest<PopupFanPage>>(PopupCreateEvent::CREATE, page, true);
    tell("User.initiateUserEvent", {{"event", "fb_fan"}, {"events", Value::list({"fb_fan"})}});
}

void FacebookLikeCommand::onSeen(const std::string&) {
    ask("User.getEventCompletionStatus", {{"event", "fb_fan"}, {"events", Value::list({"fb_fan"})}},
        &FacebookLikeCommand::onReward);
}

void FacebookLikeCommand::onReward(const ServerAnswer& rewards) {
    auto& reward = rewards[0];
    auto coins = whole(reward["coins"]);
    // No coins means nothing to collect: the chain ends here without a plaque.
    if (coins <= 0) return;
    auto plaque = make<PlaqueParamVO>("email_bonus", Value::record({{"title_txt", text(reward["title"])},
                                                                    {"headerLevelUp_txt", text(reward["message"])}}));
    plaque->showClose = true;
    // The plaque's closing hands over only a string, so the amount and the call it came from wait
    // in the members for onCollected.
    earned = coins;
    call = rewards.call;
    expectAnswer();
    plaque->closed = answer(&FacebookLikeCommand::onCollected);
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
}

void FacebookLikeCommand::onCollected(const std::string&) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::COINS, SoundOptions{.key = "collectBonus"});
    dispatch<CoinsEvent>(CoinsEvent::CREDIT, call, earned);
}

} // namespace zumo
