#pragma once

#include "runtime/mvc/MediatorMap.h"
#include "runtime/vector/Art.h"
#include "slots/friends/BuddyEvents.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Popup.h"

// The screens for friends: profiles, inbox, gifts, invitations. They share one popup, which keeps them as a stack:
// screens push others on top of themselves, and whatever closes the last one closes the popup.
//
// To add a screen:
//
//  1. Draw it: a file in content/timeline/buddy/. All files there are one drawing, so what <defs> of any of them hold
//     (rows of lists, sliders, tabs) is there for all; frame.svg has most of it. The screen is a group of the top
//     level. "close_btn" works by itself, and so do tabs: "tab1", "tab2" ... with their sections "sect1", "sect2" ...
//  2. Write its mediator, which is all the code that a screen has: BSContainerMediator.h shows one.
//  3. Name it in the table of BSMediatorsMap.cpp.
//
// Lists are a BuddySpriteList, messages are in GenericPlaques.h. What can be asked of the server, and what answers, is
// the table on top of friends/BuddyEvents.h.

namespace zumo {

class BuddyPopup;
struct BSContainer;

/// One screen on the stack. Brings its mediator.
class BSContainerView : public VistrelFlashSprite {
public:
    BSContainerView(BuddyPopup& popup, const BSContainer& kind, Ref<BuddyPopupParamVO> data, Ref<vec::Clip> art);

    BuddyPopup& popup;
    const BSContainer& kind;
    const Ref<BuddyPopupParamVO> data; ///< what it was pushed with
    const Ref<vec::Clip> container;    ///< its art
    /// Said on its own channel when the player goes away from it by himself, and not when somebody closes the popup.
    static constexpr EventType LEAVE{"BSContainerView.leave"};
    /// The back key was pressed over it, and closes it unless somebody says preventDefault().
    static constexpr EventType BACK{"BSContainerView.back"};
};

/// The popup of all screens for friends. Opened by a BuddyPopupEvent.
class BuddyPopup final : public PopupOf<BuddyPopupParamVO> {
public:
    BuddyPopup() { id = "buddy"; }

    /// Shows the screen that it was asked for.
    void initModels(Ref<vec::Art> art, const Ref<vec::Clip>& inactive);

    /// Puts a screen on top. False when there is none of this type.
    bool initViewContainer(const Ref<BuddyPopupParamVO>& data);
    /// Takes the one on top away; with the last one the popup closes.
    void closeContainer();
    /// The same, but the popup stays for what is pushed next.
    void removeContainerAtTop();
    /// Ends all of it, as the player wants it.
    void closePopup();
    /// While a question is on its way, nothing in the popup takes taps.
    void enableContainer(bool enabled);

    const std::vector<Ref<BSContainerView>>& bsContainerList() const { return _containers; }
    void interrupt() override;
    void cleanUp() override;

private:
    void arrange();

    std::vector<Ref<BSContainerView>> _containers; ///< the lowest first
    Ref<vec::Art> _art;
    Ref<vec::Clip> _inactive; ///< above all of them
};

/// The drawing of all screens. Kept, because reading it takes longer than a frame.
class BuddyArt final : public Object {
public:
    Ref<vec::Art> screens;
};

class BuddyPopupMediator final : public SlotsPopupMediator<BuddyPopup> {
    void open() override;
    void onLoaded(const AssetContent& content);
    void onArt() override { view().initModels(drawn->screens, Ref(&art())); }

    Inject<BuddyArt> drawn;
    Inject<ConfigManager> config;
};

} // namespace zumo
