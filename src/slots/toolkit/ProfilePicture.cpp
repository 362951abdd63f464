#include "slots/toolkit/ProfilePicture.h"

#include "runtime/core/Log.h"

namespace zumo {

namespace {
constexpr std::size_t largestFile = 2 << 20;

/// One for all pictures that are loading.
Ref<HttpClient> sharedClient() {
    static Weak<HttpClient> known;
    auto client = known.lock();
    if (!client) known = client = make<HttpClient>();
    return client;
}
} // namespace

ProfilePicture::ProfilePicture(Ref<Texture> defaultIcon, std::string url, double size)
    : _defaultIcon(std::move(defaultIcon)), _url(std::move(url)), _size(size) {}

void ProfilePicture::postConstruct() {
    if (_defaultIcon) show(_defaultIcon);
    // This is how the server says that there is none.
    if (_url.empty() || _url.find("profile-icon_ipad3") != _url.npos) return;
    _http = sharedClient();
    auto request = HttpRequest::get(_url);
    request.largest = largestFile;
    _http->send(std::move(request), this, [this](HttpResponse& response) {
        _http = nullptr;
        if (cleaned() || !response.ok()) return;
        log::guarded("ProfilePicture", [&] {
            show(Texture::of(decodePicture(std::as_bytes(std::span(response.body)), "a profile picture")));
        });
    });
}

void ProfilePicture::show(Ref<Texture> texture) {
    removeChildren();
    auto image = add<Image>(std::move(texture));
    image->setWidth(_size);
    image->setHeight(_size);
}

} // namespace zumo
