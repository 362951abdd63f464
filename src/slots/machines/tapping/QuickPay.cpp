/*
 * Plays a bonus on the reels themselves, with the bonus game and the machine's mediator talking
 * through quickPay events. The game's mediator sends OPEN_QUICK_PAY, the machine offers its
 * symbols, and a tap shows the prizes and sends QUICKPAY_SYMBOL_SELECTED, which sounds the shot.
 * Three seconds later CLOSE_QUICK_PAY lets the game report the win to the server. The machine's
 * _bonus is set only while an offer is open and decides whether there is anything to end.
 */
#include "slots/machines/tapping/QuickPay.h"

#include "slots/core/Formats.h"
#include "slots/machines/tapping/Layout.h"
#include "slots/machines/tapping/Sounds.h"
#include "slots/room/MessageBar.h"

namespace zumo {

namespace {
MessageParts paid(std::int64_t coins) { return {.message = MessageVO{"Quick Pay Bonus Pays " + formatUint(coins)}}; }

/// In classic rooms the console makes way for the choice.
class ClassicQuickPayMediator final : public Ext_COC_1_SlotMachineMediator {
    void onChoice(bool begins) override {
        dispatch<ConsoleSlideEvent>(ConsoleEvent::SLIDE, begins, begins ? 1.0 : 0.4);
    }
    std::string written(std::int64_t coins) const override { return formatUint(coins); }
    double othersWait() const override { return 0.25; }
};

class ClassicQuickPayGame final : public BonusGameCOCQuickPayMediator {
    void tellStart() override {} // the server hears of the end alone
};
} // namespace

ActionList Ext_Room_COC_1_RoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return RoomModel::getBonusActionList(bonus).replace<ActionTriggerBonus, Ext_Room_COC_1_ActionTriggerBonus>();
}

const Class* Ext_Room_COC_1_MachineModel::viewClass() const { return &classOf<Ext_COC_1_SlotMachineView>(); }

// Reels are counted from 0 to last, and after reel i at least i + 1 bonus symbols must have been
// seen. One on each of reels 0 and 1 gives 2 and true; a second one on reel 1 gives 3 and false.
// From last = 2 on the answer is always false, as three are needed by then but exactly two are
// asked for.
bool Ext_COC_1_SlotMachineView::satisfiesBonusCondition(std::size_t last) const {
    int count = 0;
    for (std::size_t i = 0; i <= last; ++i) {
        auto& reel = *vo().reels[i];
        for (int row = 0; row < reel.rows; ++row) count += symbolEligibleForAnticipation(reel.shownIn(row));
        if (count <= static_cast<int>(i)) return false;
    }
    return count == 2;
}

void Ext_COC_1_SlotMachineMediator::onRegister() {
    SlotMainMachineMediator::onRegister();
    listen(quickPay::OPEN_QUICK_PAY, &Ext_COC_1_SlotMachineMediator::openQuickPay);
    listen(BonusGameCloseEvent::CLOSE, &Ext_COC_1_SlotMachineMediator::endOffer);
}

// _bonus has to be set before the offer, because endOffer does nothing without it. If no symbol
// can be tapped the offer closes at once, so onChoice(true) is still followed by onChoice(false)
// and the game still gets its win.
void Ext_COC_1_SlotMachineMediator::openQuickPay(OfferEvent& event) {
    if (event.machineId != view().vo().id) return;
    _bonus = event.bonus;
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.message = MessageVO{"TAP A CANNON TO REVEAL REWARD"}});
    onChoice(true);
    if (!machine().offer(*_bonus->win, "CoC_quickpay_pickme", {this, &Ext_COC_1_SlotMachineMediator::onTap}))
        closeQuickPay();
}

void Ext_COC_1_SlotMachineMediator::onTap(TappedSymbol& picked) {
    const auto won = whole(_bonus->initData["quickpay_winnings"]);
    std::vector<std::int64_t> others;
    for (auto& prize : _bonus->initData["quickpay_prize_denominations"].items()) others.push_back(whole(prize));
    // One entry equal to the win belongs to the tapped symbol, and only that one goes. From 100,
    // 250, 250 with 250 won, 100 and 250 are left for the others.
    if (auto own = std::ranges::find(others, won); own != others.end()) others.erase(own);

    dispatch<MessageEvent>(MessageEvent::MESSAGE, paid(won));
    picked.play("CoC_quickpay_explosion");
    displayValue(picked, won, true);
    auto next = others.begin();
    for (auto& symbol : machine().offered()) {
        if (symbol == &picked) continue;
        clock->after(othersWait(), symbol.get(), [symbol = symbol.get()] { symbol->pose("CoC_quickpay_notpicked"); });
        // With fewer prizes than symbols the last symbols show no number.
        if (next != others.end()) displayValue(*symbol, *next++, false);
    }
    dispatch<SlotMachineEvent>(quickPay::QUICKPAY_SYMBOL_SELECTED, view().vo().id);
    clock->after(3, this, &Ext_COC_1_SlotMachineMediator::closeQuickPay);
}

void Ext_COC_1_SlotMachineMediator::displayValue(TappedSymbol& symbol, std::int64_t coins, bool isSelected) {
    auto place = SlotViewConfig::row(SlotViewConfigRoomKeys::COC_QUICKPAY_POS);
    auto value = symbol.add<Sprite>();
    value->setVisible(false);
    // The shadow goes in first so that the coloured letters lie over it, 2 further left and 3
    // higher.
    for (bool isShadow : {true, false}) {
        auto field = value->add<TextField>(place[0], place[1], written(coins));
        field->setFont("HelveticaCondensedBold");
        field->setFontSize(place[2]);
        field->setColor(isShadow ? 0x000000 : isSelected ? 0xFFFF00 : 0xFFFFFF);
        field->setAutoFit(true);
        field->centerPivot();
        field->setPosition(place[isShadow ? 5 : 3], place[isShadow ? 6 : 4]);
    }
    clock->after(1, value.get(), [&symbol, value = value.get()] {
        symbol.pose("CoC_quickpay_transition");
        value->setVisible(true);
    });
}

std::string Ext_COC_1_SlotMachineMediator::written(std::int64_t coins) const {
    return coolFormat(static_cast<double>(coins));
}

void Ext_COC_1_SlotMachineMediator::closeQuickPay() {
    endOffer();
    dispatch<SlotMachineEvent>(quickPay::CLOSE_QUICK_PAY, view().vo().id);
}

// Comes from closeQuickPay and from the close of the game; whichever is second finds _bonus empty
// and does nothing. Cancelling the clock keeps a pending closeQuickPay from sending a late
// CLOSE_QUICK_PAY.
void Ext_COC_1_SlotMachineMediator::endOffer() {
    if (!std::exchange(_bonus, nullptr)) return;
    clock->cancel(this);
    onChoice(false);
    machine().endOffer();
}

void Ext_Room_COC_1_ActionTriggerBonus::playBonusSymbolAnimation() {
    if (bonus->win->symbolType == "QUICKPAY") return actionCompleted();
    ActionTriggerBonus::playBonusSymbolAnimation();
}

// A resumed game reports its win without an offer. Otherwise both listeners must stand before
// OPEN_QUICK_PAY goes out, since a machine with nothing to tap answers with CLOSE_QUICK_PAY from
// within openQuickPay.
void BonusGameCOCQuickPayMediator::onIntroComplete() {
    if (vo().isResumed()) return closeQuickPay();
    listen(quickPay::QUICKPAY_SYMBOL_SELECTED, &BonusGameCOCQuickPayMediator::quickpaySymbolSelected);
    listen(quickPay::CLOSE_QUICK_PAY, &BonusGameCOCQuickPayMediator::closeQuickPay);
    tellStart();
    playLoop(sound::CANNONS_MUSIC, "quickpay_ambient");
    dispatch<OfferEvent>(quickPay::OPEN_QUICK_PAY, room->machines().mainMachineId(), vo().trigger);
}

void BonusGameCOCQuickPayMediator::closeQuickPay() {
    guard([this] { makeGameEndCall(Value::record({{"coins", text(initData()["quickpay_winnings"])}})); });
}

// The amount shown here is the one in the server's answer, while the tap showed the one from
// initData.
void BonusGameCOCQuickPayMediator::gameEndCallListener(const Value& answer) {
    summaryPopupCallback();
    // The end of a bonus game clears the bar.
    if (auto coins = whole(answer["bonusActualWins"]); coins > 0)
        dispatch<MessageEvent>(MessageEvent::MESSAGE, paid(coins));
}

void installQuickPay(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners) {
    manners.inClassicRooms([](Manner& classic) {
        classic.replace<Ext_COC_1_SlotMachineMediator, ClassicQuickPayMediator>();
        classic.replace<BonusGameCOCQuickPayMediator, ClassicQuickPayGame>();
    });
    machines.add("ext_coc_1", MachineExtension()
                                  .roomModel<Ext_Room_COC_1_RoomModel>()
                                  .music({.volume = 0.56, .quiet = 0.2, .idleSeconds = 20})
                                  .machineModel<Ext_Room_COC_1_MachineModel>()
                                  .stopGaps({.normal = 0.6, .forced = 0.4})
                                  .mediator<Ext_COC_1_SlotMachineView, Ext_COC_1_SlotMachineMediator>());
    games.add<BonusGameCOCQuickPay, BonusGameCOCQuickPayMediator>(".coc.BonusGameCOCQuickPay", {"4"});
}

} // namespace zumo
