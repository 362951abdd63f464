/*
 * Draws paylines as sprites and keeps them by number. A request hides every line drawn so far,
 * then shows those asked for, building a sprite from the machine's record when a number first
 * turns up. Each sprite is a dark stroke beneath a coloured one, with marker pictures at its two
 * ends where the art has them.
 */
#include "slots/reels/PaylinesView.h"

#include <cairo.h>

namespace zumo {

SlotMachinePaylinesView::SlotMachinePaylinesView(Ref<MachineVO> machine, Ref<MachineArt> art)
    : _machine(std::move(machine)), _art(std::move(art)) {
    setTouchable(false);
}

void SlotMachinePaylinesView::showPaylines(const std::vector<int>& numbers) {
    for (auto& [number, line] : _lines) line->setVisible(false);
    for (int number : numbers) {
        auto* payline = _machine->payline(number);
        // Passing over it before _lines is touched keeps null sprites out of the map, which the
        // loop above would dereference on the next call.
        if (!payline || payline->points.empty()) continue;
        auto& line = _lines[number];
        if (!line) {
            line = drawn(*payline);
            addChild(line);
        }
        line->setVisible(true);
    }
}

Ref<Sprite> SlotMachinePaylinesView::drawn(const PaylineVO& payline) const {
    auto line = make<Sprite>();
    auto& points = payline.points;
    auto stroke = [&](double thickness, Color color) {
        // A pixel of air on either side keeps slanted edges smooth.
        auto bar = Texture::painted(4, thickness + 2, 2, [&](cairo_t* pen) {
            cairo_set_source_rgb(pen, 1, 1, 1);
            cairo_rectangle(pen, 0, 1, 4, thickness);
            cairo_fill(pen);
        });
        auto joint = Texture::disc(0xFFFFFF, thickness, 2);
        for (std::size_t i = 0; i + 1 < points.size(); ++i) {
            Point way = points[i + 1] - points[i];
            auto segment = line->add<Image>(bar);
            segment->setSize(way.length(), bar->height());
            segment->setPivot(0, bar->height() / 2);
            segment->setPosition(points[i]);
            segment->setRotation(std::atan2(way.y, way.x));
            segment->setColor(color);
            // Three points give two bars and one disc, on the point they share, where bars meeting
            // at an angle would leave a notch.
            if (i == 0) continue;
            auto dot = line->add<Image>(joint);
            dot->setPosition(points[i] - Point{thickness / 2, thickness / 2});
            dot->setColor(color);
        }
    };
    // Added first, so it lies beneath: for a thickness of 8 it is 13 wide and shows 2.5 on either
    // side as an outline.
    stroke(_machine->paylineThickness + 5, 0x1A0D26);
    stroke(_machine->paylineThickness, payline.color);

    auto marker = [&](const char* name, Point at) {
        auto texture = _art->texture(fmt::format("{}{}", name, payline.id));
        if (!texture) return;
        auto image = line->add<Image>(texture);
        image->setPosition(at - Point{texture->width() / 2, texture->height() / 2});
    };
    marker("pip_", payline.leftToRight ? points.front() : points.back());
    marker("terminator_", payline.leftToRight ? points.back() : points.front());
    return line;
}

} // namespace zumo
