/*
 * Sets up a slot room without reels on screen or a server, so that a test can play both parts. The
 * constructor installs the features into a context, starts it and then listens on its bus.
 * Outgoing calls land in `calls`, and the events a player would notice become words in `diary`. A
 * test runs enter(), then click(), then answer(), and moves time on with wait(); heard() hands
 * over what was noted since it was last read. Nothing advances by itself, because the loop turns
 * only in wait().
 */
#pragma once

#include "runtime/core/Json.h"
#include "runtime/core/Loop.h"
#include "runtime/mvc/Context.h"
#include "slots/actions/Flows.h"
#include "slots/core/GameState.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/player/Install.h"
#include "slots/player/User.h"
#include "slots/room/Room.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "slots/settings/ConfigManager.h"
#include "slots/spin/Spin.h"
#include "tests/slots/MemorySettings.h"

#include <gtest/gtest.h>

namespace zumo {

/// A room without a screen: the test plays the server, and reels that stand a second after they are told to stop.
class RoomFixture : public testing::Test {
protected:
    // Keeps the call object beside its name and parameters, so that a test can answer late, after
    // newer calls or even after the room has changed.
    struct Call {
        std::string api;
        Value params;
        Ref<AMFCallVO> vo;
    };

    using Install = void (*)(Context&);

    explicit RoomFixture(std::initializer_list<Install> features = {installRoom, installSpin}) {
        SlotViewConfig::install(makeLayout(DeviceLayout::w1280, false));
        auto& injector = context->injector();
        injector.mapSingleton<GameState>();
        injector.mapSingleton<ZumoGameEnvironment>();
        injector.mapValue<LocalSettingsStore>(make<MemorySettings>());
        injector.mapSingleton<ConfigManager>();
        injector.mapSingleton<Manners>();
        installActions(*context);
        installPlayer(*context);
        for (auto install : features) install(*context);
        context->startup();
        room = injector.get<SlotRoom>();

        hear<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, [this](AMFCallEvent& event) {
            calls.push_back({event.call->api, event.call->params->toAssociativeArray(), event.call});
        });
        hear<SlotMachineEvent>(SlotMachineEvent::START_SPIN, [this](SlotMachineEvent&) { say("turn"); });
        // Stands in for the reels: one second of the frame clock after the order to stop, it
        // reports the animation of that machine as complete. The id is copied into the callback
        // because the event is gone by then.
        hear<SlotMachineEvent>(SlotMachineEvent::STOP_SPIN, [this](SlotMachineEvent& event) {
            say("stop");
            loop->frameClock().after(1, context.get(), [this, id = event.machineId] {
                context->bus().dispatch<SlotMachineEvent>(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, id);
            });
        });
        hear<RoomSwitchEvent>(RoomEvent::ENABLE_INTERACTION, [this](auto& event) { say(event.on ? "open" : "lock"); });
        hear<WinEvent>(WinEvent::SHOW_SPAGHETTI,
                       [this](auto& event) { say(fmt::format("all{}", event.lines.size())); });
        hear<WinEvent>(WinEvent::PLAY_LINE_WIN, [this](auto& event) { say(fmt::format("+{}", event.lines[0]->pays)); });
        hear<WinEvent>(WinEvent::STOP_LINE_WIN, [this](auto&) { say("end"); });
        hear<UpdateCoinsEvent>(UpdateCoinsEvent::UPDATE_COINS,
                               [this](auto& event) { say(fmt::format("win{}", event.totalWin)); });
        hear<SpinEvent>(SpinEvent::TRIGGER_AUTO_SPIN, [this](auto&) { say("over"); });
        hear<RoomEvent>(RoomEvent::BACK_TO_LOBBY, [this](auto&) { say("lobby"); });
    }

    // The cast is to a reference, so an event of another class than E throws std::bad_cast instead
    // of being overlooked.
    template<class E>
    void hear(EventType type, std::function<void(E&)> call) {
        context->bus().addListener(type, context.get(), [call](Event& event) { call(dynamic_cast<E&>(event)); });
    }
    void say(const std::string& word) { diary += (diary.empty() ? "" : " ") + word; }
    // Empties the diary while returning it, so each expectation covers just the time since the
    // last reading.
    std::string heard() { return std::exchange(diary, {}); }
    // Time passes in steps of 0.05 seconds. The small tolerance keeps rounding in the sum from
    // adding a step: wait(0.1) makes two turns, not three.
    void wait(double seconds) {
        for (double passed = 0; passed < seconds - 1e-9; passed += 0.05) loop->turn(0.05);
    }

    /// Opens a room with three reels and two lines.
    void open(const char* extension = "", const char* isNewer = "1") {
        auto document = parseJson(R"({"room_assets": {"room_params": {}, "symbols": {"1": {"type": "NORMAL"},
                                        "2": {"type": "NORMAL"}, "9": {"type": "BONUS"}}},
            "payline_templates": {"t": {"1": {"payline_number": 1}, "2": {"payline_number": 2}}}})");
        auto entry = Value::record({{"is_new_code", isNewer}, {"room_identifier", extension}});
        auto settings = Value::record({{"rooms", Value::record({{"7", entry}})}});
        context->injector().get<ConfigManager>()->rewriteGameSettingsData(
            Value::list({Value::record({{"data_to_replace", settings}})}), {}, {});
        room->init("7", document, {}, {});
    }
    /// And goes on to the moment when the player may spin.
    void enter(const char* extension = "") {
        open(extension);
        context->bus().dispatch<SlotRoomEvent>(SlotRoomEvent::START_LOGIC_MODULE);
        // One turn after the start of the room's logic its request for data must be in `calls`,
        // since the answer below goes to the newest call.
        wait(0.05);
        answer(R"({"reels": [[1, 2, 9], [2, 1], [1, 2, 2, 1]], "payline_template_id": "t", "is_all_way_wins": "0",
                   "denominations": [10, 50], "user_data": {"coins": 1000}, "machine_state_stops": [1, 1, 1]})");
        // Ten coins on each of the two lines make the stake of 20 that click() takes.
        auto& console = *room->model().roomSpinVO->console;
        console.currentBet = 10;
        console.totalBet = 20;
        // Drops what was noted while the room opened, so a test begins with an empty diary.
        heard();
    }
    std::int64_t balance() const { return context->injector().get<SlotsPlayer>()->coins(); }
    /// What the console does at a click.
    void click() {
        // The stake goes before the spin is asked for: from 1000 coins the balance is at 980 until
        // an answer corrects it or the stake is given back.
        auto& spin = room->model().roomSpinVO;
        context->bus().dispatch<CoinsEvent>(CoinsEvent::CREDIT, CallPlace::next(), -spin->console->totalBet);
        context->bus().dispatch<SpinEvent>(SpinEvent::CLICK, room->machines().mainMachineId(), spin);
    }
    /// Answers the newest call.
    void answer(const char* json) { calls.back().vo->success(parseJson(json)); }

    Turn turn;
    // Members are destroyed in reverse order, so the recorded calls and the room are released
    // before the context, and the context before the loop.
    Ref<Loop> loop = make<Loop>();
    Ref<Context> context = make<Context>();
    Ref<SlotRoom> room;
    std::vector<Call> calls;
    std::string diary;
};

} // namespace zumo
