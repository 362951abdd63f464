#include "slots/bonus/BonusReplay.h"

#include "slots/core/Plaque.h"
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
    dispatch<GameUIEvent>(GameUIEvent::SHOW_WAITING_SCREEN);
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>("BonusGame.getBonusReplayParams", make<AMFDataBonusReplayVO>(_bonus, Value::record()),
                        AMFCallVO::Answer(this, &BonusReplay::onPrice), AMFCallVO::Answer(this, [this](const Value&) {
                            dispatch<GameUIEvent>(GameUIEvent::CLEAR_WAITING_SCREEN);
                            end();
                        })));
}

void BonusReplay::onPrice(const Value& answer) {
    dispatch<GameUIEvent>(GameUIEvent::CLEAR_WAITING_SCREEN);
    _price = make<CoinsPackVO>(answer["coinpack"]);
    _question = injector().get<ConfigManager>()->getMessageByID("M_" + text(answer["message_id"]));
    constexpr std::string_view place = "%d%";
    if (auto at = _question.find(place); at != _question.npos)
        _question.replace(at, place.size(), _price->text("dollar"));
    ask();
}

void BonusReplay::ask() {
    auto plaque = make<PlaqueParamVO>("buy_bonus", Value::record({{"txt_2", _question}}));
    plaque->showClose = true;
    plaque->closed = {this, &BonusReplay::onAnswered};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, true);
}

void BonusReplay::onAnswered(const std::string& button) {
    if (button != "btn_1") return end();
    _isPaying = true;
    dispatch<GameUIEvent>(GameUIEvent::SHOW_WAITING_SCREEN);
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>("BonusGame.initiateBonusGamePurchase", make<AMFDataBonusReplayVO>(_bonus, _price->fields())));
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, &BonusReplay::onBought);
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_FAIL, &BonusReplay::onNotBought);
    auto purchase = make<PurchaseVO>();
    purchase->productId = _price->id();
    purchase->dollars = number(_price->fields()["dollar_value"], 0);
    purchase->coinPack = _price;
    purchase->discount = _price->text("coins_discount");
    purchase->from_where = "RESELL_BONUS";
    purchase->payload = Value::record({{"bonus_game_id", _bonus["bonus_game_id"]}, {"room_id", _bonus["room_id"]}});
    dispatch<MakePurchaseEvent>(InAppPurchaseEvent::MAKE_PURCHASE, purchase);
}

void BonusReplay::onBought(InAppPurchaseEvent& event) {
    // Another purchase may have come back from an earlier visit.
    const auto replay = event.data()["bonus_pending_data"];
    if (!_isPaying || !present(replay)) return;
    _isPaying = false;
    dispatch<GameUIEvent>(GameUIEvent::CLEAR_WAITING_SCREEN);
    auto thanks = PlaqueParamVO::message("Purchase Success!", "Tap Okay to Play");
    thanks->closed = {this, [this, replay](const std::string&) { end(replay); }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, thanks, true);
}

void BonusReplay::onNotBought() {
    if (!std::exchange(_isPaying, false)) return;
    listeners().clear();
    dispatch<GameUIEvent>(GameUIEvent::CLEAR_WAITING_SCREEN);
    auto sorry = make<PlaqueParamVO>("purchase_error");
    sorry->closed = {this, [this](const std::string&) { ask(); }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, sorry, true);
}

void BonusReplay::end(const Value& replay) {
    listeners().clear();
    std::exchange(_ended, {})(replay);
}

} // namespace zumo
