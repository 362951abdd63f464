/*
 * Opens the two stored accounts and gives the record the current one's id, before any server
 * answer has come.
 */
#include "slots/player/User.h"

namespace zumo {

void User::postConstruct() {
    Ref<LocalSettingsStore> settings(_settings.get());
    deviceUser = make<StoredAccount>(settings, StoredAccount::DEVICE_USER_COOKIE);
    currentUser = make<StoredAccount>(settings, StoredAccount::CURRENT_USER_SESSION);
    edit({}).id = currentUser->zumoId;
}

} // namespace zumo
