/*
 * Keeps the game's coins and the host's tokens in step. A login or token update takes a signed
 * ticket from the host, sends it to the server, and calls HostTokens::follow() with that same
 * ticket once the answer is there. Meanwhile bets and wins are passed to the host as they happen,
 * and settle() tells it whatever difference is left when the game rests. The rest carries pauses,
 * quitting, bet changes and the store between both sides.
 */
#include "slots/host/QelCommands.h"

#include "slots/core/PlayerEvents.h"

namespace zumo {

namespace {
Ref<UserLoginDataVO> recordOf(const QELDataModel& host, const HostStartData::Ticket& ticket) {
    auto& player = host.QELPlayer();
    auto record = make<UserLoginDataVO>();
    // The id is a double; rounding it first writes 4711 without fraction or exponent.
    record->qel_user_id = fmt::to_string(std::llround(player.settings()->userId));
    record->qel_user_name = player.profile().fname;
    record->qel_coins = fmt::to_string(player.tokens());
    record->qel_ticket = ticket.text;
    return record;
}
} // namespace

void HostTokens::postConstruct() {
    listen(HUDUpdateEvent::SET_STATE, &HostTokens::onState);
    listen(UserModelUpdatedEvent::COINS_UPDATED, &HostTokens::settle);
    listen(UserModelUpdatedEvent::GAME_DATA_UPDATED, &HostTokens::settle);
}

std::int64_t HostTokens::follow(const HostTicket& ticket) {
    // Only the first ticket sets _told, which adjust() carries on from there. That call returns 0;
    // later ones return the growth, so 5000 followed by 15000 gives 10000.
    if (!_brought) _told = ticket.played;
    const auto before = std::exchange(_brought, ticket.brought());
    return ticket.brought() - before.value_or(ticket.brought());
}

void HostTokens::adjust(std::int64_t coins) {
    // Counted before the event goes out, so that a settle() set off by it does not tell the same
    // coins twice.
    _told += coins;
    _host->getEventDispatcher().dispatch<AdjustTokensEvent>(coins < 0 ? AdjustTokensEvent::PLACE_BET
                                                                      : AdjustTokensEvent::WIN_TOKENS,
                                                            AdjustTokensVO{.amount = std::abs(coins)});
}

void HostTokens::onState(HUDUpdateEvent& event) {
    _isResting = event.newValue == 1;
    settle();
}

void HostTokens::settle() {
    if (!_isResting || !_brought) return;
    // With 5000 brought, -200 told and 4900 coins the rest is 100. It goes out as a win, _told
    // becomes -100, and the next call finds 0.
    if (auto rest = _player->coins() - *_brought - _told; rest != 0) adjust(rest);
}

void QelEventsManager::onInit() {
    auto& host = _host->getEventDispatcher();
    for (auto type : {PlayerManagerEvent::TOKEN_BALANCE_CHANGE, PlayerManagerEvent::PURCHASE_TOKENS_COMPLETE})
        listeners().listen(host, type, &QelEventsManager::onTokens);
    listeners().listen(host, PlatformNotificationEvent::PAUSE_GAME, &QelEventsManager::onPause);
    listeners().listen(host, PlatformNotificationEvent::RESUME_GAME, &QelEventsManager::onResume);
}

// The device does the same when its player leaves the game for another application.
void QelEventsManager::onPause() {
    dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::DEACTIVATE);
    _viewPort->lockTouches("host");
    _clock->pause(true);
}

void QelEventsManager::onResume() {
    // The reverse order of onPause(), so the clock runs and touches work again before anybody
    // hears ACTIVATE. The lock's name must be the same in both.
    _clock->pause(false);
    _viewPort->unlockTouches("host");
    dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::ACTIVATE);
}

void QelGameCommand::execute() {
    auto& told = event<QelGameEvent>();
    if (told.what == QelGameEvent::QEL_EXIT_GAME) host->getEventDispatcher().dispatch<GUIEvent>(GUIEvent::QUIT_GAME);
    // Quitting is passed on before this check and so works without followed tokens; stakes and
    // wins need them.
    if (!tokens->isFollowing()) return;
    if (told.what == QelGameEvent::BET_PLACED) tokens->adjust(-told.coins);
    if (told.what == QelGameEvent::SPIN_WON) tokens->adjust(told.coins);
}

void QelAnalyticsCommand::execute() {
    auto& told = event<QelAnalyticsEvent>();
    bool isHigher = told.what == QelAnalyticsEvent::BET_UP;
    if (!isHigher && !(told.what == QelAnalyticsEvent::BET_DOWN)) return;
    host->getEventDispatcher().dispatch<AnalyticTrackingEvent>(
        AnalyticTrackingEvent::TRACK,
        AnalyticsVO{.category = std::string(HostWords::of("CAT_BETVALUE")),
                    .action = std::string(HostWords::of("ACT_CHANGE")),
                    .label = std::string(isHigher ? HostWords::of("LAB_INCREASE") : HostWords::of("LAB_DECREASE")),
                    .value = static_cast<std::int32_t>(told.bet)});
}

void QelStoreOpenCommand::execute() {
    host->getEventDispatcher().dispatch<ShowPurchaseDialogEvent>(ShowPurchaseDialogEvent::SHOW_PURCHASE_DIALOG,
                                                                 event<QelGameEvent>().coins);
}

void UpdateSlotsTokenCommand::execute() {
    if (!tokens->isFollowing()) return;
    auto ticket = host->data()->ticket();
    // Kept for the answer: the host's figures may have moved by then, and follow() must count from
    // what was sent.
    said = ticket.said;
    expectAnswer();
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("QELUserProcess.updateCoinBalance", recordOf(*host, ticket),
                                           answer(&UpdateSlotsTokenCommand::onAnswer),
                                           answer(&UpdateSlotsTokenCommand::onRefused)));
}

/// The server's number, and not the host's of this moment: the player may have staked or won since he was asked. Where
/// the server tells none, he has so much more than before.
void UpdateSlotsTokenCommand::onAnswer(const ServerAnswer& answer) {
    // Before the coins change, because settle() listens to that. With 5000 brought and 10000
    // bought, it would otherwise see 15000 coins against 5000 and tell the host of a win of 10000.
    const auto more = tokens->follow(said);
    auto& coins = answer["coins"];
    if (!present(coins)) return static_cast<void>(dispatch<CoinsEvent>(CoinsEvent::CREDIT, answer.call, more));
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_GAME_DATA, Value::record({{"coins", whole(coins)}}),
                                   answer.call);
}

void QelLoginCommand::execute() {
    auto ticket = host->data()->ticket();
    said = ticket.said;
    auto login = recordOf(*host, ticket);
    login->send_immediate = true;
    login->mode = "device";
    expectAnswer();
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>("User.login", login, answer(&QelLoginCommand::onLogin), answer(&QelLoginCommand::onRefused)));
}

void QelLoginCommand::onLogin(const Value& answer) {
    auto id = text(answer["user_id"]);
    // Refused before anything is written, so the stored accounts keep their old id.
    if (id.empty()) return onRefused(answer);
    player->edit({}).id = id;
    for (auto& account : {player->deviceUser, player->currentUser}) {
        account->zumoId = id;
        account->save();
    }
    logs->userId = id;
    // UpdateSlotsTokenCommand does nothing while tokens are not followed, so this comes before the
    // event below.
    tokens->follow(said);
    // What he has bought since the ticket was written
    if (host->QELPlayer().tokens() != said.tokens) dispatch<QelGameEvent>(QelGameEvent::UPDATE_TOKENS);
    event<UserLoginEvent>().answered(true);
}

} // namespace zumo
