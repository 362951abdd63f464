/*
 * Plays the publisher's side for one player, out of a JSON file and a log. The balance is nowhere
 * stored as one number: it is the file's tokens plus _sold plus _played. The constructor fills the
 * models, takes up the last logged totals in remember() and then listens to the game. Bets and
 * wins come in through adjust(), purchases through sell(), edits of the file through
 * readPageAgain(). Each changes its part of the sum first and then writes a log line; events
 * follow last, so that listeners find the new balance.
 */
#include "slots/host/LocalHost.h"

#include "runtime/core/Json.h"
#include "runtime/core/Log.h"
#include "runtime/core/Loop.h"
#include "runtime/storage/Folder.h"
#include "slots/host/HostUtils.h"

#include <algorithm>

namespace zumo {

namespace {
constexpr std::int64_t soldAtOnce = 10000; // unless the file says otherwise

template<class T>
void fill(std::vector<T>& list, const Value& items) {
    list.clear();
    for (auto& item : items.items()) ObjectUtils::marshal(item, list.emplace_back());
}
} // namespace

LocalHost::LocalHost(std::filesystem::path file, std::string key) : _file(std::move(file)), _key(std::move(key)) {
    auto written = readFile(_file);
    if (!written) throw std::runtime_error(fmt::format("{}: cannot be read", _file.string()));
    _page = parseJson(_text = *written, _file.string());
    if (whole(_page["id"]) <= 0) throw std::runtime_error(fmt::format("{}: has no player's \"id\"", _file.string()));

    setRawflashVarsData(ObjectUtils::mergeDynamicObjects(_page["page"], Value::record({{"userId", _page["id"]}})));
    setRawProfileData(ObjectUtils::mergeDynamicObjects(Value::record({{"fname", _page["name"]}}), _page["profile"]));
    setRawFriendData(_page["friends"]);
    setRawInventory(_page["inventory"]);
    setRawGiftMessages(_page["gifts"]);
    // The map goes before the player's part of it, which is written into the map created here.
    setRawPMapConfigData(_page["map"]);
    setRawPMapPlayerData(_page["map_player"]);
    setRawCurrentCharm(HALResourceModel(_page["charm"]));

    // Must come before the first note(): it opens the log and restores the totals, and an earlier
    // line would carry zeros instead.
    remember();
    DebugUtils::console = [this](const std::string& text) { note("console.log", Value::record({{"text", text}})); };
    DebugUtils::log(ObjectUtils::traceObj(_page), "page", DebugUtils::VERBOSE);
    DebugUtils::log(ObjectUtils::listed(fieldsOf(_profile)), "player");

    _dispatcher->addListener(AdjustTokensEvent::PLACE_BET, this, &LocalHost::onBet);
    _dispatcher->addListener(AdjustTokensEvent::WIN_TOKENS, this, &LocalHost::onWin);
    _dispatcher->addListener(AnalyticTrackingEvent::TRACK, this, &LocalHost::onTracked);
    _dispatcher->addListener(GUIEvent::QUIT_GAME, this, &LocalHost::onQuitGame);
    _dispatcher->addListener(ShowPurchaseDialogEvent::SHOW_PURCHASE_DIALOG, this, &LocalHost::onPurchaseDialog);
    Loop::current().realClock().every(1, this, &LocalHost::readPageAgain);
}

// The console function holds a bare this and would otherwise outlive the host.
LocalHost::~LocalHost() { DebugUtils::console = {}; }

Ref<HostStartData> LocalHost::startData() {
    auto data = make<HostStartData>();
    data->eventDispatcher = _dispatcher;
    data->playerManager = Ref<IPlayerManager>(this);
    data->roomId = text(_page["room"]);
    // Captures a bare this, so it must not be called once the host is gone.
    data->ticket = [this] { return ticket(); };
    return data;
}

void LocalHost::remember() {
    auto log = _file;
    log += ".log";
    // Searched from the end for a line whose number is not 0. With lines A and B, both ended, the
    // first round sees the empty rest behind B, the second parses B, and A is tried only if B
    // gives no number.
    auto written = readFile(log).value_or("");
    // A line that was being written when the lights went out tells nothing.
    for (std::size_t end = written.size(); end > 0 && _number == 0;) {
        auto begin = written.rfind('\n', end - 1);
        begin = begin == written.npos ? 0 : begin + 1;
        log::guarded("LocalHost", [&] {
            auto line = begin == end ? Value() : parseJson(std::string_view(written).substr(begin, end - begin));
            _played = whole(line["played"]);
            _sold = whole(line["sold"]);
            _gameState = line["state"];
            _number = whole(line["number"]);
        });
        end = begin == 0 ? 0 : begin - 1;
    }
    _log.open(log, std::ios::app);
    // Ends a line that was cut off, so that the next one starts on its own and can be parsed.
    if (!written.empty() && !written.ends_with('\n')) _log << '\n';
}

void LocalHost::note(std::string_view event, const Value& more) {
    // Later than all that was ever signed, also when somebody has removed the log.
    _number = std::max(_number + 1, Loop::current().wallMilliseconds());
    auto line = ObjectUtils::mergeDynamicObjects(
        ObjectUtils::mergeDynamicObjects(Value::record({{"event", event}}), more),
        Value::record({{"tokens", tokens()}, {"played", _played}, {"sold", _sold}, {"number", _number}}));
    // Repeated in each line once there is a state, because remember() takes it from a single line.
    if (present(_gameState)) line.set("state", _gameState);
    _log << JSONUtils::encode(line) << std::endl; // now: the game may be killed at any moment
    if (!_log) log::error("LocalHost", "cannot write the host's log");
}

void LocalHost::raise(std::string_view name) {
    _dispatcher->dispatch<PlayerManagerEvent>(EventType::named(fmt::format("PlayerManagerEvent_{}", name)), tokens());
}

HostStartData::Ticket LocalHost::ticket() {
    // Written first, so that the ticket carries the number of its own log line and a restart goes
    // on above it.
    note("ticket");
    HostTicket said{.player = std::to_string(whole(_page["id"])),
                    .name = _profile.fname,
                    .tokens = tokens(),
                    .played = _played,
                    .number = _number};
    return {said, said.signedWith(_key)};
}

void LocalHost::readPageAgain() {
    auto written = readFile(_file);
    if (!written || *written == _text) return;
    // Kept before parsing: a half-written text is tried once, and the finished one differs from it
    // and is read on a later round.
    _text = *written;
    auto page = JSONUtils::decode(_text);
    if (!page.isRecord()) return; // somebody is still writing
    // Taken while _page is still the old one. With 5000 in the file and 200 lost in play this is
    // 4800; a new figure of 6000 then makes 5800, and the loss stays counted.
    auto before = tokens();
    bool wasPaused = truthy(_page["paused"]);
    _page = page;
    if (tokens() != before) {
        note("changed");
        raise("TOKEN_BALANCE_CHANGE");
    }
    if (bool isPaused = truthy(_page["paused"]); isPaused != wasPaused) {
        note(isPaused ? "paused" : "resumed");
        _dispatcher->dispatch<PlatformNotificationEvent>(isPaused ? PlatformNotificationEvent::PAUSE_GAME
                                                                  : PlatformNotificationEvent::RESUME_GAME);
    }
}

void LocalHost::adjust(AdjustTokensEvent& event, std::int64_t tokens) {
    // A bet of 50 arrives here as -50 and turns 5000 tokens into 4950.
    _played += tokens;
    auto vo = event.vo;
    note(event.type().text(), fieldsOf(vo));
}

void LocalHost::onTracked(AnalyticTrackingEvent& event) {
    auto vo = event.vo;
    note(event.type().text(), fieldsOf(vo));
}

void LocalHost::onQuitGame() {
    note(GUIEvent::QUIT_GAME.text());
    if (onQuit) onQuit();
}

/// It asks no questions: whoever wants tokens gets them a moment later.
void LocalHost::onPurchaseDialog(ShowPurchaseDialogEvent& event) {
    note(event.type().text(),
         Value::record({{"suggestedMinimum", event.suggestedMinimum}, {"startTab", event.startTab}}));
    // A pack of 0 or less turns sales off. Otherwise the larger figure is sold: 10000 against a
    // wish for 25000 gives 25000.
    auto pack = _page.has("sells") ? whole(_page["sells"]) : soldAtOnce;
    if (pack <= 0) return;
    auto tokens = std::max(pack, event.suggestedMinimum);
    Loop::current().realClock().after(1, this, [this, tokens] { sell(tokens); });
}

void LocalHost::sell(std::int64_t tokens) {
    _sold += tokens;
    note("sold", Value::record({{"amount", tokens}}));
    raise("PURCHASE_TOKENS_COMPLETE");
}

// The pointer goes into _inventory and lasts until the next setRawInventory(). Of equal ids the
// first is found.
const InventoryItemModel* LocalHost::getInventoryItem(std::int32_t id) const {
    auto found = std::ranges::find(_inventory, id, &InventoryItemModel::itemId);
    return found == _inventory.end() ? nullptr : &*found;
}

void LocalHost::setRawProfileData(const Value& profile) { ObjectUtils::marshal(profile, _profile); }
void LocalHost::setRawFriendData(const Value& friends) { fill(_friends, friends); }
void LocalHost::setRawInventory(const Value& items) { fill(_inventory, items); }
void LocalHost::setRawGiftMessages(const Value& messages) { fill(_gifts, messages); }
// A new map knows nothing of the progress set on the old one, so setRawPMapPlayerData() has to
// follow.
void LocalHost::setRawPMapConfigData(const Value& map) { _settings->progressionMap = PMapModel::factory(map); }
void LocalHost::setRawPMapPlayerData(const Value& map) { _settings->progressionMap->setPlayerData(map); }
void LocalHost::setRawCurrentCharm(const HALResourceModel& charm) { _charm = CharmItemModel(charm); }

// All that the host's services would tell stands in its file.
void LocalHost::refreshTokenBalance() {
    // May raise TOKEN_BALANCE_CHANGE by itself; the end of the load is told in either case.
    readPageAgain();
    raise("TOKEN_LOAD_COMPLETE");
}
void LocalHost::requestFriendsList(bool) {
    setRawFriendData(_page["friends"]);
    raise("FRIENDS_LOAD_COMPLETE");
}
void LocalHost::requestInventory() {
    setRawInventory(_page["inventory"]);
    raise("INVENTORY_LOAD_COMPLETE");
}
void LocalHost::requestGiftMessages() {
    setRawGiftMessages(_page["gifts"]);
    raise("GIFT_MESSAGES_CHANGE");
}
void LocalHost::refreshPMapUserData() {
    setRawPMapPlayerData(_page["map_player"]);
    raise("PMAP_LOAD_COMPLETE");
}
void LocalHost::refreshCurrentCharm() {
    setRawCurrentCharm(HALResourceModel(_page["charm"]));
    raise("CHARM_LOAD_COMPLETE");
}
void LocalHost::localGameState(const Value& state) {
    // Reaches the log with the next line of whatever event; saveGameState() makes sure that there
    // is one now.
    _gameState = state;
    raise("GAMESTATE_CHANGE");
}
void LocalHost::saveGameState() {
    note("state");
    raise("GAMESTATE_SAVED");
}

} // namespace zumo
