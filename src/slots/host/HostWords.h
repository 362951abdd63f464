#pragma once

#include <stdexcept>
#include <string_view>

namespace zumo {

/// The names that the publisher's hosts have agreed on for what they count, ask and answer. The game needs few of them;
/// the others stand here so that whoever talks to a host finds them in one place.
namespace HostWords {
struct Word {
    std::string_view name, value;
};

inline constexpr Word words[] = {
    // What is counted: the category of an AnalyticsVO, its action and its label
    {"CAT_SESSION", "session"},
    {"CAT_LOADING", "load"},
    {"CAT_SPIN", "spin"},
    {"CAT_CASHOUT", "cashout"},
    {"CAT_PAYLINE", "payline"},
    {"CAT_BETVALUE", "betvalue"},
    {"CAT_PAYTABLE", "paytable"},
    {"CAT_SOUND", "sound"},
    {"CAT_INGAMEPURCHASE", "ingamepurchase"},
    {"CAT_MINIGAME", "minigame"},
    {"CAT_SHARE", "share"},
    {"CAT_LOWTOKEN", "lowtoken"},
    {"CAT_FULLSCREEN", "fullscreen"},
    {"CAT_FPS", "fps"},
    {"CAT_BADGE", "badge"},
    {"CAT_IDLE", "idle"},
    {"ACT_START", "start"},
    {"ACT_COMPLETE", "complete"},
    {"ACT_OUTCOME", "outcome"},
    {"ACT_OPEN", "open"},
    {"ACT_CLOSE", "close"},
    {"ACT_PING", "ping"},
    {"ACT_CHANGE", "change"},
    {"ACT_CLICK", "click"},
    {"ACT_EARNED", "earned"},
    {"ACT_OFFER", "offer"},
    {"ACT_IGNORE", "ignore"},
    {"ACT_PURCHASE", "purchase"},
    {"ACT_ACCEPT", "accept"},
    {"ACT_REDEEM", "redeem"},
    {"ACT_FIRSTSPINBET", "firstspinbet"},
    {"ACT_STARTUP", "startup"},
    {"ACT_SAMPLE", "sample"},
    {"ACT_SHARE", "share"},
    {"LAB_ON", "on"},
    {"LAB_OFF", "off"},
    {"LAB_INCREASE", "increase"},
    {"LAB_DECREASE", "decrease"},
    {"LAB_CLOSE", "close"},
    {"LAB_CANCEL", "cancel"},
    {"LAB_SHARE", "share"},
    {"LAB_LT_PURCHASE", "purchase"},
    {"LAB_LT_DECREASE", "decreasebet"},
    {"LAB_LT_OPTIONS", "tokenpage"},
    {"LAB_LT_CANCEL", "cancel"},
    {"LAB_LT_ERROR", "error"},
    {"LAB_LOAD_COMPLETE_SWFS", "swfsLoaded"},
    {"LAB_LOAD_COMPLETE_GAMECONFIG", "gameConfigLoaded"},
    {"LAB_LOAD_COMPLETE_ASSETSMANIFEST", "assetsManifestLoaded"},
    {"LAB_LOAD_COMPLETE_COREGAME", "coreGameLoaded"},
    {"LAB_LOAD_COMPLETE_FULLGAME", "fullGameLoaded"},
    // Parameters of requests, parts of their answers, keys of resources
    {"NAME_NODE_JSON", "jsonData"},
    {"NAME_NODE_BALANCE", "balance"},
    {"NAME_NODE_RESULT", "result"},
    {"NAME_NODE_BADGES", "badges"},
    {"NAME_NODE_INVENTORY", "inventory"},
    {"KEY_USER_ID", "userId"},
    {"KEY_GAME_ID", "gameId"},
    {"KEY_TEST_MODE", "test_mode"},
    {"KEY_CALL_ID", "call_id"},
    {"NAME_NODE_TYPE", "type"},
    {"NAME_OPEN_GRAPH_ACTION", "openGraphActionName"},
    {"NAME_STARTING_BALANCE", "startingBalance"},
    {"NAME_JS_FUNCTION", "jsFunction"},
    {"NAME_JS_PARAMS", "params"},
    {"NAME_ACCEPT_PARAM", "qel-accept"},
    {"NAME_REST_EMBEDDED", "_embedded"},
    {"NAME_REST_LINKS", "_links"},
    {"NAME_REST_HREF", "href"},
    {"NAME_REST_SELF", "self"},
    // Tabs of the purchase dialog
    {"TAB_CREDITS", "credits"},
    {"TAB_TOKENS", "tokens"},
};

/// A name that is not in the table does not compile.
consteval std::string_view of(std::string_view name) {
    for (auto& word : words)
        if (word.name == name) return word.value;
    throw std::logic_error("no such word");
}
} // namespace HostWords

} // namespace zumo
