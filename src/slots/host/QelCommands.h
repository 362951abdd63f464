#pragma once

#include "slots/core/LogsHandler.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SlotsCommand.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/host/QELDataModel.h"
#include "slots/host/QelEvents.h"
#include "slots/player/UserLoginDataVO.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// Keeps what the player has at the host in step with his coins.
///
/// Of bets and wins the host hears at once. Whatever else the game gives or takes, a bonus game, a new level, a gift,
/// it hears when the reels rest. So it also hears after the next start what the game could not say before it was
/// killed.
class HostTokens final : public SlotsActor {
public:
    void postConstruct() override;

    /// The game's server has taken the host's word. Until then the player has another account, whose coins are none of
    /// the host's business. Returns how much more he has brought since the last time.
    std::int64_t follow(const HostTicket& ticket);
    bool isFollowing() const { return _brought.has_value(); }
    /// Tells the host of a win, or with a minus of a bet.
    void adjust(std::int64_t coins);

private:
    void onState(HUDUpdateEvent& event);
    void settle();

    std::optional<std::int64_t> _brought; ///< what the coins began with
    std::int64_t _told = 0;               ///< and what the host knows of what came later
    bool _isResting = false;
    Inject<QELDataModel> _host;
    Inject<SlotsPlayer> _player;
};

/// Hears the host.
class QelEventsManager final : public SlotsService {
    void onInit() override;
    void onTokens() { dispatch<QelGameEvent>(QelGameEvent::UPDATE_TOKENS); }
    void onPause();
    void onResume();

    Inject<QELDataModel> _host;
    Inject<Clock> _clock;
    Inject<ViewPort> _viewPort;
};

/// Bets, wins, and the way out.
class QelGameCommand final : public SlotsCommand {
    void execute() override;
    Inject<QELDataModel> host;
    Inject<HostTokens> tokens;
};

class QelAnalyticsCommand final : public SlotsCommand {
    void execute() override;
    Inject<QELDataModel> host;
};

class QelStoreOpenCommand final : public SlotsCommand {
    void execute() override;
    Inject<QELDataModel> host;
};

/// Tells the game's server what the player has at the host.
class UpdateSlotsTokenCommand final : public SlotsCommand {
    void execute() override;
    void onAnswer(const ServerAnswer& answer);
    void onRefused(const Value&) {} // the coins stay as they were

    HostTicket said;
    Inject<QELDataModel> host;
    Inject<HostTokens> tokens;
};

/// Logs in whom the host names.
class QelLoginCommand final : public SlotsCommand {
    void execute() override;
    void onLogin(const Value& answer);
    void onRefused(const Value&) { event<UserLoginEvent>().answered(false); }

    HostTicket said;
    Inject<QELDataModel> host;
    Inject<HostTokens> tokens;
    Inject<SlotsPlayer> player;
    Inject<LogsHandler> logs;
};

} // namespace zumo
