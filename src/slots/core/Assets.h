#pragma once

#include "runtime/core/Callback.h"
#include "slots/core/GameEvent.h"
#include "slots/core/VOBase.h"

namespace zumo {

/// A file that the game may need: where it lies, what it is, how urgently it is wanted. From the catalogue in the game
/// settings, or made for a bare address.
class AssetVO final : public VOBase {
public:
    static constexpr std::string_view TYPE_SPRITESHEET = "spritesheet"; ///< a picture and its XML, loaded as a pair
    static constexpr std::string_view TYPE_IMAGE = "image";
    static constexpr std::string_view TYPE_SWF = "swf"; ///< timeline art
    static constexpr std::string_view TYPE_MP3 = "mp3";
    static constexpr std::string_view TYPE_JSON = "json";
    static constexpr std::string_view TYPE_SCML = "scml"; ///< a skeletal rig, as JSON
    static constexpr std::string_view TYPE_XML = "xml";   ///< handed over as text

    enum Priority : unsigned {
        PRIO_LOAD_IN_PRELOADER = 0,
        PRIO_LOAD_FIRE_AND_FORGET = 1, ///< fetched into the cache in the background
        PRIO_LOAD_ON_DEMAND = 10,
        PRIO_LOBBY_SHEET = 100, ///< freed while a room is shown
        PRIO_ROOM_SHEET = 200,  ///< freed when the room is left
    };

    AssetVO() = default;
    /// From an entry of the catalogue.
    explicit AssetVO(const Value& entry);

    std::string id = "PS_-1";
    std::string remoteUrl; ///< may be relative to the content server
    std::string packedUrl; ///< the copy that came with the program
    bool isPacked = false; ///< there is one: try it first
    bool cache = false;    ///< keep a copy on the device
    std::string version = "0";
    std::string roomId = "0"; ///< "0": the whole game's
    std::string type;
    unsigned priority = PRIO_LOAD_ON_DEMAND;
    std::string cacheName; ///< the copy's name when it is not the address without its scheme

    /// The file's name in the device's records.
    std::string key() const;
    /// Whether a copy must be of this very version.
    bool isVersionBased() const { return version != "0"; }
};

/// What a load brought. Which member speaks depends on the asset's type.
struct AssetContent {
    Value data;       ///< of JSON files and rigs
    std::string text; ///< of XML and other texts
    /// Anything decoded: a Texture of a picture, a TextureAtlas of a sprite sheet, a Sound, a new clip of timeline art.
    Ref<Object> object;
    /// What a clip was made of, a vec::Art: for who shows it more than once and keeps nothing in between.
    Ref<Object> art;

    /// The decoded object, or nothing when it is of another kind.
    template<class T>
    Ref<T> as() const {
        return cast<T>(object);
    }
};

using AssetLoaded = Callback<const AssetContent&>;

/// Asks for an asset, by its id in the catalogue or by a record.
class LoadAssetEvent final : public GameEvent {
public:
    static constexpr EventType LOAD{"LoadAssetEvent.Load"};

    LoadAssetEvent(EventType type, std::string assetId, AssetLoaded success, Callback<> failure = {},
                   bool justLoad = false)
        : GameEvent(type),
          assetId(std::move(assetId)),
          success(std::move(success)),
          failure(std::move(failure)),
          justLoad(justLoad) {}
    LoadAssetEvent(EventType type, Ref<AssetVO> asset, AssetLoaded success, Callback<> failure = {},
                   bool justLoad = false)
        : GameEvent(type),
          assetId(asset->id),
          asset(std::move(asset)),
          success(std::move(success)),
          failure(std::move(failure)),
          justLoad(justLoad) {}

    const std::string assetId;
    const Ref<AssetVO> asset; ///< nothing: look the id up
    const AssetLoaded success;
    const Callback<> failure;
    const bool justLoad; ///< fetch and keep it, decode nothing
};

/// News from the loaders.
class AssetLoaderEvent final : public GameEvent {
public:
    enum Source { FROM_DEVICE = 0, FROM_REMOTE = 1 };
    static constexpr EventType LOAD_COMPLETE{"AssetLoaderEvent.loadComplete"}; ///< contract
    static constexpr EventType LOAD_FAIL{"AssetLoaderEvent.loadFail"};         ///< contract
    /// Data: {status}, a Source.
    static constexpr EventType LOAD_STATUS{"AssetLoaderEvent.loadStatus"}; ///< contract

    using GameEvent::GameEvent;
};

/// How much of an asset has come, from 0 to 1.
class AssetProgressEvent final : public GameEvent {
public:
    static constexpr EventType PROGRESS{"AssetProgressEvent.progress"};

    AssetProgressEvent(EventType type, std::string assetId, double part)
        : GameEvent(type), assetId(std::move(assetId)), part(part) {}
    const std::string assetId;
    const double part;
};

/// What an address leads to, by its ending.
enum class FileType { automatic, text, json, xml, binary, swf, image, sound, video };
FileType fileType(std::string_view url);

} // namespace zumo
