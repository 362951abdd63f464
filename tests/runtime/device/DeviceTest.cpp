/*
 * These tests play through the simulated phone: ids, notifications, sign-in, purchases, videos and
 * the log of what was asked. Extensions such as MobileDevice or StoreBilling pass their calls to
 * the LocalDevice, whose behaviour settings decide the answers. Replies arrive as events or
 * callbacks when the loop turns, so a test acts, lets time pass with after() and compares what was
 * heard. State lives in files below a temporary root, and restart() stands for closing and
 * reopening the game on them.
 */
#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "runtime/core/Loop.h"
#include "runtime/device/Advertising.h"
#include "runtime/device/LocalDevice.h"
#include "runtime/device/MobileDevice.h"
#include "runtime/device/SocialName.h"
#include "runtime/device/SocialNetwork.h"
#include "runtime/device/SocialToken.h"
#include "runtime/device/Store.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

namespace fs = std::filesystem;

struct DeviceTest : testing::Test {
    // The process id keeps test runs that go on at the same time out of each other's files.
    fs::path root = fs::path(testing::TempDir()) / fmt::format("zumo-device-{}", getpid());
    Loop loop;
    Turn turn;
    Ref<Object> owner = make<Object>();
    // Declared before device, whose initialiser uses it.
    Folders folders = Folders::under(root / "game", root / "application");
    Ref<LocalDevice> device = make<LocalDevice>(folders);
    std::vector<std::string> heard;

    ~DeviceTest() override { fs::remove_all(root); }

    void restart() {
        device = nullptr;
        // The fixture's Turn stays open for the whole test, so a dropped device would linger
        // without this sweep. The old one must be gone before the next is made, because a device
        // that finds the game already running ends.
        Turn::sweep();
        device = make<LocalDevice>(folders);
    }
    void listen(NativeExtension& extension, std::initializer_list<EventType> types) {
        for (auto type : types)
            extension.addListener(type, owner.get(), [this](Event& event) {
                // Each entry is the event type, a space and the level, so an empty level leaves a
                // trailing space, as in "billing.purchaseCancelled ". The cast by reference throws
                // if an event of another class arrives.
                heard.push_back(std::string(event.type().text()) + " " + dynamic_cast<NativeStatusEvent&>(event).level);
            });
    }
    /// What has been heard by now, in words.
    std::vector<std::string> after(double seconds) {
        loop.turn(seconds);
        // The extra turns take no time but let through work that was queued during the turn
        // before. Handing out the list also empties it, so each call reports only what is new.
        loop.turn(0);
        loop.turn(0);
        return std::exchange(heard, {});
    }
    std::string log() const { return device ? folders.documents.read("device/log").value_or("") : ""; }
};

using Heard = std::vector<std::string>;

TEST_F(DeviceTest, IdsAreDrawnOnceAndFactsAreTold) {
    auto first = make<MobileDevice>()->ids();
    EXPECT_EQ(first.openUdid.size(), 40u);
    EXPECT_EQ(first.imei.size(), 15u);
    // Guards against making the shorter id by cutting the longer one.
    EXPECT_NE(first.udid, first.openUdid.substr(0, 32));
    restart();
    EXPECT_EQ(make<MobileDevice>()->ids().openUdid, first.openUdid);
    EXPECT_EQ(make<MobileDevice>()->facts().countryCode, "US");
    EXPECT_NE(make<MobileDevice>()->facts().deviceName, "emulator");
    EXPECT_FALSE(MobileDevice::isTablet());

    auto mobile = make<MobileDevice>();
    mobile->dispose();
    EXPECT_THROW(mobile->facts(), NativeError);
    // Asking for the kind of device must work even when no device exists.
    device = nullptr;
    Turn::sweep();
    EXPECT_FALSE(MobileDevice::isTablet());
}

TEST_F(DeviceTest, AGuestStaysWhoHeIsWhenTheFileBreaks) {
    const auto files = folders.documents.folder("device");
    const auto first = make<MobileDevice>()->ids().openUdid;
    restart();
    // JSON cut off in the middle, as a broken write would leave it. The id must still come back,
    // and the guest is not told of anything.
    files.write("state.json", R"({"ids": {"getOp)");
    restart();
    EXPECT_EQ(make<MobileDevice>()->ids().openUdid, first);
    device->notify = [&](auto& title, auto&) { heard.push_back(title); };
    EXPECT_EQ(after(1), Heard{});

    // With the spare copy emptied too, nothing is left to recover from, so a new id is drawn and a
    // notification says so.
    for (auto* file : {"state.json", "state.json.last"}) files.write(file, "");
    restart();
    device->notify = [&](auto& title, auto&) { heard.push_back(title); };
    EXPECT_NE(make<MobileDevice>()->ids().openUdid, first);
    EXPECT_EQ(after(1), Heard{"A new guest"}) << "he is told";
}

TEST_F(DeviceTest, NotificationsWaitForTheirTime) {
    auto mobile = make<MobileDevice>();
    mobile->setLocalNotification("Collect Bonus", "Ready!", "Ready!", "com.zumo", "1.5");
    restart();
    ASSERT_EQ(device->notifications().size(), 1u);
    // The delay "1.5" is in hours: 1.5 times 3,600,000 is 5,400,000 milliseconds. The 5 seconds of
    // tolerance cover the time the restart takes.
    auto due = device->notifications()[0]["at"].asInteger() - loop.wallMilliseconds();
    EXPECT_NEAR(static_cast<double>(due), 5'400'000, 5000);
    mobile->cancelAllLocalNotifications();
    EXPECT_EQ(device->notifications().size(), 0u);

    mobile->AR_appLaunched("store", "Slots Zumo", "com.zumo");
    // The recorded arguments are in another order than the call's: the title comes last.
    EXPECT_EQ(device->asked("AR_appLaunched").at(0).arguments, Value::list({"store", "com.zumo", "Slots Zumo"}));
    // Neither a file path, a market link nor an empty text is passed on; of the four addresses
    // only the https one counts.
    for (auto* other : {"file:///etc/passwd", "market://details?id=com.zumo", ""}) mobile->openUrl(other);
    mobile->openUrl("https://example.com/page");
    EXPECT_EQ(device->asked("openUrl").size(), 1u);

    listen(*mobile, {MobileDevice::PUSH_REG_ID_EVENT, EventType("ERROR_EVENT")});
    mobile->raise("ERROR_EVENT", "x");
    EXPECT_EQ(mobile->registerForAPNS("123"), "");
    // Two calls were made, but only one event is heard; the registration answers with an empty
    // text.
    EXPECT_EQ(after(0).size(), 1u);
}

TEST_F(DeviceTest, SigningInLeavesTheGameAndComesBackWithASession) {
    auto network = FBConnect::getFBConnect();
    device->onActive = [&](bool active) { heard.push_back(active ? "back" : "away"); };
    auto signIn = [&] {
        network->openSession({"email"},
                             SessionCallback(owner.get(), [&](bool success, bool cancelled, const std::string& error) {
                                 heard.push_back(fmt::format("{} {} {}", success, cancelled, error));
                             }));
    };
    device->behaviour.signIn = LocalDevice::Reply::cancel;
    signIn();
    // Half a second in, the game has only gone to the background; the answer needs the second
    // half.
    EXPECT_EQ(after(0.5), Heard{"away"});
    // The callback comes before the game is active again, so its code must not count on being in
    // the foreground.
    EXPECT_EQ(after(0.5), (Heard{"false true ", "back"}));
    EXPECT_FALSE(network->isSessionOpen());
    device->behaviour.signIn = LocalDevice::Reply::yes;
    signIn();
    EXPECT_EQ(after(1), (Heard{"away", "true false ", "back"}));
    auto token = network->accessToken();
    EXPECT_FALSE(token.empty());

    restart();
    network = FBConnect::getFBConnect();
    listen(*network, {FBConnect::FB_INIT_EVENT});
    network->init("app", token);
    // The session outlives the restart: init reports the same token without another sign-in.
    EXPECT_EQ(after(0), Heard{"FB_INIT_EVENT {\"access_token\":\"" + token + "\"}"});
    for (auto& given : {token, std::string("stale")})
        network->sessionFromToken(given, Callback<const SocialSession&>(owner.get(), [&](const SocialSession& session) {
                                      heard.push_back(fmt::format("{} {}", session.uid.size(), session.accessToken));
                                  }));
    // A known token gives a session with a uid of 15 digits. A stale one is answered too, with an
    // empty session, so the caller is never left waiting.
    EXPECT_EQ(after(0), (Heard{"15 " + token, "0 "}));
    EXPECT_EQ(log().find(token), std::string::npos) << "tokens are not written down";
    network->fbLogout();
    EXPECT_FALSE(network->isSessionOpen());
}

TEST_F(DeviceTest, WhoDeletesTheGameIsStillHimselfInTheSocialNetwork) {
    auto signedIn = [&] {
        auto network = FBConnect::getFBConnect();
        network->openSession({"email"}, {});
        after(1);
        // Reads the user out of the token by checking it with the device's own key. A token that
        // fails gives an empty uid, which the comparisons below would show.
        return SocialToken::verified(network->accessToken(), device->behaviour.socialKey).value_or(SocialToken{});
    };
    // As earlier versions have left him.
    folders.documents.write("device/state.json", R"({"ids": {"socialUser": "400000000000123"}})");
    // The first round takes the id over from the old state file, the second finds it after a plain
    // restart, and the third after the game's folder is gone.
    for (bool isDeleted : {false, false, true}) {
        if (isDeleted) fs::remove_all(root / "game");
        restart();
        EXPECT_EQ(signedIn().uid, "400000000000123");
        EXPECT_EQ(signedIn().name, socialNameOf("400000000000123"));
    }
    // The id may no longer stand in the game's own state, only in the neighbouring folder that
    // survives a deletion.
    EXPECT_EQ(folders.documents.read("device/state.json")->find("400000000000123"), std::string::npos);
    for (auto& file : fs::recursive_directory_iterator(folders.neighbour.root()))
        EXPECT_EQ(file.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << file.path();

    // Without the neighbouring folder nothing remembers him, so a new user is drawn. The deletion
    // that follows shows that this one is kept outside the game's folder as well.
    fs::remove_all(folders.neighbour.root());
    restart();
    const auto other = signedIn().uid;
    EXPECT_NE(other, "400000000000123");
    fs::remove_all(root / "game");
    restart();
    EXPECT_EQ(signedIn().uid, other);
}

/// Servers and friends know him by it.
TEST_F(DeviceTest, ANameInTheSocialNetworkStaysTheSame) {
    EXPECT_EQ(socialNameOf("400000000000123"), "Linus Marsh");
    EXPECT_EQ(socialNameOf("999999999999999"), "Gemma Stone");
}

TEST_F(DeviceTest, RequestsOfTheSocialNetworkFindTheirCallers) {
    auto network = FBConnect::getFBConnect();
    device->behaviour.friends = Value::list({Value::record({{"id", "7"}})});
    auto ask = [&](const char* path, const char* method) {
        network->requestWithGraphPath(path, Value::record({{"empty", ""}, {"number", 1}, {"fields", "name"}}), method,
                                      GraphCallback(owner.get(), [this, path](const Value& answer) {
                                          heard.push_back(path + toJson(answer["data"]));
                                      }));
    };
    ask("me/friends", "GET");
    ask("me", "GET");
    ask("me", "PUT");
    // The PUT is neither answered nor recorded, so three requests leave two entries. "menull" is
    // the path "me" followed by null, as that answer carries no data.
    EXPECT_EQ(after(0), (Heard{"me/friends[{\"id\":\"7\"}]", "menull"}));
    auto asked = device->asked("requestWithGraphPath");
    ASSERT_EQ(asked.size(), 2u);
    // Of the three parameters only the name of "fields" is noted; the empty text and the number
    // are left out.
    EXPECT_EQ(asked[0].arguments[1], Value::list({"fields"}));

    listen(*network, {FBConnect::REQUEST_SENT, FBConnect::REQUEST_FAILED});
    network->postFBFeedWithoutDialog("app", "caption", "description", "", "link", "picture");
    EXPECT_EQ(after(1), Heard{"REQUEST_SENT 1"});
}

TEST_F(DeviceTest, APurchaseStaysOpenUntilItIsFinished) {
    const auto all = {StoreBilling::SUPPORT_STATUS,         StoreBilling::PURCHASE_SUCCEEDED,
                      StoreBilling::PURCHASE_FAILED,        StoreBilling::PURCHASE_CANCELLED,
                      StoreBilling::PURCHASE_STATE_CHANGED, StoreBilling::CONFIRMATION_SUCCEEDED,
                      StoreBilling::CONFIRMATION_FAILED};
    auto store = StoreBilling::shared();
    listen(*store, all);
    EXPECT_FALSE(store->isUnavailable());
    EXPECT_EQ(after(0), Heard{"billing.supportStatus 1"});
    device->behaviour.payment = LocalDevice::Reply::cancel;
    store->startPayment("coins_12", "payload", 1);
    EXPECT_EQ(after(1), Heard{"billing.purchaseCancelled "});
    device->behaviour.payment = LocalDevice::Reply::yes;
    store->startPayment("coins_12", "payload", 1);
    auto bought = after(1).at(0);
    // The level after the space is a JSON list: first the purchase data as text, then its
    // signature. The signature is made over exactly that text, so the text must be checked as it
    // came and not after parsing and rewriting.
    auto receipt = parseJson(bought.substr(bought.find(' ')));
    EXPECT_EQ(parseJson(receipt[0].asText())["productId"].asText(), "coins_12");
    EXPECT_EQ(receipt[1].asText(), signatureHex(receipt[0].asText(), device->behaviour.storeKey));
    store->startPayment("coins_12", "payload", 1);
    EXPECT_EQ(after(1), Heard{"billing.purchaseFailed "}) << "it is not used up yet";

    // The game is killed while another payment goes on.
    store->startPayment("coins_13", "payload", 1);
    // The test's own reference has to go as well as the extension, or the old store would live on
    // past the sweep.
    store = nullptr;
    device->current().shared<StoreBilling>()->dispose();
    Turn::sweep();
    // Lets the time of the payment run out with no store listening. The purchase of coins_13 must
    // still be kept, which is why two are restored below.
    after(1);
    restart();
    store = StoreBilling::shared();
    listen(*store, all);
    store->restoreTransactions();
    auto restored = after(0).at(0);
    // The restored list holds whole receipts, and the first must equal the one delivered at the
    // purchase, signature included.
    EXPECT_EQ(parseJson(restored.substr(restored.find(' ')))[0], receipt);
    EXPECT_EQ(parseJson(restored.substr(restored.find(' '))).size(), 2u);
    store->finishTransaction("coins_12");
    // The first call closed the purchase, so there is nothing left to finish and this one fails.
    store->finishTransaction("coins_12");
    store->finishTransaction("coins_13");
    EXPECT_EQ(after(0), (Heard{"billing.confirmationSucceeded coins_12", "billing.confirmationFailed coins_12",
                               "billing.confirmationSucceeded coins_13"}));
    store->restoreTransactions();
    EXPECT_EQ(after(0), Heard{"billing.purchaseStateChanged []"}) << "whoever asks is answered";
}

TEST_F(DeviceTest, VideosPayAndEverythingAskedIsWrittenDown) {
    auto video = make<RewardedVideo>();
    listen(*video, {RewardedVideo::STATUS});
    device->behaviour.videoReward = 50;
    video->showVideo("zone");
    // The reward comes as a third event after the end of the video, and its last part is the
    // amount set above.
    EXPECT_EQ(after(1), (Heard{"rewardedVideo.status AdStarted", "rewardedVideo.status AdFinished",
                               "rewardedVideo.status V4VCReward|true|50"}));

    make<NativeExtension>("com.varnock.Flurry")->call("logEvent", {"FRONTEND_LOGS", "7", "text"});
    auto text = log();
    // The log holds one JSON object per line and ends with a newline. Searching from size - 2
    // skips that last newline and finds the one before it. If there is none, npos + 1 wraps to 0
    // and the only line is taken whole.
    auto last = text.rfind('\n', text.size() - 2) + 1;
    auto line = parseJson(std::string_view(text).substr(last));
    EXPECT_EQ(line["extension"].asText(), "com.varnock.Flurry");
    EXPECT_EQ(line["arguments"], Value::list({"FRONTEND_LOGS", "7", "text"}));

    // Another start finds the game running, and ends.
    make<LocalDevice>(folders);
    // Destroys the second device, which was discarded at once. Neither its start nor its end may
    // add to the log of the first.
    Turn::sweep();
    EXPECT_EQ(log(), text);
}

} // namespace
} // namespace zumo
