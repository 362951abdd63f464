#pragma once

#include "runtime/display/Image.h"
#include "runtime/display/TextLayout.h"

namespace zumo {

/// A text in a box. It is painted when it is first seen and again when it has changed.
class TextField : public DisplayObject {
public:
    TextField(double width, double height, std::string text = "", TextStyle style = {});

    const std::string& text() const { return _text; }
    void setText(std::string text);

    const TextStyle& style() const { return _style; }
    void setStyle(TextStyle style);
    Color color() const { return _style.color; }
    void setColor(Color color);
    double fontSize() const { return _style.size; }
    void setFontSize(double size);
    void setAlign(Align horizontal, Align vertical);
    void setBold(bool bold);
    void setFont(std::string font);

    /// Whether long lines are broken at the box's width. On at first.
    void setWrap(bool wrap);
    /// Shows the text smaller, as far as it must to fit into the box.
    void setAutoFit(bool fit);
    /// A thin line around the box.
    void setBorder(bool border) { _border = border; }

    /// The box that the text is placed in.
    const Rectangle& box() const { return _box; }
    /// The box around the lines of text, in the field's coordinates.
    Rectangle textBounds() const;

    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;

protected:
    std::optional<Rectangle> ownBounds() const override { return _box; }

private:
    struct Placed {
        Rectangle bounds;
        Rectangle ink;
        Point origin;
        double size;
    };
    void changed();
    const Placed& placed() const;
    void paint(double density);
    bool fits(double scale);

    std::string _text;
    TextStyle _style;
    Rectangle _box;
    Align _vertical = Align::center;
    bool _wrap = true;
    bool _autoFit = false;
    bool _border = false;
    mutable std::optional<Placed> _placed;
    Ref<Texture> _picture;
    Rectangle _pictureBox;
    double _density = 0; ///< of the picture; 0 when there is none yet
    double _lastScale = 0;
    bool _tinted = false; ///< the picture is white and takes its colour when drawn
};

} // namespace zumo
