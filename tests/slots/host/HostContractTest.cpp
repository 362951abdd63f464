/*
 * Pins down how records from the host are read into typed objects and how log lines are shaped.
 * Small JSON texts go in and the resulting fields are compared, above all where a value is absent,
 * unknown or of another type. No game is started, and the tests do not depend on each other.
 */
#include "runtime/core/Json.h"
#include "runtime/core/Log.h"
#include "slots/host/HostUtils.h"
#include "slots/host/PlayerManager.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

TEST(HostContractTest, MergesTheWayOfThePlayerIntoTheMap) {
    auto map = PMapModel::factory(parseJson(R"({
        "id": "7", "_links": {"playerData": {"href": "/player"}},
        "_embedded": {"node": [
            {"id": "a", "status": "LOCKED", "url": "/no", "_links": {"self": {"href": "/a"}},
             "requirements": [{"id": "r", "target": 5}]},
            {"id": "b", "status": "strange"}]}})"));
    // The id comes as a string and is read as a number, and a status that is not known becomes
    // INACTIVE. For the url the link to "self" wins over the plain field: "/a", not "/no".
    EXPECT_EQ(map->id, 7);
    EXPECT_EQ(map->playerDataUrl, "/player");
    EXPECT_EQ(map->getNode("b")->status, PMapStatusTypes::INACTIVE);
    EXPECT_EQ(text(map->getNode("a")->url), "/a");

    // Merging goes by id: a node that the map does not have is ignored, not added, and a
    // requirement takes over "current" but not "target".
    map->setPlayerData(parseJson(R"({"_embedded": {"node": [
        {"id": "a", "status": "COMPLETED", "marked": true, "requirements": [{"id": "r", "current": 5, "target": 9}]},
        {"id": "unknown", "status": "COMPLETED"}]}})"));
    auto& node = *map->getNode("a");
    EXPECT_EQ(node.status, PMapStatusTypes::COMPLETED);
    EXPECT_TRUE(node.marked);
    EXPECT_FALSE(present(node.url)) << "the player's node has no link to itself";
    EXPECT_EQ(node.requirements.at(0).current, 5);
    EXPECT_EQ(node.requirements.at(0).target, 5) << "what is required stays";
    EXPECT_EQ(map->getNode("unknown"), nullptr);
    EXPECT_EQ(PMapModel::factory(Value::record())->getNode("a"), nullptr);
}

TEST(HostContractTest, FindsACharmAsSoonAsItsResourceIsThere) {
    CharmItemModel charm(HALResourceModel(parseJson(R"({"id": 3, "charges": 2})")));
    EXPECT_EQ(charm.charges, 2);
    EXPECT_EQ(charm.luckyCharmItem(), nullptr);
    // The same object finds the item once its data is replaced, so the lookup happens on demand
    // and not just at construction.
    charm.data = parseJson(R"({"_embedded": {"luckyCharmItem": {"name": "Clover", "SmallImageUrl": "/c.png"}}})");
    EXPECT_EQ(charm.luckyCharmItem()->name, "Clover");
    EXPECT_EQ(charm.luckyCharmItem()->imageUrl, "/c.png");
}

TEST(HostContractTest, TakesOverWhatARecordHasAFieldFor) {
    struct Page {
        bool isOpen = true;
        std::string name = "old";
        std::int32_t level = 4;
        void fields(Fields& f) { f("isOpen", isOpen)("name", name)("level", level); }
    } page;
    // Fields that match are converted from text, so "12" becomes 12. The result keeps what the
    // page has no field for.
    auto rest = ObjectUtils::copyObjectProps(parseJson(R"({"isOpen": "True", "level": "12", "more": 1})"), page);
    EXPECT_FALSE(page.isOpen) << "only \"true\" is";
    EXPECT_EQ(page.level, 12);
    EXPECT_EQ(rest, parseJson(R"({"more": 1})"));
    // A null leaves the old value alone, while a zero is a value like any other and replaces it.
    ObjectUtils::marshal(parseJson(R"({"name": null, "level": 0})"), page);
    EXPECT_EQ(page.name, "old");
    EXPECT_EQ(page.level, 0);
}

TEST(HostContractTest, WritesShortLinesThatBearTheirPrefix) {
    std::vector<std::string> lines;
    auto sink = log::addSink([&](auto& entry) { lines.emplace_back(entry.text); });
    DebugUtils::log("one\ntwo", "A");
    DebugUtils::log(std::string(1001, 'x'));
    DebugUtils::log("nobody wants to know", "", DebugUtils::VERBOSE);
    EXPECT_TRUE(JSONUtils::decode("{").isNull());
    // Removed before the ASSERT, which leaves the test at once when it fails: the sink refers to
    // the local lines.
    log::removeSink(sink);
    // Four calls give three entries, as the VERBOSE one is not written. A line break does not make
    // a second entry, it only repeats the prefix.
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_EQ(lines[0], "A: one\nA: two");
    EXPECT_EQ(lines[1], std::string(1000, 'x') + "...");
    EXPECT_TRUE(lines[2].starts_with("H: JSON parse error"));
}

} // namespace
} // namespace zumo
