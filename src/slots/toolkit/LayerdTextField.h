#pragma once

#include "runtime/display/TextField.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// The game's fonts, in the order in which settings number them.
enum class Font : unsigned {
    IMPACT,
    OZONE,
    EUROSTILE,
    HELVETICA,
    GODZILLA,
    FUTURA,
    SIGNPAINTER,
    FUTURACONDENSED,
    FUTURACONDENSEDBOLD,
    FUTURACONDENSEDEXTRABOLD,
    HELVETICACONDENSEDBOLD,
    SADDLEBB,
    IFC_LOS_BANDITOS,
    SCOREBOARD,
    DECODER,
    GOTHAMULTRA,
    ARIAL,
};

/// The name that a text style takes. Any other number than those above is Arial.
std::string fontName(Font font);
Ref<TextField> createTextField(Font font, double width, double height, std::string text, double fontSize = 12,
                               Color color = 0, bool bold = false);

/// A decorated label: the same text several times, one over the other. Every letter has one centre that all its layers
/// share, so that a layer may be larger, or moved, and still fit.
class LayerdTextField final : public VistrelSprite {
public:
    struct Layer {
        Font font;
        double fontSize = 12;
        Color color = 0;
        bool bold = false;
        Point offset = {};
    };

    /// Lines are broken at `width`. The first layer lies at the back.
    LayerdTextField(double width, std::vector<Layer> layers, double lineSpace = 0, double spaceWidth = 0);

    const std::string& text() const { return _text; }
    /// A word of its own that reads "\n", a backslash and the letter, begins a new line.
    void setText(std::string text);
    Align align() const { return _align; }
    void setAlign(Align align);

private:
    /// A word, or a gap between words.
    struct Entry {
        Ref<Sprite> letters;
        double width;
        double height;
    };
    Entry makeWord(std::string_view word) const;
    void addLine(std::span<Entry> entries, int index);

    double _width;
    std::vector<Layer> _layers;
    double _lineHeight = 0;
    double _spaceWidth;
    std::string _text;
    Align _align = Align::center;
};

} // namespace zumo
