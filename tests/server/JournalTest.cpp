/*
 * Writes a journal to a full device, then to a real file, and reads back what was kept.
 */
#include "server/core/Journal.h"

#include <gtest/gtest.h>

#include <unistd.h>

namespace zumo::server {
namespace {

TEST(JournalTest, GoesOnWhenThereIsRoomAgain) {
    const auto file = std::filesystem::temp_directory_path() / fmt::format("zumo-journal-{}", getpid());
    // Linux answers writes to this device with "no space left", so a full disk needs no preparing.
    std::filesystem::create_symlink("/dev/full", file);
    Journal journal(file);
    testing::internal::CaptureStderr();
    auto write = [&](const char* name) {
        journal.write(0, "http", name, Value::record({{"qel_ticket", "a key"}, {"level", 3}}), nullptr);
    };
    write("lost");
    write("lost, too");
    // This removes the link and not the device; the next write makes a plain file at the same
    // path.
    std::filesystem::remove(file);
    write("kept");
    const auto said = testing::internal::GetCapturedStderr();
    // Two entries were lost, but the trouble is told once.
    EXPECT_EQ(std::ranges::count(said, '\n'), 1) << said;
    std::ifstream lines(file);
    const std::string kept{std::istreambuf_iterator<char>(lines), {}};
    EXPECT_EQ(kept, "\n{\"at\":0,\"via\":\"http\",\"name\":\"kept\","
                    "\"request\":{\"qel_ticket\":\"(hidden)\",\"level\":3},\"answer\":null}\n");
    std::filesystem::remove(file);
}

} // namespace
} // namespace zumo::server
