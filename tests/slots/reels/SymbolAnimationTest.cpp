/*
 * Checks that a winning symbol is visible at each moment: as its still picture until its Spriter
 * rig arrives, then as the rig, or as the picture for good when nothing could be loaded. The
 * loader is replaced by one that merely keeps the callback, so the test itself decides when the
 * rig arrives.
 */
#include "runtime/core/Json.h"
#include "runtime/core/Loop.h"
#include "slots/reels/SymbolView.h"
#include "slots/shell/Layout.h"
#include "spriter/SpriterMCFactory.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// What is seen of the symbol.
std::string seenOf(SymbolAnimation& win) {
    std::string seen;
    for (auto& child : win.children()) {
        // A rig counts only once it has an animation, so one that stands there empty is not taken
        // for the symbol.
        auto* rig = dynamic_cast<SpriterMC*>(child.get());
        if (rig && rig->currentAnimation()) seen += "rig ";
        if (!rig && dynamic_cast<Sprite*>(child.get()) && child->visible()) seen += "picture ";
    }
    return seen;
}

TEST(SymbolAnimationTest, AWinningSymbolIsSeenWheneverItsRigComes) {
    SlotViewConfig::install(makeLayout(DeviceLayout::w1280, false));
    Loop loop;
    Turn turn;
    SpriterMCFactory::Loaded arrive;
    SpriterMCFactory::setLoader([&](const std::string&, SpriterMCFactory::Loaded done) { arrive = done; });
    const auto picture = Texture::filled(0xFFFFFF, 164, 164);
    auto atlas = make<TextureAtlas>(picture);
    atlas->addPart("cherry", {0, 0, 164, 164});
    auto art = make<MachineArt>();
    art->clock = make<Clock>();
    auto cherry = make<SymbolSettings>();
    cherry->id = "7";
    cherry->image = picture;
    const auto symbol = make<SymbolVO>(cherry);

    const std::pair<Value, const char*> cases[] = {
        {parseJson(R"({"folder": {"file": [{"name": "cherry.png"}]}, "entity": [{"animation": {"name": "hop"}}]})"),
         "rig "},
        {{}, "picture "}}; // it could not be loaded
    for (auto& [rig, then] : cases) {
        auto win = make<SymbolAnimation>(art, 164, 164);
        SpriterMCFactory::loadRig(cherry->rigName(), "hop.json", {atlas});
        win->play(*symbol, nullptr, 0xFFFFFF, 0);
        EXPECT_EQ(seenOf(*win), "picture ");
        arrive(rig);
        EXPECT_EQ(seenOf(*win), then);
        // Played again with the outcome known, the symbol must go straight to the same sight.
        win->play(*symbol, nullptr, 0xFFFFFF, 0);
        EXPECT_EQ(seenOf(*win), then);
    }
    // Rigs and loader are static and would otherwise reach the tests that follow.
    SpriterMCFactory::cleanUp();
    SpriterMCFactory::setLoader({});
}

} // namespace
} // namespace zumo
