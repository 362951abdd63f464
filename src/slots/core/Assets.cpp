/*
 * Turns catalogue entries into asset records, derives a record's storage key, and sorts addresses
 * by their ending. A record's own type comes from its entry, not from fileType.
 */
#include "slots/core/Assets.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Log.h"

namespace zumo {

// A negative priority becomes 0 before the cast, since -1 as unsigned would be 4294967295, the
// least urgent.
AssetVO::AssetVO(const Value& entry)
    : id(text(entry["id"])),
      remoteUrl(text(entry["remote_url"])),
      packedUrl(text(entry["packed_assets_path"])),
      isPacked(looselyEqual(entry["is_packed"], 1)),
      cache(looselyEqual(entry["is_to_be_stored_in_device"], 1)),
      version(text(entry["version"])),
      roomId(text(entry["room_id"])),
      type(text(entry["type"])),
      priority(static_cast<unsigned>(std::max<std::int64_t>(0, whole(entry["priority"])))),
      cacheName(text(entry["cache_name"])) {
    // The record is made all the same; only the log tells.
    if (remoteUrl.empty()) log::error("AssetVO", "asset {} has no address", id);
}

// Depends on the address alone, so another version at the same address has the same key.
std::string AssetVO::key() const { return md5Hex(remoteUrl); }

FileType fileType(std::string_view url) {
    static const std::unordered_map<std::string_view, FileType> types = {
        {"txt", FileType::text},   {"js", FileType::text},    {"html", FileType::text},  {"htm", FileType::text},
        {"php", FileType::text},   {"asp", FileType::text},   {"aspx", FileType::text},  {"jsp", FileType::text},
        {"cfm", FileType::text},   {"json", FileType::json},  {"dat", FileType::json},   {"xml", FileType::xml},
        {"scml", FileType::xml},   {"zip", FileType::binary}, {"bin", FileType::binary}, {"swf", FileType::swf},
        {"jpg", FileType::image},  {"jpeg", FileType::image}, {"png", FileType::image},  {"gif", FileType::image},
        {"webp", FileType::image}, {"mp3", FileType::sound},  {"wav", FileType::sound},  {"flv", FileType::video},
        {"f4v", FileType::video},  {"f4p", FileType::video},  {"mp4", FileType::video},  {"mov", FileType::video},
    };
    // Only what follows the last point counts: "a.b.PNG" gives "png". Without a point the whole
    // string is looked up.
    auto point = url.rfind('.');
    std::string ending(point == url.npos ? url : url.substr(point + 1));
    for (char& c : ending) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
    auto found = types.find(ending);
    return found == types.end() ? FileType::automatic : found->second;
}

} // namespace zumo
