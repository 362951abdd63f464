#pragma once

#include "runtime/core/Json.h"
#include "runtime/device/LocalDevice.h"
#include "server/GameServer.h"
#include "slots/app/Slots.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/ScreenEvents.h"
#include "slots/lobby/LobbyScreenEvent.h"
#include "slots/settings/LocalSettingsFile.h"
#include "slots/shell/GameUI.h"
#include "tests/Paths.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo {

inline Value readJsonFile(const std::filesystem::path& path) {
    std::ifstream file(path);
    return parseJson(std::string(std::istreambuf_iterator<char>(file), {}), path.string());
}

/// The whole game with its packed art and a server of its own, on a device that has never seen it. The test presses and
/// looks; time moves when it says so.
class PlayedGame : public testing::Test {
protected:
    PlayedGame() {
        openMachines();
        server.start();
        environment->deployment = Value::record({{"api_url", fmt::format("http://127.0.0.1:{}", server.port())}});
        device->behaviour.facts["getDeviceName"] = "test";
        game->start();
    }
    ~PlayedGame() override {
        game = nullptr;
        Turn::sweep();
        std::filesystem::remove_all(folder);
    }

    template<class T>
    Ref<T> get() const {
        return game->context()->injector().get<T>();
    }
    EventDispatcher& bus() const { return game->context()->bus(); }
    void next(std::string_view wish) { server.next(parseJson(wish)); }
    void wait(double seconds) { program.advance(seconds); }
    void until(std::string_view what, const std::function<bool()>& condition) {
        if (program.advanceUntil(condition, 60)) return;
        auto picture = testing::TempDir() + "/zumo-play.png";
        program.savePicture(picture);
        throw std::runtime_error(fmt::format("never came to \"{}\": see {}", what, picture));
    }
    /// What the server answers to a call of the game's.
    Value ask(const char* api) {
        Value answer;
        auto call = make<AMFCallVO>(api, nullptr, AMFCallVO::Answer(ui().get(), [&](auto& heard) { answer = heard; }));
        bus().dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, call);
        until(api, [&] { return present(answer); });
        return answer;
    }

    Ref<GameUI> ui() const { return get<GameUI>(); }
    LobbyScreen* lobby() const { return dynamic_cast<LobbyScreen*>(shown()); }

    /// From the first start to the lobby.
    void logIn() {
        bool ready = false;
        until("context", [&] { return game->context() != nullptr; });
        bus().addListener(PreloaderEvent::SHOW_LOGIN_BUTTONS, game.get(), [&](Event&) { ready = true; });
        until("login", [&] { return ready; });
        program.setFrameRate(20); // enough to play, and less to wait for
        bus().dispatch<PreloaderEvent>(PreloaderEvent::GUEST_LOGIN);
        untilLobby();
    }
    void untilLobby() {
        until("lobby", [&] { return lobby() != nullptr; });
    }
    DisplayObject* shown() const {
        auto& screens = ui()->viewPort().vistrelGameContainer->children();
        return screens.empty() ? nullptr : screens.back().get();
    }

    /// The pack, but the player needs no level for any machine.
    void openMachines() const {
        auto machines = content / "gameserver/machines";
        std::filesystem::create_directories(machines);
        std::filesystem::create_symlink(tests::pack / "content", content / "content");
        std::filesystem::copy(tests::pack / "gameserver", content / "gameserver");
        for (auto& file : std::filesystem::directory_iterator(tests::pack / "gameserver/machines")) {
            auto machine = readJsonFile(file.path());
            machine.set("unlock_level", 1);
            std::ofstream(machines / file.path().filename()) << toJson(machine);
        }
    }

    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / fmt::format("zumo-play-{}", getpid());
    const std::filesystem::path content = folder / "pack";
    server::GameServer server{{.data = folder / "server", .content = content, .log = folder / "log", .test = true}};
    Program program{{.offscreen = true}};
    Folders folders = Folders::under(folder / "device", tests::pack / "application");
    Ref<ZumoGameEnvironment> environment = make<ZumoGameEnvironment>();
    Ref<LocalDevice> device = make<LocalDevice>(folders);
    Ref<Slots> game =
        make<Slots>(program, SharedParts{environment, make<GameFolders>(folders),
                                         make<LocalSettingsFile>(folders.documents, *environment),
                                         make<Mixer>(Mixer::Output::silent), make<LogsHandler>(make<HttpClient>())});
};

} // namespace zumo
