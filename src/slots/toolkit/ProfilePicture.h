#pragma once

#include "runtime/net/HttpClient.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// The picture of a player, as large as it is asked to be. Its address comes from that player's data, so it may be
/// anything: whatever is no picture of sensible size on the web leaves the default icon.
class ProfilePicture final : public VistrelSprite {
public:
    ProfilePicture(Ref<Texture> defaultIcon, std::string url, double size);
    void postConstruct() override;

private:
    void show(Ref<Texture> texture);

    Ref<Texture> _defaultIcon;
    std::string _url;
    double _size;
    Ref<HttpClient> _http;
};

} // namespace zumo
