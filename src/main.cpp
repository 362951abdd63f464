/*
 * Starts the game on a desktop: reads the options, makes window and device, starts a server of its
 * own if none is named, and runs the game until it ends. Keys and the server's address are settled
 * on the way and used by what comes later, so the steps can't be swapped freely. What throws once
 * the window is being made ends in the catch, which shows the reason in a box.
 */
#include "runtime/core/Digest.h"
#include "runtime/device/DesktopReminders.h"
#include "runtime/device/LocalDevice.h"
#include "runtime/device/LocalVideo.h"
#include "runtime/net/HttpClient.h"
#include "server/GameServer.h"
#include "server/core/Database.h"
#include "slots/app/Slots.h"
#include "slots/host/HostUtils.h"
#include "slots/host/LocalHost.h"
#include "slots/settings/Deployment.h"
#include "slots/settings/LocalSettingsFile.h"
#include "slots/shell/SlotViewConfig.h"

#include <CLI/CLI.hpp>
#include <SDL_messagebox.h>
#include <SDL_misc.h>

#include <malloc.h>

#include <cmath>
#include <csignal>
#include <cstdlib>

namespace {

/// The program lies beside its pack.
std::filesystem::path programFolder() { return std::filesystem::read_symlink("/proc/self/exe").parent_path(); }

/// Where a desktop keeps what its programs remember.
std::filesystem::path dataFolder() {
    // Set but empty counts as unset. Without HOME as well, the folder comes to lie below the
    // current one.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return std::filesystem::path(data) / "slotszumo";
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".local/share/slotszumo";
}

} // namespace

int main(int argc, char** argv) {
    using namespace zumo;
    // Pictures and sounds are large and many are soon gone: what they took goes back at once instead of staying in
    // reserve.
    mallopt(M_MMAP_THRESHOLD, 256 * 1024);

    Program::Options window;
    std::string link, server, backupServer, socialKey, storeKey, hostKey, logKey;
    std::filesystem::path hostFile;
    std::filesystem::path data = dataFolder(), pack = programFolder() / "pack";
    std::string size = "1280x800", layout;
    bool verbose = false, debug = false;

    CLI::App app("Slots Zumo: spin, win, level up. Without --server it brings its own.");
    // A check returns an empty text when it is content, and otherwise what is told to the user.
    app.add_option("LINK", link, "from a friend's letter or story; it pays who follows it for the first time")
        ->check([](const std::string& text) { return isWebAddress(text) ? "" : "this is no link"; });
    app.add_option("--server", server, "address of the game's servers, http://...");
    app.add_option("--backup-server", backupServer, "asked for the game when --server does not answer");
    // For this and the other keys, what stands on the command line goes before the environment.
    app.add_option("--social-key", socialKey,
                   "signs sessions of the local social network; a server of its own needs the same")
        ->envname("SLOTSZUMO_SOCIAL_KEY");
    app.add_option("--log-key", logKey, "signs the log that goes to the server, which needs the same")
        ->envname("SLOTSZUMO_LOG_KEY");
    app.add_option("--store-key", storeKey, "the same for the local store and its videos")
        ->envname("SLOTSZUMO_STORE_KEY");
    app.add_option("--host", hostFile,
                   "run the game in a small host of a publisher's, whose player this file names; " +
                       std::string(LocalHost::FORM));
    app.add_option("--host-key", hostKey, "the same for what the host says of its player")
        ->envname("SLOTSZUMO_HOST_KEY");
    app.add_option("--data", data, "folder for accounts, settings and downloads")->capture_default_str();
    app.add_option("--pack", pack, "folder of the packed art")->capture_default_str();
    // Kept to tell a size that was asked for from the default, as the text is filled in both
    // cases.
    auto* sized =
        app.add_option("--size", size, "size of the window; without it no larger than the screen has room for")
            ->capture_default_str();
    app.add_option("--layout", layout, "as on another screen: ipad4, ipad2, pc, iphone4 or iphone5")
        ->check([](const std::string& name) { return layoutNamed(name) ? "" : "there is no such layout"; });
    app.add_flag("--full-screen", window.fullScreen, "fill the screen");
    app.add_flag("--verbose", verbose, "tell on the terminal what is going on");
    app.add_flag("--debug", debug, "tools for developers; a server of its own obeys them, another one with --test");
    CLI11_PARSE(app, argc, argv);
    // Keeps the height of 800 and fits the width to the layout's screen: one of 4:3 gives
    // 1067x800. A size that was named outright wins. The layout's name was checked while parsing,
    // so it is sure to be found.
    if (!layout.empty() && sized->empty()) {
        const auto screen = sizeOf(*layoutNamed(layout));
        size = fmt::format("{}x800", std::lround(800 * screen.x / screen.y));
    }
    // Both numbers have to be there, at least 320 and 200; "1280" yields just one and is refused.
    if (std::sscanf(size.c_str(), "%dx%d", &window.width, &window.height) != 2 || window.width < 320 ||
        window.height < 200) {
        fmt::print(stderr, "slotszumo: --size takes a width and a height: 1280x800\n");
        return 2;
    }
    // Holds for a width taken from the layout as well, since nobody asked for that size.
    window.fitsScreen = sized->empty();
    if (!link.empty()) window.arguments = {link};
    if (verbose) log::showUpTo(log::Level::debug);

    try {
        auto program = make<Program>(window);
        auto folders = Folders::under(data, pack / "application");
        auto device = make<LocalDevice>(folders);
        device->onActive = [&](bool active) { program->activate(active); };
        device->onPage = [](auto& url) { SDL_OpenURL(url.c_str()); };
        // An option that was left out keeps the device's own key. The server below takes these
        // keys from the device, so both sides agree.
        if (!socialKey.empty()) device->behaviour.socialKey = socialKey;
        if (!storeKey.empty()) device->behaviour.storeKey = storeKey;
        if (!hostKey.empty()) device->behaviour.hostKey = hostKey;
        auto video = make<LocalVideo>(*program, folders.application);
        device->playVideo = [&](auto ended) { video->play(std::move(ended)); };

        // The own server and the client's log need the same key, so without one it is derived
        // here: after the social key is final, and before either side gets it. For a server
        // elsewhere nothing is made up, as it couldn't know the key.
        if (logKey.empty() && server.empty()) logKey = md5Hex(device->behaviour.socialKey);

        // Declared outside the block below, or the server would be gone before the game starts.
        std::optional<server::GameServer> ownServer;
        if (server.empty()) {
            server::Options options;
            options.data = data / "server";
            options.content = pack;
            options.socialKey = device->behaviour.socialKey;
            options.logKey = logKey;
            options.storeKey = device->behaviour.storeKey;
            options.hostKey = device->behaviour.hostKey;
            options.test = debug;
            options.isAtHome = true;
            ownServer.emplace(options);
            ownServer->start();
            // The port is asked of the server after its start. From here on the own server is an
            // address like another.
            server = fmt::format("http://127.0.0.1:{}", ownServer->port());
        }

        // Set before the messages below, which go through it. What a server elsewhere has lost
        // isn't known here and counts as nothing.
        device->notify = &DesktopReminders::show;
        if (const auto loss = ownServer ? ownServer->loss() : server::Loss::nothing; loss == server::Loss::everything)
            device->notify("A new beginning",
                           "The file with your coins and your level is damaged, so you're starting over.");
        else if (loss == server::Loss::some)
            device->notify("A damaged file", "Your game's file was damaged. You go on with all that could be saved.");
        DesktopReminders::takeBack();
        // Has to match the path under which the HTTP server pays for videos, and needs the final
        // address.
        device->behaviour.rewardAddress = server + "/slots/app/api/video_reward.php";

        auto environment = make<ZumoGameEnvironment>();
        environment->wantedLayout = layout;
        environment->debug = debug;
        environment->deployment = deploymentOf(folders.application, server, backupServer);
        // Accounts and switches of the host's player are none of those who play here without it.
        auto settings = hostFile.empty() ? folders.documents : folders.documents.folder("host");
        SharedParts parts{environment, make<GameFolders>(folders), make<LocalSettingsFile>(settings, *environment),
                          make<Mixer>(), make<LogsHandler>(make<HttpClient>())};
        // The same key as in the own server's options, or its check of the log's signature would
        // fail.
        parts.logs->messageKey = logKey;
        Ref<LocalHost> host;
        // Comes before the game is made, which gets the host's start data with its parts. The host
        // itself is declared outside, to last while the game runs.
        if (!hostFile.empty()) {
            if (verbose) DebugUtils::loggingLevel = DebugUtils::VERBOSE;
            host = make<LocalHost>(hostFile, device->behaviour.hostKey);
            host->onQuit = [&] { program->quit(); };
            parts.host = host->startData();
        }

        auto game = make<Slots>(*program, parts);
        game->start();
        int status = program->run();
        DesktopReminders::leaveBehind(device->notifications(), program->loop().wallMilliseconds());
        return status;
    } catch (const std::exception& e) {
        // The cast gives null for other exceptions, so a database in use gets a plain sentence and
        // the rest are shown with their reason.
        const bool isOpen = dynamic_cast<const server::Database::InUse*>(&e);
        const auto why =
            isOpen ? "Slots Zumo is open already." : fmt::format("Slots Zumo cannot run.\n\nThe reason: {}", e.what());
        fmt::print(stderr, "{}\n", isOpen ? why : fmt::format("slotszumo: {}", e.what()));
        // SDL keeps these for a loop that no longer runs; Ctrl+C is to end what follows.
        std::signal(SIGINT, SIG_DFL);
        std::signal(SIGTERM, SIG_DFL);
        // Whoever started it with a click sees no terminal.
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Slots Zumo", why.c_str(), nullptr);
        return 1;
    }
}
