#pragma once

#include "runtime/vector/Sprite.h"
#include "runtime/vector/TextField.h"
#include "slots/toolkit/VistrelButton.h"

namespace zumo {

/// What developers' panels are made of. They look like tools, in every game.
namespace debug {

/// Adds so much to red, green and blue.
Color changeShade(Color color, int difference);
/// On the GPU tree. It darkens while it is pressed.
Ref<VistrelButton> createButton(const std::string& text, Color color = 0xAAAAAA);

/// On the classic tree: a field to type into, what stands beside it, and a button.
Ref<vec::TextField> addInput(vec::Sprite& to, const Rectangle& box, double size, Align align = Align::start);
Ref<vec::TextField> addLabel(vec::Sprite& to, const Rectangle& box, double size, std::string text, Align align);
Ref<vec::Sprite> addButton(vec::Sprite& to, const Rectangle& box, std::string text, Object* owner,
                           std::function<void()> pressed);

} // namespace debug

} // namespace zumo
