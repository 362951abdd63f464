/*
 * Pairs the bar's view with its mediator and enters it as the side of the newer manners.
 */
#include "slots/socialbar/SocialBar.h"

#include "runtime/mvc/Context.h"
#include "slots/room/Manner.h"
#include "slots/socialbar/SlotSocialUIView.h"

namespace zumo {

void installSocialBar(Context& context) {
    context.mediators().map<SlotSocialUIView, SlotSocialUIMediator>();
    context.injector().get<Manners>()->newer.side = ClassOf<SlotSocialUIView>();
}

} // namespace zumo
