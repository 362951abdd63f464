#pragma once

#include "runtime/core/Json.h"
#include "runtime/device/LocalDevice.h"
#include "server/GameServer.h"
#include "server/content/Content.h"
#include "server/machine/Rules.h"
#include "slots/app/Slots.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/ScreenEvents.h"
#include "slots/hud/HUDView.h"
#include "slots/lobby/LastLobby.h"
#include "slots/player/User.h"
#include "slots/popups/PopupManager.h"
#include "slots/reels/ReelView.h"
#include "slots/room/Console.h"
#include "slots/room/SlotRoom.h"
#include "slots/settings/Deployment.h"
#include "slots/settings/LocalSettingsFile.h"
#include "slots/shell/GameUI.h"

#include <fstream>

namespace zumo {

inline Value readJsonFile(const std::filesystem::path& path) {
    std::ifstream file(path);
    return parseJson(std::string(std::istreambuf_iterator<char>(file), {}), path.string());
}

template<class T>
void collect(DisplayObject& root, std::vector<T*>& found) {
    if (auto* one = dynamic_cast<T*>(&root)) found.push_back(one);
    if (auto* sprite = dynamic_cast<Sprite*>(&root))
        for (auto& child : sprite->children()) collect(*child, found);
}

/// The whole game with its packed art and a server of its own, on a device that has never seen it. Who has one presses
/// and looks; time moves when he says so.
class PlayedGame {
public:
    /// Popups of the operator's come in between only where they are wanted.
    /// `layout`: as on another screen.
    explicit PlayedGame(std::filesystem::path pack, int width = 1280, int height = 800, bool hasOperator = false,
                        std::string layout = "")
        : pack(std::move(pack)),
          server({.data = folder / "server",
                  .read = openContent(this->pack, hasOperator),
                  .log = folder / "log",
                  .socialKey = "network",
                  .seed = 1,
                  .storeKey = "store",
                  .hostKey = "host",
                  .test = true,
                  .calm = true}),
          program({.width = width, .height = height, .offscreen = true}) {
        LastLobby::get() = {}; // that of another player
        server.start();
        next(R"({"stranger": 1})"); // the game leans on nothing that only our server says
        auto address = fmt::format("http://127.0.0.1:{}", server.port());
        environment->deployment = deploymentOf(folders.application, address);
        device->behaviour.storeKey = "store";
        device->behaviour.socialKey = "network";
        device->behaviour.rewardAddress = address + "/slots/app/api/video_reward.php";
        device->behaviour.facts["getDeviceName"] = "test";
        environment->wantedLayout = std::move(layout);
        game->start();
    }
    ~PlayedGame() {
        game = nullptr;
        Turn::sweep();
        std::filesystem::remove_all(folder);
    }

    template<class T>
    Ref<T> get() const {
        return game->context()->injector().get<T>();
    }
    Ref<GameUI> ui() const { return get<GameUI>(); }
    EventDispatcher& bus() const { return game->context()->bus(); }
    void count(EventType type, int& counter) {
        bus().addListener(type, game.get(), [&](Event&) { ++counter; });
    }

    /// Steers the server, as its README tells.
    void next(std::string_view wish) { server.next(parseJson(wish)); }
    /// Where this machine's reels stop for a spin as it is wanted, with 5 coins on each line.
    Value stopsFor(const std::string& machine, const std::function<bool(const server::Spin&)>& isWanted) const {
        const auto rules = server::readRules(readJsonFile(pack / "gameserver/machines" / (machine + ".json")), machine);
        server::Dice dice(7);
        for (;;) {
            server::Seat seat;
            server::Spin spin{seat, dice, {5, rules->machine().mostLines()}};
            rules->play(spin);
            if (isWanted(spin)) return rules->machine().listOf(spin.landings[0].stops);
        }
    }
    /// The next spin at this machine wins a little.
    void nextWins(const std::string& machine, std::string_view call = "Game.machineSpin") {
        const auto stops = stopsFor(
            machine, [](auto& spin) { return spin.won > 0 && spin.won <= spin.bet.total() && spin.started.empty(); });
        server.next(Value::record({{"call", call}, {"stops", stops}}));
    }
    /// What the server answers to a call of the game's.
    Value ask(const char* api) {
        Value answer;
        auto call = make<AMFCallVO>(api, nullptr, AMFCallVO::Answer(game.get(), [&](auto& told) { answer = told; }));
        bus().dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, call);
        until(api, [&] { return present(answer); });
        return answer;
    }

    void wait(double seconds) { program.advance(seconds); }
    void until(std::string_view what, const std::function<bool()>& condition) {
        // What is loaded takes as long as a busy computer needs, however fast the game's time passes.
        const auto began = std::chrono::steady_clock::now();
        do
            if (program.advanceUntil(condition, 60)) return;
        while (std::chrono::steady_clock::now() - began < std::chrono::minutes(1));
        auto picture = (std::filesystem::temp_directory_path() / fmt::format("zumo-play-{}.png", getpid())).string();
        program.savePicture(picture);
        throw std::runtime_error(fmt::format("never came to \"{}\": see {}", what, picture));
    }

    /// Everything of a class on the screen.
    template<class T>
    std::vector<T*> all() {
        std::vector<T*> found;
        collect(program.stage(), found);
        return found;
    }
    Console& console() { return *all<Console>().at(0); }
    User& player() const { return *get<User>(); }

    /// From the start to the lobby.
    void logIn(EventType way = PreloaderEvent::GUEST_LOGIN) {
        bool ready = false;
        until("context", [&] { return game->context() != nullptr; });
        bus().addListener(PreloaderEvent::SHOW_LOGIN_BUTTONS, game.get(), [&](Event&) { ready = true; });
        until("login", [&] { return ready; });
        count(PlaqueEvent::SHOW, dialogs);
        bus().dispatch<PreloaderEvent>(way);
        untilLobby();
    }
    /// The same after a restart, by the button that a guest presses.
    void logInAgain() {
        wait(0.1);
        until("lobby", [this] {
            program.click({640, 620});
            return !all<LobbyScreen>().empty();
        });
    }
    void enter(const std::string& machine) {
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, machine);
        until("room", [&] { return ui()->roomView() && ui()->roomView()->visible() && console().activated(); });
    }
    void leave() {
        program.click(*dynamic_cast<HUDView&>(*ui()->hudView()).backToLobby);
        untilLobby();
    }
    void untilLobby() {
        until("lobby", [&] { return !all<LobbyScreen>().empty(); });
    }
    /// The symbols that the player sees, from the left, each reel from the top.
    std::vector<std::string> seen() {
        std::vector<std::string> ids;
        for (auto* reel : all<ReelView>()) {
            std::vector<SymbolView*> symbols;
            collect(*reel, symbols);
            std::ranges::sort(symbols, {}, [&](auto* symbol) { return symbol->boundsIn(*reel).y; });
            for (auto* symbol : symbols) {
                auto middle = symbol->boundsIn(*reel).center().y;
                if (middle < 0 || middle > reel->vo().rows * reel->vo().symbolHeight) continue;
                auto& image = dynamic_cast<Image&>(*symbol->children().back());
                for (auto& [id, settings] : get<SlotRoom>()->symbols().byId)
                    if (settings->image == image.texture()) ids.push_back(id);
            }
        }
        return ids;
    }
    void press(Console::Button button) { program.click(*console().button(button)); }
    void spin() {
        press(Console::spin);
        finishSpin();
    }
    /// Answers the dialogs that come up on the way.
    void finishSpin() {
        until("end of spin", [&] {
            // Messages have their button higher than congratulations.
            for (double y : {530.0, 600.0})
                if (dialogs > 0) program.click({640, y});
            return console().activated() && get<PopupManager>()->onStage() == 0;
        });
        dialogs = 0;
    }

    const std::filesystem::path pack;
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("zumo-play-{}", getpid());
    server::GameServer server;
    Program program;
    Folders folders = Folders::under(folder / "device", pack / "application");
    Ref<ZumoGameEnvironment> environment = make<ZumoGameEnvironment>();
    Ref<LocalDevice> device = make<LocalDevice>(folders);
    Ref<Slots> game =
        make<Slots>(program, SharedParts{environment, make<GameFolders>(folders),
                                         make<LocalSettingsFile>(folders.documents, *environment),
                                         make<Mixer>(Mixer::Output::silent), make<LogsHandler>(make<HttpClient>())});
    int dialogs = 0;

private:
    /// The packed content, but the player needs no level for any machine. All games of this program share it.
    static std::shared_ptr<const server::Content> openContent(const std::filesystem::path& pack, bool hasOperator) {
        static std::map<std::pair<std::filesystem::path, bool>, std::shared_ptr<const server::Content>> contents;
        auto& content = contents[{pack, hasOperator}];
        if (content) return content;
        auto own = std::filesystem::temp_directory_path() / fmt::format("zumo-pack-{}", getpid());
        std::filesystem::create_directories(own);
        std::filesystem::create_symlink(pack / "content", own / "content");
        std::filesystem::copy(pack / "gameserver", own / "gameserver", std::filesystem::copy_options::recursive);
        if (!hasOperator) std::filesystem::remove(own / "gameserver/popups.json");
        for (auto& file : std::filesystem::directory_iterator(own / "gameserver/machines")) {
            auto machine = readJsonFile(file.path());
            machine.set("unlock_level", 1);
            std::ofstream(file.path()) << toJson(machine);
        }
        content = std::make_shared<server::Content>(own);
        std::filesystem::remove_all(own);
        return content;
    }
};

} // namespace zumo
