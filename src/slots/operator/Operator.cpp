/*
 * Joins the popups, the event bars, their mediators and the command that holds back a departure to
 * the context.
 */
#include "slots/operator/Operator.h"

#include "runtime/mvc/Context.h"
#include "slots/operator/AdminPopups.h"
#include "slots/operator/EventBars.h"
#include "slots/operator/PopupScreens.h"

namespace zumo {

void installOperator(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<AdminPopups>();
    injector.mapSingleton<EventBars>();
    // The results are dropped; the calls are there to bring both objects to life. EventBars starts
    // to listen for machine data in its postConstruct().
    injector.get<AdminPopups>();
    injector.get<EventBars>();
    for (auto task : {SpecialEventsEvent::CHALLENGE_COMPLETED, SpecialEventsEvent::CLOVERS_EARNED})
        context.commands().map<ShowTaskCommand>(task);
    context.mediators().map<PopupSalesAndMessages, PopupSalesAndMessagesMediator>();
    context.mediators().map<ChristmasEvent2014View, ChristmasEvent2014Mediator>();
    context.mediators().map<ValentineEventView, ValentineEventMediator>();
    context.mediators().map<StPatricksEventView, StPatricksEventMediator>();
}

} // namespace zumo
