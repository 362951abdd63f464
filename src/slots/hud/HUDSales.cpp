/*
 * Shows how long a sale lasts and leads to the store from it. The mediator asks for the store's
 * data, and the time that comes back starts the view's countdown. When that ends, the view hides
 * its parts and tells the mediator, which passes on the request to update the store.
 */
#include "slots/hud/HUDSales.h"

#include "slots/hud/Layout.h"

namespace zumo {

// The time may have been told before the parts exist. countDown then only stores it, and the call
// at the end here applies it, or hides everything if it is 0.
void HUDSales::createComps(const ConfigManager& config, Clock&) {
    auto row = SlotViewConfig::row(SlotViewConfigGlobalKeys::HUD_SALES_BTN);
    if (row.size() < 20) throw std::logic_error("the layout has no row for the sale");
    setPosition(row[18], row[19]);
    btn = addArt(config, "sale_end_btn", row[0], row[1]);
    if (btn) btn->addListener(Button::TRIGGERED, this, [this](Event&) { say(HUDEvent::SPECIAL_SALE_CLICKED); });
    TextStyle style{.font = "Helvetica", .size = row[8], .color = 0xFFFFFF};
    _label = add<TextField>(row[6], row[7], "Sale Ends:", style);
    _label->setPosition(row[14], row[15]);
    style.size = row[11];
    style.bold = true;
    _time = add<TextField>(row[12], row[13], "", style);
    _time->setPosition(row[16], row[17]);
    for (auto& text : {_label, _time}) text->setTouchable(false);
    countDown(_seconds);
}

void HUDSales::countDown(std::int64_t seconds) {
    _seconds = seconds;
    if (!_time) return;
    // The old timer must go before a new one is made, or both would write into the same text. It
    // also makes isSale() false.
    if (auto old = std::exchange(_countdown, nullptr)) old->cleanUp();
    // Hides the parts and not the component, whose own visibility is switched separately for lobby
    // and room.
    for (DisplayObject* part : std::initializer_list<DisplayObject*>{btn.get(), _label.get(), _time.get()})
        if (part) part->setVisible(seconds > 0);
    if (seconds <= 0) return;
    _countdown = add<TimerButton>([text = _time](const std::string& time) { text->setText(time); }, seconds);
    _countdown->addListener(TimerButton::TIME_EXPIRES, this, &HUDSales::onOver);
}

void HUDSales::onOver() {
    countDown(0);
    dispatchNativeEvent<StoreEvent>(StoreEvent::UPDATE_STORE_MODEL);
}

void HUDSalesMediator::onRegister() {
    listenToView(StoreEvent::UPDATE_STORE_MODEL, &HUDSalesMediator::onOver);
    listen(StoreEvent::RECEIVE_SALE_TIME, &HUDSalesMediator::onSaleTime);
    dispatch<StoreEvent>(StoreEvent::GET_STORE_DATA);
}

void HUDSalesMediator::onSaleTime(StoreEvent& event) {
    auto time = text(event.data());
    // A server that knows no sales says so once; one that has none just now says 0.
    if (std::exchange(_isFirst, false) && time.empty())
        return unlisten(StoreEvent::RECEIVE_SALE_TIME, &HUDSalesMediator::onSaleTime);
    // A running countdown is left alone: if 3500 arrives while one from 3600 is running, it is
    // ignored.
    if (!view().isSale()) view().countDown(whole(event.data()));
}

} // namespace zumo
