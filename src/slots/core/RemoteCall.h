#pragma once

#include "runtime/core/Callback.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/VOBase.h"

namespace zumo {

/// Base of the parameters of a remote call.
class AMFDataVOBase : public VOBase {
public:
    bool send_immediate = false;

    void fields(Fields& f) override { f("send_immediate", send_immediate); }
};

/// Parameters that name the player. The id is filled in when the call is sent, whatever stands here.
class AMFDataVO : public AMFDataVOBase {
public:
    std::string user_id;

    void fields(Fields& f) override {
        AMFDataVOBase::fields(f);
        f("user_id", user_id);
    }
};

/// A call's place in the queue to the server, which deals with calls in this order, whenever their answers are shown.
/// The default stands before all calls.
class CallPlace {
public:
    CallPlace() = default;
    /// Of the next call that anybody asks for.
    static CallPlace next() { return CallPlace(_last + 1); }
    auto operator<=>(const CallPlace&) const = default;

private:
    friend class AMFCallEvent;
    explicit CallPlace(std::uint64_t number) : _number(number) {}
    static inline std::uint64_t _last = 0;
    std::uint64_t _number = 0;
};

/// What the server said, and to which call. Most who hear it take it as a plain Value; who deals with coins needs both.
class ServerAnswer final : public Value {
public:
    ServerAnswer(const Value& value, CallPlace call) : Value(value), call(call) {}
    const CallPlace call;
};

/// One call to the game server: "Service.method", its parameters, and who hears the answer.
///
///     dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
///                            make<AMFCallVO>("Gifts.sendGift", gift, AMFCallVO::Answer(this, &Gifts::onSent)));
class AMFCallVO final : public Object {
public:
    using Answer = Callback<const ServerAnswer&>;

    explicit AMFCallVO(std::string api, Ref<AMFDataVOBase> params = {}, Answer success = {}, Answer failure = {})
        : api(std::move(api)), params(std::move(params)), _success(std::move(success)), _failure(std::move(failure)) {}

    /// As it stands in a batch: the name, then the parameters.
    Value callData() const { return Value::list({api, params ? params->toAssociativeArray() : Value::list()}); }
    CallPlace place() const { return _place; }

    // The outcome, told by whoever has it from the server
    void success(const Value& answer) const { _success(ServerAnswer(answer, _place)); }
    /// For an answer whose "err" is not 0.
    void failure(const Value& answer) const { _failure(ServerAnswer(answer, _place)); }
    /// A late answer then reaches nobody.
    void clearCallBacks() { _success = _failure = {}; }

    const std::string api;
    const Ref<AMFDataVOBase> params;

private:
    friend class AMFCallEvent;
    Answer _success;
    Answer _failure;
    CallPlace _place;
};

/// Asks for a call, which takes its place in the queue with that.
class AMFCallEvent final : public ApplicationEvent {
public:
    AMFCallEvent(EventType type, Ref<AMFCallVO> asked) : ApplicationEvent(type), call(std::move(asked)) {
        call->_place = CallPlace(++CallPlace::_last);
    }
    const Ref<AMFCallVO> call;
};

} // namespace zumo
