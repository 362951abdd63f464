#pragma once

#include "runtime/motion/Motion.h"
#include "slots/toolkit/Animation.h"
#include "slots/toolkit/PDParticleSystem_2.h"
#include "spriter/SpriterMC.h"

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

    /// What the operator adds behind the tabs.
    enum Offer { sale, moreGames, offerCount };
    /// Nothing takes it away.
    void setOffer(Offer offer, const Ref<Animation>& button);
    bool hasOffer(Offer offer) const { return _offers[offer] != nullptr; }
    void setOfferEnabled(Offer offer, bool enabled);

    /// Events stand before the tabs, the latest first. The button is seen when its rig has come, which then moves on
    /// and on.
    Ref<VistrelInteractiveObject> addEvent(const std::string& name, const Ref<SpriterAnimation>& rig);
    bool hasEvent(const std::string& name) const { return _events.contains(name); }
    void removeEvent(const std::string& name);

private:
    void align();
    std::map<std::string, Ref<VistrelInteractiveObject>> _events;
    std::array<Ref<Animation>, offerCount> _offers;
    std::vector<Ref<AddonsClassicView>> _tabs;
};

} // namespace zumo
