/*
 * Draws a symbol in two ways: as a picture on a reel, with a trail while it moves, and as a win
 * laid over its cell in a coloured box. SymbolView keeps its three images once they exist and
 * gives them new textures, while SymbolAnimation clears its children and builds them anew for each
 * win. The cell's size must be set before a symbol is shown, because the scale is worked out from
 * it. Both take their scale from one helper, and the glowing frames come from a cache in the
 * shared MachineArt.
 */
#include "slots/reels/SymbolView.h"

#include "runtime/core/Log.h"
#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/shell/Layout.h"
#include "spriter/SpriterMCFactory.h"

#include <cairo.h>

namespace zumo {

namespace {
/// What makes a picture fit into a cell. Only art that all machines share grows to fill it.
double fitting(const SymbolSettings& symbol, double width, double height) {
    auto& image = *symbol.image;
    // The tighter side decides. A 200 by 100 picture in a 100 by 100 cell gets 0.5; a 50 by 50 one
    // would get 2, which is cut to 1 unless the symbol is global. The picture must exist, so
    // callers check for it first.
    double scale = std::min(width / image.width(), height / image.height());
    return symbol.isGlobal ? scale : std::min(1.0, scale);
}
} // namespace

const Ref<Texture>& MachineArt::glow(double width, double height, double thickness) {
    // The first request for a size leaves an empty entry here, which is then painted and kept.
    // References handed out stay good, since a map doesn't move its entries when others come.
    auto& glow = _glows[{width, height, thickness}];
    if (glow) return glow;
    double m = glowMargin(thickness);
    glow = Texture::painted(width + 2 * m, height + 2 * m, 1.5, [&](cairo_t* pen) {
        auto box = [&](double lineWidth, double alpha) {
            double r = 1.7 * thickness, w = width - thickness, h = height - thickness, x = m + thickness / 2, y = x;
            cairo_new_sub_path(pen);
            cairo_arc(pen, x + w - r, y + r, r, -M_PI / 2, 0);
            cairo_arc(pen, x + w - r, y + h - r, r, 0, M_PI / 2);
            cairo_arc(pen, x + r, y + h - r, r, M_PI / 2, M_PI);
            cairo_arc(pen, x + r, y + r, r, M_PI, 1.5 * M_PI);
            cairo_close_path(pen);
            cairo_set_line_width(pen, lineWidth);
            cairo_set_source_rgba(pen, 1, 1, 1, alpha);
            cairo_stroke(pen);
        };
        // Seven faint strokes lie over each other, the widest first, so light gathers towards the
        // box: 0.09 at the rim, about 0.48 beside the line. With a thickness of 10 the margin is
        // 24 and the widest stroke 58, which just reaches the edge of the texture.
        for (int ring = 7; ring > 0; --ring) box(thickness + 2 * m * ring / 7, 0.09);
        box(thickness, 1);
    });
    return glow;
}

void SymbolView::setCell(double width, double height) {
    _width = width;
    _height = height;
}

void SymbolView::show(const SymbolVO& symbol) {
    auto& texture = symbol.shown().image;
    // The images wait for the first symbol that has a picture. The trail is added before the
    // picture, so it lies beneath.
    if (!_image && texture) {
        for (auto* image : {&_trail[0], &_trail[1], &_image}) {
            *image = add<Image>(texture);
            (*image)->setTouchable(false);
        }
        _trail[0]->setAlpha(0.22);
        _trail[1]->setAlpha(0.4);
    }
    if (!_image) return;
    // A symbol without a picture hides the image but leaves its old texture, which the placing
    // below still measures.
    _image->setVisible(texture != nullptr);
    if (texture) {
        _image->setTexture(texture);
        _scale = fitting(symbol.shown(), _width, _height);
    }
    place(*_image, 0);
    // Called again with the same state, because the trail must take over the new texture, size and
    // visibility.
    setRushing(_rushing);
}

void SymbolView::place(Image& image, double y) const {
    auto& texture = *image.texture();
    image.setSize(texture.width() * _scale, texture.height() * _scale);
    image.setPosition((_width - texture.width() * _scale) / 2, (_height - texture.height() * _scale) / 2 + y);
}

void SymbolView::setRushing(bool rushing) {
    _rushing = rushing;
    if (!_image) return;
    for (std::size_t i = 0; i < _trail.size(); ++i) {
        _trail[i]->setVisible(rushing && _image->visible());
        if (!_trail[i]->visible()) continue;
        _trail[i]->setTexture(_image->texture());
        // In a cell 100 high the fainter image stands 20 above the symbol and the stronger one 10
        // above.
        place(*_trail[i], _height * (i == 0 ? -0.2 : -0.1));
    }
    _image->setAlpha(rushing ? 0.6 : 1);
}

SymbolAnimation::SymbolAnimation(Ref<MachineArt> art, double width, double height)
    : _art(std::move(art)), _width(width), _height(height) {
    setTouchable(false);
}

void SymbolAnimation::show(const SymbolVO& symbol, const Ref<Texture>& tile, Color color, double thickness) {
    stop();
    // The payline passes behind the cells that it pays for.
    add<Quad>(_width, _height, 0x140A20)->setAlpha(0.8);
    if (tile) add<Image>(tile);
    auto& shown = symbol.shown();
    if (auto name = shown.rigName(); SpriterMCFactory::has(name)) {
        _clip =
            SpriterMCFactory::generateInstance(name, SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
        // The name is settled now, while the symbol is at hand: without an animation of its own, a
        // multiplier of 3 asks for "multiplier_3x". A name that the rig lacks is passed over.
        _clip->whenReady([clip = _clip.get(), name = shown.animation.empty()
                                                         ? fmt::format("multiplier_{}x", symbol.winMultiplier)
                                                         : shown.animation] {
            auto names = clip->getAnimationNames();
            if (std::ranges::find(names, name) != names.end()) clip->setAnimationByName(name, false);
        });
        if (shown.image) _clip->setScale(std::min(1.0, fitting(shown, _width, _height)));
        addChild(_clip);
    }
    if (shown.image && !(_clip && _clip->currentAnimation())) {
        // The wrapper stands on the middle of the cell and keeps a scale of 1, so that play() can
        // make it beat without touching the fitted scale of the image inside.
        _still = add<Sprite>();
        _still->setPosition(_width / 2, _height / 2);
        auto image = _still->add<Image>(shown.image);
        image->centerPivot();
        image->setPosition(0, 0);
        image->setScale(fitting(shown, _width, _height));
        if (_clip) _clip->takePlaceOf(_still);
    }
    setVisible(true);
    if (thickness <= 0) return;
    auto box = add<Image>(_art->glow(_width, _height, thickness));
    double margin = MachineArt::glowMargin(thickness);
    // The frame is larger than the cell by the margin on every side; moved back by it, its line
    // runs along the inside of the cell's edge.
    box->setPosition(-margin, -margin);
    box->setColor(color);
}

void SymbolAnimation::hold(const SymbolVO& symbol, const Ref<Texture>& tile, Color color, double thickness) {
    show(symbol, tile, color, thickness);
    if (_clip) _clip->stop();
}

void SymbolAnimation::play(const SymbolVO& symbol, const Ref<Texture>& tile, Color color, double thickness) {
    show(symbol, tile, color, thickness);
    if (_clip) {
        _clip->setLoop(false);
        _clip->play();
    }
    if (_still) {
        auto beat = make<Timeline>(this);
        beat->then(tween(this, _still, 0.35, ease::quadOut).scale(1.14));
        beat->then(tween(this, _still, 0.35, ease::quadInOut).scale(0.96));
        beat->then(tween(this, _still, 0.25, ease::quadInOut).scale(1));
        beat->setRepeat(2);
        beat->start(*_art->clock);
    }
    if (thickness > 0) makeSparkles();
    if (!_sparkles || thickness <= 0) return;
    // The sparkles outlive a win, but show() has removed them from the children, so they are added
    // again each time.
    addChild(_sparkles);
    _sparkles->start();
    _art->clock->add(_sparkles.get());
    _path->restart();
}

void SymbolAnimation::makeSparkles() {
    if (_sparkles || !_art->sparkles) return;
    // The effect is drawn for one size of screen, as the rigs are.
    double scale = SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE);
    _sparkles = _art->sparkles("symbol_sparkles");
    _sparkles->setScale(scale);
    // The effect is scaled as a whole, so its path is given in unscaled units: at a scale of 0.5,
    // a cell 100 wide needs a path of 200.
    _path = emitAlongBorder(this, *_sparkles, _width / scale, _height / scale, *_art->clock);
}

void SymbolAnimation::calm() {
    if (!_sparkles) return;
    _sparkles->stop(true);
    _art->clock->remove(_sparkles.get());
    _path->stop();
}

// Sparkles leave the clock before the children go. They and their path are kept for the next win,
// while the clip and the still picture are given up.
void SymbolAnimation::stop() {
    setVisible(false);
    calm();
    if (_clip) _clip->cleanUp();
    _clip = nullptr;
    _still = nullptr;
    removeChildren();
}

} // namespace zumo
