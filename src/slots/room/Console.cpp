#include "slots/room/Console.h"

#include "slots/room/Layout.h"

namespace zumo {

namespace {
namespace Room = SlotViewConfigRoomKeys;

struct ButtonRow {
    const char* pictures;
    std::size_t first; ///< of its three pictures
};
constexpr ButtonRow buttonRows[] = {
    {"room_btns_minus", 0}, {"room_btns_plus", 0}, {"room_btns_betMax", 0}, {"room_btns_gamble", 0},
    {"room_btns_spin", 0},  {"room_btns_spin", 3}, {"room_btns_help", 0},   {"room_btns_spinStop", 0},
};
/// Behind the bet, the lines, the total bet and the win. The newer layouts have one strip for all.
constexpr double unseenText[] = {0, -100, 20, 100, 30}; ///< where a layout has no row for one
constexpr const char* backgrounds[] = {"room_btns_bet", "room_btns_lines", "room_btns_totalBet", "room_btns_reward"};

/// The n-th pair of a layout row.
Point pairAt(std::span<const double> row, std::size_t n) {
    return 2 * n + 1 < row.size() ? Point{row[2 * n], row[2 * n + 1]} : Point{};
}
} // namespace

void Console::init(const Pictures& pictures, bool holdForAutoSpin) {
    _holdForAutoSpin = holdForAutoSpin;
    bool oneStrip = SlotViewConfig::enabled(Room::FLAG_NEW_LAYOUT);
    for (std::size_t i = 0; i < std::size(backgrounds); ++i) {
        auto background = pictures(backgrounds[i]);
        if (background.empty() || (oneStrip && i > 0)) continue;
        add<Image>(background[0])->setPosition(pairAt(SlotViewConfig::row(Room::BOTTOM_CONTROLS_BGS), i));
    }

    auto places = SlotViewConfig::row(Room::BOTTOM_CONTROLS_BUTTONS);
    for (std::size_t i = 0; i < buttonCount; ++i) {
        auto [name, first] = buttonRows[i];
        auto faces = pictures(name);
        if (faces.size() < first + 3) continue;
        auto button = add<VistrelButton>(faces[first], "", faces[first + 1], faces[first + 2]);
        button->setPosition(pairAt(places, i));
        bool canHold = i == betMinus || i == betPlus || (i == spin && holdForAutoSpin);
        button->setLongPress(canHold);
        button->nativeDispatcher().addListener(VistrelButton::TRIGGERED, this, [this, i](Event& event) {
            press(static_cast<Button>(i), dynamic_cast<ButtonEvent&>(event));
        });
        _buttons[i] = button;
    }
    setAutoSpin(false);
    showStopButton(false);

    auto rows = SlotViewConfig::row(Room::BOTTOM_CONTROLS_TEXTS);
    double smaller = SlotViewConfig::value(Room::BOTTOM_CONTROLS_TEXTS_SIZE_OFFSET);
    for (std::size_t i = 0; i < textCount; ++i) {
        std::span<const double> row = unseenText;
        if (5 * i + 4 < rows.size()) row = rows.subspan(5 * i, 5);
        double x = row[0], y = row[1], size = row[2], width = row[3], height = row[4];
        auto field = add<TextField>(width, height, "0");
        field->setFont("FuturaCondensedExtraBold");
        field->setFontSize(size - smaller);
        field->setColor(oneStrip && (i == win || i == bet) ? 0xFFFF00 : 0xFFFFFF);
        field->setAlign(Align::center, Align::center);
        field->setAutoFit(true);
        field->setTouchable(false);
        field->setPivot(width / 2, height / 2);
        field->setPosition(x + width / 2, y + height * 0.2);
        _texts[i] = field;
    }
    activateListeners(true);
}

void Console::setText(Text text, const std::string& value) {
    if (_texts[text]) _texts[text]->setText(value);
}

void Console::activateListeners(bool on) {
    _on = on;
    if (on) showStopButton(false);
    enableButtons();
}

void Console::enableButtons() {
    for (auto& button : _buttons)
        if (button) button->setEnabled(_on);
    if (auto& button = _buttons[autoSpin]) button->setEnabled(_gamble != Gamble::playing);
    if (auto& button = _buttons[spinStop]) button->setEnabled(true);
    if (auto& button = _buttons[maxBet]) button->setEnabled(_on && !_maxBetUsed);
    if (auto& button = _buttons[gamble]) button->setEnabled(_on && _gamble == Gamble::offered);
}

void Console::setGamble(Gamble state) {
    _gamble = state;
    enableButtons();
}

void Console::setMaxBetUsed(bool used) {
    _maxBetUsed = used;
    enableButtons();
}

void Console::setAutoSpin(bool on) {
    _autoSpinOn = on;
    if (auto& button = _buttons[autoSpin]) button->setVisible(on);
}

void Console::showStopButton(bool show) {
    if (auto& button = _buttons[spinStop]) button->setVisible(show);
}

void Console::press(Button button, const ButtonEvent& event) {
    auto press = event.isLongPressTouchEnd ? ConsoleButtonEvent::holdEnds
                 : event.isLongPress       ? ConsoleButtonEvent::holdBegins
                                           : ConsoleButtonEvent::tap;
    if (button == spin) {
        // Held long enough, it spins at once and goes on; letting go then says nothing more.
        if (press == ConsoleButtonEvent::holdEnds) return;
        setAutoSpin(_holdForAutoSpin && press == ConsoleButtonEvent::holdBegins);
        if (!_autoSpinOn) showStopButton(true);
    } else if (button == autoSpin) {
        setAutoSpin(false);
    } else if (button == spinStop) {
        showStopButton(false);
    }
    dispatchNativeEvent<ConsoleButtonEvent>(ConsoleButtonEvent::CONSOLE_CLICK, button, press);
}

} // namespace zumo
