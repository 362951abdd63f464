#pragma once

#include "runtime/display/Sprite.h"
#include "runtime/display/TextField.h"

namespace zumo {

/// A text that is never broken. It is shown smaller where it is too long for its box.
struct TextLine {
    Rectangle box;
    TextStyle style;
};
Ref<TextField> addLine(Sprite& to, const TextLine& line);

} // namespace zumo
