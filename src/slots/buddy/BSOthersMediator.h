#pragma once

#include "slots/buddy/BSContainerMediator.h"
#include "slots/buddy/PlayerProfileView.h"
#include "slots/core/GameState.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

/// The profile of another player, and what can be done with him: join him, add him, send him a gift, report him.
class BSOthersMediator final : public BSContainerMediator {
    void initView() override;
    void onProfile(BSSet<Ref<Friend>>& event);
    void onFailed(EventType question) override;
    void show();

    struct Status {
        std::string text{};
        std::string roomName{};
        bool isLocked = false;
        bool canJoin = false;
    };
    Status gameStatus() const;

    void join();
    void addFriend();
    void onAdded(BSSet<Ref<Friend>>& event);
    void report();
    void showReported() const;

    const Ref<Friend>& other() const { return data().player; }
    /// From a list there is only his name, his level and his picture.
    bool isComplete() const { return !other()->friendVO().friendCode.empty(); }

    Ref<PlayerProfileView> _profile;
    std::string _roomName;
    Inject<GameState> state;
    Inject<SlotRoom> room;
    Inject<ConfigManager> config;
};

} // namespace zumo
