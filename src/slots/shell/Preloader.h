#pragma once

#include "slots/core/ScreenEvents.h"
#include "slots/shell/BuiltinArt.h"
#include "slots/shell/ViewPort.h"
#include "slots/toolkit/MovieclipButton.h"
#include "slots/toolkit/VistrelFlashSprite.h"

#include <map>

namespace zumo {

/// The first screen of every start: covers the display while the game comes up, offers the logins, and says why the
/// game cannot start. It decides nothing itself.
class PreloaderView final : public VistrelFlashSprite {
public:
    enum class State { loadingAnimation, loadingBar, loginButtons, mergePrompt, messageBox };

    /// Puts the art below everything else of the classic tree.
    void init(vec::Sprite& nativeStage, Ref<vec::Clip> art);
    void show(State state);
    State state() const { return _state; }
    /// `action` runs when the box's button is pressed.
    void updateMessageBox(std::function<void()> action, const std::string& title, const std::string& body,
                          const std::string& label);
    void cleanUp() override;

private:
    /// A click shows the next state, then runs the action.
    void bindButton(std::string_view name, State then, std::function<void()> action);
    Ref<vec::Clip> _display;
    std::map<std::string_view, Ref<MovieclipButton>> _buttons; ///< by the names in the art
    State _state = State::loadingAnimation;
};

class PreloaderMediator final : public SlotsMediator<PreloaderView> {
public:
    void onRegister() override;

private:
    void onShow(PreloaderEvent& event);
    void onMessageBox(PreloaderEvent& event);
    void onMergePrompt(MergePromptEvent& event);
    void onComplete() { viewPort->hidePreloader(); }
    void onLogin(PreloaderEvent& event) { dispatch(event); }
    void onMergeOkay() { _mergeAnswered(true); }
    void onMergeCancel() { _mergeAnswered(false); }

    Callback<bool> _mergeAnswered;
    Inject<ViewPort> viewPort;
    Inject<BuiltinArt> builtinArt;
    Inject<GameFolders> folders;
};

} // namespace zumo
