#pragma once

#include "runtime/core/Callback.h"
#include "runtime/net/HttpClient.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// Fetches the picture of a player. Its address comes from that player's data, so it may be anything: what is no
/// picture of sensible size on the web never comes. It is on its way for as long as somebody keeps what is returned.
[[nodiscard]] Ref<HttpClient> fetchProfilePicture(const std::string& url, const Callback<const Ref<Texture>&>& loaded);

/// The picture of a player, as large as it is asked to be; the default icon until it has come.
class ProfilePicture final : public VistrelSprite {
public:
    ProfilePicture(Ref<Texture> defaultIcon, std::string url, double size);
    void postConstruct() override;

private:
    void show(Ref<Texture> texture);

    Ref<Texture> _defaultIcon;
    std::string _url;
    double _size;
    Ref<HttpClient> _loading;
};

} // namespace zumo
