#pragma once

#include "runtime/device/NativeExtension.h"
#include "runtime/display/Program.h"
#include "runtime/vector/Stage.h"
#include "slots/app/SlotsContext.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/shell/Backdrop.h"

namespace zumo {

/// The application: everything before, between and around the contexts.
///
/// Brings the screen up (layout, splash, loading picture), starts a context, passes on what the device says, and builds
/// a new context when the game restarts. Nothing of the old one is left then.
class Slots final : public Object {
public:
    Slots(Program& program, SharedParts parts, std::vector<SlotsContext::Install> features = SlotsContext::features());
    ~Slots() override;

    /// Returns at once; the game comes up as time goes by.
    void start();

    /// Nothing before the splash is over, and for a moment while the game restarts.
    Context* context() const { return _context.get(); }

private:
    void askForLegacyDevice();
    void prepareStage(bool legacyDevice);
    void showPicture(std::string_view name);
    void removePicture();
    void showVersion();
    void createContext();
    void onRestart(GameEvent& event);
    void destroyContext();
    void placeNativeStage();

    void onKeyDown(KeyEvent& event);
    void onKeyUp(KeyEvent& event);
    void onActivate();
    void onDeactivate();
    void onInvoke(InvokeEvent& event);

    Program& _program;
    SharedParts _parts;
    std::vector<SlotsContext::Install> _features;
    Ref<HttpClient> _http = make<HttpClient>();
    Ref<vec::Stage> _classicStage = make<vec::Stage>();
    Ref<Backdrop> _picture; ///< what covers the screen until the preloader does
    Ref<SlotsContext> _context;
    SlotsContext::Views _views;
    Value _restartData = Value::record();
    int _keyHeld = -1;
};

} // namespace zumo
