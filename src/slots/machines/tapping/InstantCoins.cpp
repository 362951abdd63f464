#include "slots/machines/tapping/InstantCoins.h"

namespace zumo {

namespace {
struct CoinsTheme {
    std::string_view game, id, summary;
    double delay; ///< seconds in which the number is left to the player
};
constexpr CoinsTheme coinsThemes[] = {{".tst.ww.BonusGameTSTWW", "28", "Bonus_TST_Summarry_Win_2", 2},
                                      {".mob.freeMoney.BonusGameMOBFM", "36", "Bonus_MOB_Summarry_Win_2", 3}};
} // namespace

void BonusGameTSTWWMediator::onIntroComplete() {
    makeGameEndCall(Value::record({{"coins", text(initData()["coins"])}}));
}

void BonusGameTSTWWMediator::gameEndCallListener(const Value& answer) {
    auto& theme = lineOf(coinsThemes, &CoinsTheme::game, vo().game);
    // Who was away when they were won has seen no number yet.
    if (vo().isResumed()) return showTotal(theme.summary, answer);
    after(theme.delay, [this] { summaryPopupCallback(); });
}

void BonusGameTSTWWMediator::tidyUp() {
    for (auto* key : {"bonus_intro", "bonus_result"}) stopSound(key);
}

void installInstantCoins(BonusGames& games) {
    for (auto& theme : coinsThemes) {
        games.add<BonusGameTSTWW, BonusGameTSTWWMediator>(std::string(theme.game), {std::string(theme.id)});
        games.addFiller(std::string(theme.game) + "SummaryPopupFormater", {{{"winnings_txt", "winnings"}}});
    }
}

} // namespace zumo
