/*
 * Carries what buddy screens share: closing, tabs, the wait for an answer and the way to further
 * screens. onRegister hooks up the exits, then the tabs, and last lets the derived screen fill
 * itself through initView. ask() keeps its question in _asked and locks the popup; the answer, or
 * a failure of that same question, empties _asked and unlocks it.
 */
#include "slots/buddy/BSContainerMediator.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/Plaque.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"

namespace zumo {

void BSContainerMediator::onRegister() {
    listeners().listen(view().nativeDispatcher(), BSContainerView::LEAVE, &BSContainerMediator::onLeave);
    listeners().listen(view().nativeDispatcher(), BSContainerView::BACK, &BSContainerMediator::onBack);
    listen(BSSetDataEvent::FAILED, &BSContainerMediator::onFailure);
    bind("close_btn", [this] { popup().closeContainer(); });
    // Whatever fails here, the player can close what there is of the screen.
    log::guarded(className(*this), [this] {
        // Has to come before initView, since it hides each section: a tab opened there with setTab
        // would vanish again.
        initTabs();
        initView();
    });
}

void BSContainerMediator::onAnswer() {
    // Only the first call after ask() unlocks. An answer that arrives while _asked is empty leaves
    // the lock alone.
    if (std::exchange(_asked, std::nullopt)) popup().enableContainer(true);
}

void BSContainerMediator::onFailure(BSSet<EventType>& event) {
    // The lock goes first, so that onFailed may ask anew without having its fresh question wiped
    // out here.
    if (_asked && *_asked == event.what) onAnswer();
    onFailed(event.what);
}

void BSContainerMediator::push(std::string_view type, const Ref<Friend>& player, std::vector<std::string> roomUsers) {
    push(make<BuddyPopupParamVO>(type, player, std::move(roomUsers)));
}

void BSContainerMediator::push(const Ref<BuddyPopupParamVO>& data) {
    if (popup().initViewContainer(data)) return;
    logError("there is no screen " + data->type);
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, PlaqueParamVO::message("Not Yet!", "This is not available right now."),
                          true);
}

void BSContainerMediator::bind(std::string_view button, const std::function<void()>& pressed) {
    auto* found = art().find(button);
    if (!found) return;
    listeners().listen(*found, vec::MouseEvent::CLICK, [this, pressed](Event&) {
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
        pressed();
    });
}

void BSContainerMediator::initTabs() {
    // Names count from 1, indexes from 0. The first gap ends the loop: with tab1, tab2 and tab4,
    // only the first two are bound.
    for (int i = 0; auto* tab = art().childNamed<vec::Clip>(fmt::format("tab{}", i + 1)); ++i) {
        tab->setButtonMode(true);
        tab->setMouseChildren(false);
        bind(tab->name(), [this, i] { setTab(i); });
        section(i).setVisible(false);
    }
}

void BSContainerMediator::setTab(int index) {
    _tab = index;
    // With three tabs, setTab(1) puts tab2 on frame 2 and shows sect2, while tab1 and tab3 go to
    // frame 1 and their sections hide.
    for (int i = 0; auto* tab = art().childNamed<vec::Clip>(fmt::format("tab{}", i + 1)); ++i) {
        tab->gotoAndStop(i == index ? 2 : 1);
        section(i).setVisible(i == index);
    }
    initSections(index);
}

vec::Sprite& BSContainerMediator::section(int index) const {
    if (auto* found = art().childNamed<vec::Sprite>(fmt::format("sect{}", index + 1))) return *found;
    throw std::logic_error(fmt::format("the art has no sect{}", index + 1));
}

Ref<BuddySpriteList> BSContainerMediator::makeList(vec::Sprite& section, BuddySpriteList::Rows rows) {
    return make<BuddySpriteList>(section, *pictures, *clock, std::move(rows));
}

void BSContainerMediator::track(const char* name, Value data) {
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, name, std::move(data));
}

} // namespace zumo
