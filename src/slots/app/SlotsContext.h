#pragma once

#include "runtime/core/Loop.h"
#include "runtime/media/Mixer.h"
#include "runtime/mvc/Context.h"
#include "runtime/vector/Sprite.h"
#include "slots/core/GameFolders.h"
#include "slots/core/LocalSettingsStore.h"
#include "slots/core/LogsHandler.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/host/PlayerManager.h"
#include "slots/toolkit/Vistrel.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

/// What lives as long as the program and is handed from one context to the next.
struct SharedParts {
    Ref<ZumoGameEnvironment> environment;
    Ref<GameFolders> folders;
    Ref<LocalSettingsStore> settings;
    Ref<Mixer> mixer;
    Ref<LogsHandler> logs;
    Ref<HostStartData> host{}; ///< of the publisher's page, when the game runs in one
};

/// The game between two restarts. Maps the parts that all share, then lets every feature map its own.
///
/// Found by injection, besides the SharedParts: `Clock` (the frames' clock, for tweens), `VistrelSprite` "vistrelStage"
/// and `vec::Sprite` "nativeStage" (where the two display trees of the game begin), and the value "appRestartData".
class SlotsContext final : public Context {
public:
    /// A feature's front door.
    using Install = void (*)(Context&);
    /// All of them, in the order in which they are opened.
    static const std::vector<Install>& features();

    struct Views {
        Ref<VistrelSprite> vistrelStage;
        Ref<vec::Sprite> nativeStage;
    };
    SlotsContext(const SharedParts& parts, const Views& views, const std::vector<Install>& features,
                 const Value& restartData);
    ~SlotsContext() override;

protected:
    void onStartup() override;

private:
    void onShutdown();
    void onLoginChosen();
    void loadRig(const std::string& path, const SpriterMCFactory::Loaded& done);
    std::vector<Install> _features;
};

} // namespace zumo
