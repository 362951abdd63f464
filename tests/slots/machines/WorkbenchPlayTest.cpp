#include "slots/bonus/BonusGame.h"
#include "slots/room/FreeSpins.h"
#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Free spins on the room's own reels, as a trial: their strips come and go with a reload.
class OwnReels final : public FreeSpins {
    void play(FreeSpinsVO spins, Callback<FlowEnd> ended) override {
        _left = spins.pending;
        _ended = ended;
        _settings->playFree(spins.bonusGameId, spins.record);
        listen(BonusFreeSpinWinEvent::UPDATE, &OwnReels::onSpinShown);
        auto call = make<AMFDataPowerupVO>();
        call->bonus_game_id = spins.bonusGameId;
        call->pending_id = _settings->pendingId;
        call->is_freespin = "1";
        reload(call, [this] { spin(); });
    }
    void tidyUp() override {
        listeners().clear();
        dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, ActionAbortionReason::SPIN_CLICK,
                                            _settings);
    }

    void reload(Ref<AMFDataInRoomVO> call, std::function<void()> then) {
        auto load = [call](ActionReloadMachine& step) { step.call = call; };
        flows->run(this, {.steps = ActionList().add<ActionReloadMachine>(load),
                          .ended = [this, then](FlowEnd end) { end == FlowEnd::completed ? then() : _ended(end); }});
    }
    void spin() {
        dispatch<SlotMachinSpinEvent>(SlotMachinSpinEvent::SPIN, room->machines().mainMachineId(), _settings,
                                      Callback<FlowEnd>(this, &OwnReels::onSpinEnded));
    }
    void onSpinShown(BonusFreeSpinWinEvent& event) { _left = event.freeSpinCount; }
    void onSpinEnded(FlowEnd end) {
        if (end != FlowEnd::completed) return _ended(end);
        if (_left > 0) return spin();
        reload(nullptr, [this] { _ended(FlowEnd::completed); });
    }

    Ref<RoomSpinVO> _settings = make<RoomSpinVO>();
    Callback<FlowEnd> _ended;
    int _left = 0;
    Inject<SlotRoom> room;
    Inject<Flows> flows;
};

class WorkbenchPlayTest : public testing::Test, protected PlayedGame {
protected:
    WorkbenchPlayTest() : PlayedGame(tests::pack) {
        logIn();
        enter("227");
    }
};

TEST_F(WorkbenchPlayTest, ThreeOfFiveReelsRestOnTheirRowsOrHalfARowLower) {
    std::map<double, int> places;
    for (int spin = 1; spin <= 12; ++spin) {
        next(fmt::format(R"({{"call": "Game.machineSpin", "stops": [{0}, {0}, {0}, 1, 1]}})", spin));
        this->spin();
        auto reels = all<ReelView>();
        ASSERT_EQ(reels.size(), 3u);
        for (auto* reel : reels) {
            EXPECT_EQ(reel->vo().stopPosition, spin);
            ++places[reel->children()[0]->y() / reel->vo().symbolHeight];
        }
    }
    ASSERT_EQ(places.size(), 2u);
    EXPECT_GT(places[0], 0);
    EXPECT_GT(places[0.5], 0);
}

TEST_F(WorkbenchPlayTest, FreeSpinsTurnOnTheRoomsOwnReelsAndTheNextSpinIsAnOrdinaryOne) {
    leave();
    auto manners = get<Manners>();
    Manner own = manners->newer;
    own.freeSpins = &classOf<OwnReels>();
    manners->add([](auto& room) { return room.id() == "227"; }, own);
    enter("227");

    int spins = 0;
    count(SlotMachinSpinEvent::SPIN, spins);
    next(R"({"call": "Game.machineSpin", "bonus": "33", "spins": 3})");
    press(Console::spin);
    until("bonus game", [&] { return !all<BonusGame>().empty(); });
    until("its end", [&] {
        EXPECT_EQ(all<SlotMachineView>().size(), 1u);
        for (double y : {644.0, 620.0}) program.click({640, y});
        return all<BonusGame>().empty();
    });
    finishSpin();
    EXPECT_EQ(spins, 4);
    auto coins = [&] { return whole(ask("User.get")["userinfo"]["coins"]); };
    EXPECT_EQ(player().coins(), coins());

    next(R"({"call": "Game.machineSpin", "stops": [4, 5, 6, 1, 1]})");
    spin();
    EXPECT_EQ(spins, 5);
    EXPECT_EQ(all<ReelView>()[1]->vo().stopPosition, 5);
    EXPECT_EQ(player().coins(), coins());
}

} // namespace
} // namespace zumo
