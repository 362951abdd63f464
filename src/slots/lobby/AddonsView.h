#pragma once

#include "runtime/motion/Motion.h"
#include "slots/toolkit/Animation.h"
#include "slots/toolkit/PDParticleSystem_2.h"

#include <array>

namespace zumo {

/// Sparks that run along the border of a button, round and round.
class LobbyBtnStar final : public VistrelSprite {
public:
    LobbyBtnStar(Ref<PDParticleSystem_2> sparks, Clock& clock, double width, double height);

    void playPS();
    void pausePS();
    bool isPlaying() const { return _path != nullptr; }

private:
    Ref<PDParticleSystem_2> _sparks;
    Clock* _clock;
    double _width, _height; ///< as the sparks measure
    Ref<Motion> _path;
};

/// The way to a lobby. That of the lobby on show cannot be pressed and sparkles.
class AddonsClassicView final : public VistrelSprite {
public:
    AddonsClassicView(Ref<Animation> button, Ref<LobbyBtnStar> star, Value lobbyTypeID);
    void postConstruct() override;
    void setEnabled(bool enabled);

    const Value lobbyTypeID;

private:
    Ref<Animation> _button;
    Ref<LobbyBtnStar> _star;
};

/// The row of buttons between the top bar and the machines, in the middle of the screen.
class AddonsView final : public VistrelSprite {
public:
    void addTab(const Ref<AddonsClassicView>& tab);
    /// Marks the tab of the lobby on show.
    void choose(const Value& lobbyTypeID);

    /// What the operator adds: an event before the tabs, the others after them.
    enum Offer { specialEvent, sale, moreGames, offerCount };
    /// Nothing takes it away.
    void setOffer(Offer offer, const Ref<Animation>& button);
    bool hasOffer(Offer offer) const { return _offers[offer] != nullptr; }
    void setOfferEnabled(Offer offer, bool enabled);

private:
    void align();
    std::array<Ref<Animation>, offerCount> _offers;
    std::vector<Ref<AddonsClassicView>> _tabs;
};

} // namespace zumo
