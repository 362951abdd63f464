/*
 * Counts how often the program waits for the disk, to learn which answers are sent only after
 * their data has been written. The program's own `fdatasync` takes the place of the library's and
 * adds to a counter, which `isOnDisk` reads and sets back after each call. Payments, rewards, host
 * tickets and the joining of a guest must have waited; ordinary calls must not.
 */
#include "rules/HostTicket.h"
#include "runtime/core/Digest.h"
#include "runtime/device/SocialToken.h"
#include "server/GameServer.h"
#include "tests/Paths.h"
#include "tests/server/Client.h"

#include <gtest/gtest.h>

#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>

namespace {
// Atomic because the server may write from another thread than the test's.
std::atomic<int> waits;
}
/// SQLite waits for the disk with this.
extern "C" int fdatasync(int file) {
    ++waits;
    // Goes straight to the kernel, since calling `fdatasync` by name would end up here again.
    return static_cast<int>(syscall(SYS_fdatasync, file));
}

namespace zumo::server {
namespace {

TEST(LastingTest, WhatWasPaidOrComesFromAHostIsOnTheDiskBeforeItIsAnswered) {
    const auto folder = std::filesystem::temp_directory_path() / fmt::format("zumo-lasting-{}", getpid());
    GameServer server{{.data = folder,
                       .content = tests::pack,
                       .socialKey = "network",
                       .storeKey = "store",
                       .hostKey = "host",
                       .test = true}};
    server.start();
    Client client(server.port()), atHost(server.port());
    client.login("phone");
    const auto product = client.call("Promotions.getInAppItems")["data"][0]["product_id"];
    // The number must grow from one ticket to the next, or the server refuses the later one.
    const auto hostSays = [](std::int64_t number) {
        const HostTicket ticket{.player = "4711", .tokens = 5000, .number = number};
        return Value::record({{"mode", "device"}, {"qel_user_id", "4711"}, {"qel_ticket", ticket.signedWith("host")}});
    };
    const auto buy = [&](const char* order) {
        const auto receipt = toJson(Value::record({{"orderId", order}, {"productId", product}, {"purchaseState", 0}}));
        return Value::record({{"receipt", receipt}, {"signature", signatureHex(receipt, "store")}});
    };
    const auto watch = [&] {
        const auto reward = toJson(Value::record({{"id", "video"}, {"user", client.player}, {"coins", 700}}));
        const auto form = fmt::format("reward={}&signature={}", reward, signatureHex(reward, "store"));
        // The answer is no record like those of the other calls, so its status is checked here,
        // and an empty record goes on to `isOnDisk`.
        EXPECT_EQ(client.send("/slots/app/api/video_reward.php", form).status, 200);
        return Value::record();
    };
    const auto isOnDisk = [&](const Value& answer) {
        EXPECT_FALSE(answer.has("err")) << toJson(answer);
        // The call has been answered before this runs, as its answer is the argument. Reading and
        // clearing in one step leaves 0 for the next call.
        return waits.exchange(0) > 0;
    };
    const auto connect = [&](const std::string& guest) {
        return client.loginSocially("7", SocialToken{"7", "Robin", "1"}.signedWith("network"), "phone", guest);
    };
    // Drops what the start and the first login have written, or the first check would count it.
    waits = 0;
    EXPECT_FALSE(isOnDisk(client.login("phone"))) << "everybody would have to wait";
    EXPECT_TRUE(isOnDisk(connect(client.player))) << "his game forgets the guest";
    // The same login without a guest has nothing to join, so it need not wait.
    EXPECT_FALSE(isOnDisk(connect("")));
    EXPECT_FALSE(isOnDisk(client.call("Bonus.getBonus"))) << "all that is won would have to wait";
    EXPECT_TRUE(isOnDisk(client.call("GooglePlay.processCreditBuy", buy("a"))));
    EXPECT_TRUE(isOnDisk(client.call("GooglePlay.processCreditBuy", buy("b")))) << "and not only the first";
    EXPECT_FALSE(isOnDisk(client.call("Game.leaveRoom")));
    EXPECT_TRUE(isOnDisk(watch()));
    // The answer is kept for its user id, which the next call of this client needs.
    const auto login = atHost.call("User.login", hostSays(1));
    EXPECT_TRUE(isOnDisk(login));
    atHost.player = text(login["user_id"]);
    EXPECT_TRUE(isOnDisk(atHost.call("QELUserProcess.updateCoinBalance", hostSays(2))));
    server.stop();
    std::filesystem::remove_all(folder);
}

} // namespace
} // namespace zumo::server
