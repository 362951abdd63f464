/*
 * Checks the file store on a real temporary directory: what is written comes back byte for byte,
 * names can't reach beyond the folder, and a write that fails leaves the earlier files as they
 * were.
 */
#include "runtime/storage/Folder.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo {
namespace {

namespace fs = std::filesystem;

struct FolderTest : testing::Test {
    fs::path root = fs::path(testing::TempDir()) / fmt::format("zumo-folder-{}", getpid());
    Folder folder{root / "cache"};
    ~FolderTest() override { fs::remove_all(root); }
};

TEST_F(FolderTest, KeepsWhatIsWritten) {
    // The length is given because the text holds a zero byte, where a plain C string would end.
    // The line ending would show any conversion.
    std::string content("a\0b\r\n", 5);
    EXPECT_FALSE(folder.read("host/art/a.png"));
    EXPECT_TRUE(folder.write("host/art/a.png", content));
    EXPECT_EQ(folder.read("host/art/a.png"), content);
    EXPECT_TRUE(folder.write("host/art/a.png", "new"));
    EXPECT_EQ(folder.read("host/art/a.png"), "new");
    EXPECT_EQ(std::distance(fs::directory_iterator(root / "cache/host/art"), {}), 1) << "nothing is left aside";
    EXPECT_TRUE(folder.write("empty", ""));
    // An empty file can be written but does not count as there, and neither does a folder.
    EXPECT_FALSE(folder.has("empty"));
    EXPECT_FALSE(folder.has("host"));
    folder.remove("host");
    // Removing what is already gone must do no harm.
    folder.remove("host");
    EXPECT_FALSE(folder.has("host/art/a.png"));
}

TEST_F(FolderTest, NoNameLeadsOut) {
    fs::create_directories(root);
    // Lies beside the folder `cache`, where the first three names lead if they are followed:
    // "a/../../secret" goes one down and two up. Removing ".." would take this file along, which
    // the check after the loop would notice.
    std::ofstream(root / "secret") << "mine";
    for (const std::string& name : {std::string("../secret"), std::string("a/../../secret"), (root / "secret").string(),
                                    std::string(".."), std::string("."), std::string()}) {
        EXPECT_FALSE(folder.path(name)) << name;
        EXPECT_FALSE(folder.read(name)) << name;
        EXPECT_FALSE(folder.write(name, "yours")) << name;
        folder.remove(name);
    }
    EXPECT_TRUE(fs::exists(root / "secret"));
    EXPECT_FALSE(folder.folder("..").read("secret"));
}

TEST_F(FolderTest, AFailedWriteLeavesTheOldFile) {
    EXPECT_TRUE(folder.write("settings", "old"));
    // "settings" is a file, so nothing can be put below it.
    EXPECT_FALSE(folder.write("settings/below", "new"));
    // A folder with something in it can't be replaced by a file, so this write fails at its
    // target. The two entries counted below are "settings" and "taken".
    fs::create_directories(root / "cache/taken/in use");
    EXPECT_FALSE(folder.write("taken", "new"));
    EXPECT_EQ(folder.read("settings"), "old");
    EXPECT_EQ(std::distance(fs::directory_iterator(root / "cache"), {}), 2) << "nothing is left aside";
}

} // namespace
} // namespace zumo
