/*
 * Plays the bonus game on the nine reels, from loading them as a second machine to showing the
 * total. The mediator loads reels and background, shows the intro, and only then lets the view
 * build its screen. The player's button starts the first spin, and onSpinEnded starts the next
 * ones until none is left. In each spin onAnswer has to store the win before onWin counts it up,
 * and onWin has to update the spins left before onSpinEnded looks at them.
 */
#include "slots/machines/ninereels/SpinToWin.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/room/SpinEvents.h"
#include "slots/shell/Backdrop.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

// The order of the calls is the order of drawing: the backdrop lowest, then the texts, the reels,
// the images and the button on top. The clock is kept first, since count needs it.
void Bonus3x3View::initGameScreen(const Ref<Texture>& background, const Ref<Sprite>& machine,
                                  const AnimationsPool& pictures, Clock& clock) {
    _clock = Ref<Clock>(&clock);
    addChildAt(make<Backdrop>(background, Backdrop::drawnOut), 0);
    for (auto& [name, box] : vo().assets["TextBox"].members()) {
        auto field = add<TextField>(
            number(box["width"], 0), number(box["height"], 0), text(box["text"]),
            TextStyle{.font = text(box["font_family"]), .size = number(box["font_size"], 0), .color = 0xFFFFFF});
        field->setAutoFit(true);
        field->setTouchable(false);
        field->setVisible(number(box["visible"], 1) != 0);
        field->setPosition(number(box["x"], 0), number(box["y"], 0));
        _texts[name] = field;
    }
    const auto buttons = membersOf(vo().assets["Buttons"]);
    // The button may be known by its key or by its "name". Without it the player could not start
    // the first spin, so a missing one is an error.
    const auto button = std::ranges::find_if(buttons, [](auto& entry) {
        return entry.first == BTN_START_SPIN || text(entry.second["name"]) == BTN_START_SPIN;
    });
    if (button != buttons.end()) _start = pictures.getAnimation(text(button->second["anim_id"]));
    if (!_start) throw std::runtime_error("it has no button");
    _start->setPosition(number(button->second["x"], 0), number(button->second["y"], 0));
    _start->addListener(Button::TRIGGERED, this, [this](Event&) { dispatchNativeEvent(START); });
    // Bonus3x3Mediator::init has hidden the reels; they appear here together with the backdrop.
    machine->setVisible(true);
    addChild(machine);
    for (auto& [key, entry] : membersOf(vo().assets["Images"]))
        if (auto texture = pictures.getTexture(text(entry["texture"]))) {
            auto image = add<Image>(texture);
            image->setTouchable(false);
            image->setVisible(number(entry["visible"], 1) != 0);
            image->setPosition(number(entry["x"], 0), number(entry["y"], 0));
        }
    addChild(_start);
}

void Bonus3x3View::write(const char* field, const std::string& text) {
    // A count that still runs in this field would overwrite the new text with its next step, so it
    // is stopped first.
    if (auto motion = std::exchange(_counting[field], nullptr)) motion->stop();
    if (auto found = _texts.find(field); found != _texts.end()) found->second->setText(text);
}

void Bonus3x3View::count(const char* field, std::int64_t from, std::int64_t to) {
    // Writing the start value also ends an earlier count in the same field. If both numbers are
    // equal, that text is already the final one and no motion is needed.
    write(field, formatUint(from));
    auto found = _texts.find(field);
    if (found == _texts.end() || from == to) return;
    _counting[field] =
        animate(*_clock, this, 0.7, ease::linear).number(from, to, [text = found->second](std::int64_t value) {
            text->setText(formatUint(value));
        });
}

// The model learns the second machine's id before anything is loaded, and the listeners are in
// place before the first spin can start. The wait opened by expect() ends with arrived() in
// onMachineLoaded, or with fail() if the reels do not load.
void Bonus3x3Mediator::init() {
    auto& model = dynamic_cast<Ext_Room_BSD_10_RoomModel&>(room->model());
    auto place = [this](const Ref<SlotMachineView>& machine) {
        dynamic_cast<Ext_Room_BSD_10_BonusMachine3x3View&>(*machine).setLines(vo().data["gameConfigData"]["paylines"]);
        auto& corner = vo().assets["MachineConfig"];
        machine->setPosition(number(corner["xPos"], 0), number(corner["yPos"], 0));
        machine->setVisible(false); // until its background is there, too
        view().addChild(_machineView = machine);
    };
    model.bonusMachine3x3Id = _machine->add(classOf<Ext_Room_BSD_10_BonusMachine3x3Model>(), place).id();
    listen(ActionGetSpinData::SPIN_RESPONSE, &Bonus3x3Mediator::onAnswer);
    listen(BonusFreeSpinWinEvent::UPDATE, &Bonus3x3Mediator::onWin);
    listenToView(Bonus3x3View::START, &Bonus3x3Mediator::spin);
    expect();
    _machine->settings().isOfHighRoller = false;
    _machine->load(vo().id, initData(), guarded(&Bonus3x3Mediator::onMachineLoaded));
    loadPicture(vo().asset("bg_asset_id"), [this](auto& background) { _background = background; });
}

void Bonus3x3Mediator::onMachineLoaded(FlowEnd end) {
    if (end != FlowEnd::completed) return fail("its reels could not be loaded");
    auto& machine = _machine->model();
    // Lines and stop positions come from the game's own assets. Both are set before MODEL_UPDATED
    // is sent, so its listeners find them in the model.
    machine.setPaylines(vo().assets["paylines"]);
    machine.updateStopPositions(vo().assets["stopPositions"]);
    dispatch<SlotMachineEvent>(SlotMachineEvent::MODEL_UPDATED, machine.id());
    arrived();
}

void Bonus3x3Mediator::showIntro() {
    playLoop(room->sound("bonus_bg_loop"), "bonus_bg_loop");
    BonusGameMediator::showIntro("Bonus_Intro",
                                 Value::record({{"free_spins", text(initData()["feature_pending_count"])}}));
}

void Bonus3x3Mediator::onIntroComplete() {
    // The server's data gives both numbers, so the total may start above 0 and the spins may
    // already be used up. In that case the button is disabled and the end is requested at once.
    _total = whole(initData()["feature_earnings"]);
    _spinsLeft = static_cast<int>(whole(initData()["feature_pending_count"]));
    screen().initGameScreen(_background, _machineView, room->animations(), *clock);
    screen().count(Bonus3x3View::TXT_FIELD_SPIN_COUNT, 0, _spinsLeft);
    screen().count(Bonus3x3View::TXT_FIELD_TOTAL_BONUS_WINS, 0, _total);
    if (_spinsLeft > 0) return;
    screen().setStartEnabled(false);
    makeGameEndCall();
}

void Bonus3x3Mediator::spin() {
    guard([this] {
        // The button is not enabled again here, because the following spins come from onSpinEnded.
        // The last win and the message are cleared before the reels start.
        screen().setStartEnabled(false);
        screen().show(Bonus3x3View::TXT_FIELD_BONUS_WINS, 0);
        screen().write(Bonus3x3View::TXT_FIELD_MESSAGE_BAR, "");
        _machine->spin(guarded(&Bonus3x3Mediator::onSpinEnded));
    });
}

// The total is raised only after its count has been given the old value. With a total of 500 and a
// win of 120, one text runs from 0 to 120, the other from 500 to 620, and _total becomes 620.
void Bonus3x3Mediator::onWin(BonusFreeSpinWinEvent& event) {
    guard([&] {
        _spinsLeft = event.freeSpinCount;
        screen().show(Bonus3x3View::TXT_FIELD_SPIN_COUNT, _spinsLeft);
        screen().count(Bonus3x3View::TXT_FIELD_BONUS_WINS, 0, _won);
        screen().count(Bonus3x3View::TXT_FIELD_TOTAL_BONUS_WINS, _total, _total + _won);
        if (_won > 0) playSound(room->sound("coin_loop"), "coinTally");
        _total += _won;
    });
}

void Bonus3x3Mediator::onSpinEnded(FlowEnd end) {
    if (end != FlowEnd::completed) return fail(end, "its spins were cut off");
    // The pause of a second leaves time for the counts, which take 0.7.
    if (_spinsLeft > 0) return after(1, [this] { spin(); });
    makeGameEndCall();
}

void Bonus3x3Mediator::gameEndCallListener(const Value& answer) {
    stopSound("bonus_bg_loop");
    playSound(room->sound("bonus_outro"), "bonus_result");
    showTotal("summary_mc", answer);
}

void Bonus3x3Mediator::tidyUp() {
    for (auto* key : {"bonus_bg_loop", "bonus_result"}) stopSound(key);
    _machine->remove();
    // The room's model is touched only while the room is open. Resetting the id ends the special
    // background for that machine.
    if (room->isOpen()) dynamic_cast<Ext_Room_BSD_10_RoomModel&>(room->model()).bonusMachine3x3Id = -1;
}

} // namespace zumo
