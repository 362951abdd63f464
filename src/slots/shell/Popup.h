#pragma once

#include "slots/core/PopupRequests.h"
#include "slots/core/SlotsActor.h"
#include "slots/shell/SlotViewConfig.h"
#include "slots/shell/ViewPort.h"
#include "slots/toolkit/VistrelFlashSprite.h"

namespace zumo {

class SlotsPopup;

/// Said on a popup's own channel when it has closed. Whoever shows popups cleans it up.
class PopupClosedEvent final : public PopupEvent {
public:
    PopupClosedEvent(EventType type, SlotsPopup& popup) : PopupEvent(type), popup(&popup) {}
    const Ref<SlotsPopup> popup;
};

/// The base of all dialogs. Waits in the queue of popups for its turn, appears when its art is there as well, and
/// closes itself; the queue then cleans it up.
class SlotsPopup : public VistrelFlashSprite {
public:
    /// Said on its own channel each time it appears.
    static constexpr EventType APPEAR{"SlotsPopup.appear"};

    explicit SlotsPopup(Ref<PopupParamVO> param = {}) : _param(std::move(param)) {}

    const Ref<PopupParamVO>& param() const { return _param; }
    /// Before it is shown.
    void setParam(Ref<PopupParamVO> param) { _param = std::move(param); }

    std::string id;              ///< to close it by
    bool isBlockable = false;    ///< waits while popups are blocked
    bool isInterruptable = true; ///< the back key may close it

    /// The queue has put it on the screen.
    void setContainerReady() { _containerReady = true; }
    /// Appears if both its place and its art are ready.
    void show();
    void close();
    /// The back key was pressed over it.
    virtual void interrupt() { close(); }

    /// Puts its art in, and appears if it is its turn.
    virtual void addView(const Ref<vec::DisplayObject>& art);
    /// For a popup whose art came another way.
    void setAssetsReady();

    /// The size it is laid out for; builds the shade around it.
    void init(double width, double height);
    double displayWidth() const { return _displayWidth; }
    double displayHeight() const { return _displayHeight; }
    void setShadowVisible(bool visible);

    void cleanUp() override;

protected:
    virtual void onAppear();

private:
    Ref<PopupParamVO> _param;
    Ref<Quad> _shade;
    Ref<vec::DisplayObject> _nativeShade; ///< unseen; keeps clicks from what lies below
    double _displayWidth = 0, _displayHeight = 0;
    bool _shadowVisible = true;
    bool _assetsReady = false;
    bool _containerReady = false;
};

/// Loads a popup's art, fills it and hears its buttons. `V` is a SlotsPopup.
template<class V>
class SlotsPopupMediator : public SlotsMediator<V> {
public:
    void onRegister() override {
        auto size = SlotViewConfig::point(SlotViewConfigGlobalKeys::SLOTS_POPUP_MEDIATOR);
        this->view().init(size.x, size.y);
        this->listenToView(SlotsPopup::APPEAR, &SlotsPopupMediator::popupAppearListener);
        // Before the queue cleans the popup up, and this mediator with it.
        this->listenToView(PopupEvent::POPUP_CLOSE, &SlotsPopupMediator::popupCloseListener, 1);
    }

protected:
    /// The art goes on the screen.
    virtual void popupAppearListener() { viewPort->flashDisplaysContainer->addChild(this->view().flashContent()); }
    /// The popup closes: what follows from that.
    virtual void popupCloseListener() {}

    Inject<ViewPort> viewPort;
};

} // namespace zumo
