/*
 * Builds the object graph of one run of the game between two restarts. The constructor maps the
 * values handed in from outside, and onStartup() then maps the shared singletons, lets each
 * feature install itself and only afterwards listens for the events that move the game on.
 * INIT_DEPENDENCIES leads once to START_INIT, and SHUTDOWN_COMPLETE takes back what was hung on
 * the Spriter factory. That factory is reached through static calls, so its loader has to be set
 * and cleared in step with the life of the context.
 */
#include "slots/app/SlotsContext.h"

#include "slots/actions/Flows.h"
#include "slots/app/Install.h"
#include "slots/assets/Install.h"
#include "slots/bonus/Bonus.h"
#include "slots/buddy/Buddy.h"
#include "slots/classic/Classic.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/Assets.h"
#include "slots/core/EventQueue.h"
#include "slots/core/GameState.h"
#include "slots/core/StartupParams.h"
#include "slots/debug/Debug.h"
#include "slots/freeplays/FreePlays.h"
#include "slots/friends/Install.h"
#include "slots/gamble/Gamble.h"
#include "slots/host/Host.h"
#include "slots/hud/Hud.h"
#include "slots/lobby/Lobby.h"
#include "slots/lobby/LobbyView.h"
#include "slots/machines/HouseMachines.h"
#include "slots/operator/Operator.h"
#include "slots/player/Install.h"
#include "slots/popups/Install.h"
#include "slots/reminders/NativeApiFeatures.h"
#include "slots/reports/Reports.h"
#include "slots/room/Manner.h"
#include "slots/room/Room.h"
#include "slots/rounds/Rounds.h"
#include "slots/server/Install.h"
#include "slots/settings/Install.h"
#include "slots/shell/Shell.h"
#include "slots/socialbar/SocialBar.h"
#include "slots/sound/Install.h"
#include "slots/spin/Spin.h"
#include "slots/store/Store.h"
#include "slots/toolkit/PS_AssetInstances.h"
#include "slots/tournament/Tournament.h"

namespace zumo {

// The list is built at the first call and shared from then on, so the returned reference stays
// valid. onStartup() runs the entries from first to last, which makes their order here the order
// of installation.
const std::vector<SlotsContext::Install>& SlotsContext::features() {
    static const std::vector<Install> features = {
        installSettings, installAssets,        installSound,      installServer,    installPlayer,    installFriends,
        installActions,  installRoom,          installRounds,     installSocialBar, installSpin,      installBonus,
        installGamble,   installClassic,       installPopups,     installShell,     installLobby,     installHud,
        installApp,      installHouseMachines, installReports,    installStore,     installReminders, installOperator,
        installBuddy,    installFreePlays,     installTournament, installDebug,     installHost,
    };
    return features;
}

// Only maps values; no feature runs before onStartup(). The list of features is copied into the
// member, so the caller's vector need not outlive this call.
SlotsContext::SlotsContext(const SharedParts& parts, const Views& views, const std::vector<Install>& features,
                           const Value& restartData)
    : _features(features) {
    auto& injector = this->injector();
    injector.mapValue(parts.environment);
    injector.mapValue(parts.folders);
    injector.mapValue(parts.settings);
    injector.mapValue(parts.mixer);
    injector.mapValue(parts.logs);
    // Mapped only when there is one, so without a publisher's page the injector gets no
    // HostStartData from here.
    if (parts.host) injector.mapValue(parts.host);
    injector.mapValue(Ref<Clock>(&Loop::current().frameClock()));
    injector.mapValue(views.vistrelStage, "vistrelStage");
    injector.mapValue(views.nativeStage, "nativeStage");
    // A plain value is found by its name alone. StartGameCommand reads "no_internet" from it to
    // learn why the last context ended.
    injector.mapNamed("appRestartData", restartData);
}

void SlotsContext::onStartup() {
    injector().mapSingleton<GameState>();
    injector().mapSingleton<StartupParams>();
    injector().mapSingleton<EventQManager>();
    injector().mapSingleton<PS_AssetInstances>();
    // Features add to these, in whatever order they come.
    injector().mapSingleton<Manners>();
    injector().mapSingleton<LobbyKinds>();
    // Runs after the mappings above, so an installer can already ask the injector for the
    // singletons and for the values of the constructor.
    for (auto install : _features) install(*this);
    bus().addListener(ApplicationEvent::INIT_DEPENDENCIES, this, &SlotsContext::onLoginChosen);
    bus().addListener(SHUTDOWN_COMPLETE, this, &SlotsContext::onShutdown);
    // The lambda holds a bare pointer to this context, so it must not stay in the factory once the
    // context is gone; onShutdown() replaces it.
    SpriterMCFactory::setLoader(
        [this](const std::string& path, SpriterMCFactory::Loaded done) { loadRig(path, done); });
}

SlotsContext::~SlotsContext() { shutdown(); }

// Not later: a restart makes the next context while somebody may still hold this one.
void SlotsContext::onShutdown() {
    // An empty loader drops the captured pointer. The next context sets its own loader in
    // onStartup(), and clearing after that would take away the new one.
    SpriterMCFactory::setLoader({});
    SpriterMCFactory::cleanUp();
}

// Turns the factory's wish for a path into a request to the asset loader. An XML file reaches done
// as text, any other as parsed data; on failure done gets an empty value, so whoever waits for the
// rig hears of it in either case.
void SlotsContext::loadRig(const std::string& path, const SpriterMCFactory::Loaded& done) {
    auto asset = make<AssetVO>();
    asset->remoteUrl = path;
    asset->cache = true;
    // For an asset with a version, the loader compares this with the version remembered for its
    // copy, so a changed config_version makes it fetch the rig again.
    asset->version = injector().get<StartupParams>()->text("config_version");
    bool isXml = fileType(path) == FileType::xml;
    asset->type = isXml ? AssetVO::TYPE_XML : AssetVO::TYPE_SCML;
    AssetLoaded loaded(
        this, [done, isXml](const AssetContent& content) { done(isXml ? Value(content.text) : content.data); });
    Callback<> failed(this, [done] { done({}); });
    // A dispatch that returns false is answered here at once with an empty value.
    if (!bus().dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, asset, loaded, failed)) done({});
}

void SlotsContext::onLoginChosen() {
    // Once: a second login in the same context would load everything twice.
    bus().removeListeners(ApplicationEvent::INIT_DEPENDENCIES, this);
    bus().dispatch<ApplicationEvent>(ApplicationEvent::START_INIT);
}

} // namespace zumo
