/*
 * Drives the game by clicks at stage positions and checks what purchases, sales and reward videos
 * do to the player's coins. Orders given to next() shape what the server does, such as moving its
 * clock or failing a call, so they come before the step they are meant for. The client's coins,
 * the server's balance and the payments asked of the device are checked separately, because a
 * purchase can be paid for while its coins are still missing. One test works on the store model
 * alone, without the game.
 */
#include "runtime/device/LocalVideo.h"
#include "runtime/mvc/Context.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/hud/FreeCoins.h"
#include "slots/store/PopupBuyCoins.h"
#include "tests/Paths.h"
#include "tests/server/Client.h"
#include "tests/slots/PlayedGame.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Ways to more coins, as the player goes them.
class CoinStoreTest : public testing::Test, protected PlayedGame {
protected:
    CoinStoreTest() : PlayedGame(tests::pack) {}

    // Leaves the coins after login in start, from which the tests measure every gain; startAgain
    // does not touch it.
    void enterLobby() {
        logIn();
        wait(1);
        start = player().coins();
    }
    vec::DisplayObject* part(std::string_view name) const {
        return ui()->viewPort().flashDisplaysContainer->find(name);
    }
    // A missing part fails the test, but the assertion leaves only this method: the test itself
    // runs on.
    void press(std::string_view name) {
        auto* found = part(name);
        ASSERT_TRUE(found) << name;
        program.click(found->boundsIn(ui()->viewPort().nativeStage()).center());
    }
    // The place is taken before the first tap, because the store then lies over the button. The
    // second tap goes to the same spot, whatever is there by now. The pause counts from the moment
    // the store's slot_4 exists, and the button must be on stage after the first second.
    void tapTwice(std::string_view name, double pause) {
        wait(1);
        const auto button = part(name)->boundsIn(ui()->viewPort().nativeStage()).center();
        program.click(button);
        until("store", [this] { return part("slot_4") != nullptr; });
        wait(pause);
        program.click(button);
    }
    void openStore(Point button = {1145, 50}) {
        program.click(button);
        until("store", [this] { return part("slot_0") != nullptr; });
        wait(1);
    }
    void startAgain() {
        bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
        logInAgain();
    }
    // Reads the pack as the model has it now. When a sale ends the same slot holds fewer coins, so
    // it matters when a test asks.
    std::int64_t packOf(int slot) const { return get<StoreModel>()->coinPacks().at(slot)->coins(); }
    /// What the server has, whatever the client shows.
    std::int64_t balance() { return whole(ask("User.get")["userinfo"]["coins"]); }

    std::int64_t start = 0;
};

TEST_F(CoinStoreTest, ATapBuysAPack) {
    next(R"({"advance": 7200})");
    enterLobby();
    Value cents; // of a pack for 19.99
    bus().addListener(VerticaAnalyticsEvent::VERTICA_EVENT, game.get(), [&](Event& event) {
        auto& report = dynamic_cast<VerticaAnalyticsEvent&>(event);
        if (report.code == VerticaAnalyticsEvent::PURCHASE_BEGIN) cents = report.data()["cents_paid"];
    });
    openStore();
    press("slot_3");
    press("slot_4"); // too late: one thing at a time
    until("coins", [this] { return player().coins() > start; });
    EXPECT_EQ(player().coins(), start + packOf(3));
    // As JSON a string would carry quotes, so this also shows that the cents are sent as a number.
    EXPECT_EQ(toJson(cents), "1999");
    tapTwice("btn_1", 0.2);
    wait(3);
    EXPECT_TRUE(part("slot_0")) << "the store stays open";
    // Still one: neither the press on slot_4 nor the second tap on btn_1 has asked for a payment.
    EXPECT_EQ(device->asked("startPayment").size(), 1u);
    EXPECT_EQ(balance(), start + packOf(3));
    press("mc_close");
    EXPECT_FALSE(part("slot_0"));
}

TEST(StoreModel, ASaleEndsWhileTheComputerSleeps) {
    double slept = 0;
    // The loop takes its time from this clock and is never turned here. The model therefore has to
    // work out the rest from the clock: 600 s from the moment the data is stored, so 100 s are
    // left at 500 and the sale is over at 601.
    Loop loop([&] { return slept; });
    Turn turn;
    auto context = make<Context>();
    context->startup();
    context->injector().mapSingleton<StartupParams>();
    context->injector().mapSingleton<StoreModel>();
    auto store = context->injector().get<StoreModel>();
    store->storeData(parseJson(R"({"expires_at": "600"})"));
    slept = 500;
    EXPECT_EQ(store->saleSecondsLeft(), 100);
    EXPECT_FALSE(store->isSaleOver());
    slept = 601;
    EXPECT_TRUE(store->isSaleOver());
}

TEST_F(CoinStoreTest, WhenTheSaleIsOverAnOpenStoreShowsItsUsualPacks) {
    // A second login, with which the test can ask the server about the sale before the game itself
    // has started.
    server::Client friendOfSales(server.port());
    friendOfSales.login("x");
    const auto saleLeft = [&] { return whole(friendOfSales.call("Promotions.getInAppItems")["expires_at"]); };
    while (saleLeft() == 0) next(R"({"advance": 3600})");
    // Leaves 40 s of the sale: with 5000 s to go, the clock moves on by 4960. The later step of 40
    // s then ends it while the store is open.
    next(fmt::format(R"({{"advance": {}}})", saleLeft() - 40));
    enterLobby();
    enter("101");
    openStore();
    ASSERT_TRUE(part("sale_mc")->visible());
    const auto onSale = packOf(4);
    next(R"({"advance": 40})");
    until("the usual packs", [&] { return packOf(4) < onSale; });
    EXPECT_FALSE(part("sale_mc")->visible());
    // Pressed just after the packs have changed, this must not buy. After 1.5 s the same press
    // does, and at the usual amount.
    press("slot_4"); // meant for what was there
    wait(1.5);
    EXPECT_TRUE(device->asked("startPayment").empty());
    press("slot_4");
    until("coins", [this] { return player().coins() > start; });
    EXPECT_EQ(player().coins(), start + packOf(4));
}

TEST_F(CoinStoreTest, AVideoFitsIntoTheWindowWhateverItsSize) {
    auto screen = make<LocalVideo>(program, folders.application);
    bool hasEnded = false;
    screen->play([&](bool) { hasEnded = true; });
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 640, 500);
    // Has to be set before run(), which goes on until something quits it. The short run lets the
    // window's new size reach the program.
    program.loop().realClock().after(0.1, screen.get(), [this] { program.quit(); });
    program.run();
    ASSERT_EQ(program.windowWidth(), 640);
    // The cross is given for a stage 1280 wide and scaled to the actual width; at 1280 the factor
    // is 1.
    program.click(Point{1236, 30} * (program.stage().stageWidth() / 1280)); // the cross
    EXPECT_TRUE(hasEnded);
}

/// Buttons that lead to the store lie over its packs.
TEST_F(CoinStoreTest, TheSecondOfTwoTapsIsForNoPack) {
    enterLobby();
    // With so few coins a spin brings up the advice, whose btn_1 leads to the store.
    next(R"({"players": {"coins": 10}})");
    enter("101");
    for (double pause : {0.3, 0.5}) {
        // The fixture's own press(name) hides the inherited one, so the base class has to be
        // named.
        PlayedGame::press(Console::spin);
        until("advice", [this] { return part("btn_1") != nullptr; });
        tapTwice("btn_1", pause);
        wait(2);
        EXPECT_TRUE(device->asked("startPayment").empty()) << pause;
        press("mc_close");
        wait(1);
    }
    openStore();
    press("slot_4");
    until("thanks", [this] { return part("btn_1") != nullptr; });
    tapTwice("btn_1", 0.5);
    wait(2);
    // Only the purchase before the thanks counts. The deliberate presses on slot_4 and slot_0
    // below bring the number to three.
    EXPECT_EQ(device->asked("startPayment").size(), 1u);

    press("slot_4"); // now it is meant
    until("thanks", [this] { return part("btn_1") != nullptr; });
    wait(1);
    press("btn_1");
    wait(0.4);
    press("slot_0"); // as is another one, however soon
    wait(2);
    EXPECT_EQ(device->asked("startPayment").size(), 3u);
}

TEST_F(CoinStoreTest, WhoChangesHisMindPaysNothing) {
    device->behaviour.payment = LocalDevice::Reply::cancel;
    enterLobby();
    openStore();
    press("mc_buy");
    wait(1.2);
    EXPECT_TRUE(part("loading_anim")->visible());
    press("btn_1");
    EXPECT_FALSE(part("loading_anim")->visible());
    EXPECT_EQ(balance(), start);
}

TEST_F(CoinStoreTest, CoinsThatWerePaidForComeWithTheNextStart) {
    enterLobby();
    // The payment goes through, but the server fails the call that should credit it. The player
    // has paid, and the balance stays where it was.
    next(R"({"call": "GooglePlay.processCreditBuy", "err": 500})");
    openStore();
    press("slot_0");
    wait(1.5);
    auto paid = packOf(0);
    EXPECT_EQ(balance(), start);

    startAgain();
    until("coins", [&] { return player().coins() > start; });
    wait(1);
    EXPECT_EQ(player().coins(), start + paid);
    EXPECT_EQ(balance(), start + paid);
    // Another start must not credit the same payment a second time.
    startAgain();
    wait(2);
    EXPECT_EQ(player().coins(), start + paid) << "once";
}

TEST_F(CoinStoreTest, WhatWasPaidForIsNotPaidForAgain) {
    enterLobby();
    next(R"({"call": "GooglePlay.processCreditBuy", "err": 500})");
    openStore();
    press("slot_0");
    until("a pity", [this] { return part("btn_1") != nullptr; });
    wait(0.8);
    press("btn_1");
    wait(1);
    // The second press brings the coins of the first payment. Both sides end with one pack more,
    // not two.
    press("slot_0"); // once more
    until("coins", [&] { return player().coins() > start; });
    wait(1);
    ASSERT_TRUE(part("txt_1"));
    EXPECT_EQ(dynamic_cast<vec::TextField&>(*part("txt_1")).text(), "Purchase Success!");
    EXPECT_EQ(player().coins(), start + packOf(0));
    EXPECT_EQ(balance(), player().coins());
}

TEST_F(CoinStoreTest, APurchaseThatHeCancelsLeavesAloneWhatHeHasPaidFor) {
    enterLobby();
    // Sends the purchase event directly, past the store's buttons, so that each purchase carries a
    // payload of its own and can be found again in the settings.
    const auto buy = [this](const char* receiver, LocalDevice::Reply reply) {
        device->behaviour.payment = reply;
        auto purchase = make<PurchaseVO>();
        purchase->productId = get<StoreModel>()->coinPacks().at(0)->id();
        purchase->payload = receiver;
        bus().dispatch<PurchaseEvent>(InAppPurchaseEvent::MAKE_PURCHASE, purchase);
        wait(2);
    };
    next(R"({"call": "GooglePlay.processCreditBuy", "err": 500})");
    buy("Ann", LocalDevice::Reply::yes);
    buy("Bob", LocalDevice::Reply::cancel);
    const auto kept = get<LocalSettingsStore>()->getProperty("purchase_payloads");
    // Ann's purchase was paid for but not credited, so its payload must still be stored after
    // Bob's was cancelled.
    EXPECT_NE(kept.find("Ann"), kept.npos) << "the receipt is still on its way: " << kept;
}

TEST_F(CoinStoreTest, AVideoPaysWhoeverSeesItToTheEnd) {
    auto screen = make<LocalVideo>(program, folders.application);
    // The device plays its videos on this screen, so closing it early or seeing it through decides
    // what the game is told.
    device->playVideo = [&](auto ended) { screen->play(std::move(ended)); };
    next(R"({"call": "User.get", "answer": {"ads": {"is_eligible_for_ads": 1}}})");
    enterLobby();
    program.click(*all<HUDNonPayersCollectBonus>().at(0));
    until("free coins", [this] { return !all<NonPayersBonusPopup>().empty(); });
    wait(1.2);
    for (auto* part : all<Animation>())
        if (part->id() == "free_coin_window") EXPECT_NEAR(part->boundsIn(program.stage()).center().x, 640, 1);
    // Clicks the first button that matches and stops there, so one call asks for one video.
    auto watch = [this] {
        for (auto* button : all<Animation>())
            if (button->id() == "watch_and_earn_icon") return program.click(*button);
    };
    watch();
    wait(3);
    // Closes the video by its cross before it is over: an apology follows and the balance stays
    // the same.
    program.click({1236, 30}); // enough
    until("apology", [this] { return get<PopupManager>()->onStage() > 0; });
    press("btn_1");
    EXPECT_EQ(balance(), start);

    watch();
    wait(4);
    program.click({640, 400}); // nothing below the video hears it
    until("reward", [this] { return !all<NonPayerRewardPopup>().empty(); });
    wait(6);
    EXPECT_TRUE(all<NonPayerRewardPopup>().empty());
    EXPECT_EQ(player().coins(), start + device->behaviour.videoReward);
    EXPECT_EQ(balance(), player().coins());
}

} // namespace
} // namespace zumo
