#pragma once

#include "runtime/display/Geometry.h"

#include <string>
#include <string_view>

typedef struct _cairo cairo_t;
typedef struct _PangoLayout PangoLayout;

namespace zumo {

enum class Align { start, center, end };

struct TextStyle {
    std::string font = "Arial"; ///< a name that the game uses; fontFamily() knows what stands for it here
    double size = 12;           ///< in units: the height of a line is a little more
    Color color = 0;
    bool bold = false;
    bool italic = false;
    bool underline = false;
    Align align = Align::center; ///< of the lines among themselves and in the box
    double letterSpacing = 0;
    double lineSpacing = 0;
    /// Drawn around the letters, below them.
    double outlineWidth = 0;
    Color outlineColor = 0;

    bool operator==(const TextStyle&) const = default;
};

/// The family that is installed for a font of the game; a font that nobody knows becomes "Arial".
struct FontFace {
    std::string family;
    int weight = 400;
    double stretch = 1; ///< narrows or widens the letters
};
const FontFace& fontFace(std::string_view font, bool bold);

/// A text set in type, to be measured and to be drawn with Cairo. Both display trees use it. Emoji keep their colours.
/// The text is always plain: nothing in it is taken for markup.
class TextLayout {
public:
    /// Lines are broken at `wrapWidth`; 0 breaks only where the text does.
    TextLayout(std::string_view text, const TextStyle& style, double wrapWidth = 0);
    ~TextLayout();
    TextLayout(const TextLayout&) = delete;
    TextLayout& operator=(const TextLayout&) = delete;

    /// The room that the lines take, from (0, 0). With a wrap width, lines are aligned in it.
    double width() const;
    double height() const;
    int lines() const;
    /// The box around the ink itself, outline included.
    Rectangle ink() const;

    /// With the left upper corner of the lines at the current origin.
    void draw(cairo_t* cairo) const;

    /// For carets, links and all that is not asked for here.
    PangoLayout* pango() const { return _layout; }

    /// Whether the picture has colours of its own beside those of the style.
    bool hasEmoji() const { return _emoji; }

private:
    TextStyle _style;
    double _stretch = 1;
    PangoLayout* _layout;
    bool _emoji = false;
};

/// The largest size, going down from the style's a point at a time, at which the text fits; never below 1.
double fittingTextSize(std::string_view text, TextStyle style, double width, double height, bool wrap = false);

} // namespace zumo
