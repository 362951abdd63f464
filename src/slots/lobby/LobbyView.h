#pragma once

#include "runtime/input/Gesture.h"
#include "slots/lobby/LobbyRoomView.h"
#include "slots/lobby/SlotsLobbiesModel.h"

namespace zumo {

/// One lobby: a row of machines that follows the finger, glides on, and comes to rest at its ends.
class LobbyView final : public VistrelSprite {
public:
    /// The row went back to its start at once. On the own channel.
    static constexpr EventType ALIGNED{"LobbyView.aligned"};

    explicit LobbyView(Value lobby) : lobby(std::move(lobby)) {}
    void postConstruct() override;

    void addRoom(const Ref<LobbyRoomView>& room);
    /// Back to the first machine.
    void align();

    const Value lobby;
    Ref<VistrelSprite> roomsContainer;
    std::vector<Ref<LobbyRoomView>> rooms;
    Ref<PanGesture> pan;
};

class LobbyMediator final : public SlotsMediator<LobbyView> {
public:
    void onRegister() override;

private:
    void build();
    void onPan(Event& event);
    void drag();
    void glide();
    void stopGlide();
    void onAligned();
    void rest();
    /// Loads the pictures of the machines near the screen and lets go of the others.
    void loadRoomIcons();
    void onFrame();

    /// Where the row may stand.
    struct Bounds {
        double restLeft, restRight, dragLeft, dragRight;
    };
    Bounds bounds() const;

    bool _swiping = false;
    Ref<Motion> _glide;
    Inject<SlotsLobbiesModel> lobbies;
    Inject<ConfigManager> config;
    Inject<User> player;
    Inject<Clock> clock;
};

} // namespace zumo
