/*
 * Keeps place, pivot, scale and rotation of a node in the display tree and derives its matrix only
 * when asked. Setters note in _changed what is out of date, and matrix() has updateMatrix() renew
 * it. Boxes, sizes and point conversions are built from these matrices, multiplied along the
 * parent chain where needed. Events that bubble climb the same chain, as it was when the dispatch
 * began.
 */
#include "runtime/display/DisplayObject.h"

#include "runtime/display/Stage.h"

namespace zumo {

void DisplayObject::setX(double x) {
    _x = x;
    // A move leaves scale and rotation alone, so only the translation is renewed. A pending
    // Changed::everything is not lowered.
    moved();
}
void DisplayObject::setY(double y) {
    _y = y;
    moved();
}
void DisplayObject::setPivotX(double x) {
    _pivotX = x;
    moved();
}
void DisplayObject::setPivotY(double y) {
    _pivotY = y;
    moved();
}
void DisplayObject::setScaleX(double scale) {
    _scaleX = scale;
    _changed = Changed::everything;
}
void DisplayObject::setScaleY(double scale) {
    _scaleY = scale;
    _changed = Changed::everything;
}
void DisplayObject::setRotation(double radians) {
    _rotation = radians;
    _changed = Changed::everything;
}
void DisplayObject::setAlpha(double alpha) { _alpha = std::clamp(alpha, 0.0, 1.0); }
void DisplayObject::setVisible(bool visible) { _visible = visible; }

void DisplayObject::setPosition(double x, double y) {
    // Goes through the virtual setters, so overrides take part.
    setX(x);
    setY(y);
}

void DisplayObject::setPivot(double x, double y) {
    setPivotX(x);
    setPivotY(y);
}

void DisplayObject::centerPivot() {
    Point center = localBounds().center();
    // Must be computed before the pivot changes, as matrix() depends on it. A 100 x 50 box,
    // unscaled at (10, 20) with pivot 0, has its centre at (60, 45); with that as position and
    // pivot (50, 25), its left edge stays at 60 - 50 = 10.
    Point place = matrix() * center;
    setPivot(center.x, center.y);
    setPosition(place);
}

void DisplayObject::setScale(double both) {
    setScaleX(both);
    setScaleY(both);
}

void DisplayObject::updateMatrix() const {
    if (_changed == Changed::everything) {
        double sine = 0, cosine = 1;
        if (_rotation != 0) {
            sine = std::sin(_rotation);
            cosine = std::cos(_rotation);
        }
        _matrix.a = _scaleX * cosine;
        _matrix.b = _scaleX * sine;
        _matrix.c = -_scaleY * sine;
        _matrix.d = _scaleY * cosine;
    }
    auto& m = _matrix;
    // Makes the pivot land on (x, y): with scale 2, pivot 10 and x = 100, tx is 80, and the local
    // 10 maps to 2 * 10 + 80 = 100.
    m.tx = _x - _pivotX * m.a - _pivotY * m.c;
    m.ty = _y - _pivotX * m.b - _pivotY * m.d;
    _changed = Changed::nothing;
    // Scripts and tweens divide by zero now and then: such an object is shrunk to nothing rather than drawn anywhere.
    if (!std::isfinite(m.a + m.b + m.c + m.d + m.tx + m.ty)) {
        m = {0, 0, 0, 0, 0, 0};
        // Stays marked, or a later move would renew only the translation and keep the zeros in a
        // to d.
        _changed = Changed::everything;
    }
}

DisplayObject& DisplayObject::root() const {
    auto* object = const_cast<DisplayObject*>(this);
    while (object->_parent) object = object->_parent;
    return *object;
}

Stage* DisplayObject::stage() const { return dynamic_cast<Stage*>(&root()); }

bool DisplayObject::isWithin(const DisplayObject& ancestor) const {
    for (const DisplayObject* object = this; object; object = object->_parent)
        if (object == &ancestor) return true;
    return false;
}

void DisplayObject::removeFromParent() {
    if (_parent) _parent->removeChild(this);
}

Matrix DisplayObject::matrixTo(const DisplayObject& space) const {
    Matrix here;
    const DisplayObject* object = this;
    for (; object != &space && object->_parent; object = object->_parent) here = object->matrix() * here;
    // An ancestor is reached without an inverse, so a scale of 0 on the way does no harm.
    if (object == &space) return here;

    // Otherwise both paths lead to the root and the second is inverted. A space without an
    // inverse, such as one scaled to 0, gives a matrix of zeros.
    Matrix there;
    for (object = &space; object->_parent; object = object->_parent) there = object->matrix() * there;
    auto back = there.inverse();
    return back ? *back * here : Matrix{0, 0, 0, 0, 0, 0};
}

Point DisplayObject::toGlobal(Point local) const {
    for (const DisplayObject* object = this; object->_parent; object = object->_parent)
        local = object->matrix() * local;
    return local;
}

Point DisplayObject::toLocal(Point global) const {
    auto back = matrixTo(root()).inverse();
    return back ? *back * global : Point{};
}

void DisplayObject::addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const {
    auto own = ownBounds();
    if (!own) return;
    Rectangle mapped = matrix.boxOf(*own);
    // An empty optional means that there is no box yet; starting with a rectangle at the origin
    // would pull the origin into the result.
    box = box ? box->united(mapped) : mapped;
}

Rectangle DisplayObject::boundsIn(const DisplayObject& space) const {
    Matrix matrix = matrixTo(space);
    std::optional<Rectangle> box;
    addBounds(matrix, box);
    return box ? *box : Rectangle{matrix.tx, matrix.ty, 0, 0};
}

Rectangle DisplayObject::localBounds() const { return boundsIn(*this); }

Rectangle DisplayObject::outerBounds() const {
    std::optional<Rectangle> box;
    addBounds(matrix(), box);
    return box.value_or(Rectangle{});
}

double DisplayObject::width() const { return outerBounds().width; }
double DisplayObject::height() const { return outerBounds().height; }

void DisplayObject::setWidth(double width) {
    // Measures at scale 1, then restores the old scale, which an object without width keeps. The
    // field is written directly, so overrides of setScaleX() see only the result. An unrotated
    // object 50 wide at scale 2 measures 50, so a width of 150 sets scale 3.
    double scale = std::exchange(_scaleX, 1);
    _changed = Changed::everything;
    double natural = this->width();
    _scaleX = scale;
    _changed = Changed::everything;
    if (natural > 0) setScaleX(width / natural);
}

void DisplayObject::setHeight(double height) {
    double scale = std::exchange(_scaleY, 1);
    _changed = Changed::everything;
    double natural = this->height();
    _scaleY = scale;
    _changed = Changed::everything;
    if (natural > 0) setScaleY(height / natural);
}

DisplayObject* DisplayObject::hitTest(Point local) {
    if (!_visible || !_touchable) return nullptr;
    auto own = ownBounds();
    return own && own->contains(local) ? this : nullptr;
}

void DisplayObject::cleanUp() {
    // Listeners go first, so they hear nothing of the removal.
    removeAllListeners();
    removeFromParent();
    _cleaned = true;
}

bool DisplayObject::dispatch(Event& event) {
    if (!event.bubbles() || !_parent) return EventDispatcher::dispatch(event);

    Round round(event);
    std::vector<Ref<DisplayObject>> chain;
    // Holds a reference to each object before any listener runs, so listeners may change the tree
    // meanwhile.
    for (DisplayObject* object = this; object; object = object->_parent) chain.emplace_back(object);
    bool heard = false;
    for (auto& object : chain) {
        // With `||` in place of `|=`, delivery would end at the first object that heard the event.
        heard |= object->deliver(event, *this);
        if (event.stopped()) break;
    }
    return heard;
}

void DisplayObject::onListenerAdded(EventType type) {
    if (type != ENTER_FRAME) return;
    _hearsFrames = true;
    // An object already announced on a stage is registered at once; otherwise only the flag is
    // kept.
    if (_announcedOn) _announcedOn->listenToFrames(*this);
}

} // namespace zumo
