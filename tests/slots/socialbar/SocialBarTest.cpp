/*
 * Puts the played game and other players into the same machine on one test server and checks what
 * each side learns of the others. A Neighbour speaks to the server directly, with calls through
 * its client and messages over its socket line, while the played game is driven through its
 * screen. Most steps therefore act on one side and then wait until the other side shows or hears
 * the result. Coins are compared with the server's own count, since the screen alone could be
 * wrong.
 */
#include "runtime/device/SocialToken.h"
#include "runtime/net/SocketClient.h"
#include "slots/socialbar/SlotSocialUIView.h"
#include "tests/server/Client.h"
#include "tests/slots/buddy/BuddyScreens.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Somebody else at the same server. Says what his game would say, and hears what it would show.
struct Neighbour {
    // The client logs in first, because the line then logs in with the player and session that it
    // received. The listener keeps a pointer to this object, so a Neighbour must stay where it was
    // built.
    Neighbour(PlayedGame& game, const std::string& name) : game(game), client(game.server.port()) {
        client.login(name);
        client.call("User.updateData", Value::record({{"name", name}}));
        line->addListener(SocketEvent::EXTENSION_RESPONSE, line.get(), [this](Event& event) {
            auto& said = dynamic_cast<SocketEvent&>(event);
            // Only the latest message of each command is kept, while times goes on counting them
            // all.
            heard.insert_or_assign(said.command, said.object);
            ++times[said.command];
        });
        line->connect({"127.0.0.1", game.server.socketPort(), ""});
        game.until("a line", [&] { return line->isConnected(); });
        line->login(client.player, client.session);
        game.until("a login", [&] { return !line->currentUser().empty(); });
    }
    // Returns once a SocialBar message has been heard, and uses that message up.
    void join(const char* machine) {
        line->callExtension("JoinAnyRoom", Value::record({{"groupid", machine}}));
        hear("SocialBar");
    }
    // Takes the message away, so the next call for the same command waits for another one. A
    // message that came before the call is returned at once.
    Value hear(const std::string& command) {
        game.until(command, [&] { return heard.contains(command); });
        auto said = heard[command];
        heard.erase(command);
        return said;
    }

    PlayedGame& game;
    server::Client client;
    Ref<SocketClient> line = make<SocketClient>();
    std::map<std::string, Value> heard;
    std::map<std::string, int> times;
};

struct SocialBarTest : testing::Test, BuddyScreens {
    // Null while the player has no tile, which lets until() wait for somebody to come or leave.
    FriendProfile* tileOf(const std::string& id) {
        for (auto* tile : all<FriendProfile>())
            if (tile->id() == id) return tile;
        return nullptr;
    }
    void pressArt(std::string_view id) {
        for (auto* art : all<Animation>())
            if (art->id() == id) return program.click(*art);
        FAIL() << id;
    }
    // A negative way moves the finger up: from y = 250 with -150 it passes 175 and lets go at 100.
    // The wait gives the list time to come to rest.
    void swipe(Point from, double way) {
        program.press(from);
        program.move({from.x, from.y + way / 2});
        program.move({from.x, from.y + way});
        program.release({from.x, from.y + way});
        wait(1.5);
    }
    std::string labelOf(std::string_view button) {
        return art().find<vec::Sprite>(button)->find<vec::TextField>("label_tf")->text();
    }
    /// What his tile says that he has won here.
    std::string winsOf(const std::string& id) {
        std::vector<TextField*> lines;
        collect(*tileOf(id), lines);
        // The second text field of the tile holds the wins; at() throws if the tile has fewer.
        return lines.at(1)->text();
    }
    bool hasPicture(std::string_view name) {
        return std::ranges::any_of(all<Animation>(), [&](auto* art) { return art->id() == name; });
    }
};

TEST_F(SocialBarTest, WhoPlaysHereSeesTheOthersTheirWinsAndGivesAllOfThemAGift) {
    Neighbour ann(*this, "Ann"), bob(*this, "Bob");
    // Ann is there before the player enters and Bob comes after, so the bar has to show both those
    // it finds and those who join later.
    ann.join("101");
    next(R"({"players": {"coins": 1000}})");
    enter("101");
    bob.join("101");
    until("everybody", [&] { return tileOf(ann.client.player) && tileOf(bob.client.player) && tileOf(player().id()); });
    auto list = ann.hear("SocialBar")["PlayerList"];
    EXPECT_TRUE(std::ranges::any_of(list.items(), [&](auto& one) { return text(one["ID"]) == player().id(); }));

    // Open, it lies over the seasonal bars.
    auto challenges = make<VistrelSprite>();
    get<MachineSide>()->addBar(challenges);
    EXPECT_TRUE(challenges->visible());
    pressArt("btn_social_bar");
    wait(0.5);
    EXPECT_FALSE(challenges->visible());

    // The list follows the finger, which opens no profile then, and stops at its ends.
    const double top = tileOf(ann.client.player)->boundsIn(program.stage()).y;
    for (double way : {-150.0, 150.0}) {
        swipe({100, 250}, way);
        // After the swipe up the tile has to lie above its first place, and after the swipe down
        // no longer.
        EXPECT_EQ(tileOf(ann.client.player)->boundsIn(program.stage()).y < top, way < 0);
    }
    EXPECT_FALSE(popup());

    auto stars = [&] { return all<SpriterAnimation>().size(); };
    // Compared with the number before, since other animations of this type may already be on the
    // stage.
    const auto before = stars();
    ann.line->callExtension("UserSpinWin", Value::record({{"Amount", 5000}, {"WinType", "BigWin"}}));
    until("star", [&] { return stars() == before + 1; });
    wait(3);
    EXPECT_EQ(stars(), before);

    program.click(*tileOf(ann.client.player));
    untilScreen(Type::OTHERS_PROFILE);
    EXPECT_EQ(read("fieldProfileName"), "Ann");
    press("sendGiftBtn");
    untilScreen(Type::SEND_GIFTS);
    program.click(placeOf(*art().find<vec::Sprite>("sect1")->find("dummyBtn"))); // a rose for 100 coins
    wait(1);
    // His own tile doesn't count as a receiver. With three tiles there are 2 others, so the button
    // says 200 coins and 800 of his 1000 remain.
    const auto others = static_cast<std::int64_t>(all<FriendProfile>().size()) - 1;
    EXPECT_EQ(labelOf("sendToAllBtn"), fmt::format("TO EVERYBODY: {} COINS", 100 * others));
    press("sendToAllBtn");
    auto card = ann.hear("SocialBar_Gift");
    EXPECT_EQ(text(card["Receiver"]["Name"]), "Everyone");
    EXPECT_EQ(text(card["Gift"]["Pic"]), "gift_1");
    until("one card", [&] { return all<SocialBar_Gift>().size() == 1; });
    EXPECT_TRUE(hasPicture("group_img"));
    EXPECT_EQ(player().coins(), 1000 - 100 * others);
    EXPECT_EQ(whole(ask("User.get")["userinfo"]["coins"]), player().coins());
    wait(4);
    EXPECT_TRUE(all<SocialBar_Gift>().empty());
    // A gift for everybody reaches Ann as a single message, not as one for each receiver.
    EXPECT_EQ(ann.times["SocialBar_Gift"], 1);

    // A gift that nobody has sent is seen by nobody.
    bob.line->callExtension("UserSendGift",
                            Value::record({{"ReceiverName", "Everyone"}, {"GiftImage", "http://x.test/a.png"}}));
    bob.hear("SocialBar");
    EXPECT_EQ(ann.times["SocialBar_Gift"], 1);
}

TEST_F(SocialBarTest, AGiftForEverybodyCostsNoMoreThanItsButtonTold) {
    Neighbour ann(*this, "Ann"), bob(*this, "Bob");
    for (auto* one : {&ann, &bob}) one->join("101");
    enter("101");
    until("everybody", [&] { return tileOf(ann.client.player) && tileOf(bob.client.player); });
    pressArt("btn_social_bar");
    wait(0.5);
    program.click(*tileOf(ann.client.player));
    untilScreen(Type::OTHERS_PROFILE);
    press("sendGiftBtn");
    untilScreen(Type::SEND_GIFTS);
    program.click(placeOf(*art().find<vec::Sprite>("sect1")->find("dummyBtn"))); // a rose for 100 coins
    wait(1);
    // Keeps the price for the people who are here now, to notice when the label changes.
    const auto told = labelOf("sendToAllBtn");

    // Somebody comes, and the finger is on its way.
    const auto coins = player().coins();
    Neighbour cat(*this, "Cat");
    cat.join("101");
    // The press must come after the label has changed: with Ann and Bob the price was 200, and Cat
    // makes it 300. Such a press must buy nothing, so the server's count of coins stays the same.
    until("a higher price", [&] { return labelOf("sendToAllBtn") != told; });
    press("sendToAllBtn");
    wait(1);
    EXPECT_EQ(whole(ask("User.get")["userinfo"]["coins"]), coins);

    // Who has left is named by a game that does not know it yet.
    bob.line->disconnect();
    until("Bob has left", [&] { return !tileOf(bob.client.player); });
    const auto before = ann.client.coins();
    // Names two receivers, of whom only the player is still in the room. The answer lists him
    // alone, and Ann pays 100 instead of 200.
    auto sent = ann.client.call(
        "Gifts.sendGift",
        Value::record(
            {{"gift_id", "1"}, {"friend_ids", Value::list({bob.client.player, player().id()})}, {"in_room", 1}}));
    EXPECT_EQ(sent["friend_ids"].size(), 1u);
    EXPECT_EQ(text(sent["friend_ids"][0]), player().id());
    EXPECT_EQ(ann.client.coins(), before - 100);
}

TEST_F(SocialBarTest, HisOwnWinWaitsForHisReels) {
    Neighbour ann(*this, "Ann");
    // Looks for stops that win something but start nothing further, so that the spin ends with a
    // plain win.
    const auto stops = stopsFor("101", [](auto& spin) { return spin.won > 0 && spin.started.empty(); });
    // The two machines spin through different server calls, and the prepared answer has to name
    // the right one.
    for (auto [machine, call] : {std::pair{"101", "Game.machineSpin"}, {"8101", "Game.spin"}}) {
        ann.join(machine);
        enter(machine);
        until("his tile", [&] { return tileOf(player().id()); });
        // Holds the answer back, so that Ann can hear of the win while his own reels are still
        // turning.
        server.next(Value::record({{"call", call}, {"stops", stops}, {"delay", 4000}}));
        PlayedGame::press(Console::spin);
        std::int64_t won = 0;
        // Messages may still arrive with his wins at 0, so it listens on until one carries the
        // amount.
        while (won == 0) { // the others see it
            const auto told = ann.hear("SocialBar");
            for (auto& one : told["PlayerList"].items())
                if (text(one["ID"]) == player().id()) won = whole(one["Wins"]);
        }
        // Leaves his own game a moment to take in the news as well; his tile must still say 0
        // until the reels have stopped.
        wait(0.1);
        EXPECT_EQ(winsOf(player().id()), "0") << machine;
        finishSpin();
        EXPECT_EQ(winsOf(player().id()), std::to_string(won)) << machine;
        leave();
    }
}

TEST_F(SocialBarTest, WhoIsInTheSocialNetworkHasAFaceOfHisOwn) {
    server::Client ann(server.port()), bob(server.port());
    const auto faceOf = [](server::Client& one, const std::string& uid) {
        // Both tokens carry the same name and differ in the uid, so different pictures can't come
        // from the name.
        one.loginSocially(uid, SocialToken{uid, "Ann", "1"}.signedWith("network"));
        return text(one.call("User.get")["userinfo"]["profile"]["image_url"]);
    };
    const auto anns = faceOf(ann, "7"), bobs = faceOf(bob, "8");
    EXPECT_NE(anns, bobs);
    // Cuts the host off the address and fetches the rest from the test server, to show that the
    // picture can really be loaded.
    EXPECT_EQ(ann.send(bobs.substr(bobs.find("/content/"))).status, 200) << bobs;
    EXPECT_EQ(text(ann.call("Friends.getDetailedFriendData", Value::record({{"friend_id", bob.player}}))["image_url"]),
              bobs);
}

TEST_F(SocialBarTest, WithoutItsSwitchThereIsNoBar) {
    Neighbour ann(*this, "Ann");
    // Has to be set before the machine is entered, because the bar is expected to be hidden from
    // then on.
    get<StartupParams>()->set("enable_social_bar", 0);
    enter("101");
    ann.join("101");
    // Shows that the server still sends its list to others, so the missing tiles are due to the
    // switch in this game.
    ann.hear("SocialBar");
    wait(1);
    EXPECT_FALSE(all<SlotSocialUIView>().at(0)->visible());
    EXPECT_TRUE(all<FriendProfile>().empty());
    // A spin has to work without the bar too.
    spin();
}

} // namespace
} // namespace zumo
