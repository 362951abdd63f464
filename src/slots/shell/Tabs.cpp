/*
 * Keeps tabs in a grid and shows the content of the chosen one. A click arrives on the tab's own
 * channel; setTab then stores the id, marks the tabs and dispatches TAB_SELECT from the view. The
 * mediator passes that on to the game and has showTabContent replace the content. The choice is
 * kept as an id, so it can outlast the tab it names.
 */
#include "slots/shell/Tabs.h"

namespace zumo {

void TabItemBase::createButton() {
    if (button) tabDisplay->addChild(button);
    // Added after the button to lie over it. It stays until the first setSelected(false), which
    // arrange sends on insertion to a tab that is not chosen.
    if (selectionIndicator) tabDisplay->addChild(selectionIndicator);
}

void TabItemBase::setSelected(bool selected) {
    _selected = selected;
    // Runs even when nothing has changed, as arrange and setTab go through all tabs, so overrides
    // must bear repetition.
    selected ? select() : deSelect();
}

void TabItemBase::select() {
    if (selectionIndicator) tabDisplay->addChild(selectionIndicator);
}

void TabItemBase::deSelect() {
    if (selectionIndicator) selectionIndicator->removeFromParent();
}

void TabItemBase::cleanUp() {
    if (button) button->cleanUp();
    removeAllListeners();
}

void TabsView::push(const Ref<TabItemBase>& tab) {
    if (!tab) return;
    const bool isFirst = _selectedTabId.empty();
    // Set before insertion, so that arrange already marks the tab; setTab announces it afterwards,
    // when it can be found.
    if (isFirst) _selectedTabId = tab->id;
    insertAt(tab, _tabs.size());
    if (isFirst) setTab(_selectedTabId);
}

bool TabsView::insertAt(const Ref<TabItemBase>& tab, std::size_t index) {
    if (!tab) return false;
    _tabs.insert(_tabs.begin() + static_cast<std::ptrdiff_t>(std::min(index, _tabs.size())), tab);
    addChild(tab->tabDisplay);
    tab->addListener(TabItemBase::TAB_CLICK, this, &TabsView::onTabClick);
    arrange();
    return true;
}

Ref<TabItemBase> TabsView::removeAt(std::size_t index) {
    if (index >= _tabs.size()) return nullptr;
    auto tab = _tabs[index];
    // The tab is not cleaned up, because it goes on to the caller. The chosen id is left alone
    // too.
    _tabs.erase(_tabs.begin() + static_cast<std::ptrdiff_t>(index));
    tab->removeListeners(this);
    tab->tabDisplay->removeFromParent();
    tab->tabDisplay->flashContent()->removeFromParent();
    arrange();
    return tab;
}

void TabsView::arrange() {
    for (std::size_t i = 0; i < _tabs.size(); ++i) {
        _tabs[i]->setSelected(_tabs[i]->id == _selectedTabId);
        // With three columns, tab 4 stands in column 1 of row 1. The constructor keeps the columns
        // at one or more, so the division holds.
        auto column = static_cast<double>(i % _columns), row = static_cast<double>(i / _columns);
        _tabs[i]->tabDisplay->setPosition(_start.x + column * _offsets.x, _start.y + row * _offsets.y);
    }
}

void TabsView::onTabClick(Event& event) {
    // Only its channel tells a tab from another of the same id.
    auto pressed = std::ranges::find(_tabs, event.currentTarget(), [](auto& tab) -> Object* { return tab.get(); });
    if (pressed != _tabs.end()) setTab(std::string((*pressed)->id));
}

void TabsView::setTab(const std::string& id) {
    // An unknown id falls back to the first tab. Without tabs the id is kept as given, and arrange
    // marks a tab that later comes with it.
    _selectedTabId = _tabs.empty() || getTab(id) ? id : _tabs[0]->id;
    for (auto& tab : _tabs) tab->setSelected(tab->id == _selectedTabId);
    dispatchNativeEvent<TabsComponentEvent>(TabsComponentEvent::TAB_SELECT, _selectedTabId);
}

Ref<TabItemBase> TabsView::getTab(std::string_view id) const {
    auto found = std::ranges::find(_tabs, id, &TabItemBase::id);
    return found == _tabs.end() ? nullptr : *found;
}

void TabsView::showTabContent() {
    auto tab = getTab(_selectedTabId);
    if (!tab) return;
    if (_content) _content->cleanUp();
    _content = tab->getView();
    if (_content) addChild(_content);
}

void TabsView::cleanUp() {
    for (auto& tab : std::exchange(_tabs, {})) {
        tab->removeListeners(this);
        tab->cleanUp();
    }
    _content = nullptr;
    VistrelFlashSprite::cleanUp();
}

void TabsViewMediator::onSelect() {
    dispatch<TabsComponentEvent>(TabsComponentEvent::TAB_SELECT, view().selectedTabId());
    view().showTabContent();
}

} // namespace zumo
