#include "runtime/display/Image.h"
#include "runtime/display/Stage.h"

#include <gtest/gtest.h>

using namespace zumo;

namespace {

struct Watcher final : Object, TreeObserver {
    std::vector<std::string> heard;
    std::function<void(DisplayObject&)> onEntered = [](auto&) {};
    std::function<void(DisplayObject&)> onLeft = [](auto&) {};
    void entered(Object& view) override {
        auto& object = dynamic_cast<DisplayObject&>(view);
        heard.push_back("+" + object.name());
        onEntered(object);
    }
    void left(Object& view) override {
        auto& object = dynamic_cast<DisplayObject&>(view);
        heard.push_back("-" + object.name());
        onLeft(object);
    }
};

template<class T = Sprite, class... Args>
Ref<T> named(const char* name, Args&&... args) {
    auto object = make<T>(std::forward<Args>(args)...);
    object->setName(name);
    return object;
}

using Names = std::vector<std::string>;

} // namespace

TEST(Tree, tells_of_parents_first_and_of_what_their_handlers_add) {
    auto stage = make<Stage>(100, 100);
    auto watcher = make<Watcher>();
    stage->addObserver(watcher.get());
    auto room = named("room"), reel = named("reel"), tile = named("tile");
    room->addChild(reel);
    // The room's mediator adds to a part that nobody has announced yet: both are known when its call returns.
    watcher->onEntered = [&](DisplayObject& view) {
        if (&view != room.get()) return;
        reel->addChild(tile);
        EXPECT_EQ(watcher->heard, (Names{"+room", "+reel", "+tile"}));
    };
    stage->addChild(room);
    EXPECT_EQ(watcher->heard, (Names{"+room", "+reel", "+tile"}));

    watcher->heard.clear();
    stage->addChild(tile); // moved, not removed
    EXPECT_TRUE(watcher->heard.empty());
    reel->addChild(tile);

    // A mediator cleans its view while the removal goes on.
    watcher->onLeft = [&](DisplayObject& view) { view.cleanUp(); };
    room->removeFromParent();
    EXPECT_EQ(watcher->heard, (Names{"-tile", "-reel", "-room"}));
    EXPECT_TRUE(stage->children().empty());
    EXPECT_TRUE(tile->cleaned());
}
