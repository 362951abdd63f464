/*
 * Decides whether a popup with a gift has had its occasion: a win of the right kind, a suitable
 * number of coins, or both. noteMoments looks at each answer and leaves a mark in the history of
 * the popups that it fits. takeMoment uses up that mark when the popup is opened.
 */
#include "server/operator/Moments.h"

#include "server/core/Call.h"

namespace zumo::server {

namespace {
constexpr const char* noted = "moment"; ///< in the popup's history

struct Win {
    std::string_view moment;
    const char* told; ///< in the answer to a spin, or at the end of a bonus game
};
constexpr Win wins[] = {{"BIG_WIN", "isBigWin"}, {"MEGA_WIN", "isMegaWin"}, {"FIVE_IN_A_ROW", "five_in_a_row_symbols"}};

const Win* winFor(const Value& popup) {
    auto win = std::ranges::find(wins, text(popup["displayon"]), &Win::moment);
    return win == std::end(wins) ? nullptr : win;
}

/// Popups that come by themselves and give something.
bool waitsForMoment(const Value& popup) {
    return popup.has("displayon") && (popup.has("extra") || winFor(popup)) &&
           (popup.has("gift") || popup.has("package") || popup.has("free_plays"));
}

/// As the game asks it: not where something is sold.
bool suitsCoins(const Value& popup, std::int64_t coins) {
    // A limit of 0 means none. With a limit of 100, "LS" suits 99 coins and anything else suits
    // 101; exactly 100 suits neither.
    const auto limit = whole(popup["extra"]["coins"]);
    if (limit == 0 || popup.has("product")) return true;
    return text(popup["extra"]["coins_chk"]) == "LS" ? coins < limit : coins > limit;
}

bool isMoment(const Value& popup, std::int64_t coins, const Value& answer) {
    if (auto* win = winFor(popup)) {
        auto& told = answer[win->told];
        // A win may be told as a list, where an empty one means that there was none.
        if (told.isList() ? told.empty() : !truthy(told)) return false;
    }
    return suitsCoins(popup, coins);
}
} // namespace

void noteMoments(const Call& call, const Value& answer) {
    for (auto& popup : call.services.content.popups()) {
        if (!waitsForMoment(popup) || !isMoment(popup, whole(answer["coins"]), answer)) continue;
        const auto id = text(popup["id"]);
        auto history = call.services.popups.of(call.player.id, id);
        // A popup that is still resting gets no mark, so what happens meanwhile is not kept for
        // later.
        if (history.state.has(noted) || !isRested(call, popup, history)) continue;
        history.state.set(noted, true);
        call.services.popups.save(call.player.id, id, history);
    }
}

bool takeMoment(const Call& call, const Value& popup, PopupHistory& history) {
    // The erasing stands first so that the mark is used up even if another condition would do. The
    // empty answer tells of no win, so without a mark only the present coins can count here. The
    // caller has to save the history.
    return history.state.erase(noted) || !waitsForMoment(popup) || isMoment(popup, call.player.coins, {}) ||
           call.staged.has("moment");
}

} // namespace zumo::server
