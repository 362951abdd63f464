#pragma once

#include "slots/core/SlotsActor.h"
#include "slots/core/ZumoGameEnvironment.h"

namespace zumo {

/// The start-up parameters: what the server tells the client before login, over what is built in. Servers, switches,
/// versions and gates, all read by name.
///
/// They hold account ids and passwords: never log their values.
class StartupParams final : public SlotsActor {
public:
    /// Whether a first document has arrived.
    bool loaded() const { return _loaded; }

    /// Takes over every member of a document.
    void merge(const Value& document);
    void set(std::string_view key, Value value) { _values.set(key, std::move(value)); }

    /// "" when there is none.
    std::string text(std::string_view key) const { return zumo::text(_values[key]); }
    /// 0 when there is none.
    std::int64_t whole(std::string_view key) const { return zumo::whole(_values[key]); }
    /// A time between two things, or `usual` when what stands there is none.
    double seconds(std::string_view key, double usual) const {
        auto value = number(_values[key], 0);
        return value > 0 ? value : usual;
    }
    /// Switches are on when they read 1; a missing one is off.
    bool isOn(std::string_view key) const { return whole(key) == 1; }
    /// For lists and records: the member itself, or a missing one.
    const Value& operator[](std::string_view key) const { return _values[key]; }

private:
    Inject<ZumoGameEnvironment> _environment;
    Value _values = Value::record();
    bool _loaded = false;
};

} // namespace zumo
