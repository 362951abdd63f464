/*
 * Keeps an ordered list of children and passes drawing, hit tests, bounds and clean-up down to
 * them. List and parent pointer are changed first, and only then does the stage hear of it through
 * enter() and leave(), because listeners may change the tree again. Drawing runs from the first
 * child to the last, hit tests the other way, so what is painted on top is hit first.
 */
#include "runtime/display/Sprite.h"

#include "runtime/core/Class.h"
#include "runtime/core/Log.h"
#include "runtime/display/Batch.h"
#include "runtime/display/Stage.h"

#include <stdexcept>

namespace zumo {

// Others may still hold a child, which must not point to a dead parent.
Sprite::~Sprite() {
    for (auto& child : _children) child->_parent = nullptr;
}

void Sprite::addChild(const Ref<DisplayObject>& child) { addChildAt(child, _children.size()); }

void Sprite::addChildAt(const Ref<DisplayObject>& child, std::size_t index) {
    if (!child) throw std::invalid_argument("no object to add");
    if (isWithin(*child)) throw std::invalid_argument("an object cannot be put into itself");
    if (child->_parent == this) return setChildIndex(child.get(), index);

    Turn turn;
    Ref<Sprite> keep(this);
    // detach() tells nobody, so a move within one stage does not look like a removal.
    if (child->_parent) child->_parent->detach(*child);
    _children.insert(_children.begin() + static_cast<std::ptrdiff_t>(std::min(index, _children.size())), child);
    child->_parent = this;

    Stage* before = child->_announcedOn;
    Stage* now = stage();
    if (before && before != now) before->leave(*child);
    // A child already known to this stage is announced only if this sprite is not yet; enter()
    // then catches up on the parents. Listeners of leave() may have moved the child elsewhere,
    // hence the last check.
    if (now && (before != now || !_announcedOn) && child->_parent == this) now->enter(*child);
}

// Erasing drops the list's reference, so a caller that goes on using the child must hold its own.
void Sprite::detach(DisplayObject& child) {
    auto place = _children.begin() + indexOf(&child);
    child._parent = nullptr;
    _children.erase(place);
}

void Sprite::removeChild(DisplayObject* child) {
    if (!child || child->_parent != this) return;
    Turn turn;
    Ref<DisplayObject> keep(child);
    detach(*child);
    if (child->_announcedOn) child->_announcedOn->leave(*child);
}

// Also removes what listeners add meanwhile, since the list is looked at anew each time.
void Sprite::removeChildren() {
    Turn turn;
    while (!_children.empty()) removeChild(_children.back().get());
}

DisplayObject* Sprite::childNamed(std::string_view name) const {
    for (auto& child : _children)
        if (child->name() == name) return child.get();
    return nullptr;
}

int Sprite::indexOf(const DisplayObject* child) const {
    auto found = std::ranges::find_if(_children, [&](auto& other) { return other.get() == child; });
    return found == _children.end() ? -1 : static_cast<int>(found - _children.begin());
}

// The index counts after the removal: in A, B, C, moving A to 1 gives B, A, C.
void Sprite::setChildIndex(DisplayObject* child, std::size_t index) {
    int from = indexOf(child);
    if (from < 0) throw std::invalid_argument("not a child");
    Ref<DisplayObject> keep(child);
    _children.erase(_children.begin() + from);
    _children.insert(_children.begin() + static_cast<std::ptrdiff_t>(std::min(index, _children.size())), keep);
}

DisplayObject* Sprite::hitTest(Point local) {
    if (!visible() || !touchable() || (_clipRect && !_clipRect->contains(local))) return nullptr;
    for (std::size_t i = _children.size(); i-- > 0;) {
        DisplayObject& child = *_children[i];
        if (!child._visible || !child._touchable) continue;
        auto inward = child.matrix().inverse();
        // A matrix without an inverse, such as a scale of zero, leaves nothing to touch.
        if (!inward) continue;
        if (auto* hit = child.hitTest(*inward * local)) return _touchGroup ? this : hit;
    }
    return nullptr;
}

void Sprite::cleanUp() {
    Turn turn;
    Ref<Sprite> keep(this);
    removeAllListeners();
    while (!_children.empty()) {
        Ref<DisplayObject> child = _children.front();
        // One child that fails must not keep the others alive.
        log::guarded(className(*child), [&] { child->cleanUp(); });
        // Does nothing if the child removed itself while cleaning up.
        removeChild(child.get());
    }
    DisplayObject::cleanUp();
}

void Sprite::addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const {
    std::optional<Rectangle> inside;
    // With a clip, the children's bounds are gathered apart and cut before they join the box: of
    // children 100 wide under a clip 30 wide, at most 30 count.
    auto& target = _clipRect ? inside : box;
    for (auto& child : _children) child->addBounds(matrix * child->matrix(), target);
    if (!inside) return;
    Rectangle seen = inside->intersection(matrix.boxOf(*_clipRect));
    if (!seen.empty()) box = box ? box->united(seen) : seen;
}

void Sprite::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    if (_clipRect) {
        batch.pushClip(toScreen, *_clipRect);
        // Every pushClip() needs its popClip(), on this early way out too.
        if (batch.clippedAway()) return batch.popClip();
    }
    for (auto& child : _children) {
        DisplayObject& object = *child;
        double seen = alpha * object._alpha;
        if (object._visible && seen > 0) object.draw(batch, toScreen * object.matrix(), seen);
    }
    if (_clipRect) batch.popClip();
}

} // namespace zumo
