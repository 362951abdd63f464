#pragma once

#include "runtime/vector/Clip.h"
#include "runtime/vector/Stage.h"
#include "slots/core/Assets.h"
#include "slots/core/PopupRequests.h"
#include "slots/core/SlotsActor.h"
#include "slots/shell/Layout.h"
#include "slots/shell/ViewPort.h"
#include "slots/toolkit/MovieclipButton.h"
#include "slots/toolkit/VistrelFlashSprite.h"

#include <stdexcept>

namespace zumo {

class SlotsPopup;

/// Said on a popup's own channel when it ends. Whoever shows popups cleans it up.
class PopupClosedEvent final : public PopupEvent {
public:
    PopupClosedEvent(EventType type, SlotsPopup& popup) : PopupEvent(type), popup(&popup) {}
    const Ref<SlotsPopup> popup;
};

/// The base of all popups. Waits in the queue for its turn and appears when its art is there as well. It ends with
/// close(), and in no other way.
///
/// A popup of one's own is two classes, and a line that maps the one to the other:
///
///     class StorePopup final : public PopupOf<StoreParamVO> {};
///
///     class StorePopupMediator final : public SlotsPopupMediator<StorePopup> {
///         void open() override { loadArt(_config->getParam("store_swf"), "store"); }
///         void onArt() override {
///             write("price_tf", view().param().price);
///             bind("buy_btn", &StorePopupMediator::buy);
///         }
///         void buy() { view().close("buy"); }
///     };
class SlotsPopup : public VistrelFlashSprite {
public:
    using Param = PopupParamVO;
    /// Said on its own channel each time it appears.
    static constexpr EventType APPEAR{"SlotsPopup.appear"};

    explicit SlotsPopup(Ref<PopupParamVO> param = {}) : _param(std::move(param)) {}

    const Ref<PopupParamVO>& param() const { return _param; }
    /// Before it is shown.
    void setParam(Ref<PopupParamVO> param) { _param = std::move(param); }

    std::string id;              ///< to close it by
    bool isBlockable = false;    ///< waits while popups are blocked
    bool isInterruptable = true; ///< the back key may close it
    bool isOverAnother = false;  ///< or over a game: which is then darkened, so that the two do not read as one

    /// The queue has put it on the screen.
    void setContainerReady() { _containerReady = true; }
    /// Appears if both its place and its art are ready.
    void show();
    /// Ends it, shown or waiting, and tells the answer to whoever asked for it. Only the first call counts.
    void close(const std::string& answer = {});
    bool closed() const { return _closed; }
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
    Ref<vec::DisplayObject> _nativeShade; ///< keeps clicks from what lies below
    double _displayWidth = 0, _displayHeight = 0;
    bool _shadowVisible = true;
    bool _assetsReady = false;
    bool _containerReady = false;
    bool _closed = false;
};

/// A popup that is shown a record of its own.
template<class P>
class PopupOf : public SlotsPopup {
public:
    using Param = P;
    using SlotsPopup::SlotsPopup;

    P& param() const {
        if (auto* own = dynamic_cast<P*>(SlotsPopup::param().get())) return *own;
        throw std::logic_error(fmt::format("{} was not given its {}", className(*this), classOf<P>().name()));
    }
};

/// What the mediators of all popups do alike.
class PopupMediator : public SlotsMediatorBase {
public:
    /// Whatever fails here closes the popup: nobody could see it, and all others would wait behind it.
    void onRegister() final;

protected:
    /// The popup is on the screen, still unseen: see to its art.
    virtual void open() {}
    /// The art is there: fill it. The player sees it next.
    virtual void onArt() {}

    /// Fetches timeline art, or the part of it that has this name. When it cannot be had, the player hears so and the
    /// popup closes.
    void loadArt(const std::string& assetId, std::string part = {});
    /// For art that is at hand.
    void useArt(const Ref<vec::Clip>& art);
    vec::Clip& art() const { return *_art; }

    // What the art does not have, is passed over.
    /// Into a text field, or on a button.
    void write(std::string_view name, const std::string& text) const { writeOn(*_art, name, text); }
    template<class C>
    void bind(std::string_view button, void (C::*pressed)()) {
        if (auto* found = _art->find(button)) listeners().listen(*found, vec::MouseEvent::CLICK, pressed);
    }
    void bind(std::string_view button, const std::function<void()>& pressed);

    /// The art goes on the screen.
    virtual void popupAppearListener() { viewPort->flashDisplaysContainer->addChild(popup().flashContent()); }
    /// The popup ends: what follows from that.
    virtual void popupCloseListener() {}

    Inject<ViewPort> viewPort;

private:
    SlotsPopup& popup() const { return static_cast<SlotsPopup&>(viewObject()); }
    void fail();

    Ref<vec::Clip> _art;
};

/// `V` is a SlotsPopup.
template<class V>
using SlotsPopupMediator = MediatorOf<V, PopupMediator>;

} // namespace zumo
