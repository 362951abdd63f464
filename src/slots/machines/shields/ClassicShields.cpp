/*
 * Fits the RT_12 shield machine to the classic rooms by replacing its room model, its
 * accumulator's mediator and two of its actions. The room's shield theme decides what an empty
 * jackpot is called and whether new shields light up one after another or together.
 */
#include "slots/machines/shields/ClassicShields.h"

#include "slots/machines/shields/Themes.h"

namespace zumo {

ActionList ClassicShieldRoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    auto steps = Ext_Room_RT_12_RoomModel::getBonusActionList(bonus);
    if (!bonus->win) steps.remove<ActionPlayFullColumn>(); // it has celebrated at the earlier visit
    return steps;
}

const char* ClassicShieldMediator::none() const { return shieldThemeOf(*room).namesEmptyJackpot ? "0" : ""; }

void ClassicShieldMediator::collect(const Value& jackpot) {
    view().light(whole(jackpot["previous_shield_count"]), whole(jackpot["current_shield_count"]),
                 whole(jackpot["current_amount"]), shieldThemeOf(*room).lightsInTurn);
}

void ActionLightClassicColumn::execute() {
    using Column = Ext_RT_12_ShieldAccumulator;
    auto lit = [&](const char* key) {
        return std::clamp<std::int64_t>(whole(jackpot()[key]), 0, static_cast<std::int64_t>(Column::places));
    };
    const auto added =
        static_cast<double>(std::max<std::int64_t>(lit("current_shield_count") - lit("previous_shield_count"), 0));
    // The time allowed grows with the shields added: from 3 to 5 it is two pulses and 1 more, or a
    // flat 2 when they light together. A count that has dropped adds 0, never a negative time.
    show(ActionUpdateAccumulatorRt::UPDATE_COUNT, shieldThemeOf(*room).lightsInTurn ? added * Column::pulse + 1 : 2);
}

void installClassicShields(Manners& manners) {
    manners.inClassicRooms([](Manner& classic) {
        classic.replace<Ext_Room_RT_12_RoomModel, ClassicShieldRoomModel>();
        classic.replace<Ext_RT_12_ShieldAccumulatorMediator, ClassicShieldMediator>();
        classic.replace<ActionPreUpdateAccumulatorRt, ActionShowClassicBadges>();
        classic.replace<ActionUpdateAccumulatorRt, ActionLightClassicColumn>();
    });
}

} // namespace zumo
