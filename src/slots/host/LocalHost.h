#pragma once

#include "slots/host/HostEvents.h"
#include "slots/host/PlayerManager.h"

#include <filesystem>
#include <fstream>

namespace zumo {

/// A small host for one player, to run the game in as a publisher's page does. People write its file:
///
///     {"id": 4711, "name": "Robin", "tokens": 5000, "room": "101", "sells": 10000}
///
/// It may be changed while the game runs: other `tokens` are bought or spent elsewhere, and with `"paused": true` the
/// game stands still until that is taken back. The host itself never writes there. What it is told and does is added to
/// the file of that name with ".log" behind it, one JSON object a line. Each line says what the player has by then, and
/// from the last one the next start goes on.
class LocalHost final : public IPlayerManager {
public:
    static constexpr std::string_view FORM = R"({"id": 4711, "name": "Robin", "tokens": 5000, "room": "101"})";

    /// Throws when there is no such file, or no player in it. The key signs the tickets.
    LocalHost(std::filesystem::path file, std::string key);
    ~LocalHost() override;

    Ref<HostStartData> startData();
    /// The player wants to leave the game.
    std::function<void()> onQuit;

    Ref<PlayerSettingsModel> settings() const override { return _settings; }
    void setSettings(Ref<PlayerSettingsModel> settings) override { _settings = std::move(settings); }
    Value gameState() const override { return _gameState; }
    void setGameState(const Value& state) override { _gameState = state; }
    std::int64_t tokens() const override { return whole(_page["tokens"]) + _sold + _played; }
    void setTokens(std::int64_t tokens) override { _sold += tokens - this->tokens(); }

    const FBPlayerProfileModel& profile() const override { return _profile; }
    const std::vector<FBPlayerProfileModel>& playerFriends() const override { return _friends; }
    const std::vector<InventoryItemModel>& inventory() const override { return _inventory; }
    const InventoryItemModel* getInventoryItem(std::int32_t id) const override;
    const std::vector<GameGiftMessageVO>& giftMessages() const override { return _gifts; }
    Ref<PMapModel> progressionMap() const override { return _settings->progressionMap; }
    CharmItemModel& currentCharm() override { return _charm; }

    void setRawflashVarsData(const Value& parameters) override { _settings->setRawflashVarsData(parameters); }
    void setRawProfileData(const Value& profile) override;
    void setRawFriendData(const Value& friends) override;
    void setRawInventory(const Value& items) override;
    void setRawGiftMessages(const Value& messages) override;
    void setRawPMapConfigData(const Value& map) override;
    void setRawPMapPlayerData(const Value& map) override;
    void setRawCurrentCharm(const HALResourceModel& charm) override;

    void refreshTokenBalance() override;
    void requestFriendsList(bool flag = true) override;
    void localGameState(const Value& state) override;
    void saveGameState() override;
    void requestInventory() override;
    void requestGiftMessages() override;
    void refreshPMapUserData() override;
    void refreshCurrentCharm() override;

private:
    void remember();
    void note(std::string_view event, const Value& more = Value::record());
    void raise(std::string_view playerManagerEvent);
    void readPageAgain();
    HostStartData::Ticket ticket();

    void onBet(AdjustTokensEvent& event) { adjust(event, -event.vo.amount); }
    void onWin(AdjustTokensEvent& event) { adjust(event, event.vo.amount); }
    void adjust(AdjustTokensEvent& event, std::int64_t tokens);
    void onTracked(AnalyticTrackingEvent& event);
    void onQuitGame();
    void onPurchaseDialog(ShowPurchaseDialogEvent& event);
    void sell(std::int64_t tokens);

    std::filesystem::path _file;
    std::string _key;
    std::string _text; ///< of the file
    Value _page;       ///< what it says
    std::ofstream _log;
    Ref<EventDispatcher> _dispatcher = make<EventDispatcher>();

    std::int64_t _played = 0; ///< won in the game, less what was staked there
    std::int64_t _sold = 0;
    std::int64_t _number = 0; ///< of the last line of the log

    Ref<PlayerSettingsModel> _settings = make<PlayerSettingsModel>();
    Value _gameState;
    FBPlayerProfileModel _profile;
    std::vector<FBPlayerProfileModel> _friends;
    std::vector<InventoryItemModel> _inventory;
    std::vector<GameGiftMessageVO> _gifts;
    CharmItemModel _charm;
};

} // namespace zumo
