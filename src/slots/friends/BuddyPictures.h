#pragma once

#include "runtime/core/Callback.h"
#include "runtime/display/Texture.h"
#include "runtime/net/HttpClient.h"
#include "runtime/vector/Sprite.h"
#include "slots/core/SlotsActor.h"
#include "slots/toolkit/Vistrel.h"

#include <list>

namespace zumo {

/// Gets the pictures of players and gifts, and keeps those that were wanted last: a list that is scrolled shows the
/// same faces again and again.
class BuddyLoadAsset final : public SlotsActor {
public:
    using Loaded = Callback<const Ref<Texture>&>;

    /// `source` is a web address, or the id of an asset. What cannot be had, or is no picture, never comes.
    void load(const std::string& source, const Loaded& loaded);
    /// The server names no picture for who has none, or a certain one that nobody has.
    static bool isNone(std::string_view source);

private:
    static constexpr std::size_t mostKept = 64;
    void fetch(const std::string& url, const Loaded& arrived);
    void keep(const std::string& source, const Ref<Texture>& picture);
    std::list<std::pair<std::string, Ref<Texture>>> _kept; ///< the latest first
    Ref<HttpClient> _client;
};

/// The place for a picture in the GPU tree. What was wanted here before never comes.
class PictureHolder final : public VistrelSprite {
public:
    /// `standIn` is shown for who has no picture.
    PictureHolder(double width, double height, Ref<Texture> standIn = {})
        : _width(width), _height(height), _standIn(std::move(standIn)) {}

    void show(const std::string& source, BuddyLoadAsset& pictures);
    std::string source() const { return _source.value_or(""); }

private:
    void place(const Ref<Texture>& picture);

    double _width, _height;
    Ref<Texture> _standIn;
    std::optional<std::string> _source;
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
