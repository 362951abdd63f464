/*
 * Helpers for the views of rounds: they find pictures by the names in the room's settings, play
 * the sound of the panels, and count down seconds between the times that the server tells.
 */
#include "slots/rounds/RoundViewMediator.h"

#include "slots/core/SoundEvents.h"

namespace zumo {

Ref<VistrelSprite> RoundArt::operator()(std::string_view name) const {
    // A name leads to an animation's id, and the id to the picture. If there is none, callers get
    // an empty sprite and need no check for null.
    if (auto picture = animations.getAnimation(text(names[name]))) return picture;
    log::write(log::Level::warn, "RoundArt", fmt::format("the room has no picture for \"{}\"", name));
    return make<VistrelSprite>();
}

RoundArt RoundViewMediatorBase::art() const {
    return {room->animations(), model->data->assetsConfig["assets"],
            config->animationsPool->getTexture("profile_default_icon_0001"), *faces};
}

void RoundViewMediatorBase::playComing() {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, room->sound("social_ui"),
                             SoundOptions{.key = "social_ui", .volume = 0.9});
}

void RoundViewMediatorBase::setTime(std::int64_t seconds) {
    _timeLeft = seconds;
    showTime(seconds);
    // The old timer has to go first, or two would count down together. After setTime(10) the view
    // shows 10, and 9 a second later, until stopTime() or another setTime().
    stopTime();
    _seconds = clock->every(1, this, [this] { showTime(--_timeLeft); });
}

void RoundViewMediatorBase::stopTime() {
    if (_seconds) _seconds->cancel();
}

} // namespace zumo
