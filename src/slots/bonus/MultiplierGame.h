#pragma once

#include "runtime/motion/Motion.h"
#include "slots/bonus/PickGame.h"
#include "slots/toolkit/DigitalNumberSprite.h"
#include "slots/toolkit/VistrelSyncAnimator.h"

namespace zumo {

/// A number counts up through multipliers until it comes to the one that the server has drawn. The player watches. It
/// stands in a bubble that grows and pops, or on something that stays as it is; then it flies to the reels, and rests
/// there while the free spins are played.
class BonusGamePurpleFish final : public BonusPlace {
public:
    // On the own channel
    static constexpr EventType BUBBLE_GROW{"BonusGamePurpleFishRC.onBubbleGrow"}; ///< counting starts
    static constexpr EventType BUBBLE_POP{"BonusGamePurpleFishRC.onBubblePop"};
    static constexpr EventType START_SPIN{"BonusGamePurpleFishRC.startSpin"}; ///< all has been shown

    /// The rig of its bubble.
    static constexpr const char* BUBBLE = "sp_purple_bubble";

    /// `path` is what the bubble follows; without one it stays where the settings say.
    void initView(const Ref<Texture>& place, const SlotRoom& room, const std::vector<std::string>& lines,
                  const LayoutRow& box, const Ref<vec::Clip>& path, Clock& clock);
    /// Its number rests to the right of the reels when nothing else stands there.
    void bubbleUp(const Value& rewards, std::int64_t multiplier, bool isRightFree);
    /// What its number says just now.
    std::int64_t multiplier() const { return _shown; }

private:
    static constexpr double announced = 4, counts = 7, flies = 2, rests = 2.5; ///< seconds

    void show(std::int64_t multiplier);
    void blowBubble(std::int64_t multiplier);

    Ref<DigitalNumberSprite> makeLabel(const SlotRoom& room) const;

    Ref<VistrelSyncAnimator> _path;
    Ref<BonusThing> _bubble;
    double _widest = 0; ///< that the number may be in its bubble
    Ref<DigitalNumberSprite> _label;
    Ref<Motion> _counting;
    std::int64_t _shown = 0;
    bool _isRightFree = true;
};

class BonusGamePurpleFishMediator final : public BonusPlaceMediator {
    void showIntro() override;
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;
    void build(const Ref<vec::Clip>& path);

    BonusGamePurpleFish& screen() const { return static_cast<BonusGamePurpleFish&>(view()); }
    Inject<MachineSide> side;
    Ref<Texture> _place;
};

void installMultiplierGames(BonusGames& games);

} // namespace zumo
