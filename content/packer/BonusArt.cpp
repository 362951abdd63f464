#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/SymbolArt.h"
#include "content/packer/Timeline.h"
#include "content/packer/paint/Effects.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr std::string_view look =
    R"svg(text-anchor="middle" dominant-baseline="middle" font-family="FuturaCondensedExtraBold")svg";

std::string line(double y, double size, std::string_view colour, std::string_view text) {
    return fmt::format(
        R"svg(<text x="640" y="{}" {} font-size="{}" fill="{}" data-width="620" data-fit="true">{}</text>)svg", y, look,
        size, colour, text);
}

/// A number that the game writes, in a glow that turns.
std::string figure(std::string_view name, double y, double size) {
    return fmt::format(
        R"svg(<g data-frames="900" data-play="loop" transform="translate(640 {0})" data-move="1 rotation=0; 900 rotation=360"><paint what="burst 520 #ffd97a"/></g><text data-name="{1}" x="640" y="{0}" {2} font-size="{3}" fill="#fff4b0" stroke="#6a2a00" stroke-width="8" data-width="600" data-fit="true">0</text>)svg",
        y, name, look, size);
}

std::string board(std::string_view name, std::string_view title, std::string_view inside) {
    return fmt::format(
        R"svg(<g data-name="{}"><paint what="board 820 600" x="640" y="410"/><paint what="banner 640 112 #d8264f {}" x="640" y="126"/>{}</g>)svg",
        name, title, inside);
}

std::string popups(const Bonus& bonus, const std::string& emblem) {
    const auto intro =
        fmt::format(R"svg(<paint what="picture {}" x="640" y="262"/>)svg", emblem) +
        figure("numberFreeSpins", 430, 150) + line(524, 40, "#ffffff", "FREE SPINS") +
        line(572, 24, "#e8d8ff", bonus.description) +
        R"svg(<button name="start_btn" x="640" y="644" width="300" height="88" fill="#2fb344">START</button>)svg";
    const auto won =
        std::string(R"svg(<g data-name="txtContainer"><g data-frame="1">)svg") +
        line(236, 44, "#ffffff", "YOU HAVE WON") + R"svg(</g><g data-frame="2">)svg" +
        line(236, 44, "#ffffff", "NOTHING THIS TIME") + "</g></g>" + figure("winnings_txt", 400, 130) +
        R"svg(<button name="back_btn" x="640" y="620" width="300" height="88" fill="#2fb344">COLLECT</button>)svg";
    return R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1280 800">)svg" +
           board("Bonus_Intro", bonus.name, intro) + board(bonus.summary, bonus.name, won) + "</svg>";
}

/// The place of the reels in another light.
Picture atNight(const Picture& stage, const Colour& light, double s) {
    return drawn(1280, 800, s, [&](Pen& pen) {
        pen.draw(stage, 0, 0);
        pen.cover(Colour(0x1A0A50).alpha(0.45));
        pen.draw(burst(1500, s, light, 20), -110, -350, 0.55, CAIRO_OPERATOR_SCREEN);
    });
}

/// Behind the three numbers of free spins.
Picture consoleStrip(double s) {
    return drawn(1280, 134, s, [&](Pen& pen) {
        pen.cover(linear(0, 0, 0, 134, {{0, Colour(0x5A1A9A)}, {0.08, Colour(0x3A0F70)}, {1, Colour(0x1A0640)}}));
        const struct {
            double x, width;
            const char* label;
        } places[] = {{245, 230, "FREE SPINS"}, {640, 460, "WON SO FAR"}, {1035, 300, " "}};
        for (auto& [x, width, label] : places) {
            plate(pen, x - width / 2, 42, width, 80, {}, s);
            pen.drawCentred(tinted(lettering(label, fonts::narrow.sized(26), s, 4), Colour(0xFFD84A)), x, 24);
        }
    });
}

/// What free-spin meters collect, and the meter itself.
void addMeter(Sheet& sheet, const Machine& machine, double s) {
    const auto collected = std::ranges::find(machine.symbols, machine.rules["collects"].asText(), &Symbol::name);
    if (collected == machine.symbols.end()) return;
    sheet.animation("bone", {paintSymbol(*collected, 100, s)});
    sheet.animation(
        "room_meter", {drawn(164, 250, s, [&](Pen& pen) {
            plate(pen, 4, 34, 156, 212, {.top = Colour(0x5A1A9A), .bottom = Colour(0x1A0640), .radius = 26}, s);
            plate(pen, 22, 152, 120, 70, {}, s);
            pen.draw(burst(150, s, Colour(0xFFD97A), 14), 7, 12, 0.7, CAIRO_OPERATOR_SCREEN);
            pen.drawCentred(paintSymbol(*collected, 118, s), 82, 80);
            pen.drawCentred(tinted(lettering("FREE SPINS", fonts::narrow.sized(22), s, 4), Colour(0xFFD84A)), 82, 233);
        })});
}
} // namespace

void makeBonusArt(Product& product, const Machine& machine, const fs::path& content, const Picture& stage) {
    if (machine.bonuses.empty()) return;
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key;
    const auto* emblem = machine.symbol(Symbol::Type::bonus);
    if (!emblem) emblem = machine.symbol(Symbol::Type::wild);
    Pictures pictures{{emblem->name, paintSymbol(*emblem, 190, s)}};
    for (auto& bonus : machine.bonuses)
        product.asset(fmt::format("{}_bonus_{}", machine.id, bonus.id),
                      fmt::format("{}/bonus_{}.svg", folder, bonus.id), "swf", Priority::onDemand,
                      bytesOf(resized(finishTimeline(popups(bonus, emblem->name), "the bonus games of " + machine.name,
                                                     content, s, pictures),
                                      s)));

    Sheet sheet(machine.id + "_bonus", Priority::onDemand);
    const auto night = atNight(stage, Colour(0xFFC24A), s);
    leaveBackground(sheet, "bonus_room_bg", night);
    sheet.animation("bonus_spin_bg", {consoleStrip(s)});
    addMeter(sheet, machine, s);
    for (auto& bonus : machine.bonuses) {
        if (!bonus.thing) continue;
        Symbol thing;
        thing.name = bonus.name;
        thing.look = bonus.thing;
        sheet.animation("bonus_thing_" + bonus.id, {paintSymbol(thing, 190, s)});
    }
    if (auto* place = machine.theme->find("place"))
        product.asset(machine.id + "_place", folder + "/place.jpg", "image", Priority::onDemand,
                      paintScene(*place, s).jpeg());
    sheet.leaveIn(product, folder);
}

} // namespace zumo::packer
