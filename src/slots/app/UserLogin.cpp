/*
 * Logs the player in at the game server, as this device's guest or with a Facebook account, and
 * stores the account that the answer names. One command serves both ways: the type of the event
 * decides which fields are filled in and which of the two local users, currentUser and deviceUser,
 * are changed. The event hears the result through answered(), once the users are saved.
 */
#include "slots/app/UserLogin.h"

namespace zumo {

namespace {

// Adds the device's ids to the common login data. The base class lists its fields first, and a
// member that is missing from fields() is not listed with the others.
struct DeviceUserLoginDataVO final : UserLoginDataVO {
    std::string odid, udid, idfv, idfa, mac, android_id;
    std::string keep_user_id; ///< the guest who shall stay one, after all

    void fields(Fields& f) override {
        UserLoginDataVO::fields(f);
        f("odid", odid)("udid", udid)("idfv", idfv)("idfa", idfa)("mac", mac)("android_id", android_id);
        f("keep_user_id", keep_user_id);
    }
};

} // namespace

// True only for a guest who has an id and belongs to no Facebook account yet, while the session is
// for another account than the current user's. A login stores the session's uid in currentUser, so
// the same account does not raise the question again.
bool mayBringGuest(const SlotsPlayer& player) {
    auto& guest = *player.deviceUser;
    return player.isFacebookUser() && !guest.zumoId.empty() && guest.facebookId.empty() &&
           player.currentUser->facebookId != player.fbSession->uid;
}

bool UserLoginCommand::isSocial() const { return event().type() == UserLoginEvent::MAKE_FB_LOGIN; }

void UserLoginCommand::execute() {
    auto login = make<DeviceUserLoginDataVO>();
    login->send_immediate = true;
    login->mode = isSocial() ? "facebook" : "device";
    if (isSocial()) {
        login->facebook_user_id = player->fbSession->uid;
        login->facebook_access_token = player->fbSession->accessToken;
        // Linking and keeping exclude each other, and an explicit wish to link comes first.
        // Without it, keep_user_id names the guest who is to stay separate.
        if (event<UserLoginEvent>().linkAccount)
            login->link_user_id = player->deviceUser->zumoId;
        else if (mayBringGuest(*player))
            login->keep_user_id = player->deviceUser->zumoId;
    }
    login->device_name = device->facts().deviceName;
    // The guest's id goes along in both modes; before the first login it may be empty.
    login->device_user_id = player->deviceUser->zumoId;
    auto& ids = device->ids();
    login->odid = ids.openUdid;
    login->udid = ids.udid;
    login->idfv = ids.appleIdfv;
    login->idfa = ids.appleIdfa;
    login->mac = ids.rawMacAddress;
    login->android_id = ids.androidId;

    expectAnswer();
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>("User.login", login, answer(&UserLoginCommand::onLogin), answer(&UserLoginCommand::onRefused)));
}

// Also serves an answer without a user_id. At that point nothing has been stored, so the users
// stay as they were.
void UserLoginCommand::onRefused(const Value&) { event<UserLoginEvent>().answered(false); }

void UserLoginCommand::onLogin(const Value& answer) {
    auto id = text(answer["user_id"]);
    if (id.empty()) return onRefused(answer);
    player->edit({}).id = id;
    // Both tests must hold: a value that passes as true but loosely equals 0 still means an old
    // user.
    player->newUser = truthy(answer["new_user"]) && !looselyEqual(answer["new_user"], 0);
    player->currentUser->zumoId = id;
    if (isSocial()) {
        player->currentUser->facebookId = player->fbSession->uid;
        // The guest takes over the account only when the server confirms the merge with 1.
        // Otherwise deviceUser keeps its own id, and a later guest login still finds it.
        if (event<UserLoginEvent>().linkAccount && looselyEqual(answer["account_merged"], 1)) {
            player->deviceUser->zumoId = id;
            player->deviceUser->facebookId = player->fbSession->uid;
            player->deviceUser->save();
        }
        player->fb_bonus = whole(answer["facebook_login_bonus"]);
    } else {
        player->deviceUser->zumoId = id;
        player->deviceUser->save();
    }
    player->currentUser->save();
    logs->userId = id;
    event<UserLoginEvent>().answered(true);
}

} // namespace zumo
