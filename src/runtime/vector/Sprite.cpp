/*
 * Keeps an ordered list of children and passes drawing, painting, bounds and hit tests on to them.
 * Drawing runs from the first child to the last, hit tests by pointer the other way, so that the
 * topmost object wins. Each child holds a bare pointer to its parent, which the methods that add
 * and remove children keep in step with the list. Points are brought into a child's own
 * coordinates with the inverse of its matrix.
 */
#include "runtime/vector/Sprite.h"

namespace zumo::vec {

// Children may live on through other references, and their parent pointer must not outlast the
// sprite.
Sprite::~Sprite() {
    for (auto& child : _children) child->_parent = nullptr;
}

void Sprite::addChildAt(const Ref<DisplayObject>& child, std::size_t index) {
    // Adding an ancestor, or the sprite itself, would close a loop that the recursive walks could
    // not leave. A null child throws too.
    if (!child || isWithin(*child)) throw std::logic_error("an object cannot hold itself");
    // `child` may refer to an entry of the list it is about to be removed from, so a reference of
    // our own is needed.
    Ref<DisplayObject> keep = child;
    keep->removeFromParent();
    // The index is limited only after the removal, which may have shortened this very list: moving
    // the first of three children to the top asks for 3 and gets 2.
    _children.insert(_children.begin() + static_cast<std::ptrdiff_t>(std::min(index, _children.size())), keep);
    keep->_parent = this;
    changed();
    childAdded(*keep);
}

void Sprite::removeChild(DisplayObject* child) {
    auto place = std::ranges::find(_children, child, &Ref<DisplayObject>::get);
    if (place == _children.end()) return;
    Ref<DisplayObject> keep = *place;
    _children.erase(place);
    keep->_parent = nullptr;
    // Being out of the timeline's frame does not stick to an object once it has left its parent.
    keep->_inFrame = true;
    changed();
}

void Sprite::removeChildren() {
    while (!_children.empty()) removeChild(_children.back().get());
}

int Sprite::indexOf(const DisplayObject* child) const {
    auto place = std::ranges::find(_children, child, &Ref<DisplayObject>::get);
    return place == _children.end() ? -1 : static_cast<int>(place - _children.begin());
}

void Sprite::setChildIndex(DisplayObject* child, std::size_t index) {
    int from = indexOf(child);
    if (from < 0) return;
    auto one = _children.begin() + from;
    // The others keep their order: moving A in A B C D to index 2 gives B C A D. An index past the
    // end means the last place.
    auto to = _children.begin() + static_cast<std::ptrdiff_t>(std::min(index, _children.size() - 1));
    if (one < to)
        std::rotate(one, one + 1, to + 1);
    else
        std::rotate(to, one, one + 1);
    changed();
}

DisplayObject* Sprite::findChild(std::string_view name) const {
    for (auto& child : _children)
        if (child->name() == name) return child.get();
    return nullptr;
}

DisplayObject* Sprite::findBelow(std::string_view name) const {
    for (auto& child : _children) {
        if (child->name() == name) return child.get();
        auto* sprite = dynamic_cast<Sprite*>(child.get());
        // The sprite itself can be found by such a name, but what lies below it is passed over.
        if (!sprite || sprite->name().find("instance") != std::string::npos) continue;
        if (auto* found = sprite->findBelow(name)) return found;
    }
    return nullptr;
}

void Sprite::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    for (auto& child : _children) child->show(batch, toScreen, alpha);
}

void Sprite::paint(cairo_t* cairo) const {
    for (auto& child : _children) child->paintInto(cairo);
}

void Sprite::addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const {
    // Visibility is not asked here: hidden children count towards the bounds, masked ones and
    // those out of the frame do not.
    for (auto& child : _children)
        if (child->_inFrame && !child->_masked) child->addBounds(matrix * child->matrix(), box);
}

std::optional<Rectangle> Sprite::plainRectangle() const {
    if (_children.size() != 1 || !_children[0]->seen()) return std::nullopt;
    auto& only = *_children[0];
    auto rectangle = only.plainRectangle();
    Matrix matrix = only.matrix();
    // A turned or skewed rectangle is no longer one that its bounding box describes.
    if (!rectangle || only._mask || matrix.b != 0 || matrix.c != 0) return std::nullopt;
    return matrix.boxOf(*rectangle);
}

bool Sprite::covers(Point local) const {
    return std::ranges::any_of(_children, [&](auto& child) {
        if (!child->seen()) return false;
        // A matrix without an inverse, such as a scale of zero, leaves nothing to touch.
        auto back = child->matrix().inverse();
        return back && child->maskCovers(*back * local) && child->covers(*back * local);
    });
}

DisplayObject* Sprite::hitTest(Point local) {
    if (!_mouseChildren) return DisplayObject::hitTest(local);
    if (!maskCovers(local)) return nullptr;
    for (std::size_t i = _children.size(); i-- > 0;) {
        auto& child = *_children[i];
        auto back = child.seen() ? child.matrix().inverse() : std::nullopt;
        if (!back) continue;
        Point inside = *back * local;
        if (auto* hit = child.hitTest(inside)) return hit;
        // A child that draws but did not take the hit itself gives it to this sprite, if the
        // pointer is enabled here.
        if (_mouseEnabled && child.isDrawing() && child.maskCovers(inside) && child.covers(inside)) return this;
    }
    return nullptr;
}

void Sprite::cleanUp() {
    Turn turn;
    // The last child is looked up anew each round, since a clean-up may change the list. Removing
    // one that has already gone does nothing.
    while (!_children.empty()) {
        Ref<DisplayObject> child = _children.back();
        child->cleanUp();
        removeChild(child.get()); // also when its clean-up failed to
    }
    DisplayObject::cleanUp();
}

} // namespace zumo::vec
