/*
 * Puts numbers on the symbols where a spin's shields have landed. The mediator hears the step that
 * follows the showing of the reels, builds a sprite with a number for each win, and hands it
 * through the machine view to the reel view. There the symbol's rig plays, if it has one, and then
 * the symbol takes the sprite as its child. It keeps it until it is told to show a symbol again.
 */
#include "slots/machines/shields/ShieldMachine.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/machines/shields/Layout.h"
#include "slots/machines/shields/Shields.h"
#include "slots/machines/shields/Themes.h"
#include "slots/shell/Layout.h"
#include "slots/toolkit/DigitalNumberSprite.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

const Class* Ext_Room_RT_12_MachineModel::viewClass() const { return &classOf<Ext_RT_12_SlotMachineView>(); }

void Ext_Room_RT_12_MachineModel::arrangeReel(ReelVO& reel) const {
    SlotMainMachineModel::arrangeReel(reel);
    // Set after the base class, so that these replace its choice. The casts in playShield rely on
    // both and throw for other views.
    reel.viewClass = &classOf<Ext_RT_12_ReelView>();
    reel.symbolViewClass = &classOf<Ext_RT_12_SymbolView>();
}

void Ext_RT_12_SymbolView::addShieldvalue(const Ref<Sprite>& value, Clock& clock) {
    _value = value;
    addChild(value);
    auto place = SlotViewConfig::row(SlotViewConfigRoomKeys::BASE_GAME_RT_POS);
    value->setPosition(place[9], place[10]);
    auto pop = make<Timeline>(this);
    pop->then(tween(this, value, 0.1).scale(1.2));
    pop->then(tween(this, value, 0.1).scale(1));
    pop->start(clock);
}

void Ext_RT_12_SymbolView::show(const SymbolVO& symbol) {
    // The exchange leaves null behind, so a second call has nothing to clean up.
    if (auto value = std::exchange(_value, nullptr)) value->cleanUp();
    SymbolView::show(symbol);
}

void Ext_RT_12_ReelView::playShield(int row, const Ref<Sprite>& value) {
    constexpr double celebration = 1.4;
    auto& symbol = dynamic_cast<Ext_RT_12_SymbolView&>(symbolIn(row));
    Ref<SpriterAnimation> clip;
    if (auto name = vo().shownIn(row).shown().rigName(); SpriterMCFactory::has(name)) {
        clip = SpriterMCFactory::generateInstance(name, SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
        clip->setTouchable(false);
        clip->setLoop(false);
        clip->setY(row * vo().symbolHeight);
        winLayer().addChild(clip);
        clip->play();
        clip->takePlaceOf(Ref(&symbol));
    }
    // This runs without a rig too. The number comes after 1.4 seconds and is at rest 0.2 later,
    // within the 2.4 that the step waits before the shields leave.
    art()->clock->after(celebration, this, [this, clip, value, symbol = Ref(&symbol)] {
        if (clip) clip->cleanUp();
        symbol->setVisible(true);
        symbol->addShieldvalue(value, *art()->clock);
    });
}

void Ext_RT_12_SlotMachineView::playShield(std::size_t reel, int row, const Ref<Sprite>& value) {
    // A position off the reels is passed over. A negative reel, cast to size_t by the caller, is
    // huge and fails the first test.
    if (reel < reels().size() && row >= 0 && row < reels()[reel]->vo().rows)
        dynamic_cast<Ext_RT_12_ReelView&>(*reels()[reel]).playShield(row, value);
}

void Ext_RT_12_SlotMachineMediator::onRegister() {
    SlotMainMachineMediator::onRegister();
    listen(ActionPreUpdateAccumulatorRt::PREUPDATE_COUNT, &Ext_RT_12_SlotMachineMediator::onShields);
}

void Ext_RT_12_SlotMachineMediator::onShields(SlotMachineEvent& event) {
    if (event.machineId != view().vo().id) return;
    const auto& theme = shieldThemeOf(*room);
    const auto digits = room->pictures(theme.digits), times = room->pictures(theme.times);
    for (auto& win : event.data()["wins"].items()) {
        auto value = make<Sprite>();
        auto number = value->add<DigitalNumberSprite>(digits);
        number->setText(text(win["shield_bonus"]));
        if (!times.empty()) {
            auto sign = value->add<Image>(times[0]);
            // Half the sign's width makes room for it: with a number 60 wide and a sign 20 wide,
            // they go to -10 and 20.
            sign->setPosition((number->width() - sign->width()) / 2, -std::floor(sign->height() / 2));
            number->setX(-sign->width() / 2);
        }
        auto& at = win["position"];
        dynamic_cast<Ext_RT_12_SlotMachineView&>(view()).playShield(static_cast<std::size_t>(whole(at[0])),
                                                                    static_cast<int>(whole(at[1])), value);
    }
    playSound(std::string(theme.landed), "shield_on_reel");
}

} // namespace zumo
