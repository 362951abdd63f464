#pragma once

#include "runtime/display/TextLayout.h"
#include "runtime/vector/DisplayObject.h"
#include "runtime/vector/RichText.h"

namespace zumo::vec {

/// A link in a text was pressed.
class LinkEvent final : public Event {
public:
    LinkEvent(EventType type, std::string link) : Event(type, true), link(std::move(link)) {}
    std::string link;
};

/// A text in a box whose left upper corner is the field's place. It lets the pointer through, unless it can be edited
/// or has links.
class TextField final : public DisplayObject {
public:
    static constexpr EventType CHANGE{"change"}; ///< the player typed
    static constexpr EventType FOCUS_IN{"focusIn"};
    static constexpr EventType FOCUS_OUT{"focusOut"};
    static constexpr EventType LINK{"link"}; ///< a LinkEvent

    explicit TextField(double width = 100, double height = 100, std::string text = "", TextStyle style = {});
    ~TextField() override;

    const std::string& text() const { return _content.text; }
    void setText(std::string text) { setContent({std::move(text), {}}); }
    void setHtml(std::string_view html) { setContent(RichText::fromHtml(html)); }
    void setContent(RichText content);

    const TextStyle& style() const { return _style; }
    void setStyle(TextStyle style);
    Color color() const { return _style.color; }
    void setColor(Color color);
    double fontSize() const { return _style.size; }
    void setFontSize(double size);
    void setBold(bool bold);
    /// Colours the letters from above to below: places from 0 to 1, and their colours. Emoji keep theirs.
    using Gradient = std::vector<std::pair<double, Color>>;
    void setGradient(Gradient gradient);
    /// Across the box and down the box.
    void setAlign(Align horizontal, Align vertical);
    Align vertical() const { return _vertical; }

    /// The box takes the size of the text. What stays in place is the left edge, the middle or the right edge.
    void setAutoSize(std::optional<Align> fixed);
    /// Long lines are broken at the box's width.
    void setWrap(bool wrap);
    /// The text is shown smaller, as far as it must to fit into the box.
    void setFit(bool fit);
    /// Here they change the box, not the scale.
    void setWidth(double width) override;
    void setHeight(double height) override;

    /// What the text itself takes.
    double textWidth() const;
    double textHeight() const;

    /// Lets the player type, so many letters at most; 0 ends it.
    void setInput(int longest);
    bool isInput() const { return _longest > 0; }
    /// What is typed next takes the place of it all.
    void selectAll();

    bool covers(Point local) const override { return _box.contains(local); }

protected:
    friend class Stage;
    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;
    void paint(cairo_t* cairo) const override;
    void addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const override;
    Rectangle inkBounds() const override;
    void enterFrame(FrameEvent& event) override;
    bool wantsHand() const override;

private:
    void restyled();
    const TextLayout& layout() const;
    Point origin() const;

    void focused(bool focused);
    void pressed(Point local);
    void typed(std::string_view text);
    void edit(std::string text, std::size_t caret);
    void key(int code);

    RichText _content;
    TextStyle _style;
    Gradient _gradient;
    Rectangle _box;
    Align _vertical = Align::start;
    std::optional<Align> _autoSize;
    bool _wrap = false;
    bool _fit = false;
    bool _focused = false;
    int _longest = 0;
    std::size_t _caret = 0;
    bool _isSelected = false; ///< all of it
    double _blink = 0;        ///< seconds since the caret was lit
    mutable std::unique_ptr<TextLayout> _layout;
};

} // namespace zumo::vec
