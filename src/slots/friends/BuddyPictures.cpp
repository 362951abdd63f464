#include "slots/friends/BuddyPictures.h"

#include "runtime/vector/Shape.h"
#include "slots/core/Assets.h"
#include "slots/toolkit/ProfilePicture.h"

namespace zumo {

void BuddyLoadAsset::load(const std::string& source, const Loaded& loaded) {
    if (source.empty()) return;
    auto known = std::ranges::find(_kept, source, &std::pair<std::string, Ref<Texture>>::first);
    if (known != _kept.end()) {
        _kept.splice(_kept.begin(), _kept, known);
        return loaded(Ref(known->second));
    }
    auto arrived = [this, source, loaded](const Ref<Texture>& picture) {
        if (!picture) return;
        keep(source, picture);
        loaded(picture);
    };
    if (source.find('/') != source.npos || source.find('.') != source.npos) {
        if (auto loading = fetchProfilePicture(source, {this, arrived})) _loading = loading;
        return;
    }
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, source, AssetLoaded(this, [arrived](const AssetContent& content) {
                                 arrived(content.as<Texture>());
                             }));
}

void BuddyLoadAsset::keep(const std::string& source, const Ref<Texture>& picture) {
    _kept.emplace_front(source, picture);
    if (_kept.size() > mostKept) _kept.pop_back();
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
    auto box = container->localBounds();
    auto image = container->add<vec::Image>(picture);
    image->setPosition(box.x, box.y);
    image->setWidth(box.width);
    image->setHeight(box.height);
    _picture = image;
}

} // namespace zumo
