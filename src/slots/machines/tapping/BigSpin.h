#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/settings/ConfigManager.h"
#include "spriter/SpriterMC.h"

// COC: Confetti Circus
namespace zumo {

/// A wheel that a lady sets turning. Each slice is worth some bets; those that are worth nothing are covered.
class BonusGameCOCBigSpin final : public BonusGame {
public:
    // On the own channel
    static constexpr EventType SPIN_CLICK{"BonusGameCOCBigSpin.spinClick"};
    static constexpr EventType COLLECTWIN_CLICK{"BonusGameCOCBigSpin.collectWinClick"};
    static constexpr EventType POINTER_SWING{"BonusGameCOCBigSpin.pointerSwing"};
    static constexpr EventType STOPPED{"BonusGameCOCBigSpin.stopped"};

    enum Text { message, award, bet, product, score, textCount };
    static constexpr std::size_t slices = 16;

    /// The rig of the lady.
    static constexpr const char* LADY = "coc_bigspin_lady";
    /// Stars over the whole screen when the lever was pulled, and on the slice that wins. The wheel turns without them.
    static constexpr const char *GLOW = "coc_bigspin_win_anim", *SPARKLE = "coc_bigspin_wheel_stop_sparkle";

    void initView(const Ref<Texture>& background, const AnimationsPool& pictures, Clock& clock);
    /// What the slices are worth in the next turn. Their numbers stay; what has become 0 is covered.
    void setWheelValues(const Value& row);
    void updateBtnsState(bool canSpin, bool canCollect);
    void setText(Text text, const std::string& words) { _texts[text]->setText(words); }
    void countScore(std::int64_t coins);

    /// The lady pulls the lever, and the wheel turns until it is told where to stop.
    void startRotationOfWheel();
    /// This slice comes to stand below the pointer. STOPPED follows.
    void stopAt(std::size_t slice);
    /// How the lady takes it, and the slice that did it.
    void showResult(std::size_t slice, bool isWin);

private:
    void addSliceArt(Sprite& slice, std::size_t place);
    void addButton(const AnimationsPool& pictures, const char* name, std::size_t place, EventType says);
    void playLady(const char* animation, const char* then);
    void playStars(const char* rig, double size, double aboveMiddle);
    void turnTo(double angle);
    void runDown(std::size_t slice);

    Ref<Clock> _clock;
    Ref<Sprite> _wheel;
    Ref<Image> _pointer;
    Ref<Texture> _bust;
    Ref<SpriterAnimation> _lady;
    std::vector<Ref<Sprite>> _slices;
    std::vector<Ref<Texture>> _sliceArt;
    std::set<std::size_t> _covered;
    std::array<Ref<Animation>, 2> _buttons; ///< that turns the wheel, and that takes the win
    std::array<Ref<TextField>, textCount> _texts;
    Ref<Motion> _turning;
    double _angle = 0;
    std::int64_t _shown = 0;
    std::optional<std::size_t> _stop; ///< told before the wheel has begun to turn
};

class BonusGameCOCBigSpinMediator final : public BonusGameMediator {
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void gameStartCallListener(const Value& answer) override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override { stopSound("bonus_bg_loop"); }

    BonusGameCOCBigSpin& screen() const { return static_cast<BonusGameCOCBigSpin&>(view()); }
    void offerSpin();
    void onSpin();
    void onRotationComplete();
    void collectWin();
    std::int64_t bet() const { return whole(initData()["bet_per_line"]); }

    Ref<Texture> _background;
    std::size_t _spinsCount = 0; ///< turns that the server has decided
    std::int64_t _totalWinValue = 0;
    std::size_t _stopPosition = 0;
    bool _isConsolation = false;
};

void installBigSpin(BonusGames& games);

} // namespace zumo
