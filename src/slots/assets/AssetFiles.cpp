/*
 * Holds one table that says, for each asset type, which files it has, how they are read and what
 * is made of them. Loading passes through it in two steps: decodeAsset() turns file contents into
 * plain data on a worker, and assetContent() makes the finished object from them on the loop's
 * thread. The caller passes the files in the order of assetEndings().
 */
#include "slots/assets/AssetFiles.h"

#include "runtime/core/Json.h"
#include "runtime/display/Texture.h"
#include "runtime/vector/Art.h"
#include "spriter/Rig.h"

namespace zumo {

namespace {

using Files = std::vector<std::string>;

// The endings fix the order of the files that decode receives. An empty ending stands for a single
// file at the address itself, and leaves the name as it is. A new type needs both functions, as
// neither is checked before its call.
struct Kind {
    std::string_view type;
    std::vector<std::string_view> endings;
    void (*decode)(DecodedAsset& decoded, const Files& files, std::string_view name);
    void (*deliver)(AssetContent& content, DecodedAsset& decoded, std::string_view name);
};

void decodeData(DecodedAsset& decoded, const Files& files, std::string_view name) {
    decoded.data = parseJson(files[0], name);
    decoded.data.seal();
}
void deliverData(AssetContent& content, DecodedAsset& decoded, std::string_view) {
    content.data = std::move(decoded.data);
}

const Kind kinds[] = {
    {AssetVO::TYPE_SPRITESHEET,
     {".xml", ".png"},
     [](auto& decoded, auto& files, auto name) {
         // files[0] is the .xml and files[1] the .png, as the endings above say. Only the pixels
         // are unpacked here; the texture is made in the second step.
         decoded.text = files[0];
         decoded.picture = decodePicture(std::as_bytes(std::span(files[1])), name);
     },
     [](auto& content, auto& decoded, auto name) {
         content.object = make<TextureAtlas>(Texture::of(std::move(decoded.picture)), decoded.text, name);
     }},
    {AssetVO::TYPE_IMAGE,
     {""},
     [](auto& decoded, auto& files, auto name) {
         decoded.picture = decodePicture(std::as_bytes(std::span(files[0])), name);
     },
     [](auto& content, auto& decoded, auto) { content.object = Texture::of(std::move(decoded.picture)); }},
    {AssetVO::TYPE_SWF,
     {""},
     [](auto& decoded, auto& files, auto) { decoded.text = files[0]; },
     [](auto& content, auto& decoded, auto name) { content.object = make<vec::Art>(decoded.text, name); }},
    {AssetVO::TYPE_MP3,
     {""},
     [](auto& decoded, auto& files, auto name) { decoded.sound = loadSound(files[0], name); },
     [](auto& content, auto& decoded, auto) { content.object = make<Sound>(std::move(decoded.sound)); }},
    {AssetVO::TYPE_XML,
     {""},
     [](auto& decoded, auto& files, auto) { decoded.text = files[0]; },
     [](auto& content, auto& decoded, auto) { content.text = std::move(decoded.text); }},
    {AssetVO::TYPE_JSON, {""}, decodeData, deliverData},
    {AssetVO::TYPE_SCML, {""}, decodeData, deliverData},
};

// Null for an unknown type. Only assetEndings() tests for that; the two steps below rely on a
// known type.
const Kind* find(std::string_view type) {
    auto found = std::ranges::find(kinds, type, &Kind::type);
    return found == std::end(kinds) ? nullptr : found;
}

} // namespace

// The span points into the constant table, so it stays valid after the call and may be carried to
// a worker.
std::span<const std::string_view> assetEndings(std::string_view type) {
    auto* kind = find(type);
    return kind ? kind->endings : std::span<const std::string_view>();
}

// A cheap search for the key, quotes included, spares all other files the parsing, and returns
// them byte for byte.
std::string restoredRig(std::string file, std::string_view name) {
    if (file.find("\"scon_version\"") == file.npos) return file;
    auto document = parseJson(file, name);
    spriter::restoreScmlTimelines(document);
    return toJson(document);
}

// The type must be in the table. The asset loader makes sure of it by giving up on an asset
// without endings before it reads anything.
DecodedAsset decodeAsset(std::string_view type, const Files& files, std::string_view name) {
    DecodedAsset decoded;
    find(type)->decode(decoded, files, name);
    return decoded;
}

// Takes the decoded data by value because the table's functions may move pictures, sounds or text
// out of them.
AssetContent assetContent(std::string_view type, DecodedAsset decoded, std::string_view name) {
    AssetContent content;
    find(type)->deliver(content, decoded, name);
    return content;
}

} // namespace zumo
