/*
 * Turns a batch of calls into one answer. answer() checks the size and hands the calls in order to
 * answerOne(), which checks the session, looks for a stored answer and otherwise lets play() run
 * the handler. Each call has a Change of its own, so a failed one does not undo those before it.
 * What it wrote, the saved player and the remembered answer stay together or not at all. A login
 * puts its player and session into the batch, where later calls and the reply find them.
 */
#include "server/core/Gateway.h"

#include "runtime/core/Digest.h"
#include "server/core/Bounds.h"
#include "server/core/Change.h"
#include "server/core/Journal.h"
#include "server/core/Say.h"

namespace zumo::server {

namespace {
// Counted in calls for each player, not in batches. It must not fall below mostCalls, or a full
// batch would push out its own first answers before it could be sent again.
constexpr int answersKept = 20;
constexpr std::size_t mostCalls = 8; // a client sends one at a time

/// A request as a text that is the same on every road: the socket's loses the kinds of numbers, the order of keys and
/// the difference between an empty record and an empty list.
void spell(const Value& value, std::string& out) {
    // A record {"b": 2, "a": "1"} becomes "(a=1;b=2;)", whichever key came first and whether the 1
    // was a number or a text.
    if ((value.isList() || value.isRecord()) && !value.empty()) {
        auto members = value.members();
        std::ranges::sort(members, {}, &Value::Member::first);
        out += '(';
        for (auto& [key, member] : members) {
            out += key + '=';
            spell(member, out);
        }
        for (auto& item : value.items()) spell(item, out);
        out += ')';
    } else {
        out += text(value) + ';';
    }
}

/// One call that failed, and a whole batch that did: the second is shown to the player and starts the game anew.
Value refused(int reason, std::string_view message) { return Value::record({{"err", reason}, {"message", message}}); }
Value failure(std::string_view message) { return Value::record({{"code", 500}, {"message", message}}); }
} // namespace

Gateway::Gateway(Services& services, StagedAnswers& staged) : _services(services), _staged(staged) {
    // The map keeps pointers and names that belong to these lists, so they must outlive the
    // gateway. Of two calls with the same name the first one stays.
    for (auto calls : {playerCalls(), machineCalls(), classicCalls(), bonusCalls(), gambleCalls(), timedBonusCalls(),
                       lobbyCalls(), friendCalls(), giftCalls(), profileCalls(), storeCalls(), operatorCalls(),
                       freePlayCalls(), replayCalls(), tournamentCalls(), hostCalls()})
        for (auto& api : calls) _calls.emplace(api.name, &api);
    _services.database.run("CREATE TABLE IF NOT EXISTS answers (player TEXT, sequence INTEGER, place INTEGER, "
                           "sent_at REAL, request TEXT NOT NULL, answer TEXT NOT NULL, "
                           "PRIMARY KEY (player, sequence, place)) WITHOUT ROWID");
    if (_services.database.run("PRAGMA table_info(answers)").size() <= 6)
        _services.database.run("ALTER TABLE answers ADD COLUMN came INTEGER NOT NULL DEFAULT 0");
}

Gateway::Reply Gateway::answer(const Value& message, std::string_view via) {
    checkBounds(message);
    if (message["requests"].size() > mostCalls) throw DataError("too many calls at once");
    auto& meta = message["meta"];
    Batch batch{whole(meta["api_seq"]), number(meta["ts"], 0), whole(meta["is_retry"]) == 1, PlayerId(meta["user_id"]),
                text(meta["session_hash"])};
    Reply reply;
    auto response = Value::list();
    Value error;
    for (auto& request : message["requests"].items()) {
        auto name = text(request[0]);
        // Each call overwrites this, so the road, and api_seq below, see only what was staged for
        // the last one.
        reply.staged = _staged.take(name);
        auto entry = answerOne(batch, static_cast<int>(response.size()), request, reply.staged);
        if (reply.staged.has("error")) error = reply.staged["error"];
        // A client whose session is gone can do nothing but start again; this makes it say so to the player.
        if (whole(entry["err"]) == Refusal::notLoggedIn)
            error = failure("Your session has ended. Select OKAY to start again.");
        // Once the batch has an error, the log shows it in place of the entry, for the calls that
        // follow as well.
        _services.journal.write(_services.milliseconds(), via, name, request[1], error.isMissing() ? entry : error);
        response.push(entry);
    }
    if (response.empty()) {
        error = failure("This is no batch of calls");
        _services.journal.write(_services.milliseconds(), via, "", message, error);
    }
    auto sequence = reply.staged.has("api_seq") ? reply.staged["api_seq"] : Value(text(meta["api_seq"]));
    reply.answer = Value::record({{"meta", Value::record({{"api_seq", sequence},
                                                          {"session_hash", batch.session},
                                                          {"session_time", std::to_string(_services.seconds())}})},
                                  {"response", response}});
    if (!error.isMissing()) reply.answer.set("error", error);
    reply.answer = _services.speech.dressed(reply.answer);
    return reply;
}

Value Gateway::answerOne(Batch& batch, int place, const Value& request, const Value& staged) {
    try {
        // Comes before the lookup and the Change, so a staged failure alters nothing and is not
        // remembered.
        if (staged.has("err") || staged.has("error"))
            throw Refusal(staged.has("err") ? static_cast<Refusal::Reason>(whole(staged["err"])) : Refusal::broken,
                          "as the test asked");
        auto call = _calls.find(request[0].asText());
        if (call == _calls.end()) throw Refusal(Refusal::unknown, "there is no call " + text(request[0]));
        auto& api = *call->second;
        std::string spelt;
        // Covers the name and the parameters; only the digest is stored and compared.
        spell(request, spelt);
        spelt = md5Hex(spelt);
        Player player;
        // A login has no session to show yet. For the others the session is checked first, so that
        // a stored answer goes only to the player it was given to.
        if (api.kind != Api::login) {
            player = caller(batch, request[1]);
            if (auto before = givenBefore(batch, place, spelt)) return *before;
        }
        // Opened before the handler runs: whatever is thrown from here to keep() rolls back all it
        // wrote.
        Change change(_services, api.kind == Api::lasting ? Database::lasting : Database::usual);
        const auto bonusGame = text(request[1]["bonus_game_id"]);
        auto entry =
            _services.speech.answer(api.name, play(batch, api, std::move(player), request[1], staged), bonusGame);
        if (staged.has("answer")) {
            entry = entry.clone(); // parts of it may belong to the content
            mergeInto(entry, staged["answer"]);
        }
        // Stored as the client gets it, with what a test merged in, and before keep(), so that a
        // change never stands without the answer that stops it from being done twice.
        if (api.kind != Api::login) remember(batch, place, spelt, entry);
        change.keep();
        return entry;
    } catch (const Refusal& refusal) {
        // The Change is gone by now and its writes with it. Nothing was remembered either, so the
        // same call sent again is tried afresh.
        auto entry = refused(refusal.reason, refusal.what());
        if (refusal.told.isRecord()) {
            const auto told = _services.speech.answer(text(request[0]), refusal.told);
            for (auto& [key, value] : told.members()) entry.set(key, value);
        }
        return entry;
    } catch (const std::exception& e) {
        // The cause is told here only; the client gets a general message, and the batch goes on
        // with its next call.
        say(fmt::format("{}: {}", text(request[0]), e.what()));
        return refused(Refusal::broken, "the server made a mistake");
    }
}

Player Gateway::caller(const Batch& batch, const Value& parameters) const {
    auto player = _services.players.find(batch.player);
    // The test for an empty session matters: a player who has none would otherwise match a batch
    // that shows none.
    if (!player || player->session.empty() || player->session != batch.session)
        throw Refusal(Refusal::notLoggedIn, "not logged in");
    if (PlayerId named(parameters["user_id"]); !named.empty() && named != batch.player)
        throw Refusal(Refusal::notAllowed, "in the name of another player");
    return *player;
}

Value Gateway::play(Batch& batch, const Api& api, Player player, const Value& parameters, const Value& staged) {
    const Players::Answering his(_services.players, player);
    // The handler changes player through the call; the comparison below spares a write when
    // nothing differs.
    const auto before = player;
    Call call{_services, parameters, player, staged};
    auto entry = api.answer(call);
    if (api.kind == Api::login) {
        // The client counts its batches anew from here on.
        _services.database.run("DELETE FROM answers WHERE player = ?", {player.id});
        // Both answers to a login that was sent twice must open the same door.
        if (!batch.isRetry || player.session.empty()) player.session = newToken();
        player.pack = _services.content.version();
        batch.player = player.id;
        batch.session = player.session;
    }
    if (player != before) _services.players.save(player);
    return entry;
}

// The place in the batch is part of the key, and the request must be the same, too, so a sequence
// number used again for something else runs as a new call. With a row sent at 100, a batch that is
// no retry gets the stored answer if it was sent at 98, but is done anew if sent at 105.
std::optional<Value> Gateway::givenBefore(const Batch& batch, int place, const std::string& request) const {
    auto rows = _services.database.run("SELECT sent_at, request, answer FROM answers "
                                       "WHERE player = ? AND sequence = ? AND place = ?",
                                       {batch.player, batch.sequence, place});
    if (rows.empty() || rows.front()["request"].asText() != request) return {};
    // The first sending may arrive after the second; it says that it is no retry, but it is the older one.
    if (!batch.isRetry && batch.sentAt > number(rows.front()["sent_at"])) return {};
    return parseJson(rows.front()["answer"].asText(), "stored answer");
}

// Must run inside the caller's Change. The maximum over no rows still gives one row, so front() is
// there for a player's first answer, too.
void Gateway::remember(const Batch& batch, int place, const std::string& request, const Value& entry) {
    auto& database = _services.database;
    // By their arrival: the numbers are the client's, and may be anything.
    const auto came =
        whole(database.run("SELECT max(came) AS last FROM answers WHERE player = ?", {batch.player}).front()["last"]) +
        1;
    database.run("INSERT OR REPLACE INTO answers (player, sequence, place, sent_at, request, answer, came) "
                 "VALUES (?, ?, ?, ?, ?, ?, ?)",
                 {batch.player, batch.sequence, place, batch.sentAt, request, toJson(entry), came});
    // With came at 25, all up to 5 go and 6 to 25 stay.
    database.run("DELETE FROM answers WHERE player = ? AND came <= ?", {batch.player, came - answersKept});
}

} // namespace zumo::server
