/*
 * Brings pictures for players and gifts into two kinds of holder, one in the GPU tree and one in
 * timeline art. A holder notes the source it wants and asks the loader, which answers at once from
 * its list of recent textures or later from the web or the assets. The late answer is placed only
 * if the holder still wants that source. Failures stay silent, so a holder then keeps what it
 * shows without a picture.
 */
#include "slots/friends/BuddyPictures.h"

#include "runtime/vector/Shape.h"
#include "slots/core/Assets.h"

namespace zumo {

namespace {
// 2 shifted left by 20 is 2,097,152 bytes, the most that one picture may bring over the network.
constexpr std::size_t largestFile = 2 << 20;
} // namespace

bool BuddyLoadAsset::isNone(std::string_view source) {
    return source.empty() || source.find("profile-icon_ipad3") != source.npos;
}

void BuddyLoadAsset::load(const std::string& source, const Loaded& loaded) {
    if (isNone(source)) return;
    auto known = std::ranges::find(_kept, source, &std::pair<std::string, Ref<Texture>>::first);
    if (known != _kept.end()) {
        // Splicing moves the entry to the front without copying and leaves the iterator valid, so
        // the next line can still read it. This keeps the back of the list the one unused longest.
        _kept.splice(_kept.begin(), _kept, known);
        // A reference of its own holds the texture while the callback runs, even if the entry is
        // dropped from the list meanwhile.
        return loaded(Ref(known->second));
    }
    auto arrived = [this, source, loaded](const Ref<Texture>& picture) {
        if (!picture) return;
        keep(source, picture);
        loaded(picture);
    };
    // A slash or a dot marks a web address; a source with neither is taken as an asset id.
    if (source.find('/') != source.npos || source.find('.') != source.npos) return fetch(source, {this, arrived});
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, source, AssetLoaded(this, [arrived](const AssetContent& content) {
                                 arrived(content.as<Texture>());
                             }));
}

/// The address comes from another player's data, so it may be anything.
void BuddyLoadAsset::fetch(const std::string& url, const Loaded& arrived) {
    if (!_client) _client = make<HttpClient>();
    auto request = HttpRequest::get(url);
    request.largest = largestFile;
    _client->send(std::move(request), this, [arrived](HttpResponse& response) {
        if (!response.ok()) return;
        log::guarded("BuddyLoadAsset", [&] {
            arrived(Texture::of(decodePicture(std::as_bytes(std::span(response.body)), "a player's picture")));
        });
    });
}

void BuddyLoadAsset::keep(const std::string& source, const Ref<Texture>& picture) {
    _kept.emplace_front(source, picture);
    // The 65th picture pushes out the last in the list. Holders that show it have their own
    // reference.
    if (_kept.size() > mostKept) _kept.pop_back();
}

void PictureHolder::show(const std::string& source, BuddyLoadAsset& pictures) {
    if (std::exchange(_source, source) == source) return;
    removeChildren();
    if (_standIn && BuddyLoadAsset::isNone(source)) return place(_standIn);
    pictures.load(source, {this, [this, source](const Ref<Texture>& picture) {
                               if (source == _source) place(picture);
                           }});
}

void PictureHolder::place(const Ref<Texture>& picture) {
    // Clears again because two answers can match: after A, B, A both loads of A pass the check in
    // show, and the pictures would pile up.
    removeChildren();
    auto image = add<Image>(picture);
    image->setWidth(_width);
    image->setHeight(_height);
}

void ImageHolderVO::show(const std::string& source, BuddyLoadAsset& pictures) {
    if (std::exchange(_source, source) == source) return;
    if (auto old = std::exchange(_picture, nullptr)) old->removeFromParent();
    pictures.load(source, {this, [this, source](const Ref<Texture>& picture) {
                               if (source == _source) place(picture);
                           }});
}

void ImageHolderVO::place(const Ref<Texture>& picture) {
    auto container = _container.lock();
    if (!container) return;
    // Measured before the new picture is added, so that only what is already in the container
    // gives the size.
    auto box = container->localBounds();
    auto image = container->add<vec::Image>(picture);
    image->setPosition(box.x, box.y);
    image->setWidth(box.width);
    image->setHeight(box.height);
    _picture = image;
}

} // namespace zumo
