/*
 * Shows a text as a row of images, one for each character, centred on the sprite's origin. A value
 * is rounded and formatted, then takes the same way as a text through setText() to show(). That
 * method matches the number of children to the text and places them all anew, with glyph()
 * choosing the textures.
 */
#include "slots/toolkit/DigitalNumberSprite.h"

#include "slots/core/Formats.h"

namespace zumo {

DigitalNumberSprite::DigitalNumberSprite(std::vector<Ref<Texture>> textures, CharMap characters)
    : _textures(std::move(textures)), _characters(std::move(characters)) {
    // glyph() falls back to index 9 without another check, so that texture has to exist.
    if (_textures.size() < 10) throw std::invalid_argument("a number needs its ten digits");
}

void DigitalNumberSprite::setText(std::string text) {
    if (cleaned()) return;
    _text = std::move(text);
    show();
}

void DigitalNumberSprite::setValue(double value) {
    // Halves go up: 2.5 becomes 3, and -2.5 becomes -2.
    _value = std::floor(value + 0.5);
    setText(_isGrouped && has(',') ? formatUint(static_cast<std::int64_t>(_value)) : fmt::format("{:.0f}", _value));
}

void DigitalNumberSprite::setMinNumOfDigits(std::size_t digits) {
    _minNumOfDigits = digits;
    if (!_text.empty()) show();
}

void DigitalNumberSprite::setOffset(double offset) {
    _offset = offset;
    if (!_text.empty()) show();
}

bool DigitalNumberSprite::has(char character) const {
    auto found = _characters.find(character);
    // Being listed is not enough. By default ',' is texture 10, so with just ten textures values
    // stay ungrouped.
    return found != _characters.end() && found->second < _textures.size();
}

const Ref<Texture>& DigitalNumberSprite::glyph(char character) const {
    // The digits 1 to 9 lie at 0 to 8, so '7' is 6 and '0' comes last.
    constexpr std::size_t zero = 9;
    std::size_t index = zero;
    if (character >= '1' && character <= '9')
        index = static_cast<std::size_t>(character - '1');
    else if (auto found = _characters.find(character); found != _characters.end())
        index = found->second;
    return _textures[index < _textures.size() ? index : zero];
}

void DigitalNumberSprite::show() {
    std::string shown = _text;
    // Every character counts, separators too: "1,234" with a minimum of 7 becomes "001,234".
    if (shown.size() < _minNumOfDigits) shown.insert(0, _minNumOfDigits - shown.size(), '0');
    while (children().size() > shown.size()) removeChild(children().back().get());
    while (children().size() < shown.size()) add<Image>(_textures.front());

    double x = 0;
    for (std::size_t i = 0; i < shown.size(); ++i) {
        auto& image = static_cast<Image&>(*children()[i]);
        image.setTexture(glyph(shown[i]));
        image.fitTexture();
        image.setPosition(x, -std::floor(image.size().height / 2));
        x += image.size().width + _offset;
    }
    // The last character has added an offset that nothing follows, so it is taken off. Two glyphs
    // 20 wide with offset 2 give x = 44 and middle = 21.
    double middle = std::floor((x - _offset) / 2);
    for (auto& child : children()) child->setX(child->x() - middle);
}

} // namespace zumo
