#pragma once

#include "runtime/display/TextField.h"
#include "slots/lobby/LobbyRoomView.h"
#include "slots/tournament/SlotTournament.h"

namespace zumo {

/// What stands in the lobby of contests.
class TournamentTile : public LobbyRoomView {
public:
    using LobbyRoomView::LobbyRoomView;
    const char* defaultIcon() const override { return "tornament_room_icon_default_0001"; } // as the sheets spell it
};

/// A kind of contest. Leads to the rooms where it is held.
class TournamentModeView final : public TournamentTile {
public:
    explicit TournamentModeView(const Value& entry) : TournamentTile(entry, false) {}

private:
    Ref<Animation> playButton() const override;
};

class TournamentModeMediator final : public LobbyRoomMediator {
    void onChosen() override;
};

/// A room where contests are held: what it costs to play there, and what can be won.
class TournamentRoomView final : public TournamentTile {
public:
    enum ButtonMode { unknown, select, resume };

    using TournamentTile::TournamentTile;
    void changeBtnMode(ButtonMode mode);
    ButtonMode tournamentBtnMode() const { return _mode; }

private:
    Ref<Animation> playButton() const override;
    void adorn(Sprite& picture) override;
    ButtonMode _mode = unknown; ///< until the server has told whether he is in one there
};

class TournamentRoomMediator final : public LobbyRoomMediator {
public:
    void onRegister() override;

private:
    void onChosen() override;
    void onPending();

    Inject<SlotTournament> tournament;
};

/// How many contests the player is in, the way to his history, and help.
class TournamentStatsBar final : public VistrelSprite {
public:
    void init(const ConfigManager& config);
    void updateStatsCount(const std::string& count) { _count->setText(count); }

    Ref<Animation> history, help;

private:
    Ref<TextField> _count;
};

class TournamentStatsBarMediator final : public SlotsMediator<TournamentStatsBar> {
    void onRegister() override;
    void onPending();
    void timerListener(GameLoopEvent& event) override;
    void playClick();
    void showHelp();
    void onLobbyChosen();

    std::optional<std::int64_t> _nextEnd; ///< of a contest, by the clock on the wall, in milliseconds
    Inject<SlotTournament> tournament;
    Inject<ConfigManager> config;
    Inject<LocalSettingsStore> settings;
};

} // namespace zumo
