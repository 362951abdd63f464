#pragma once

#include "runtime/vector/TextField.h"
#include "slots/bonus/BonusGame.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/shell/ViewPort.h"
#include "slots/toolkit/Animation.h"

namespace zumo {

/// A die takes the player round a road of spots. Sights pay, and more so from the second lap on; elsewhere he turns a
/// card. One of the spots holds the jackpot.
///
/// Every roll was decided by the server: this stages what its answer says.
class BonusGameDiceBoard final : public BonusGame {
public:
    // On the own channel
    static constexpr EventType ROLL{"BonusGameDiceBoard.roll"}; ///< the player wants to know what he rolls
    static constexpr EventType END_GAME{"end_game"};            ///< nothing is left to play
    static constexpr EventType PLAY_SOUND{"play_sound"};        ///< data: what is to be heard, "coin"

    /// From the settings and the server's record; a game that was cut off goes on where it stood.
    void build(const Ref<Texture>& place, const AnimationsPool& pictures, Clock& clock);
    /// Lets the player roll, unless all is played.
    void open();
    /// What the die is to show, and all that follows from it.
    void showRoll(const Value& answer);

private:
    Ref<TextField> addText(const char* place, Color color);
    Ref<Animation> addPart(const AnimationsPool& pictures, const char* animation, Point at);
    Point placeOf(int spot) const;
    bool isIn(const char* spots, int spot) const;

    void roll();
    void turnDie(std::size_t face, double pause, int round);
    void walk(int spots);
    void arrive();
    void showLap(std::function<void()> then);
    void visitSight();
    void turnCard();
    Ref<Sprite> photoOf(int spot) const;
    void playCard();
    void winJackpot();
    void endRoll();

    /// Adds coins to what this roll has brought, and to all.
    void gain(std::int64_t coins, std::function<void()> then);
    void count(TextField& text, std::int64_t from, std::int64_t to);
    void say(const std::string& line);
    void hear(const char* what) { dispatchNativeEvent(PLAY_SOUND, what); }

    Ref<Clock> _clock;
    Ref<Texture> _place;
    Value _answer;
    std::vector<Ref<Texture>> _faces; ///< of the die, 1 first
    Ref<Image> _die;
    Ref<Animation> _button, _token, _light, _card;
    Ref<Sprite> _cardHolder;
    std::map<int, Ref<Animation>> _badges, _jackpots; ///< by their spots
    Ref<TextField> _message, _gained, _total, _jackpot, _won, _cardText, _flying;
    int _spot = 0;
    std::int64_t _gainedNow = 0, _totalNow = 0;
    std::int64_t _multiplier = 1; ///< of sights, as the badges show it
    bool _answered = false;       ///< the die may stop
    bool _isDriven = false;       ///< a card takes the player on
    bool _newLap = false;
};

class BonusGameDiceBoardMediator final : public BonusGameMediator {
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void gameStartCallListener(const Value& answer) override { screen().showRoll(answer); }
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;
    void roll();

    BonusGameDiceBoard& screen() const { return static_cast<BonusGameDiceBoard&>(view()); }

    Ref<Texture> _place;
    Ref<vec::Sprite> _tool; ///< with --debug
    Ref<vec::TextField> _wishedDie;
    Inject<ViewPort> viewPort;
    Inject<ZumoGameEnvironment> environment;
};

void installDiceBoards(BonusGames& games);

} // namespace zumo
