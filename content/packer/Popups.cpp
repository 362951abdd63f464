/*
 * Turns the outline files of popups into one JSON list for the game server and their drawings into
 * loadable assets. readPopup builds a record from a single file: plain settings first, then texts
 * and buttons, then the part that readGame adds for surveys, challenges, puzzles and the like.
 * writePopups runs it over the sorted files, lets Surroundings compare what a popup names with the
 * rooms, packs, messages and drawings that exist, and adds the address and version of the art.
 * Input errors are reported through fail on the line concerned, and the code after such a call
 * relies on it not returning.
 */
#include "content/packer/Popups.h"

#include "content/packer/GameFile.h"
#include "content/packer/Outline.h"
#include "content/packer/ServerMachine.h"
#include "content/packer/Themes.h"
#include "content/packer/Timeline.h"

#include <fmt/ranges.h>

namespace zumo::packer {

namespace {
constexpr double sharpness = 1.5; ///< enough for the largest screens; smaller ones show it smaller

// A text in an outline marks its line breaks with '|', so "Well|done" is shown on two lines.
std::string withBreaks(std::string text) {
    std::replace(text.begin(), text.end(), '|', '\n');
    return text;
}

template<class T>
Value listOf(const std::vector<T>& all) {
    return Value::list(std::vector<Value>(all.begin(), all.end()));
}

// The index that choice returns picks from names, so both lists must keep the same order and
// length: "big-win" is index 4 and gives BIG_WIN. A new moment goes into both at the same place.
std::string moment(const Outline& line) {
    constexpr const char* names[] = {"STARTUP",   "BACK_TO_LOBBY",     "COIN_BALANCE_REDUCED", "AWARD_ON_LOW_COINS",
                                     "BIG_WIN",   "MEGA_WIN",          "FIVE_IN_A_ROW",        "IMMEDIATE",
                                     "BONUS_END", "PURCHASE_COMPLETE", "PURCHASE_FAILURE",     "MORE_GAMES"};
    return names[line.choice(line.text(), {"start", "lobby", "coins", "low-coins", "big-win", "mega-win", "five",
                                           "spin", "bonus", "purchase", "no-purchase", "more-games"})];
}

// Reads a span such as "2 days", with the number at word `at` and the unit right behind it as the
// last word. choice gives 0 for hours and 1 for days, so "2 days" becomes 2 * 86400 = 172800. The
// count is tested first because words()[at + 1] is read afterwards.
std::int64_t seconds(const Outline& line, std::size_t at = 0) {
    if (line.words().size() != at + 2) line.fail(fmt::format("\"{}\" wants a number and hours or days", line.word()));
    return line.amountAt(at) * (line.choice(line.words()[at + 1], {"hours", "days"}) ? 86400 : 3600);
}

// Describes what pressing a button does. The types and the words given to choice match by
// position: "store" is index 2 and becomes BUY_COINS. "nothing", "popup" and "season" share the
// type NONE; the latter two differ from it by their popup_id.
Value action(const Outline& button) {
    auto& does = button.one("does");
    constexpr const char* types[] = {"NONE", "ROOM",  "BUY_COINS",        "OPEN_URL", "LOBBY_TOURNAMENT",
                                     "NONE", "AWARD", "INAPP_COMBO_SALE", "NONE",     "ROOM_TOURNAMENT"};
    const auto what = does.words().empty() ? "" : does.words()[0];
    const auto which = does.choice(what, {"nothing", "room", "store", "page", "tournaments", "popup", "free-plays",
                                          "buy", "season", "tournament"});
    // A goal of one word stands for itself, so "store" has the value "store", while "room abc" has
    // "abc".
    const auto value = does.words().size() > 1 ? does.words()[1] : what;
    auto record = Value::record({{"type", types[which]}, {"value", value}, {"label", button.text()}});
    if (what == "popup" || what == "season") record.set("popup_id", value);
    // An award needs a nested record in place of the plain word: "free-plays 10" ends as
    // {"freeplay": {"count": 10, "open_dialog": 1}}. readPopup takes the count from there again.
    if (what == "free-plays")
        record.set("value",
                   Value::record({{"freeplay", Value::record({{"count", does.amountAt(1)}, {"open_dialog", 1}})}}));
    return record;
}

/// Coins and thanks for who tells something of himself.
Value gratitude(const Outline& game) {
    return Value::record({{"reward", game.amountOf("reward", 0)},
                          {"thanks", game.textOf("thanks", "Thank you!")},
                          {"thanks_message", withBreaks(game.textOf("thanks_message", ""))}});
}

// Serves both the challenges popup and the tasks of the clover game, so a change to a task's
// record reaches both. A limit on their number is left to the caller.
Value challenges(const Outline& game) {
    auto tasks = Value::list();
    for (auto* line : game.all("challenge")) {
        auto& asks = line->one("asks");
        if (asks.words().size() != 2) asks.fail("\"asks\" wants a number and what is counted");
        // The index is dropped; the call is here to hold the word against the list, as the word
        // itself goes into the record.
        asks.choice(asks.words()[1], {"spins", "wins", "coins", "big-wins", "fives"});
        tasks.push(Value::record({{"title", line->text()},
                                  {"text", line->one("text").text()},
                                  {"reward", line->one("reward").amount()},
                                  {"count", asks.amountAt(0)},
                                  {"asks", asks.words()[1]}}));
    }
    return tasks;
}

// The line's own amount is the number of spins for a heart. Pieces keep the order of the file, and
// their number must match the places in the art exactly.
Value puzzle(const Outline& game) {
    auto pieces = Value::list();
    for (auto* line : game.all("piece")) {
        const auto words = line->words();
        if (words.size() < 3) line->fail("\"piece\" wants hearts, coins and a text");
        // Everything from the third word on is the text, joined again with blanks: "5 100 Nicely
        // done" gives 5 hearts, a reward of 100 and "Nicely done".
        pieces.push(
            Value::record({{"hearts", line->amountAt(0)},
                           {"reward", line->amountAt(1, 0)},
                           {"text", withBreaks(fmt::format("{}", fmt::join(words.begin() + 2, words.end(), " ")))}}));
    }
    constexpr std::size_t places = 6; // of pieces in the art
    if (pieces.size() != places) game.fail(fmt::format("the picture has {} pieces, not {}", places, pieces.size()));
    return Value::record({{"spins_for_a_heart", game.amount()},
                          {"jackpot", game.one("jackpot").amount()},
                          {"whole", game.textOf("whole", "This picture is whole.")},
                          {"pieces", pieces}});
}

/// Eight slices, in the order in which they lie on the wheel.
Value wheel(const Outline& game) {
    constexpr const char* types[] = {"coins", "clovers", "coins_clovers", "freeplay", "jackpot"};
    auto slices = Value::list();
    for (auto* line : game.all("slice")) {
        const auto what = line->choice(line->words().empty() ? "" : line->words()[0],
                                       {"coins", "clovers", "coins-clovers", "free-plays", "jackpot"});
        // The value is a list even for a single number. Only "coins-clovers", index 2, takes two,
        // so "coins-clovers 500 3" gives [500, 3] and "coins 500" gives [500].
        auto amounts = Value::list();
        for (std::size_t i = 1; i < line->words().size(); ++i) amounts.push(line->amountAt(i));
        if (amounts.size() != (what == 2 ? 2 : 1)) line->fail("\"slice\" wants to know how much it is");
        slices.push(Value::record({{"type", types[what]}, {"value", amounts}}));
    }
    if (slices.size() != 8) game.fail("the wheel has eight slices");
    return slices;
}

/// "1 of 2"
Value season(const Outline& line) {
    // The number of words is tested first, so that the second one exists when it is compared. The
    // last season, "2 of 2", is allowed, "3 of 2" is not.
    if (line.words().size() != 3 || line.words()[1] != "of") line.fail("\"season\" wants to be like 1 of 2");
    const auto turn = line.amountAt(0), of = line.amountAt(2);
    if (turn > of) line.fail("there is no such season");
    return Value::record({{"turn", turn}, {"of", of}});
}

// Adds the special part of a popup, if its file has one: settings go to popup, what is shown goes
// to content. It must run after the buttons are read, because email and survey keep the main
// button's label but put their own type over its type.
void readGame(const Outline& file, Value& popup, Value& content) {
    if (auto* email = file.find("email")) {
        popup.set("email", gratitude(*email));
        content.edit("action").set("type", "GET_EMAIL");
    }
    if (auto* survey = file.find("survey")) {
        auto game = gratitude(*survey);
        auto answers = survey->all("answer");
        game.set("answers", answers.size());
        popup.set("survey", game);
        content.edit("action").set("type", "SURVEY");
        // Answers are numbered from 1 as texts answer1, answer2 and so on, and the survey record
        // holds how many there are.
        for (std::size_t i = 0; i < answers.size(); ++i)
            content.edit("text").set(fmt::format("answer{}", i + 1), answers[i]->text());
    }
    // The same words are used twice: as numbers in the package, and as written for the options on
    // display.
    if (auto* package = file.find("package")) {
        popup.set("package", listOf(package->amounts()));
        content.set("options", listOf(package->words()));
    }
    if (auto* game = file.find("challenges")) {
        constexpr std::size_t cards = 3; // in the art
        popup.set("challenges", challenges(*game));
        if (popup["challenges"].size() > cards) game->fail(fmt::format("the popup has room for {} challenges", cards));
        // The line itself holds the time they run, as in "challenges 3 days", which gives 259200
        // seconds.
        popup.set("lasts", seconds(*game));
    }
    if (auto* game = file.find("clovers"))
        popup.set("clovers",
                  Value::record({{"per_spin", game->amount()}, {"tasks", challenges(*game)}, {"wheel", wheel(*game)}}));
    if (auto* game = file.find("puzzle")) {
        popup.set("puzzle", puzzle(*game));
        content.set("insufficient_message", withBreaks(game->textOf("too_few", "That takes more hearts.")));
        content.set("jackpot_message", withBreaks(game->textOf("finished", "The picture is whole!")));
    }
}

/// Whoever opens it has the gift, so it has to come by itself, and not each time.
void checkGift(const Outline& file, const Value& popup) {
    // Looks at the finished record rather than the file, so that a popup shown by at_levels, which
    // sets displayon too, counts as coming by itself. Without a limit through times or again, or
    // with a lobby button, a gift, a package or a button for free plays is refused; popups without
    // these pass.
    const bool isRare = popup.has("displayon") && (popup.has("times") || popup.has("again"));
    if (isRare && !popup.has("button_in_lobby")) return;
    constexpr const char* why = "everybody could have that over and over: it wants \"when\", \"times\" or \"again\", "
                                "and no button in the lobby";
    for (auto* word : {"gift", "package"})
        if (auto* gift = file.find(word)) gift->fail(why);
    for (auto* button : file.all("button"))
        if (auto& does = button->one("does"); does.text().starts_with("free-plays")) does.fail(why);
}
} // namespace

// The file name without its extension becomes the popup's id, which is also what other popups
// write to open it. Optional keys are left out of the record when the file lacks them, and
// checkGift depends on that.
Value readPopup(const fs::path& path) {
    const auto file = Outline::load(path, "operator/" + path.filename().string());
    auto popup = Value::record({{"id", path.stem().string()}, {"art", file.one("art").text()}});
    if (auto* when = file.find("when")) popup.set("displayon", moment(*when));
    if (auto* button = file.find("button_in_lobby")) {
        button->choice(button->text(), {"sale", "event"});
        popup.set("button_in_lobby", button->text());
    }
    for (auto* number : {"priority", "from_level", "to_level", "times", "gift"})
        if (auto* line = file.find(number)) popup.set(number, line->amount());
    // Has to follow the loop above, which puts both levels into the record. Equal levels pass and
    // mean a single level.
    if (file.find("to_level") && whole(popup["from_level"]) > whole(popup["to_level"]))
        file.one("to_level").fail("nobody has such a level: \"from_level\" is higher");
    // Comes after "when" on purpose of order: its IMMEDIATE replaces a displayon set there.
    if (auto* levels = file.find("at_levels")) {
        popup.set("at_levels", listOf(levels->amounts()));
        popup.set("displayon", "IMMEDIATE");
    }
    if (auto* again = file.find("again")) popup.set("again", seconds(*again));
    if (auto* turn = file.find("season")) popup.set("season", season(*turn));
    for (auto* state : {"during_sale", "guest_waits", "pays_fans"})
        if (file.find(state)) popup.set(state, 1);
    // Both words fill the same "extra" record; coins_chk tells the direction, LS for below and GR
    // for above.
    for (auto [word, check] : {std::pair("below", "LS"), std::pair("above", "GR")})
        if (auto* line = file.find(word))
            popup.set("extra", Value::record({{"coins", line->amount()}, {"coins_chk", check}}));

    auto content = Value::record({{"title", file.textOf("title", "")}, {"text", Value::record()}});
    if (auto* message = file.find("message")) content.set("message", withBreaks(message->text()));
    for (auto* line : file.all("text")) {
        if (line->words().size() < 2) line->fail("\"text\" wants a name and a text");
        // Cuts off the name and the one character after it, keeping the rest as written: for "hint
        // Spin now" the name has 4 characters and the text starts at 5.
        content.edit("text").set(line->words()[0], withBreaks(line->text().substr(line->words()[0].size() + 1)));
    }
    if (auto* meters = file.find("meters")) {
        auto list = Value::list();
        for (auto frame : meters->amounts()) list.push(Value::record({{"frame", frame}}));
        content.set("meters", list);
    }
    if (auto* share = file.find("share")) {
        if (share->words().size() != 3) share->fail("\"share\" wants a picture, and the numbers of title and text");
        const char* keys[] = {"fb_share_image_path", "fb_share_title_id", "fb_share_message_id"};
        for (std::size_t i = 0; i < 3; ++i) content.set(keys[i], share->words()[i]);
    }
    auto others = Value::list();
    // A popup with challenges gets no main button here: all its buttons go to other_action. The
    // product and the number of free plays are also copied to the popup itself.
    for (auto* button : file.all("button")) {
        auto pressed = action(*button);
        if (text(pressed["type"]) == "INAPP_COMBO_SALE") popup.set("product", pressed["value"]);
        if (text(pressed["type"]) == "AWARD") popup.set("free_plays", pressed["value"]["freeplay"]["count"]);
        if (content.has("action") || file.find("challenges")) // the first of these is the main button
            others.push(pressed);
        else
            content.set("action", pressed);
    }
    content.set("other_action", others);
    // From here the order matters: readGame still changes content, so content is stored in the
    // popup only afterwards, and checkGift needs the finished settings.
    readGame(file, popup, content);
    popup.set("content", content);
    checkGift(file, popup);
    // Stays last, after the readers and checks above have asked for their lines.
    file.refuseUnread();
    return popup;
}

namespace {
/// In the same order wherever they lie.
std::vector<fs::path> filesIn(const fs::path& folder, const char* extension) {
    std::vector<fs::path> files;
    // Looks in this folder only, not below it, and throws if the folder does not exist. The
    // extension includes its dot. The iterator promises no order, hence the sort.
    for (auto& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == extension) files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}
std::vector<fs::path> popupFiles(const fs::path& content) { return filesIn(content / "operator", ".popup"); }
} // namespace

// The asset is named "popup_" plus the drawing's file name without extension. writePopups builds
// the same name from a popup's "art" line, so the two must change together.
void makePopupArt(Product& product, const fs::path& content) {
    for (auto& file : filesIn(content / "timeline/operator", ".svg")) {
        const auto name = file.stem().string();
        const auto art =
            finishTimeline(readFile(file), "timeline/operator/" + file.filename().string(), content, sharpness);
        product.asset("popup_" + name, "popups/" + name + ".svg", "swf", Priority::onDemand, bytesOf(art));
    }
}

namespace {
/// What a popup names outside its own file. A player would press a button that leads nowhere, or miss a text.
class Surroundings {
public:
    // Gathers every goal before any popup is checked, so popups may lead to each other whatever
    // their order. A machine adds one to three rooms: its own, and those for high rollers and
    // classics if it has them.
    explicit Surroundings(const fs::path& content)
        : _content(content),
          _messages(parseJson(readFile(content / "settings/messages.json"), "settings/messages.json")) {
        const auto machines = readMachines(content);
        // Two arguments choose a different readGame from the one above, which fills a popup.
        const auto game = readGame(content, machines);
        for (auto& machine : machines) {
            _goals["room"].push_back(machine.id);
            if (machine.highRollerLevel) _goals["room"].push_back(machine.highRollerId());
            if (!entryOf(game["classics"], machine).isMissing()) _goals["room"].push_back(classicId(machine));
            if (!entryOf(game["tournaments"], machine).isMissing())
                _goals["tournament"].push_back(tournamentId(machine));
        }
        for (auto& pack : game["coinpacks"].items()) _goals["buy"].push_back(text(pack["product_id"]));
        for (auto& file : popupFiles(content)) _goals["popup"].push_back(file.stem().string());
    }

    // Expects a file that readPopup has accepted: the words of "text" and "season" lines are
    // indexed here without counting them again.
    void check(const Outline& popup) {
        for (auto* button : popup.all("button")) checkGoal(button->one("does"));
        const auto art = popup.one("art").text();
        const auto drawing = readFile(_content / "timeline/operator" / (art + ".svg"));
        // The quotes belong to the search, so the text "hint" needs "hint_tf" as a whole value in
        // the drawing, and "big_hint_tf" does not do.
        for (auto* line : popup.all("text"))
            if (drawing.find(fmt::format("\"{}_tf\"", line->words()[0])) == drawing.npos)
                line->fail(fmt::format("the art \"{}\" has no text \"{}\"", art, line->words()[0]));
        // Starts at 1 because the first word is the picture. The number 12 is looked up as M_12.
        if (auto* share = popup.find("share"))
            for (std::size_t i = 1; i < share->words().size(); ++i)
                if (!_messages.has("M_" + share->words()[i]))
                    share->fail(fmt::format("there is no message {}", share->words()[i]));
        if (auto* season = popup.find("season")) {
            const auto& turns = season->words()[2];
            // The first popup with a season sets the number for those after it. It is compared as
            // text, not as a number.
            if (_turns.empty()) _turns = turns;
            if (_turns != turns) season->fail(fmt::format("other popups have seasons \"of {}\"", _turns));
        }
    }

private:
    void checkGoal(const Outline& does) const {
        const auto& words = does.words();
        if (words.empty()) return;
        const auto where = words.size() > 1 ? words[1] : "";
        if (words[0] == "page" && !where.starts_with("http://") && !where.starts_with("https://"))
            does.fail("a page has an address like https://example.org");
        const auto known = _goals.find(words[0]);
        // Words without a list, such as "store" or a "page" that passed the test above, have
        // nothing to be looked up and are accepted.
        if (known == _goals.end() || std::ranges::find(known->second, where) != known->second.end()) return;
        const auto close = nearest(where, known->second);
        does.fail(fmt::format("\"{}\" leads nowhere{}", does.text(),
                              close.empty() ? "" : "; did you mean \"" + close + "\"?"));
    }

    fs::path _content;
    Value _messages;
    std::map<std::string, std::vector<std::string>> _goals; ///< of buttons, by the word that leads there
    std::string _turns;                                     ///< that seasons take
};
} // namespace

// Expects art to hold the assets that makePopupArt named, with their remote_url and version.
void writePopups(Workshop& workshop, const Value& art) {
    Surroundings surroundings(workshop.content());
    auto popups = Value::list();
    for (auto& file : popupFiles(workshop.content())) {
        // Goes before check, which relies on the word counts tested in here. The file is loaded
        // once more below because check works on the outline, not on the record.
        auto popup = readPopup(file);
        const auto lines = Outline::load(file, "operator/" + file.filename().string());
        auto& asset = art["assets"]["popup_" + text(popup["art"])];
        // Reported before check reads the drawing, so a wrong name is blamed on the "art" line.
        if (asset.isMissing()) lines.one("art").fail(fmt::format("there is no art \"{}\"", text(popup["art"])));
        surroundings.check(lines);
        popup.set("swf_url", asset["remote_url"]);
        popup.set("cache_version", asset["version"]);
        popups.push(popup);
    }
    // Written once, after the loop, so that the list holds only popups that passed every check.
    workshop.write("gameserver/popups.json", toJson(popups, true));
}

} // namespace zumo::packer
