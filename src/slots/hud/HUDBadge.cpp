/*
 * Draws a count on a red disc with a black rim and hides itself at zero or below. postConstruct
 * has to run before show, which writes into its text.
 */
#include "slots/hud/HUDBadge.h"

#include "runtime/display/Image.h"
#include "slots/toolkit/TextLine.h"

namespace zumo {

void HUDBadge::postConstruct() {
    constexpr double sharpness = 2; // pixels a unit, for the largest layout
    setTouchable(false);
    const double width = 2 * _size.disc;
    // For a radius of 10 the discs are 22 and 20 wide, leaving a rim of 1.
    add<Image>(Texture::disc(0, width + 2, sharpness));
    auto disc = add<Image>(Texture::disc(0xFF0000, width, sharpness));
    disc->setPosition(1, 1);
    _count = addLine(*this, {{(width + 2 - _size.width) / 2 - _size.shift, (width + 2 - _size.height) / 2, _size.width,
                              _size.height},
                             {.font = "Helvetica", .size = _size.letters, .color = 0xFFFFFF, .bold = true}});
    show(0);
}

void HUDBadge::show(std::int64_t count) {
    setVisible(count > 0);
    _count->setText(std::to_string(count));
}

} // namespace zumo
