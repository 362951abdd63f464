#pragma once

#include "content/packer/Scenery.h"

namespace zumo::packer {

/// A picture on its way, for those who paint its layers.
struct Scene {
    static constexpr double width = 1280, height = 800;

    paint::Picture picture;
    paint::Pen pen;
    double scale;
    double top; ///< what hangs from above begins here
    paint::Colour tint{0x1A1030};

    Scene(double s, double top) : picture(width, height, s), pen(picture), scale(s), top(top) {}

    /// A layer of its own, to be blurred or lit as a whole.
    template<class Draw>
    paint::Picture layer(Draw&& draw) const {
        return paint::drawn(width, height, scale, draw);
    }
    void add(const paint::Picture& light, double alpha = 1) { pen.draw(light, 0, 0, alpha, CAIRO_OPERATOR_SCREEN); }
};

// The theatre.
void curtain(Scene& scene, Arguments& in);
void boards(Scene& scene, Arguments& in);
void coins(Scene& scene, Arguments& in);

// The prairie, and the rooms of its houses.
void mesas(Scene& scene, Arguments& in);
void house(Scene& scene, Arguments& in);
void planks(Scene& scene, Arguments& in);
void wallpaper(Scene& scene, Arguments& in);
void wardrobe(Scene& scene, Arguments& in);
void bigTop(Scene& scene, Arguments& in);
void awning(Scene& scene, Arguments& in);
void pennants(Scene& scene, Arguments& in);
void shelf(Scene& scene, Arguments& in);

// Maps, mountains, and what flies over them.
void islands(Scene& scene, Arguments& in);
void route(Scene& scene, Arguments& in);
void balloon(Scene& scene, Arguments& in);
void peaks(Scene& scene, Arguments& in);
void flag(Scene& scene, Arguments& in);
void rain(Scene& scene, Arguments& in);

// A town of long ago.
void gables(Scene& scene, Arguments& in);
void lamp(Scene& scene, Arguments& in);
// The farm.
void barn(Scene& scene, Arguments& in);
void fence(Scene& scene, Arguments& in);

// Winter.
void cottages(Scene& scene, Arguments& in);
void firs(Scene& scene, Arguments& in);
void snowfall(Scene& scene, Arguments& in);
void globe(Scene& scene, Arguments& in);

} // namespace zumo::packer
