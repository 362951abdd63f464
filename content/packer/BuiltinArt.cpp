/*
 * Makes the pictures and particle settings that belong to the whole product rather than to one
 * machine, and hands each to it as a builtin under a fixed name. The two opening pictures share
 * one painted title scene, and the timelines are read from the content folder and finished.
 * Particles come in two halves: white textures drawn here, and an XML text for each row of a
 * table, which carries the colours and the motion. The scales are fixed, 1.5 for pictures and 1
 * for textures, so nothing here asks the product for its scale.
 */
#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/Timeline.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
/// Small lights that leave an emitter, or begin anywhere in a field around it. Lengths are in units, times in seconds.
struct Sparks {
    // The table of effects fills these fields by position, so a new field belongs at the end, with
    // a default, or the numbers of the rows shift into the wrong places.
    int count;
    double life, size;
    Colour start, finish;
    // Rows that stop after the finish colour take these defaults and those below. The fireflies
    // give a negative fall, which is written as it stands for the y of gravity.
    double speed = 38, falls = 60;
    double wide = 3, tall = 3; ///< half the field
    double growth = 0.15;      ///< how large they are in the end
};

// Spreads are derived from the main values, so a row needs only the latter: a life of 0.6 gets a
// variance of 0.3, and a size of 38 one of 22.8 and, at a growth of 0.15, an end size of 5.7.
std::string sparkling(const Sparks& sparks) {
    const std::pair<const char*, double> numbers[] = {{"emitterType", 0},
                                                      {"maxParticles", sparks.count},
                                                      {"particleLifeSpan", sparks.life},
                                                      {"particleLifespanVariance", sparks.life * 0.5},
                                                      {"startParticleSize", sparks.size},
                                                      {"startParticleSizeVariance", sparks.size * 0.6},
                                                      {"finishParticleSize", sparks.size * sparks.growth},
                                                      {"FinishParticleSizeVariance", 0},
                                                      {"angle", 270},
                                                      {"angleVariance", 180},
                                                      {"rotationStart", 0},
                                                      {"rotationStartVariance", 180},
                                                      {"rotationEnd", 90},
                                                      {"rotationEndVariance", 180},
                                                      {"speed", sparks.speed},
                                                      {"speedVariance", sparks.speed * 0.9},
                                                      {"blendFuncSource", 770},
                                                      {"blendFuncDestination", 1}};
    std::string xml = "<particleEmitterConfig>\n";
    for (auto& [name, value] : numbers) xml += fmt::format("  <{} value=\"{}\"/>\n", name, value);
    // Adds to the text above by reference, so the order of the calls is the order of the elements.
    const auto colour = [&](const char* name, const Colour& c) {
        xml += fmt::format("  <{} red=\"{:.3f}\" green=\"{:.3f}\" blue=\"{:.3f}\" alpha=\"{:.3f}\"/>\n", name, c.r, c.g,
                           c.b, c.a);
    };
    // With no variance, the particles of an effect all run through the same two colours.
    colour("startColor", sparks.start), colour("startColorVariance", {0, 0, 0, 0});
    colour("finishColor", sparks.finish), colour("finishColorVariance", {0, 0, 0, 0});
    return xml + fmt::format("  <sourcePositionVariance x=\"{}\" y=\"{}\"/>\n  <gravity x=\"0\" y=\"{}\"/>\n"
                             "</particleEmitterConfig>\n",
                             sparks.wide, sparks.tall, sparks.falls);
}

// The key becomes the file name. Each finish colour has an alpha of 0, so that lights fade out
// instead of vanishing at the end of their life.
const std::pair<const char*, Sparks> effects[] = {
    {"symbol_sparkles", {70, 0.6, 38, Colour(0xFFF2B0), Colour(1, 0.62, 0.1, 0)}},
    {"lobby_button_particle_Vertical", {60, 0.6, 30, Colour(0xFFE9FF), Colour(1, 0.35, 0.8, 0)}},
    // crowns that win
    {"symbol_kings_sparkle", {16, 0.8, 46, Colour(0xFFE070), Colour(1, 0.4, 0.1, 0), 70, 90}},
    {"symbol_queens_sparkle", {22, 0.9, 42, Colour(0xFFC8FF), Colour(0.5, 0.4, 1, 0), 60, 20}},
    // fireflies along the edges of the screen, and the dust of fairies
    {"ff_env_base_h", {26, 6, 30, Colour(0xE8FF70), Colour(0.5, 1, 0.2, 0), 24, -2, 1000, 90, 0.7}},
    {"ff_env_base_v", {20, 6, 34, Colour(0xF4FF90), Colour(1, 0.8, 0.2, 0), 24, -3, 190, 520, 0.7}},
    {"ff_env_bonus_h", {60, 4, 26, Colour(0xC0E8FF), Colour(0.9, 0.3, 1, 0), 40, 16, 1000, 110, 0.9}},
    {"ff_env_bonus_v", {50, 4, 30, Colour(0xFFD0FF), Colour(0.3, 0.6, 1, 0), 40, 16, 200, 520, 0.9}},
    // the hem of a curtain, before free spins and after them
    {"ff_transition", {420, 1.1, 56, Colour(0xFFF0B0), Colour(0.7, 0.3, 1, 0), 90, 160, 1100, 8}},
    {"ff_transition_blue", {420, 1.1, 56, Colour(0xB0E4FF), Colour(0.1, 0.3, 1, 0), 90, 160, 1100, 8}},
};
} // namespace

void makeBuiltin(Product& product, const fs::path& content) {
    // One set serves all layouts: the client stretches these pictures to the screen.
    const auto title = paintScene(Outline::load(content / "scenes/title.scene", "scenes/title.scene"), 1.5);
    // Takes the width of the logo and the height of its middle. The burst is 1000 wide and starts
    // at 140, so its middle is at 640 like the logo's, and it moves with y, ten units above it. It
    // is screened over the scene before the logo goes on top.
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
    for (auto name : {"preloader", "generic_popup", "video", "tot_social_intro", "tot_social_timer"}) {
        const auto file = fmt::format("timeline/{}.svg", name);
        product.builtin(fmt::format("{}.svg", name),
                        bytesOf(finishTimeline(readFile(content / file), file, content, 1.5)));
    }

    // At a scale of 1 the size is also the number of pixels along a side.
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
    // The core stays white up to 0.16 of the radius, about 5 of 31 units, then drops quickly to a
    // faint halo that reaches nothing at the rim.
    texture("firefly", 64, [](Pen& pen) {
        pen.cover(
            radial(32, 32, 31, {{0, white}, {0.16, white}, {0.24, Colour(1, 1, 1, 0.4)}, {1, Colour(1, 1, 1, 0)}}));
    });
    for (auto& [name, sparks] : effects)
        product.builtin(fmt::format("particles/{}.xml", name), bytesOf(sparkling(sparks)));
}

} // namespace zumo::packer
