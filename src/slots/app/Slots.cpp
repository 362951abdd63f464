/*
 * Carries the game from program start to a running context and replaces that context on a restart.
 * The start goes in steps: a question to the server about the device, the choice of layout, the
 * splash, the loading picture, then the context with its two view roots. Keys, activation and
 * invocations arrive from the program and are passed to the context's bus while there is one. The
 * layout has to be installed before anything reads SlotViewConfig, and the context has to go
 * before its views are dropped.
 */
#include "slots/app/Slots.h"

#include "runtime/device/MobileDevice.h"
#include "runtime/display/TextField.h"
#include "slots/shell/Layout.h"

namespace zumo {

namespace {
// The start waits for the probe, so this limits how long a silent server can hold up the splash.
constexpr double legacyProbeTime = 3;
constexpr double splashTime = 1;
} // namespace

Slots::Slots(Program& program, SharedParts parts, std::vector<SlotsContext::Install> features)
    : _program(program), _parts(std::move(parts)), _features(std::move(features)) {}

Slots::~Slots() {
    // First, because the context's native view still sits on the classic stage. The program is
    // held by reference and must outlive this object.
    destroyContext();
    _program.removeOverlay(_classicStage.get());
}

void Slots::start() {
    // Until the servers name another place. What goes wrong before that is worth knowing, too.
    if (auto server = text(_parts.environment->deployment["api_url"]); !server.empty())
        _parts.logs->serverLogUrl = server + "/slots/app/api/amf_log.php";
    _program.addOverlay(_classicStage.get());
    _classicStage->listenTo(_program);
    // Added here and not with the other listeners after the splash, since an invocation may arrive
    // before there is a context; onInvoke then keeps its URL.
    _program.addListener(Program::INVOKE, this, &Slots::onInvoke);
    askForLegacyDevice();
}

/// The server knows devices that are too weak for their screens. They get the next smaller layout.
void Slots::askForLegacyDevice() {
    auto server = text(_parts.environment->deployment["api_url"]);
    // Without a server there is nobody to ask, and the stage is prepared within start().
    if (server.empty()) return prepareStage(false);
    auto request = HttpRequest::get(server + "/slots/app/api/misc/check_legacy_device.php",
                                    {{"odid", MobileDevice::sharedInstance()->ids().openUdid}});
    request.timeout = legacyProbeTime;
    // Only a successful answer with a body marks the device as weak. An error, a timeout or an
    // empty body gives it the normal layout.
    _http->send(std::move(request), this,
                [this](HttpResponse& response) { prepareStage(response.ok() && !response.body.empty()); });
}

void Slots::prepareStage(bool legacyDevice) {
    auto& environment = *_parts.environment;
    // Taken as landscape however the window is turned: 1080 by 1920 becomes a width of 1920 and a
    // height of 1080.
    environment.screenWidth = std::max(_program.windowWidth(), _program.windowHeight());
    environment.screenHeight = std::min(_program.windowWidth(), _program.windowHeight());
    auto fitting = choosePhoneLayout(environment.screenWidth, environment.screenHeight, legacyDevice).layout;
    // A wanted layout goes before the fitting one, and a name that layoutNamed does not know falls
    // back to it. Everything below that asks SlotViewConfig depends on this call.
    SlotViewConfig::install(
        makeLayout(layoutNamed(environment.wantedLayout).value_or(fitting), MobileDevice::isTablet()));
    environment.platform = SlotViewConfig::layout().platform;
    environment.buildTarget = SlotViewConfig::layout().buildTarget;
    auto facts = MobileDevice::sharedInstance()->facts();
    environment.deviceVersion =
        fmt::format("{} // {} // Android {}", facts.manufacturer, facts.deviceModel, facts.versionRelease);

    auto& logs = *_parts.logs;
    logs.device = environment.buildTarget;
    logs.deviceVersion = "Android " + facts.versionRelease;
    logs.build = environment.versionMajor;
    logs.buildMinor = environment.versionMinor;
    logs.resolution = environment.platform;

    const auto screen = SlotViewConfig::screen();
    _program.setDesignSize(static_cast<int>(std::lround(screen.width)), static_cast<int>(std::lround(screen.height)));
    // Small layouts run on weak devices.
    const double art = SlotViewConfig::unit();
    // A unit of 0.75 gives 30 frames, 1 gives 40 and 1.5 gives 60, as both limits belong to the
    // higher rate.
    _program.setFrameRate(art < 1 ? 30 : art < 1.5 ? 40 : 60);

    showPicture("splash");
    _program.loop().frameClock().after(splashTime, this, [this] {
        showPicture("preloader");
        _program.addListener(Program::KEY_DOWN, this, &Slots::onKeyDown);
        _program.addListener(Program::KEY_UP, this, &Slots::onKeyUp);
        _program.addListener(Program::ACTIVATE, this, &Slots::onActivate);
        _program.addListener(Program::DEACTIVATE, this, &Slots::onDeactivate);
        _program.addListener(Program::RESIZE, this, &Slots::placeNativeStage);
        createContext();
        showVersion();
    });
}

void Slots::showPicture(std::string_view name) {
    // A start without a picture of its own for loading keeps the splash.
    auto picture = Backdrop::read(_parts.folders->application, fmt::format("builtin/{}.jpg", name));
    if (!picture) return;
    if (_picture) _picture->removeFromParent();
    _picture = picture;
    const auto screen = SlotViewConfig::screen();
    // Moves the picture back by the visible area's offset: with screen.x at 40, its column 40
    // lands on the left edge of the stage.
    _picture->setPosition(-screen.x, -screen.y);
    _program.stage().addChild(_picture);
}

// A context made by a restart may ask for this again when no picture is left, hence the check.
void Slots::removePicture() {
    if (_picture) _picture->cleanUp();
    _picture = nullptr;
}

void Slots::showVersion() {
    auto& environment = *_parts.environment;
    if (environment.environment == ZumoGameEnvironment::Stage::production) return;
    bool development = environment.environment == ZumoGameEnvironment::Stage::development;
    TextStyle style;
    style.size = 25;
    style.color = 0xFFFFFF;
    style.align = Align::end;
    auto& stage = _program.stage();
    // The label belongs to the program's stage and not to the context's views, so it outlives a
    // restart and is made once. Its box of 132 by 30 at 140 and 40 from the corner leaves margins
    // of 8 and 10.
    auto label = stage.add<TextField>(
        132, 30, fmt::format("v1.{}.{}{}", environment.versionMajor, environment.versionMinor, development ? 'd' : 's'),
        style);
    label->setTouchable(false);
    label->setPosition(stage.stageWidth() - 140, stage.stageHeight() - 40);
}

void Slots::createContext() {
    _views = {make<VistrelSprite>(), make<vec::Sprite>()};
    _context = make<SlotsContext>(_parts, _views, _features, _restartData);
    // The bus listeners are in place before startup(), so that what the context says while it
    // starts is heard.
    _context->bus().addListener(ApplicationEvent::REMOVE_SPLASH_SCREEN, this, &Slots::removePicture);
    _context->bus().addListener(NativeInterruptsEvent::EXIT, this, [this](Event&) { _program.quit(); });
    _parts.logs->speakTo(_context->bus());

    auto& stage = _program.stage();
    // Before the views join the stage, so that the mediators can notice them arriving.
    stage.addObserver(&_context->mediators());
    const auto screen = SlotViewConfig::screen();
    _views.vistrelStage->setPosition(-screen.x, -screen.y);
    // At the bottom, so that the loading picture goes on covering the game until
    // REMOVE_SPLASH_SCREEN.
    stage.addChildAt(_views.vistrelStage, 0);
    _classicStage->addChild(_views.nativeStage);
    placeNativeStage();
    _views.vistrelStage->addListener(ApplicationEvent::GAME_RESTARTED, this, &Slots::onRestart);
    _context->startup();
    _context->bus().dispatch<ApplicationEvent>(ApplicationEvent::GAME_STARTED);
}

void Slots::placeNativeStage() {
    if (!_views.nativeStage) return;
    const auto screen = SlotViewConfig::screen();
    const double scale = _program.scale();
    // This stage is an overlay in window coordinates, so it has to follow the program's scale by
    // hand. With a viewport at 100, an offset of 40 and a scale of 2 it stands at 100 - 80 = 20.
    // Runs again on each RESIZE and for each new context.
    _views.nativeStage->setPosition(_program.viewport().x - screen.x * scale, _program.viewport().y - screen.y * scale);
    _views.nativeStage->setScale(scale);
}

void Slots::onRestart(GameEvent& event) {
    // The next context gets the event's data if it is a record, and an empty record otherwise.
    _restartData = event.data().isRecord() ? event.data() : Value::record();
    // A second restart event before the rebuild would queue another one.
    _views.vistrelStage->removeListeners(this);
    // The old context is still speaking.
    _program.loop().later(this, [this] {
        destroyContext();
        createContext();
    });
}

void Slots::destroyContext() {
    // Lets the destructor call this even when the splash was not over yet.
    if (!_context) return;
    Turn turn;
    // First the views, while their mediators can still say goodbye.
    _views.vistrelStage->cleanUp();
    _views.nativeStage->cleanUp();
    // After the cleanup, so that the mediators still see their views go, and before the context is
    // released, since the observer is part of it.
    _program.stage().removeObserver(&_context->mediators());
    _context->shutdown();
    _context = nullptr;
    _views = {};
}

void Slots::onKeyDown(KeyEvent& event) {
    // One key counts at a time: until it is released, its repeats and other keys are ignored, so
    // holding BACK gives one click. Without a context BACK keeps its default effect.
    if (_keyHeld != -1) return;
    _keyHeld = event.code;
    if (event.code != KeyEvent::BACK || !_context) return;
    event.preventDefault();
    _context->bus().dispatch<ApplicationEvent>(ApplicationEvent::BACK_KEY_CLICK);
}

void Slots::onKeyUp(KeyEvent& event) {
    // Releasing another key does not free the held one, but the context hears of each release.
    if (event.code == _keyHeld) _keyHeld = -1;
    if (_context) _context->bus().dispatch(event);
}

void Slots::onActivate() {
    if (_context) _context->bus().dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::ACTIVATE);
}

// Without the reset, a key held while the game goes to the background would make onKeyDown refuse
// the keys that follow.
void Slots::onDeactivate() {
    _keyHeld = -1; // its release will go elsewhere
    if (_context) _context->bus().dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::DEACTIVATE);
}

void Slots::onInvoke(InvokeEvent& event) {
    auto& feed = _parts.environment->appFeedURL;
    // The first URL stays, for PostInitializeCommand to report to the server. Later ones reach a
    // running context through the event below.
    if (feed.empty() && !event.arguments.empty()) feed = event.arguments[0];
    if (!_context) return;
    _context->bus().dispatch<InvokedEvent>(NativeInterruptsEvent::INVOKE, event.reason,
                                           event.arguments.empty() ? "" : event.arguments[0]);
}

} // namespace zumo
