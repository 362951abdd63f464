#pragma once

#include "slots/core/RemoteCall.h"

namespace zumo {

/// Says to the game server who plays. Each way to log in fills what it knows.
struct UserLoginDataVO : AMFDataVOBase {
    std::string mode, facebook_user_id, facebook_access_token, link_user_id, device_name, device_user_id;
    // By the publisher's host
    std::string qel_user_id, qel_user_name, qel_coins;
    std::string qel_ticket; ///< the same, signed: the server takes no other word for it

    void fields(Fields& f) override {
        AMFDataVOBase::fields(f);
        f("mode", mode)("facebook_user_id", facebook_user_id)("facebook_access_token", facebook_access_token);
        f("link_user_id", link_user_id)("device_name", device_name)("device_user_id", device_user_id);
        f("qel_user_id", qel_user_id)("qel_user_name", qel_user_name)("qel_coins", qel_coins);
        f("qel_ticket", qel_ticket);
    }
};

} // namespace zumo
