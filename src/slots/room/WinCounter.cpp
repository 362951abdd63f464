/*
 * Shows a win as a number that counts up from the one before, with a pulse, a sound and, where the
 * settings name a rig, a fountain of coins. init() has to come before show(), which works on the
 * text, the colour and the clip kept there.
 */
#include "slots/room/WinCounter.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/core/SoundEvents.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Layout.h"
#include "slots/toolkit/AnimationsPool.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

void pulseNumber(TextField& text, Color usual, Object& owner, Clock& clock) {
    auto pulse = make<Timeline>(&owner);
    pulse->then(tween(&owner, &text, 2).scale(1.3).color(0xFFFF00));
    pulse->then(tween(&owner, &text, 1).scale(1).color(usual));
    pulse->start(clock);
}

// The colour is read once, before any pulse can tint the text, so show() can restore it.
void WinCounter::init(Sprite& view, TextField& text, std::int64_t win) {
    _shown = win;
    _text = Ref<TextField>(&text);
    _text->setText(formatUint(win));
    _color = text.color();
    addFountain(view);
}

// Without a rig _fountain stays empty, which show() checks for.
void WinCounter::addFountain(Sprite& view) {
    auto rig = config->getAsset(config->getParam("win_anim_scml_id"));
    if (!rig) return;
    auto clip = SpriterMCFactory::createSpriterMC("win", rig->remoteUrl,
                                                  {.atlas = config->animationsPool->getAtlasPool("coin_0001")},
                                                  SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
    clip->setTouchable(false);
    clip->setLoop(false);
    // The place is copied now, but the pivot can be centred only once the clip is ready. The plain
    // pointer keeps the callback from owning its own clip.
    clip->whenReady([clip = clip.get(), at = Point{_text->x(), _text->y()}] {
        clip->centerPivot();
        clip->setPosition(at);
    });
    clip->addListener(SpriterMC::COMPLETE, clip.get(), &SpriterMC::stop);
    _fountain = clip;
    view.addChild(clip);
}

void WinCounter::show(std::int64_t win, bool withSound) {
    auto before = std::exchange(_shown, win);
    // A pulse cut short would leave the text enlarged and tinted, so motions are stopped first and
    // scale and colour reset after.
    stopMotionsOf(_text.get());
    _text->setScale(1);
    _text->setColor(_color);
    if (_fountain) _fountain->stop();
    // Only a rise is celebrated: from 200 to 500 the number counts, while 500 again or 0 is set at
    // once, in silence.
    if (win <= before) return _text->setText(formatUint(win));

    if (auto sound = room->sound("coin_loop"); withSound && !sound.empty())
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound, SoundOptions{.key = "coinTally"});
    if (_fountain) _fountain->play();
    // Counts from the last win asked for, even if an earlier count was stopped before reaching it.
    animate(*clock, this, _text.get(), 1, ease::linear).number(before, win, [this](std::int64_t value) {
        _text->setText(formatUint(value));
    });
    pulseNumber(*_text, _color, *this, *clock);
}

} // namespace zumo
