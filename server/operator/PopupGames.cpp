/*
 * Runs three games that a popup can hold: leaving an address, casting a vote and drawing a prize.
 * Each PopupGame at the end pairs a function for the showing with one for the answer. Address and
 * vote are paid for when the answer comes, while the draw happens on showing and leaves its coins
 * in `owed`. None of these functions saves the PopupHistory that it changes.
 */
#include "server/core/Call.h"
#include "server/operator/Popups.h"

namespace zumo::server {

namespace {
/// Coins for an answer, once in a player's life, told in a word of thanks.
Value thank(Call& call, const Value& words, PopupHistory& history) {
    // Read before `paid` is set: a second answer brings 0 coins and an empty list, though its
    // address or vote has already replaced the first.
    auto coins = truthy(history.state["paid"]) ? 0 : whole(words["reward"]);
    history.state.set("paid", true);
    call.player.coins += coins;
    if (coins == 0) return Value::list();
    return Value::list(
        {Value::record({{"coins", coins}, {"title", words["thanks"]}, {"message", words["thanks_message"]}})});
}

bool isAddress(const std::string& address) {
    auto at = address.find('@');
    return address.size() <= 100 && at != 0 && at != address.npos && address.find('.', at) != address.npos &&
           address.find_first_of(" \t\r\n") == address.npos;
}

void nothingMore(Call&, const Value&, PopupHistory&, Value&) {}

Value takeAddress(Call& call, const Value& popup, PopupHistory& history) {
    auto address = text(call.request["misc_data"]["email"]);
    if (!isAddress(address)) return Value::list();
    history.state.set("email", address);
    return thank(call, popup["email"], history);
}

Value takeVote(Call& call, const Value& popup, PopupHistory& history) {
    auto option = whole(call.request["misc_data"]["survey"]);
    // Options count from 1: with 4 answers, 0 and 5 are turned down before anything is stored.
    if (option < 1 || option > whole(popup["survey"]["answers"])) return Value::list();
    history.state.set("vote", option);
    return thank(call, popup["survey"], history);
}

void drawPrize(Call& call, const Value& popup, PopupHistory& history, Value& content) {
    auto& prizes = popup["package"];
    // One draw decides both the coins and the index in the content, so the two agree.
    auto drawn = call.services.dice.below(prizes.size());
    history.owed += whole(prizes[drawn]);
    content.set("disc_index", drawn);
    auto options = Value::list();
    for (auto& prize : prizes.items()) options.push(grouped(whole(prize)));
    content.set("options", options);
}
Value noMore(Call&, const Value&, PopupHistory&) { return Value::list(); }
} // namespace

const PopupGame emailGame{"email", nothingMore, takeAddress};
const PopupGame surveyGame{"survey", nothingMore, takeVote};
const PopupGame packageGame{"package", drawPrize, noMore};

} // namespace zumo::server
