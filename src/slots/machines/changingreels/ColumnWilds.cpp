/*
 * Lets certain wilds grow over their whole reel after a line win, and lets a reel wheel turn
 * marked cells into multiplying wilds. The spin's steps gain ActionColumnWild, whose event reaches
 * the machine mediator; that covers the reels and sends the answer the step waits for. The wheel
 * takes another way: its bonus game sends START_REEL_WHEEL to the same mediator, leaves time for
 * the pictures to turn and then makes the end call. Both handlers compare the event's machine id
 * with their own first.
 */
#include "slots/machines/changingreels/ColumnWilds.h"

#include "runtime/core/Json.h"
#include "slots/machines/changingreels/ClassicReels.h"

namespace zumo {

namespace {
constexpr int smallestMultiplier = 2; ///< on the first picture of the wheel's symbol
} // namespace

ActionList Ext_RG_9_RoomModel::getSpinResultActionList(const SpinVO& spin) const {
    return RoomModel::getSpinResultActionList(spin).addAfter<ActionMachineShow, ActionColumnWild>();
}

ActionList Ext_RG_9_RoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return RoomModel::getBonusActionList(bonus).replace<ActionTriggerBonus, Ext_RG_9_ActionTriggerBonus>();
}

void Ext_RG_9_ActionTriggerBonus::execute() {
    // Completing at once passes over the trigger but still lets the steps behind it run.
    if (bonus->bonusGameId == BonusGameRGReelWheelMediator::id) return actionCompleted();
    ActionTriggerBonus::execute();
}

void Ext_RG_9_SlotMachineMediator::onRegister() {
    ChangingMachineMediator::onRegister();
    listen(ActionColumnWild::COLUMN_EXPANSION, &Ext_RG_9_SlotMachineMediator::onColumnExpansion);
    listen(BonusGameRGReelWheelMediator::START_REEL_WHEEL, &Ext_RG_9_SlotMachineMediator::onReelWheel);
}

void Ext_RG_9_SlotMachineMediator::onColumnExpansion(ReelChangeEvent& event) {
    if (event.machineId != view().vo().id) return;
    // Without a line win it stays -1, so no reel passes the test below, yet the step is still
    // answered.
    int reach = -1; // the last reel that the longest line may touch
    for (auto& win : event.wins)
        if (win->mode == WinMode::line) reach = std::max(reach, win->count);
    bool any = false;
    Value settings;
    if (auto told = room->getParam("column_wild_symbols"); !told.empty())
        settings = parseJson(told, "column_wild_symbols");
    for (auto& wild : settings["symbols"].items())
        for (auto& place : wild["reels"].items()) {
            const auto reel = whole(place);
            if (reel < 0 || reel > reach || reel >= std::ssize(view().vo().reels)) continue;
            // The rows are tried in their order. The first that shows the wild and has a picture
            // for it sets the look and the row of the cover; the break keeps a second match from
            // covering the same reel again.
            for (auto& pos : wild["pos"].items()) {
                const auto row = static_cast<int>(whole(pos));
                auto id = text(wild["id"]);
                if (view().vo().reels[static_cast<std::size_t>(reel)]->shownIn(row).shown().id != id) continue;
                auto looks = enlarged(id, "expand_", 1, row);
                if (!looks) continue;
                machine().cover({.reel = static_cast<std::size_t>(reel), .reels = 1, .looks = looks, .row = row});
                any = true;
                break;
            }
        }
    if (any) soundWild();
    // Sent even if nothing grew, then without a wait, because the step ends on this answer.
    answer(ActionColumnWild::COLUMN_EXPAND_CHECK_DONE, any ? timeToLook : 0);
}

void Ext_RG_9_SlotMachineMediator::onReelWheel(SlotMachineEvent& event) {
    const auto pictures = room->pictures("RG_sym_reelWheelWild");
    if (event.machineId != view().vo().id || pictures.empty()) return;
    std::vector<std::pair<std::size_t, int>> cells;
    // Each record maps reel ids to rows. Reels it does not name and rows outside a reel's height
    // are left out, so turnWheel gets cells that exist.
    for (auto& place : event.data()["highLightReelWheel"].items())
        for (auto& reel : view().vo().reels)
            if (auto& row = place[fmt::to_string(reel->id)]; present(row) && whole(row) >= 0 && whole(row) < reel->rows)
                cells.emplace_back(reel->id, static_cast<int>(whole(row)));
    if (cells.empty()) return;
    if (!showsAllCells()) cells = {cells.back()};
    const auto most = static_cast<std::int64_t>(pictures.size()) - 1;
    // A multiplier of 3 gives index 1, the second picture. The clamp holds anything below 2 on the
    // first picture and anything too large on the last.
    const auto won = std::clamp<std::int64_t>(whole(event.data()["multiplier"]) - smallestMultiplier, 0, most);
    for (auto& [reel, row] : cells) turnWheel(reel, row, static_cast<int>(won), pictures);
    soundWheel();
}

/// It runs through all multipliers and rests on the one that was won.
void Ext_RG_9_SlotMachineMediator::turnWheel(std::size_t reel, int row, int won,
                                             const std::vector<Ref<Texture>>& pictures) {
    const auto count = static_cast<int>(pictures.size());
    const int last = turns();
    for (int turn = 1; turn <= last; ++turn) {
        auto looks = make<SymbolSettings>();
        looks->id = "reelWheel";
        // The term with count - 1 makes the last turn land on won: with 4 pictures, won = 1 and 5
        // turns, the indices are 1, 2, 3, 0, 1. It also keeps the sum from going below zero.
        looks->image = pictures[static_cast<std::size_t>((won + turn + last * (count - 1)) % count)];
        clock->after((turn - 1) * BonusGameRGReelWheelMediator::turnTime, this,
                     [this, reel, row, looks] { turnOver(reel, row, looks); });
    }
}

int Ext_RG_9_SlotMachineMediator::turns() const { return BonusGameRGReelWheelMediator::turns; }

void BonusGameRGReelWheelMediator::onIntroComplete() {
    auto& bonus = initData()["bonus"];
    // After a restart the reels show another spin.
    if (vo().isResumed() || text(bonus["bonusWinStatus"]) != "true") return makeGameEndCall();
    dispatch<SlotMachineEvent>(START_REEL_WHEEL, room->machines().mainMachineId(), bonus);
    // Five turns of 0.4 seconds and 0.3 more make 2.3 seconds; the fifth picture is due at 1.6, so
    // it is seen before the game ends.
    after(turns * turnTime + 0.3, [this] { makeGameEndCall(); });
}

void installColumnWilds(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners) {
    installClassicWilds(manners);
    machines.add("ext_rg_9", MachineExtension()
                                 .roomModel<Ext_RG_9_RoomModel>()
                                 .calmWins()
                                 .machineModel<ChangingMachineModel>()
                                 .stopGaps({.normal = 0.6, .forced = 0.4})
                                 .mediator<ChangingMachineView, Ext_RG_9_SlotMachineMediator>());
    games.add<BonusGameRGReelWheel, BonusGameRGReelWheelMediator>(".rollerGirlz.reelWheel.BonusGameRGReelWheel",
                                                                  {std::string(BonusGameRGReelWheelMediator::id)});
}

} // namespace zumo
