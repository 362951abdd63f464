/*
 * Keeps the number of waiting free spins beside the reels in step with the server. The room model
 * adds steps to the action lists of spins and bonus games; those for the meter only dispatch
 * events, which the mediator turns into a count and places on the stage for the view. A loaded
 * state sets the number at once, while a shown spin goes through collect, which can let symbols
 * fly in before the number changes and pulses. What differs between machines sits in the virtual
 * greet, collect, soundLanding and showState.
 */
#include "slots/machines/freespinmeter/FreeSpinMeter.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/freespinmeter/ClassicMeter.h"
#include "slots/machines/freespinmeter/Layout.h"
#include "slots/room/Layout.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomInit.h"
#include "slots/shell/Layout.h"
#include "spriter/SpriterMC.h"

namespace zumo {

namespace Room = SlotViewConfigRoomKeys;

std::vector<Ref<Sprite>> Ext_SHD_11_RoomModel::createComponents() const {
    auto components = RoomModel::createComponents();
    components.push_back(make<Ext_SHD_11_BoneAccumulator>());
    return components;
}

ActionList Ext_SHD_11_RoomModel::getSpinResultActionList(const SpinVO& spin) const {
    auto steps = RoomModel::getSpinResultActionList(spin);
    // A machine that plays free spins gets the wild conversion instead of the meter's update, so
    // its spins never send UPDATE_COUNT.
    if (playsFreeSpins(spin.machineId)) return steps.addAfter<ActionMachineShow, ActionProcessWildConversionSymbols>();
    return steps.addAfter<ActionMachineShow, ActionUpdateAccumulator>();
}

ActionList Ext_SHD_11_RoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return RoomModel::getBonusActionList(bonus).add<ActionInitMachineAccumulatorAfterBonusEnd>();
}

std::string_view Ext_SHD_11_RoomModel::tileParam(int machineId) const {
    return playsFreeSpins(machineId) ? "bonus_machine_bg_tile" : "machine_bg_tile";
}
std::string_view Ext_SHD_11_RoomModel::borderParam(int machineId) const {
    return playsFreeSpins(machineId) ? "bonus_machine_border" : "machine_border";
}

void Ext_SHD_11_BoneAccumulator::init(std::vector<Ref<Texture>> looks, const Ref<Texture>& collected) {
    _looks = std::move(looks);
    _collected = collected;
    auto place = SlotViewConfig::row(Room::BONE_SYMBOL_POS);
    if (!_looks.empty()) {
        _meter = add<Image>(_looks[0]);
        _meter->setPosition(place[0], place[1]);
    }
    // The field is taller than its letters: letters of 52 get a height of 67.6.
    _text = add<TextField>(place[4], place[5] * 1.3, "");
    _text->setFont("Futura std Medium");
    _text->setFontSize(place[5]);
    _text->setColor(0xFFFFFF);
    _text->setAutoFit(true);
    // The row gives the centre of the number, and the pulse in countTo has to grow from there too.
    _text->centerPivot();
    _text->setPosition(place[2], place[3]);
    setTouchable(false);
}

void Ext_SHD_11_BoneAccumulator::setCount(std::int64_t count) {
    _count = count;
    _text->setText(fmt::to_string(count));
}

void Ext_SHD_11_BoneAccumulator::collect(const std::vector<Point>& from, std::int64_t count, Clock& clock) {
    // With nowhere to fly from, or no picture to fly, the count changes at once.
    if (from.empty() || !_collected) return countTo(count, clock);
    auto place = SlotViewConfig::row(Room::BONE_SYMBOL_POS);
    for (auto& start : from) {
        auto flying = add<Image>(_collected);
        flying->centerPivot();
        // These are places on the stage, set in the meter's own coordinates, so the two agree only
        // while this sprite sits unscaled at the stage's origin.
        flying->setPosition(start);
        animate(clock, this, flying, 0.6, ease::linear)
            .x(place[6])
            .y(place[7])
            .scale(0.6)
            .rotation(0.6981)
            .onEnd([this, flying = flying.get(), last = &start == &from.back(), count, &clock] {
                flying->removeFromParent();
                // All flights take equally long, so the last one speaks for the rest: three
                // symbols give one flash and one change of the number.
                if (!last) return;
                flash(clock);
                countTo(count, clock);
            });
    }
}

void Ext_SHD_11_BoneAccumulator::countTo(std::int64_t count, Clock& clock) {
    // Compared before setCount overwrites the old count. A count that stays the same gets no
    // pulse.
    bool isNew = count != _count;
    setCount(count);
    if (!isNew) return;
    // A pulse from an earlier count would pull at the same scale and colour as the new one.
    stopMotionsOf(_text.get());
    auto pulse = make<Timeline>(this);
    pulse->then(tween(this, _text, 1, ease::quadInOut).scale(1.25).color(0xFFFF00));
    pulse->then(tween(this, _text, 0.1).scale(1).color(0xFFFFFF));
    pulse->start(clock);
}

void Ext_SHD_11_BoneAccumulator::showState(const Ref<Texture>& picture) {
    // Without a picture the earlier one stays, so a room that lacks one of them never loses what
    // it shows.
    if (!picture) return;
    if (_state) _state->removeFromParent();
    const auto place = SlotViewConfig::row(Room::BASE_GAME_LK_POS);
    _state = add<Image>(picture);
    _state->setPosition(place[2], place[3]);
}

void Ext_SHD_11_BoneAccumulator::flash(Clock& clock) {
    // The second look is the lit one. This also keeps the flash away from a meter without any
    // look, where _meter was never made.
    if (_looks.size() < 2) return;
    for (int i = 0; i < 3; ++i)
        for (bool isLit : {true, false})
            clock.after(0.2 * i + (isLit ? 0 : 0.1), this, [this, isLit] { _meter->setTexture(_looks[isLit]); });
}

void Ext_SHD_11_BoneAccumulatorMediator::onRegister() {
    auto collected = room->pictures("bone");
    if (collected.empty()) collected = room->pictures("LK_diamondPaw");
    // Comes before the listeners, because setCount writes to a text field that init makes. Without
    // a picture to collect, the meter works but nothing flies.
    view().init(room->pictures("room_meter"), collected.empty() ? nullptr : collected[0]);
    listen(SlotMachineEvent::STATE_LOADED, &Ext_SHD_11_BoneAccumulatorMediator::onMachineLoaded);
    listen(ActionUpdateAccumulator::UPDATE_COUNT, &Ext_SHD_11_BoneAccumulatorMediator::onSpinShown);
    // Until then what has just landed is still on its way.
    listen(SceneryEvent::ENTERED_BONUS_GAME, &Ext_SHD_11_BoneAccumulatorMediator::onBonus);
    listen(RoomEvent::AFTER_BONUS_END, &Ext_SHD_11_BoneAccumulatorMediator::onBonusOver);
}

void Ext_SHD_11_BoneAccumulatorMediator::addFigure() {
    auto figure = room->rig("dalmation_base_anim", "base_dalmation_anim/");
    if (!figure) return;
    figure->setTouchable(false);
    figure->setLoop(false);
    figure->setPosition(SlotViewConfig::point(Room::BASE_GAME_DALMATION_ANIM_POS));
    view().addChild(figure);
    greet(figure);
}

void Ext_SHD_11_BoneAccumulatorMediator::greet(const Ref<SpriterMC>& figure) {
    // Listens before it plays, so that the end of this single run is not missed.
    figure->addListener(SpriterMC::COMPLETE, figure.get(), &SpriterMC::cleanUp);
    figure->play();
}

void Ext_SHD_11_BoneAccumulatorMediator::onMachineLoaded(SlotMachineEvent& event) {
    // The first load of whichever machine brings the figure, before the checks below can return.
    // Later loads, such as the one after a bonus game, do not bring it again.
    if (!std::exchange(_greeted, true)) addFigure();
    auto& meter = event.data()["go_wild_bonus_data"];
    // The meter follows the main machine alone. A state without a count leaves the number as it
    // is, rather than setting it to zero.
    if (event.machineId != room->machines().mainMachineId() || !present(meter["feature_pending_count"])) return;
    view().setCount(whole(meter["feature_pending_count"]));
    showState(meter["bonus_data"]);
}

void PawMeterMediator::showState(const Value& told) {
    // The exact wording decides: any other text, or none, counts as not yet full.
    const bool isFull = text(told["free_spins_msg"]) == "Maximum FREE SPINS Reached";
    const auto pictures = room->pictures(isFull ? "meter_spinsMax" : "meter_spinsEarned");
    view().showState(pictures.empty() ? nullptr : pictures[0]);
}

void Ext_SHD_11_BoneAccumulatorMediator::onSpinShown(SlotMachineEvent& event) {
    auto& count = event.data()["go_wild_bonus_data"]["feature_pending_count"];
    // Here "bonus_data" stands beside "go_wild_bonus_data", while a loaded state has it inside.
    if (present(count)) collect(whole(count), event.data()["bonus_data"]);
}

void Ext_SHD_11_BoneAccumulatorMediator::collect(std::int64_t count, const Value& told) {
    std::vector<Point> landed;
    auto origin = SlotViewConfig::point(Room::MACHINE_PLACE);
    // Each entry maps reels to rows, with the reel as a text key: {"2": 1} is row 1 of reel 2. The
    // cell's centre is counted from the machine, so the machine's place is added to get one on the
    // stage.
    for (auto& places : told["highlightBoneSymbol"].items())
        for (auto& [reel, row] : membersOf(places)) {
            auto cell = room->machines().main()->getVO()->centerOf(static_cast<int>(whole(Value(reel))),
                                                                   static_cast<int>(whole(row)));
            landed.push_back(origin + cell);
        }
    // When nothing has landed there is no sound, and the view changes the count without a flight.
    if (!landed.empty()) soundLanding();
    view().collect(landed, count, *clock);
}

void Ext_SHD_11_BoneAccumulatorMediator::play(const std::string& sound, std::string channel) {
    if (!sound.empty()) dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound, SoundOptions{.key = std::move(channel)});
}

void ActionUpdateAccumulator::execute() {
    dispatch<SlotMachineEvent>(UPDATE_COUNT, spin().machineId, spin().win.featureData);
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.message = scrollMessage(spin().answer)});
    // Completes right away: the next step does not wait for the flight or the pulse.
    actionCompleted();
}

void ActionInitMachineAccumulatorAfterBonusEnd::execute() {
    class ActionLoadMeter final : public ActionLoadMachine {
        void onLoaded(SlotMachineModel&, const ServerAnswer& answer) override {
            // The model is left alone and only the event goes out. For the main machine,
            // onMachineLoaded then sets the new number without a flight or a pulse.
            dispatch<SlotMachineEvent>(SlotMachineEvent::STATE_LOADED, machineId, answer);
            actionCompleted();
        }
    };
    // Without an answer he plays on with what he sees.
    run(ActionList::of<ActionLoadMeter>(), [this](FlowEnd) { actionCompleted(); });
}

void ActionProcessWildConversionSymbols::execute() {
    auto& reels = machine()->getVO()->reels;
    // Reels, then rows, then the symbol's name: {"3": {"0": "X"}} puts X into row 0 of reel 3.
    for (auto& [reelId, rows] : membersOf(spin().win.featureData["wild_converstion"]))
        for (auto& [row, symbol] : membersOf(rows)) {
            auto reel = static_cast<std::size_t>(whole(Value(reelId)));
            // Skips reels the machine does not have; a negative number becomes a huge one in the
            // cast and is skipped too.
            if (reel < reels.size())
                reels[reel]->put(static_cast<int>(whole(Value(row))), room->symbols().get(text(symbol)));
        }
    actionCompleted();
}

void installFreeSpinMeter(SlotRoomExtendedVersions& machines, Manners& manners) {
    installClassicMeter(manners);
    const auto both = MachineExtension().roomModel<Ext_SHD_11_RoomModel>().music({.volume = 0.72});
    using Meter = Ext_SHD_11_BoneAccumulator;
    // Each machine copies the common part, so the mediator given to one does not reach the other.
    machines.add("ext_shd_11", MachineExtension(both).mediator<Meter, Ext_SHD_11_BoneAccumulatorMediator>());
    machines.add("ext_lk_17", MachineExtension(both).mediator<Meter, PawMeterMediator>());
}

} // namespace zumo
