/*
 * Asks the server for the bonus and, once it answers, spreads the gain through events instead of
 * writing to the player's record itself. A refusal changes no coins and is only passed on to the
 * HUD.
 */
#include "slots/player/CollectUserBonusCommand.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/HUDEvent.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"

namespace zumo {

void CollectUserBonusCommand::execute() {
    expectAnswer();
    auto params = make<AMFDataVOBase>();
    params->send_immediate = true;
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Bonus.getBonus", params, answer(&CollectUserBonusCommand::onCollected),
                                           answer(&CollectUserBonusCommand::onRefused)));
}

void CollectUserBonusCommand::onCollected(const ServerAnswer& coins) {
    auto gained = whole(coins);
    // Credited before anything reads the balance: with 500 coins and a gain of 100, both analytics
    // events below report 600.
    dispatch<CoinsEvent>(CoinsEvent::CREDIT, coins.call, gained);
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::COINS, SoundOptions{.key = "collectBonus"});
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_COLLECT_BONUS,
                                    Value::record({{"coins_gained", gained}, {"coin_balance", player->coins()}}));
    dispatch<HUDEvent>(HUDEvent::HUD_EVENTS, HUDEvent::TRIGGER_COLLECT_BONUS_SUCCEEDED);
    // This request writes the interval into login_bonus_ttl; the time of collecting is not sent.
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_LAST_BONUS_COLLECTED,
                                   player->vo().login_bonus_interval);
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "HUD_CLICK_COLLECT_BONUS",
                             Value::record({{"amount", player->coins()}}));
}

void CollectUserBonusCommand::onRefused(const Value&) {
    dispatch<HUDEvent>(HUDEvent::HUD_EVENTS, HUDEvent::TRIGGER_COLLECT_BONUS_FAILED);
}

} // namespace zumo
