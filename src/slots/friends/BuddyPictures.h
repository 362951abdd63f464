#pragma once

#include "runtime/core/Callback.h"
#include "runtime/display/Texture.h"
#include "runtime/net/HttpClient.h"
#include "runtime/vector/Sprite.h"
#include "slots/core/SlotsActor.h"

#include <list>

namespace zumo {

/// Gets the pictures of players and gifts, and keeps those that were wanted last: a list that is scrolled shows the
/// same faces again and again.
class BuddyLoadAsset final : public SlotsActor {
public:
    using Loaded = Callback<const Ref<Texture>&>;

    /// `source` is a web address, or the id of an asset. What cannot be had, or is no picture, never comes.
    void load(const std::string& source, const Loaded& loaded);

private:
    static constexpr std::size_t mostKept = 64;
    void keep(const std::string& source, const Ref<Texture>& picture);
    std::list<std::pair<std::string, Ref<Texture>>> _kept; ///< the latest first
    Ref<HttpClient> _loading;
};

/// The place for a picture in timeline art. The placeholder that was drawn there stays below and gives it its size.
///
///     _face = make<ImageHolderVO>(row.find<vec::Sprite>("holder"));
///     _face->show(friend.vo().imageUrl, *pictures);
class ImageHolderVO final : public Object {
public:
    explicit ImageHolderVO(vec::Sprite* container) : _container(container) {}

    /// Instead of the picture before. What is still on its way to that one is not shown any more.
    void show(const std::string& source, BuddyLoadAsset& pictures);

private:
    void place(const Ref<Texture>& picture);
    Weak<vec::Sprite> _container;
    std::string _source;
    Ref<vec::DisplayObject> _picture;
};

} // namespace zumo
