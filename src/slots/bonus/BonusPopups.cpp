/*
 * Fills the intro and summary of a bonus game: each loads its art, picks a frame by the figures,
 * writes them into the text fields and binds the buttons. A summary ends in one of three ways: the
 * player leaves, its time runs out, or an offer to play again comes to its end. The popup's record
 * carries the figures in and the record of a bought game out.
 */
#include "slots/bonus/BonusPopups.h"

#include "runtime/vector/TextField.h"
#include "slots/core/Formats.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/settings/RoomEntry.h"

namespace zumo {

namespace {
void writeFigures(const vec::Clip& art, const BonusPopupVO& vo) {
    for (auto& [name, figure] : vo.filler.texts) {
        auto& value = vo.figures[figure];
        auto written = value.isNumber() ? formatUint(whole(value)) : text(value);
        // A field that the art lacks is passed over, so one filler can serve art with fewer
        // fields.
        if (auto* field = art.find<vec::TextField>(name)) field->setText(written);
    }
}
} // namespace

void PopupBonusGameIntroMediator::open() { loadArt(view().param().assetId, view().param().part); }

void PopupBonusGameIntroMediator::onArt() {
    auto& vo = view().param();
    // A filler that knows contests looks at the room alone. Otherwise the number decides: 1 free
    // spin shows frame 2, 10 show frame 1.
    const bool isOther = vo.filler.knowsContests ? holdsContests(room->entry()) : whole(vo.figures["free_spins"]) == 1;
    art().gotoAndStop(isOther ? 2 : 1);
    writeFigures(art(), vo);
    bind("start_btn", [this] { view().close(); });
}

void PopupBonusGameSummaryMediator::open() { loadArt(view().param().assetId, view().param().part); }

void PopupBonusGameSummaryMediator::onArt() {
    auto& vo = view().param();
    // The art says one thing to winners and another to those who went away empty-handed.
    auto& won = vo.figures[vo.figures.has("bonusActualWins") ? "bonusActualWins" : "winnings"];
    art().gotoAndStop(whole(won) > 0 ? 1 : 2);
    writeFigures(art(), vo);
    if (vo.figures.has("heading")) write("heading_txt", text(vo.figures["heading"]));
    write("account_txt", text(vo.figures["account"]));
    for (auto* button : {"close_btn", "back_btn"}) bind(button, &PopupBonusGameSummaryMediator::leave);
    offerSharing();
    offerReplay();
    if (vo.leavesAfter > 0)
        clock->after(static_cast<double>(vo.leavesAfter), this, [this] {
            if (!_replay) view().close(); // he may just be buying another
        });
}

void PopupBonusGameSummaryMediator::offerSharing() {
    auto* box = art().find<vec::Clip>("share_check");
    if (!box) return;
    auto& vo = view().param();
    vo.story->winnings = whole(vo.figures["winnings"]);
    // The box starts ticked for a winner who can share. For others it is hidden and _shares stays
    // false, so tellFriends() posts nothing.
    _shares = player->canShare() && vo.story->winnings > 0;
    box->setVisible(_shares);
    box->setButtonMode(true);
    bind("share_check", [this, box = Ref(box)] {
        _shares = !_shares;
        box->gotoAndStop(_shares ? 1 : 2);
    });
}

void PopupBonusGameSummaryMediator::tellFriends() {
    if (_shares) dispatch<FacebookEvent>(FacebookEvent::POST_FEED_BONUS_REQUEST, view().param().story);
}

void PopupBonusGameSummaryMediator::leave() {
    tellFriends();
    view().close();
}

void PopupBonusGameSummaryMediator::offerReplay() {
    auto* retry = art().find("bonus_retry_mc");
    if (!retry) return;
    retry->setVisible(truthy(view().param().bonus["resell_enabled"]) && !player->host.sellsCoins);
    if (!retry->visible()) return;
    bind("bonus_retry_mc", &PopupBonusGameSummaryMediator::playAgain);
}

void PopupBonusGameSummaryMediator::playAgain() {
    // A second tap must not start a second offer. _replay also keeps the timer from closing the
    // popup while the offer runs.
    if (_replay) return;
    view().param().collected();
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::COINS, SoundOptions{.key = "collectBonus"});
    // Told here because onReplay() closes the popup without going through leave().
    tellFriends();
    art().setVisible(false);
    _replay = injector().make<BonusReplay>();
    _replay->offer(view().param().bonus, {this, &PopupBonusGameSummaryMediator::onReplay});
}

// Comes with a missing record when he has not bought; the popup closes then too. The record is
// stored before close(), so that it is there for whoever hears of the closing.
void PopupBonusGameSummaryMediator::onReplay(const Value& bonus) {
    view().param().replay = bonus;
    view().close();
}

void PopupBonusGameSummaryMediator::onRemove() {
    if (_replay) _replay->cleanUp();
    SlotsPopupMediator<PopupBonusGameSummary>::onRemove();
}

} // namespace zumo
