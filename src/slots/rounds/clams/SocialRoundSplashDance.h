#pragma once

#include "slots/room/SpinEnd.h"
#include "slots/rounds/RoundViewMediator.h"
#include "slots/rounds/clams/ClamBars.h"
#include "slots/rounds/clams/ClamsEvent.h"
#include "slots/shell/ViewPort.h"
#include "slots/spin/SpinActions.h"

// SplashDance: Rock Pool Rumba
namespace zumo {

/// Three clams that all players of the room fill, at the sides of the machine. They wait beyond the edges of the
/// screen.
class SocialRoundSplashDance final : public VistrelSprite {
public:
    void init(const RoundArt& art, const Value& settings, Clock& clock);
    LeftBar& leftBar() const { return *_leftBar; }
    RightBar& rightBar() const { return *_rightBar; }
    void show();
    void hide();

private:
    Ref<LeftBar> _leftBar;
    Ref<RightBar> _rightBar;
};

/// Shows there what the server tells. What the player's own spin puts into the clams is seen when its reels stand,
/// before the server has counted it.
class SocialRoundSplashDanceMediator final : public RoundViewMediator<SocialRoundSplashDance> {
    void onRegister() override;
    void onRemove() override;
    void onStars(const AssetContent& content);
    void onComing();
    void onStart(ClamsEvent& event);
    void onStatus(ClamsEvent& event);
    void onTopPlayers(TopPlayersEvent& event) { view().leftBar().setPlayers(event.players); }
    void onSpin(SpinAnsweredEvent& event);
    void fillClams();
    void playStars(RightBarClams& clam);
    void onEnd();
    void onOver();
    void showTime(std::int64_t seconds) override { view().rightBar().setTime(seconds); }

    /// What a spin will have made of a clam.
    struct Filled {
        bool isTouched = false;
        std::int64_t value = 0;
    };
    std::vector<Filled> _filled;
    bool _isPlaying = false;
    Inject<SpinEnd> spinEnd;
    Inject<ViewPort> viewPort;
};

} // namespace zumo
