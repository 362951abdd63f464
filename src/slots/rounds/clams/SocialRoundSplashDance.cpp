/*
 * Shows the clam round on its two bars and lets the player's own symbols fill the clams. The
 * mediator builds the view, then follows the round's events: the bars slide in, get their maximums
 * and time, and are corrected by each status from the server. Symbols of a spin are shared out as
 * soon as its answer arrives, but wait in _filled until the spin is over. When play ends the clock
 * stops, and the bars leave only once the result popup is closed.
 */
#include "slots/rounds/clams/SocialRoundSplashDance.h"

#include "runtime/vector/Clip.h"

namespace zumo {

void SocialRoundSplashDance::init(const RoundArt& art, const Value& settings, Clock& clock) {
    _leftBar = add<LeftBar>(clock);
    _rightBar = add<RightBar>(clock);
    _leftBar->init(art);
    _rightBar->init(art, settings);
}

void SocialRoundSplashDance::show() {
    _leftBar->show();
    _rightBar->show();
}

// Empties the bars as well, so that the next round does not begin with old players, sums or
// fillings.
void SocialRoundSplashDance::hide() {
    _leftBar->setPlayers({});
    _leftBar->hide();
    _rightBar->reset();
    _rightBar->hide();
}

void SocialRoundSplashDanceMediator::onRegister() {
    // Without some of its art the round can be played all the same.
    log::guarded("SocialRoundSplashDance", [&] { view().init(art(), model->data->assetsConfig, *clock); });
    // Has to follow init(), because there is one entry for each clam that was really built;
    // onSpin() and fillClams() use the same index for both lists.
    _filled.resize(view().rightBar().clams().size());
    // Without this setting nothing is loaded, the clams have no stars, and playStars() does
    // nothing.
    if (auto file = room->getParam("social_trigger_asset"); !file.empty())
        dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, file,
                                 AssetLoaded(this, &SocialRoundSplashDanceMediator::onStars));
    listen(SocialBonusEvent::SHOW_SOCIAL_UI, &SocialRoundSplashDanceMediator::onComing);
    listen(SocialBonusEvent::ROUND_STARTS_NOW, &SocialRoundSplashDanceMediator::onStart);
    listen(SocialBonusEvent::CLAMS_STATUS, &SocialRoundSplashDanceMediator::onStatus);
    listen(SocialBonusEvent::MY_TEAM_TOP_PLAYERS, &SocialRoundSplashDanceMediator::onTopPlayers);
    listen(ActionGetSpinData::SPIN_RESPONSE, &SocialRoundSplashDanceMediator::onSpin);
    listen(SocialBonusEvent::ROUND_ENDS, &SocialRoundSplashDanceMediator::onEnd);
    listen(SocialBonusEvent::SOCIAL_RESULT_POPUP_CLOSED, &SocialRoundSplashDanceMediator::onOver);
}

void SocialRoundSplashDanceMediator::onRemove() {
    // The stars play in a container outside this view, so they would stay on the screen if they
    // were not taken out here.
    for (auto& clam : view().rightBar().clams())
        if (clam->stars) clam->stars->removeFromParent();
    SlotsMediatorBase::onRemove();
}

void SocialRoundSplashDanceMediator::onStars(const AssetContent& content) {
    auto file = content.as<vec::Clip>();
    auto& clams = view().rightBar().clams();
    for (std::size_t i = 0; file && i < clams.size(); ++i) {
        // The clip for the first clam is "stars_0". The Ref keeps it alive once it has left the
        // loaded file's clip, and a clam without such a child simply goes without stars.
        clams[i]->stars = Ref(file->childNamed<vec::Clip>(fmt::format("stars_{}", i)));
        if (clams[i]->stars) clams[i]->stars->removeFromParent();
    }
}

void SocialRoundSplashDanceMediator::onComing() {
    view().show();
    playComing();
}

void SocialRoundSplashDanceMediator::onStart(ClamsEvent& event) {
    _isPlaying = true;
    // Records with a name that no clam bears are passed over. The collected amount is not touched
    // here; it is 0 after a reset.
    for (auto& told : event.clams.items())
        if (auto* clam = view().rightBar().clam(text(told["Name"]))) {
            clam->setActive(text(told["Status"]) != "NotStarted");
            clam->progress().setMaxVal(whole(told["SymbolsRequired"]));
        }
    setTime(event.seconds);
}

void SocialRoundSplashDanceMediator::onStatus(ClamsEvent& event) {
    for (auto& told : event.clams.items())
        if (auto* clam = view().rightBar().clam(text(told["Name"]))) clam->update(told);
    setTime(event.seconds);
}

/// A clam that is full leaves the rest to the next.
void SocialRoundSplashDanceMediator::onSpin(SpinAnsweredEvent& event) {
    auto left = whole(event.data()["sfs_data"]["social_symbol_count"]);
    if (!_isPlaying || left <= 0) return;
    auto& clams = view().rightBar().clams();
    for (std::size_t i = 0; i < clams.size() && left > 0; ++i) {
        auto& progress = clams[i]->progress();
        const auto taken = std::min(left, progress.maxVal() - progress.currentValue());
        if (taken <= 0) continue;
        // Stores the new total, not the increase. With 5 symbols, a first clam at 98 of 100 takes
        // 2 and is noted with 100; the remaining 3 go to the next, which is noted with 3 if it was
        // empty.
        _filled[i] = {true, progress.currentValue() + taken};
        left -= taken;
    }
    spinEnd->whenOver({this, &SocialRoundSplashDanceMediator::fillClams});
}

void SocialRoundSplashDanceMediator::fillClams() {
    auto& clams = view().rightBar().clams();
    for (std::size_t i = 0; i < clams.size(); ++i) {
        // Takes the entry out even when play has ended meanwhile, so that a late spin leaves
        // nothing behind for another round.
        const auto [isTouched, value] = std::exchange(_filled[i], {});
        if (!isTouched || !_isPlaying) continue;
        playStars(*clams[i]);
        clams[i]->setActive(true);
        // Only ever raises the value: a status from the server may have come during the spin and
        // already show more.
        if (auto& progress = clams[i]->progress(); value > progress.currentValue()) progress.setCurrentValue(value);
    }
}

void SocialRoundSplashDanceMediator::playStars(RightBarClams& clam) {
    if (!clam.stars) return;
    viewPort->flashDisplaysContainer->addChild(clam.stars);
    clam.stars->setLooping(false);
    // The same clip is played again and again; without this, one more listener would be added each
    // time.
    clam.stars->removeListeners(vec::Clip::COMPLETE, this);
    clam.stars->addListener(vec::Clip::COMPLETE, this,
                            [stars = clam.stars.get()](Event&) { stars->removeFromParent(); });
    clam.stars->gotoAndPlay(1);
}

void SocialRoundSplashDanceMediator::onEnd() {
    // A spin that is still turning now finds play ended, and fillClams() drops its symbols.
    _isPlaying = false;
    stopTime();
    view().rightBar().setTime(0);
}

void SocialRoundSplashDanceMediator::onOver() {
    // Clears the entries but keeps their number, which has to match the clams.
    _filled.assign(_filled.size(), {});
    view().hide();
}

} // namespace zumo
