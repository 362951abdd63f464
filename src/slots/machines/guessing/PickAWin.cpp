/*
 * Puts three touchable houses on the screen and, once one is touched, writes the drawn win on it
 * and other listed amounts on the rest. The win is read from the trigger's data, so the touch
 * decides only where it appears. The mediator builds the screen when the intro ends and waits for
 * the selection, which ends the game and sends the win to the server. The answer brings the
 * closing sound and, two seconds later, the summary.
 */
#include "slots/machines/guessing/PickAWin.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/machines/guessing/Sounds.h"
#include "slots/shell/Backdrop.h"
#include "slots/toolkit/DigitalNumberSprite.h"

namespace zumo {

void BonusGamePickAWin::initGameScreen(const AnimationsPool& pictures, Clock& clock) {
    _clock = Ref<Clock>(&clock);
    _prizeDigits = pictures.getAnimationModel(vo().asset("pays_orange"));
    _otherDigits = pictures.getAnimationModel(vo().asset("pays_white"));
    if (!_prizeDigits || !_otherDigits) throw std::runtime_error("it has no digits");
    auto street = pictures.getAnimationModel(vo().asset("bg_asset_id"));
    if (!street || street->textures.empty()) throw std::runtime_error("it has no background");
    add<Backdrop>(street->textures[0]);
    for (std::size_t i = 0; i < count; ++i) {
        auto house = addPart(pictures, fmt::format("build{}", i + 1));
        _houses.push_back(house);
        animate(clock, this, house, 0.2, ease::linear).scale(1.02).repeat(Motion::forever).yoyo();
        house->addListener(TouchEvent::TOUCH, this, [this, i](Event& event) {
            auto& touch = dynamic_cast<TouchEvent&>(event);
            // The flag is taken only by a touch that begins on a house, so a miss does not use up
            // the choice, and a second hit finds it already set.
            if (touch.on(*_houses[i], TouchPhase::began) && !std::exchange(_picked, true)) pick(i);
        });
    }
}

Ref<Animation> BonusGamePickAWin::addPart(const AnimationsPool& pictures, const std::string& name) {
    auto part = pictures.getAnimation(vo().asset(name));
    if (!part) throw std::runtime_error("there is no picture of " + name);
    part->gotoAndStop(0);
    part->centerPivot();
    auto& corner = vo().assets["coordinates"]["animContainer"][name];
    // The settings give the corner but the pivot is the middle: a corner at 100 and a width of 60
    // put x at 130.
    part->setPosition(number(corner[0], 0) + part->width() / 2, number(corner[1], 0) + part->height() / 2);
    addChild(part);
    return part;
}

void BonusGamePickAWin::pick(std::size_t picked) {
    auto& winning = vo().trigger->initData["winning"];
    auto& others = vo().trigger->initData["list"];
    std::size_t next = 0;
    for (std::size_t i = 0; i < count; ++i) {
        auto& house = *_houses[i];
        // The endless pulse has to stop first, or it would go on writing over the scale set next.
        stopMotionsOf(&house);
        house.setScale(1);
        if (i == picked) {
            house.setCurrentFrame(1);
            addAmount(i, winning, true);
            continue;
        }
        house.setAlpha(0.6);
        // The list may hold the win itself, which must not show again. With a win of 200 and a
        // list of 50, 200, 100, the other houses get 50 and 100.
        if (looselyEqual(others[next], winning)) ++next;
        addAmount(i, others[next++], false);
    }
    setTouchable(false);
    dispatchNativeEvent(ON_SELECT);
}

void BonusGamePickAWin::addAmount(std::size_t house, const Value& coins, bool isPrize) {
    auto amount = add<DigitalNumberSprite>((isPrize ? _prizeDigits : _otherDigits)->textures);
    amount->setText(formatUint(whole(coins)));
    auto& middle = vo().assets["coordinates"]["numsContainer"][fmt::format("build_num{}", house + 1)];
    amount->setPosition(number(middle[0], 0), number(middle[1], 0));
    amount->setAlpha(isPrize ? 1 : 0.7);
    // High bets win long numbers; they stay on their house.
    const double most = _houses[house]->width() * 0.95 / amount->width();
    amount->setScale(0);
    animate(*_clock, this, amount, 0.3, ease::linear).scale(std::min(isPrize ? 1.3 : 1, most));
}

void BonusGamePickAWinMediator::onIntroComplete() {
    static_cast<BonusGamePickAWin&>(view()).initGameScreen(room->animations(), *clock);
    listenToView(BonusGamePickAWin::ON_SELECT, &BonusGamePickAWinMediator::onSelect);
    playLoop(sound::STREET_MUSIC, "bonus_bg_loop", 0.3);
}

void BonusGamePickAWinMediator::onSelect() {
    guard([this] {
        endGame();
        makeGameEndCall(Value::record({{"coins", ""}, {"winning", text(initData()["winning"])}}));
    });
}

void BonusGamePickAWinMediator::gameEndCallListener(const Value&) {
    playSound(sound::SALOON_END, "bonus_result");
    after(2, [this] { summaryPopupCallback(); });
}

} // namespace zumo
