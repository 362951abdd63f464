#pragma once

#include "runtime/mvc/CommandMap.h"
#include "runtime/mvc/MediatorMap.h"

namespace zumo {

/// The game's inner world: one channel for events, one injector, and the maps that answer with commands and mediators.
/// A restart ends the context and builds a new one; nothing of the old one lives on.
class Context : public Object {
public:
    static constexpr EventType STARTUP_COMPLETE{"startupComplete"};
    static constexpr EventType SHUTDOWN_COMPLETE{"shutdownComplete"};

    Context();
    ~Context() override;

    /// Maps what the game needs (see onStartup) and announces STARTUP_COMPLETE.
    void startup();
    /// Removes mediators, commands and listeners, then lets go of every singleton.
    void shutdown();
    bool running() const { return _running; }

    EventDispatcher& bus() const { return *_bus; }
    Injector& injector() const { return *_injector; }
    CommandMap& commands() const { return *_commands; }
    MediatorMap& mediators() const { return *_mediators; }

protected:
    virtual void onStartup() {}

private:
    Ref<EventDispatcher> _bus = make<EventDispatcher>();
    Ref<Injector> _injector = make<Injector>();
    Ref<CommandMap> _commands;
    Ref<MediatorMap> _mediators;
    bool _running = false;
};

} // namespace zumo
