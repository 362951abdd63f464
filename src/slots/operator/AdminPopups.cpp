/*
 * Keeps the operator's popups for a player in one sorted list, and decides which of them a moment
 * brings up. A load replaces the list, while answers to spins and closed bonus games merge records
 * into it; each may be followed by a check event that names the moment. The check waits for the
 * spin's end, drops ended sales and then shows the records that belong to the moment and whose
 * conditions hold. Changes to the list go through keep, which restores the order, and the lobby's
 * buttons are then brought in line with it.
 */
#include "slots/operator/AdminPopups.h"

#include "runtime/core/Loop.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/FacebookEvent.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/core/Plaque.h"
#include "slots/operator/PopupSalesAndMessages.h"
#include "slots/promotions/SpecialEvents.h"

namespace zumo {

namespace {
/// Both forms of a flag; a missing one is neither on nor off.
bool isOn(const Value& flag) { return present(flag) && looselyEqual(flag, 1); }
bool isOff(const Value& flag) { return present(flag) && looselyEqual(flag, 0); }

/// The check that follows a list with its answer.
constexpr std::pair<std::string_view, const char*> triggers[] = {
    {AdminPopupEvent::STARTUP, "STARTUP"},
    {AdminPopupEvent::BACK_TO_LOBBY, "BACK_TO_LOBBY"},
    {AdminPopupEvent::INAPP_PURCHASE, "PURCHASE_COMPLETE"}};

/// Records that only send the player to a service of others.
constexpr std::pair<std::string_view, EventType> services[] = {
    {"PLAYHAVEN_GAMES", SalesAndMessagesEvent::CROSS_PROMOTION},
    {"ADCOLONY", EventType("AdColonyEvent.Adcolony_event")},
    {"FUSE", EventType("FuseEvent.Fuse_event")}};

// A sale goes on while nobody looks at it. So its record remembers when it ends, in milliseconds since 1970.
constexpr auto saleEnd = "sale_end";
// Turns a span into a moment: a timer of 90 that arrives at time T gives T + 90000. It belongs to
// the arrival of a record, since a second call would start the sale anew. Without a positive timer
// no end is set, and such a record never counts as an ended sale.
Value withSaleEnd(Value record) {
    if (const auto seconds = whole(record["timer"]); seconds > 0)
        record.set(saleEnd, Loop::current().wallMilliseconds() + 1000 * seconds);
    return record;
}
bool isSaleOver(const Value& record) {
    return record.has(saleEnd) && whole(record[saleEnd]) <= Loop::current().wallMilliseconds();
}

// Changes the letters a to z only and leaves other bytes alone, whatever the locale.
std::string upperCase(std::string text) {
    for (char& c : text) c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c;
    return text;
}
} // namespace

void AdminPopups::postConstruct() {
    listen(AdminPopupEvent::LOAD_ADMIN_POPUP, &AdminPopups::onLoad);
    listen(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, &AdminPopups::onCheck);
    listen(ActionGetSpinData::SPIN_RESPONSE, &AdminPopups::onSpinAnswered);
    listen(BonusGameCloseEvent::CLOSE, &AdminPopups::onBonusGameEnd);
}

// The sale button is off while the call is under way. Both outcomes lead to onList, which turns it
// on again, so neither may be left out. The moment is copied into the callbacks because they run
// later.
void AdminPopups::onLoad(AdminPopupEvent& event) {
    dispatch<LobbyScreenEvent>(LobbyScreenEvent::SALE_BUTTON_ENABLE, false);
    auto params = make<AMFDataAdminPopupVO>();
    params->send_immediate = true;
    params->event = event.from;
    auto answered = [this, from = event.from](const Value& answer) { onAnswer(from, answer); };
    auto failed = [this, from = event.from](const Value&) { onList(from, false); };
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>("Game.getDialog", params, AMFCallVO::Answer(this, answered), AMFCallVO::Answer(this, failed)));
}

// The answer is itself the first popup and carries the others inside it; here they become one flat
// list. An answer that is no record leaves that list empty, and it still takes the place of the
// old one.
void AdminPopups::onAnswer(const std::string& from, const Value& answer) {
    Records records;
    if (answer.isRecord()) {
        records.push_back(withSaleEnd(answer));
        for (auto& other : entriesOf(answer["other_popup"])) records.push_back(withSaleEnd(other));
        records.front().erase("other_popup");
    }
    for (auto& record : records)
        if (auto tag = text(record["log_string"]); !tag.empty())
            dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_GENERIC_EVENT,
                                            Value::record({{"other_data", tag}}));
    keep(std::move(records));
    onList(from, true);
}

void AdminPopups::onList(const std::string& from, bool isNew) {
    dispatch<LobbyScreenEvent>(LobbyScreenEvent::SALE_BUTTON_ENABLE, true);
    showLobbyButtons();
    // A failed call ends here after a purchase. At other moments it goes on with the old list, as
    // long as the player is in the lobby.
    bool isPurchase = from == AdminPopupEvent::INAPP_PURCHASE;
    // He may be in a machine again by now. And what follows a purchase is in the new list only.
    if (isPurchase ? !isNew : !_state->isInLobby()) return;
    for (auto& [moment, trigger] : triggers)
        if (moment == from)
            dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, trigger, !isPurchase);
}

// Lower priorities come first, and equal ones stay in the order they had, which is why the sort is
// stable. The order matters: check lets only the first match be shown at once.
void AdminPopups::keep(Records records) {
    std::ranges::stable_sort(records, {}, [](auto& record) { return number(record["priority"], 0); });
    _player->adminPopupData = Value::list(std::move(records));
    _player->adminPopupData.seal();
}

void AdminPopups::onCheck(CheckAdminPopupEvent& event) {
    // The event is held by reference count, since the spin may end long after this call has
    // returned.
    _spinEnd->whenOver({this, [this, moment = Ref(&event)] { check(*moment); }});
}

void AdminPopups::onSpinAnswered(SpinAnsweredEvent& event) {
    if (_hasNews) return;
    auto& popups = event.data()["popup"];
    // Even an empty list counts as news and keeps later answers from being read until expectNews.
    // An answer without a list leaves the flag down, so the next one is asked too.
    _hasNews = popups.isList();
    showNews(popups);
}

void AdminPopups::onBonusGameEnd(BonusGameCloseEvent& event) {
    // Does not look at the flag for spins: popups in a bonus game's answer are taken each time.
    if (event.answer) showNews((*event.answer)["popup"]);
}

void AdminPopups::showNews(const Value& popups) {
    if (popups.size() > 0) insertAdminpopup(popups);
    // Sent even when nothing was added, for records already in the list may be waiting for this
    // moment.
    dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "IMMEDIATE", true);
}

void AdminPopups::dropEndedSales() {
    auto all = records();
    // When no sale has ended, the list and the lobby's buttons are left untouched.
    if (std::erase_if(all, isSaleOver) == 0) return;
    keep(std::move(all));
    showLobbyButtons();
}

std::int64_t AdminPopups::saleSecondsLeft(const Value& record) {
    if (!record.has(saleEnd)) return whole(record["timer"]);
    // Rounds up, so 0 appears only when the sale is really over: 1 ms left gives 1, 1500 ms give
    // 2. An end in the past would come out negative and is raised to 0.
    return std::max<std::int64_t>((whole(record[saleEnd]) - Loop::current().wallMilliseconds() + 999) / 1000, 0);
}

void AdminPopups::check(const CheckAdminPopupEvent& event) {
    dropEndedSales();
    if (records().empty() || _environment->runMode == "emulator" || isForLater(event.triggerState)) return;
    auto belongs = [&](const Value& record) {
        if (event.button == CheckAdminPopupEvent::sale && !isOn(record["enable_ingame_sale_icon"])) return false;
        if (event.button == CheckAdminPopupEvent::specialEvent && !isOn(record["enable_special_event_icon"]))
            return false;
        // One that has greeted him today stays for its button.
        if (event.button == CheckAdminPopupEvent::none && isOff(record["greets"])) return false;
        // Records with a parent are passed over here; they are reached through showFromPopup,
        // which looks for the id alone.
        return text(record["displayon"]) == event.triggerState && present(record["popup_id"]) &&
               whole(record["parent_id"]) == 0;
    };
    // A copy, because what is dispatched in the loop may lead back to keep, which replaces the
    // list.
    Records matching;
    std::ranges::copy_if(records(), std::back_inserter(matching), belongs);
    // What comes by itself does not cover what he has opened meanwhile.
    bool isFree = _open.empty() && _popups->onStage() == 0;
    const bool isForLobby = event.triggerState == "STARTUP" || event.triggerState == "BACK_TO_LOBBY";
    // Falls after the first match, whatever became of it. If that one went to a service or was not
    // allowed, the later ones are still not shown at once, but are requested without haste.
    bool isFirst = true;
    for (auto& record : matching) {
        auto& action = record["action"];
        auto service = std::ranges::find(services, text(action["type"]), [](auto& row) { return row.first; });
        // A service is told without a look at the record's conditions, and no popup is opened for
        // it.
        if (service != std::end(services))
            dispatch<GameEvent>(service->second, action["value"]);
        else if (isAllowed(record) && !_open.contains(text(record["popup_id"])))
            show(record, isFirst && event.showImmediate && isFree, isForLobby);
        isFirst = false;
    }
    if (!matching.empty()) showLobbyButtons();
}

/// A contest's clock does not wait until he has read. The server keeps the moment for his next win.
bool AdminPopups::isForLater(std::string_view trigger) const {
    // For these three, check returns without showing anything while a contest is running. Other
    // moments are not held up by it.
    constexpr std::string_view wins[] = {"BIG_WIN", "MEGA_WIN", "FIVE_IN_A_ROW"};
    return std::ranges::count(wins, trigger) > 0 && _tournament->isTournamentActive() &&
           !_tournament->isTournamentCompleted();
}

bool AdminPopups::isAllowed(const Value& record) const {
    // Only a text that reads as zero holds a popup back, such as "0". An empty text or a plain
    // number does not, and neither does it matter for a record without an action type.
    bool isHeldBack = record["popup_enabled"].isText() && !text(record["popup_enabled"]).empty() &&
                      whole(record["popup_enabled"]) == 0;
    auto type = text(record["action"]["type"]);
    if (!type.empty() && isHeldBack) return false;
    // A combo sale skips the conditions on coins and parameters below, but not the switch above.
    if (type == "INAPP_COMBO_SALE") return true;

    auto& conditions = record["extra"];
    auto coins = whole(conditions["coins"]);
    // LS, GR and EQ stand for less, greater and equal: with "ls" and 1000, a player with 999 coins
    // passes and one with 1000 does not. A limit of 0 or an empty check asks nothing, while an
    // unknown check lets nobody pass.
    if (auto check = upperCase(text(conditions["coins_chk"])); coins != 0 && !check.empty()) {
        auto has = _player->coins();
        bool holds =
            (check == "LS" && has < coins) || (check == "GR" && has > coins) || (check == "EQ" && has == coins);
        if (!holds) return false;
    }
    // Each named start parameter must match. With none named the test holds.
    return std::ranges::all_of(conditions["global"].members(), [this](auto& wanted) {
        return looselyEqual(_parameters->text(wanted.first), wanted.second);
    });
}

void AdminPopups::show(const Value& record, bool immediately, bool isForLobby) {
    auto param = make<PopupSalesAndMessagesParamVO>(record);
    param->isForLobby = isForLobby;
    // The place of this one entry is remembered, not its id, because showFromPopup may open an id
    // that is already in the set. Erasing by place takes out just this showing; other entries
    // coming and going do not disturb it.
    auto open = _open.insert(text(record["popup_id"]));
    param->closed = {this, [this, open](const std::string&) { _open.erase(open); }};
    dispatch<PopupRequest<PopupSalesAndMessages>>(PopupCreateEvent::CREATE, param, immediately);
}

void AdminPopups::showFromPopup(const Value& id) {
    // Done before the lookup, so that a popup whose sale has ended is no longer found.
    dropEndedSales();
    if (auto record = getAdminPopupDataByPopupId(id); present(record)) show(record, true);
}

void AdminPopups::like() {
    if (_player->isFacebookUser()) return static_cast<void>(dispatch<FacebookEvent>(FacebookEvent::LIKE));
    auto question = make<PlaqueParamVO>("switch_user");
    question->closed = {this, &AdminPopups::onConnect};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, question, true);
}

void AdminPopups::onConnect(const std::string& button) {
    if (button == "btn_1") dispatch<FacebookEvent>(FacebookEvent::LIKE); // which leads him to the login
}

Value AdminPopups::getAdminPopupDataByPopupId(const Value& id) const {
    // Records without an id are skipped first; otherwise a missing id could match them.
    auto found = std::ranges::find_if(
        records(), [&](auto& record) { return present(record["popup_id"]) && looselyEqual(record["popup_id"], id); });
    return found == records().end() ? Value() : *found;
}

void AdminPopups::insertAdminpopup(const Value& fresh) {
    auto all = records();
    for (auto& record : entriesOf(fresh)) {
        // The old record goes with all it had gathered, its remaining showings and its sale's end
        // included. The fresh one starts its own timer now.
        std::erase_if(all, [&](auto& old) { return looselyEqual(old["popup_id"], record["popup_id"]); });
        all.push_back(withSaleEnd(record));
    }
    keep(std::move(all));
    showLobbyButtons();
}

void AdminPopups::popupClosed(const Value& record, bool isTimerPopup, std::int64_t saleLeft) {
    // Closing it while its sale goes on uses up no showing.
    auto left = whole(record["frequency"]) + (saleLeft > 0 ? 1 : 0);
    // With a frequency of 3, closing leaves 2, or 3 while the sale goes on (3 + 1 - 1). A
    // frequency of 0 never falls below 0.
    if (left > 0) --left;
    auto all = records();
    for (auto& kept : all)
        if (looselyEqual(kept["popup_id"], record["popup_id"])) kept.set("frequency", left);
    keep(std::move(all));
    if (left == 0) remove(record["popup_id"], isTimerPopup && saleLeft <= 0);
    dropEndedSales();
}

void AdminPopups::remove(const Value& id, bool force) {
    auto record = getAdminPopupDataByPopupId(id);
    // Nothing is left to do when the record has gone already, for instance with an ended sale.
    if (!present(record)) return;
    // Who has a button in the lobby can open it again.
    if (force || isOff(record["enable_ingame_sale_icon"]) || isOff(record["enable_special_event_icon"])) {
        auto all = records();
        std::erase_if(all, [&](auto& kept) { return kept.sameAs(record); });
        keep(std::move(all));
    }
    showLobbyButtons();
}

// Compares the events now in the list with those of the last call. A button goes when no event has
// its asset_data any more; the others are announced again on each call. The new list is stored
// before anything is dispatched, so a call that leads back here compares with the current state.
void AdminPopups::showLobbyButtons() {
    auto isOfEvent = [](const Value& record) { return isOn(record["enable_special_event_icon"]); };
    Records events;
    std::ranges::copy_if(records(), std::back_inserter(events), isOfEvent);
    for (auto& old : std::exchange(_events, events))
        if (std::ranges::none_of(events,
                                 [&](auto& event) { return text(event["asset_data"]) == text(old["asset_data"]); }))
            dispatch<SpecialEventsEvent>(SpecialEventsEvent::REMOVE_LOBBY_BTN, old);
    for (auto& event : events) dispatch<SpecialEventsEvent>(SpecialEventsEvent::ADD_LOBBY_BTN, event);
    const bool hasSale = !_player->host.sellsCoins && std::ranges::any_of(records(), [](auto& record) {
        return isOn(record["enable_ingame_sale_icon"]);
    });
    // Sent with either value, so the button also disappears when the last sale leaves the list.
    // Where the host sells coins itself it is never shown.
    dispatch<LobbyScreenEvent>(LobbyScreenEvent::SALE_BUTTON_SHOW, hasSale);
    // That button stays once it is there.
    if (std::ranges::any_of(records(), [](auto& record) { return text(record["displayon"]) == "MORE_GAMES"; }))
        dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_MORE_GAMES_SHOW, true);
}

} // namespace zumo
