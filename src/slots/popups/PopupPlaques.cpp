/*
 * Shows a named dialog and turns a press into its answer. open() takes the art by the plaque's
 * type, or the generic popup when there is none, and starts the timer and the loading of the icon.
 * onArt() then fills in the texts and binds the buttons, whose presses all end in press(). A
 * dialog can also end by its timer or by an interruption.
 */
#include "slots/popups/PopupPlaques.h"

#include "runtime/display/Texture.h"
#include "runtime/vector/Shape.h"
#include "slots/core/FacebookEvent.h"
#include "slots/promotions/SalesAndMessagesEvent.h"

namespace zumo {

PopupPlaquesView::PopupPlaquesView(const Ref<PlaqueParamVO>& plaque) : PopupOf(plaque) {
    id = plaque->type;
    isBlockable = plaque->isBlockable;
    isInterruptable = plaque->isInterruptable;
}

// With 5 seconds and no callback the dialog stays and runs out by its timer; with 0 seconds, or
// with somebody waiting for the answer, it closes now.
void PopupPlaquesView::interrupt() {
    if (param().closed || param().seconds == 0) close("INTERRUPT");
}

void PopupPlaquesMediator::open() {
    auto& plaque = view().param();
    auto art = plaques->getPlaqueByName(plaque.type);
    useArt(art ? art : builtinArt->create(BuiltinArt::GENERIC_POPUP));
    if (plaque.seconds > 0) {
        _left = plaque.seconds * 1000;
        registerToTimer();
    }
    // Asked for after the art is set, because showIcon() looks for its placeholder there.
    if (!plaque.iconAssetId.empty())
        dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, plaque.iconAssetId,
                                 AssetLoaded(this, &PopupPlaquesMediator::showIcon));
}

void PopupPlaquesMediator::onArt() {
    auto& plaque = view().param();
    for (auto& [name, value] : plaque.data().members()) write(name, text(value));
    for (auto& name : plaque.hidden)
        if (auto* part = art().find(name)) part->setVisible(false);
    // In a publisher's host the top bar has no bonus to look forward to.
    if (auto* bonus = art().find("timed_bonus")) bonus->setVisible(!player->host.showsPlayer);
    if (auto* close = art().find("close_btn")) close->setVisible(plaque.showClose);
    offerSharing();
    // Names decide what is a button: "buy_btn", "btn_1" and "share_mc" close the dialog, while
    // "share_check" fits no pattern and can be ticked without closing it.
    art().forEachBelow([this](vec::DisplayObject& part) {
        auto& name = part.name();
        if (name.ends_with("_btn") || name.starts_with("btn_") || name == "share_mc")
            listeners().listen(part, vec::MouseEvent::CLICK, [this, name](Event&) { press(name); });
    });
}

/// Who may tell his friends has a box to tick.
void PopupPlaquesMediator::offerSharing() {
    // Comes before the search for the box: in art without one, a player who may share does so on
    // any press that is not a refusal.
    setSharing(player->canShare());
    auto* box = art().find<vec::Clip>("share_check");
    if (!box) return;
    box->setVisible(_shares);
    box->setButtonMode(true);
    bind("share_check", [this] { setSharing(!_shares); });
}

/// The button says what it will do.
void PopupPlaquesMediator::setSharing(bool shares) {
    // The two clips count their frames in opposite order: sharing is frame 1 of the box but frame
    // 2 of the action.
    _shares = shares;
    if (auto* box = art().find<vec::Clip>("share_check")) box->gotoAndStop(shares ? 1 : 2);
    if (auto* action = art().find<vec::Clip>("action_mc")) action->gotoAndStop(shares ? 2 : 1);
}

void PopupPlaquesMediator::press(const std::string& name) {
    // A reference of its own, since the record is still read after the view has been closed.
    const Ref<PlaqueParamVO> plaque(&view().param());
    view().close(name);
    if (name == "close_btn" || name == "back_btn") return;
    if (plaque->type == "purchase_error")
        dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "PURCHASE_FAILURE", true);
    if (!_shares) return;
    auto story = make<ShareVO>();
    story->roomId = plaque->roomId;
    if (plaque->type == "level_up") dispatch<FacebookEvent>(FacebookEvent::POST_FEED_LEVEL_UP_REQUEST, story);
    if (plaque->type == "room_unlock") dispatch<FacebookEvent>(FacebookEvent::POST_FEED_UNLOCK_LEVEL_REQUEST, story);
}

void PopupPlaquesMediator::showIcon(const AssetContent& content) {
    auto* place = art().find<vec::Sprite>("iconPlaceHolder");
    auto picture = content.as<Texture>();
    if (!place || !picture) return;
    auto icon = place->add<vec::Image>(picture);
    // It is painted for the lobby of this screen, the dialog for all screens alike.
    constexpr double height = 230;
    // A picture 460 high is scaled by 0.5 and one 115 high by 2, so both end up equally tall.
    icon->setScale(height / icon->height());
    icon->setPosition(-icon->width() / 2, -icon->height() / 2);
}

void PopupPlaquesMediator::timerListener(GameLoopEvent& event) {
    _left -= event.passedTime;
    // Goes past press(), so running out of time never posts a story.
    if (_left <= 0) view().close();
}

} // namespace zumo
