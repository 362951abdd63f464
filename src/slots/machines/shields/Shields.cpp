/*
 * Runs a column of five shields and the jackpot above it, from the server's data to the pictures.
 * The room model adds two steps to a spin, which send the jackpot data as events: the machine's
 * mediator answers the first with numbers on the symbols, the accumulator's mediator the second
 * with shields that fly into the column. The view keeps the count and the amount from one spin to
 * the next, and the server's figures set them anew. When the jackpot's game is won, a further step
 * lets the whole column pulse before that game begins, and its end empties the column.
 */
#include "slots/machines/shields/Shields.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/shields/ClassicShields.h"
#include "slots/machines/shields/DiceBoard.h"
#include "slots/machines/shields/Layout.h"
#include "slots/machines/shields/Pairs.h"
#include "slots/machines/shields/ShieldMachine.h"
#include "slots/machines/shields/Themes.h"
#include "slots/room/Layout.h"
#include "slots/spin/BonusActions.h"

namespace zumo {

namespace Room = SlotViewConfigRoomKeys;

const Class& Ext_Room_RT_12_RoomModel::getMainMachineModelClass() const {
    return classOf<Ext_Room_RT_12_MachineModel>();
}

std::vector<Ref<Sprite>> Ext_Room_RT_12_RoomModel::createComponents() const {
    auto components = RoomModel::createComponents();
    // Bare until its mediator registers and calls init with the room's pictures; installShields
    // pairs the two.
    components.push_back(make<Ext_RT_12_ShieldAccumulator>());
    return components;
}

ActionList Ext_Room_RT_12_RoomModel::getSpinResultActionList(const SpinVO& spin) const {
    // The order matters: the symbols show their numbers first, then their shields leave for the
    // column.
    return RoomModel::getSpinResultActionList(spin).addAfter<ActionMachineShow>(
        ActionList::of<ActionPreUpdateAccumulatorRt, ActionUpdateAccumulatorRt>());
}

ActionList Ext_Room_RT_12_RoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    auto steps = RoomModel::getBonusActionList(bonus);
    // Other bonus games keep the usual steps.
    if (bonus->bonusGameId != shieldThemeOf(*room).jackpotGame) return steps;
    // No symbols have won it, but the column. So it is when an earlier visit left it behind.
    return steps.remove<ActionTriggerBonus>().addBefore<ActionPlayBonusGame, ActionPlayFullColumn>();
}

void Ext_RT_12_ShieldAccumulator::init(const Ref<Texture>& panel, std::vector<Ref<Texture>> looks, Clock& clock) {
    if (looks.size() <= lit) throw std::runtime_error("the column of shields has no pictures");
    _clock = Ref<Clock>(&clock);
    _looks = std::move(looks);
    auto place = SlotViewConfig::row(Room::BASE_GAME_RT_POS);
    if (panel) {
        _panel = add<Image>(panel);
        _panel->centerPivot();
        // The pivot is in the middle so that the panel swells evenly in raiseTo; half its size is
        // added to keep its corner at place[0], place[1].
        _panel->setPosition(place[0] + panel->width() / 2, place[1] + panel->height() / 2);
    }
    for (std::size_t i = 0; i < places; ++i) {
        auto shield = add<Image>(_looks[empty]);
        shield->centerPivot();
        // With a start of 100 and a step of 60 they stand at 100, 160, 220, 280 and 340. The step
        // must be positive, as shield() counts from the last one upwards.
        shield->setPosition(place[6], place[7] + place[8] * static_cast<double>(i));
        _shields.push_back(shield);
    }
    _text = add<TextField>(place[4], place[5] * 1.3, "0",
                           TextStyle{.font = "FuturaCondensedExtraBold", .size = place[5], .color = 0xFFF04A});
    _text->setAutoFit(true);
    _text->centerPivot();
    _text->setPosition(place[2], place[3]);
    setTouchable(false);
}

// Call it after init and before a shield pulses: it takes its place from the amount, and goes
// under the last child, which is the amount only until addPulse lifts a shield above it.
void Ext_RT_12_ShieldAccumulator::addMeter(const Ref<SpriterAnimation>& meter) {
    _meter = meter;
    meter->setLoop(false);
    meter->setPosition(_text->x(), _text->y() + _text->height() / 2);
    addChildAt(meter, children().size() - 1); // the amount stays legible
}

void Ext_RT_12_ShieldAccumulator::show(std::int64_t jackpot, const char* none) {
    _jackpot = jackpot;
    _text->setText(jackpot > 0 ? formatUint(jackpot) : none);
}

void Ext_RT_12_ShieldAccumulator::fill(std::int64_t shields) {
    // Counts outside 0 to 5 are cut to that range. A count of 2 fills the two lowest places.
    _count = std::clamp<std::int64_t>(shields, 0, places);
    for (std::size_t i = 0; i < places; ++i)
        shield(i).setTexture(_looks[static_cast<std::int64_t>(i) < _count ? full : empty]);
}

// Goes on from the present count, which rises when a shield takes off, not when it lands, so that
// each gets its own place. With 4 in the column, 6 announced and two starts, the first flies to
// the top place and the second is left out.
void Ext_RT_12_ShieldAccumulator::collect(const std::vector<Point>& from, std::int64_t shields, std::int64_t jackpot) {
    for (auto& start : from) {
        if (_count >= std::min<std::int64_t>(shields, places)) break;
        auto& place = shield(static_cast<std::size_t>(_count++));
        auto flying = add<Image>(_looks[full]);
        flying->centerPivot();
        flying->setPosition(start);
        flying->setScale(1.6);
        animate(*_clock, this, flying, flight, ease::quadIn)
            .x(place.x())
            .y(place.y())
            .scale(1)
            .onEnd([this, flying = flying.get(), place = Ref(&place)] {
                // The flying picture was a copy. The shield in the column takes over where it
                // landed, pulses, and reports COLLECTED once it has swollen.
                flying->removeFromParent();
                auto show = make<Timeline>(this);
                addPulse(*show, *place);
                show->call([this] { dispatchNativeEvent(COLLECTED); });
                show->start(*_clock);
            });
    }
    raiseTo(jackpot, flight);
}

// Counts from the old amount to the new one in a second, after the wait that lets flying shields
// land.
void Ext_RT_12_ShieldAccumulator::raiseTo(std::int64_t jackpot, double after) {
    auto rise = make<Timeline>(this);
    rise->wait(after);
    if (_meter) {
        _meter->stop();
        rise->call([meter = _meter.get()] { meter->play(); });
    }
    if (_panel) {
        rise->then(tween(this, _panel, 0.15).scale(1.05));
        rise->then(tween(this, _panel, 0.25).scale(1));
    }
    rise->start(*_clock);
    animate(*_clock, this, _text, 1, ease::linear)
        .number(static_cast<double>(_jackpot), static_cast<double>(jackpot),
                [text = _text.get()](double value) { text->setText(formatUint(std::llround(value))); })
        .delay(after);
    // Set at once, though the text is still counting, so the next rise starts from the true
    // amount. It must stay below the tween, which reads the old one.
    _jackpot = jackpot;
}

// In turn, the new shields share one timeline; otherwise each has its own and they swell together.
// From 3 to 5 that takes 0.6 or 0.3 seconds. If they fill the column together, PULSE is heard
// instead of COLLECTED.
void Ext_RT_12_ShieldAccumulator::light(std::int64_t before, std::int64_t shields, std::int64_t jackpot, bool inTurn) {
    fill(before);
    const auto count = std::min<std::int64_t>(shields, places);
    auto show = make<Timeline>(this);
    for (; _count < count; ++_count) {
        if (!inTurn) show = make<Timeline>(this);
        addPulse(*show, shield(static_cast<std::size_t>(_count)), count == places && !inTurn ? PULSE : COLLECTED);
        if (!inTurn) show->start(*_clock);
    }
    if (inTurn) show->start(*_clock);
    raiseTo(jackpot, 0);
}

// Only appends to the timeline; the caller starts it. The steps keep a bare reference to the
// shield, which lives on in _shields.
void Ext_RT_12_ShieldAccumulator::addPulse(Timeline& show, Image& shield, EventType heard) {
    show.call([this, &shield, heard] {
        addChild(Ref(&shield)); // above its neighbours
        shield.setTexture(_looks[lit]);
        dispatchNativeEvent(heard);
    });
    show.then(tween(this, &shield, pulse * 2 / 3).scale(1.4));
    show.then(tween(this, &shield, pulse / 3).scale(1));
    show.call([this, &shield] { shield.setTexture(_looks[full]); });
}

// Takes 0.5 + 10 * 0.3 = 3.5 seconds, which is fullColumn. ActionPlayFullColumn waits that long,
// so a change to the pause or the number of pulses must be made there too.
void Ext_RT_12_ShieldAccumulator::playWinAnimation() {
    auto show = make<Timeline>(this);
    show->wait(0.5);
    for (auto& shield : _shields) addPulse(*show, *shield);
    for (auto& shield : std::vector(_shields.rbegin(), _shields.rend())) addPulse(*show, *shield);
    show->start(*_clock);
    // Each pulse ends with the full picture, so the column is full now, whatever it held before.
    _count = places;
}

void Ext_RT_12_ShieldAccumulatorMediator::onRegister() {
    const auto& theme = shieldThemeOf(*room);
    auto panel = room->pictures("shield_panel");
    // This comes before addMeter and show, as both use the text that init creates.
    view().init(panel.empty() ? nullptr : panel[0], room->pictures(theme.shields), *clock);
    if (auto meter = room->rig(theme.meter, std::string(theme.meterFolder))) view().addMeter(meter);
    view().show(0, none());
    listenToView(Ext_RT_12_ShieldAccumulator::PULSE,
                 [this](Event&) { play(shieldThemeOf(*room).pulse, "Shield_Animation_Sound"); });
    listenToView(Ext_RT_12_ShieldAccumulator::COLLECTED,
                 [this](Event&) { play(shieldThemeOf(*room).collected, "Shield_Collect_Sound"); });
    listen(SlotMachineEvent::STATE_LOADED, &Ext_RT_12_ShieldAccumulatorMediator::onMachineLoaded);
    listen(ActionUpdateAccumulatorRt::UPDATE_COUNT, &Ext_RT_12_ShieldAccumulatorMediator::onSpinShown);
    listen(RTEvents::SHIELD_ANIMATION_BEGIN, [this](Event&) { view().playWinAnimation(); });
    listen(RTEvents::JACKPOT_BONUS_END, &Ext_RT_12_ShieldAccumulatorMediator::onJackpotGameOver);
}

void Ext_RT_12_ShieldAccumulatorMediator::play(std::string_view sound, const char* channel) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, std::string(sound), SoundOptions{.key = channel});
}

void Ext_RT_12_ShieldAccumulatorMediator::onMachineLoaded(SlotMachineEvent& event) {
    auto& meter = event.data()["feature_data"]["jackpot_pending_data"];
    // Without pending data the column stays as it is.
    if (event.machineId != room->machines().mainMachineId() || !present(meter)) return;
    view().show(whole(meter["jackpot_amount"]), none());
    view().fill(whole(meter["shield_count"]));
}

void Ext_RT_12_ShieldAccumulatorMediator::onSpinShown(SlotMachineEvent& event) { collect(event.data()); }

// Wins with a place on the reels fly; others are added to the starting count. With 2 before, 4 now
// and one of two wins off the reels, the column is filled to 3 and one shield flies to the fourth
// place.
void Ext_RT_12_ShieldAccumulatorMediator::collect(const Value& jackpot) {
    std::vector<Point> landed;
    auto origin = SlotViewConfig::point(Room::MACHINE_PLACE);
    auto machine = room->machines().main()->getVO();
    auto before = whole(jackpot["previous_shield_count"]);
    for (auto& win : jackpot["wins"].items()) {
        const auto reel = whole(win["position"][0]), row = whole(win["position"][1]);
        if (reel < 0 || reel >= std::ssize(machine->reels) || row < 0 ||
            row >= machine->reels[static_cast<std::size_t>(reel)]->rows) {
            ++before; // it comes from nowhere, and is just there
            continue;
        }
        auto cell = machine->centerOf(static_cast<int>(reel), static_cast<int>(row));
        landed.push_back(origin + cell);
    }
    // A game that was cut off may have left an older column.
    view().fill(before);
    // Must follow fill, since it counts on from there.
    view().collect(landed, whole(jackpot["current_shield_count"]), whole(jackpot["current_amount"]));
}

void Ext_RT_12_ShieldAccumulatorMediator::onJackpotGameOver(RTEvents& event) {
    // A game without a win keeps the amount and empties just the column.
    if (whole(event.data()["jackpotWins"]) > 0) view().show(0, none());
    view().fill(0);
}

bool ShieldAction::hasSome() const {
    auto& counts = jackpot()["shield_multiplier"]; // which servers say as a number, a text or a list
    // A list or record counts as set when it has entries, even if they are zeros; a number or text
    // must differ from zero.
    const bool isSet = counts.isList() || counts.isRecord() ? !counts.empty() : truthy(counts) && number(counts) != 0;
    return isSet && !jackpot()["wins"].empty();
}

void ShieldAction::show(EventType type, double seconds) {
    // Completes at once, so that a spin without shields is not held up.
    if (!hasSome()) return actionCompleted();
    dispatch<SlotMachineEvent>(type, spin().machineId, jackpot());
    after(seconds, [this] { actionCompleted(); });
}

void ActionPlayFullColumn::execute() {
    dispatch<RTEvents>(RTEvents::SHIELD_ANIMATION_BEGIN);
    after(Ext_RT_12_ShieldAccumulator::fullColumn, [this] { actionCompleted(); });
}

void installShields(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners) {
    // Each theme's machine gets the same classes; what differs is looked up by room in
    // shieldThemeOf.
    for (auto& theme : shieldThemes)
        machines.add(std::string(theme.machine),
                     MachineExtension()
                         .roomModel<Ext_Room_RT_12_RoomModel>()
                         .mediator<Ext_RT_12_SlotMachineView, Ext_RT_12_SlotMachineMediator>()
                         .mediator<Ext_RT_12_ShieldAccumulator, Ext_RT_12_ShieldAccumulatorMediator>());
    installClassicShields(manners);
    installDiceBoards(games);
    installPairs(games);
}

} // namespace zumo
