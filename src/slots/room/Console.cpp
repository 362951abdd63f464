/*
 * Builds a strip of backgrounds, buttons and numbers from a table and the room's layout, and turns
 * presses into events on its own channel. init must run first, since it creates what the other
 * methods change. The setters only store a flag and let enableButtons work out from all flags
 * together which buttons may be pressed. A press goes through `press`, which adjusts the console's
 * own look and then reports the click, leaving its meaning to the listeners.
 */
#include "slots/room/Console.h"

#include "slots/room/ConsoleParts.h"
#include "slots/room/Layout.h"
#include "slots/shell/Backdrop.h"

namespace zumo {

namespace {
namespace Room = SlotViewConfigRoomKeys;

/// The n-th pair of a layout row.
Point pairAt(std::span<const double> row, std::size_t n) {
    // In a row of five numbers pair 1 is the third and fourth, while pair 2 would need a sixth and
    // yields a default Point. A short row therefore never reads past its end.
    return 2 * n + 1 < row.size() ? Point{row[2 * n], row[2 * n + 1]} : Point{};
}
} // namespace

Console::Table Console::ofRoom() {
    constexpr Color yellow = 0xFFFF00;
    std::vector backgrounds{"room_btns_bet", "room_btns_lines", "room_btns_totalBet", "room_btns_reward"};
    if (SlotViewConfig::enabled(Room::FLAG_NEW_LAYOUT)) backgrounds.resize(1);
    // Spin and auto-spin share one set of pictures: spin takes 0 to 2, auto-spin 3 to 5. The order
    // of the texts must match the order of their places in the layout, whereas buttons find theirs
    // by ID.
    return {.backgrounds = std::move(backgrounds),
            .backgroundPlaces = Room::BOTTOM_CONTROLS_BGS,
            .buttons = {{betMinus, "room_btns_minus", 0, "Reduce bet", true},
                        {betPlus, "room_btns_plus", 0, "Increase bet", true},
                        {maxBet, "room_btns_betMax", 0, "Max bet button"},
                        {gamble, "room_btns_gamble", 0, "Gamble button"},
                        {spin, "room_btns_spin"},
                        {autoSpin, "room_btns_spin", 3},
                        {help, "room_btns_help", 0, "Pays help"},
                        {spinStop, "room_btns_spinStop"}},
            .texts = {{win, 0xFFFFFF, yellow}, {lines}, {bet, 0xFFFFFF, yellow}, {totalBet}},
            .textPlaces = Room::BOTTOM_CONTROLS_TEXTS,
            .parts = {&classOf<ConsoleBets>(), &classOf<ConsoleWin>(), &classOf<ConsoleSpin>(),
                      &classOf<ConsoleGamble>(), &classOf<ConsoleHelp>()}};
}

void Console::init(const Pictures& pictures, bool holdForAutoSpin) {
    // Stored before addButtons, which reads it to decide whether the spin button can be held.
    _holdForAutoSpin = holdForAutoSpin;
    // Children added later lie above earlier ones, so backgrounds come first and the numbers last.
    addBackgrounds(pictures);
    addButtons(pictures);
    addTexts();
    activateListeners(true);
}

void Console::addBackgrounds(const Pictures& pictures) {
    for (std::size_t i = 0; i < _table.backgrounds.size(); ++i) {
        auto background = pictures(_table.backgrounds[i]);
        // A missing picture is passed over, but the index still counts it, so the next background
        // keeps its own place.
        if (background.empty()) continue;
        // A strip as long as the board goes on where the screen does.
        const bool goesOn = SlotViewConfig::screen().x < -1 && background[0]->width() > SlotViewConfig::board().x - 1;
        auto ground = goesOn ? Ref<DisplayObject>(make<Backdrop>(background[0], Backdrop::drawnOut))
                             : Ref<DisplayObject>(make<Image>(background[0]));
        ground->setPosition(pairAt(SlotViewConfig::row(_table.backgroundPlaces), i));
        addChild(ground);
    }
}

void Console::addButtons(const Pictures& pictures) {
    auto places = SlotViewConfig::row(Room::BOTTOM_CONTROLS_BUTTONS);
    for (auto& row : _table.buttons) {
        auto faces = pictures(row.pictures);
        // Auto-spin starts at picture 3 and needs six; with fewer it gets no button. Its entry in
        // _buttons then stays null, which is why the other methods test the pointer first.
        if (faces.size() < row.first + 3) continue;
        auto button = add<VistrelButton>(faces[row.first], "", faces[row.first + 1], faces[row.first + 2]);
        // The place is chosen by the button's ID and not by its position in the table, so
        // reordering the Button enum would move buttons on the screen.
        button->setPosition(pairAt(places, row.id));
        button->setLongPress(row.canHold || (row.id == spin && _holdForAutoSpin));
        button->nativeDispatcher().addListener(VistrelButton::TRIGGERED, this, [this, id = row.id](Event& event) {
            press(id, dynamic_cast<ButtonEvent&>(event));
        });
        _buttons[row.id] = button;
    }
    // Hides both buttons to begin with. This also sends AUTO_SPIN_SET, so whoever listens before
    // init hears it once here.
    setAutoSpin(false);
    showStopButton(false);
}

void Console::addTexts() {
    auto places = SlotViewConfig::row(_table.textPlaces);
    double smaller = SlotViewConfig::value(Room::BOTTOM_CONTROLS_TEXTS_SIZE_OFFSET);
    bool isNewer = SlotViewConfig::enabled(Room::FLAG_NEW_LAYOUT);
    for (auto& row : _table.texts) {
        // Each text uses up five numbers. A layout with 12 of them gives the first two texts a
        // field; for the rest setText does nothing and text() throws.
        if (places.size() < 5) break; // the layout has no place for it
        double x = places[0], y = places[1], size = places[2], width = places[3], height = places[4];
        places = places.subspan(5);
        auto field = add<TextField>(width, height, row.shown);
        field->setFont("FuturaCondensedExtraBold");
        field->setFontSize(size - smaller);
        field->setColor(isNewer ? row.newer.value_or(row.color) : row.color);
        field->setAlign(Align::center, Align::center);
        field->setAutoFit(true);
        field->setTouchable(false);
        field->setPivot(width / 2, height / 2);
        // The pivot is the middle of the field, so half the width is added to keep its left edge
        // at x. Vertically only a fifth of the height is added, which lifts the field: with y 100
        // and height 40 the middle is at 108 and the top at 88.
        field->setPosition(x + width / 2, y + height * 0.2);
        _texts[row.id] = field;
    }
}

void Console::setText(int text, const std::string& value) {
    if (auto field = _texts.find(text); field != _texts.end()) field->second->setText(value);
}

void Console::activateListeners(bool on) {
    _on = on;
    // Only switching on hides the stop button. Switching off leaves it as it is, so it can stay in
    // view during a spin.
    if (on) showStopButton(false);
    enableButtons();
}

void Console::enableButtons() {
    // The common state comes first and the exceptions overwrite it, so this loop must stay ahead
    // of them. Help has no exception and simply follows _on.
    for (auto& button : _buttons)
        if (button) button->setEnabled(_on);
    // Stays usable while the console is off, or the player could not end a series of spins that is
    // under way.
    if (auto& button = _buttons[autoSpin]) button->setEnabled(_gamble != Gamble::playing);
    // Whether it can be pressed is governed by showStopButton alone, through its visibility.
    if (auto& button = _buttons[spinStop]) button->setEnabled(true);
    if (auto& button = _buttons[betMinus]) button->setEnabled(_on && !_isLowestBet);
    // At the highest bet, with the console on, plus is disabled and minus still works. The flag
    // for the maximum bet does not touch either of them; it only disables maxBet.
    if (auto& button = _buttons[betPlus]) button->setEnabled(_on && !_isHighestBet);
    if (auto& button = _buttons[maxBet]) button->setEnabled(_on && !_maxBetUsed);
    if (auto& button = _buttons[spin]) button->setEnabled(_on && !_spinsOver);
    if (auto& button = _buttons[gamble]) button->setEnabled(_on && _gamble == Gamble::offered);
}

void Console::setGamble(Gamble state) {
    // As in the setters below, the flag outlives a switch-off: a gamble offered while the console
    // is off becomes available when it is switched on.
    _gamble = state;
    enableButtons();
}

void Console::setMaxBetUsed(bool used) {
    _maxBetUsed = used;
    enableButtons();
}

void Console::setBetEnds(bool isLowest, bool isHighest) {
    _isLowestBet = isLowest;
    _isHighestBet = isHighest;
    enableButtons();
}

void Console::setSpinsOver(bool over) {
    _spinsOver = over;
    enableButtons();
}

void Console::setAutoSpin(bool on) {
    _autoSpinOn = on;
    if (auto& button = _buttons[autoSpin]) button->setVisible(on);
    // Sent on every call, even if nothing changed, and only after flag and visibility are set, so
    // that listeners read the new state.
    dispatchNativeEvent(AUTO_SPIN_SET);
}

void Console::showStopButton(bool show) {
    if (auto& button = _buttons[spinStop]) button->setVisible(show);
}

void Console::press(Button button, const ButtonEvent& event) {
    // The end of a hold is tested first, so an event marked both ways counts as holdEnds.
    auto press = event.isLongPressTouchEnd ? ConsoleButtonEvent::holdEnds
                 : event.isLongPress       ? ConsoleButtonEvent::holdBegins
                                           : ConsoleButtonEvent::tap;
    if (button == spin) {
        // Held long enough, it spins at once and goes on; letting go then says nothing more.
        if (press == ConsoleButtonEvent::holdEnds) return;
        // A tap turns auto-spin off and brings up the stop button. A hold turns it on and leaves
        // the stop button alone, since the auto-spin button then serves to end the series.
        setAutoSpin(_holdForAutoSpin && press == ConsoleButtonEvent::holdBegins);
        if (!_autoSpinOn) showStopButton(true);
    } else if (button == autoSpin) {
        setAutoSpin(false);
    } else if (button == spinStop) {
        showStopButton(false);
    }
    // Comes last, so that listeners already find isAutoSpinActive up to date. For the bet buttons
    // both the beginning and the end of a hold are reported.
    dispatchNativeEvent<ConsoleButtonEvent>(ConsoleButtonEvent::CONSOLE_CLICK, button, press);
}

} // namespace zumo
