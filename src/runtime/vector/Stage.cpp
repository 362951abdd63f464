/*
 * The root of the tree, which hands out frames, pointer events and typed keys. A frame is
 * announced to a list gathered beforehand, parents before children. Each pointer event first
 * settles what lies under the pointer, sending out and over events, and then sends its own event
 * there. What is hovered, pressed or focused is held weakly, so the stage keeps none of it alive.
 */
#include "runtime/vector/Stage.h"

#include "runtime/core/Log.h"
#include "runtime/display/Program.h"
#include "runtime/vector/TextField.h"

namespace zumo::vec {

// An object out of the frame is left out together with everything below it.
void Stage::gather(Sprite& sprite) {
    _inFrame.emplace_back(&sprite);
    for (auto& child : sprite.children()) {
        if (!child->inFrame()) continue;
        if (auto* below = dynamic_cast<Sprite*>(child.get()))
            gather(*below);
        else
            _inFrame.push_back(child);
    }
}

void Stage::advance(double seconds) {
    Turn turn;
    _frameEvent->seconds = seconds;
    // What hears of the frame may change the tree.
    _inFrame.clear();
    gather(*this);
    for (auto& object : _inFrame)
        if (object->isWithin(*this)) log::outermost("Stage", [&] { object->enterFrame(*_frameEvent); });
    _inFrame.clear();
}

void Stage::draw(Batch& batch) {
    beginFrame();
    show(batch, {}, 1);
}

void Stage::send(DisplayObject* target, EventType type, const PointerEvent& event) {
    if (target) target->dispatch<MouseEvent>(type, event.at, event.milliseconds);
}

void Stage::point(DisplayObject* target, const PointerEvent& event) {
    Ref<DisplayObject> before = _over.lock();
    if (before == target) return;
    // Set before anything is sent, so that listeners already find the new state.
    _over = Weak<DisplayObject>(target);
    if (before) {
        before->pointed(false, false);
        send(before.get(), MouseEvent::OUT, event);
    }
    if (target) {
        target->pointed(true, _pressed == target);
        send(target, MouseEvent::OVER, event);
    }
}

void Stage::pointer(const PointerEvent& event) {
    using enum PointerEvent::Action;
    Turn turn;
    // Leaving does not forget the press, so coming back and releasing on the same object is still
    // a click.
    if (event.action == leave) return point(nullptr, event);
    DisplayObject* hit = visible() ? hitTest(event.at) : nullptr;
    // The reference keeps the target alive while its listeners run, even if one of them removes
    // it.
    Ref<DisplayObject> target(hit ? hit : this);
    point(target.get(), event);
    switch (event.action) {
    case press: {
        _pressed = _pressedLast = target;
        _hitsNothing = !hit;
        auto* field = dynamic_cast<TextField*>(target.get());
        // A press on anything but an input field takes the focus away.
        setFocus(field && field->isInput() ? field : nullptr);
        target->pointed(true, true);
        if (field) field->pressed(field->toLocal(event.at));
        send(target.get(), MouseEvent::PRESS, event);
        break;
    }
    case release: {
        // Compared before `_pressed` is reset, and sent as a click only after the release.
        bool click = _pressed == target.get();
        _pressed = {};
        target->pointed(true, false);
        send(target.get(), MouseEvent::RELEASE, event);
        if (click) send(target.get(), MouseEvent::CLICK, event);
        break;
    }
    default: send(target.get(), MouseEvent::MOVE, event);
    }
}

// Any ancestor can ask for the hand, so a button shows it over its parts as well.
bool Stage::wantsHandCursor() const {
    for (const DisplayObject* object = _over.get(); object; object = object->parent())
        if (object->wantsHand()) return true;
    return false;
}

// True once the object of the last press has been destroyed or taken out of the tree. A press that
// hit nothing never counts as gone.
bool Stage::isPressedGone() const {
    auto pressed = _pressedLast.lock();
    return !_hitsNothing && !(pressed && pressed->isWithin(*this));
}

void Stage::setFocus(TextField* field) {
    Ref<TextField> before = _focus.lock();
    if (before == field) return;
    // The new field is stored before either one is told, and the old one is told first.
    _focus = Weak<TextField>(field);
    if (before) before->focused(false);
    if (field) field->focused(true);
}

void Stage::listenTo(EventDispatcher& program) {
    program.addListener(Program::KEY_DOWN, this, &Stage::onKey);
    program.addListener(Program::TEXT, this, &Stage::onText);
}

void Stage::onKey(KeyEvent& event) {
    if (auto field = _focus.lock()) field->key(event.code);
}

void Stage::onText(KeyEvent& event) {
    if (auto field = _focus.lock()) field->typed(event.text);
}

} // namespace zumo::vec
