#include "slots/room/RoomInit.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/promotions/SpecialEvents.h"
#include "slots/reels/Layout.h"
#include "slots/room/Layout.h"
#include "slots/room/RoomActions.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"
#include "slots/room/SpinEvents.h"

namespace zumo {

ActionList roomInitActions() {
    return ActionList::of<ActionAddComponents, ActionInitMainMachine, ActionRoomInitComplete, ActionEnableInteraction,
                          ActionPlayRoomAmbientSound>();
}

void ActionAddComponents::execute() {
    dispatch<RoomViewEvent>(RoomViewEvent::ADD_VIEWS, room->model().createComponents());
    actionCompleted();
}

void ActionInitMachineState::execute() {
    if (!call) call = make<AMFDataInRoomVO>();
    call->send_immediate = true;
    call->room_id = room->id();
    call->machine_id = "85"; // the server gives the machine its own name with the first spin
    call->is_high_roller = room->model().isHighRoller ? "1" : "0";
    auto answered = [this](const ServerAnswer& answer) { guard([&] { machineDataListener(answer); }); };
    auto refused = [this](const Value& answer) { actionFailed("machine refused: " + text(answer["err"])); };
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>("Game.machineLoad", call, AMFCallVO::Answer(this, answered), AMFCallVO::Answer(this, refused)));
}

void ActionInitMachineState::machineDataListener(const ServerAnswer& answer) {
    auto machine = room->machines().get(machineId);
    if (!machine) throw std::logic_error("the machine is gone");
    machine->configure(answer["reels"]);
    machine->setPaylines(room->document()["payline_templates"][text(answer["payline_template_id"])]);
    if (present(answer["symbol_replace_map"])) machine->replaceSymbols(answer["symbol_replace_map"]);
    if (present(answer["machine_state_stops"])) machine->updateStopPositions(answer["machine_state_stops"]);
    addMachineView(*machine);
    dispatch<SlotMachineEvent>(SlotMachineEvent::STATE_LOADED, machineId, answer);
    onMachineReady(answer);
}

void ActionInitMachineState::addMachineView(const SlotMachineModel& machine) {
    Ref<SlotMachineView> view;
    if (auto* own = machine.viewClass())
        view = cast<SlotMachineView>(own->create());
    else if (dynamic_cast<const SlotMainMachineModel*>(&machine))
        view = make<SlotMainMachineView>();
    else
        view = make<SlotMachineView>();
    auto place = SlotViewConfig::row(SlotViewConfigRoomKeys::ROOM_INIT_DATA);
    // Smaller symbols make a narrower machine, which stands in the middle.
    auto& reels = machine.getVO()->reels;
    double spare = SlotViewConfig::value(SlotViewConfigRoomKeys::TILE_DIMENSION) - reels.at(0)->symbolWidth;
    if (place.size() >= 6) view->setPosition(place[4] + static_cast<double>(reels.size()) * spare / 2, place[5]);
    view->update(machine.getVO(), room->art());
    dispatch<RoomViewEvent>(RoomViewEvent::ADD_ROOM_MACHINE, std::vector<Ref<Sprite>>{view});
}

void ActionInitMainMachine::execute() {
    dispatch<RoomLoadEvent>(RoomLoadEvent::ROOM_LOADING_STAGE, RoomLoadEvent::machineReady);
    machineId = room->machines().mainMachineId();
    call = make<AMFDataInRoomVO>();
    call->inventory_required = gameState->inventory_required > 0;
    call->is_general_inventory = gameState->is_general_inventory > 0;
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::ROOM_ENTER,
                                    Value::record({{"from_where", "LOBBY"}, {"machine_id", room->id()}}));
    ActionInitMachineState::execute();
}

void ActionInitMainMachine::onMachineReady(const ServerAnswer& answer) {
    data<RoomInitVO>().answer = answer;
    auto& model = room->model();
    auto& console = *model.roomSpinVO->console;
    if (looselyEqual(answer["is_all_way_wins"], 1)) {
        model.isAllWayWinLines = true;
        console.maxLines = static_cast<unsigned>(whole(room->document()["total_bet_multiplier"]));
    } else {
        console.maxLines = static_cast<unsigned>(room->machines().main()->getVO()->paylines.size());
    }
    console.currentLines = console.maxLines;
    console.defaultBetPerLineIndex =
        static_cast<std::size_t>(std::max<std::int64_t>(0, whole(answer["default_bet_per_line_index"])));
    console.denominations.clear();
    for (auto& bet : answer["denominations"].items()) console.denominations.push_back(whole(bet));

    dispatch<UserModelUpdateEvent>(
        UserModelUpdateEvent::UPDATE_GAME_DATA,
        Value::record({{"coins", answer["user_data"]["coins"]}, {"bets", answer["denominations"]}}), answer.call);
    dispatch<ConsoleEvent>(ConsoleEvent::INITIALIZE);
    dispatch<SpecialEventsEvent>(SpecialEventsEvent::MACHINE_DATA, answer["special_data"]);
    actionCompleted();
}

void ActionRoomInitComplete::execute() {
    dispatch<SlotRoomEvent>(SlotRoomEvent::ROOM_UI_INIT);
    actionCompleted();
}

void ActionPlayRoomAmbientSound::execute() {
    music->play(true);
    actionCompleted();
}

} // namespace zumo
