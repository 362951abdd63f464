/*
 * Wires the friends' screens into the context: the shared drawing, the popup with its mediator,
 * the mediator of each screen, and two commands. One command turns a request for a screen into the
 * creation of a popup; the other answers failed questions with a plaque.
 */
#include "slots/buddy/Buddy.h"

#include "runtime/mvc/Context.h"
#include "slots/buddy/BSMediatorsMap.h"
#include "slots/core/Plaque.h"
#include "slots/core/SlotsCommand.h"

namespace zumo {

namespace {

class ShowBuddyPopupCommand final : public SlotsCommand {
    void execute() override {
        auto& request = event<BuddyPopupEvent>();
        dispatch<PopupRequest<BuddyPopup>>(PopupCreateEvent::CREATE, request.param, request.showImmediate);
    }
};

/// Whatever could not be had, the player hears of it, also when its screen is closed by now.
class TellFailureCommand final : public SlotsCommand {
    void execute() override {
        // The event carries the type of what failed; a name gets words of its own because it is
        // sent as the profile is left.
        const bool isName = event<BSSet<EventType>>().what == BSSetDataEvent::UPDATE_USER_NAME;
        dispatch<PlaqueEvent>(
            PlaqueEvent::SHOW,
            PlaqueParamVO::message("Sorry!", isName ? "Your new name could not be saved. Please try again."
                                                    : "That didn't work. Please try again."),
            true);
    }
};

} // namespace

void installBuddy(Context& context) {
    context.injector().mapSingleton<BuddyArt>();
    context.mediators().map<BuddyPopup, BuddyPopupMediator>();
    mapBSMediators(context.mediators());
    context.commands().map<ShowBuddyPopupCommand, BuddyPopupEvent>(BuddyPopupEvent::SHOW);
    context.commands().map<TellFailureCommand>(BSSetDataEvent::FAILED);
}

} // namespace zumo
