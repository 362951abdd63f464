/*
 * Starts the settings again and again on one temporary folder and checks what survives: the build
 * version, a guest's cookie, a batch of changes and an access token. The tests alter the file by
 * hand between starts, so a new object sees what an earlier run could have left. The last test
 * stands apart and checks how a time zone offset is written as text.
 */
#include "slots/settings/LocalSettingsFile.h"

#include "slots/settings/DeviceManager.h"
#include "tests/runtime/Pump.h"

#include <gtest/gtest.h>

#include <unistd.h>

namespace zumo {
namespace {

namespace fs = std::filesystem;

struct LocalSettingsFileTest : testing::Test {
    Ref<LocalSettingsFile> start() {
        Turn::sweep();
        return make<LocalSettingsFile>(folder, *environment);
    }
    ~LocalSettingsFileTest() override { fs::remove_all(folder.root()); }

    Loop loop;
    // The process id keeps test processes that run at the same time out of each other's folder.
    Folder folder{fs::path(testing::TempDir()) / fmt::format("zumo-settings-{}", getpid())};
    Ref<ZumoGameEnvironment> environment = make<ZumoGameEnvironment>();
    // Has to stay below environment, because members are initialised in the order of their
    // declaration and this one reads it.
    const std::string name = environment->appStateJsonFileName;
};

TEST_F(LocalSettingsFileTest, TellsANewInstallationFromAnUpdate) {
    struct Case {
        const char* content;
        bool isNew, isUpdate;
        const char* build;
    };
    // The running build counts as 22. Without a file the installation is new, and 21 makes it an
    // update. A higher build, 23, and a text that is no number, abc, are neither and stay as they
    // are, while a file without a version gets 22.
    for (auto& [content, isNew, isUpdate, build] :
         {Case{nullptr, true, false, "22"}, Case{R"({"build_version":"21"})", false, true, "22"},
          Case{R"({"build_version":"22"})", false, false, "22"}, Case{R"({"build_version":"23"})", false, false, "23"},
          Case{R"({"build_version":"abc"})", false, false, "abc"}, Case{"{}", false, false, "22"}}) {
        folder.remove(name);
        if (content) folder.write(name, content);
        auto settings = start();
        EXPECT_EQ(settings->isNewInstall(), isNew) << build;
        EXPECT_EQ(settings->isUpdate(), isUpdate) << build;
        EXPECT_EQ(settings->getProperty("build_version"), build);
    }
}

TEST_F(LocalSettingsFileTest, AGuestKeepsHisAccountWhenTheFileBreaks) {
    start()->setProperty("device_user_cookie", "guest 7");
    EXPECT_EQ(start()->getProperty("device_user_cookie"), "guest 7");
    // Cuts the JSON off within a string, so the cookie can't be read from this file and has to
    // come from another place.
    folder.write(name, R"({"device_user_cookie":"gue)");
    auto settings = start();
    EXPECT_EQ(settings->getProperty("device_user_cookie"), "guest 7");
    EXPECT_FALSE(settings->isNewInstall());
    EXPECT_TRUE(folder.has(name + ".broken"));
    settings->setProperty("play_sound_settings", "0");
    // The removal has to hold after the repair too: the next start must not bring the old cookie
    // back from where it was rescued.
    settings->unsetProperty("device_user_cookie");
    settings = nullptr;
    EXPECT_EQ(start()->getProperty("play_sound_settings"), "0");
    EXPECT_EQ(start()->getProperty("device_user_cookie"), "");
}

TEST_F(LocalSettingsFileTest, WritesABatchAtOnceAndNotWhileTheGameWaits) {
    auto settings = start();
    auto before = folder.read(name);
    for (int i = 0; i < 42; ++i) settings->setProperty(fmt::format("file {}", i), "7");
    // The loop has not turned since the changes, so the file must still be as it was.
    EXPECT_EQ(folder.read(name), before);
    loop.turn(0.5);
    pumpUntil(loop, [&] { return folder.read(name) != before; });
    // The last of the 42 names is file 41. Finding it in the first changed content shows that the
    // batch was written as a whole.
    EXPECT_NE(folder.read(name)->find("file 41"), std::string::npos);
}

TEST_F(LocalSettingsFileTest, TokensNeverLieInTheFile) {
    // Starts from a file that holds a token in plain text. The start has to take the token over
    // and remove it from the file, yet still return it.
    folder.write(name, R"({"fb_access_token":"secret one"})");
    auto settings = start();
    EXPECT_EQ(settings->getProperty("fb_access_token"), "secret one");
    EXPECT_EQ(folder.read(name)->find("secret"), std::string::npos);
    settings->setProperty("fb_access_token", "secret two");
    EXPECT_EQ(folder.read(name)->find("secret"), std::string::npos);
    EXPECT_EQ(start()->getProperty("fb_access_token"), "secret two");
    settings->unsetProperty("fb_access_token");
    EXPECT_EQ(start()->getProperty("fb_access_token"), "");
}

// The argument counts minutes west of UTC, so the sign turns round: 210 is 3 hours 30 minutes west
// and gives -03:30, and -345 gives +05:45. Thirteen hours east still has a text of its own, but
// -840, fourteen hours east, is expected as +00:00.
TEST(DeviceManagerTest, WritesTheTimeZoneAsServersKnowIt) {
    for (auto [west, text] : {std::pair{300, "-05:00"},
                              {210, "-03:30"},
                              {-330, "+05:30"},
                              {-345, "+05:45"},
                              {-600, "+10:00"},
                              {720, "-12:00"},
                              {-780, "+13:00"},
                              {0, "+00:00"},
                              {-840, "+00:00"}})
        EXPECT_EQ(DeviceManager::timeZoneText(west), text);
}

} // namespace
} // namespace zumo
