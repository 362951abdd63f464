#pragma once

#include "slots/room/RoomView.h"
#include "slots/toolkit/VistrelButton.h"

namespace zumo {

/// The strip under the machine: win and bets to read, buttons to press. It holds no game logic.
class Console : public VistrelSprite, public InteractiveComponent {
public:
    enum Button { betMinus, betPlus, maxBet, gamble, spin, autoSpin, help, spinStop, buttonCount };
    enum Text { win, lines, bet, totalBet, textCount };

    /// Finds a button's pictures: up, down and disabled, and for the spin button the same three of auto-spin.
    using Pictures = std::function<std::vector<Ref<Texture>>(std::string_view name)>;
    /// With `holdForAutoSpin` a long press on the spin button makes spins follow by themselves.
    void init(const Pictures& pictures, bool holdForAutoSpin);

    void activateListeners(bool on) override;
    bool activated() const { return _on; }
    /// Nothing when the machine's art has none.
    VistrelButton* button(Button button) const { return _buttons[button].get(); }
    void setText(Text text, const std::string& value);
    TextField& text(Text text) const { return *_texts[text]; }

    /// Whether the last win may be gambled, or is lying on the cards. Auto-spin cannot be stopped over those.
    enum class Gamble { none, offered, playing };
    void setGamble(Gamble state);

    bool isAutoSpinActive() const { return _autoSpinOn; }
    void setAutoSpin(bool on);
    void showStopButton(bool show);
    /// The bet cannot go higher.
    void setMaxBetUsed(bool used);

private:
    void press(Button button, const ButtonEvent& event);
    void enableButtons();

    std::array<Ref<VistrelButton>, buttonCount> _buttons; ///< those that have pictures
    std::array<Ref<TextField>, textCount> _texts;
    bool _holdForAutoSpin = false;
    bool _on = true;
    bool _autoSpinOn = false;
    bool _maxBetUsed = false;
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
