/*
 * Paints one JPEG of 600 by 315 for each kind of story in the feed, all on the same ground with
 * the same logo, and differing in emoji and light.
 */
#include "content/packer/Art.h"
#include "content/packer/paint/Effects.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

void makeFeed(Product& product) {
    const struct {
        const char *name, *emoji;
        Colour light;
    } stories[] = {{"levelup", "⭐", Colour(0xFFC24A)},    {"unlock", "🎰", Colour(0x7AC8FF)},
                   {"bonus", "🎁", Colour(0xFF7AD0)},      {"freeplay", "🍀", Colour(0x6AE08A)},
                   {"tournament", "🏆", Colour(0xFFD84A)}, {"gift", "💰", Colour(0xFFC24A)}};
    for (auto& [name, what, light] : stories)
        product.file(fmt::format("feed/{}.jpg", name),
                     drawn(600, 315, 1, [&, what = what, light = light](Pen& pen) {
                         // Covers the whole picture first, since JPEG has no transparency.
                         pen.cover(linear(0, 0, 0, 315, {{0, Colour(0x5A2496)}, {1, Colour(0x1A0636)}}));
                         pen.drawCentred(burst(560, 1, light, 18), 175, 158, 0.8);
                         pen.drawCentred(rounded(emoji(what, 190, 1, 4), 12, 0.5), 175, 158);
                         pen.drawCentred(logo(230, 1), 440, 158);
                     }).jpeg());
}

} // namespace zumo::packer
