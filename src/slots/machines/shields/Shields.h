#pragma once

#include "runtime/display/TextField.h"
#include "slots/bonus/BonusGames.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"
#include "slots/spin/SpinActions.h"
#include "spriter/SpriterMC.h"

// RT_12: Camper Van Coast, and Fox and Fob after it
namespace zumo {

/// Machines whose symbols of one kind bear numbers. They fly into a column beside the reels and raise the jackpot above
/// it; a full column wins the bonus game that is played for that.
class Ext_Room_RT_12_RoomModel : public RoomModel {
public:
    const Class& getMainMachineModelClass() const override;
    std::vector<Ref<Sprite>> createComponents() const override;
    ActionList getSpinResultActionList(const SpinVO& spin) const override;
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;
};

class RTEvents final : public GameEvent {
public:
    /// The jackpot's game has been won and is about to begin.
    static constexpr EventType SHIELD_ANIMATION_BEGIN{"RTEvents.shield.animation.begin"};
    /// It is over. Data: the server's answer to that.
    static constexpr EventType JACKPOT_BONUS_END{"RTEvents.jackpot.bonus.end"};

    using GameEvent::GameEvent;
};

/// Five places for shields, and the jackpot that they have raised.
class Ext_RT_12_ShieldAccumulator final : public VistrelSprite {
public:
    static constexpr std::size_t places = 5;
    static constexpr double flight = 0.6, pulse = 0.3;
    /// What `playWinAnimation` takes.
    static constexpr double fullColumn = 0.5 + 2 * places * pulse;
    /// On the own channel: a shield swells.
    static constexpr EventType PULSE{"RTEvents.shield.collect.sound"};
    /// On the own channel: one more is in its place.
    static constexpr EventType COLLECTED{"RTEvents.shield.collected"};

    /// `looks` of a shield: its empty place, the shield, the same in bright light. Some rooms have a panel behind them.
    void init(const Ref<Texture>& panel, std::vector<Ref<Texture>> looks, Clock& clock);
    /// Some rooms have a rig around the jackpot, which moves when that rises.
    void addMeter(const Ref<SpriterAnimation>& meter);
    /// `none` stands there for an empty one.
    void show(std::int64_t jackpot, const char* none);
    void fill(std::int64_t shields);
    /// Lets them fly in from these places on the stage, and counts the jackpot up.
    void collect(const std::vector<Point>& from, std::int64_t shields, std::int64_t jackpot);
    /// The same where they don't fly: those that are new light up in their places, at once or one after another.
    void light(std::int64_t before, std::int64_t shields, std::int64_t jackpot, bool inTurn);
    /// All shields, down and up again.
    void playWinAnimation();

private:
    enum Look { empty, full, lit };
    Image& shield(std::size_t fromBelow) const { return *_shields[places - 1 - fromBelow]; }
    /// Lets one swell, after which it is a full one.
    void addPulse(Timeline& show, Image& shield, EventType heard = PULSE);
    void raiseTo(std::int64_t jackpot, double after);

    std::vector<Ref<Texture>> _looks;
    std::vector<Ref<Image>> _shields; ///< the topmost first
    Ref<Image> _panel;
    Ref<SpriterAnimation> _meter;
    Ref<TextField> _text;
    Ref<Clock> _clock;
    std::int64_t _jackpot = 0;
    std::int64_t _count = 0;
};

class Ext_RT_12_ShieldAccumulatorMediator : public SlotsMediator<Ext_RT_12_ShieldAccumulator> {
public:
    void onRegister() override;

protected:
    /// What stands there while there is no jackpot.
    virtual const char* none() const { return "0"; }
    /// What a spin has brought: the server's "jackpot_data".
    virtual void collect(const Value& jackpot);

    Inject<SlotRoom> room;

private:
    void onMachineLoaded(SlotMachineEvent& event);
    void onSpinShown(SlotMachineEvent& event);
    void onJackpotGameOver(RTEvents& event);
    void play(std::string_view sound, const char* channel);

    Inject<Clock> clock{"room"};
};

/// A step that shows what a spin has brought for the column. It takes its time, and none when there was nothing.
class ShieldAction : public SpinAction {
protected:
    virtual bool hasSome() const;
    /// The event carries the server's "jackpot_data".
    void show(EventType type, double seconds);
    const Value& jackpot() const { return spin().win.featureData["jackpot_data"]; }
};

/// The shields show their numbers.
class ActionPreUpdateAccumulatorRt final : public ShieldAction {
public:
    static constexpr EventType PREUPDATE_COUNT{"AccumulationEvent.preupdateCount"};
    void execute() override { show(PREUPDATE_COUNT, 2.4); }
};

/// They leave for the column.
class ActionUpdateAccumulatorRt final : public ShieldAction {
public:
    static constexpr EventType UPDATE_COUNT{"AccumulationEvent.updateCount"};
    void execute() override { show(UPDATE_COUNT, 2); }
};

/// A full column celebrates before its game begins.
class ActionPlayFullColumn final : public SpinAction {
    void execute() override;
};

void installShields(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners);

} // namespace zumo
