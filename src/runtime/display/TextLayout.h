#pragma once

#include "runtime/display/Geometry.h"

#include <string>
#include <string_view>
#include <vector>

typedef struct _cairo cairo_t;
typedef struct _cairo_pattern cairo_pattern_t;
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

/// What stands for a font of the game on this machine. A font that nobody knows becomes "Arial".
struct FontFace {
    std::string family;
    int weight = 400;
    double stretch = 1; ///< narrows or widens the letters
};
const FontFace& fontFace(std::string_view font, bool bold);

/// A text set in type, to be measured and to be drawn with Cairo. Both display trees use it. Emoji keep their colours.
/// The text is always plain: nothing in it is taken for markup.
///
/// Lines are equally high in every font, with the letters in the same place, so that a layout made for one font holds
/// for the next.
class TextLayout {
public:
    /// Lines are broken at `wrapWidth`; 0 breaks only where the text does.
    TextLayout(std::string_view text, const TextStyle& style, double wrapWidth = 0);
    ~TextLayout();
    TextLayout(const TextLayout&) = delete;
    TextLayout& operator=(const TextLayout&) = delete;

    /// The room that the lines are aligned in: the wrap width, or as wide as the longest line.
    double width() const { return _width; }
    double height() const { return _lines.size() * lineHeight(); }
    double lineHeight() const;
    /// What the letters of a line stand on, from above.
    double baseline(std::size_t line = 0) const;
    /// The box around the lines themselves, as high as they are all together.
    Rectangle bounds() const;
    /// The box around the ink, outline included.
    Rectangle ink() const;

    /// With the left upper corner of the room at the current origin.
    void draw(cairo_t* cairo) const { draw(cairo, _style.color); }
    void draw(cairo_t* cairo, Color color) const;
    /// The letters are filled with a gradient, say.
    void draw(cairo_t* cairo, cairo_pattern_t* letters) const;

    /// Where the caret stands before the letter at this byte.
    Rectangle caret(std::size_t byte) const;
    /// The byte at which the letter under this point begins.
    std::optional<std::size_t> letterAt(Point point) const;

    /// To make parts of the text look different. Positions are better asked for here.
    PangoLayout* pango() const { return _layout; }
    /// Needed after such a change.
    void measure();

    /// Whether the picture has colours of its own beside those of the style.
    bool hasEmoji() const;

private:
    struct Line {
        double x, width;
    };

    TextStyle _style;
    double _stretch;
    double _width = 0;
    PangoLayout* _layout;
    std::vector<Line> _lines;
};

/// The largest size, going down from the style's a point at a time, at which the text fits and all its words are whole;
/// never below 1.
double fittingTextSize(std::string_view text, TextStyle style, double width, double height, bool wrap = false);

} // namespace zumo
