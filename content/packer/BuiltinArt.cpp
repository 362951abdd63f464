#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/Timeline.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
/// A particle file: what is not said is nothing.
std::string particles(std::initializer_list<std::pair<const char*, double>> numbers, const Colour& start,
                      const Colour& finish) {
    std::string xml = "<particleEmitterConfig>\n";
    for (auto& [name, value] : numbers) xml += fmt::format("  <{} value=\"{}\"/>\n", name, value);
    const auto colour = [&](const char* name, const Colour& c) {
        xml += fmt::format("  <{} red=\"{:.3f}\" green=\"{:.3f}\" blue=\"{:.3f}\" alpha=\"{:.3f}\"/>\n", name, c.r, c.g,
                           c.b, c.a);
    };
    colour("startColor", start), colour("startColorVariance", {0, 0, 0, 0});
    colour("finishColor", finish), colour("finishColorVariance", {0, 0, 0, 0});
    return xml +
           "  <sourcePositionVariance x=\"3\" y=\"3\"/>\n  <gravity x=\"0\" y=\"60\"/>\n</particleEmitterConfig>\n";
}

std::string sparkling(int count, double life, double size, const Colour& start, const Colour& finish) {
    return particles({{"emitterType", 0},
                      {"maxParticles", count},
                      {"particleLifeSpan", life},
                      {"particleLifespanVariance", life * 0.5},
                      {"startParticleSize", size},
                      {"startParticleSizeVariance", size * 0.6},
                      {"finishParticleSize", size * 0.15},
                      {"FinishParticleSizeVariance", 0},
                      {"angle", 270},
                      {"angleVariance", 180},
                      {"rotationStart", 0},
                      {"rotationStartVariance", 180},
                      {"rotationEnd", 90},
                      {"rotationEndVariance", 180},
                      {"speed", 38},
                      {"speedVariance", 34},
                      {"radialAcceleration", 0},
                      {"radialAccelVariance", 0},
                      {"tangentialAcceleration", 0},
                      {"tangentialAccelVariance", 0},
                      {"maxRadius", 0},
                      {"maxRadiusVariance", 0},
                      {"minRadius", 0},
                      {"rotatePerSecond", 0},
                      {"rotatePerSecondVariance", 0},
                      {"blendFuncSource", 770},
                      {"blendFuncDestination", 1}},
                     start, finish);
}
} // namespace

void makeBuiltin(Product& product, const fs::path& content) {
    // One set serves all layouts: the client stretches these pictures to the screen.
    const auto title = paintScene(Outline::load(content / "scenes/title.scene", "scenes/title.scene"), 1.5);
    const auto opening = [&](double logoWidth, double y) {
        const auto picture = drawn(1280, 800, 1.5, [&](Pen& pen) {
            pen.draw(title, 0, 0);
            pen.draw(burst(1000, 1.5, Colour(0xFF9AE0)), 140, y - 510, 0.8, CAIRO_OPERATOR_SCREEN);
            pen.drawCentred(logo(logoWidth, 1.5), 640, y);
        });
        return picture.jpeg(88);
    };
    product.builtin("splash.jpg", opening(820, 380));
    product.builtin("preloader.jpg", opening(700, 285)); // the logo stands where the first screen moves it
    for (auto name : {"preloader", "generic_popup", "video"}) {
        const auto file = fmt::format("timeline/{}.svg", name);
        product.builtin(fmt::format("{}.svg", name),
                        bytesOf(finishTimeline(readFile(content / file), file, content, 1.5)));
    }

    const auto texture = [&](const char* name, double size, auto&& draw) {
        product.builtin(fmt::format("particles/{}.png", name), drawn(size, size, 1, draw).webp());
    };
    texture("sparkle", 64, [](Pen& pen) {
        pen.cover(
            radial(32, 32, 30, {{0, Colour(1, 1, 1, 0.9)}, {0.2, Colour(1, 1, 1, 0.3)}, {1, Colour(1, 1, 1, 0)}}));
        glint(pen, 32, 32, 31, 0.07), pen.fill(white);
    });
    texture("lobby_button_particle_star", 64, [](Pen& pen) {
        pen.cover(radial(32, 32, 30, {{0, Colour(1, 1, 1, 0.6)}, {1, Colour(1, 1, 1, 0)}}));
        star(pen, 32, 33, 24, 11), pen.fill(white);
    });
    product.builtin("particles/symbol_sparkles.xml",
                    bytesOf(sparkling(70, 0.6, 38, Colour(0xFFF2B0), Colour(1, 0.62, 0.1, 0))));
    product.builtin("particles/lobby_button_particle_Vertical.xml",
                    bytesOf(sparkling(60, 0.6, 30, Colour(0xFFE9FF), Colour(1, 0.35, 0.8, 0))));
}

} // namespace zumo::packer
