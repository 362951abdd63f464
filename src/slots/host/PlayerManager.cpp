/*
 * Fills the charm and the player's settings from the host's raw data, and keeps that data for
 * later reading or copying.
 */
#include "slots/host/PlayerManager.h"

#include "runtime/core/Loop.h"
#include "slots/host/HostUtils.h"

namespace zumo {

CharmItemModel::CharmItemModel(const HALResourceModel& resource) : HALResourceModel(resource) {
    ObjectUtils::marshal(data, *this);
}

const LuckyCharmItemModel* CharmItemModel::luckyCharmItem() {
    // Read on first demand and then kept. While the record is missing nothing is stored, so a
    // later call looks again.
    if (auto& resource = getEmbeddedResource("luckyCharmItem"); !_luckyCharm && resource.isRecord())
        ObjectUtils::marshal(resource, _luckyCharm.emplace());
    return _luckyCharm ? &*_luckyCharm : nullptr;
}

PlayerSettingsModel::PlayerSettingsModel() : userId(static_cast<double>(Loop::current().wallMilliseconds())) {}

void PlayerSettingsModel::setRawflashVarsData(const Value& parameters) {
    if (!present(parameters)) return;
    _parameters = parameters;
    ObjectUtils::copyObjectProps(parameters, *this);
}

Ref<PlayerSettingsModel> PlayerSettingsModel::clone() const {
    auto copy = make<PlayerSettingsModel>();
    copy->setRawflashVarsData(_parameters);
    // After the parameters, which may name another userId than the one set here since.
    copy->userId = userId;
    copy->progressionMap = progressionMap;
    return copy;
}

} // namespace zumo
