#include "slots/shell/BuiltinArt.h"

#include "runtime/vector/Shape.h"
#include "slots/shell/Layout.h"

namespace zumo {

Ref<vec::Clip> BuiltinArt::create(std::string_view name) {
    auto file = fmt::format("builtin/{}.svg", name);
    auto art = vec::Art::read(folders->application.read(file).value_or(""), file);
    auto clip = art->create();
    auto size = SlotViewConfig::board();
    // Stars and light may lie beyond the drawing board: it is the board that fills the screen, and not the bars beside.
    clip->setMask(make<vec::Shape>(Rectangle{0, 0, art->width(), art->height()}));
    clip->setScaleX(size.x / art->width());
    clip->setScaleY(size.y / art->height());
    return clip;
}

} // namespace zumo
