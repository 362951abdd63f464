/*
 * Lets a horse gallop across the screen when a line of horse symbols wins, and holds the win lines
 * back until it is gone. The win line action and the horse's mediator know each other only through
 * two events: one asks for the gallop, the other reports its end. In between the mediator waits a
 * second, starts the sound and has the container move the runner. The container also keeps a
 * standing horse for each of the two places and hides it during a gallop.
 */
#include "slots/machines/scenery/Horses.h"

#include "runtime/motion/Tween.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/scenery/Layout.h"
#include "slots/machines/scenery/Sounds.h"
#include "spriter/SpriterMC.h"

namespace zumo {

namespace {
constexpr std::string_view horseSymbols[] = {"324", "337"};
// All in seconds. The gallop has to last longer than soundFade, because the sound starts to fade
// out at their difference.
constexpr double gallop = 2, fadeTime = 0.5, soundFade = 0.6;
constexpr const char* hooves = "soundhorserunning";
} // namespace

std::vector<Ref<Sprite>> Ext_WH_20_RoomModel::createComponents() const {
    auto components = RoomModel::createComponents();
    // Inserting before the last component needs a base list that is not empty.
    components.insert(components.end() - 1, make<Ext_WH_20_AnimContainer>()); // the console stays in front
    return components;
}

ActionList Ext_WH_20_RoomModel::getSpinResultActionList(const SpinVO& spin) const {
    return RoomModel::getSpinResultActionList(spin)
        .replace<ActionPlayWinLineAnimation, Ext_WH_20_ActionPlayWinLineAnimation>()
        .replace<ActionUpdateBonusFreeSpinWin, Ext_WH_20_ActionUpdateBonusFreeSpinWin>();
}

void Ext_WH_20_ActionUpdateBonusFreeSpinWin::execute() {
    // The wording of the message is the sign that is looked for, capitals included. However many
    // wins carry it, the sound is played once.
    if (std::ranges::any_of(spin().answer["wins"].items(), [](auto& win) {
            return text(win["scroll_message"]).find("Additional Free Spins") != std::string::npos;
        }))
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::MORE_MEADOW_SPINS,
                                 SoundOptions{.key = "additional_free_spin"});
    ActionUpdateBonusFreeSpinWin::execute();
}

void Ext_WH_20_ActionPlayWinLineAnimation::playExtraSymAnimation(const WinLineVO& line, int round) {
    const bool isHorse = std::ranges::find(horseSymbols, line.symbolId) != std::end(horseSymbols);
    // The flag is touched only for a horse line, because || stops at the first true side. The
    // first such line skips the base method, so the lines pause until onHorseGone() goes on with
    // them; later ones take the usual way.
    if (!isHorse || std::exchange(_horseAnimPlayed, true))
        return ActionPlayWinLineAnimation::playExtraSymAnimation(line, round);
    listen(WHEvent::HORSE_ANIM_COMPLETE, &Ext_WH_20_ActionPlayWinLineAnimation::onHorseGone);
    dispatch<WHEvent>(WHEvent::PLAY_HORSE_ANIM);
}

void Ext_WH_20_ActionPlayWinLineAnimation::onHorseGone() {
    unlisten(WHEvent::HORSE_ANIM_COMPLETE); // the next one belongs to another spin
    playWinLineAnimation();
}

void Ext_WH_20_AnimContainer::init(const std::vector<Ref<Texture>>& standing, Ref<DisplayObject> galloping, Place place,
                                   Point at, Clock& clock) {
    setTouchable(false);
    _runners[place] = std::move(galloping);
    if (standing.empty()) return;
    auto& horse = _standing[place] = add<Image>(standing[0]);
    // With the pivot at the middle of the lower edge, the horse sways about its hooves.
    horse->setPivot(standing[0]->width() / 2, standing[0]->height());
    horse->setPosition(at);
    horse->setAlpha(0);
    horse->setRotation(-0.02);
    animate(clock, this, horse, 1.7, ease::quadInOut).rotation(0.03).scaleY(1.015).repeat(Motion::forever).yoyo();
}

void Ext_WH_20_AnimContainer::fade(Place place, bool in, Clock& clock) {
    if (auto& horse = _standing[place]) animate(clock, this, horse, fadeTime, ease::linear).alpha(in ? 1 : 0);
}

void Ext_WH_20_AnimContainer::show(Place place, Clock& clock) {
    _place = place;
    // During a gallop neither horse fades in. The new place is remembered, and the end of the
    // gallop brings in the horse that belongs there by then.
    for (auto other : {baseGame, bonusGame}) fade(other, other == place && !_galloping, clock);
}

void Ext_WH_20_AnimContainer::playHorseAnim(Clock& clock, Callback<> gone) {
    auto horse = _runners[_place];
    // Without a runner the caller is told at once, or the win lines would wait for good.
    if (!horse) return gone();
    _galloping = true;
    fade(_place, false, clock);
    addChild(horse);
    const auto whole = horse->localBounds();
    // The pivot is the lower left corner, so x is the left edge. A horse 400 wide runs from 1300
    // to -430 and is then wholly off the screen.
    horse->setPivot(whole.x, whole.bottom());
    horse->setPosition(SlotViewConfig::point(SlotViewConfigRoomKeys::WH_HORSE_ANIM_START));
    animate(clock, this, horse, gallop, ease::linear)
        .x(-whole.width - 30)
        .onEnd([this, horse = horse.get(), gone, &clock] {
            horse->removeFromParent();
            // Cleared before gone() is called, so that whoever hears of the end can already ask
            // for another gallop.
            _galloping = false;
            fade(_place, true, clock);
            gone();
        });
}

void Ext_WH_20_AnimContainerMediator::onRegister() {
    const auto right = SlotViewConfig::point(SlotViewConfigRoomKeys::WH_HORSE_BASEGAME);
    const auto left =
        side->isFree(MachineSide::left) ? SlotViewConfig::point(SlotViewConfigRoomKeys::WH_HORSE_BONUSGAME) : right;
    const auto own = runner("horse_anim"), other = runner("horse_bonus_anim");
    // Both places may share one runner. That works because one gallop runs at a time.
    view().init(room->pictures("horse_basegame"), own, Ext_WH_20_AnimContainer::baseGame, right, *clock);
    view().init(room->pictures("horse_bonusgame"), other ? other : own, Ext_WH_20_AnimContainer::bonusGame, left,
                *clock);
    view().show(Ext_WH_20_AnimContainer::baseGame, *clock);
    listen(WHEvent::PLAY_HORSE_ANIM, &Ext_WH_20_AnimContainerMediator::onPlay);
    listen(SceneryEvent::ENTERED_BONUS_GAME, &Ext_WH_20_AnimContainerMediator::onEnteredBonusGame);
    listen(BonusGameCloseEvent::CLOSE, &Ext_WH_20_AnimContainerMediator::onLeftBonusGame);
}

Ref<DisplayObject> Ext_WH_20_AnimContainerMediator::runner(const char* param) const {
    if (auto rig = room->rig(param, "horse_animation/")) {
        rig->setLoop(true);
        rig->play();
        return rig;
    }
    const auto film = room->pictures(param);
    return film.empty() ? nullptr : make<VistrelMovieClip>(film, 16);
}

void Ext_WH_20_AnimContainerMediator::onPlay() {
    // The winning horses are looked at first. A new spin does not keep this one from coming.
    clock->after(1, this, [this] {
        if (view().isGalloping()) return; // whoever waits hears of that one
        auto sound = room->getParam("horse_sound");
        if (!sound.empty()) {
            auto fade = [this](double volume) {
                dispatch<SoundChangeEvent>(SoundChangeEvent::SMOOTH_CHANGE_VOLUME, hooves, false, volume, soundFade);
            };
            dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound, SoundOptions{.key = hooves, .volume = 0.1});
            fade(1);
            // The sound swells from 0.1 to full in the first 0.6 seconds and sinks again from 2 -
            // 0.6 = 1.4 seconds on, so it is faint when the horse has gone.
            clock->after(gallop - soundFade, this, [fade] { fade(0.1); });
        }
        view().playHorseAnim(*clock, Callback<>(this, &Ext_WH_20_AnimContainerMediator::onGone));
    });
}

void Ext_WH_20_AnimContainerMediator::onGone() { dispatch<WHEvent>(WHEvent::HORSE_ANIM_COMPLETE); }

void installHorses(SlotRoomExtendedVersions& machines) {
    machines.add("ext_wh_20", sceneryMachine()
                                  .roomModel<Ext_WH_20_RoomModel>()
                                  .mediator<Ext_WH_20_AnimContainer, Ext_WH_20_AnimContainerMediator>());
}

} // namespace zumo
