#pragma once

#include "slots/room/RoomView.h"
#include "slots/toolkit/VistrelButton.h"

namespace zumo {

/// The strip under the machine: numbers to read, buttons to press. It holds no game logic.
///
/// This is the one of a room. Others derive from it with a table of their own, and are mapped to the ConsoleMediator.
class Console : public VistrelSprite, public InteractiveComponent {
public:
    /// On its own channel: spins follow by themselves from now on, or no more.
    static constexpr EventType AUTO_SPIN_SET{"Console.autoSpinSet"};

    enum Button { betMinus, betPlus, maxBet, gamble, spin, autoSpin, help, spinStop, buttonCount };
    enum Text { win, lines, bet, totalBet };

    /// What lies on a console, and what it does.
    struct Table {
        struct Button {
            Console::Button id;
            const char* pictures;          ///< the room parameter that names them: up, down and disabled
            std::size_t first = 0;         ///< of its three pictures
            const char* counted = nullptr; ///< what the operators call a click, if they count it
            bool canHold = false;
        };
        struct Text {
            int id;
            Color color = 0xFFFFFF;
            std::optional<Color> newer{}; ///< in the newer layouts, if it is another
            const char* shown = "0";      ///< at first
        };
        /// Room parameters that name the pictures behind the texts. The newer layouts have one strip for all, the
        /// first.
        std::vector<const char*> backgrounds;
        const LayoutRow& backgroundPlaces;
        std::vector<Button> buttons;
        std::vector<Text> texts;
        const LayoutRow& textPlaces; ///< x, y, size of the letters, width and height of each
        /// The classes of its ConsoleParts. They hear of a click in this order.
        std::vector<const Class*> parts;
    };

    Console() : Console(ofRoom()) {}
    const Table& table() const { return _table; }

    using Pictures = std::function<std::vector<Ref<Texture>>(std::string_view name)>;
    /// With `holdForAutoSpin` a long press on the spin button makes spins follow by themselves.
    void init(const Pictures& pictures, bool holdForAutoSpin);

    void activateListeners(bool on) override;
    bool activated() const { return _on; }
    /// Nothing when this console has none, or the machine's art.
    VistrelButton* button(Button button) const { return _buttons[button].get(); }
    void setText(int text, const std::string& value);
    TextField& text(int text) const { return *_texts.at(text); }

    /// Whether the last win may be gambled, or is lying on the cards. Auto-spin cannot be stopped over those.
    enum class Gamble { none, offered, playing };
    void setGamble(Gamble state);

    bool isAutoSpinActive() const { return _autoSpinOn; }
    void setAutoSpin(bool on);
    void showStopButton(bool show);
    /// The bet cannot go higher.
    void setMaxBetUsed(bool used);
    /// Nor can it go on from an end, for those who are not to come out at the other.
    void setBetEnds(bool isLowest, bool isHighest);
    /// Nothing is left to spin with.
    void setSpinsOver(bool over);

protected:
    explicit Console(Table table) : _table(std::move(table)) {}
    static Table ofRoom();

private:
    void addBackgrounds(const Pictures& pictures);
    void addButtons(const Pictures& pictures);
    void addTexts();
    void press(Button button, const ButtonEvent& event);
    void enableButtons();

    const Table _table;
    std::array<Ref<VistrelButton>, buttonCount> _buttons;
    std::map<int, Ref<TextField>> _texts;
    bool _holdForAutoSpin = false;
    bool _on = true;
    bool _autoSpinOn = false;
    bool _maxBetUsed = false;
    bool _isLowestBet = false, _isHighestBet = false;
    bool _spinsOver = false;
    Gamble _gamble = Gamble::none;
};

/// What the player pressed, on the console's own channel.
class ConsoleButtonEvent final : public GameEvent {
public:
    static constexpr EventType CONSOLE_CLICK{"ConsoleButtonEvent.consoleClick"};
    enum Press { tap, holdBegins, holdEnds };

    ConsoleButtonEvent(EventType type, Console::Button button, Press press)
        : GameEvent(type), button(button), press(press) {}
    const Console::Button button;
    const Press press;
};

} // namespace zumo
