/*
 * Sets up a machine that lights up its scatter wins, and registers its bonus game. The room model
 * adds the light to the room's components and swaps in an action that shows win lines its own way.
 * When that action reaches a scatter that is to be lit it dispatches an event; the mediator hears
 * it, plays a sound and starts the light, and the next spin puts it out. Action and light do not
 * know each other and meet only in that event.
 */
#include "slots/machines/spotlight/Spotlight.h"

#include "slots/core/SoundEvents.h"
#include "slots/machines/spotlight/AlienShooter.h"
#include "slots/machines/spotlight/Layout.h"
#include "slots/machines/spotlight/Sounds.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomModel.h"
#include "slots/spin/WinActions.h"
#include "slots/toolkit/AnimationsPool.h"
#include "spriter/SpriterMCFactory.h"

// CCC_4: Saucer Variety Show
namespace zumo {

namespace {
/// A light that opens over the room, rests on it, and closes again.
class Ext_CCC_4_ScatterAnimation final : public VistrelSprite {
public:
    /// A win of scattered symbols is shown for the first time.
    static constexpr EventType SCATTER_TITLE_ANIMATION{"ScatterTitleAnimationEvent.scatterTitleAnimation"};

    /// Milliseconds of the rig, which plays at a tenth of its speed.
    static constexpr int open = 150, closed = 290;
    // At a tenth of its speed the rig needs 1.5 seconds to reach 150, rests until second 6, and
    // takes 1.4 more to reach 290. This must stay above 1.5, or the closing would begin before the
    // light has paused.
    static constexpr double rest = 6; ///< seconds from the start to the closing

    // Called only if the room has a light. Without it _light stays empty, start() does nothing,
    // and no frame listener is added, which is why look() may use _light unchecked.
    void init(const Ref<SpriterAnimation>& light, Clock& clock) {
        _clock = Ref<Clock>(&clock);
        _light = light;
        setTouchable(false);
        _light->setVisible(false);
        addChild(_light);
        addListener(ENTER_FRAME, this, [this](Event&) { look(); });
    }

    void start() {
        auto* rig = _light ? _light->currentAnimation() : nullptr;
        if (!rig) return;
        // Cancels the timer of an earlier start, which would otherwise close the new light too
        // soon. It also clears _until, so that must be set after it.
        stop();
        _light->setPlaybackSpeed(0.1);
        // It is look() that pauses and ends the rig, not the rig's own last moment.
        _light->setLoop(true);
        _light->setVisible(true);
        _light->play();
        _until = open;
        _rest = _clock->after(rest, this, [this] {
            _until = closed;
            _light->play();
        });
    }
    /// Back to its first moment, which shows nothing.
    void stop() {
        if (_rest) _rest->cancel();
        _until = 0;
        if (_light) _light->stop();
    }

private:
    void look() {
        auto* rig = _light->currentAnimation();
        // Between two goals _until is 0 and the frames pass without effect.
        if (_until == 0 || !rig || rig->currentTime() <= _until) return;
        if (_until == open) {
            // A frame seldom falls exactly on 150, so the rig is put back and rests on the same
            // picture each time.
            rig->setCurrentTime(open);
            _light->pause();
        } else {
            _light->stop();
            _light->setVisible(false);
        }
        _until = 0;
    }

    Ref<SpriterAnimation> _light;
    Ref<Clock> _clock;
    Ref<Timer> _rest;
    int _until = 0; ///< where the rig pauses or ends next; 0: it stands
};

class Ext_CCC_4_ScatterAnimationMediator final : public SlotsMediator<Ext_CCC_4_ScatterAnimation> {
    void onRegister() override {
        listen(Ext_CCC_4_ScatterAnimation::SCATTER_TITLE_ANIMATION, &Ext_CCC_4_ScatterAnimationMediator::onScatter);
        listen(SlotMachineEvent::START_SPIN, &Ext_CCC_4_ScatterAnimationMediator::onSpin);
        auto rig = config->getAsset(room->getParam("scatter_spotlight"));
        // Leaves the view without a light, while the listeners above remain: the sound of a
        // scatter is still played.
        if (!rig || !SlotViewConfig::enabled(SlotViewConfigRoomKeys::FLAG_CCC_SCATTER_LASER_ENABLED)) return;
        auto light = SpriterMCFactory::createSpriterMC("scatterSpotlight", rig->remoteUrl,
                                                       {.atlas = room->animations().getAtlasPool("CCC_spotlight")},
                                                       SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
        light->setPosition(SlotViewConfig::point(SlotViewConfigRoomKeys::CCC_SCATTER_SPOT_LIGHT));
        light->setScale(1 + 0.93); // its pictures are soft, and small
        view().init(light, *clock);
    }
    void onScatter() {
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::SPOTLIGHT, SoundOptions{.key = "scatter_spotlight"});
        view().start();
    }
    void onSpin() { view().stop(); }

    Inject<SlotRoom> room;
    Inject<ConfigManager> config;
    Inject<Clock> clock{"room"};
};

class Ext_CCC_4_ActionPlayWinLineAnimation : public ActionPlayWinLineAnimation {
protected:
    /// Whether a scatter stands in the limelight now.
    virtual bool isLit(int round) { return round == 1; }
    void tell(const WinLineVO& line) override {
        if (line.mode != WinMode::scatter) return ActionPlayWinLineAnimation::tell(line);
        // Three scatters that pay 500 are told as "3 SCATTER" with the value 500, in place of the
        // text for a line.
        MessageLinePaysVO pays{.value = line.pays, .type = fmt::format("{} SCATTER", line.count)};
        dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.linePays = pays});
    }

private:
    void playExtraSymAnimation(const WinLineVO& line, int round) override {
        // The order of the two tests matters: isLit() may count its calls, and other lines must
        // not be counted.
        if (line.mode == WinMode::scatter && isLit(round))
            dispatch(Ext_CCC_4_ScatterAnimation::SCATTER_TITLE_ANIMATION);
        ActionPlayWinLineAnimation::playExtraSymAnimation(line, round);
    }
};

/// In classic rooms every third scatter is lit and told, whatever the round.
class ClassicScatterLines final : public Ext_CCC_4_ActionPlayWinLineAnimation {
    // Scatters 0, 3, 6 and so on are lit, and each call moves the count on. tell() reads the count
    // without changing it, so the two agree on a scatter if tell() comes first.
    bool isLit(int) override { return _shown++ % 3 == 0; }
    void tell(const WinLineVO& line) override {
        if (line.mode != WinMode::scatter || _shown % 3 == 0) Ext_CCC_4_ActionPlayWinLineAnimation::tell(line);
    }

    int _shown = 0; ///< scatters
};

class Ext_CCC_4_RoomModel final : public RoomModel {
public:
    std::vector<Ref<Sprite>> createComponents() const override {
        auto components = RoomModel::createComponents();
        components.push_back(make<Ext_CCC_4_ScatterAnimation>());
        return components;
    }
    ActionList getSpinResultActionList(const SpinVO& spin) const override {
        // Takes the place of the usual action and leaves the rest of the list as it is.
        return RoomModel::getSpinResultActionList(spin)
            .replace<ActionPlayWinLineAnimation, Ext_CCC_4_ActionPlayWinLineAnimation>();
    }
};
} // namespace

void installSpotlight(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners) {
    // Names the class that the room model above puts in, not the base class, so both replacements
    // must keep to the same type.
    manners.inClassicRooms(
        [](Manner& classic) { classic.replace<Ext_CCC_4_ActionPlayWinLineAnimation, ClassicScatterLines>(); });
    machines.add("ext_ccc_4", MachineExtension()
                                  .roomModel<Ext_CCC_4_RoomModel>()
                                  .mediator<Ext_CCC_4_ScatterAnimation, Ext_CCC_4_ScatterAnimationMediator>());
    games.add<BonusGameCCC, BonusGameCCCMediator>(".ccc.BonusGameCCC");
    // Pairs of a field in the popup and a key in the record that the mediator hands over. A key
    // renamed there must be renamed here.
    games.addFiller(".ccc.BonusGameCCCIntroPopupFormater", {{{"rule_txt", "rule"}}});
    games.addFiller(".ccc.BonusGameCCCSummaryPopupFormater", {{{"totalWin", "totalWin"},
                                                               {"alienScore", "alienScore"},
                                                               {"betPerLine", "betPerLine"},
                                                               {"bonusWin", "bonusWin"}}});
}

} // namespace zumo
