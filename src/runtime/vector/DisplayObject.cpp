/*
 * Holds the place, look and links of an object in the display tree, and draws it either directly
 * or from a picture that is kept between frames. Setters end in changed or moved, which raise
 * version numbers up the parent chain; drawPicture compares these to tell whether its picture
 * still holds. An object and its mask point at each other, so a change in the mask also reaches
 * what it masks. show draws to the screen through a Batch, while paintInto and snapshot paint
 * through Cairo, and both ways share paintMasked for the masking itself.
 */
#include "runtime/vector/DisplayObject.h"

#include "runtime/display/Batch.h"
#include "runtime/display/DisplayObject.h"
#include "runtime/vector/Picture.h"
#include "runtime/vector/Stage.h"

#include <cairo.h>

#include <numbers>

namespace zumo::vec {

namespace {

constexpr double degree = std::numbers::pi / 180;

// The braces fill Cairo's fields in their declared order xx, yx, xy, yy, x0, y0, so a and b form
// the x axis, and c and d the y axis.
cairo_matrix_t cairoMatrix(const Matrix& m) { return {m.a, m.b, m.c, m.d, m.tx, m.ty}; }

/// Cairo stops drawing for good when it meets a matrix without an inverse: scale 0 and unknown numbers never reach it.
bool usable(const Matrix& m) {
    // An infinity or NaN in a to d carries through to this value, even when multiplied by 0, so
    // one test covers all four.
    double area = m.a * m.d - m.b * m.c;
    return std::isfinite(area) && std::abs(area) > 1e-9 && std::isfinite(m.tx) && std::isfinite(m.ty);
}

/// Pixels that were painted anew in this frame only to be sharper.
thread_local double sharpened = 0;
// The budget is checked before a picture is added to it, so the last one may go over: after two of
// 200,000 pixels the third has to wait for another frame.
constexpr double sharpenedAtOnce = 300'000;

} // namespace

// Has to be called for each frame; once the budget is used up, resting pictures would otherwise
// stay unsharp.
void DisplayObject::beginFrame() { sharpened = 0; }

struct DisplayObject::Shown {
    Ref<Picture> picture;
    std::uint32_t version = 0; ///< of the object, when it was painted
    Matrix maskMatrix;
    std::uint32_t maskVersion = 0;
    Matrix toScreen; ///< when it was drawn last
};

DisplayObject::DisplayObject() = default;

DisplayObject::~DisplayObject() {
    // The mask may outlive this object and would go on reporting its changes to it.
    if (_mask) _mask->_masked = nullptr;
}

// Raises the versions of all ancestors as well, since their kept pictures may contain this object.
// Any of them may also be a mask, so each one tells the object it masks.
void DisplayObject::changed() {
    for (DisplayObject* object = this; object; object = object->_parent) {
        ++object->_version;
        object->changeMasked();
    }
}

// For changes of place, alpha or visibility. The object's own version stays as it is, because its
// picture is painted without these and can be used again; only the pictures around it are out of
// date.
void DisplayObject::moved() {
    if (_parent) _parent->changed();
    changeMasked();
}

void DisplayObject::changeMasked() {
    // When the masked object lies inside its own mask, its changed() would climb back to the mask
    // and from there return here without end.
    if (_masked && !_masked->isWithin(*this)) _masked->changed();
}

void DisplayObject::setX(double x) { setPosition(x, _y); }
void DisplayObject::setY(double y) { setPosition(_x, y); }
void DisplayObject::setPosition(double x, double y) {
    _x = x;
    _y = y;
    moved();
}
void DisplayObject::setScaleX(double scale) {
    _scaleX = scale;
    moved();
}
void DisplayObject::setScaleY(double scale) {
    _scaleY = scale;
    moved();
}
void DisplayObject::setScale(double both) {
    _scaleX = _scaleY = both;
    moved();
}
void DisplayObject::setRotation(double degrees) {
    // Keeps the angle between -180 and 180: 270 becomes -90.
    _rotation = std::remainder(degrees, 360);
    moved();
}
void DisplayObject::setAlpha(double alpha) {
    _alpha = alpha;
    moved();
}
void DisplayObject::setVisible(bool visible) {
    _visible = visible;
    moved();
}
void DisplayObject::setInFrame(bool inFrame) {
    // Setting the same state again raises no version, so kept pictures survive it.
    if (std::exchange(_inFrame, inFrame) != inFrame) moved();
}

Matrix DisplayObject::matrix() const {
    if (_rotation == 0 && _slant == 0) return {_scaleX, 0, 0, _scaleY, _x, _y};
    // The x axis turns by the rotation alone, the y axis by rotation and slant together.
    double across = _rotation * degree, down = (_rotation + _slant) * degree;
    return {_scaleX * std::cos(across),
            _scaleX * std::sin(across),
            -_scaleY * std::sin(down),
            _scaleY * std::cos(down),
            _x,
            _y};
}

// Takes the lengths of the two axes as scales and their angles as rotation and slant. For {-1, 0,
// 0, 1, 0, 0} the x axis points to 180 degrees and the y axis to 0; that is read as scaleX -1,
// across becomes 360, and rotation and slant both end at 0.
void DisplayObject::setMatrix(const Matrix& m) {
    _scaleX = std::hypot(m.a, m.b);
    _scaleY = std::hypot(m.c, m.d);
    double across = std::atan2(m.b, m.a) / degree, down = std::atan2(-m.c, m.d) / degree;
    // A mirrored object is turned over, not slanted.
    if (std::abs(std::remainder(down - across, 360)) > 90) {
        if (std::abs(across) > 90) {
            _scaleX = -_scaleX;
            across += 180;
        } else {
            _scaleY = -_scaleY;
            down += 180;
        }
    }
    _slant = std::remainder(down - across, 360);
    // Drops rounding dust, so that matrix() can take its short way for unrotated objects.
    if (std::abs(_slant) < 1e-9) _slant = 0;
    _x = m.tx;
    _y = m.ty;
    // Comes last because it calls moved(), which must find all the other fields set.
    setRotation(across);
}

Rectangle DisplayObject::localBounds() const {
    std::optional<Rectangle> box;
    addBounds({}, box);
    return box.value_or(Rectangle{});
}

// Goes through the root, so both objects should be in the same tree. An object without content
// gives an empty box at its origin; a space that cannot be inverted gives an empty Rectangle.
Rectangle DisplayObject::boundsIn(const DisplayObject& space) const {
    auto back = space.toRoot().inverse();
    if (!back) return {};
    Matrix there = *back * toRoot();
    std::optional<Rectangle> box;
    addBounds(there, box);
    return box.value_or(Rectangle{there.tx, there.ty, 0, 0});
}

// Measured in the parent's space, with the object's own scale and rotation in it.
double DisplayObject::width() const {
    std::optional<Rectangle> box;
    addBounds(matrix(), box);
    return box ? box->width : 0;
}
double DisplayObject::height() const {
    std::optional<Rectangle> box;
    addBounds(matrix(), box);
    return box ? box->height : 0;
}
void DisplayObject::setWidth(double width) {
    // Measures without the object's own scale: content 50 wide set to 100 gets scaleX 2, whatever
    // it was before. Rotation is not taken into account, and content without width is left alone.
    if (double own = localBounds().width; own > 0) setScaleX(width / own);
}
void DisplayObject::setHeight(double height) {
    if (double own = localBounds().height; own > 0) setScaleY(height / own);
}

// An object counts as being within itself.
bool DisplayObject::isWithin(const DisplayObject& ancestor) const {
    for (const DisplayObject* object = this; object; object = object->_parent)
        if (object == &ancestor) return true;
    return false;
}

bool DisplayObject::inCurrentFrames() const {
    for (const DisplayObject* object = this; object; object = object->_parent)
        if (!object->_inFrame) return false;
    return true;
}

Stage* DisplayObject::stage() const {
    const DisplayObject* root = this;
    while (root->_parent) root = root->_parent;
    return const_cast<Stage*>(dynamic_cast<const Stage*>(root));
}

void DisplayObject::removeFromParent() {
    if (_parent) _parent->removeChild(this);
}

Matrix DisplayObject::toRoot() const {
    Matrix matrix = this->matrix();
    for (DisplayObject* above = _parent; above; above = above->_parent) matrix = above->matrix() * matrix;
    return matrix;
}

Point DisplayObject::toGlobal(Point local) const { return toRoot() * local; }
Point DisplayObject::toLocal(Point global) const {
    auto back = toRoot().inverse();
    return back ? *back * global : Point{};
}

void DisplayObject::setMask(const Ref<DisplayObject>& mask) {
    if (mask && (mask == this || mask->_mask == this)) throw std::logic_error("a mask cannot mask itself");
    // A mask serves one object at a time, so it is taken from the one that had it.
    if (mask && mask->_masked && mask->_masked != this) mask->_masked->setMask(nullptr);
    // Must come before the link below is set: if the same mask is given again, the pointer is
    // cleared here and then restored.
    if (_mask) _mask->_masked = nullptr;
    _mask = mask;
    if (_mask) _mask->_masked = this;
    changed();
}

void DisplayObject::setFilters(std::vector<Filter> filters) {
    _filters = std::move(filters);
    changed();
}

// Leads from the mask's space to this object's. A mask without a parent is placed in the object's
// own coordinates; any other goes through the root. If this object cannot be inverted, the zero
// matrix makes the mask let nothing through.
Matrix DisplayObject::maskMatrix() const {
    if (!_mask->_parent) return _mask->matrix();
    auto back = toRoot().inverse();
    return back ? *back * _mask->toRoot() : Matrix{0, 0, 0, 0, 0, 0};
}

// Gives a result only if the mask is a plain rectangle that stays upright in this object's space,
// so that clipping can take the place of painting.
std::optional<Rectangle> DisplayObject::maskRectangle() const {
    if (!_mask) return std::nullopt;
    auto rectangle = _mask->plainRectangle();
    Matrix matrix = maskMatrix();
    if (!rectangle || matrix.b != 0 || matrix.c != 0) return std::nullopt;
    return matrix.boxOf(*rectangle);
}

bool DisplayObject::maskCovers(Point local) const {
    if (!_mask) return true;
    auto back = maskMatrix().inverse();
    return back && _mask->covers(*back * local);
}

DisplayObject* DisplayObject::hitTest(Point local) {
    return _mouseEnabled && !isDrawing() && maskCovers(local) && covers(local) ? this : nullptr;
}

void DisplayObject::enterFrame(FrameEvent& event) {
    if (hasListener(ENTER_FRAME)) dispatch(event);
}

void DisplayObject::pointed(bool, bool) {}

bool DisplayObject::dispatch(Event& event) {
    Round round(event);
    if (!event.bubbles()) return deliver(event, *this);
    std::vector<Ref<DisplayObject>> chain;
    // The chain is fixed and held by references before anyone is called, so listeners can remove
    // or move objects without breaking the walk.
    for (DisplayObject* object = this; object; object = object->_parent) chain.emplace_back(object);
    bool heard = false;
    for (auto& object : chain) {
        heard |= object->deliver(event, *this);
        if (event.stopped()) break;
    }
    return heard;
}

void DisplayObject::cleanUp() {
    Turn turn;
    removeAllListeners();
    removeFromParent();
    setMask(nullptr);
}

void DisplayObject::draw(Batch& batch, const Matrix& toScreen, double alpha) { drawPicture(batch, toScreen, alpha); }

void DisplayObject::show(Batch& batch, const Matrix& parentToScreen, double alpha) {
    alpha *= _alpha;
    // Written as a negation so that a NaN alpha is turned away too.
    if (!seen() || !(alpha > 0.002)) return;
    Matrix toScreen = parentToScreen * matrix();
    if (!usable(toScreen)) return;

    // The mask must be upright on the screen as well as in the object, or the clip rectangle would
    // not match it. Any other mask needs a painted picture.
    auto window = _mask && toScreen.b == 0 && toScreen.c == 0 ? maskRectangle() : std::nullopt;
    if (window) batch.pushClip(toScreen, *window);
    // Drawing is skipped here without returning, as the clip pushed above has to be popped.
    if (!batch.clippedAway()) {
        if (_cached || !_filters.empty() || (_mask && !window))
            drawPicture(batch, toScreen, alpha);
        else
            draw(batch, toScreen, alpha);
    }
    if (window) batch.popClip();
}

void DisplayObject::drawPicture(Batch& batch, const Matrix& toScreen, double alpha) {
    // Screen pixels per local unit, for each axis on its own.
    double densityX = std::hypot(toScreen.a, toScreen.b), densityY = std::hypot(toScreen.c, toScreen.d);
    if (!_shown) _shown = std::make_unique<Shown>();
    auto& last = *_shown;
    Matrix mask = _mask ? maskMatrix() : Matrix{};
    std::uint32_t maskVersion = _mask ? _mask->_version : 0;

    bool same = last.version == _version && last.maskMatrix == mask && last.maskVersion == maskVersion;
    auto& before = last.toScreen;
    // Position is left out: an object that slides without turning or scaling counts as resting.
    bool resting = before.a == toScreen.a && before.b == toScreen.b && before.c == toScreen.c && before.d == toScreen.d;
    if (same && last.picture) {
        // While it grows or shrinks, an old picture will do. Once it rests, it is painted as sharp as it can be, but
        // not everything in one frame.
        auto& picture = *last.picture;
        double growthX = densityX / picture.densityX, growthY = densityY / picture.densityY;
        bool sharp = std::abs(growthX - 1) < 0.01 && std::abs(growthY - 1) < 0.01;
        if (growthX > 2 || growthY > 2) {
            same = false;
            // Painting with something to spare puts off the next repaint during growth: at density
            // 2.1 it is painted for 3.15, which lasts until 6.3.
            if (!resting) {
                densityX *= 1.5;
                densityY *= 1.5;
            }
        } else if (!sharp && resting && sharpened < sharpenedAtOnce) {
            same = false;
            sharpened += picture.box.width * densityX * picture.box.height * densityY;
        }
    }
    if (!same) last = {makePicture(densityX, densityY), _version, mask, maskVersion, {}};
    bool still = last.toScreen == toScreen;
    last.toScreen = toScreen;
    // An empty result is remembered too, so an object with nothing to paint is not measured again
    // until it changes.
    if (!last.picture) return;

    Matrix place = toScreen;
    // Unlike resting, this includes the position: rounding a moving object would make it jump from
    // pixel to pixel.
    if (still && place.b == 0 && place.c == 0 && std::abs(place.a / last.picture->densityX - 1) < 0.01) {
        // Pixel upon pixel, for clear edges and letters.
        place.tx = std::round(place.tx);
        place.ty = std::round(place.ty);
    }
    // Alpha comes in only here, so fading needs no repaint.
    batch.add(*last.picture->texture, place, last.picture->box, packColor(0xFFFFFF, alpha));
}

Rectangle DisplayObject::paintedBounds() const {
    Rectangle box = inkBounds();
    if (_mask) {
        // Nothing beyond the mask needs painting.
        std::optional<Rectangle> through;
        _mask->addBounds(maskMatrix(), through);
        box = box.intersection(through.value_or(Rectangle{}));
    }
    // Growing after the cut matches paintBox, where filters work on the masked image and can reach
    // beyond the mask's edge.
    if (!box.empty())
        for (auto& filter : _filters) box = box.grown(reach(filter));
    return box;
}

Ref<Picture> DisplayObject::makePicture(double densityX, double densityY) const {
    Rectangle box = paintedBounds();
    return box.empty() ? nullptr : make<Picture>(paintBox(box, densityX, densityY), densityX, densityY);
}

PaintedBox DisplayObject::paintBox(const Rectangle& box, double densityX, double densityY) const {
    PaintedBox painted(box, densityX, densityY, [&](cairo_t* cairo) { paintMasked(cairo); });
    // The filters run in list order, each on the result of the one before.
    for (auto& filter : _filters) apply(filter, painted.bitmap, painted.densityX, painted.densityY);
    return painted;
}

void DisplayObject::paintMasked(cairo_t* cairo) const {
    if (!_mask) return paint(cairo);
    Matrix matrix = maskMatrix();
    if (!usable(matrix)) return;
    cairo_push_group(cairo);
    paint(cairo);
    cairo_pop_group_to_source(cairo);
    // cairo_get_source lends its pattern without ownership; the extra reference keeps it alive
    // until it is destroyed below.
    auto* painted = cairo_pattern_reference(cairo_get_source(cairo));
    // Only the coverage of the mask is kept, so its colours do not matter. Popping the group also
    // restores the transform set within it.
    cairo_push_group_with_content(cairo, CAIRO_CONTENT_ALPHA);
    auto transform = cairoMatrix(matrix);
    cairo_transform(cairo, &transform);
    _mask->paint(cairo);
    auto* shape = cairo_pop_group(cairo);
    cairo_set_source(cairo, painted);
    cairo_mask(cairo, shape);
    cairo_pattern_destroy(shape);
    cairo_pattern_destroy(painted);
}

void DisplayObject::paintFiltered(cairo_t* cairo) const {
    Rectangle box = paintedBounds();
    if (box.empty()) return;
    cairo_matrix_t device;
    cairo_get_matrix(cairo, &device);
    // The lengths of the context's axes give the density, so the filtered bitmap is as fine as its
    // target: a context scaled by 2 gets two pixels per unit.
    paintBox(box, std::hypot(device.xx, device.yx), std::hypot(device.xy, device.yy)).draw(cairo);
}

// The region is in local coordinates; the object's own matrix, alpha and visibility are not
// applied. Sizes are rounded up, so 10.2 units at density 2 make 21 pixels.
Bitmap DisplayObject::snapshot(const Rectangle& region, double density) const {
    if (region.empty()) return {};
    Bitmap bitmap(static_cast<int>(std::ceil(region.width * density)),
                  static_cast<int>(std::ceil(region.height * density)));
    bitmap.paint([&](cairo_t* cairo) {
        cairo_scale(cairo, density, density);
        cairo_translate(cairo, -region.x, -region.y);
        if (_filters.empty())
            paintMasked(cairo);
        else
            paintFiltered(cairo);
    });
    return bitmap;
}

void DisplayObject::paintInto(cairo_t* cairo) const {
    Matrix matrix = this->matrix();
    if (!seen() || !(_alpha > 0) || !usable(matrix)) return;
    cairo_save(cairo);
    auto transform = cairoMatrix(matrix);
    cairo_transform(cairo, &transform);
    // Through the group, the content fades as one image; otherwise overlapping shapes would show
    // through each other.
    if (_alpha < 1) cairo_push_group(cairo);
    if (_filters.empty())
        paintMasked(cairo);
    else
        paintFiltered(cairo);
    if (_alpha < 1) {
        cairo_pop_group_to_source(cairo);
        cairo_paint_with_alpha(cairo, _alpha);
    }
    cairo_restore(cairo);
}

} // namespace zumo::vec
