#pragma once

#include "slots/core/Assets.h"
#include "slots/core/SlotsActor.h"
#include "slots/gamble/CardGamble.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/SlotRoom.h"
#include "slots/settings/ConfigManager.h"
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

/// Plays the card gamble. The server deals and decides. Where it tells each card one turn ahead, the card turns at
/// once; otherwise when the server has drawn it.
///
/// The game closes exactly once, whatever happens: when a call is lost or a step throws, the player is told, and has
/// what the server says.
class CardGambleMediator final : public SlotsMediator<CardGamble> {
public:
    void onRegister() override;
    void onRemove() override;

private:
    void onTable(const AssetContent& content);
    void onInitiated(const ServerAnswer& answer);
    void onOption(GambleOptionEvent& event);
    void onFlipped(const ServerAnswer& answer);
    void turn(int card);
    void showOutcome(const Value& answer);
    void onCollectClick();
    void onCloseClick();
    void collect();
    void onCollected(const ServerAnswer& answer);
    void close(std::optional<ServerAnswer> answer = {});

    using Answered = void (CardGambleMediator::*)(const ServerAnswer&);
    void callServer(std::string api, Ref<AMFDataVO> params, Answered answered);
    /// Runs a step that was called from elsewhere. An error in it ends the game.
    void guard(const std::function<void()>& step);
    void fail(std::string_view why);
    void after(double seconds, std::function<void()> call);
    void playSound(std::string id, std::string key);
    void reportToAnalytics();

    Inject<SlotRoom> room;
    Inject<ConfigManager> config;
    Inject<Clock> clock{"room"};
    std::int64_t currentWin = 0, currentTotalBet = 0; ///< after the last turn, and before it
    int _card = 0;                                    ///< the next one; 0 when nobody knows it yet
    int counter = 0;
    std::string gamble_type; ///< of the last guess
    double _openAt = 0;      ///< when the card that turns will lie there
    bool _closed = false;
};

} // namespace zumo
