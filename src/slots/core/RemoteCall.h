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

/// One call to the game server: "Service.method", its parameters, and who hears the answer.
///
///     dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
///                            make<AMFCallVO>("Gifts.sendGift", gift, Callback<const Value&>(this, &Gifts::onSent)));
class AMFCallVO final : public Object {
public:
    using Answer = Callback<const Value&>;

    explicit AMFCallVO(std::string api, Ref<AMFDataVOBase> params = {}, Answer success = {}, Answer failure = {})
        : api(std::move(api)), params(std::move(params)), success(std::move(success)), failure(std::move(failure)) {}

    /// As it stands in a batch: the name, then the parameters.
    Value callData() const { return Value::list({api, params ? params->toAssociativeArray() : Value::list()}); }
    /// A late answer then reaches nobody.
    void clearCallBacks() { success = failure = {}; }

    const std::string api;
    const Ref<AMFDataVOBase> params;
    Answer success;
    Answer failure; ///< told the answer when its "err" is not 0
};

class AMFCallEvent final : public ApplicationEvent {
public:
    AMFCallEvent(EventType type, Ref<AMFCallVO> call) : ApplicationEvent(type), call(std::move(call)) {}
    const Ref<AMFCallVO> call;
};

} // namespace zumo
