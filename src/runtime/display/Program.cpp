/*
 * Owns the window and its OpenGL context and drives the stage and the overlays above it. run()
 * polls SDL events into handle(), turns the loop, and for each frame advances both kinds of tree,
 * draws them into one batch and swaps the window. advance() and advanceUntil() run frames without
 * showing them. fitStage() sets _scale and _viewport, on which both drawing and pointer positions
 * rest, so it must follow each change of the window or the design size.
 */
#include "runtime/display/Program.h"

#include "runtime/core/Errand.h"
#include "runtime/core/Log.h"

#include <SDL.h>

#include <chrono>
#include <stdexcept>

namespace zumo {

namespace {
// Keys go by what the layout makes of them, except the backquote key, which goes by its place on
// the keyboard, whatever character it bears there.
int keyCode(const SDL_Keysym& key) {
    if (key.sym == SDLK_ESCAPE || key.sym == SDLK_AC_BACK) return KeyEvent::BACK;
    if (key.sym == SDLK_a && key.mod & KMOD_CTRL) return KeyEvent::SELECT_ALL;
    return key.scancode == SDL_SCANCODE_GRAVE ? KeyEvent::BACKQUOTE : key.sym;
}
} // namespace

Program::Program(Options options)
    : _options(std::move(options)),
      _stage(make<Stage>(1280, 800)),
      _window(nullptr, SDL_DestroyWindow),
      _context(nullptr, SDL_GL_DeleteContext),
      _width(_options.width),
      _height(_options.height) {
    auto fail = [](const char* what) { throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError())); };
    // Must be set before the video subsystem starts. The hint also tells the check below that
    // offscreen was asked for; SDL_GetHint() sees the environment variable as well.
    if (_options.offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("no display");
    // Where there is no display SDL takes this by itself, and the game would play on unseen.
    if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && SDL_GetCurrentVideoDriver() == std::string_view("offscreen"))
        throw std::runtime_error("no display");
    // SDL reads these attributes when the window and the context are created, so they come first.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    // Never unloaded, like the display itself: drivers do not survive that well.
    if (SDL_GL_LoadLibrary(nullptr) != 0) fail("no OpenGL");
    auto flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                 (_options.fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    // A statement of its own, because fitScreen() may shrink _width and _height, which the call
    // below reads.
    const auto place = _options.fitsScreen ? fitScreen() : Point{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED};
    _window.reset(SDL_CreateWindow(_options.title.c_str(), int(place.x), int(place.y), _width, _height,
                                   static_cast<std::uint32_t>(flags)));
    if (!_window) fail("no window");
    _context.reset(SDL_GL_CreateContext(_window.get()));
    if (!_context) fail("no OpenGL ES 3");
    SDL_GL_SetSwapInterval(1);
    // Creating the context has made it current, so the renderer can be built now. fitStage() then
    // replaces the wanted window size in _width and _height by the real size in pixels.
    _renderer = std::make_unique<Renderer>();
    fitStage();
}

Program::~Program() = default;

void Program::setDesignSize(int width, int height) {
    _stage->setStageSize(width, height);
    fitStage();
}

/// Makes the window as small as the free part of the screen wants it, and tells where it stands then.
Point Program::fitScreen() {
    // The window's own borders are known only when it is there, and desktops may refuse to change its size by then.
    constexpr int borders = 12, title = 48;
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) == 0) {
        room.w -= borders, room.h -= title;
        // With 1000 x 600 free, a window of 2000 x 800 has the ratios 0.5 and 0.75; the smaller
        // one makes it 1000 x 400, centred in the room. A window that fits already is not
        // enlarged.
        if (const double part = std::min(double(room.w) / _width, double(room.h) / _height); part > 0 && part < 1) {
            _width = int(_width * part), _height = int(_height * part);
            return {room.x + (room.w - _width) / 2.0, room.y + (room.h - _height) / 2.0};
        }
    }
    return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED};
}

void Program::fitStage() {
    SDL_GL_GetDrawableSize(_window.get(), &_width, &_height);
    double width = _stage->stageWidth(), height = _stage->stageHeight();
    // The smaller ratio keeps the whole stage visible. A stage of 1280 x 800 in 2560 x 1800 pixels
    // gets scale 2 and a margin of 100 above and below. Margins are cut to whole pixels.
    _scale = std::min(_width / width, _height / height);
    _viewport = {double(int(_width - width * _scale) >> 1), double(int(_height - height * _scale) >> 1), width * _scale,
                 height * _scale};
}

void Program::removeOverlay(Overlay* overlay) {
    // Also from a call to an overlay: only the place is emptied here.
    std::ranges::replace(_overlays, overlay, nullptr);
}

template<class F>
void Program::eachOverlay(F call) {
    // A call may add to the list or empty a place in it, so this goes by index, asks for the size
    // each round and skips empty places.
    for (std::size_t i = 0; i < _overlays.size(); ++i)
        if (_overlays[i]) log::guarded("Program", [&] { call(*_overlays[i]); });
}

void Program::turn(double seconds) {
    _loop->turn(seconds);
    // Turns between frames add up here, so the trees get the full time: turns of 4 and 6 ms and
    // then frame(0.007) advance them by 17 ms.
    _sinceFrame += seconds;
}

void Program::frame(double seconds) {
    Turn whole;
    turn(seconds);
    // Emptied before the test of _active, so time spent in the background is dropped instead of
    // reaching the trees in one leap on return.
    double passed = std::exchange(_sinceFrame, 0);
    if (!_active) return;
    _stage->advance(passed);
    eachOverlay([&](Overlay& overlay) { overlay.advance(passed); });
    // Erasing during the pass would shift the places and make eachOverlay() miss a neighbour.
    std::erase(_overlays, nullptr);
}

void Program::draw() {
    Turn turn;
    _batch.begin(_width, _height);
    Matrix toScreen{_scale, 0, 0, _scale, _viewport.x, _viewport.y};
    // Keeps the stage out of the margins. Overlays drop this clip and may draw over the whole
    // window.
    _batch.pushClip(toScreen, {0, 0, _stage->stageWidth(), _stage->stageHeight()});
    if (_stage->visible()) log::guarded("Program", [&] { _stage->draw(_batch, toScreen, _stage->alpha()); });
    eachOverlay([&](Overlay& overlay) {
        _batch.clearClips(); // also those of a tree that failed half-way
        overlay.draw(_batch);
    });
    _renderer->draw(_batch);
}

void Program::show() {
    draw();
    SDL_GL_SwapWindow(_window.get());
}

int Program::run() {
    using Time = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    auto lastTurn = Time::now(), nextFrame = lastTurn;
    // Hands out the time since its last call and starts anew, so turn() and frame() share the real
    // time and no stretch counts twice.
    auto sinceTurn = [&] {
        auto now = Time::now();
        return Seconds(now - std::exchange(lastTurn, now)).count();
    };
    while (!_quitting) {
        SDL_Event event;
        while (SDL_PollEvent(&event)) handle(event);

        // After a wait the round starts over, whether or not it ended early, so events are polled
        // once more before the frame is made.
        if (double left = Seconds(nextFrame - Time::now()).count(); left > 0) {
            _loop->wait(left);
            // Answers from threads and servers need not wait for the next frame.
            if (Time::now() < nextFrame) turn(sinceTurn());
            continue;
        }
        // A little lateness is made up for by the next frame, more is not.
        auto interval = std::chrono::duration_cast<Time::duration>(Seconds(_active ? 1 / _frameRate : 0.1));
        // With an interval of 10 ms, a frame due at 100 but begun at 104 puts the next at 110.
        // Begun at 125, the next is due at 125, and the missed ones are not made up for.
        nextFrame = std::max(nextFrame + interval, Time::now());
        frame(sinceTurn());
        // In the background the loop still turns, ten times a second, but nothing is drawn.
        if (!_active) continue;
        show();
        showCursor();
    }
    return _status;
}

// run() looks at _quitting only at the start of a round, so the current round is finished first.
void Program::quit(int status) {
    _quitting = true;
    _status = status;
}

void Program::advance(double seconds) {
    double step = 1 / _frameRate;
    // At 10 frames a second, 0.25 becomes steps of 0.1, 0.1 and 0.05. The small limit keeps a
    // rounding remainder from making one more frame.
    for (; seconds > 1e-9; seconds -= step) frame(std::min(step, seconds));
}

bool Program::advanceUntil(const std::function<bool()>& condition, double seconds) {
    using Time = std::chrono::steady_clock;
    auto last = Time::now();
    for (double passed = 0; !condition();) {
        // The limit counts the time given to the frames, not real time. The condition is asked
        // first, so one that holds already succeeds even with 0 seconds.
        if (passed >= seconds) return false;
        _loop->wait(0.002);
        auto now = Time::now();
        double real = std::chrono::duration<double>(now - std::exchange(last, now)).count();
        // Without an errand each round passes a whole frame, faster than real time. While one is
        // under way, time goes no faster than the clock on the wall, or the program's time would
        // run ahead of the work it waits for.
        double step = Errand::isAnyUnderWay() ? std::min(real, 1 / _frameRate) : 1 / _frameRate;
        frame(step);
        passed += step;
    }
    return true;
}

void Program::handle(const SDL_Event& event) {
    Turn turn;
    int pixels = 0, points = 1;
    SDL_GL_GetDrawableSize(_window.get(), &pixels, nullptr);
    SDL_GetWindowSize(_window.get(), &points, nullptr);
    // SDL gives the mouse in window points, while the rest here counts pixels. If 800 points are
    // 1600 pixels wide, (100, 50) becomes (200, 100).
    double density = double(pixels) / std::max(points, 1);
    switch (event.type) {
    case SDL_QUIT: {
        auto exiting = make<Event>(EXITING);
        dispatch(*exiting);
        // A listener can keep the program open by preventing the default, which is why the event
        // is held until after the dispatch.
        if (!exiting->defaultPrevented()) quit();
        break;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) {
            bool down = event.type == SDL_MOUSEBUTTONDOWN;
            // While the button is down the mouse is captured, so that a release outside the window
            // is still reported.
            SDL_CaptureMouse(down ? SDL_TRUE : SDL_FALSE);
            pointer(down ? PointerEvent::Action::press : PointerEvent::Action::release,
                    Point{double(event.button.x), double(event.button.y)} * density);
        }
        break;
    case SDL_MOUSEMOTION:
        pointer(PointerEvent::Action::move, Point{double(event.motion.x), double(event.motion.y)} * density);
        break;
    case SDL_KEYDOWN:
        // A held key gives a single KEY_DOWN; repeated characters still arrive as text input.
        if (!event.key.repeat) keyChange(keyCode(event.key.keysym), true);
        break;
    case SDL_KEYUP: keyChange(keyCode(event.key.keysym), false); break;
    case SDL_TEXTINPUT: type(event.text.text); break;
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            // Before RESIZE, so that listeners find the new scale and viewport.
            fitStage();
            dispatch(RESIZE);
            break;
        case SDL_WINDOWEVENT_LEAVE: pointer(PointerEvent::Action::leave, {}); break;
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN: activate(false); break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN: activate(true); break;
        default: break;
        }
        break;
    default: break;
    }
}

void Program::setPointerGrab(Overlay* overlay) {
    // Sent before _grab changes, so it reaches those who have heard the pointer until now and they
    // can let go of it.
    if (overlay) pointer(PointerEvent::Action::leave, {});
    _grab = overlay;
}

void Program::pointer(PointerEvent::Action action, Point pixels) {
    Turn turn;
    auto now = _loop->realClock().milliseconds();
    // A grab takes everything, before stray taps are sorted out. Otherwise overlays and stage both
    // get the event, the overlays first and in pixels.
    if (_grab) return _grab->pointer({action, pixels, now});
    if (isStray(action, pixels, now)) return;
    eachOverlay([&](Overlay& overlay) { overlay.pointer({action, pixels, now}); });
    // Undoes the matrix of draw(): with scale 2 and an upper margin of 100, pixel (300, 300) is
    // stage point (150, 100).
    Point at = (pixels - Point{_viewport.x, _viewport.y}) * (1 / _scale);
    switch (action) {
    case PointerEvent::Action::press: return _stage->press(at, now);
    case PointerEvent::Action::move: return _stage->move(at, now);
    case PointerEvent::Action::release: return _stage->release(at, now);
    case PointerEvent::Action::leave: return _stage->leave(now);
    }
}

/// Who taps twice means the same thing twice. When the first tap has closed a dialog, the second is nobody's.
bool Program::isStray(PointerEvent::Action action, Point pixels, std::uint64_t now) {
    constexpr std::uint64_t secondTap = 350; // milliseconds
    constexpr double finger = 60;            // stage units
    // A stray press takes its moves and its release with it, so no tree sees a release without the
    // press. The release also ends the stray state.
    if (action == PointerEvent::Action::release) return std::exchange(_isStray, false);
    if (action != PointerEvent::Action::press) return _isStray;
    _isStray = now < _tap.milliseconds + secondTap && (pixels - _tap.at).length() < finger * _scale &&
               std::ranges::any_of(_overlays, [](auto* one) { return one && one->isPressedGone(); });
    // Only accepted presses are remembered. After one at 1000 ms, a press at 1200 can be stray,
    // but one at 1400 is measured from 1000 again and passes, so fast tapping is not swallowed for
    // good.
    if (!_isStray) _tap = {action, pixels, now};
    return _isStray;
}

void Program::click(Point at) {
    press(at);
    release(at);
}

void Program::keyChange(int code, bool down) { dispatch<KeyEvent>(down ? KEY_DOWN : KEY_UP, code); }

void Program::key(int code) {
    keyChange(code, true);
    keyChange(code, false);
}

void Program::type(const std::string& text) { dispatch<KeyEvent>(TEXT, 0, text); }

void Program::activate(bool active) {
    // SDL may report both minimized and hidden; only the first of them counts.
    if (active == _active) return;
    Turn turn;
    // Touches end before anyone hears DEACTIVATE. During the dispatch _active still has its former
    // value, and the frame clock changes last.
    if (!active) cancelTouch();
    dispatch(active ? ACTIVATE : DEACTIVATE);
    _active = active;
    _loop->frameClock().pause(!active);
}

/// Whoever returns has long let go. The classic tree takes a release beside everything for that.
void Program::cancelTouch() {
    const auto now = _loop->realClock().milliseconds();
    _stage->cancelTouch(now);
    // Goes straight to the overlays, since pointer() could hand it to the grab or drop it as
    // stray.
    eachOverlay([&](Overlay& overlay) { overlay.pointer({PointerEvent::Action::release, {-1e6, -1e6}, now}); });
}

void Program::invoke(std::string reason, std::vector<std::string> arguments) {
    dispatch<InvokeEvent>(INVOKE, std::move(reason), std::move(arguments));
}

void Program::onListenerAdded(EventType type) {
    // The launch arguments are told once, when the first listener for INVOKE appears. The type is
    // tested first, so that other listeners do not use up _launchTold.
    if (type != INVOKE || std::exchange(_launchTold, true)) return;
    invoke("standard", _options.arguments);
}

void Program::showCursor() {
    bool hand =
        _stage->wantsHandCursor() || std::ranges::any_of(_overlays, [](auto* one) { return one->wantsHandCursor(); });
    // SDL is called only when the answer changes. The cursors are made at the first change, and
    // the bool picks one: 0 the arrow, 1 the hand.
    if (hand == std::exchange(_hand, hand)) return;
    static SDL_Cursor* cursors[] = {SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW),
                                    SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND)};
    SDL_SetCursor(cursors[hand]);
}

Bitmap Program::picture() {
    // Draws anew, so the picture has the present state and not that of the last frame shown. The
    // window is not swapped.
    draw();
    return _renderer->picture(_width, _height);
}

} // namespace zumo
