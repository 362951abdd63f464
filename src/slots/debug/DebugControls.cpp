/*
 * Builds the simple controls of the debug panels. The add functions put their control into the
 * given parent at the box's corner and return it, while createButton() leaves adding its button to
 * the caller.
 */
#include "slots/debug/DebugControls.h"

#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"

namespace zumo::debug {

// The top byte stays as it is, and each of the other three is shifted and clamped by itself, so
// none spills into its neighbour: 0xFFD01005 with -20 becomes 0xFFBC0000.
Color changeShade(Color color, int difference) {
    Color shade = color & 0xFF000000;
    for (int bits : {0, 8, 16})
        shade |= static_cast<Color>(std::clamp(static_cast<int>(color >> bits & 0xFF) + difference, 0, 255)) << bits;
    return shade;
}

Ref<VistrelButton> createButton(const std::string& text, Color color) {
    // Grows with the text but never below 100: 15 bytes still give 100, 20 give 130.
    const double width = std::max(100.0, 6.0 * static_cast<double>(text.size()) + 10), height = 30;
    return make<VistrelButton>(Texture::filled(color, width, height), text,
                               Texture::filled(changeShade(color, -20), width, height));
}

Ref<vec::TextField> addInput(vec::Sprite& to, const Rectangle& box, double size, Align align) {
    constexpr int longest = 80;
    auto field = make<vec::TextField>(box.width, box.height, "", TextStyle{.size = size, .align = align});
    field->setPosition(box.x, box.y);
    field->setInput(longest);
    // The white ground goes in before the field, or it would cover the text.
    to.add<vec::Sprite>()->add<vec::Shape>(box, 0xFFFFFF);
    to.addChild(field);
    return field;
}

Ref<vec::TextField> addLabel(vec::Sprite& to, const Rectangle& box, double size, std::string text, Align align) {
    auto field = to.add<vec::TextField>(box.width, box.height, std::move(text),
                                        TextStyle{.size = size, .color = 0xFFFFFF, .align = align});
    field->setPosition(box.x, box.y);
    return field;
}

Ref<vec::Sprite> addButton(vec::Sprite& to, const Rectangle& box, std::string text, Object* owner,
                           std::function<void()> pressed) {
    auto button = to.add<vec::Sprite>();
    button->setPosition(box.x, box.y);
    // Drawn from 0,0 because the button itself already stands at the box's position.
    button->add<vec::Shape>()->addRectangle({0, 0, box.width, box.height}, 0xD4D4D4, 1, box.height / 4);
    auto label = button->add<vec::TextField>(box.width, box.height, std::move(text),
                                             TextStyle{.size = box.height / 2, .bold = true});
    label->setAlign(Align::center, Align::center);
    button->setButtonMode(true);
    // Clicks on the label then count as clicks on the button.
    button->setMouseChildren(false);
    button->addListener(vec::MouseEvent::CLICK, owner, [pressed = std::move(pressed)](Event&) { pressed(); });
    return button;
}

} // namespace zumo::debug
