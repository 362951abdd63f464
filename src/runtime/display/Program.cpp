#include "runtime/display/Program.h"

#include "runtime/core/Log.h"

#include <SDL.h>

#include <stdexcept>

namespace zumo {

namespace {
int keyCode(int symbol) { return symbol == SDLK_ESCAPE || symbol == SDLK_AC_BACK ? KeyEvent::BACK : symbol; }
} // namespace

Program::Program(Options options)
    : _options(std::move(options)), _stage(make<Stage>(1280, 800)), _width(_options.width), _height(_options.height) {
    auto fail = [](const char* what) { throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError())); };
    if (_options.offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("no display");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    // Never unloaded, like the display itself: drivers do not survive that well.
    if (SDL_GL_LoadLibrary(nullptr) != 0) fail("no OpenGL");
    auto flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                 (_options.fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    _window = SDL_CreateWindow(_options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, _width, _height,
                               static_cast<std::uint32_t>(flags));
    if (!_window) fail("no window");
    _context = SDL_GL_CreateContext(_window);
    if (!_context) fail("no OpenGL ES 3");
    SDL_GL_SetSwapInterval(1);
    _renderer = std::make_unique<Renderer>();
    fitStage();
}

Program::~Program() {
    _renderer.reset();
    if (_context) SDL_GL_DeleteContext(_context);
    if (_window) SDL_DestroyWindow(_window);
}

void Program::setDesignSize(int width, int height) {
    _stage->setStageSize(width, height);
    fitStage();
}

void Program::fitStage() {
    SDL_GL_GetDrawableSize(_window, &_width, &_height);
    double width = _stage->stageWidth(), height = _stage->stageHeight();
    _scale = std::min(_width / width, _height / height);
    _viewport = {double(int(_width - width * _scale) >> 1), double(int(_height - height * _scale) >> 1), width * _scale,
                 height * _scale};
}

void Program::frame(double seconds) {
    Turn turn;
    _loop->turn(seconds);
    _stage->advance(seconds);
    for (auto* overlay : std::vector(_overlays)) log::guarded("Program", [&] { overlay->advance(seconds); });
}

void Program::draw() {
    _batch.begin(_width, _height);
    Matrix toScreen{_scale, 0, 0, _scale, _viewport.x, _viewport.y};
    _batch.pushClip(toScreen, {0, 0, _stage->stageWidth(), _stage->stageHeight()});
    if (_stage->visible()) _stage->draw(_batch, toScreen, _stage->alpha());
    _batch.popClip();
    for (auto* overlay : _overlays) overlay->draw(_batch);
    _renderer->draw(_batch);
}

int Program::run() {
    _running = true;
    using Time = std::chrono::steady_clock;
    auto last = Time::now();
    while (_running) {
        SDL_Event event;
        while (SDL_PollEvent(&event)) handle(event);
        auto now = Time::now();
        double passed = std::chrono::duration<double>(now - last).count();
        if (double wait = 1 / _frameRate - passed; wait > 0) {
            _loop->wait(wait);
            continue;
        }
        last = now;
        frame(passed);
        if (!_rendering || !_active) continue;
        draw();
        SDL_GL_SwapWindow(_window);
        showCursor();
    }
    return _status;
}

void Program::quit(int status) {
    _running = false;
    _status = status;
}

void Program::advance(double seconds) {
    double step = 1 / _frameRate;
    for (; seconds > 1e-9; seconds -= step) frame(std::min(step, seconds));
}

void Program::handle(const SDL_Event& event) {
    Turn turn;
    int pixels = 0, points = 1;
    SDL_GL_GetDrawableSize(_window, &pixels, nullptr);
    SDL_GetWindowSize(_window, &points, nullptr);
    double density = double(pixels) / std::max(points, 1);
    switch (event.type) {
    case SDL_QUIT: {
        auto exiting = make<Event>(EXITING);
        dispatch(*exiting);
        if (!exiting->defaultPrevented()) quit();
        break;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) {
            bool down = event.type == SDL_MOUSEBUTTONDOWN;
            SDL_CaptureMouse(down ? SDL_TRUE : SDL_FALSE);
            pointer(down ? PointerEvent::Action::press : PointerEvent::Action::release,
                    Point{double(event.button.x), double(event.button.y)} * density);
        }
        break;
    case SDL_MOUSEMOTION:
        pointer(PointerEvent::Action::move, Point{double(event.motion.x), double(event.motion.y)} * density);
        break;
    case SDL_KEYDOWN:
        if (!event.key.repeat) keyChange(keyCode(event.key.keysym.sym), true);
        break;
    case SDL_KEYUP: keyChange(keyCode(event.key.keysym.sym), false); break;
    case SDL_TEXTINPUT: type(event.text.text); break;
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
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

void Program::pointer(PointerEvent::Action action, Point pixels) {
    Turn turn;
    auto now = _loop->realClock().milliseconds();
    for (auto* overlay : std::vector(_overlays))
        log::guarded("Program", [&] { overlay->pointer({action, pixels, now}); });
    Point at = (pixels - Point{_viewport.x, _viewport.y}) * (1 / _scale);
    switch (action) {
    case PointerEvent::Action::press: _stage->press(at, now); break;
    case PointerEvent::Action::move: _stage->move(at, now); break;
    case PointerEvent::Action::release: _stage->release(at, now); break;
    case PointerEvent::Action::leave: _stage->leave(now); break;
    }
}

void Program::press(Point at) { pointer(PointerEvent::Action::press, at * _scale + Point{_viewport.x, _viewport.y}); }
void Program::move(Point at) { pointer(PointerEvent::Action::move, at * _scale + Point{_viewport.x, _viewport.y}); }
void Program::release(Point at) {
    pointer(PointerEvent::Action::release, at * _scale + Point{_viewport.x, _viewport.y});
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
    if (active == _active) return;
    _active = active;
    if (!active) _stage->cancelTouch(_loop->realClock().milliseconds());
    dispatch(active ? ACTIVATE : DEACTIVATE);
}

void Program::invoke(std::string reason, std::vector<std::string> arguments) {
    dispatch<InvokeEvent>(INVOKE, std::move(reason), std::move(arguments));
}

void Program::onListenerAdded(EventType type) {
    if (type != INVOKE || std::exchange(_launchTold, true)) return;
    invoke("standard", _options.arguments);
}

void Program::showCursor() {
    bool hand =
        _stage->wantsHandCursor() || std::ranges::any_of(_overlays, [](auto* one) { return one->wantsHandCursor(); });
    if (hand == std::exchange(_hand, hand)) return;
    static SDL_Cursor* cursors[] = {SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW),
                                    SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND)};
    SDL_SetCursor(cursors[hand]);
}

Bitmap Program::picture() {
    draw();
    return _renderer->picture(_width, _height);
}

} // namespace zumo
