/*
 * Answers the calls that extensions make to a phone, from a table of handlers, a set of fixed
 * texts and ids drawn at random. call() notes a call in the log first and then looks for its
 * answer in that order. Handlers answer by return value, by raising a status on the calling
 * extension, or both; what takes the player time is said a second later on the real clock. Lasting
 * facts live in _state, which goes to disk only through save(), so a change to it has to be
 * followed by one. The session and the signing keys are kept apart in _secrets, and the player's
 * social id in a file of the neighbour folder.
 */
#include "runtime/device/LocalDevice.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "runtime/core/Log.h"
#include "runtime/core/Loop.h"
#include "runtime/device/SocialName.h"
#include "runtime/device/SocialToken.h"
#include "runtime/net/HttpClient.h"
#include "runtime/storage/StartRecord.h"

#include <random>

namespace zumo {

namespace {
constexpr const char* stateFile = "state.json";
constexpr const char* personFile = "person.json";
constexpr std::size_t rememberedCalls = 1000;
constexpr std::int64_t firstFriend = 100000000000001; // as long as the network's ids are

// digits must not be empty: the distribution includes both its ends, hence size() - 1, which would
// wrap around for an empty text.
std::string randomDigits(std::string_view digits, std::size_t count) {
    std::random_device random;
    std::uniform_int_distribution<std::size_t> any(0, digits.size() - 1);
    std::string text;
    while (text.size() < count) text += digits[any(random)];
    return text;
}
constexpr std::string_view decimal = "0123456789", hexDigits = "0123456789abcdef";

// One row for id(): which characters an id is drawn from and how many of them it has.
struct IdForm {
    std::string_view name, digits;
    std::size_t length;
};
/// Ids by the function that tells them, in the forms that phones give them.
constexpr IdForm idForms[] = {
    {"getUDID", hexDigits, 32},  {"getOpenUDID", hexDigits, 40},      {"getAndroidID", hexDigits, 16},
    {"getIMEI", decimal, 15},    {"getRawMacAddress", hexDigits, 12}, {"pushId", hexDigits, 64},
    {"socialUser", decimal, 15},
};

// The constructor copies these into behaviour.facts, where they can be changed for one device.
// std::less<> lets call() search by string_view without building a string.
const std::map<std::string, std::string, std::less<>> ordinaryFacts = {
    {"getCountryCode", "US"},
    {"getCountryName", "United States"},
    {"getCurrentLocale", "en_US"},
    {"getSystemLocale", "en_US"},
    {"getDeviceName", "Slots Zumo desktop"},
    {"getMachineName", "desktop"},
    {"getDeviceModel", "Desktop"},
    {"getManufacturer", "Zumo"},
    {"getDeviceVersionRelease", "4.4"},
    {"getSystemName", "Linux"},
    {"getSystemVersion", "4.4"},
};
} // namespace

/// What the device knows how to do; anything else is noted and answered with nothing.
struct LocalDevice::Function {
    using Handler = std::function<Value(LocalDevice&, NativeExtension&, const Arguments&)>;
    // Gets at least six arguments, since call() pads them, and so may index up to 5 unchecked.
    Handler run;
    // An index into the arguments; -1 hides none. With 1, as for "init", the arguments a, b are
    // noted as a, "...".
    int secretArgument = -1; ///< never written down
};

// The name alone picks the handler, whichever extension calls, so two extensions with a function
// of the same name share one entry. A new function that receives a token or key needs its index
// here, or note() writes it to the log in full.
const std::map<std::string_view, LocalDevice::Function> LocalDevice::functions = {
    {"isTablet", {[](auto& device, auto&, auto&) { return device.behaviour.isTablet; }}},
    {"getDocumentDirectoryPath",
     {[](auto& device, auto&, auto&) { return device._folders.documents.root().string(); }}},
    {"getCacheDirectoryPath", {[](auto& device, auto&, auto&) { return device._folders.cache.root().string(); }}},
    {"setNotification", {&LocalDevice::setNotification}},
    {"cancelAllLocalNotifications", {&LocalDevice::cancelNotifications}},
    {"registerForAPNS", {&LocalDevice::registerForPush}},
    {"getPushNoticationTrack", {[](auto& device, auto&, auto&) { return device.behaviour.pushMessage; }}},
    {"openUrl", {[](auto& device, auto&, auto& arguments) {
         if (device.onPage) device.onPage(text(arguments[0]));
         return Value();
     }}},
    {"LaunchEmail", {[](auto& device, auto&, auto& arguments) { // in the mail program of the computer
         // The three texts are escaped one by one, so that an & or ? in a subject or body does not
         // end its field of the address.
         if (device.onPage)
             device.onPage(fmt::format("mailto:{}?subject={}&body={}", percentEncoded(text(arguments[0])),
                                       percentEncoded(text(arguments[1])), percentEncoded(text(arguments[2]))));
         return Value();
     }}},
    {"IsMailComposerAvailable", {[](auto&, auto&, auto&) { return true; }}},

    {"init", {&LocalDevice::initSocial, 1}},
    {"isSessionOpen", {[](auto& device, auto&, auto&) { return !device._secrets.get("session").empty(); }}},
    {"getAccessToken", {[](auto& device, auto&, auto&) { return device._secrets.get("session"); }}},
    {"openSessionWithPermissions", {&LocalDevice::signIn}},
    {"fbLogout", {&LocalDevice::signOut}},
    {"requestWithGraphPath", {&LocalDevice::askGraph, 2}},
    {"openInviteRequestDialog",
     {[](auto& device, auto& caller, auto&) { return device.answerRequest(caller), Value(); }, 0}},
    {"postFeedWithoutDialog",
     {[](auto& device, auto& caller, auto&) { return device.answerRequest(caller), Value(); }}},
    {"pixelConversionUpdate", {[](auto&, auto&, auto&) { return Value(); }, 0}},
    {"publishInstall", {[](auto&, auto&, auto&) { return Value(); }}},
    {"setClientToken", {[](auto&, auto&, auto&) { return Value(); }, 0}},

    {"isAvailable", {[](auto& device, auto& caller, auto&) {
         // The status is raised before the call returns, so the extension hears it ahead of the
         // answer, and both say the same.
         caller.raise("billing.supportStatus", device.behaviour.canPay ? "1" : "0");
         return device.behaviour.canPay;
     }}},
    {"startPayment", {&LocalDevice::pay}},
    {"finishTransaction", {&LocalDevice::finishPurchase}},
    {"restoreTransactions", {&LocalDevice::restorePurchases}},

    {"create", {[](auto&, auto&, auto&) { return Value(); }, 1}},
    {"start", {[](auto&, auto&, auto&) { return Value(); }, 1}},
    {"connect", {[](auto&, auto&, auto&) { return Value(); }, 1}},

    {"isSupported", {[](auto&, auto&, auto&) { return true; }}},
    {"isVideoAvailable", {[](auto& device, auto&, auto&) { return device.behaviour.hasVideo; }}},
    {"showVideo", {&LocalDevice::showVideo}},
    {"setCustomId", {[](auto& device, auto&, auto& arguments) {
         // Kept for payForVideo(), which names this user to the server. Without a save() here it
         // reaches the disk with the next change that saves.
         device._state.set("videoUser", arguments[0]);
         return Value();
     }}},
};

// _folder is made from _folders and _secrets from _folder, so their order in the class must stay
// as it is.
LocalDevice::LocalDevice(Folders folders)
    : _folders(std::move(folders)), _folder(_folders.documents.folder("device")), _secrets(_folder) {
    behaviour.facts = ordinaryFacts;
    // Ids count up from firstFriend by the size of the list so far: Alex gets 100000000000001,
    // Charlie 100000000000002, Sasha 100000000000006.
    for (auto* name : {"Alex", "Charlie", "Dana", "Jamie", "Kim", "Sasha"})
        behaviour.friends.push(
            Value::record({{"id", std::to_string(firstFriend + behaviour.friends.size())}, {"name", name}}));
    const StartRecord kept(_folder, stateFile);
    _state = kept.values;
    // A first start or a damaged file leaves these out. The rest of the code goes through them
    // without asking, so they are made here, before anything reads them.
    for (auto* list : {"notifications", "purchases"})
        if (!_state[list].isList()) _state.set(list, Value::list());
    if (!_state["ids"].isRecord()) _state.set("ids", Value::record());
    // What came due while nobody ran is past: a crowd of old reminders at the next start helps nobody.
    Value waiting = Value::list();
    for (auto& one : _state["notifications"].items())
        if (whole(one["at"]) > Loop::current().wallMilliseconds()) waiting.push(one);
    _state.set("notifications", waiting);
    // Where this finds nobody, an id still among the game's data is carried over: person() gets it
    // from id(), which returns what is there instead of drawing, and writes it to the neighbour
    // folder.
    _person = text(StartRecord(_folders.neighbour, personFile).values["id"]);
    // Among the game's data he stays only until a start has found him in the other place.
    if (Value ids = _state["ids"]; !_person.empty())
        ids.erase("socialUser");
    else if (ids.has("socialUser"))
        person();
    save();
    behaviour.socialKey = keptKey("socialKey");
    behaviour.storeKey = keptKey("storeKey");
    behaviour.hostKey = keptKey("hostKey");
    // Reminders are looked at once a second, so one may show up to about a second after its time.
    Loop::current().realClock().every(1, this, &LocalDevice::showDueNotifications);
    if (!kept.isLost) return;
    // Servers know a guest by the ids that were there.
    Loop::current().realClock().after(1, this, [this] {
        // notify is still empty while the constructor runs; the second's delay gives the owner of
        // the device time to set it.
        if (notify)
            notify("A new guest",
                   "The file with your guest account is damaged, so you're starting over. If your account "
                   "was connected to your friends, connect again and everything is back.");
    });
}

// Draws the key at the first start and reads it back at later ones, so that what was signed before
// a restart still fits. 64 hex digits make 256 bits.
std::string LocalDevice::keptKey(std::string_view name) {
    auto key = _secrets.get(name);
    if (key.empty()) _secrets.set(name, key = randomDigits(hexDigits, 64));
    return key;
}

void LocalDevice::save() { _folder.write(stateFile, toJson(_state, true)); }

// Draws an id when it is first asked for and saves it at once, so that the next start tells the
// same. A name without a form gives an empty text, which call() turns into an empty Value.
std::string LocalDevice::id(std::string_view name) {
    auto form = std::ranges::find(idForms, name, &IdForm::name);
    if (form == std::end(idForms)) return {};
    // This copy must share its record with _state, or save() would miss the id that is set through
    // it.
    Value ids = _state["ids"];
    if (!ids.has(name)) {
        ids.set(name, randomDigits(form->digits, form->length));
        save();
    }
    return ids[name].asText();
}

// The first call of a new installation draws the id and writes it to the neighbour folder; later
// calls answer from _person.
std::string LocalDevice::person() {
    if (_person.empty()) {
        _person = id("socialUser");
        _folders.neighbour.write(personFile, toJson(Value::record({{"id", _person}}), true));
    }
    return _person;
}

/// The log begins with the first line: a start that finds the game running ends before, and leaves that game's alone.
void LocalDevice::write(const Value& line) {
    if (!_log.is_open()) _log.open(*_folder.path("log"), std::ios::trunc);
    // endl flushes line by line, so the log is complete up to the last call even when the game
    // ends abruptly.
    _log << toJson(line) << std::endl;
}

void LocalDevice::note(const NativeExtension& caller, std::string_view function, const Arguments& arguments,
                       int secret) {
    Value shown = Value::list();
    // The size of shown is the index of the argument about to be added, which is how the secret
    // one is recognised.
    for (auto& argument : arguments) shown.push(static_cast<int>(shown.size()) == secret ? Value("...") : argument);
    write(Value::record({{"at", Loop::current().wallMilliseconds()},
                         {"extension", caller.id()},
                         {"function", function},
                         {"arguments", shown}}));
    // The masked list is what gets remembered, so asked() shows "..." for a secret as well.
    _calls.push_back({caller.id(), std::string(function), shown});
    // The 1001st call pushes out the oldest, which keeps a long game from filling the memory.
    if (_calls.size() > rememberedCalls) _calls.pop_front();
}

std::vector<LocalDevice::Call> LocalDevice::asked(std::string_view function) const {
    std::vector<Call> found;
    std::ranges::copy_if(_calls, std::back_inserter(found), [&](auto& call) { return call.function == function; });
    return found;
}

// The table goes first, then the facts, then the ids: "openUrl" runs a handler, "getCountryCode"
// gives "US" unless the facts were changed, "getUDID" gives 32 hex digits, and an unknown name
// gives an empty Value. A fact with the name of a table entry is therefore not reached.
Value LocalDevice::call(NativeExtension& caller, std::string_view function, const std::vector<Value>& arguments) {
    auto known = functions.find(function);
    note(caller, function, arguments, known == functions.end() ? -1 : known->second.secretArgument);
    if (known != functions.end()) {
        // A short call gets nothing where an argument is missing.
        auto all = arguments;
        all.resize(std::max<std::size_t>(all.size(), 6));
        return known->second.run(*this, caller, all);
    }
    if (auto fact = behaviour.facts.find(function); fact != behaviour.facts.end()) return fact->second;
    auto text = id(function);
    return text.empty() ? Value() : Value(text);
}

// Holds the extension weakly: a pending answer does not keep it alive, and one that comes too late
// is dropped.
LocalDevice::Say LocalDevice::sayTo(NativeExtension& caller) {
    return [weak = Weak<NativeExtension>(&caller)](std::string code, std::string level) {
        if (auto extension = weak.lock()) extension->raise(std::move(code), std::move(level));
    };
}
void LocalDevice::afterASecond(NativeExtension& caller, std::function<void(const Say&)> call) {
    // What the player began goes on when the game has been restarted meanwhile.
    Loop::current().realClock().after(1, this, [say = sayTo(caller), call = std::move(call)] { call(say); });
}

Value LocalDevice::setNotification(NativeExtension&, const Arguments& arguments) {
    // The fifth argument counts hours from now: 1.5 adds 5400000 ms. With 0 the reminder is due at
    // the next look.
    auto at = Loop::current().wallMilliseconds() + static_cast<std::int64_t>(number(arguments[4], 0) * 3'600'000);
    Value(_state["notifications"])
        .push(Value::record({{"title", arguments[0]},
                             {"tickerText", arguments[1]},
                             {"message", arguments[2]},
                             {"package", arguments[3]},
                             {"at", at}}));
    save();
    return {};
}
void LocalDevice::showDueNotifications() {
    Value waiting = _state["notifications"];
    auto now = Loop::current().wallMilliseconds();
    // i moves on only past reminders that still wait. After an erase the next one slides into the
    // same place, and the size is read anew each round.
    for (std::size_t i = 0; i < waiting.size();) {
        if (whole(waiting[i]["at"]) > now) {
            ++i;
            continue;
        }
        Value due = waiting[i];
        waiting.eraseItem(i);
        // Saved before it is shown, so that a game that ends in between does not show it again at
        // the next start.
        save();
        write(Value::record({{"at", now}, {"notification", due}}));
        if (notify) notify(text(due["title"]), text(due["message"]));
    }
}
Value LocalDevice::cancelNotifications(NativeExtension&, const Arguments&) {
    _state.set("notifications", Value::list());
    save();
    return {};
}
Value LocalDevice::registerForPush(NativeExtension& caller, const Arguments&) {
    caller.raise("PUSH_REG_ID_EVENT", id("pushId"));
    return "";
}

Value LocalDevice::initSocial(NativeExtension& caller, const Arguments&) {
    caller.raise("FB_INIT_EVENT", toJson(Value::record({{"access_token", _secrets.get("session")}})));
    return {};
}
// Three steps: after 0.1 s the game is told that it lost the front, after 1 s the answer is said,
// and only then, in a later turn of the loop, does it get the front back. Nothing is known yet
// when the call returns.
Value LocalDevice::signIn(NativeExtension& caller, const Arguments&) {
    // The network's own application comes to the front, once the game has shown that it heard the player; its answer is
    // there before the game is.
    auto turnTo = [this](bool active) {
        if (onActive) onActive(active);
    };
    Loop::current().realClock().after(0.1, this, [turnTo] { turnTo(false); });
    afterASecond(caller, [this, turnTo](const Say& say) {
        // Only a yes replaces the session; after a cancel or an error an earlier one stays as it
        // was.
        if (behaviour.signIn == Reply::yes) {
            SocialToken token{person(), socialNameOf(person()), randomDigits(hexDigits, 40)};
            _secrets.set("session", token.signedWith(behaviour.socialKey));
        }
        // In the order of Reply, whose number is the index: cancel is 1 and picks
        // OPEN_SESSION_CANCEL. A new Reply needs a row here and in answerRequest().
        const std::pair<const char*, const char*> answers[] = {
            {"OPEN_SESSION_SUCCESS", ""}, {"OPEN_SESSION_CANCEL", ""}, {"OPEN_SESSION_ERROR", "The sign-in failed"}};
        auto& [code, level] = answers[static_cast<int>(behaviour.signIn)];
        say(code, level);
        Loop::current().later(this, [turnTo] { turnTo(true); });
    });
    return {};
}
Value LocalDevice::signOut(NativeExtension&, const Arguments&) {
    _secrets.remove("session");
    return {};
}
// Names and values of the parameters come as two lists side by side, arguments[1] and
// arguments[2]. A path ending in "me/friends" gets the friends, other paths the player himself,
// and a token that is not the current session's replaces either with an error. The caller chooses
// the status to raise in arguments[4].
Value LocalDevice::askGraph(NativeExtension& caller, const Arguments& arguments) {
    auto path = arguments[0].asText();
    Value answer = Value::record({{"id", person()}, {"name", socialNameOf(person())}});
    if (path.ends_with("me/friends")) answer = Value::record({{"data", behaviour.friends}});
    // A token is good for as long as its session lasts.
    for (std::size_t i = 0; i < arguments[1].size(); ++i)
        if (arguments[1][i].asText() == "access_token" && arguments[2][i].asText() != _secrets.get("session"))
            answer = Value::record({{"error", Value::record({{"code", 190}})}});
    caller.raise(arguments[4].asText(), toJson(answer));
    return {};
}
// Invitations and posts share this answer, said a second later from behaviour.socialRequest as it
// stands by then.
void LocalDevice::answerRequest(NativeExtension& caller) {
    afterASecond(caller, [this](const Say& say) {
        const std::pair<const char*, const char*> answers[] = {
            {"REQUEST_SENT", "1"}, {"REQUEST_CANCELLED", ""}, {"REQUEST_FAILED", "The network did not answer"}};
        auto& [code, level] = answers[static_cast<int>(behaviour.socialRequest)];
        say(code, level);
    });
}

Value LocalDevice::pay(NativeExtension& caller, const Arguments& arguments) {
    // The arguments are captured by value, because the caller's list may be gone when the second
    // is over.
    afterASecond(caller, [this, arguments](const Say& say) {
        Value purchases = _state["purchases"];
        auto& product = arguments[0];
        // A product counts as owned until finishPurchase() takes it out, so buying it twice in a
        // row without finishing fails the second time.
        bool isOwned = std::ranges::any_of(purchases.items(), [&](auto& purchase) { return purchase[0] == product; });
        if (behaviour.payment == Reply::cancel) return say("billing.purchaseCancelled", "");
        if (behaviour.payment == Reply::fail || isOwned) return say("billing.purchaseFailed", "");

        // Kept as text, not as a record: the signature covers exactly these characters, and
        // writing the record anew could change them.
        auto purchase = toJson(Value::record({{"orderId", "local." + randomDigits(decimal, 16)},
                                              {"productId", product},
                                              {"purchaseTime", Loop::current().wallMilliseconds()},
                                              {"purchaseState", 0},
                                              {"developerPayload", arguments[1]},
                                              {"quantity", arguments[2]}}));
        auto signature = signatureHex(purchase, behaviour.storeKey);
        // The places matter: finishPurchase() compares 0, the product, and restorePurchases()
        // hands out 1 and 2, the text and its signature.
        purchases.push(Value::list({product, purchase, signature}));
        // On disk before the game hears of it, so that a purchase survives a game that ends at
        // this point and can be restored.
        save();
        say("billing.purchaseSucceeded", toJson(Value::list({purchase, signature})));
    });
    return {};
}
// Closes the first open purchase of the product; pay() lets no second one in. For a product
// without an open purchase it says confirmationFailed and changes nothing.
Value LocalDevice::finishPurchase(NativeExtension& caller, const Arguments& arguments) {
    Value purchases = _state["purchases"];
    for (std::size_t i = 0; i < purchases.size(); ++i) {
        if (purchases[i][0] != arguments[0]) continue;
        purchases.eraseItem(i);
        save();
        caller.raise("billing.confirmationSucceeded", arguments[0].asText());
        return {};
    }
    caller.raise("billing.confirmationFailed", arguments[0].asText());
    return {};
}
// Tells all open purchases in one list of pairs, each pair like the one from pay(). They stay open
// until finishPurchase() is called for them.
Value LocalDevice::restorePurchases(NativeExtension& caller, const Arguments&) {
    Value open = Value::list();
    for (auto& purchase : _state["purchases"].items()) open.push(Value::list({purchase[1], purchase[2]}));
    caller.raise("billing.purchaseStateChanged", toJson(open));
    return {};
}

Value LocalDevice::showVideo(NativeExtension& caller, const Arguments&) {
    caller.raise("rewardedVideo.status", "AdStarted");
    // AdFinished comes first in either case, then exactly one V4VCReward. A video that was broken
    // off, or a videoReward of 0, ends with "V4VCReward|false|0".
    auto ended = [this](const Say& say, bool whole) {
        say("rewardedVideo.status", "AdFinished");
        if (whole && behaviour.videoReward > 0)
            payForVideo(say);
        else
            say("rewardedVideo.status", "V4VCReward|false|0");
    };
    if (!playVideo) {
        afterASecond(caller, [ended](const Say& say) { ended(say, true); });
        return {};
    }
    // The player of the video may call back after the device has gone; ended uses this, so weak is
    // asked first.
    playVideo([weak = Weak<LocalDevice>(this), say = sayTo(caller), ended](bool whole) {
        if (weak) ended(say, whole);
    });
    return {};
}
/// The game's server hears of it from the service, so that nobody can claim what he has not seen.
void LocalDevice::payForVideo(const Say& say) {
    // With the usual reward this says "V4VCReward|true|2500", and after a refusal
    // "V4VCReward|false|0".
    auto paid = [this, say](bool done) {
        say("rewardedVideo.status", fmt::format("V4VCReward|{}|{}", done, done ? behaviour.videoReward : 0));
    };
    // Without a server to tell, the reward counts as paid at once.
    if (behaviour.rewardAddress.empty()) return paid(true);
    auto reward = toJson(Value::record({{"id", "video." + randomDigits(decimal, 16)},
                                        {"user", _state["videoUser"]},
                                        {"coins", behaviour.videoReward}}));
    // The game hears of the coins only after the server has answered, and an answer that is not ok
    // pays nothing. The signature is made over the very text that is sent as reward, with the key
    // that the server must share.
    _http->send(HttpRequest::form(behaviour.rewardAddress,
                                  {{"reward", reward}, {"signature", signatureHex(reward, behaviour.storeKey)}}),
                this, [paid](HttpResponse& response) { paid(response.ok()); });
}

} // namespace zumo
