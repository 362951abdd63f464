/*
 * Turns font numbers into names, makes single text fields, and builds labels whose letters are
 * stacked in layers. setText() discards the old lines, splits the text at spaces and gathers
 * entries until a line is full. makeWord() builds the letters of a word, and addLine() trims,
 * aligns and places a finished line. A change of text or alignment lays out the whole label again.
 */
#include "slots/toolkit/LayerdTextField.h"

namespace zumo {

std::string fontName(Font font) {
    static constexpr std::string_view names[] = {
        "Impact",
        "Ozone",
        "Eurostile",
        "Helvetica",
        "Godzilla",
        "Futura",
        "SignPainter",
        "Futura Condensed Extra Bold",
        "Futura Condensed Bold",
        "Futura Condensed Extra Bold",
        "Helvetica Condensed Bold",
        "SaddleBB",
        "IFC Los Banditos",
        "Scoreboard",
        "Decoder",
        "Gotham Ultra",
    };
    // The table is read by the number of the enumeration, so both must keep the same order. ARIAL
    // is 16, just past the last entry, and takes the fallback; a negative number becomes a huge
    // one and does so too.
    auto index = static_cast<unsigned>(font);
    return std::string(index < std::size(names) ? names[index] : "Arial");
}

Ref<TextField> createTextField(Font font, double width, double height, std::string text, double fontSize, Color color,
                               bool bold) {
    TextStyle style;
    style.font = fontName(font);
    style.size = fontSize;
    style.color = color;
    style.bold = bold;
    return make<TextField>(width, height, std::move(text), style);
}

LayerdTextField::LayerdTextField(double width, std::vector<Layer> layers, double lineSpace, double spaceWidth)
    : _width(width), _layers(std::move(layers)) {
    for (auto& layer : _layers) _lineHeight = std::max(_lineHeight, layer.fontSize);
    // Without a width of its own, a space is a quarter of the largest font size, so 30 gives 7.
    // This has to come before lineSpace is added.
    _spaceWidth = spaceWidth > 0 ? spaceWidth : std::floor(_lineHeight / 4);
    _lineHeight += lineSpace;
}

void LayerdTextField::setAlign(Align align) {
    _align = align;
    // The parameter is a copy, so _text can be moved into from it without harm.
    setText(_text);
}

void LayerdTextField::setText(std::string text) {
    if (cleaned()) return;
    _text = std::move(text);
    removeChildren();

    std::vector<Entry> line;
    double width = 0;
    int lines = 0;
    auto breakLine = [&] {
        // The line number goes up even when there are no entries, so two breaks in a row leave an
        // empty line.
        addLine(line, lines++);
        line.clear();
        width = 0;
    };
    for (std::string_view rest = _text; !rest.empty();) {
        // find() gives 0 at a space, and the minimum of 1 makes that space a token of its own. "a
        // b" becomes "a", two gaps and "b".
        auto length = std::max<std::size_t>(1, std::min(rest.find(' '), rest.size()));
        auto token = rest.substr(0, length);
        rest.remove_prefix(length);
        if (token == "\\n") {
            breakLine();
            continue;
        }
        bool gap = token == " ";
        Entry entry = gap ? Entry{nullptr, _spaceWidth, 0} : makeWord(token);
        // The break comes before the entry that does not fit. Words are not cut, so one that is
        // wider than _width sticks out.
        if (width + entry.width > _width) breakLine();
        // A gap at the break is not drawn, but the new line is as much shorter.
        width = std::trunc(width + entry.width);
        line.push_back(std::move(entry));
    }
    // The loop leaves the last line open, and it is placed here.
    breakLine();
}

LayerdTextField::Entry LayerdTextField::makeWord(std::string_view word) const {
    Entry entry{make<Sprite>(), 0, 0};
    while (!word.empty()) {
        // A letter may take several bytes in UTF-8, where each byte after the first has the form
        // 10xxxxxx. "é" is the two bytes C3 A9 and must stay in one piece.
        std::size_t length = 1;
        while (length < word.size() && (word[length] & 0xC0) == 0x80) ++length;
        std::string letter(word.substr(0, length));
        word.remove_prefix(length);

        std::vector<Ref<TextField>> fields;
        double width = 0;
        for (auto& layer : _layers) {
            double room = 2 * layer.fontSize;
            auto& field = fields.emplace_back(
                createTextField(layer.font, room, room, letter, layer.fontSize, layer.color, layer.bold));
            TextLayout layout(letter, field->style());
            // The widest layer decides how much room the letter takes, and the height comes from
            // that same layer.
            if (std::trunc(layout.width()) > width) {
                width = std::trunc(layout.width());
                entry.height = layout.height();
            }
        }
        for (std::size_t i = 0; i < fields.size(); ++i) {
            // The pivot is the middle of the square field: font size 30 makes a field of 60 by 60
            // with its pivot at 30, 30. Layers of different sizes thus share one centre, and an
            // offset moves a layer without widening the word.
            fields[i]->setPivot(_layers[i].fontSize, _layers[i].fontSize);
            fields[i]->setPosition(Point{entry.width + width / 2, entry.height / 2} + _layers[i].offset);
            entry.letters->addChild(fields[i]);
        }
        entry.width += width;
    }
    return entry;
}

// Gaps are the entries without letters. They are dropped at both ends first, so that they do not
// push the line off its alignment.
void LayerdTextField::addLine(std::span<Entry> entries, int index) {
    while (!entries.empty() && !entries.front().letters) entries = entries.subspan(1);
    while (!entries.empty() && !entries.back().letters) entries = entries.first(entries.size() - 1);
    auto line = add<Sprite>();
    double width = 0, height = 0;
    for (auto& entry : entries) {
        if (entry.letters) {
            entry.letters->setX(width);
            line->addChild(entry.letters);
            height = entry.height;
        }
        width += entry.width;
    }
    // With 99 left over, the line starts at 0, 49 or 99 for start, center and end. A line that is
    // too wide makes this negative, and center then lets it stick out on both sides.
    double free = _width - width;
    line->setPosition(_align == Align::start ? 0
                      : _align == Align::end ? free
                                             : std::floor(free / 2),
                      index * _lineHeight + std::floor(height / 2));
}

} // namespace zumo
