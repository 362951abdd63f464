/*
 * Ties the gamble's events to their commands and the table to its mediator, so that creating a
 * CardGamble is enough to start the game behind it.
 */
#include "slots/gamble/Gamble.h"

#include "runtime/mvc/Context.h"
#include "slots/gamble/CardGambleMediator.h"
#include "slots/gamble/GambleCommands.h"

namespace zumo {

void installGamble(Context& context) {
    auto& commands = context.commands();
    commands.map<ActionSampleGambleCommand, GambleEvent>(GambleEvent::CLICK);
    commands.map<GambleCreateCommand, GambleEvent>(GambleEvent::CREATE);
    commands.map<GambleSettleCommand, GambleEndEvent>(GambleEndEvent::GAME_END);
    context.mediators().map<CardGamble, CardGambleMediator>();
}

} // namespace zumo
