#include "slots/operator/Operator.h"

#include "runtime/mvc/Context.h"
#include "slots/operator/AdminPopups.h"
#include "slots/operator/ChallengesBar.h"
#include "slots/operator/PopupSalesAndMessages.h"

namespace zumo {

void installOperator(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<AdminPopups>();
    injector.mapSingleton<ChallengesBarHost>();
    injector.get<AdminPopups>();
    injector.get<ChallengesBarHost>();
    context.mediators().map<PopupSalesAndMessages, PopupSalesAndMessagesMediator>();
    context.mediators().map<ChristmasEvent2014View, ChristmasEvent2014Mediator>();
}

} // namespace zumo
