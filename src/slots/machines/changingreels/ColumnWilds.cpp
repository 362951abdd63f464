#include "slots/machines/changingreels/ColumnWilds.h"

#include "runtime/core/Json.h"

namespace zumo {

namespace {
constexpr std::string_view reelWheel = "18";
constexpr int smallestMultiplier = 2; ///< on the first picture of the wheel's symbol
} // namespace

ActionList Ext_RG_9_RoomModel::getSpinResultActionList(const SpinVO& spin) const {
    auto steps = RoomModel::getSpinResultActionList(spin);
    if (room->runningNewCode()) return steps.addAfter<ActionMachineShow, ActionColumnWild>();
    // Wilds wait for the end of a bonus game that was won beside them.
    if (spin.settings->bonusGameId.empty() && !spin.bonusWins.empty())
        return steps.addAfter<ActionPlayBonusGames, ActionColumnWild>();
    return steps.addAfter<ActionMachineShow>(ActionList::of<ActionReelWheel, ActionColumnWild>());
}

void ActionReelWheel::execute() {
    for (auto& owed : spin().answer["bonus_pending_data"].items()) {
        if (text(owed["bonus_game_id"]) != reelWheel || text(owed["bonus"]["bonusWinStatus"]) != "true") continue;
        dispatch<SlotMachineEvent>(BonusGameRGReelWheelMediator::START_REEL_WHEEL, spin().machineId, owed["bonus"]);
        auto call = make<AMFDataPowerupVO>();
        call->bonus_game_id = reelWheel;
        call->pending_id = text(owed["pending_id"]);
        // The win is in the spin already. Should the server not hear of it, it says so at the next visit.
        auto goOn = [this](const Value&) { actionCompleted(); };
        calls->send(calls->gameEnd(call), {this, goOn}, {this, goOn});
        return;
    }
    actionCompleted();
}

ActionList Ext_RG_9_RoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return RoomModel::getBonusActionList(bonus).replace<ActionTriggerBonus, Ext_RG_9_ActionTriggerBonus>();
}

void Ext_RG_9_ActionTriggerBonus::execute() {
    if (bonus->bonusGameId == reelWheel) return actionCompleted();
    ActionTriggerBonus::execute();
}

void Ext_RG_9_SlotMachineMediator::onRegister() {
    ChangingMachineMediator::onRegister();
    listen(ActionColumnWild::COLUMN_EXPANSION, &Ext_RG_9_SlotMachineMediator::onColumnExpansion);
    listen(BonusGameRGReelWheelMediator::START_REEL_WHEEL, &Ext_RG_9_SlotMachineMediator::onReelWheel);
}

void Ext_RG_9_SlotMachineMediator::onColumnExpansion(ReelChangeEvent& event) {
    if (event.machineId != view().vo().id) return;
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
            for (auto& pos : wild["pos"].items()) {
                const auto row = static_cast<int>(whole(pos));
                auto id = text(wild["id"]);
                if (view().vo().reels[static_cast<std::size_t>(reel)]->shownIn(row).shown().id != id) continue;
                auto looks = enlarged(id, "expand_", 1);
                if (!looks) continue;
                machine().cover({.reel = static_cast<std::size_t>(reel), .reels = 1, .looks = looks, .row = row});
                any = true;
                break;
            }
        }
    if (any && room->runningNewCode()) playRoomSound("column_wild", "column_wild");
    if (any && !room->runningNewCode()) playSound("S_328", "Column_Wild");
    answer(ActionColumnWild::COLUMN_EXPAND_CHECK_DONE, any ? timeToLook : 0);
}

void Ext_RG_9_SlotMachineMediator::onReelWheel(SlotMachineEvent& event) {
    auto& places = event.data()["highLightReelWheel"].items();
    auto pictures = room->animations().getAnimationModel("RG_sym_reelWheelWild");
    if (event.machineId != view().vo().id || places.empty() || !pictures || pictures->textures.empty()) return;
    auto& [reelId, rowId] = places.back().members().front();
    const auto reel = static_cast<std::size_t>(whole(Value(reelId)));
    const auto row = static_cast<int>(whole(rowId));
    if (reel >= view().vo().reels.size() || row < 0 || row >= view().vo().reels[reel]->rows) return;

    // It runs through all multipliers and rests on the one that was won.
    const auto count = static_cast<int>(pictures->textures.size());
    const auto multiplier = text(event.data()["multiplier"]);
    const int won = std::clamp(std::atoi(multiplier.c_str()) - smallestMultiplier, 0, count - 1);
    const int turns = room->runningNewCode() ? BonusGameRGReelWheelMediator::turns : 1;
    for (int turn = 1; turn <= turns; ++turn) {
        auto looks = make<SymbolSettings>();
        looks->id = "reelWheel";
        looks->image = pictures->textures[static_cast<std::size_t>((won + turn + turns * (count - 1)) % count)];
        clock->after((turn - 1) * BonusGameRGReelWheelMediator::turnTime, this,
                     [this, reel, row, looks] { turnOver(reel, row, looks); });
    }
    if (room->runningNewCode())
        playRoomSound("reelWheel", "reelwheelSound");
    else
        playSound("S_327", "reelWheelSound");
}

void BonusGameRGReelWheelMediator::onIntroComplete() {
    auto& bonus = initData()["bonus"];
    // After a restart the reels show another spin.
    if (vo().isResumed() || text(bonus["bonusWinStatus"]) != "true") return makeGameEndCall();
    dispatch<SlotMachineEvent>(START_REEL_WHEEL, room->machines().mainMachineId(), bonus);
    after(turns * turnTime + 0.3, [this] { makeGameEndCall(); });
}

void installColumnWilds(SlotRoomExtendedVersions& machines, BonusGames& games) {
    machines.add("ext_rg_9", MachineExtension()
                                 .roomModel<Ext_RG_9_RoomModel>()
                                 .machineModel<ChangingMachineModel>()
                                 .stopGaps({.normal = 0.6, .forced = 0.4})
                                 .mediator<ChangingMachineView, Ext_RG_9_SlotMachineMediator>());
    games.add<BonusGameRGReelWheel, BonusGameRGReelWheelMediator>(".rollerGirlz.reelWheel.BonusGameRGReelWheel",
                                                                  {std::string(reelWheel)});
}

} // namespace zumo
