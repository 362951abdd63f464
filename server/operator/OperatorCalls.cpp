#include "server/core/Call.h"
#include "server/freeplays/FreePlays.h"
#include "server/friends/Circle.h"
#include "server/operator/Moments.h"
#include "server/operator/Pictures.h"
#include "server/operator/Popups.h"
#include "server/operator/SpecialEvents.h"
#include "server/store/Catalogue.h"
#include "server/store/Credits.h"

#include <set>

namespace zumo::server {

namespace {
const PopupGame* const games[] = {&emailGame, &surveyGame, &packageGame, &challengesGame, &puzzleGame, &cloversGame};

const PopupGame* gameOf(const Value& popup) {
    auto found = std::ranges::find_if(games, [&](auto* game) { return popup.has(game->name); });
    return found == std::end(games) ? nullptr : *found;
}

/// Those with a button in the lobby can be opened there at any time.
bool hasButton(const Value& popup) { return popup.has("button_in_lobby"); }

/// So can those that other popups lead to, and the one with more games. Their buttons need something to open.
bool isBehindButton(const Value& popup) {
    return hasButton(popup) || !popup.has("displayon") || text(popup["displayon"]) == "MORE_GAMES";
}

/// Whoever has just been spoken to is left in peace, unless he has run out of coins, asks for it, or would miss what he
/// has as a guest. Popups that are meant to come each time do so.
bool comesTooSoon(const Call& call, const Value& popup) {
    constexpr std::string_view answers[] = {"COIN_BALANCE_REDUCED", "AWARD_ON_LOW_COINS", "MORE_GAMES",
                                            "PURCHASE_COMPLETE", "PURCHASE_FAILURE"};
    constexpr std::int64_t peace = 300; // seconds
    bool comesUnasked = popup.has("displayon") && !popup.has("guest_waits") &&
                        std::ranges::count(answers, text(popup["displayon"])) == 0;
    const auto now = call.services.seconds();
    return comesUnasked && (popup.has("again") || popup.has("times")) &&
           now - call.services.popups.lastShown(call.player.id, now) < peace;
}

bool mayCome(const Call& call, const Value& popup) {
    return !comesTooSoon(call, popup) &&
           isRested(call, popup, call.services.popups.of(call.player.id, text(popup["id"])));
}

/// Only who is connected to the social network can look at the game's page there, and it pays him once.
bool isPaidAsFan(const Call& call) {
    return (call.player.isConnected && !call.services.circle.hasDone(call.player.id, "fan paid")) ||
           call.staged.has("moment");
}

bool isForHim(const Call& call, const Value& popup) {
    auto level = call.player.level;
    if (!isInSeason(call, popup)) return false;
    if (level < whole(popup["from_level"]) || (popup.has("to_level") && level > whole(popup["to_level"]))) return false;
    if (popup.has("guest_waits") && !call.services.players.isJoined(call.player.id)) return false;
    if (popup.has("pays_fans") && !isPaidAsFan(call)) return false;
    return !popup.has("during_sale") ||
           call.services.catalogue.saleSecondsLeft(call.player, call.services.seconds()) > 0;
}

/// Whether it belongs to the list that the client fetches at a moment of play.
bool isDue(const Call& call, const Value& popup, std::string_view moment) {
    if (!isForHim(call, popup)) return false;
    if (auto& levels = popup["at_levels"];
        !levels.empty() && (moment != "Level_Up" || std::ranges::none_of(levels.items(), [&](auto& level) {
                                return whole(level) == call.player.level;
                            })))
        return false;
    return hasButton(popup) || mayCome(call, popup);
}

/// What the client must know to choose the moment and to load the art. All else comes when it opens the popup, which
/// is also how this server hears that it was shown. One that does not greet is there for its button only.
Value announced(const Value& popup, bool greets) {
    auto button = text(popup["button_in_lobby"]);
    return Value::record({{"popup_id", popup["id"]},
                          {"displayon", popup["displayon"]},
                          {"parent_id", popup.has("displayon") ? 0 : 1},
                          {"priority", whole(popup["priority"])},
                          {"frequency", isBehindButton(popup) ? 1000 : 1},
                          {"dynamic", 1},
                          {"greets", greets ? 1 : 0},
                          {"enable_ingame_sale_icon", button == "sale" ? 1 : 0},
                          {"enable_special_event_icon", button == "event" ? 1 : 0},
                          {"asset_data", button == "event" ? Value("special_event") : Value("")},
                          {"extra", popup["extra"]},
                          {"swf_url", popup["swf_url"]},
                          {"cache_asset", "1"},
                          {"cache_version", popup["cache_version"]}});
}

/// One word at a time: of those that would come together only the most important, and the others another day.
Value getDialog(Call& call) {
    auto moment = text(call.request["event"]);
    std::vector<const Value*> chosen;
    for (auto& popup : call.services.content.popups())
        if (isDue(call, popup, moment)) chosen.push_back(&popup);
    std::ranges::stable_sort(chosen, {}, [](auto* popup) { return whole((*popup)["priority"]); });
    auto due = Value::list();
    std::set<std::string> moments;
    for (auto* popup : chosen) {
        bool comes =
            !popup->has("displayon") || (mayCome(call, *popup) && moments.insert(text((*popup)["displayon"])).second);
        if (comes || hasButton(*popup)) due.push(announced(*popup, comes));
    }
    if (due.empty()) return nullptr;
    auto first = due[0];
    due.eraseItem(0);
    first.set("other_popup", due);
    return first;
}

const Value& popupOfSeason(const Call& call) {
    const Pictures pictures(call);
    return pictures.size() > 0 ? pictures.popup(pictures.present()) : gamePopup(call, "clovers");
}

/// Buttons to the season lead to whichever is on, and bear its title. That popup's record comes along: the client may
/// have fetched its list in the season before.
void leadToSeason(const Call& call, Value& content, Value& records) {
    auto& season = popupOfSeason(call);
    auto others = Value::list();
    for (auto action : content["other_action"].items()) {
        if (text(action["popup_id"]) == "season") {
            if (season.isMissing()) continue;
            action.set("popup_id", season["id"]);
            action.set("label", season["content"]["title"]);
            records.push(announced(season, true));
        }
        others.push(action);
    }
    content.set("other_action", others);
}

const Value& named(const Call& call) {
    auto id = text(call.request["popup_id"]);
    auto& popup = popupNamed(call, id);
    if (popup.isMissing()) throw Refusal(Refusal::unknown, fmt::format("there is no popup \"{}\"", id));
    return popup;
}

/// What is for somebody without coins may have waited behind the store, where he has bought some.
bool hasHelpedHimself(const Call& call, const Value& popup) {
    constexpr std::int64_t just = 60; // seconds
    return text(popup["displayon"]) == "AWARD_ON_LOW_COINS" &&
           call.services.seconds() - call.services.credits.coinsBoughtAt(call.player.id) < just;
}

/// The client opens a popup. One that it has just shown, or that is over, it gets no content for, and shows nothing.
Value getPopupContent(Call& call) {
    auto& popup = named(call);
    auto history = call.services.popups.of(call.player.id, text(popup["id"]));
    if (!isForHim(call, popup) || hasHelpedHimself(call, popup) ||
        (!hasButton(popup) && popup.has("displayon") && !mayCome(call, popup)) || !takeMoment(call, popup, history))
        return Value::list();
    ++history.times;
    history.lastAt = call.services.seconds();
    history.owed += whole(popup["gift"]);
    history.state.set("free_plays", popup["free_plays"]);
    auto content = announced(popup, isRested(call, popup, history)); // he may see it again in this visit
    for (auto& [key, value] : popup["content"].members()) content.set(key, value.clone());
    if (popup.has("during_sale"))
        content.set("timer", call.services.catalogue.saleSecondsLeft(call.player, call.services.seconds()));
    if (popup.has("product")) {
        auto pack = call.services.catalogue.shownPack(text(popup["product"]));
        auto& action = content.edit("action");
        action.set("value", pack);
        action.set("label", fmt::format("{} {}", text(action["label"]), text(pack["dollar"])));
        content.edit("text").set("coins", grouped(whole(pack["coins"])));
    }
    if (auto* game = gameOf(popup)) game->show(call, popup, history, content);
    if (history.owed > 0) {
        content.set("gifts", Value::record({{"coins", history.owed}}));
        content.set("backkey_close", 1); // it would leave the gift behind
    }
    call.services.popups.save(call.player.id, text(popup["id"]), history);
    auto records = Value::list({content});
    leadToSeason(call, content, records);
    return records;
}

/// Whatever the client says was pressed: what is paid is what this server owes.
Value popupResponse(Call& call) {
    auto& popup = named(call);
    auto history = call.services.popups.of(call.player.id, text(popup["id"]));
    if (history.times == 0) throw Refusal(Refusal::notAllowed, "this popup was never opened");
    auto answer = Value::list();
    if (auto* game = gameOf(popup)) answer = game->answer(call, popup, history);
    // Who only closes it does not want them.
    if (auto count = whole(history.state["free_plays"]); count > 0 && call.request["misc_data"].has("award"))
        call.services.freePlays.give(call.player.id, FreePlays::anywhere, count);
    history.state.erase("free_plays");
    // The pick in a package comes first, and is no farewell.
    if (text(call.request["value"]) != "surprise_package") call.player.coins += std::exchange(history.owed, 0);
    call.services.popups.save(call.player.id, text(popup["id"]), history);
    return answer;
}
} // namespace

std::span<const Api> operatorCalls() {
    static constexpr Api calls[] = {{"Game.getDialog", getDialog},
                                    {"Promotions.getPopupContent", getPopupContent},
                                    {"Promotions.popupResponse", popupResponse},
                                    {"Promotions.getEventMeterText", eventMeterText}};
    return calls;
}

} // namespace zumo::server
