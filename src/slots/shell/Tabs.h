#pragma once

#include "slots/core/SlotsActor.h"
#include "slots/toolkit/VistrelFlashSprite.h"

namespace zumo {

/// Another tab has been chosen, or the same again. Data: its id.
class TabsComponentEvent final : public GameEvent {
public:
    static constexpr EventType TAB_SELECT{"TabsComponentEvent.tabSelect"};
    using GameEvent::GameEvent;
};

/// What a tab opens. It is made anew each time and stands where it places itself.
class TabItemContentViewBase : public VistrelFlashSprite {};

/// One of the tabs of a TabsView: its button, what marks it while it is chosen, and the way to its content.
class TabItemBase : public EventDispatcher {
public:
    static constexpr EventType TAB_CLICK{"TabItemBase.tabClick"};

    explicit TabItemBase(std::string id) : id(std::move(id)) {}
    void postConstruct() override { createButton(); }

    const std::string id;
    const Ref<VistrelFlashSprite> tabDisplay = make<VistrelFlashSprite>(); ///< moved by the bar

    virtual Ref<TabItemContentViewBase> getView() { return make<TabItemContentViewBase>(); }

    bool selected() const { return _selected; }
    void setSelected(bool selected);
    virtual void cleanUp();

protected:
    /// Who has a button or an indicator makes them first.
    virtual void createButton();
    virtual void select();
    virtual void deSelect();
    void dispatchTabClick() { dispatch(TAB_CLICK); }

    Ref<Sprite> button;
    Ref<Sprite> selectionIndicator; ///< lies over the button while the tab is chosen

private:
    bool _selected = false;
};

/// Tabs in rows, one of them chosen, and its content above them. The first that comes is chosen.
class TabsView : public VistrelFlashSprite {
public:
    TabsView(Point tabBtnStartPos, Point tabBtnOffsets, std::size_t tabCols)
        : _start(tabBtnStartPos), _offsets(tabBtnOffsets), _columns(std::max<std::size_t>(tabCols, 1)) {}

    void push(const Ref<TabItemBase>& tab);
    /// An index past the end means the end. Nobody is chosen by it.
    bool insertAt(const Ref<TabItemBase>& tab, std::size_t index);
    /// The last tab, which is the caller's from now on, or nothing.
    Ref<TabItemBase> pop() { return _tabs.empty() ? nullptr : removeAt(_tabs.size() - 1); }
    /// What it showed stays until another is chosen.
    Ref<TabItemBase> removeAt(std::size_t index);

    const std::string& selectedTabId() const { return _selectedTabId; }
    /// Shows the chosen tab's content anew. The mediator does so after each choice.
    void showTabContent();
    void cleanUp() override;

protected:
    /// The first tab, where no other has this id.
    void setTab(const std::string& id);
    Ref<TabItemBase> getTab(std::string_view id) const;

private:
    void arrange();
    void onTabClick(Event& event);

    const Point _start, _offsets;
    const std::size_t _columns;
    std::vector<Ref<TabItemBase>> _tabs;
    std::string _selectedTabId;
    Ref<TabItemContentViewBase> _content;
};

class TabsViewMediator final : public SlotsMediator<TabsView> {
    void onRegister() override { listenToView(TabsComponentEvent::TAB_SELECT, &TabsViewMediator::onSelect); }
    void onSelect();
};

} // namespace zumo
