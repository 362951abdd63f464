#include "slots/reels/SymbolView.h"

#include "runtime/core/Log.h"
#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "spriter/SpriterMCFactory.h"

#include <cairo.h>

namespace zumo {

const Ref<Texture>& MachineArt::glow(double width, double height, double thickness) {
    if (_glow) return _glow;
    double m = glowMargin;
    _glow = Texture::painted(width + 2 * m, height + 2 * m, 1.5, [&](cairo_t* pen) {
        auto box = [&](double lineWidth, double alpha) {
            double r = 10, w = width - thickness, h = height - thickness, x = m + thickness / 2, y = x;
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
        for (double spread = m; spread > 0; spread -= 2) box(thickness + 2 * spread, 0.09);
        box(thickness, 1);
    });
    return _glow;
}

void SymbolView::setCell(double width, double height) {
    _width = width;
    _height = height;
}

void SymbolView::show(const SymbolVO& symbol) {
    auto& texture = symbol.shown().image;
    if (!_image && texture) {
        for (auto* image : {&_trail[0], &_trail[1], &_image}) {
            *image = add<Image>(texture);
            (*image)->setTouchable(false);
        }
        _trail[0]->setAlpha(0.22);
        _trail[1]->setAlpha(0.4);
    }
    if (!_image) return;
    _image->setVisible(texture != nullptr);
    if (texture) _image->setTexture(texture);
    place(*_image, 0);
    setRushing(_rushing);
}

void SymbolView::place(Image& image, double y) const {
    auto& texture = *image.texture();
    double scale = std::min({1.0, _width / texture.width(), _height / texture.height()});
    image.setSize(texture.width() * scale, texture.height() * scale);
    image.setPosition((_width - texture.width() * scale) / 2, (_height - texture.height() * scale) / 2 + y);
}

void SymbolView::setRushing(bool rushing) {
    _rushing = rushing;
    if (!_image) return;
    for (std::size_t i = 0; i < _trail.size(); ++i) {
        _trail[i]->setVisible(rushing && _image->visible());
        if (!_trail[i]->visible()) continue;
        _trail[i]->setTexture(_image->texture());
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
        _clip->whenReady([clip = _clip.get(), multiplier = fmt::format("multiplier_{}x", symbol.winMultiplier)] {
            auto names = clip->getAnimationNames();
            if (std::ranges::find(names, multiplier) != names.end()) clip->setAnimationByName(multiplier, false);
        });
        addChild(_clip);
    } else if (shown.image) {
        _still = add<Image>(shown.image);
        _still->centerPivot();
        _still->setPosition(_width / 2, _height / 2);
    }
    auto box = add<Image>(_art->glow(_width, _height, thickness));
    box->setPosition(-MachineArt::glowMargin, -MachineArt::glowMargin);
    box->setColor(color);
    setVisible(true);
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
    } else if (_still) {
        auto beat = make<Timeline>(this);
        beat->then(tween(this, _still, 0.35, ease::quadOut).scale(1.14));
        beat->then(tween(this, _still, 0.35, ease::quadInOut).scale(0.96));
        beat->then(tween(this, _still, 0.25, ease::quadInOut).scale(1));
        beat->setRepeat(2);
        beat->start(*_art->clock);
    }
    makeSparkles();
    addChild(_sparkles);
    _sparkles->start();
    _art->clock->add(_sparkles.get());
    _path->restart();
}

void SymbolAnimation::makeSparkles() {
    if (_sparkles) return;
    auto texture = Texture::painted(24, 24, 1, [](cairo_t* pen) {
        auto* light = cairo_pattern_create_radial(12, 12, 0, 12, 12, 12);
        cairo_pattern_add_color_stop_rgba(light, 0, 1, 1, 1, 1);
        cairo_pattern_add_color_stop_rgba(light, 0.3, 1, 1, 1, 0.7);
        cairo_pattern_add_color_stop_rgba(light, 1, 1, 1, 1, 0);
        cairo_set_source(pen, light);
        cairo_paint(pen);
        cairo_pattern_destroy(light);
    });
    ParticleConfig config;
    config.maxNumParticles = 70;
    config.lifespan = {0.5, 0.25};
    config.startSize = {16, 10};
    config.endSize = {2, 0};
    config.emitAngle = {0, M_PI};
    config.speed = {18, 14};
    config.startColor = {1, 0.95, 0.6, 1};
    config.endColor = {1, 0.6, 0.1, 0};
    config.blend = {1, 1}; // adds light
    _sparkles = make<PDParticleSystem_2>(config, texture);
    _path = emitAlongBorder(this, *_sparkles, _width, _height, *_art->clock);
}

void SymbolAnimation::stop() {
    setVisible(false);
    if (_sparkles) {
        _sparkles->stop(true);
        _art->clock->remove(_sparkles.get());
        _path->stop();
    }
    if (_clip) _clip->cleanUp();
    _clip = nullptr;
    _still = nullptr;
    removeChildren();
}

} // namespace zumo
