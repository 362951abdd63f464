#pragma once

#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// A number drawn with the game's own digits, centred on its place.
///
/// The textures are, in this order: 1 to 9, 0, and then whatever else the character map names. A value may be tweened:
/// it is shown rounded, and its digits are used again.
class DigitalNumberSprite : public VistrelSprite {
public:
    /// Which texture a character is, from 0. A character that is no digit and not listed looks like 0.
    using CharMap = std::map<char, std::size_t>;

    explicit DigitalNumberSprite(std::vector<Ref<Texture>> textures, CharMap characters = defaultCharacters());

    const std::string& text() const { return _text; }
    void setText(std::string text);
    double value() const { return _value; }
    void setValue(double value);

    /// Values are shown as 12,000 instead of 12000, if there is a texture for that.
    void setGrouped(bool grouped) { _isGrouped = grouped; }

    /// Shorter texts get zeros in front.
    void setMinNumOfDigits(std::size_t digits);
    /// More room after each character; below 0 they overlap.
    void setOffset(double offset);

private:
    static CharMap defaultCharacters() { return {{'.', 10}, {',', 10}, {'x', 11}, {'K', 12}, {'M', 13}}; }
    const Ref<Texture>& glyph(char character) const;
    bool has(char character) const;
    void show();

    std::vector<Ref<Texture>> _textures;
    CharMap _characters;
    std::string _text;
    double _value = 0;
    double _offset = 0;
    std::size_t _minNumOfDigits = 0;
    bool _isGrouped = false;
};

/// The same, for numbers that count up.
using VistrelNumberSpriteSheet = DigitalNumberSprite;

} // namespace zumo
