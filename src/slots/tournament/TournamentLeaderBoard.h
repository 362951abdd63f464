#pragma once

#include "runtime/vector/Clip.h"
#include "slots/core/Assets.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/friends/PlayerTile.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/ViewPort.h"
#include "slots/toolkit/Animation.h"
#include "slots/toolkit/AnimationsPool.h"
#include "slots/toolkit/VistrelFlashSprite.h"
#include "slots/tournament/SlotTournament.h"

namespace zumo {

/// One of the best, or the player himself. Hidden while it shows nobody.
class LeaderBoardPlayer final : public PlayerTile {
public:
    LeaderBoardPlayer(Ref<Animation> ground, BuddyLoadAsset& pictures, Ref<Texture> standIn)
        : PlayerTile(pictures, std::move(standIn)), _ground(std::move(ground)) {}
    void postConstruct() override;
    void update(const Ref<TournamentPlayerVO>& player);

private:
    Ref<Animation> _ground;
};

/// The standings, beside the machine.
class TournamentLeaderBoard final : public VistrelSprite {
public:
    void init(const ConfigManager& config, const std::string& ownPicture, BuddyLoadAsset& pictures);
    void update(const TournamentLeaderBoardVO& standings);

private:
    std::vector<Ref<LeaderBoardPlayer>> _rows;
    Ref<TextField> _rank;
};

class TournamentLeaderBoardMediator final : public SlotsMediator<TournamentLeaderBoard> {
    void onRegister() override;
    void onRemove() override;
    void onStop(GameEvent& event);
    void goOn();
    void update();

    bool _isStopped = false; ///< the reels have something to show first
    Ref<VistrelFlashSprite> _timer;
    Inject<SlotTournament> tournament;
    Inject<SlotsPlayer> player;
    Inject<ConfigManager> config;
    Inject<ViewPort> viewPort;
    Inject<BuddyLoadAsset> pictures;
};

/// The time that is left, over bonus games: they cover the console.
class TournamentTimer final : public VistrelFlashSprite {};

class TournamentTimerMediator final : public SlotsMediator<TournamentTimer> {
    void onRegister() override;
    void onArt(const AssetContent& content);
    void showTime();

    Ref<vec::Clip> _art;
    Inject<SlotTournament> tournament;
    Inject<ConfigManager> config;
    Inject<ViewPort> viewPort;
};

} // namespace zumo
