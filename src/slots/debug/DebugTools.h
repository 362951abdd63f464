#pragma once

#include "runtime/vector/TextField.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/debug/InputRouter.h"
#include "slots/room/SlotRoom.h"
#include "slots/shell/Tabs.h"
#include "slots/shell/ViewPort.h"

#include <deque>
#include <mutex>

namespace zumo {

/// The latest lines of the log, also of those that standard error doesn't show.
class LogTail final : public Object {
public:
    LogTail();
    ~LogTail() override { log::removeSink(_sink); }
    std::string text() const;

private:
    mutable std::mutex _mutex; ///< any thread may have something to say
    std::deque<std::string> _lines;
    int _sink;
};

/// A dark panel that slides in over the whole game: pages of text, and a line to type into. A tab that is pressed again
/// brings its page up to date.
class DebugToolsView final : public VistrelSprite {
public:
    /// What is typed. On the own channel, as Data.
    static constexpr EventType TYPED{"DebugToolsView.typed"};

    /// The line lies in `overlay`, above everything else.
    explicit DebugToolsView(Ref<vec::Sprite> overlay) : _overlay(std::move(overlay)) {}
    void postConstruct() override;

    void addPage(const std::string& title, std::function<std::string()> text);
    void show();
    void hide();
    void cleanUp() override;

private:
    void addLine();
    void onFocus();
    void onFocusLost();

    double _away = 0; ///< where it is out of sight
    Ref<TabsView> _tabs;
    const Ref<vec::Sprite> _overlay;
    const Ref<vec::Sprite> _line = make<vec::Sprite>();
    Ref<vec::TextField> _input;
};

/// Opens the panel with the key that is left of the 1, and closes it again.
class DebugTools final : public SlotsActor, public IInputListener {
public:
    static constexpr int ACTIVATION_CHAR_KEY_CODE = KeyEvent::BACKQUOTE;

    void init();
    bool isActive() const { return _isActive; }
    bool handle_Input_KeyBoard(const KeyEvent& event) override;

private:
    void toggleActivation();
    /// How the game stands.
    std::string facts() const;

    bool _isActive = false;
    const Ref<LogTail> _log = make<LogTail>();
    Ref<DebugToolsView> _view;
    Inject<InputRouter> router;
    Inject<ViewPort> viewPort;
    Inject<ZumoGameEnvironment> environment;
    Inject<SlotsPlayer> player;
    Inject<SlotRoom> room;
};

} // namespace zumo
