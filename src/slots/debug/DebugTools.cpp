/*
 * Keeps the latest log lines and shows them, with facts about the game, on a panel that one key
 * slides in and out. DebugTools owns the log tail and the view, and gives each page a function
 * that produces its text when the page is built. The view itself carries the background and the
 * tabs, while the input line lies in a separate overlay and has to be scaled, shown, removed and
 * cleaned up by hand. What is typed there comes back as TYPED events and is written to the log.
 */
#include "slots/debug/DebugTools.h"

#include "runtime/motion/Tween.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"
#include "slots/debug/DebugControls.h"
#include "slots/shell/PanContainer.h"
#include "slots/shell/SlotViewConfig.h"

#include <fmt/ranges.h>

namespace zumo {

namespace {
constexpr const char* sampleText = "Sample Text";
constexpr double slideInDuration = 0.4;
constexpr Color grey = 0xAAAAAA;
/// In units of 1280 x 800, as all that lies in it.
constexpr Rectangle panel{0, 40, 1216, 720};
// The length is counted in bytes, not in letters.
constexpr std::size_t linesKept = 100, longestLine = 160;

/// The last lines are seen first.
class TextPage final : public TabItemContentViewBase {
public:
    TextPage(const Rectangle& place, std::string text) : _place(place), _text(std::move(text)) {}

    void postConstruct() override {
        const TextStyle style{.size = 15, .color = 0xFFFFFF, .align = Align::start};
        // The text is measured with the same style first, so the field is as tall as all its lines
        // and the pan container can scroll over them.
        auto text = make<TextField>(_place.width, TextLayout(_text, style).height(), _text, style);
        text->setWrap(false);
        const Rectangle window{0, 0, _place.width, _place.height};
        auto pan = make<PanContainer>(window);
        pan->setPosition(_place.x, _place.y);
        pan->setClipRect(window);
        pan->horizontalScrollLocked = true;
        pan->addContent(text);
        pan->move(-1, false);
        addChild(pan);
    }

private:
    const Rectangle _place;
    const std::string _text;
};

class PageTab final : public TabItemBase {
public:
    PageTab(std::string title, const Rectangle& page, std::function<std::string()> text)
        : TabItemBase(std::move(title)), _page(page), _text(std::move(text)) {}

    // Calls the text function anew for each view, so a page is a snapshot: new log lines don't
    // appear on one that is already open.
    Ref<TabItemContentViewBase> getView() override { return make<TextPage>(_page, _text()); }

private:
    void createButton() override {
        auto key = debug::createButton(id);
        key->addListener(Button::TRIGGERED, this, &PageTab::dispatchTabClick);
        button = key;
        selectionIndicator = make<Sprite>();
        selectionIndicator->add<Quad>(key->width(), 4, 0xFFD84A)->setY(key->height());
        // The base comes last, when button and selectionIndicator are both set.
        TabItemBase::createButton();
    }

    const Rectangle _page;
    const std::function<std::string()> _text;
};
} // namespace

// The sink may be called as soon as it is added. Members are built in the order of their
// declaration, so _mutex and _lines must stay declared before _sink.
LogTail::LogTail()
    : _sink(log::addSink([this](const log::Entry& entry) {
          std::lock_guard lock(_mutex);
          auto line = fmt::format("{}: {}", entry.source, entry.text);
          // Bytes of the form 10xxxxxx continue a UTF-8 letter. If byte 160 is the second of a
          // two-byte letter, end goes back to 159 and the whole letter is left out.
          auto end = std::min(line.size(), longestLine);
          while (end < line.size() && (line[end] & 0xC0) == 0x80) --end; // letters stay whole
          _lines.push_back(line.substr(0, end));
          // The 101st line pushes out the oldest.
          if (_lines.size() > linesKept) _lines.pop_front();
      })) {}

std::string LogTail::text() const {
    std::lock_guard lock(_mutex);
    return fmt::format("{}", fmt::join(_lines, "\n"));
}

void DebugToolsView::postConstruct() {
    setScale(SlotViewConfig::unit());
    // The line is no child of this view, so it doesn't inherit the scale set above.
    _line->setScale(SlotViewConfig::unit());
    // With a unit of 1 this is -1226: the whole width and 10 more to the left.
    _away = -(panel.width + 10) * SlotViewConfig::unit();
    setX(_away);
    auto back = add<Quad>(panel.width, panel.height, 0);
    back->setY(panel.y);
    back->setAlpha(0.9);
    back->setTouchable(false);
    _tabs = add<TabsView>(Point{20, panel.y + 15}, Point{120, 0}, 8);
    addLine();
}

void DebugToolsView::addLine() {
    _input = debug::addInput(*_line, {20, panel.y + 0.95 * panel.height, 0.85 * panel.width, 25}, 15);
    _input->setText(sampleText);
    _input->setColor(grey);
    _input->addListener(vec::TextField::FOCUS_IN, this, &DebugToolsView::onFocus);
    _input->addListener(vec::TextField::FOCUS_OUT, this, &DebugToolsView::onFocusLost);
    _input->addListener(vec::TextField::CHANGE, this,
                        [this](Event&) { dispatchNativeEvent(TYPED, Value(_input->text())); });
}

void DebugToolsView::onFocus() {
    _input->setColor(0);
    // The sample text is a placeholder kept in the field itself and is recognised by its words
    // alone.
    if (_input->text() == sampleText) _input->setText("");
}

void DebugToolsView::onFocusLost() {
    // What was really typed stays, in black.
    if (!_input->text().empty()) return;
    _input->setColor(grey);
    _input->setText(sampleText);
}

void DebugToolsView::addPage(const std::string& title, std::function<std::string()> text) {
    // The page runs from 105 to 709, so it is 604 high and ends 15 above the input line at 724.
    const double top = panel.y + 65, end = panel.y + 0.95 * panel.height - 15;
    _tabs->push(make<PageTab>(title, Rectangle{20, top, panel.width - 40, end - top}, std::move(text)));
}

void DebugToolsView::show() {
    _tabs->showTabContent();
    // The line can't slide along, so it joins the overlay only when the panel has arrived. Focus
    // comes after that, because the field has to be on a stage to get it.
    animate(Loop::current().frameClock(), this, slideInDuration).x(0).onEnd([this] {
        _overlay->addChild(_line);
        if (auto* stage = _input->stage()) stage->setFocus(_input.get());
    });
}

void DebugToolsView::hide() {
    animate(Loop::current().frameClock(), this, slideInDuration).x(_away);
    // The order matters: the field is emptied before it loses focus, so that onFocusLost finds it
    // empty and restores the sample text. The line is removed last, since the stage is reached
    // through it.
    _input->setText(""); // the key that closes it has written there, too
    if (auto* stage = _input->stage()) stage->setFocus(nullptr);
    _line->removeFromParent();
}

void DebugToolsView::cleanUp() {
    _line->cleanUp();
    VistrelSprite::cleanUp();
}

void DebugTools::init() {
    router->addNewInputContext(*this);
    _view = viewPort->debugContainer->add<DebugToolsView>(viewPort->nativeGameContainer);
    _view->addPage("LOG", [this] { return _log->text(); });
    _view->addPage("GAME", [this] { return facts(); });
    // Each change logs the whole text so far, not just the new letter.
    _view->nativeDispatcher().addListener(DebugToolsView::TYPED, this, [](Event& event) {
        log::debug("DebugTools", "{}", text(dynamic_cast<GameEvent&>(event).data()));
    });
}

// Returns true for every key, also while the panel is closed, so listeners registered before this
// one hear none.
bool DebugTools::handle_Input_KeyBoard(const KeyEvent& event) {
    if (event.code == ACTIVATION_CHAR_KEY_CODE) toggleActivation();
    return true;
}

void DebugTools::toggleActivation() {
    _isActive = !_isActive;
    _isActive ? _view->show() : _view->hide();
}

std::string DebugTools::facts() const {
    auto line = [](std::string_view name, const auto& value) { return fmt::format("{}: {}\n", name, value); };
    auto told = line("Version", environment->versionMajor + "." + environment->versionMinor) +
                line("Layout", environment->platform) +
                line("Window", fmt::format("{} x {}", environment->screenWidth, environment->screenHeight)) +
                line("Server", text(environment->deployment["api_url"])) + line("Player", player->id()) +
                line("Level", player->level()) + line("Coins", player->coins());
    // The lines below need an open room and its main machine, so the report ends here without one.
    if (!room->isOpen()) return told + "Room: none";
    told += line("Room", room->id()) + line("Machine's own classes", room->roomExtensionsIdentifier());
    // Reels are shown from 1: the one with id 0 is "Reel 1".
    for (auto& reel : room->machines().main()->getVO()->reels)
        told += fmt::format("Reel {} stands at {} of {}\n", reel->id + 1, reel->stopPosition, reel->strip.length());
    return told;
}

} // namespace zumo
