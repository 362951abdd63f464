/*
 * Makes an empty text field from a box and a style; the caller puts the text in.
 */
#include "slots/toolkit/TextLine.h"

namespace zumo {

Ref<TextField> addLine(Sprite& to, const TextLine& line) {
    auto field = to.add<TextField>(line.box.width, line.box.height, "", line.style);
    field->setPosition(line.box.x, line.box.y);
    field->setWrap(false);
    field->setAutoFit(true);
    return field;
}

} // namespace zumo
