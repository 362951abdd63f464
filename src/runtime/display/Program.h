#pragma once

#include "runtime/core/Loop.h"
#include "runtime/display/Overlay.h"
#include "runtime/display/Renderer.h"
#include "runtime/display/Stage.h"

struct SDL_Window;
union SDL_Event;

namespace zumo {

/// A key, or a text that was typed.
class KeyEvent final : public Event {
public:
    /// The back key of a phone; Escape on a desktop.
    static constexpr int BACK = 16777238;
    /// The key left of the 1, whatever is printed on it.
    static constexpr int BACKQUOTE = 192;
    /// Ctrl+A.
    static constexpr int SELECT_ALL = 16777239;

    KeyEvent(EventType type, int code, std::string text = "") : Event(type), code(code), text(std::move(text)) {}
    int code; ///< of SDL, except for those above
    std::string text;
};

/// Why the program was called, at its start or while it was running.
class InvokeEvent final : public Event {
public:
    InvokeEvent(EventType type, std::string reason, std::vector<std::string> arguments)
        : Event(type), reason(std::move(reason)), arguments(std::move(arguments)) {}
    std::string reason;
    std::vector<std::string> arguments;
};

/// The window, the loop of frames, and what a phone tells its programs: activate and deactivate, keys, invocations.
///
/// There are two ways to drive it. run() shows frames until quit() is called. A test makes a Program with `offscreen`
/// set, moves time by hand, presses and looks:
///
///     Program program({.offscreen = true});
///     ...
///     program.click({640, 620});
///     program.advance(2);
///     program.savePicture("lobby.png");
class Program final : public EventDispatcher {
public:
    /// The window is seen again, or no longer; losing the keyboard alone is neither. In between, the frame clock stands
    /// still and nothing is drawn.
    static constexpr EventType ACTIVATE{"activate"};
    static constexpr EventType DEACTIVATE{"deactivate"};
    /// An InvokeEvent. The one that started the program is sent as soon as somebody listens.
    static constexpr EventType INVOKE{"invoke"};
    static constexpr EventType KEY_DOWN{"keyDown"};
    static constexpr EventType KEY_UP{"keyUp"};
    static constexpr EventType TEXT{"text"};
    /// The window has a new size; the stage has been fitted into it.
    static constexpr EventType RESIZE{"resize"};
    /// The window is about to close. preventDefault() keeps it open.
    static constexpr EventType EXITING{"exiting"};

    struct Options {
        std::string title = "Slots Zumo";
        int width = 1280;
        int height = 800;
        bool fullScreen = false;
        /// Smaller, in the same shape, where the free part of the screen has no room for all of it.
        bool fitsScreen = false;
        /// No window and no screen: pictures are drawn all the same.
        bool offscreen = false;
        std::vector<std::string> arguments = {};
    };

    /// Throws std::runtime_error when there is no OpenGL ES 3.
    explicit Program(Options options);
    ~Program() override;

    Loop& loop() { return *_loop; }
    /// The GPU tree, below everything else.
    Stage& stage() { return *_stage; }
    /// Shows another display tree above the stage and above the overlays that are there. Remove it before it dies.
    void addOverlay(Overlay* overlay) { _overlays.push_back(overlay); }
    void removeOverlay(Overlay* overlay);
    /// Only this overlay hears the pointer, as if another application lay over this one. Nothing lets all hear it
    /// again.
    void setPointerGrab(Overlay* overlay);

    /// The size of the layout in design units. It is scaled into the window as a whole and centred.
    void setDesignSize(int width, int height);
    /// Where the stage lies in the window, in pixels.
    const Rectangle& viewport() const { return _viewport; }
    /// Pixels for one design unit.
    double scale() const { return _scale; }
    int windowWidth() const { return _width; }
    int windowHeight() const { return _height; }

    double frameRate() const { return _frameRate; }
    void setFrameRate(double framesPerSecond) { _frameRate = std::clamp(framesPerSecond, 1.0, 1000.0); }

    /// Shows frames until quit(). Returns the status given there.
    int run();
    void quit(int status = 0);

    /// Lets time go by, frame by frame.
    void advance(double seconds);
    /// The same until something is so, while threads and servers get real time to answer. False when `seconds` of the
    /// program's time were not enough.
    bool advanceUntil(const std::function<bool()>& condition, double seconds = 30);

    /// The pointer, in design units of the stage.
    void press(Point at) { pointer(PointerEvent::Action::press, toPixels(at)); }
    void move(Point at) { pointer(PointerEvent::Action::move, toPixels(at)); }
    void release(Point at) { pointer(PointerEvent::Action::release, toPixels(at)); }
    void click(Point at);
    /// In the middle of what the object shows.
    void click(const DisplayObject& object) { click(object.boundsIn(*_stage).center()); }
    /// Presses and releases a key: KeyEvent::BACK, or a code of SDL.
    void key(int code);
    void type(const std::string& text);
    void activate(bool active);
    void invoke(std::string reason, std::vector<std::string> arguments);
    /// Brings the present frame to the window, as run() does.
    void show();
    /// What the window shows, drawn anew.
    Bitmap picture();
    void savePicture(const std::string& path) { writePng(picture(), path); }

protected:
    void onListenerAdded(EventType type) override;

private:
    void turn(double seconds);
    void frame(double seconds);
    void draw();
    void handle(const SDL_Event& event);
    void pointer(PointerEvent::Action action, Point pixels);
    bool isStray(PointerEvent::Action action, Point pixels, std::uint64_t now);
    void cancelTouch();
    Point toPixels(Point at) const { return at * _scale + Point{_viewport.x, _viewport.y}; }
    void keyChange(int code, bool down);
    Point fitScreen();
    void fitStage();
    void showCursor();
    template<class F>
    void eachOverlay(F call);

    Options _options;
    Ref<Loop> _loop = make<Loop>();
    Ref<Stage> _stage;
    std::vector<Overlay*> _overlays;
    Overlay* _grab = nullptr;
    PointerEvent _tap{}; ///< the last press that was heard
    bool _isStray = false;
    std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> _window;
    std::unique_ptr<void, void (*)(void*)> _context;
    std::unique_ptr<Renderer> _renderer;
    Batch _batch;
    Rectangle _viewport;
    double _scale = 1;
    int _width;
    int _height;
    double _frameRate = 60;
    double _sinceFrame = 0; ///< seconds
    bool _active = true;
    bool _quitting = false;
    bool _hand = false;
    bool _launchTold = false;
    int _status = 0;
};

} // namespace zumo
