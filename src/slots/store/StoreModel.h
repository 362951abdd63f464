#pragma once

#include "slots/core/Assets.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsCommand.h"
#include "slots/core/StartupParams.h"

namespace zumo {

/// A pack of coins as the server offers it. The art of the store shows any of its fields that it has a text for, also
/// such that this program has never heard of.
class CoinsPackVO final : public Object {
public:
    explicit CoinsPackVO(const Value& pack);

    const Value& fields() const { return _fields; }
    std::string text(std::string_view field) const { return zumo::text(_fields[field]); }
    std::string id() const { return text("id"); } ///< of the product, at the device's store
    std::int64_t coins() const { return _coins; }

private:
    Value _fields;
    std::int64_t _coins = 0;
};

/// What the coin store offers now. It comes with the player's data and anew whenever something may have changed it.
class StoreModel final : public SlotsActor {
public:
    void postConstruct() override;

    /// Takes what a record of the server names: `in_app_asset`, `expires_at`, `data`.
    void storeData(const Value& offer);

    const std::vector<Ref<CoinsPackVO>>& coinPacks() const { return _coinPacks; }
    /// Seconds until the sale ended when this was told; "" for no sale.
    const std::string& expiresAt() const { return _expiresAt; }
    /// The same, less what has passed since.
    std::int64_t saleSecondsLeft() const;
    /// The packs are still those of a sale that has ended since they were told.
    bool isSaleOver() const { return whole(_expiresAt) > 0 && saleSecondsLeft() == 0; }
    /// Loads the store's art, which lies where the server says.
    void loadArt(AssetLoaded success, Callback<> failure = {});

private:
    void onPlayerData(UserModelUpdateEvent& event);
    void onRoomLeft();

    std::vector<Ref<CoinsPackVO>> _coinPacks;
    std::string _expiresAt;
    std::int64_t _toldAt = 0; ///< milliseconds since 1970
    Inject<StartupParams> _parameters;
};

/// Fetches the offer from the server. When that fails, the old one stands.
class FetchInAppItemsCommand final : public SlotsCommand {
    void execute() override;
    void onOffer(const Value& offer);
    void onFailure(const Value&) {}

    Inject<StoreModel> model;
};

class GetStoreDataCommand final : public SlotsCommand {
    void execute() override;

    Inject<StoreModel> model;
};

} // namespace zumo
