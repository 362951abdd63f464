/*
 * Works out which event answers an update request, fills the analytics record from server data,
 * keeps an account in the local settings and decides on sharing. A StoredAccount reads its two ids
 * once, on construction. After that its members and the stored JSON are brought together only by
 * save().
 */
#include "slots/core/SlotsPlayer.h"

#include "runtime/core/Json.h"

namespace zumo {

EventType UserModelUpdatedEvent::answering(EventType updateEventType) {
    if (updateEventType == UserModelUpdateEvent::INITIALIZE_USER_MODEL) return USER_MODEL_INITIALIZED;
    if (updateEventType == CoinsEvent::CREDIT) return COINS_UPDATED;
    // "Shop.updateEvent" is answered by "Shop.updatedEvent"; a name without this ending is kept
    // whole and gets ".updatedEvent" appended.
    constexpr std::string_view asked = ".updateEvent";
    auto name = updateEventType.text();
    if (name.ends_with(asked)) name.remove_suffix(asked.size());
    return EventType::named(fmt::format("{}.updatedEvent", name));
}

void UserVerticaVO::fields(Fields& f) {
    f("install_days", install_days)("session_country", session_country)("first_installed_at", first_installed_at);
    f("cents_paid", cents_paid)("first_platform", first_platform)("paid_with_real_money", paid_with_real_money);
    f("mobile_sessions", mobile_sessions)("max_periodic_bonus", max_periodic_bonus);
    f("mobile_session_days", mobile_session_days)("mobile_lapsed_days", mobile_lapsed_days);
    f("payments_made", payments_made)("is_test_user", is_test_user)("local_time_zone_offset", local_time_zone_offset);
    f("platforms", platforms)("is_fan", is_fan)("pc_lapsed_days", pc_lapsed_days)("pc_sessions", pc_sessions);
    f("pc_session_days", pc_session_days)("facebook_bonus", facebook_bonus)("user_device_id", user_device_id);
    f("recent_cents_paid", recent_cents_paid)("recently_paid_with_real_money", recently_paid_with_real_money);
    f("recent_payments_made", recent_payments_made);
}

void UserVerticaVO::setData(const Value& data) {
    // A skipped member leaves its field as it was, so a partial record can be laid over an earlier
    // one.
    for (auto& [name, value] : data.members())
        if (present(value)) setFieldNamed(*this, name, value);
}

StoredAccount::StoredAccount(Ref<LocalSettingsStore> store, std::string_view key)
    : _store(std::move(store)), _key(key) {
    // Both ids must be there, even if empty. With no stored text, or with either name missing, a
    // record of two empty ids is written at once. Text that raises a DataError is only logged and
    // stays stored until the next write.
    auto stored = _store->getProperty(key);
    try {
        auto account = stored.empty() ? Value() : parseJson(stored, key);
        if (account.has("zumo_id") && account.has("facebook_id")) {
            zumoId = text(account["zumo_id"]);
            facebookId = text(account["facebook_id"]);
        } else {
            save();
        }
    } catch (const DataError& error) {
        log::warn("StoredAccount", "{}", error.what());
    }
}

void StoredAccount::save() { write(zumoId, facebookId); }
// The members keep their ids, so a later save() would store the account again.
void StoredAccount::reset() { write("", ""); }

void StoredAccount::write(std::string_view zumo, std::string_view facebook) {
    _store->setProperty(_key, toJson(Value::record({{"zumo_id", zumo}, {"facebook_id", facebook}})));
}

bool SlotsPlayer::canShare() const {
    return isFacebookUser() && _settings && whole(_settings->getProperty("social_share_settings")) == 1;
}

} // namespace zumo
