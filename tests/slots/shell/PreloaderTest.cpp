#include "runtime/vector/TextField.h"
#include "slots/shell/ViewPort.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class PreloaderTest : public testing::Test, protected PlayedGame {
protected:
    PreloaderTest() : PlayedGame(tests::pack) {}
    vec::Sprite* part(std::string_view name) const {
        return game->context() ? get<ViewPort>()->nativeStage().find<vec::Sprite>(name) : nullptr;
    }
};

TEST_F(PreloaderTest, ItsBoxSaysWhatItsButtonDoes) {
    next(R"({"startup": {"app_build_min_supported": "99"}})");
    until("box", [&] { return part("connect_mc") && part("connect_mc")->visible(); });
    int labels = 0;
    part("reconnect_btn")->forEachBelow([&](vec::DisplayObject& child) {
        if (child.name() != "label_tf") return;
        ++labels;
        EXPECT_EQ(dynamic_cast<vec::TextField&>(child).text(), "UPDATE");
    });
    EXPECT_GT(labels, 0);
    EXPECT_EQ(part("guest_button")->find<vec::TextField>("label_tf")->text(), "PLAY AS GUEST");
    EXPECT_FALSE(part("logo")->visible()) << "it would look out from behind the box";
}

} // namespace
} // namespace zumo
