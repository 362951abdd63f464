#include "slots/machines/freespinmeter/ClassicMeter.h"

#include "slots/core/SoundEvents.h"
#include "slots/machines/freespinmeter/Layout.h"

namespace zumo {

namespace sound {
constexpr auto PAW = "S_499"; ///< on its way to the meter
}

void ClassicMeterMediator::greet(const Ref<SpriterMC>& figure) {
    figure->whenReady([figure = figure.get()] {
        figure->setCurrentFrame(figure->numFrames() / 5);
        figure->pause();
    });
}

void ClassicMeterMediator::collect(std::int64_t count, const Value& told) {
    if (!collectsPaws()) return Ext_SHD_11_BoneAccumulatorMediator::collect(count, told);
    // There nothing flies of what has landed: one comes from beside the reels, as often as there is something to say.
    const auto message = text(told["free_spins_msg"]);
    if (message.empty()) return;
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::PAW, SoundOptions{.key = "paw sound"});
    showState(message);
    view().collect({SlotViewConfig::point(SlotViewConfigRoomKeys::BASE_GAME_LK_POS)}, count, *clock);
}

void installClassicMeter(Manners& manners) {
    manners.inClassicRooms([](Manner& classic) {
        classic.replace<Ext_SHD_11_BoneAccumulatorMediator, ClassicMeterMediator>();
        classic.replace<ActionInitMachineAccumulatorAfterBonusEnd, ActionDoNothing>(); // there after each bonus game
    });
}

} // namespace zumo
