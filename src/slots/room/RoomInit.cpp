/*
 * Carries out the steps that open a room or renew its machine. ActionLoadMachine sends the call
 * and passes the answer to onLoaded, where a derived class either builds the machine and its view
 * or only refreshes what is there. For the main machine onMachineReady then sets lines and bets
 * for the console. Results go into the room's model and RoomInitVO, and a list can go on only once
 * its step has called actionCompleted.
 */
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

void ActionAddComponents::execute() {
    dispatch<RoomViewEvent>(RoomViewEvent::ADD_VIEWS, room->model().createComponents());
    side->open(room->manner().side);
    actionCompleted();
}

void ActionLoadMachine::execute() {
    // The real id replaces -1 for good, as the lookup and the events after the answer use it too.
    if (machineId == -1) machineId = room->machines().mainMachineId();
    auto answered = [this](const ServerAnswer& answer) {
        guard([&] {
            // Looked up when the answer is there and not before, since the machine may have been
            // removed in the meantime.
            auto machine = room->machines().get(machineId);
            if (!machine) throw std::logic_error("the machine is gone");
            onLoaded(*machine, answer);
        });
    };
    auto refused = [this](const ServerAnswer& answer) {
        guard([&] {
            // A refusal can bring the balance after a refund. It is passed on before the action
            // fails, so that the player's coins are right whatever the failure leads to.
            if (auto& coins = answer["paid_back_to"]; present(coins)) {
                dispatch<CoinsEvent>(CoinsEvent::BALANCE, answer.call, whole(coins));
                dispatch<RoomFailureEvent>(RoomFailureEvent::FAILED, RoomFailureEvent::tooLate);
            }
            actionFailed("machine refused: " + text(answer["err"]));
        });
    };
    calls->send(calls->load(call ? call : make<AMFDataInRoomVO>()), {this, answered}, {this, refused});
}

void ActionLoadMachine::takeBets(const ServerAnswer& answer) {
    // They stay what they were when the server doesn't tell them.
    const auto bets = answer["denominations"].empty() ? Value() : answer["denominations"];
    auto& steps = room->model().roomSpinVO->console->denominations;
    // The old steps go only when there are new ones: 10 and 20 become 50 and 100 if the answer
    // lists those, but stay if its list is empty, as the loop then adds nothing.
    if (present(bets)) steps.clear();
    for (auto& bet : bets.items()) steps.push_back(whole(bet));
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_GAME_DATA,
                                   Value::record({{"coins", answer["user_data"]["coins"]}, {"bets", bets}}),
                                   answer.call);
}

void ActionReloadMachine::onLoaded(SlotMachineModel& machine, const ServerAnswer& answer) {
    // The strips wait in the machine unless they are to change at once. The exchange below then
    // empties newStrips, so the same strips aren't applied a second time.
    machine.newStrips = answer["reels"];
    if (changesAtOnce) {
        machine.changeStrips(std::exchange(machine.newStrips, {}));
        dispatch<SlotMachineEvent>(SlotMachineEvent::MODEL_UPDATED, machineId);
    }
    room->model().setPaysAllWays(looselyEqual(answer["is_all_way_wins"], 1));
    // The bets are taken before the console hears of a change, so it finds the new ones in the
    // model.
    takeBets(answer);
    dispatch<ConsoleEvent>(ConsoleEvent::CHANGE_BET_DENOMINATION);
    // Reloading also happens outside a room's opening, where there is no such record to fill.
    if (auto* opening = dataIf<RoomInitVO>()) opening->answer = answer;
    dispatch<SlotMachineEvent>(SlotMachineEvent::STATE_LOADED, machineId, answer);
    actionCompleted();
}

void ActionInitMachineState::onLoaded(SlotMachineModel& machine, const ServerAnswer& answer) {
    // The reels come first, since the replaced symbols, stop positions and board that follow are
    // applied to them.
    machine.configure(answer["reels"]);
    auto& lines = answer["payline_template_id"];
    // A manner with its own lines only has them counted from the room's assets. Otherwise the
    // answer may name a template in the room's document, and without a name the assets' lines
    // serve.
    if (room->manner().ownLines)
        machine.countPaylines(room->assets()["paylines"]);
    else
        machine.setPaylines(present(lines) ? room->document()["payline_templates"][text(lines)]
                                           : room->assets()["paylines"]);
    if (present(answer["symbol_replace_map"])) machine.replaceSymbols(answer["symbol_replace_map"]);
    if (present(answer["machine_state_stops"])) machine.updateStopPositions(answer["machine_state_stops"]);
    if (present(answer["board"])) machine.showBoard(answer["board"]);
    // The view is made only now, because createView gives it the machine's state as it stands.
    auto view = createView(machine);
    if (place)
        place(view);
    else
        dispatch<RoomViewEvent>(RoomViewEvent::ADD_ROOM_MACHINE, std::vector<Ref<Sprite>>{view});
    dispatch<SlotMachineEvent>(SlotMachineEvent::STATE_LOADED, machineId, answer);
    onMachineReady(answer);
}

Ref<SlotMachineView> ActionInitMachineState::createView(const SlotMachineModel& machine) const {
    Ref<SlotMachineView> view;
    // The model's own view class goes before everything; failing that, a main machine gets the
    // main view and any other the plain one.
    if (auto* own = machine.viewClass())
        view = cast<SlotMachineView>(own->create());
    else if (dynamic_cast<const SlotMainMachineModel*>(&machine))
        view = make<SlotMainMachineView>();
    else
        view = make<SlotMachineView>();
    auto place = SlotViewConfig::point(SlotViewConfigRoomKeys::MACHINE_PLACE);
    // Smaller symbols make a narrower machine, which stands in the middle.
    auto& reels = machine.getVO()->reels;
    // With tiles of 100, symbols of 80 and five reels the spare is 20 for each reel, 100 in all,
    // and half of it, 50, moves the machine to the right. There must be at least one reel.
    double spare = SlotViewConfig::value(SlotViewConfigRoomKeys::TILE_DIMENSION) - reels.at(0)->symbolWidth;
    view->setPosition(place.x + static_cast<double>(reels.size()) * spare / 2, place.y);
    view->update(machine.getVO(), room->art());
    return view;
}

void ActionInitMainMachine::execute() {
    dispatch<RoomLoadEvent>(RoomLoadEvent::ROOM_LOADING_STAGE, RoomLoadEvent::machineReady);
    // Filled in before the base class runs, which would otherwise send an empty call that says
    // nothing of the free plays.
    call = make<AMFDataInRoomVO>();
    call->inventory_required = freePlays->count() > 0;
    call->is_general_inventory = freePlays->areForAnyMachine();
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::ROOM_ENTER,
                                    Value::record({{"from_where", "LOBBY"}, {"machine_id", room->id()}}));
    ActionInitMachineState::execute();
}

void ActionInitMainMachine::onMachineReady(const ServerAnswer& answer) {
    // Unlike a reload, this step demands the opening's record and can't run in a list without it.
    data<RoomInitVO>().answer = answer;
    auto& model = room->model();
    auto& console = *model.roomSpinVO->console;
    model.setPaysAllWays(looselyEqual(answer["is_all_way_wins"], 1));
    // countLines asks the model whether all ways pay, so that has to be set just before.
    console.currentLines = console.maxLines = countLines();
    // A negative index is raised to 0 before the cast, which would make a huge number of it.
    console.defaultBetPerLineIndex =
        static_cast<std::size_t>(std::max<std::int64_t>(0, whole(answer["default_bet_per_line_index"])));
    takeBets(answer);
    // Sent once lines, default bet and bets are all in the model, for the console to start from.
    dispatch<ConsoleEvent>(ConsoleEvent::INITIALIZE);
    dispatch<SpecialEventsEvent>(SpecialEventsEvent::MACHINE_DATA, answer["special_data"]);
    actionCompleted();
}

unsigned ActionInitMainMachine::countLines() const {
    const auto listed = static_cast<unsigned>(room->machines().main()->getVO()->paylines.size());
    // The manner's number is only a fallback: with 25 of its own, 20 listed lines give 20 and none
    // listed give 25.
    if (auto& own = room->manner().ownLines) return listed > 0 ? listed : *own;
    // When all ways pay there are no lines to count, and the multiplier of the total bet takes
    // their place.
    return room->model().paysAllWays() ? static_cast<unsigned>(whole(room->document()["total_bet_multiplier"]))
                                       : listed;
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
