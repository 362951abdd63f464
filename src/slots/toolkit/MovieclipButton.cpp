/*
 * Writes texts into drawn art and makes its clips work as buttons. The free functions look parts
 * up by name and pass over what they do not find. MovieclipButton listens to the mouse on its clip
 * and moves it between numbered frames, while selectedMode() and resetMode() take it out of play
 * and back.
 */
#include "slots/toolkit/MovieclipButton.h"

#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"

namespace zumo {

namespace {
// These are the frame numbers given to gotoAndStop(), which is why they start at 1.
enum Look { up = 1, pressed, selected };
/// Darker than any button that can be pressed.
const std::vector<vec::Filter> dead{vec::ColorMatrix::gray(), vec::ColorMatrix::adjusted(-35, -30, 0, 0)};
} // namespace

void setLabel(const vec::Sprite& button, const std::string& text) {
    button.forEachBelow([&](vec::DisplayObject& part) {
        if (auto* field = dynamic_cast<vec::TextField*>(&part); field && field->name() == "label_tf")
            field->setText(text);
    });
}

void writeOn(const vec::Sprite& art, std::string_view name, const std::string& text) {
    auto* part = art.find(name);
    // A part that is missing is null, fails both casts and so changes nothing.
    if (auto* field = dynamic_cast<vec::TextField*>(part)) return field->setText(text);
    if (auto* button = dynamic_cast<vec::Sprite*>(part)) setLabel(*button, text);
}

void enableBtn(const vec::Sprite& art, std::string_view name, bool enabled) {
    auto* button = art.find<vec::Clip>(name);
    // Asking for the state that the button already has leaves its filters untouched.
    if (!button || button->enabled() == enabled) return;
    button->setEnabled(enabled);
    button->setFilters(enabled ? std::vector<vec::Filter>() : dead);
}

// _ownFilters is read through the member, since the parameter has been moved from by then. This
// needs _clip to be declared before it.
MovieclipButton::MovieclipButton(Ref<vec::Clip> clip, std::function<void()> clicked)
    : _clip(std::move(clip)), _clicked(std::move(clicked)), _ownFilters(_clip->filters()) {
    _clip->setMouseChildren(false);
    _clip->addListener(vec::MouseEvent::PRESS, this, [this](Event&) { _clip->gotoAndStop(Look::pressed); });
    _clip->addListener(vec::MouseEvent::OUT, this, [this](Event&) { _clip->gotoAndStop(Look::up); });
    _clip->addListener(vec::MouseEvent::CLICK, this, [this](Event&) {
        _clip->gotoAndStop(Look::up);
        // The copy keeps the function alive if the call destroys this button, so nothing of the
        // button may be used after it.
        if (auto clicked = _clicked) clicked(); // which may put another button in this one's place
    });
    resetMode();
}

void MovieclipButton::selectedMode() {
    _clip->gotoAndStop(Look::selected);
    _clip->setButtonMode(false);
    _clip->setMouseEnabled(false);
    _clip->setFilters(dead);
}

void MovieclipButton::resetMode() {
    _clip->gotoAndStop(Look::up);
    _clip->setButtonMode(true);
    _clip->setMouseEnabled(true);
    _clip->setFilters(_ownFilters);
}

} // namespace zumo
