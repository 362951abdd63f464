/*
 * Runs the packer's parts on small inputs and looks at what they leave behind. The fixture packs
 * files of a temporary folder again and again, so that the number of jobs made shows which changes
 * count. The sheet test reads back the written picture and its XML, and the others check the words
 * of an error, the join of a loop and that encoding gives the same bytes twice.
 */
#include "content/packer/Pack.h"
#include "content/packer/Scenery.h"
#include "content/packer/Tunes.h"
#include "runtime/display/Bitmap.h"

#include <gtest/gtest.h>

#include <pugixml.hpp>

#include <fstream>

namespace zumo::packer {
namespace {

const Layout layout{"test", 1};

class PackTest : public testing::Test {
protected:
    PackTest() {
        fs::create_directories(folder / "content/packer");
        write("one.txt", "1"), write("two.txt", "2");
    }
    ~PackTest() override { fs::remove_all(folder); }

    void write(const char* file, std::string_view text) const { std::ofstream(folder / "content" / file) << text; }

    /// Makes a part of each file; how many had to be made.
    int pack(const std::vector<std::string>& files) const {
        // Each call has a new workshop, so a former run counts only through what it left on the
        // disk. removeOthers comes after run and clears away what belongs to jobs that are no
        // longer named.
        Workshop workshop(folder / "content", folder / "pack");
        for (auto& file : files)
            workshop.job(file, layout, {file}, [&](Product& product) {
                product.builtin(file, bytesOf(readFile(folder / "content" / file)));
            });
        workshop.run();
        workshop.removeOthers();
        return workshop.made();
    }
    std::string packed(const char* file) const { return readFile(folder / "pack/application/builtin" / file); }

    const fs::path folder = fs::temp_directory_path() / fmt::format("zumo-pack-{}", getpid());
};

TEST_F(PackTest, MakesWhatChangedAndClearsAwayWhatIsGone) {
    EXPECT_EQ(pack({"one.txt", "two.txt"}), 2);
    EXPECT_EQ(pack({"one.txt", "two.txt"}), 0);
    write("two.txt", "3");
    EXPECT_EQ(pack({"one.txt", "two.txt"}), 1);
    EXPECT_EQ(packed("two.txt"), "3");

    // The packer did not make own.txt, so it has to outlive the clearing, while one.txt goes
    // because its job is no longer named.
    std::ofstream(folder / "pack/application/builtin/own.txt") << "not the packer's";
    EXPECT_EQ(pack({"two.txt"}), 0);
    EXPECT_FALSE(fs::exists(folder / "pack/application/builtin/one.txt"));
    EXPECT_EQ(packed("own.txt"), "not the packer's");
}

TEST_F(PackTest, SourcesCountForTheJobsThatNameThem) {
    write("packer/own.cpp", "int own;\n"), write("packer/common.cpp", "int common;\n");
    const auto made = [this](const char* out, std::vector<fs::path> others = {}) {
        Workshop workshop(folder / "content", folder / out);
        workshop.takeFrom(std::move(others));
        for (auto& [name, input] : {std::pair{"owner", "packer/own.cpp"}, {"stranger", "one.txt"}})
            workshop.job(name, layout, {input},
                         [name = std::string(name)](Product& product) { product.builtin(name, bytesOf(name)); });
        workshop.run();
        return workshop.made();
    };
    EXPECT_EQ(made("pack"), 2);
    // The job owner names own.cpp as its input, and no job names common.cpp. A new comment in
    // own.cpp makes nothing anew, changed code there makes owner alone, and a change in common.cpp
    // makes both jobs.
    write("packer/own.cpp", "// A comment.\nint own;\n");
    EXPECT_EQ(made("pack"), 0);
    write("packer/own.cpp", "int changed;\n");
    EXPECT_EQ(made("pack"), 1);
    write("packer/common.cpp", "int changed;\n");
    EXPECT_EQ(made("pack"), 2);

    // Both jobs are taken from the first pack, so none is made, yet the file has to stand in the
    // new one.
    EXPECT_EQ(made("another tree's", {folder / "pack"}), 0);
    EXPECT_EQ(readFile(folder / "another tree's/application/builtin/owner"), "owner");
}

TEST_F(PackTest, PicturesOfASheetDoNotTouch) {
    Product product(folder / "pack", layout);
    Sheet sheet("colours", Priority::onDemand);
    const std::pair<const char*, std::uint32_t> colours[] = {
        {"red", 0xFF0000}, {"green", 0x00FF00}, {"blue", 0x0000FF}};
    for (auto& [name, colour] : colours)
        sheet.texture(name,
                      paint::drawn(12, 9, 1, [colour = colour](paint::Pen& pen) { pen.cover(paint::Colour(colour)); }));
    sheet.leaveIn(product, "sheets");

    const auto stem = folder / "pack/content/assets/test/sheets/colours";
    const auto picture = readFile(stem.string() + ".png");
    const auto pixels = decodePicture(std::as_bytes(std::span(picture)), "colours");
    pugi::xml_document xml;
    ASSERT_TRUE(xml.load_file((stem.string() + ".xml").c_str()));
    for (auto& [name, colour] : colours) {
        const auto place = xml.child("TextureAtlas").find_child_by_attribute("name", name);
        const int x = place.attribute("x").as_int(), y = place.attribute("y").as_int();
        // Looks at the picture's first pixel and at one just outside each of two opposite corners.
        // For a picture at 20, 30 those are 19, 29 and 32, 39: the margin has to repeat the
        // picture's own colour, so that a neighbour's does not show at its edge.
        for (auto [column, row] : {std::pair{x, y}, {x - 1, y - 1}, {x + 12, y + 9}})
            for (int shift : {0, 8, 16}) {
                const auto pixel = pixels.pixels[static_cast<std::size_t>(row * pixels.width + column)];
                EXPECT_NEAR(pixel >> shift & 255, colour >> shift & 255, 8) << name;
            }
    }
}

TEST(Scenery, UnknownWordsAreNamedWithTheirLine) {
    try {
        paintScene(Outline::parse("sky #000000\nstarz 30\n", "scenes/night.scene"), 0.1);
        FAIL();
    } catch (const DataError& error) {
        EXPECT_STREQ(error.what(), "scenes/night.scene:2: no scenery is called \"starz\"; did you mean \"stars\"?");
    }
}

TEST(Tunes, ALoopRunsOnIntoItsStart) {
    const auto wave = playTune(Outline::parse(
        "loop\ntempo 120\nloudness 0.5\nchords Am F\npad strings 0.4\npattern bass 0.5 1...5...\n", "t"));
    float largest = 0;
    for (std::size_t i = 1; i < wave.size(); ++i)
        largest = std::max(largest, std::abs(wave.left[i] - wave.left[i - 1]));
    // The step from the last sample back to the first may be no larger than the largest step
    // inside the wave, or the loop would click.
    EXPECT_LE(std::abs(wave.left.front() - wave.left.back()), largest);
    // At 120 a beat lasts 0.5 seconds, so 4 seconds are 8 beats, 4 for each of the two chords.
    EXPECT_NEAR(wave.seconds(), 4, 0.01);
    EXPECT_GT(sound::peakOf(wave), 0.3);
    EXPECT_LT(sound::peakOf(wave), 0.6);
}

/// Or the same sources, packed anew, would be another pack to every player.
TEST(Tunes, TheSameSoundIsTheSameFile) {
    const auto wave = playTune(Outline::parse("tempo 120\nloudness 0.5\nchords Am\npad strings 0.4\n", "t"));
    EXPECT_EQ(sound::encode(wave, false), sound::encode(wave, false));
}

} // namespace
} // namespace zumo::packer
