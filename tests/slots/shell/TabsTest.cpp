/*
 * Fills a bar with tabs, two to a row, and follows positions, selection and select events while
 * tabs are pushed, inserted, pressed and removed. The listener writes down the selected id at each
 * event, so the list shows both the order and the repeats.
 */
#include "slots/shell/Tabs.h"
#include "runtime/display/Stage.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

struct Tab final : TabItemBase {
    using TabItemBase::TabItemBase;
    void press() { dispatchTabClick(); }
};

TEST(TabsTest, TabsStandInRowsAndOneIsChosen) {
    auto stage = make<Stage>(1280, 800);
    auto bar = stage->add<TabsView>(Point{10, 20}, Point{100, 50}, 2);
    std::vector<std::string> chosen;
    bar->nativeDispatcher().addListener(TabsComponentEvent::TAB_SELECT, stage.get(),
                                        [&](Event&) { chosen.push_back(bar->selectedTabId()); });
    auto a = make<Tab>("A"), b = make<Tab>("B"), c = make<Tab>("C"), d = make<Tab>("D");
    for (auto& tab : {a, b, c}) bar->push(tab);
    // The third tab opens the second row: x is back at 10, and y is 20 + 50.
    EXPECT_EQ(c->tabDisplay->position(), (Point{10, 70}));
    EXPECT_TRUE(bar->insertAt(d, 0));
    // D takes the first place and moves A one tab width on, to 10 + 100, but A stays selected.
    EXPECT_EQ(a->tabDisplay->position(), (Point{110, 20}));
    EXPECT_TRUE(a->selected());
    EXPECT_FALSE(d->selected());
    c->press();
    c->press();
    // A was reported without a press, as the first tab in the bar. Pressing the selected tab again
    // reports it again.
    EXPECT_THAT(chosen, testing::ElementsAre("A", "C", "C"));

    EXPECT_EQ(bar->pop(), c);
    EXPECT_EQ(bar->selectedTabId(), "C") << "its content stays";
    // An index beyond the end gives null.
    EXPECT_EQ(bar->removeAt(7), nullptr);
    c->press();
    EXPECT_EQ(chosen.size(), 3u) << "it belongs to the bar no more";
}

} // namespace
} // namespace zumo
