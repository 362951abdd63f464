#pragma once

#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsCommand.h"
#include "slots/friends/BuddyEvents.h"

namespace zumo {

/// Another player, from an entry of any list that the server sends.
Ref<Friend> friendOf(const Value& row, EventDispatcher& bus);
/// The same for a whole list.
Friends friendsOf(const Value& rows, EventDispatcher& bus);

/// Parameters of a call, by their names.
class BuddyCallVO final : public AMFDataVOBase {
public:
    explicit BuddyCallVO(std::vector<Value::Member> parameters = {}) : parameters(std::move(parameters)) {
        send_immediate = true;
    }
    void fields(Fields& f) override {
        AMFDataVOBase::fields(f);
        for (auto& [name, value] : parameters) f(name, value);
    }
    std::vector<Value::Member> parameters;
};

/// Base of the commands that ask the server about other players. Whoever asked hears a BSSetDataEvent::FAILED when no
/// answer can be had.
class BuddyCommand : public SlotsCommand {
protected:
    using Parameters = std::vector<Value::Member>;

    template<class C, class... A>
    void ask(const char* api, Parameters parameters, void (C::*answered)(A...)) {
        ask(api, make<BuddyCallVO>(std::move(parameters)), answered);
    }
    /// The same with a record that several calls share.
    template<class Record, class C, class... A>
    void ask(const char* api, const Ref<Record>& parameters, void (C::*answered)(A...)) {
        expectAnswer();
        send(make<AMFCallVO>(api, parameters, answer(answered), answer(&BuddyCommand::onFailed)));
    }
    /// When no answer is needed.
    void tell(const char* api, Parameters parameters) {
        send(make<AMFCallVO>(api, make<BuddyCallVO>(std::move(parameters))));
    }

    /// What the event that runs this command is about.
    template<class T>
    const T& asked() const {
        if (auto* request = dynamic_cast<BSGet<T>*>(&event())) return request->what;
        return event<BSSet<T>>().what;
    }
    virtual void onFailed(const Value& answer);

private:
    void send(const Ref<AMFCallVO>& call) { dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, call); }
};

} // namespace zumo
