#pragma once

#include "runtime/core/Log.h"
#include "runtime/mvc/CommandMap.h"
#include "runtime/mvc/MediatorMap.h"
#include "slots/core/GameEvent.h"

namespace zumo {

/// What the game's actors, commands and mediators can do alike.
///
/// They find models and services through members: `Inject<SlotsPlayer> player;`. That is the usual way, also for
/// several objects and for those made anew for each request.
template<class Base>
class GameActor : public Base {
protected:
    /// Maps a command for the rest of the context's life, or until it is unmapped. Mapping it again changes nothing.
    template<class C, class E = Event>
    void mapCommand(EventType type, bool oneShot = false) {
        this->injector().template get<CommandMap>()->template map<C, E>(type, oneShot);
    }
    template<class C, class E = Event>
    void unmapCommand(EventType type) {
        this->injector().template get<CommandMap>()->template unmap<C, E>(type);
    }
    void logError(std::string_view text) const { log::write(log::Level::error, className(*this), text); }
};

/// Base of models, logic modules and steps of flows.
class SlotsActor : public GameActor<Actor> {
public:
    /// Lets go of everything. What arrives later finds `cleaned()` and is dropped.
    virtual void cleanUp() {
        _cleaned = true;
        listeners().clear();
    }
    bool cleaned() const { return _cleaned; }

private:
    bool _cleaned = false;
};

/// Base of services: started once, by whoever needs them first, and stopped by cleanUp(). May be started again.
class SlotsService : public SlotsActor {
public:
    void initService() {
        if (std::exchange(_initialised, true)) return;
        onInit();
    }
    bool initialised() const { return _initialised; }

    void cleanUp() override {
        _initialised = false;
        SlotsActor::cleanUp();
    }

protected:
    virtual void onInit() {}

private:
    bool _initialised = false;
};

/// Base of mediators. Registers with the game loop on demand and leaves it with its view.
class SlotsMediatorBase : public GameActor<Mediator> {
public:
    void onRemove() override { cleanUp(); }
    virtual void cleanUp() { listeners().clear(); }

protected:
    /// From now on timerListener() is called with every tick of the game loop.
    void registerToTimer() { listen(GameLoopEvent::TIMER, &SlotsMediatorBase::timerListener); }
    void unregisterFromTimer() { unlisten(GameLoopEvent::TIMER, &SlotsMediatorBase::timerListener); }
    virtual void timerListener(GameLoopEvent&) {}
};

/// The mediator of a V: `class CoinsBarMediator final : public SlotsMediator<CoinsBar>`.
template<class V>
using SlotsMediator = MediatorOf<V, SlotsMediatorBase>;

} // namespace zumo
