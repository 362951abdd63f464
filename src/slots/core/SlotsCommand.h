#pragma once

#include "runtime/core/Callback.h"
#include "slots/core/SlotsActor.h"

namespace zumo {

/// Base of nearly every command. Lives until the last answer that it waits for is in, then cleans itself up, once.
///
///     void LoginCommand::execute() {
///         expectAnswer();
///         dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
///             make<AMFCallVO>("User.login", params, answer(&LoginCommand::onLogin),
///             answer(&LoginCommand::onRefused)));
///     }
///
/// A command that expects nothing ends with execute(). One that throws, there or while it deals with an answer, is
/// logged and ended: a command that never ends would keep the player in his room.
class SlotsCommand : public GameActor<Command> {
public:
    /// Ends the command now, whatever it still waits for.
    void release();
    bool cleaned() const { return _cleaned; }

protected:
    void perform() final;

    /// One more answer to wait for.
    void expectAnswer(int count = 1) { _expected += count; }
    /// One answer is in. The command ends with the last.
    void answerArrived();

    /// A callback for an expected answer: the method deals with it, then it counts as arrived. Of two callbacks for one
    /// call, success and failure, only one will be called: expect one answer.
    template<class C, class... A>
    Callback<A...> answer(void (C::*method)(A...)) {
        return {this, [this, method](A... outcome) {
                    if (_cleaned) return;
                    if (guarded([&] { (static_cast<C*>(this)->*method)(static_cast<A>(outcome)...); })) answerArrived();
                }};
    }

    /// Runs once, when the command ends for whatever reason: let go of timers, tweens and views.
    virtual void cleanUp() {}

    /// Agrees to be ended when the game asks all interruptible commands to stop.
    void releaseOnRequest() { _releaseOnRequest = true; }
    /// Just before that.
    virtual void cleanUpOnReleaseRequest() {}

private:
    template<class F>
    bool guarded(F&& step) {
        if (log::guarded(className(*this), step)) return true;
        release();
        return false;
    }
    void onRestart();
    void onReleaseRequest();

    int _expected = 0;
    bool _executing = false;
    bool _cleaned = false;
    bool _releaseOnRequest = false;
};

/// A command of the room that the player is in, such as a spin. He leaves when the last of them has ended; one that
/// does not end in time is then released. All other commands belong to the game and live on.
class RoomCommand : public SlotsCommand {};

} // namespace zumo
