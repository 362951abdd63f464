/*
 * Leads the player through buying a finished bonus game again: the server names a price, a plaque
 * asks him, the store takes the payment, and a last plaque tells him what he got. A purchase that
 * fails leads back to the question, so he can try again or decline. Whichever way it goes, end()
 * drops the listeners and hands over the result. The waiting screen covers the price call and the
 * purchase, and is cleared before a plaque comes up.
 */
#include "slots/bonus/BonusReplay.h"

#include "slots/core/Formats.h"
#include "slots/core/ScreenEvents.h"
#include "slots/settings/ConfigManager.h"

namespace zumo {

namespace {
/// Parameters of the calls about a replay: the game, and what it costs once that is known.
struct AMFDataBonusReplayVO final : AMFDataVO {
    AMFDataBonusReplayVO(Value bonus, Value coinpack)
        : bonus_pending_data(std::move(bonus)), coinpack(std::move(coinpack)) {}
    Value bonus_pending_data, coinpack;
    void fields(Fields& f) override {
        AMFDataVO::fields(f);
        f("bonus_pending_data", bonus_pending_data)("coinpack", coinpack);
    }
};
} // namespace

void BonusReplay::offer(Value bonus, Ended ended) {
    _bonus = std::move(bonus);
    _ended = std::move(ended);
    wait(true);
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>("BonusGame.getBonusReplayParams", make<AMFDataBonusReplayVO>(_bonus, Value::record()),
                        AMFCallVO::Answer(this, &BonusReplay::onPrice), AMFCallVO::Answer(this, [this](const Value&) {
                            wait(false);
                            end();
                        })));
}

void BonusReplay::wait(bool waits) {
    // Dispatches only on a change, so showing and clearing stay in pairs: a second wait(false)
    // does nothing, and a waiting screen that this offer did not raise is left alone.
    if (std::exchange(_waits, waits) == waits) return;
    dispatch<GameUIEvent>(waits ? GameUIEvent::SHOW_WAITING_SCREEN : GameUIEvent::CLEAR_WAITING_SCREEN);
}

void BonusReplay::cleanUp() {
    wait(false);
    SlotsActor::cleanUp();
}

void BonusReplay::onPrice(const Value& answer) {
    wait(false);
    _price = make<CoinsPackVO>(answer["coinpack"]);
    auto words = injector().get<ConfigManager>()->getMessageByID("M_" + text(answer["message_id"]));
    // Replaces the first occurrence of each placeholder and passes over one that is absent. With a
    // dollar text of "$2" and a total_bet of 50, "%d% at %bet%" becomes "$2 at 50".
    for (auto& [place, said] : {std::pair<std::string_view, std::string>("%d%", _price->text("dollar")),
                                {"%bet%", formatUint(whole(answer["total_bet"]))}})
        if (auto at = words.find(place); at != words.npos) words.replace(at, place.size(), said);
    _question = make<PlaqueParamVO>("buy_bonus", Value::record({{"txt_2", words}}));
    _question->showClose = true;
    _question->closed = {this, &BonusReplay::onAnswered};
    ask();
}

void BonusReplay::ask() { dispatch<PlaqueEvent>(PlaqueEvent::SHOW, _question, true); }

void BonusReplay::onAnswered(const std::string& button) {
    // Whatever else closes the plaque counts as a no.
    if (button != "btn_1") return end();
    wait(true);
    // Tells the server which game and pack the purchase is for. No answer is awaited here; the
    // store is asked right after.
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>("BonusGame.initiateBonusGamePurchase", make<AMFDataBonusReplayVO>(_bonus, _price->fields())));
    // Listeners and _purchase have to be in place before MAKE_PURCHASE goes out, or an outcome
    // that comes at once would be missed.
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, &BonusReplay::onBought);
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_FAIL, &BonusReplay::onNotBought);
    _purchase = make<PurchaseVO>();
    _purchase->productId = _price->id();
    _purchase->dollars = number(_price->fields()["dollar_value"], 0);
    _purchase->coinPack = _price;
    _purchase->discount = _price->text("coins_discount");
    _purchase->from_where = "RESELL_BONUS";
    _purchase->payload = Value::record({{"bonus_game_id", _bonus["bonus_game_id"]}, {"room_id", _bonus["room_id"]}});
    dispatch<PurchaseEvent>(InAppPurchaseEvent::MAKE_PURCHASE, _purchase);
}

void BonusReplay::onBought(PurchaseEvent& event) {
    // Other purchases send the same events; only the one begun here counts.
    if (event.purchase != _purchase) return;
    wait(false);
    // When the server has dealt it before, in an answer that was lost, it does not tell it again.
    const auto replay = event.data()["bonus_pending_data"][0];
    const auto coins = whole(event.data()["reward"]["coins"]); // when nobody can play it any more
    auto words = injector().get<ConfigManager>()->getMessageByID("M_" + text(event.data()["message_id"]));
    // The server's own words are kept only when there is a game to play. Without one the text
    // depends on the coins: above 0 it names them, at 0 it sends him back to the machine.
    if (!present(replay))
        words = coins > 0 ? fmt::format("You get {} coins instead of the game.", formatUint(coins))
                          : "Enter the machine again to play it.";
    else if (words.empty())
        words = "Tap Okay to Play";
    auto thanks = PlaqueParamVO::message("Purchase Success!", words);
    // The plaque closes later, so the callback holds its own copy of the record. It may be a
    // missing one, which ends the offer as a refusal does.
    thanks->closed = {this, [this, replay](const std::string&) { end(replay); }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, thanks, true);
}

void BonusReplay::onNotBought(PurchaseEvent& event) {
    if (event.purchase != _purchase) return;
    // ask() can lead to another try, which listens anew; old listeners left in place would hear
    // its outcome as well.
    listeners().clear();
    wait(false);
    // The question comes back at once here, without the error plaque.
    if (_purchase->isMistaken) return ask();
    auto sorry = make<PlaqueParamVO>("purchase_error");
    sorry->closed = {this, [this](const std::string&) { ask(); }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, sorry, true);
}

void BonusReplay::end(const Value& replay) {
    listeners().clear();
    // The callback is emptied before it is called, so it is already gone if the listener cleans up
    // this object or comes back to it.
    std::exchange(_ended, {})(replay);
}

} // namespace zumo
