/*
 * Runs the first screen: loading, login, the question about merging, and messages. One piece of
 * art holds all the parts, and a state decides which of them are visible. Buttons switch the state
 * and send an event on the view's own channel, where the mediator listens; requests from the
 * application reach the mediator, which sets the state in turn. The art must be in place before
 * states or texts can show, and after cleanUp() such calls do nothing.
 */
#include "slots/shell/Preloader.h"

#include "runtime/vector/TextField.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/shell/Backdrop.h"
#include "slots/shell/SlotViewConfig.h"

namespace zumo {

namespace {
/// The parts of the art and the state that each is seen in.
constexpr std::pair<std::string_view, PreloaderView::State> parts[] = {
    {"loader_anim", PreloaderView::State::loadingAnimation}, {"loading_text", PreloaderView::State::loadingBar},
    {"fb_button", PreloaderView::State::loginButtons},       {"guest_button", PreloaderView::State::loginButtons},
    {"merge_prompt", PreloaderView::State::mergePrompt},     {"connect_mc", PreloaderView::State::messageBox},
};
} // namespace

void PreloaderView::init(vec::Sprite& nativeStage, Ref<vec::Clip> art) {
    _display = std::move(art);
    // These parts are in no state of the table above, so nothing would hide them later.
    for (std::string_view unused : {"fb_prompt", "connect_btn", "close_btn", "fb_login_promo"})
        if (auto* part = _display->find(unused)) part->setVisible(false);
    nativeStage.addChildAt(_display, 0);

    // Each button names the state that follows its press, so the player sees a reaction at once
    // and cannot press the same button twice while the request runs.
    bindButton("fb_button", State::loadingAnimation,
               [this] { dispatchNativeEvent<PreloaderEvent>(PreloaderEvent::FACEBOOK_LOGIN); });
    bindButton("guest_button", State::loadingBar,
               [this] { dispatchNativeEvent<PreloaderEvent>(PreloaderEvent::GUEST_LOGIN); });
    bindButton("okay_btn", State::loadingBar,
               [this] { dispatchNativeEvent<PreloaderEvent>(PreloaderEvent::FACEBOOK_MERGE_OKAY); });
    bindButton("cancel_btn", State::loadingBar,
               [this] { dispatchNativeEvent<PreloaderEvent>(PreloaderEvent::FACEBOOK_MERGE_CANCEL); });
    // Login buttons stay hidden until they are asked for.
    show(State::loadingAnimation);
}

void PreloaderView::bindButton(std::string_view name, State then, std::function<void()> action) {
    // Art without this clip is accepted, and the button is then simply not there. Binding a name
    // again replaces the earlier button and its action, which the message box relies on.
    Ref<vec::Clip> clip(_display->find<vec::Clip>(name));
    if (!clip) return;
    _buttons[name] = make<MovieclipButton>(clip, [this, then, action = std::move(action)] {
        // The state changes before the action runs. If the action leads to another state at once,
        // that one stays; in the other order it would be overwritten.
        show(then);
        action();
    });
}

void PreloaderView::show(State state) {
    if (!_display) return;
    _state = state;
    // Each part belongs to one state, so showing a state hides the parts of all others. In
    // loadingBar, for example, loading_text is visible and loader_anim is not. Parts that the art
    // lacks are passed over.
    for (auto& [name, seenIn] : parts)
        if (auto* part = _display->find(name)) part->setVisible(seenIn == state);
    // What is asked or told stands in its place.
    bool covered = state == State::messageBox || state == State::mergePrompt;
    if (auto* logo = _display->find("logo")) logo->setVisible(!covered);
}

void PreloaderView::updateMessageBox(std::function<void()> action, const std::string& title, const std::string& body,
                                     const std::string& label) {
    if (!_display) return;
    std::string capitals = label;
    // Works byte by byte, so "Reconnect" becomes "RECONNECT". The parameter is unsigned because
    // toupper() is undefined for negative values, which a plain char can hold.
    std::ranges::transform(capitals, capitals.begin(), [](unsigned char c) { return std::toupper(c); });
    for (auto& [name, text] : {std::pair{"title_tf", &title}, {"body_tf", &body}})
        if (auto* field = _display->find<vec::TextField>(name)) field->setText(*text);
    // Bound anew for each message, since the same button restarts the game for one and opens the
    // store for another.
    bindButton("reconnect_btn", State::loadingAnimation, std::move(action));
    // The entry is empty when the art has no such button.
    if (auto& button = _buttons["reconnect_btn"]) button->setMessage(capitals);
}

void PreloaderView::cleanUp() {
    // The buttons go first, as they hold clips of the art that is cleaned up next.
    _buttons.clear();
    // The member is emptied before the art is cleaned up, so a call of show() from there finds
    // nothing to touch.
    if (auto display = std::exchange(_display, nullptr)) display->cleanUp();
    VistrelFlashSprite::cleanUp();
}

void PreloaderMediator::onRegister() {
    // The art covers the board. What is to be seen beyond it is painted in the picture before it.
    if (const auto screen = SlotViewConfig::screen(); screen.x < 0 || screen.y < 0)
        if (auto beyond = Backdrop::read(folders->application, "builtin/preloader.jpg")) view().addChild(beyond);
    view().init(viewPort->nativeStage(), builtinArt->create(BuiltinArt::PRELOADER));
    // All listeners are in place before LOADED is sent below, because the answer may be a request
    // to show something right away.
    listenToView(PreloaderEvent::GUEST_LOGIN, &PreloaderMediator::onLogin);
    listenToView(PreloaderEvent::FACEBOOK_LOGIN, &PreloaderMediator::onLogin);
    listenToView(PreloaderEvent::FACEBOOK_MERGE_OKAY, &PreloaderMediator::onMergeOkay);
    listenToView(PreloaderEvent::FACEBOOK_MERGE_CANCEL, &PreloaderMediator::onMergeCancel);
    for (EventType type :
         {PreloaderEvent::SHOW_LOADING_ANIMATION, PreloaderEvent::SHOW_LOADING_BAR, PreloaderEvent::SHOW_LOGIN_BUTTONS})
        listen(type, &PreloaderMediator::onShow);
    listen(PreloaderEvent::SHOW_MESSAGE_BOX, &PreloaderMediator::onMessageBox);
    listen(PreloaderEvent::SHOW_MERGE_PROMPT, &PreloaderMediator::onMergePrompt);
    listen(PreloaderEvent::COMPLETE, &PreloaderMediator::onComplete);
    dispatch<PreloaderEvent>(PreloaderEvent::LOADED);
    // From now on this screen covers the display, not the splash picture.
    dispatch<ApplicationEvent>(ApplicationEvent::REMOVE_SPLASH_SCREEN);
}

void PreloaderMediator::onShow(PreloaderEvent& event) {
    using State = PreloaderView::State;
    // Whatever is neither of the first two types counts as a request for the login buttons, so an
    // event added to the list in onRegister() needs its own case here.
    view().show(event.type() == PreloaderEvent::SHOW_LOADING_ANIMATION ? State::loadingAnimation
                : event.type() == PreloaderEvent::SHOW_LOADING_BAR     ? State::loadingBar
                                                                       : State::loginButtons);
}

void PreloaderMediator::onMessageBox(PreloaderEvent& event) {
    view().show(PreloaderView::State::messageBox);
    auto reconnect = [this] { dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED); };
    auto update = [this] { dispatch<ApplicationEvent>(ApplicationEvent::REDIRECT_TO_STORE); };
    const Value& box = event.data();
    // The first flag that is set wins: with no_internet and app_update both set, the player reads
    // about the connection. Only that case has its words here, the others bring theirs in the
    // event.
    if (truthy(box["no_internet"]))
        view().updateMessageBox(reconnect, "Unable to connect!", "Please check your internet connection!", "Reconnect");
    else if (truthy(box["app_maintenance"]))
        view().updateMessageBox(reconnect, text(box["title_text"]), text(box["body_text"]), text(box["button_text"]));
    else if (truthy(box["app_update"]))
        view().updateMessageBox(update, text(box["title_text"]), text(box["body_text"]), text(box["button_text"]));
}

void PreloaderMediator::onMergePrompt(MergePromptEvent& event) {
    // An event without a callback leaves the one from an earlier prompt in force.
    if (event.answered) _mergeAnswered = event.answered;
    view().show(PreloaderView::State::mergePrompt);
}

} // namespace zumo
