#pragma once

#include "content/packer/Outline.h"
#include "content/packer/paint/Shapes.h"

namespace zumo::packer {

/// What stands behind a word of a content file, read in order: numbers, colours, names.
class Arguments {
public:
    explicit Arguments(const Outline& line, std::size_t from = 0) : _line(line), _at(from) {}

    bool more() const { return _at < _line.words().size(); }
    const std::string& word();
    bool says(std::string_view word); ///< whether it stands there; else the next one has its turn
    double number();
    double number(double otherwise) { return more() ? number() : otherwise; }
    paint::Colour colour();
    paint::Colour colour(const paint::Colour& otherwise) { return more() ? colour() : otherwise; }
    std::vector<paint::Colour> colours(); ///< all that follow
    /// How letters look: heavy, narrow, script, roman, sign, brush, bubble, toy, poster, park, elfin, celtic,
    /// gothic.
    paint::Font face();
    void end() const; ///< nothing else may stand there

private:
    const Outline& _line;
    std::size_t _at;
};

/// Paints the layers that a `scene` lists, the farthest first, on a stage of 1280 x 800.
///
///     sky COLOUR...                         from top to bottom
///     light X Y RADIUS COLOUR               a glow in the air
///     rays X Y COUNT COLOUR                 beams from a point
///     stars COUNT
///     disc X Y RADIUS COLOUR                a sun or moon with its halo
///     clouds Y HEIGHT COLOUR [SEED]
///     hills Y HEIGHT COLOUR [SEED]          far ridges, hazy at their feet
///     dunes Y HEIGHT LIT SHADE [SEED]
///     pyramid X Y SIZE LIT SHADE            its tip at X, its foot at Y
///     skyline Y HEIGHT COLOUR WINDOWS [SEED]
///     trees Y HEIGHT COLOUR [SEED]          trunks and crowns
///     grass Y HEIGHT COLOUR [SEED]
///     kelp Y HEIGHT COLOUR [SEED]
///     reef Y HEIGHT COLOUR [SEED]
///     sea Y COLOUR GLITTER                  water to the lower edge
///     bubbles COUNT
///     bokeh COUNT SIZE COLOUR...
///     sparks COUNT COLOUR...
///     figure EMOJI X Y SIZE [BLUR] [SHADE]  SHADE from 0 to 1 turns it into a silhouette of the last `tint`
///     tint COLOUR
///     fog Y HEIGHT COLOUR
///     curtain COLOUR                        velvet at both sides, and above from `top`
///     boards Y COLOUR LAMP                  the floor of a stage, and what shines on it
///     coins X Y WIDTH [SEED]                a heap of gold on the ground
///     mesas Y HEIGHT COLOUR [SEED]          rocks with flat tops
///     house X Y HEIGHT SIGN EMOJI COLOUR    of wood, its foot at Y
///     planks COLOUR                         the wall of a wooden room
///     shelf X Y WIDTH COLOUR                on such a wall; what stands on it are figures
///     islands SEED SEA LAND                 from above, as on a map; covers all before it
///     route COLOUR X Y X Y...               a dashed way on a map
///     balloon X Y SIZE COLOUR COLOUR        in which one can fly
///     peaks Y HEIGHT COLOUR [SEED]          mountains with snow
///     flag X Y HEIGHT COLOUR                its foot at Y
///     rain COUNT
///     gables Y HEIGHT COLOUR WINDOWS [SEED] narrow old houses
///     lamp X Y HEIGHT COLOUR                burns with gas, its foot at Y
///     barn X Y HEIGHT COLOUR                its foot at Y
///     fence Y HEIGHT COLOUR
///     cottages Y HEIGHT COLOUR...           lit windows under snow
///     firs Y HEIGHT COLOUR [SEED]           with snow on their branches
///     snowfall COUNT
///     globe X Y RADIUS COLOUR LAMP          puts all before it under glass, in a dim room with lamps
///     wallpaper COLOUR STARS                of a nursery
///     wardrobe X Y HEIGHT COLOUR EYES       ajar, its foot at Y, and somebody looks out
///     bigtop X Y COLOUR COLOUR              a circus tent from inside; its mast holds it up at X, Y
///     awning Y HEIGHT COLOUR COLOUR         striped cloth over a stall
///     pennants Y SAG COLOUR...              on a line from side to side
///     vignette STRENGTH
paint::Picture paintScene(const Outline& scene, double scale, double top = 0);

} // namespace zumo::packer
