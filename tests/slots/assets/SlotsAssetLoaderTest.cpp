/*
 * Checks how assets are fetched from two servers, kept on disk by version and handed to whoever
 * asked. Each test puts texts on the fake servers, sends load events over the context's bus and
 * pumps the loop until the answers arrive as short strings in one list. The servers also record
 * the paths they were asked for, which tells a download from a kept copy. Reading either list
 * empties it, so each check covers what happened since the one before.
 */
#include "slots/assets/SlotsAssetLoader.h"
#include "slots/settings/ConfigManager.h"

#include "runtime/core/Json.h"
#include "runtime/mvc/Context.h"
#include "runtime/vector/Clip.h"
#include "slots/assets/Install.h"
#include "slots/assets/ResourceRequests.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/settings/Install.h"
#include "slots/settings/LocalSettingsFile.h"
#include "tests/runtime/Pump.h"
#include "tests/runtime/net/LocalServer.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

using testing::ElementsAre;
namespace fs = std::filesystem;

/// Hands out texts by their path, and remembers who asked.
class ContentServer {
public:
    std::string url() const { return _server.url("/"); }
    void put(const std::string& path, const std::string& text) {
        std::lock_guard lock(_mutex);
        _files[path] = text;
    }
    std::vector<std::string> asked() {
        std::lock_guard lock(_mutex);
        // Hands the list over and leaves an empty one, so requests are not counted twice.
        return std::exchange(_asked, {});
    }

private:
    std::string answer(const std::string& request) {
        // Requests may be answered on another thread than the test's, so the files and the list
        // are touched only under the lock.
        std::lock_guard lock(_mutex);
        // Skips the five characters of "GET /" and stops at the next space: "GET /config/a.json
        // HTTP/1.1" gives "config/a.json".
        auto path = request.substr(5, request.find(' ', 5) - 5);
        _asked.push_back(path);
        auto found = _files.find(path);
        return found == _files.end() ? LocalHttpServer::response("", "404 Not Found")
                                     : LocalHttpServer::response(found->second);
    }
    std::mutex _mutex;
    std::map<std::string, std::string> _files;
    std::vector<std::string> _asked;
    // Declared last, so the lock and the maps exist before the first request and outlive the
    // server that uses them.
    LocalHttpServer _server{[this](const std::string& request) { return answer(request); }};
};

struct AssetLoaderTest : testing::Test {
    // The environment, folders and settings store are mapped before the installers run. The first
    // server is the main address and the second the backup.
    AssetLoaderTest() {
        context->startup();
        auto& injector = context->injector();
        injector.mapSingleton<ZumoGameEnvironment>();
        injector.mapSingleton<StartupParams>();
        injector.mapValue(make<GameFolders>(Folders::under(root, root / "application")));
        settings = make<LocalSettingsFile>(Folder(root / "documents"), *injector.get<ZumoGameEnvironment>());
        injector.mapValue<LocalSettingsStore>(settings);
        installSettings(*context);
        installAssets(*context);
        injector.get<SlotsAssetLoader>()->initService();
        auto parameters = injector.get<StartupParams>();
        parameters->set("base_url", first.url());
        parameters->set("base_url_backup", second.url());
        // Errors join the same list as the answers, so a test sees them in the order they came.
        context->bus().addListener(ApplicationEvent::HANDLE_ERROR, context.get(), [this](Event& event) {
            heard.push_back(fmt::format("error {}", dynamic_cast<ErrorEvent&>(event).code));
        });
    }
    ~AssetLoaderTest() override {
        context = nullptr; // with it go its workers, which may still write
        settings = nullptr;
        Turn::sweep();
        fs::remove_all(root);
    }

    static Ref<AssetVO> file(const std::string& url, const std::string& version = "0",
                             std::string_view type = AssetVO::TYPE_JSON) {
        auto asset = make<AssetVO>();
        asset->remoteUrl = url;
        asset->version = version;
        asset->type = type;
        asset->cache = true;
        return asset;
    }
    // With canFail false the failure callback is empty, and a failure is then expected as an
    // "error" entry from HANDLE_ERROR instead of "failed".
    void ask(const Ref<AssetVO>& asset, bool canFail = true) {
        auto loaded = [this](const AssetContent& content) {
            clips.push_back(content.as<vec::Clip>());
            heard.push_back(content.object ? "object" : toJson(content.data));
        };
        auto failed = [this] { heard.push_back("failed"); };
        context->bus().dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, asset, AssetLoaded(context.get(), loaded),
                                                canFail ? Callback<>(context.get(), failed) : Callback<>());
    }
    std::vector<std::string> news(std::size_t count = 1) {
        // The comma expression turns the loop for up to a tenth of a second before each look at
        // the list. The whole list is returned, so more entries than asked for make the check fail
        // too.
        pumpUntil(loop, [&] { return loop.turn(0.1), heard.size() >= count; });
        return std::exchange(heard, {});
    }

    fs::path root = fs::path(testing::TempDir()) / fmt::format("zumo-assets-{}", getpid());
    Loop loop;
    Turn turn;
    // Declared before the context, so the servers are still there when the context and its workers
    // go.
    ContentServer first, second;
    Ref<Context> context = make<Context>();
    Ref<LocalSettingsFile> settings;
    std::vector<std::string> heard;
    std::vector<Ref<vec::Clip>> clips;
};

TEST_F(AssetLoaderTest, KeepsACopyUntilThereIsANewVersion) {
    first.put("config/a.json", "[1]");
    ask(file("config/a.json", "5"));
    EXPECT_THAT(news(), ElementsAre("[1]"));
    EXPECT_EQ(settings->getProperty("config/a.json"), "5");

    first.put("config/a.json", "[2]");
    ask(file("config/a.json", "5"));
    // The server now has [2], but the version is still 5, so the kept copy answers, and the single
    // recorded request proves that nothing was downloaded again.
    EXPECT_THAT(news(), ElementsAre("[1]"));
    EXPECT_THAT(first.asked(), ElementsAre("config/a.json"));
    ask(file("config/a.json", "6"));
    EXPECT_THAT(news(), ElementsAre("[2]"));
}

TEST_F(AssetLoaderTest, SingleFilesHaveTheirVersionsInATable) {
    // Takes the place of the fixture's ask() in this test: it sends the other event, for single
    // files, and returns the one answer at once.
    auto ask = [&](const char* version) {
        AssetLoaded loaded(context.get(), [this](const AssetContent& file) { heard.push_back(toJson(file.data)); });
        // The servers hold "a.json", so the leading "../../" must be dropped before the request is
        // made.
        context->bus().dispatch<ResourceRequestEvent>(SlotGameEvent::LOAD_REMOTE_RESOURCE,
                                                      file("../../a.json", version), loaded);
        return news()[0];
    };
    for (auto* server : {&first, &second}) server->put("a.json", "[1]");
    EXPECT_EQ(ask("3"), "[1]");
    first.put("a.json", "[2]");
    // Versions are compared as numbers here: 3.0 equals 3, so the copy stays, while 4 brings the
    // new text.
    EXPECT_EQ(ask("3.0"), "[1]") << "the same number";
    EXPECT_EQ(ask("4"), "[2]");
    first.put("a.json", "[3]");
    EXPECT_EQ(ask("4"), "[2]");
    EXPECT_TRUE(fs::exists(root / "documents/slots1.db"));
}

TEST_F(AssetLoaderTest, GoesToTheOtherServerAndInTheEndTakesWhatItHas) {
    second.put("a.json", "[1]");
    // The first server answers 404, so the text can come only from the second.
    ask(file("a.json", "1"));
    EXPECT_THAT(news(), ElementsAre("[1]"));

    // A broken file is no file, wherever it comes from.
    first.put("a.json", "<html>Sorry</html>");
    second.put("a.json", "[1, 2");
    ask(file("a.json", "2"));
    // One server sends a page and the other a list cut short, so the old copy is handed out. Its
    // version stays 1, which is why the next request for version 2 tries the servers again.
    EXPECT_THAT(news(), ElementsAre("[1]"));
    EXPECT_EQ(settings->getProperty("a.json"), "1");

    first.put("a.json", "[3]");
    ask(file("a.json", "2"));
    EXPECT_THAT(news(), ElementsAre("[3]"));
}

TEST_F(AssetLoaderTest, EveryFailureIsTold) {
    ask(file("missing.json"));
    EXPECT_THAT(news(), ElementsAre("failed"));
    // The attempts are counted over both servers together, not for each.
    EXPECT_EQ(first.asked().size() + second.asked().size(), SlotsAssetLoader::ATTEMPTS);
    ask(file("missing.json"), false);
    EXPECT_THAT(news(), ElementsAre("error 404"));
    // Neither server decides this one: no loader knows the type, and the caller must still hear of
    // it.
    ask(file("a.hologram", "0", "hologram"));
    EXPECT_THAT(news(), ElementsAre("failed"));
    // Here an id is sent instead of an asset, and one that no settings list.
    context->bus().dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, "no such id", AssetLoaded(),
                                            Callback<>(context.get(), [this] { heard.push_back("unknown"); }));
    EXPECT_THAT(news(), ElementsAre("unknown"));
}

TEST_F(AssetLoaderTest, SharesOneLoadButNoClips) {
    first.put("box.svg",
              R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9"/></svg>)");
    // The second request is made before the loop turns, so the first is still under way. One
    // download serves both, but each caller must get a clip of its own.
    ask(file("box.svg", "0", AssetVO::TYPE_SWF));
    ask(file("box.svg", "0", AssetVO::TYPE_SWF));
    EXPECT_THAT(news(2), ElementsAre("object", "object"));
    EXPECT_NE(clips[0], clips[1]);
    EXPECT_EQ(first.asked().size(), 1u);
}

TEST_F(AssetLoaderTest, ADamagedCopyIsLoadedAnew) {
    first.put("box.svg",
              R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9"/></svg>)");
    first.put("a.json", "[1]");
    const auto cache = context->injector().get<GameFolders>()->cache;
    for (auto& [asset, content] :
         {std::pair{file("box.svg", "0", AssetVO::TYPE_SWF), "object"}, {file("a.json"), "[1]"}}) {
        ask(asset);
        EXPECT_THAT(news(), ElementsAre(content));
        // Two characters are left of each file, "<s" or "[1", and neither can be parsed.
        ASSERT_TRUE(cache.write(asset->remoteUrl, cache.read(asset->remoteUrl)->substr(0, 2)));
        // Throws away the requests made so far, so the counts below start from zero.
        first.asked();
        // The damaged copy costs one download, which must also repair it: the second time there is
        // none.
        for (std::size_t loads : {1, 0}) {
            ask(asset);
            EXPECT_THAT(news(), ElementsAre(content));
            EXPECT_EQ(first.asked().size(), loads) << asset->remoteUrl;
        }
    }
}

TEST_F(AssetLoaderTest, NewSettingsTakeThePlaceOfTheOldAndAssetsThatMovedAreForgotten) {
    auto config = context->injector().get<ConfigManager>();
    // Publishes a settings file, points the start parameters at it with the given version, waits
    // for "loaded" and returns the settings now in force as JSON.
    auto load = [&](const char* version, const std::string& file, const std::string& settings) {
        first.put(file, settings);
        auto parameters = context->injector().get<StartupParams>();
        parameters->set("config_version", version);
        parameters->set("gamesettings_url", file);
        config->loadGameSettings({context.get(), [this] { heard.push_back("loaded"); }}, {});
        news();
        return toJson(config->settings());
    };
    auto listing = [](const char* x) {
        return fmt::format(
            R"({{"assets":[{{"id":"y","remote_url":"y.json"}},{{"id":"x","remote_url":"{}","type":"json"}}]}})", x);
    };
    // The assets are listed here as an object with numbered keys, while listing() writes an array;
    // both forms have to be understood when old and new are compared.
    load("1", "config/a.json",
         R"({"assets": {"0": {"id": "x", "remote_url": "x1.json", "type": "json"},
                        "1": {"id": "y", "remote_url": "y.json"}}})");
    for (auto* name : {"x1.json", "y.json"}) {
        first.put(name, "1");
        ask(file(name));
    }
    news(2);
    Folder cache(root / "cache");
    EXPECT_TRUE(cache.has("x1.json"));
    load("2", "config/b.json", listing("x2.json"));
    // Asset x moved from x1.json to x2.json, so its old copy is deleted. Asset y kept its address
    // and so its copy, though it now stands first in the list.
    EXPECT_FALSE(cache.has("x1.json"));
    EXPECT_TRUE(cache.has("y.json"));
    // The server offers "{}", but version 2 is already kept, so the earlier settings stay.
    EXPECT_EQ(load("2", "config/b.json", "{}"), listing("x2.json"));

    // Without a version they may change at any time.
    for (auto* settings : {R"({"a":1})", R"({"a":2})"}) EXPECT_EQ(load("0", "config/b.json", settings), settings);
}

TEST_F(AssetLoaderTest, ACompactRigIsKeptWrittenOut) {
    // The second key is empty and means "as before". It has to be written out with the x of 5 from
    // the first key.
    first.put("rig.json", R"({"scon_version": "1", "entity": [{"animation": [{"mainline": {"key": []}, "timeline": [
        {"id": 0, "key": [{"id": 0, "object": {"x": 5}}, {}]}]}]}]})");
    ask(file("rig.json", "1", AssetVO::TYPE_SCML));
    news();
    // Reads the copy on disk rather than the answer, as it is the written-out form that must be
    // kept, with its "restored" mark.
    auto kept = parseJson(*Folder(root / "cache").read("rig.json"));
    EXPECT_EQ(whole(kept["restored"]), 1);
    EXPECT_EQ(whole(kept["entity"][0]["animation"][0]["timeline"][0]["key"][1]["object"]["x"]), 5);
}

TEST_F(AssetLoaderTest, NoAddressLeadsOutOfTheCache) {
    // The path names the game's own settings file as seen from the cache folder, and the server
    // does have something to send for it.
    first.put("../documents/slots_app_state.json", "{}");
    first.put("a.json", "[1]");
    auto before = fs::file_size(root / "documents/slots_app_state.json");
    ask(file("../documents/slots_app_state.json", "7"));
    auto disguised = file("a.json", "7");
    // The address is harmless this time, but the name to keep it under leads out of the folder.
    disguised->cacheName = "../documents/slots_app_state.json";
    ask(disguised);
    news(2);
    // The settings file keeps its size, and no version is noted for a.json, since no copy was kept
    // under it.
    EXPECT_EQ(fs::file_size(root / "documents/slots_app_state.json"), before);
    EXPECT_EQ(settings->getProperty("a.json"), "");
}

} // namespace
} // namespace zumo
