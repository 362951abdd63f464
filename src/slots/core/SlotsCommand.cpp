/*
 * Carries a command from perform() to a single release(). That comes once execute() is over and no
 * expected answer is outstanding, or earlier on a restart, a failed step or an accepted release
 * request.
 */
#include "slots/core/SlotsCommand.h"

#include "slots/core/ApplicationEvent.h"

namespace zumo {

void SlotsCommand::perform() {
    detain();
    listen(ApplicationEvent::GAME_RESTARTED, &SlotsCommand::onRestart);
    listen(SlotGameEvent::RELEASE_ALL_ALIVE_COMMANDS, &SlotsCommand::onReleaseRequest);

    _executing = true;
    guarded([&] { execute(); });
    _executing = false;
    // An answer that came in during execute() has left the ending to this line.
    if (_expected <= 0) release();
}

void SlotsCommand::answerArrived() {
    if (_cleaned) return;
    if (--_expected < 0) logError("more answers than expected");
    // Answers that come while execute() still asks for more do not end the command.
    if (_expected <= 0 && !_executing) release();
}

void SlotsCommand::release() {
    // Set before cleanUp() runs, so a release() called from there returns at once.
    if (std::exchange(_cleaned, true)) return;
    log::guarded(className(*this), [&] { cleanUp(); });
    listeners().clear();
    Command::release();
    if (injector().get<CommandMap>()->detainedOf<RoomCommand>().empty())
        dispatch<SlotGameEvent>(SlotGameEvent::RELEASED_ALL_ALIVE_COMMANDS);
}

void SlotsCommand::onRestart() { release(); }

void SlotsCommand::onReleaseRequest() {
    if (!_releaseOnRequest) return;
    guarded([&] { cleanUpOnReleaseRequest(); });
    release();
}

} // namespace zumo
