#pragma once

#include "runtime/vector/TextField.h"
#include "slots/bonus/BonusBoard.h"
#include "slots/core/ZumoGameEnvironment.h"

namespace zumo {

/// A die takes the player round a road of spots. Sights pay, and more so from the second lap on; elsewhere he turns a
/// card. One of the spots holds the jackpot.
///
/// Every roll was decided by the server: this stages what its answer says. Whoever stands on a spot is seen there
/// because the spot's clip shows him in that frame. Parts that the art lacks, and those that cannot move, count as
/// played.
class BonusGameDiceBoard final : public BonusBoard {
public:
    // On the own channel
    static constexpr EventType ROLL{"BonusGameDiceBoard.roll"}; ///< the player wants to know what he rolls
    static constexpr EventType END_GAME{"end_game"};            ///< nothing is left to play
    static constexpr EventType PLAY_SOUND{"play_sound"};        ///< data: what is to be heard, "coin"

    /// As the server's record has it; a game that was cut off goes on where it stood.
    void initView(Clock& clock);
    /// The board can be seen: lets the player roll, unless all is played.
    void initAnims();
    /// What the die is to show, and all that follows from it.
    void stopSpin(const Value& answer);

private:
    /// A part of the art, or an empty one in its place.
    template<class T = vec::Clip>
    Ref<T> part(const vec::Sprite& whole, std::string_view name) const;
    void initSpots();
    void initJackpot();
    bool isIn(const char* spots, int spot) const;
    bool isSight() const { return isIn("attraction_positions", _spot); }
    vec::Clip& here() const { return *_spots.at(_spot); }

    void setReady(bool ready);
    void startSpin();
    void turnDie(int frame, double pause, int round);
    void stopDie();
    void walk(int spots);
    void step(int left);
    void arrive();
    void standStill();
    void settle();
    bool isNewLap() const;
    void showLap();
    void visitSight();
    void turnCard();
    void showNextSight();
    void playCard();
    void winJackpot();
    void endSpin();

    /// Once, and back to the first frame.
    void play(vec::Clip* clip, const std::function<void()>& ended = {}) { play(clip, 1, ended); }
    void play(vec::Clip* clip, int from, const std::function<void()>& ended);
    void glow(const vec::Clip& whole, const std::function<void()>& ended = {}) {
        play(whole.find<vec::Clip>("glow_mc"), ended);
    }
    /// Adds coins to all that was won, and to what this roll has brought.
    void gain(std::int64_t coins, const std::function<void()>& ended);
    void gainInAll(std::int64_t coins, const std::function<void()>& ended);
    void count(const Ref<vec::TextField>& text, std::int64_t from, std::int64_t to,
               const std::function<void()>& ended = {});
    /// What `leaves` goes by itself, unless something else is said before.
    void say(const std::string& line, bool leaves = false);
    void hear(const char* what) { dispatchNativeEvent(PLAY_SOUND, what); }

    Ref<Clock> _clock;
    Value _answer;
    Ref<vec::Clip> _button, _die, _turning, _stopped, _marker, _card, _nextSight, _flying, _bar;
    Ref<vec::TextField> _gained, _total, _jackpot, _won, _cardText, _flyingText, _message;
    std::vector<Ref<vec::Clip>> _spots;                  ///< by number; the first stands for the start
    std::map<int, Ref<vec::Clip>> _mysteries;            ///< what jackpots turn into, by their spots
    std::vector<std::pair<int, Ref<vec::Clip>>> _badges; ///< the spots of the sights, and what stands beside them
    Ref<Motion> _saying;
    int _spot = 0;
    std::int64_t _gainedNow = 0, _totalNow = 0;
    std::int64_t _lastLap = 0;
    Align _cardAlign = Align::start; ///< where its text rests
    bool _isAnswered = false;        ///< the die may stop
    bool _isDriven = false;          ///< a card takes the player on
};

class BonusGameDiceBoardMediator final : public BonusBoardMediator {
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void gameStartCallListener(const Value& answer) override { screen().stopSpin(answer); }
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;
    void roll();

    BonusGameDiceBoard& screen() const { return static_cast<BonusGameDiceBoard&>(view()); }

    Ref<vec::Sprite> _tool; ///< with --debug
    Ref<vec::TextField> _wishedDie;
    Inject<ZumoGameEnvironment> environment;
};

void installDiceBoards(BonusGames& games);

} // namespace zumo
