#pragma once

#include "runtime/display/TextField.h"
#include "slots/friends/BuddyPictures.h"
#include "slots/friends/GiftItems.h"
#include "slots/toolkit/Animation.h"
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

/// Whom the parts of the social bar ask for art, pictures and gifts.
struct SocialBarSources {
    /// Throws when the settings have none of this name.
    Ref<Animation> art(const char* name) const;
    /// The face of who has none.
    Ref<Texture> guest() const { return config.animationsPool->getTexture("profile_default_icon_0001"); }

    const ConfigManager& config;
    const GiftItems& gifts;
    BuddyLoadAsset& pictures;
};

/// Somebody who plays here: name and face, what he has won since he came, and the gift that he shows. He can be tapped.
class FriendProfile final : public VistrelInteractiveObject {
public:
    explicit FriendProfile(const SocialBarSources& sources) : _sources(sources) {}
    void postConstruct() override;

    /// An entry of the server's list.
    void update(const Value& player);
    const std::string& id() const { return _id; }
    /// Whether his picture shows himself; all others are drawn.
    bool isPhoto() const;

private:
    SocialBarSources _sources;
    std::string _id = "no_id";
    Ref<TextField> _name, _wins;
    Ref<PictureHolder> _picture, _gift;
};

/// Tells who has given what to whom. Lies over the players for a moment.
class SocialBar_Gift final : public VistrelSprite {
public:
    /// `me` is what the player at this device is called.
    SocialBar_Gift(const SocialBarSources& sources, Value message, std::string me)
        : _sources(sources), _message(std::move(message)), _me(std::move(me)) {}
    void postConstruct() override;

private:
    void addPicture(std::size_t place, const std::string& source);

    SocialBarSources _sources;
    Value _message;
    std::string _me;
};

} // namespace zumo
