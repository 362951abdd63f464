#pragma once

#include "slots/toolkit/Animation.h"

#include <array>

namespace zumo {

/// What a player says of a card, in the server's words.
struct CardGuess {
    std::string_view type; ///< "color" or "suit"
    int detail;            ///< of colours 1 red, 2 black; of suits 1 spade, 2 heart, 3 diamond, 4 club
};

class GambleOptionEvent final : public GameEvent {
public:
    GambleOptionEvent(EventType type, const CardGuess& guess) : GameEvent(type), guess(guess) {}
    const CardGuess guess;
};

/// The table of the card gamble: a card, face down, six things to say of it, what each would pay, and the last cards.
/// It can be touched only while the player is to choose.
///
/// Cards are numbered like the suits.
class CardGamble final : public VistrelSprite {
public:
    // On its own channel
    static constexpr EventType OPTION_SELECTED{"CardGamble.optionSelected"}; ///< a GambleOptionEvent
    static constexpr EventType COLLECT_CLICK{"CardGamble.collectClick"};
    static constexpr EventType CLOSE_CLICK{"CardGamble.closeClick"}; ///< also collects, without a sound

    static constexpr double turnTime = 0.6; ///< until a card lies there with its face up

    explicit CardGamble(std::int64_t stake) : stake(stake) { setTouchable(false); }
    const std::int64_t stake;

    /// Finds a piece of art by what it is here: "btn_red", "card".
    using Art = std::function<Ref<Animation>(std::string_view role)>;
    /// std::runtime_error when a piece is missing.
    void build(Clock& clock, const Ref<Texture>& table, const Art& art);
    /// The first card is there. `history` begins with the newest.
    void begin(const std::vector<int>& history);
    /// He has chosen: nothing can be touched until nextTurn().
    void endChoice();
    /// Turns the card over.
    void turn(int card);
    void showOutcome(std::int64_t win, const std::string& message);
    /// Lays the open card to the last ones and lets the player choose again.
    void nextTurn();
    void fadeOut();

private:
    Ref<Animation> addButton(const Art& art, std::string_view role, std::string name, std::function<void()> pressed);
    Ref<TextField> addText(Point middle, double width, double height, double size);
    void choose(std::size_t option);
    void setCurrentWin(std::int64_t win);
    void setCollectEnabled(bool enabled);
    void addToHistory(int card, int place);
    void onCardKept();

    Ref<Clock> _clock;
    std::array<Ref<Texture>, 4> _faces, _symbols;
    std::vector<Ref<Animation>> _options, _collectButtons;
    Ref<TextField> doubleWin, quadrableWin, _message;
    Ref<Image> _revealed, _faceDown;
    Ref<Animation> _glow; ///< around a card that was guessed
    Ref<Sprite> _history;
    Point _cardPlace;
    int _card = 0; ///< that lies open
    int turnCount = 0;
};

} // namespace zumo
