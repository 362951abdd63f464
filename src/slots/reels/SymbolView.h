#pragma once

#include "runtime/motion/Motion.h"
#include "slots/reels/MachineRecords.h"
#include "slots/toolkit/PDParticleSystem_2.h"
#include "slots/toolkit/Vistrel.h"
#include "spriter/SpriterMC.h"

namespace zumo {

/// What a machine's views are made with.
struct MachineArt final : Object {
    Ref<Clock> clock; ///< all that moves in the room moves with it
    /// A picture of the room's sheets by its name, or nothing.
    std::function<Ref<Texture>(std::string_view name)> texture;
    /// An effect of the program's, in sparkles. That which runs round winning cells is "symbol_sparkles".
    std::function<Ref<PDParticleSystem_2>(const std::string& effect)> sparkles;
    /// In the room's coordinates: what lies behind the reels is not seen beyond it.
    std::optional<Rectangle> playArea;
    /// Boxes of wins on no line.
    Color scatterColor = 0x3A6BFF;
    bool scattersSparkle = true;
    bool bonusesGlow = true; ///< the cells that win a bonus game, as others do

    /// A frame of light for a winning cell, white, with room for its glow on every side. One for each size.
    const Ref<Texture>& glow(double width, double height, double thickness);
    static double glowMargin(double thickness) { return 2.4 * thickness; }

private:
    std::map<std::array<double, 3>, Ref<Texture>> _glows;
};

/// A symbol on a reel, standing still or rushing past.
class SymbolView : public VistrelSprite {
public:
    void setCell(double width, double height);
    /// Shows another place of the strip.
    virtual void show(const SymbolVO& symbol);
    /// In motion a symbol leaves a trail.
    void setRushing(bool rushing);

private:
    void place(Image& image, double y) const;
    Ref<Image> _image;
    std::array<Ref<Image>, 2> _trail;
    double _width = 0;
    double _height = 0;
    double _scale = 1; ///< of the picture
    bool _rushing = false;
};

/// A win on one cell, above the reels: the symbol's own animation in a box of the line's colour.
class SymbolAnimation : public VistrelSprite {
public:
    SymbolAnimation(Ref<MachineArt> art, double width, double height);

    /// `thickness` is that of the box; without one nothing sparkles, either.
    void play(const SymbolVO& symbol, const Ref<Texture>& tile, Color color, double thickness);
    /// The same, but everything stands still: one of many cells that are shown together.
    void hold(const SymbolVO& symbol, const Ref<Texture>& tile, Color color, double thickness);
    /// Goes on without sparkles.
    void calm();
    void stop();

private:
    void show(const SymbolVO& symbol, const Ref<Texture>& tile, Color color, double thickness);
    void makeSparkles();

    Ref<MachineArt> _art;
    double _width;
    double _height;
    Ref<SpriterAnimation> _clip;
    Ref<Sprite> _still; ///< where there is no animation, or until it has come
    Ref<PDParticleSystem_2> _sparkles;
    Ref<Motion> _path;
};

} // namespace zumo
