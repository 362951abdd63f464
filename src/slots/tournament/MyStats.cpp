/*
 * Shows the player's contest history as a list of rows and acts on the buttons in them. Opening
 * asks the server for the rows, their arrival starts the loading of the art, and the finished art
 * builds the list, which calls back to fill a row or report a press. The copies in _rows are the
 * state behind what is shown: an action edits a flag there through change(), and the list is told
 * to follow.
 */
#include "slots/tournament/MyStats.h"

#include "slots/core/Formats.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/tournament/PopupTournament.h"
#include "slots/tournament/TournamentEvents.h"

namespace zumo {

namespace {
struct AMFMyStateDataVO final : AMFDataVO {
    std::string user_tournament_id;
    void fields(Fields& f) override {
        AMFDataVO::fields(f);
        f("user_tournament_id", user_tournament_id);
    }
};

// Flags are compared as text, which is why change() is given "0" and "1" as strings.
bool is(const Value& entry, const char* key) { return text(entry[key]) == "1"; }
} // namespace

void MyStatsMediator::open() {
    // The rules popup sends this once the player has entered a contest, so the history does not
    // stay open over the machine.
    listen(TournamentEvent::MY_STATS_CLOSE, [this](Event&) { view().close(); });
    auto refused = [this](const Value&) { useArt(nullptr); }; // which says so and closes
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Tournament.myStats", make<AMFDataVO>(),
                                           AMFCallVO::Answer(this, &MyStatsMediator::onRows),
                                           AMFCallVO::Answer(this, refused)));
    // The rules popup that play() opens looks up what can be resumed, so the pending contests are
    // asked for already here.
    dispatch<TournamentPendingEvent>(TournamentPendingEvent::GET_DATA);
}

void MyStatsMediator::onRows(const Value& answer) {
    for (auto& entry : answer.items()) _rows.push_back(entry.clone());
    // The art is asked for after the rows are stored, so onArt() can tell an empty history from a
    // filled one.
    loadArt(config->getParam("tournament_mystats"), "mystats_mc");
}

void MyStatsMediator::onArt() {
    write("info1_txt", config->getMessageByID("M_196"));
    write("info_txt", _rows.empty() ? config->getMessageByID("M_195") : "");
    bind("close_btn", [this] { view().close(); });
    _list =
        make<BuddySpriteList>(art(), *pictures, *clock,
                              BuddySpriteList::Rows{.fill = [this](auto& row, auto index) { fill(row, index); },
                                                    .pressed = [this](auto index, auto& name) { press(index, name); }});
    _list->initSwipeList(_rows.size());
}

void MyStatsMediator::fill(BuddyRow& row, std::size_t index) const {
    auto& entry = _rows[index];
    const bool isRunning = is(entry, "in_progress");
    // A prize to collect goes before a contest under way: with both flags at "1" the row shows
    // collect_btn.
    const char* shown = is(entry, "show_collect") ? "collect_btn" : isRunning ? "continue_btn" : "playagin_btn";
    for (std::string name : {"collect_btn", "continue_btn", "playagin_btn"})
        if (auto* button = row.art.find(name)) button->setVisible(name == shown);
    // The result stays closed while the contest runs, unless there is a prize to collect.
    row.enableBtn("result_btn", !isRunning || is(entry, "show_collect"));
    row.art.gotoAndStop(index % 2 == 0 ? 1 : 2);
    const auto prize = number(entry["prize"]);
    row.write("roomname_txt", config->getMessageByID(text(entry["name_id"])));
    row.write("gameid_txt", "No. " + text(entry["user_tournament_id"]));
    row.write("date_txt", text(entry["started_at"]));
    row.write("rank_txt", text(entry["rank"]));
    // A finite number is rounded and formatted, so 1234.6 counts as 1235; anything else is shown
    // as the text that came.
    row.write("prize_txt",
              present(entry["prize"]) && std::isfinite(prize) ? formatUint(std::llround(prize)) : text(entry["prize"]));
}

void MyStatsMediator::press(std::size_t index, const std::string& button) {
    if (button == "result_btn") showResult(_rows[index]);
    if (button == "continue_btn" || button == "playagin_btn") play(index);
    if (button == "collect_btn") collect(index);
}

void MyStatsMediator::showResult(const Value& entry) {
    const auto status = text(entry["status"]);
    // Both states lead to the end popup, but goes_on is true for "open" alone, which picks the
    // other frame there.
    if (status == "open" || status == "closed")
        dispatch<PopupRequest<PopupTournamentEnd>>(
            PopupCreateEvent::CREATE,
            make<PopupTournamentParamVO>(Value::record(
                {{"roomID", entry["room_id"]}, {"score", entry["score"]}, {"goes_on", status == "open"}})),
            true);
    else
        dispatch<PopupRequest<PopupTournamentResult>>(PopupCreateEvent::CREATE, make<PopupTournamentParamVO>(entry),
                                                      true);
}

void MyStatsMediator::play(std::size_t index) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::SELECT, SoundOptions{.key = "gameselect"});
    auto param = make<PopupTournamentParamVO>(config->getRoom(text(_rows[index]["room_id"])));
    // Called when the server no longer lets him resume: the row loses its in_progress flag and
    // offers a new game instead.
    param->resumeBlocked = {this, [this, index] { change(index, "in_progress", "0"); }};
    dispatch<PopupRequest<PopupTournamentRule>>(PopupCreateEvent::CREATE, param, true);
}

void MyStatsMediator::collect(std::size_t index) {
    auto record = make<AMFMyStateDataVO>();
    record->user_tournament_id = text(_rows[index]["user_tournament_id"]);
    // Cleared before the call goes out, so that the button is gone while the answer is awaited; a
    // refusal sets the flag again.
    change(index, "show_collect", "0");
    auto collected = [this](const ServerAnswer& answer) {
        // Without an answer there is no sound and no credit.
        if (!present(answer)) return;
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::COINS, SoundOptions{.key = "collectTournamentWinnings"});
        dispatch<CoinsEvent>(CoinsEvent::CREDIT, answer.call, whole(answer["coins"]));
    };
    auto refused = [this, index](const Value&) { change(index, "show_collect", "1"); };
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Tournament.collectPrize", record, AMFCallVO::Answer(this, collected),
                                           AMFCallVO::Answer(this, refused)));
}

void MyStatsMediator::change(std::size_t index, const char* key, const char* value) {
    _rows[index].set(key, value);
    _list->onDataEdited(_rows.size());
}

} // namespace zumo
