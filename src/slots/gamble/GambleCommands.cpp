/*
 * Carries a gamble from the click to the settled coins. The click runs a flow whose middle step,
 * ActionGambleGame, debits the stake, has the table created and waits for GAME_END. If that event
 * holds an answer, the step credits the winnings; if not, GambleSettleCommand fetches the balance.
 */
#include "slots/gamble/GambleCommands.h"

#include "slots/core/PlayerEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/gamble/CardGamble.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomActions.h"
#include "slots/spin/WinActions.h"

namespace zumo {

using Reason = ActionAbortionReason;

void ActionSampleGambleCommand::execute() {
    dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, Reason::GAMBLE_CLICK);
    // Paired with answerArrived() in onGambleOver(), which is reached for a failed flow as well.
    expectAnswer();
    flows->run(this, {.steps = ActionList::of<ActionDisableInteraction, ActionGambleGame, ActionTriggerAutoSpin>(),
                      .data = event<GambleEvent>().trigger,
                      .obeys = [](auto& abort) { return abort.reason == Reason::BACK_TO_LOBBY; },
                      .ended = [this](FlowEnd end) { onGambleOver(end); }});
}

void ActionSampleGambleCommand::onGambleOver(FlowEnd end) {
    if (end == FlowEnd::failed && room->isOpen())
        dispatch<RoomFailureEvent>(RoomFailureEvent::FAILED, room->machines().mainMachineId());
    answerArrived();
}

void ActionGambleGame::execute() {
    Ref<GambleTriggerVO> trigger(&data<GambleTriggerVO>());
    // Listens before CREATE goes out, so that a game that ends at once is still heard.
    listen(GambleEndEvent::GAME_END, &ActionGambleGame::onGambleEnd);
    // Winnings of 500 are credited as -500. The whole total_winnings comes back at the end, not
    // just the difference.
    dispatch<CoinsEvent>(CoinsEvent::CREDIT, CallPlace::next(), -trigger->winnings);
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageEvent::reset);
    dispatch<GambleEvent>(GambleEvent::CREATE, trigger);
}

void ActionGambleGame::onGambleEnd(GambleEndEvent& event) {
    if (auto& answer = event.answer) {
        dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.message = MessageVO{"Play Again"}});
        dispatch<CoinsEvent>(CoinsEvent::CREDIT, answer->call, whole((*answer)["total_winnings"]));
    }
    dispatch<GambleEvent>(GambleEvent::ALLOW_GAMBLE, make<GambleTriggerVO>());
    actionCompleted();
}

void GambleCreateCommand::execute() {
    viewPort->gambleGamesContainer->addChild(make<CardGamble>(event<GambleEvent>().trigger->winnings));
}

void GambleSettleCommand::execute() {
    // With an answer, ActionGambleGame has the total to credit, and no balance is asked for.
    if (event<GambleEndEvent>().answer) return;
    expectAnswer();
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("User.get", make<AMFDataVO>(), answer(&GambleSettleCommand::onPlayer),
                                           answer(&GambleSettleCommand::onRefused)));
}

// An answer without coins leaves the balance as it is.
void GambleSettleCommand::onPlayer(const ServerAnswer& answer) {
    if (auto& coins = answer["userinfo"]["coins"]; present(coins))
        dispatch<CoinsEvent>(CoinsEvent::BALANCE, answer.call, whole(coins));
}

} // namespace zumo
