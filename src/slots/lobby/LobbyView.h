#pragma once

#include "runtime/core/ClassOf.h"
#include "slots/lobby/LobbyRoomView.h"
#include "slots/lobby/RowSwipe.h"
#include "slots/lobby/SlotsLobbiesModel.h"

#include <map>

namespace zumo {

/// Lobbies that offer something else than machines. Each feature that has one adds it when it is installed.
class LobbyKinds final : public SlotsActor {
public:
    struct Kind {
        std::function<Ref<LobbyRoomView>(const Value& room, bool locked)> tile;
        std::optional<ClassOf<VistrelSprite>> bar{}; ///< lies over the row
    };
    std::map<LobbyType, Kind> kinds;

    /// Nothing for machines.
    const Kind* of(const Value& lobby) const;
};

/// One lobby: a row of machines that follows the finger, glides on, and comes to rest at its ends.
class LobbyView final : public VistrelSprite {
public:
    /// The row is to go to its start at once, or to a machine. On the own channel.
    static constexpr EventType ALIGNED{"LobbyView.aligned"};

    explicit LobbyView(Value lobby) : lobby(std::move(lobby)) {}
    void postConstruct() override;

    void addRoom(const Ref<LobbyRoomView>& room);
    /// Back to the first machine, or to the one with this id.
    void align(std::string machine = {}) {
        chosen = std::move(machine);
        dispatchNativeEvent(ALIGNED);
    }

    const Value lobby;
    Ref<VistrelSprite> roomsContainer;
    std::vector<Ref<LobbyRoomView>> rooms;
    std::string chosen;
};

class LobbyMediator final : public SlotsMediator<LobbyView> {
public:
    void onRegister() override;

private:
    void build();
    void onSwipe();
    void onAligned();
    void onRest();
    /// Loads the pictures of the machines near the screen and lets go of the others.
    void loadRoomIcons();
    void onFrame();

    Ref<RowSwipe> _swipe;
    bool _swiping = false;
    Inject<SlotsLobbiesModel> lobbies;
    Inject<LobbyKinds> kinds;
    Inject<ConfigManager> config;
    Inject<User> player;
    Inject<Clock> clock;
};

} // namespace zumo
