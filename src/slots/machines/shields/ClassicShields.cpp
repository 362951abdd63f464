#include "slots/machines/shields/ClassicShields.h"

#include "slots/machines/shields/Themes.h"

namespace zumo {

void ActionLightClassicColumn::execute() {
    using Column = Ext_RT_12_ShieldAccumulator;
    auto lit = [&](const char* key) {
        return std::clamp<std::int64_t>(whole(jackpot()[key]), 0, static_cast<std::int64_t>(Column::places));
    };
    const auto added =
        static_cast<double>(std::max<std::int64_t>(lit("current_shield_count") - lit("previous_shield_count"), 0));
    show(ActionUpdateAccumulatorRt::UPDATE_COUNT, shieldThemeOf(*room).lightsInTurn ? added * Column::pulse + 1 : 2);
}

void installClassicShields(Manners& manners) {
    manners.inClassicRooms([](Manner& classic) {
        classic.replace<ActionPreUpdateAccumulatorRt, ActionShowClassicBadges>();
        classic.replace<ActionUpdateAccumulatorRt, ActionLightClassicColumn>();
    });
}

} // namespace zumo
