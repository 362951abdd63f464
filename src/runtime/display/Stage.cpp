/*
 * Announces objects that come and go, hands out frames, and turns the pointer into touch events.
 * An object's _announcedOn records what has been told, which may differ from the parent links
 * while listeners rebuild the tree, so it is checked again after calls to them. A press fixes a
 * chain from the object hit up to its root, and moves go to that chain until the release or a
 * cancel. Without a press the pointer hovers, and _hovered holds the chain it was last over.
 */
#include "runtime/display/Stage.h"

#include "runtime/core/Log.h"

namespace zumo {

Stage::Stage(double width, double height)
    : _size{0, 0, width, height}, _frameEvent(make<FrameEvent>(ENTER_FRAME, 0.0)) {
    // The stage counts as announced from the start, so the climb through the parents in enter()
    // ends here.
    _announcedOn = this;
}

// Children may outlive the stage. Their pointers to it are cleared without any event.
Stage::~Stage() {
    for (auto& child : children()) forget(*child);
}

void Stage::forget(DisplayObject& object) {
    object._announcedOn = nullptr;
    if (auto* sprite = dynamic_cast<Sprite*>(&object))
        for (auto& child : sprite->children()) forget(*child);
}

void Stage::removeObserver(const Object* observer) {
    // Also called while the observers are being told: the place is only emptied.
    for (auto& entry : _observers)
        if (entry.owner.watches(observer)) entry = {};
}

template<class F>
void Stage::tellObservers(F call) {
    // Goes by index and reads the size anew, because an observer may add others while it is told.
    // The lock keeps the owner alive during the call.
    for (std::size_t i = 0; i < _observers.size(); ++i)
        if (Ref<Object> keep = _observers[i].owner.lock())
            log::guarded("Stage", [&, observer = _observers[i].observer] { call(*observer); });
}

// Collects the parents not yet announced from the bottom up and announces them from the top down,
// so that none enters before its parent. Their listeners may take the object away again, hence the
// check before its own turn.
void Stage::enter(DisplayObject& object) {
    std::vector<Ref<DisplayObject>> unknown;
    for (DisplayObject* parent = object._parent; parent && !parent->_announcedOn; parent = parent->_parent)
        unknown.emplace_back(parent);
    for (auto parent = unknown.rbegin(); parent != unknown.rend(); ++parent) enterOne(**parent);
    if (object.stage() == this) enterBelow(object);
}

void Stage::enterOne(DisplayObject& object) {
    if (object._announcedOn) return;
    object._announcedOn = this;
    tellObservers([&](TreeObserver& observer) { observer.entered(object); });
    // An observer may have removed the object; nothing more is told of this entrance then.
    if (object._announcedOn != this) return;
    if (object._hearsFrames) listenToFrames(object);
    log::guarded("Stage", [&] { object.onAddedToStage(); });
    if (object._announcedOn == this && object.hasListener(ADDED_TO_STAGE)) object.dispatch(ADDED_TO_STAGE);
}

void Stage::enterBelow(DisplayObject& object) {
    Ref<DisplayObject> keep(&object);
    enterOne(object);
    auto* sprite = dynamic_cast<Sprite*>(&object);
    if (!sprite || object._announcedOn != this) return;
    // What hears of its entrance may add, remove and reorder.
    for (auto& child : std::vector(sprite->children()))
        if (child->_parent == sprite && object._announcedOn == this) enterBelow(*child);
}

// Children leave before their parent, the reverse of entering.
void Stage::leave(DisplayObject& object) {
    if (!object._announcedOn) return;
    Ref<DisplayObject> keep(&object);
    if (auto* sprite = dynamic_cast<Sprite*>(&object))
        for (auto& child : std::vector(sprite->children()))
            if (child->_parent == sprite) leave(*child);
    // Listeners of the children may have made this object leave already.
    if (object._announcedOn != this) return;
    // Cleared before anyone is told, so that a listener can add the object again and have it
    // announced anew.
    object._announcedOn = nullptr;
    tellObservers([&](TreeObserver& observer) { observer.left(object); });
    log::guarded("Stage", [&] { object.onRemovedFromStage(); });
    if (object.hasListener(REMOVED_FROM_STAGE)) object.dispatch(REMOVED_FROM_STAGE);
}

void Stage::listenToFrames(DisplayObject& object) {
    // A second entry would give the object each frame twice.
    bool known = std::ranges::any_of(_frameListeners, [&](auto& other) { return other.watches(&object); });
    if (!known) _frameListeners.emplace_back(&object);
}

void Stage::advance(double seconds) {
    Turn turn;
    Ref<Stage> keep(this);
    std::erase_if(_observers, [](auto& observer) { return !observer.owner; });
    // Objects that left or stopped listening are dropped only here, not while the list is walked.
    std::erase_if(_frameListeners, [&](auto& weak) {
        auto* object = weak.get();
        return !object || object->_announcedOn != this || !object->hasListener(ENTER_FRAME);
    });
    _frameEvent->seconds = seconds;
    // The count is fixed beforehand: who starts listening during this frame waits for the next
    // one.
    for (std::size_t i = 0, count = _frameListeners.size(); i < count; ++i)
        if (auto object = _frameListeners[i].lock(); object && object->_announcedOn == this)
            object->EventDispatcher::dispatch(*_frameEvent);
}

DisplayObject* Stage::hitTest(Point local) {
    // What lies beyond the edge is not seen: a window of another shape has bars there.
    if (!visible() || !touchable() || !_size.contains(local)) return nullptr;
    auto* hit = Sprite::hitTest(local);
    // Within its edges the stage itself is the target where no child is hit.
    return hit ? hit : this;
}

// The object comes first and its root last. The references are weak, so a held touch keeps nobody
// alive.
Stage::Chain Stage::chainOf(DisplayObject* object) {
    Chain chain;
    for (; object; object = object->_parent) chain.emplace_back(object);
    return chain;
}

// Walks a copy of the chain, since a listener may start or end a touch and so replace the
// original. Without a target, each object hears the event as its own target.
void Stage::send(const Chain& chain, DisplayObject* target, bool left) {
    auto event = make<TouchEvent>(TouchEvent::TOUCH, _touch, left);
    event->touch.target = Ref<DisplayObject>(target);
    Round round(*event);
    for (auto& weak : Chain(chain)) {
        // Whoever has left the stage since the press hears no more of it; those above still do.
        auto object = weak.lock();
        if (!object || object->stage() != this) continue;
        object->deliver(*event, target ? *target : *object);
        if (event->stopped()) break;
    }
}

void Stage::press(Point at, std::uint64_t milliseconds) {
    // One touch at a time: a second press is ignored until the first has ended.
    if (!_touched.empty()) return;
    _touched = chainOf(hitTest(at));
    if (_touched.empty()) return;
    _touch = {TouchPhase::began, at, at, at, milliseconds, nullptr};
    send(_touched, _touched[0].get());
}

void Stage::move(Point at, std::uint64_t milliseconds) {
    if (_touched.empty()) return hover(at, milliseconds);
    if (at == _touch.at) return;
    _touch.phase = TouchPhase::moved;
    // The old place becomes the previous one: from x 10 to 14, previous is 10 and at is 14.
    _touch.previous = std::exchange(_touch.at, at);
    _touch.milliseconds = milliseconds;
    send(_touched, _touched[0].get());
}

void Stage::release(Point at, std::uint64_t milliseconds) { end(TouchPhase::ended, at, milliseconds); }

void Stage::cancelTouch(std::uint64_t milliseconds) { end(TouchPhase::cancelled, _touch.at, milliseconds); }

void Stage::end(TouchPhase how, Point at, std::uint64_t milliseconds) {
    if (_touched.empty()) return;
    _touch.phase = how;
    _touch.previous = std::exchange(_touch.at, at);
    _touch.milliseconds = milliseconds;
    // Emptied before sending, so that a listener finds no touch in progress and may begin another.
    auto touched = std::exchange(_touched, {});
    send(touched, touched[0].get());
}

void Stage::hover(Point at, std::uint64_t milliseconds) {
    Turn turn;
    Ref<DisplayObject> target(hitTest(at));
    _touch = {TouchPhase::hover, at, _touch.at, at, milliseconds, nullptr};
    // Those that the pointer has left hear it once, with no touch on them.
    auto left = std::exchange(_hovered, chainOf(target.get()));
    // Keeps only those that no longer contain the target. From one button to another in the same
    // panel, the first button hears that it was left, the panel does not.
    std::erase_if(left, [&](auto& weak) { return !weak || (target && target->isWithin(*weak.get())); });
    if (!left.empty()) send(left, nullptr, true);
    send(_hovered, target.get());
}

void Stage::leave(std::uint64_t milliseconds) {
    // The stage begins at 0, so this point hits nothing and all that were hovered hear that the
    // pointer has left. A touch in progress goes on.
    if (_touched.empty()) hover({-1e6, -1e6}, milliseconds);
}

bool Stage::wantsHandCursor() const {
    return std::ranges::any_of(_hovered, [](auto& weak) { return weak && weak.get()->handCursor(); });
}

} // namespace zumo
