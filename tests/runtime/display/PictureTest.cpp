/*
 * Feeds the picture decoder bytes that the test builds itself, and checks the pixels, error texts
 * and textures that come back. Small helpers encode PNG, JPEG and WebP data, a GIF is spelled out
 * byte by byte, and decode() passes them on under one fixed name. Pixels are compared as
 * 0xAARRGGBB with the colours already multiplied by alpha. The texture tests look at how long
 * shared sheets live once their parts are let go.
 */
#include "runtime/display/Texture.h"

#include <gmock/gmock.h>
// The JPEG library wants to know this type first.
#include <cstdio>
#include <jpeglib.h>
#include <webp/encode.h>

#include <filesystem>
#include <fstream>

using namespace zumo;

namespace {

// Goes through a file in the temporary folder, since writePng wants a path. The process id keeps
// parallel runs apart; within one run each call writes to the same path, which is fine because the
// bytes are returned as a copy.
std::string asPng(const Bitmap& bitmap) {
    auto path = std::filesystem::path(testing::TempDir()) / fmt::format("picture-{}.png", getpid());
    writePng(bitmap, path);
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator(file), {}};
}

// A square of one grey, 128, which has to come back as 0xFF808080.
std::string greyJpeg(int side) {
    jpeg_compress_struct info{};
    jpeg_error_mgr errors;
    info.err = jpeg_std_error(&errors);
    jpeg_create_compress(&info);
    unsigned char* memory = nullptr;
    unsigned long size = 0;
    // The library allocates this buffer. Pointer and size are final after jpeg_finish_compress, so
    // the copy comes after it, and jpeg_destroy_compress leaves the buffer to be freed here.
    jpeg_mem_dest(&info, &memory, &size);
    info.image_width = info.image_height = unsigned(side);
    info.input_components = 1;
    info.in_color_space = JCS_GRAYSCALE;
    jpeg_set_defaults(&info);
    jpeg_start_compress(&info, TRUE);
    std::vector<unsigned char> row(std::size_t(side), 128);
    unsigned char* rows[] = {row.data()};
    while (info.next_scanline < info.image_height) jpeg_write_scanlines(&info, rows, 1);
    jpeg_finish_compress(&info);
    std::string data(reinterpret_cast<char*>(memory), size);
    jpeg_destroy_compress(&info);
    std::free(memory);
    return data;
}

// Takes colours that are not multiplied by alpha, as WebP stores them. On a little-endian machine
// a 0xAARRGGBB number lies in memory as B, G, R, A, which is the order this encoder reads.
std::string asWebp(int width, int height, const std::vector<std::uint32_t>& straight) {
    std::uint8_t* memory = nullptr;
    auto size = WebPEncodeLosslessBGRA(reinterpret_cast<const std::uint8_t*>(straight.data()), width, height, width * 4,
                                       &memory);
    std::string data(reinterpret_cast<char*>(memory), size);
    WebPFree(memory);
    return data;
}

/// One pixel of 0x102030 and one that is clear.
const std::string smallGif("GIF89a\x02\0\x01\0\x80\0\0\x10\x20\x30\xFF\xFF\xFF\x21\xF9\x04\x01\0\0\x01\0"
                           "\x2C\0\0\0\0\x02\0\x01\0\0\x02\x02\x44\x0A\0\x3B",
                           43);

// The name ends in .png whatever the data is, so the tests also show that the format is found from
// the bytes. Error texts are expected to begin with this name.
Bitmap decode(const std::string& data) { return decodePicture(std::as_bytes(std::span(data)), "lobby.png"); }

} // namespace

// The weak reference does not keep the sheet alive, so it turns empty once the last texture on
// that sheet is gone.
TEST(TextureTest, SheetsThatNobodyUsesAnyMoreAreFreed) {
    std::vector<Ref<Texture>> textures;
    for (int i = 0; i < 12; ++i) textures.push_back(Texture::packed(Bitmap(500, 500)));
    Weak<Sheet> sheet(&textures[5]->sheet());
    textures.clear();
    EXPECT_FALSE(sheet);
}

TEST(Picture, reads_png_jpeg_webp_and_gif) {
    Bitmap bitmap(3, 2);
    // No colour channel exceeds its alpha here, as multiplied pixels demand; 0x01010101 is the
    // faintest white there is.
    bitmap.pixels = {0xFF102030, 0x80402010, 0, 0xFFFFFFFF, 0x01010101, 0xFF000000};
    EXPECT_EQ(decode(asPng(bitmap)).pixels, bitmap.pixels);
    auto grey = decode(greyJpeg(40));
    EXPECT_EQ(grey.width, 40);
    EXPECT_EQ(grey.pixels.back(), 0xFF808080);
    // The second pixel goes in straight and comes out multiplied: 0x80 * 0x80 / 0xFF gives 0x40,
    // 0x40 gives 0x20 and 0x20 gives 0x10.
    EXPECT_EQ(decode(asWebp(2, 1, {0xFF102030, 0x80804020})).pixels,
              (std::vector<std::uint32_t>{0xFF102030, 0x80402010}));
    EXPECT_EQ(decode(smallGif).pixels, (std::vector<std::uint32_t>{0xFF102030, 0}));
}

TEST(Picture, refuses_what_is_broken_or_huge_and_names_the_file) {
    // Promises 60,000 x 60,000 pixels.
    const std::string huge(
        "\x89\x50\x4e\x47\x0d\x0a\x1a\x0a\x00\x00\x00\x0d\x49\x48\x44\x52\x00\x00\xea\x60\x00\x00\xea"
        "\x60\x08\x06\x00\x00\x00\x80\xd2\x75\x42\x00\x00\x00\x00\x49\x44\x41\x54\x35\xaf\x06\x1e",
        45);
    auto png = asPng(Bitmap(100, 100)), jpeg = greyJpeg(400);
    // Each case pairs the data with a part of the expected message. An empty part fits any
    // message, so there just the file name in front is checked.
    const std::pair<std::string, const char*> cases[] = {
        {"", "neither"},
        {"<html>404</html>", "neither"},
        {png.substr(0, 20), ""},
        {png.substr(0, 70), ""},
        {jpeg.substr(0, jpeg.size() / 2), "Premature end"},
        {jpeg.substr(0, 30), ""},
        {asWebp(50, 50, std::vector<std::uint32_t>(2500, 0xFF00FF00)).substr(0, 40), "broken"},
        {"RIFF and nothing else", "broken"},
        {huge, "60000 x 60000"},
        {smallGif.substr(0, 35), "broken"},
        {"GIF89a\xFF\xFF\xFF\xFF nothing", "65535 x 65535"},
    };
    // Reading without an exception is a failure too, and an exception of another type leaves the
    // loop and fails the test.
    for (auto& [data, reason] : cases) {
        try {
            decode(data);
            ADD_FAILURE() << "read " << data.size() << " bytes of nonsense";
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::AllOf(testing::StartsWith("lobby.png: "), testing::HasSubstr(reason)));
        }
    }
    EXPECT_EQ(Texture::decoded({}, "lobby.png")->width(), 64);
}

TEST(TextureAtlasTest, gives_parts_by_name_that_outlive_the_atlas) {
    // The entries are out of order on purpose, as names() has to sort them. "coin" lacks the
    // underscore and must not match the prefix, and "outside" would reach to 60 + 50 = 110 on a
    // picture 100 wide, so it is left out.
    auto atlas = make<TextureAtlas>(Texture::filled(0xFFFFFF, 100, 100), R"(<atlas>
        <texture name="coin_0002" x="50" y="0" width="50" height="100"/>
        <texture name="coin_0001" x="0" y="0" width="50" height="50" frameX="-5" frameY="0" frameWidth="60" frameHeight="50"/>
        <texture name="coin" x="0" y="50" width="50" height="50"/>
        <texture name="outside" x="60" y="0" width="50" height="50"/>
    </atlas>)",
                                    "coins.xml");
    EXPECT_EQ(atlas->names("coin_"), (std::vector<std::string>{"coin_0001", "coin_0002"}));
    // The width comes from frameWidth, 60, and not from the 50 that the part takes up on the
    // sheet.
    EXPECT_EQ(atlas->texture("coin_0001")->width(), 60);
    EXPECT_FALSE(atlas->texture("outside"));
    EXPECT_THROW(TextureAtlas(Texture::filled(0, 1, 1), "<atlas", "coins.xml"), std::runtime_error);

    auto coins = atlas->textures("coin_");
    atlas = nullptr;
    // coins[1] is coin_0002. Erasing the first entry moves it to index 0, so the next check looks
    // at the same part, with the atlas and its sibling gone.
    auto* sheet = &coins[1]->sheet();
    coins.erase(coins.begin());
    EXPECT_EQ(&coins[0]->sheet(), sheet);
    // The shared sheet's place is free again only when the last part of it is gone.
    auto other = Texture::filled(0x00FF00, 100, 100);
    // The new texture may land on another sheet or on the same one, but there it must not cover
    // the part still in use.
    EXPECT_TRUE(&other->sheet() != sheet || other->place().intersection(coins[0]->place()).empty());
}
