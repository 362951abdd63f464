/*
 * Ties the bus, the injector and the two maps together, and takes them apart in a fixed order.
 */
#include "runtime/mvc/Context.h"

namespace zumo {

Context::Context() : _commands(make<CommandMap>(*_bus, *_injector)), _mediators(make<MediatorMap>(*_injector)) {
    _injector->mapValue<EventDispatcher>(_bus);
    _injector->mapValue<CommandMap>(_commands);
    _injector->mapValue<MediatorMap>(_mediators);
}

Context::~Context() { shutdown(); }

void Context::startup() {
    if (_running) return;
    _running = true;
    onStartup();
    _bus->dispatch(STARTUP_COMPLETE);
}

void Context::shutdown() {
    if (!_running) return;
    _running = false;
    Turn turn;
    _mediators->removeAll();
    _commands->unmapAll();
    // Sent before the listeners are removed, so those still on the bus hear it.
    _bus->dispatch(SHUTDOWN_COMPLETE);
    _commands->releaseAll();
    _bus->removeAllListeners();
    _injector->clear();
}

} // namespace zumo
