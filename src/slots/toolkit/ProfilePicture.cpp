/*
 * Loads a player's picture over HTTP and puts it in place of the default icon. The caller holds
 * the client that is returned, and a failed or unreadable answer leaves the icon as it is.
 */
#include "slots/toolkit/ProfilePicture.h"

#include "runtime/core/Log.h"

namespace zumo {

namespace {
constexpr std::size_t largestFile = 2 << 20;

/// One for all pictures that are loading.
Ref<HttpClient> sharedClient() {
    // Held weakly, so the client goes with its last holder and the next fetch makes a new one.
    static Weak<HttpClient> known;
    auto client = known.lock();
    if (!client) known = client = make<HttpClient>();
    return client;
}
} // namespace

Ref<HttpClient> fetchProfilePicture(const std::string& url, const Callback<const Ref<Texture>&>& loaded) {
    // This is how the server says that there is none.
    if (url.empty() || url.find("profile-icon_ipad3") != url.npos) return nullptr;
    auto client = sharedClient();
    auto request = HttpRequest::get(url);
    request.largest = largestFile;
    client->send(std::move(request), client.get(), [loaded](HttpResponse& response) {
        if (!response.ok()) return;
        // Decoding may throw on bad data; it is caught here, and `loaded` is then not called.
        log::guarded("ProfilePicture", [&] {
            loaded(Texture::of(decodePicture(std::as_bytes(std::span(response.body)), "a profile picture")));
        });
    });
    return client;
}

ProfilePicture::ProfilePicture(Ref<Texture> defaultIcon, std::string url, double size)
    : _defaultIcon(std::move(defaultIcon)), _url(std::move(url)), _size(size) {}

void ProfilePicture::postConstruct() {
    if (_defaultIcon) show(_defaultIcon);
    _loading = fetchProfilePicture(_url, {this, [this](const Ref<Texture>& picture) {
                                              // The answer may come after the clean-up, when
                                              // nothing may be added any more.
                                              if (!cleaned()) show(picture);
                                          }});
}

void ProfilePicture::show(Ref<Texture> texture) {
    // Takes the icon away first, or it would stay beneath the picture.
    removeChildren();
    auto image = add<Image>(std::move(texture));
    image->setWidth(_size);
    image->setHeight(_size);
}

} // namespace zumo
