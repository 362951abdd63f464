#pragma once

#include "slots/buddy/BuddyPopup.h"
#include "slots/buddy/BuddySpriteList.h"

namespace zumo {

/// A screen for friends: fills its art, hears its buttons, asks the server.
///
///     class BSSearchMediator final : public BSContainerMediator {
///         void initView() override {
///             bind("submit_btn", &BSSearchMediator::search);
///             listen(BSSetDataEvent::SEARCH_FRIEND_FEEDBACK, &BSSearchMediator::onFound);
///         }
///         void search() {
///             ask<BSGet<std::string>>(BSGetDataEvent::SEARCH_FRIEND, BSSetDataEvent::SEARCH_FRIEND_FEEDBACK,
///             read("code"));
///         }
///         void onFound(BSSet<Ref<Friend>>& event) {
///             if (event.what) push(BuddyPopupParamVO::OTHERS_PROFILE, event.what);
///         }
///     };
class BSContainerMediator : public SlotsMediatorBase {
public:
    void onRegister() final;

protected:
    /// The screen has come.
    virtual void initView() = 0;
    /// A tab was opened, from 0 on; also when it was open already.
    virtual void initSections(int) {}
    /// The player leaves the screen.
    virtual void onLeave() {}
    /// He presses the back key. Whoever has another use for it than to leave says preventDefault().
    virtual void onBack(Event&) {}
    /// A question, perhaps another screen's, has no answer. The player has been told.
    virtual void onFailed(EventType) {}

    BuddyPopup& popup() const { return view().popup; }
    const BuddyPopupParamVO& data() const { return *view().data; }
    /// Whether it lies over another screen of the popup.
    bool isCoveringAnother() const { return !(popup().bsContainerList().front() == &view()); }
    vec::Clip& art() const { return *view().container; }

    /// Asks the server. Nothing in the popup takes taps until `answer` comes, or until there will be none.
    template<class Question, class... What>
    void ask(EventType question, EventType answer, What&&... what) {
        _asked = question;
        popup().enableContainer(false);
        listen(answer, &BSContainerMediator::onAnswer, 1); // before the screen hears of it, and asks more
        dispatch<Question>(question, std::forward<What>(what)...);
    }

    // Other screens, on top of this one.
    void push(std::string_view type, const Ref<Friend>& player = {}, std::vector<std::string> roomUsers = {});
    /// A message: push(GenericPlaques::sendGiftSuccess(true, gift)).
    void push(const Ref<BuddyPopupParamVO>& data);

    // What the art does not have, is passed over.
    void write(std::string_view name, const std::string& text) const { writeOn(art(), name, text); }
    template<class C>
    void bind(std::string_view button, void (C::*pressed)()) {
        bind(button, [this, pressed] { (static_cast<C*>(this)->*pressed)(); });
    }
    void bind(std::string_view button, const std::function<void()>& pressed);
    /// Gray and deaf, or not.
    void enableBtn(std::string_view button, bool enabled) const { zumo::enableBtn(art(), button, enabled); }

    /// Opens a tab, as a tap on it does.
    void setTab(int index);
    int tab() const { return _tab; }
    /// The part of the art that belongs to a tab.
    vec::Sprite& section(int index) const;
    /// A list in it.
    Ref<BuddySpriteList> makeList(vec::Sprite& section, BuddySpriteList::Rows rows);

    void track(const char* name, Value data = {});

    Inject<SlotsPlayer> player;
    Inject<BuddyLoadAsset> pictures;
    Inject<Clock> clock;

private:
    BSContainerView& view() const { return static_cast<BSContainerView&>(viewObject()); }
    void onAnswer();
    void onFailure(BSSet<EventType>& event);
    void initTabs();

    std::optional<EventType> _asked;
    int _tab = -1;
};

} // namespace zumo
