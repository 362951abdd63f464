/*
 * Carries calls down to the current device at once, and statuses back up through the loop in a
 * later turn. Both directions heed _disposed: call() throws, and a status still waiting is
 * dropped.
 */
#include "runtime/device/NativeExtension.h"

#include "runtime/core/Loop.h"

namespace zumo {

namespace {
NativeDevice* currentDevice = nullptr;
}

// Devices nest: each remembers the one before it and restores it when destroyed, so they must go
// in the reverse order of their making.
NativeDevice::NativeDevice() : _previous(std::exchange(currentDevice, this)) {}
NativeDevice::~NativeDevice() { currentDevice = _previous; }
NativeDevice& NativeDevice::current() {
    if (!currentDevice) throw NativeError("the program runs on no device");
    return *currentDevice;
}

Value NativeExtension::call(std::string_view function, const std::vector<Value>& arguments) {
    if (_disposed) throw NativeError(fmt::format("{} was disposed", _id));
    auto& device = NativeDevice::current();
    if (!device.has(_id)) throw NativeError(fmt::format("this device has no {}", _id));
    return device.call(*this, function, arguments);
}

std::string NativeExtension::text(std::string_view function, const std::vector<Value>& arguments) {
    Value answer = call(function, arguments);
    if (!present(answer)) throw NativeError(fmt::format("{} does not answer {}", _id, function));
    return zumo::text(answer);
}

void NativeExtension::dispose() {
    _disposed = true;
    // Once the shared list has let go, the next shared() makes a fresh instance. This comes last
    // because it may drop the last reference to this object.
    if (currentDevice) std::erase(currentDevice->_shared, Ref<Object>(this));
}

void NativeExtension::raise(std::string code, std::string level) {
    Loop::current().later(this, [this, code = std::move(code), level = std::move(level)] {
        // Checked when the turn comes, as dispose() may have run since raise().
        if (!_disposed) onStatus(code, level);
    });
}

void NativeExtension::onStatus(const std::string& code, const std::string& level) {
    dispatch<NativeStatusEvent>(EventType::named(code), level);
}

} // namespace zumo
