/*
 * Turns the words of the command line into pictures of a game that is played offscreen, and joins
 * them into a single PNG. gamesOf splits the words at the commas, and play forks a process for
 * each game and layout, in which a Tour carries out one word after the other and saves a picture
 * after each. The processes hand over their work through a temporary folder: a picture's name,
 * made of the word's index and the layout, is how main finds it again. Main waits for all of them
 * before paste puts the pictures in place. Within a Tour the state carries over, so the order of
 * the words matters.
 */
#include "rules/ClassicRoom.h"
#include "slots/bonus/BonusGame.h"
#include "slots/bonus/BonusPopups.h"
#include "slots/friends/BuddyEvents.h"
#include "slots/gamble/CardGamble.h"
#include "slots/hud/WinCelebration.h"
#include "slots/lobby/LobbyRoomView.h"
#include "slots/machines/tapping/TappingMachine.h"
#include "slots/operator/PopupSalesAndMessages.h"
#include "slots/popups/PopupPlaques.h"
#include "slots/reels/SymbolView.h"
#include "slots/settings/RoomEntry.h"
#include "slots/tournament/PopupTournament.h"
#include "tests/Paths.h"
#include "tests/server/Seasons.h"
#include "tests/slots/PlayedGame.h"

#include <CLI/CLI.hpp>
#include <cairo/cairo.h>

#include <sys/wait.h>

#include <cmath>
#include <iostream>

namespace zumo {
namespace {

// CLI11 prints this as the program's description. The list is kept by hand: a word that is added
// to Tour's _screens has to be told here, too.
constexpr auto help =
    R"(Plays the game offscreen and puts pictures of it on one sheet: a row for each word, a column for each layout.

  title                  the first screen
  lobby  high-rollers    the rows of machines
  contests               the kinds of contests
  contest:ROOM           the rules of those in a room: 7101
  settings               over whatever is shown
  MACHINE                its name or number: golden-sands; classic-golden-sands is the older form
  spin  win  bigwin  megawin  paytable
                         at the machine that was entered last
  win:SYMBOL             with five of this one, as the theme calls it
  tap                    touches the first symbol on the reels that waits for it
  gamble                 the cards on which a win can be staked
  bonus:ID               its bonus game, won by a spin; 0,0 and wait: show how it goes on
  summary                plays it until it tells what it has won
  dialog:NAME            a dialog of content/timeline, with the texts that it is drawn with
  friends                makes some of the house's people his friends
  buddy:SCREEN           a screen for friends: userProfile, othersProfile, userInbox ...
  wish:JSON              what the server is to do next, as server/README.md tells; ME stands for the player's id
  season:N               first of all: the operator speaks to the player, and has this season on
  popup:ID               one of content/operator; one that belongs to a season wants that first
  drag:X,Y,X,Y           presses at one place and lets go at another, in units of 1280 x 800
  X,Y                    a click there, in units of 1280 x 800, and what comes of it
  wait:SECONDS           what is to be seen then
  ,                      begins another game; for a single layout each has a row

tools/look lobby golden-sands win paytable
tools/look --layout androidp1 102 win , 211 bonus:19 summary)";

// Width and height are the pixels of the game that is played. The name becomes part of each
// picture's file name, so it has to be unique among the layouts.
struct Layout {
    std::string name;
    int width, height;

    /// Of the screen, when it is 1280 wide.
    double tall() const { return 1280.0 * height / width; }
};
/// The first three are those that players have.
const Layout layouts[] = {{"androidp1", 1280, 800}, {"androidp2", 768, 480}, {"androidt1", 1920, 1200},
                          {"ipad4", 2048, 1536},    {"ipad2", 1024, 768},    {"pc", 1024, 768},
                          {"iphone4", 960, 640},    {"iphone5", 1136, 640}};
// Main takes this many from the front of the table when no layout is named, so the order of the
// entries above counts.
constexpr std::size_t phones = 3;

/// From units of 1280 x 800 to the program's.
Point onStage(Point at) {
    // The scaling comes first: the screen's origin is subtracted in the program's units, not in
    // those of 1280 x 800.
    const auto screen = SlotViewConfig::screen();
    return at * SlotViewConfig::unit() - Point{screen.x, screen.y};
}

/// One layout's game, led from word to word.
class Tour : PlayedGame {
public:
    // Nobody is logged in here. That is left to the first tidy, so that "title" can still show
    // what comes before.
    Tour(const Layout& layout, bool hasOperator)
        : PlayedGame(tests::pack, layout.width, layout.height, hasOperator, layout.name) {
        next(R"({"stranger": 0})"); // as players see it
        // A directory lists its files in no set order. The stable sort puts the shortest ids in
        // front, which matters because enterByName takes the first machine that fits and toRoom
        // falls back on the first of all.
        for (auto& file : std::filesystem::directory_iterator(pack / "gameserver/machines"))
            if (auto machine = readJsonFile(file.path());
                !machine.has("entry_cost")) // tournaments bear their names, too
                _machines.push_back(machine);
        // So do the classic rooms, whose ids are longer.
        std::ranges::stable_sort(_machines, {}, [](auto& machine) { return text(machine["id"]).size(); });
        program.setFrameRate(20);
    }

    // A word is looked up by what stands before its colon, then tried as a click, and at last
    // taken for a machine. "102" reaches the machines because sscanf reads only one number from
    // it, while "640,400" gives two and is a click. The picture is taken when the handler returns,
    // so each handler has to wait until its screen is ready.
    void show(const std::string& word, const std::string& file) {
        auto colon = word.find(':');
        auto name = word.substr(0, colon), detail = colon == std::string::npos ? "" : word.substr(colon + 1);
        double x = 0, y = 0;
        if (auto found = _screens.find(name); found != _screens.end())
            (this->*found->second)(detail);
        else if (std::sscanf(word.c_str(), "%lf,%lf", &x, &y) == 2)
            click(x, y);
        else
            enterByName(word);
        program.savePicture(file);
    }

private:
    using Screen = void (Tour::*)(const std::string&);
    // Each handler gets the text after the colon, which is empty when there is none. That is why
    // even those without a use for it take a string.
    const std::map<std::string, Screen> _screens{
        {"title", &Tour::title},       {"lobby", &Tour::lobby},       {"high-rollers", &Tour::highRollers},
        {"contests", &Tour::contests}, {"contest", &Tour::contest},   {"settings", &Tour::settings},
        {"spin", &Tour::turning},      {"win", &Tour::win},           {"bigwin", &Tour::bigWin},
        {"megawin", &Tour::megaWin},   {"paytable", &Tour::paytable}, {"dialog", &Tour::dialog},
        {"wait", &Tour::waitFor},      {"bonus", &Tour::bonus},       {"gamble", &Tour::gamble},
        {"friends", &Tour::friends},   {"buddy", &Tour::buddy},       {"wish", &Tour::wish},
        {"tap", &Tour::tap},           {"season", &Tour::season},     {"popup", &Tour::popup},
        {"drag", &Tour::drag},         {"summary", &Tour::summary}};

    void click(double x, double y) {
        program.click(onStage({x, y}));
        // Gives the game time to react, as the picture follows at once.
        wait(1.5);
    }
    void waitFor(const std::string& seconds) { wait(std::stod(seconds)); }

    void title(const std::string&) {
        // The login screen can't be brought back within a game, and any word that calls tidy goes
        // past it.
        if (_loggedIn) throw std::runtime_error("\"title\" comes first or never");
        bool ready = false;
        // The listener needs the game's context, so this has to be there before one is added.
        until("context", [&] { return game->context() != nullptr; });
        bus().addListener(PreloaderEvent::SHOW_LOGIN_BUTTONS, game.get(), [&](Event&) { ready = true; });
        until("login", [&] { return ready; });
        wait(2);
        // Tells tidy that the game already stands at the login screen, and has to be led on from
        // there instead of from the start.
        _titleSeen = true;
    }
    /// Nothing lies over lobby or room any more.
    void tidy() {
        // The login happens once for each Tour, in the first word that needs it. After "title" the
        // guest login is dispatched from the screen that is shown; otherwise logIn goes the whole
        // way.
        if (!_loggedIn) {
            if (_titleSeen) {
                // Counting starts before the login is dispatched, so that plaques which come up
                // meanwhile are not missed.
                count(PlaqueEvent::SHOW, dialogs);
                bus().dispatch<PreloaderEvent>(PreloaderEvent::GUEST_LOGIN);
                untilLobby();
            } else {
                logIn();
            }
            _loggedIn = true;
        }
        // Dialogs are answered anew at each check, so that one which follows another goes as well.
        // Celebrations are waited out. Rest also needs a place to be in: a room whose console is
        // activated, or a lobby.
        until("rest", [&] {
            answerDialogs();
            return all<WinCelebration>().empty() && get<PopupManager>()->onStage() == 0 &&
                   (inRoom() ? console().activated() : !all<LobbyScreen>().empty());
        });
        dialogs = 0;
    }
    // Called from within the waiting loops of tidy, win and gamble, since a dialog can come up at
    // any time and would hold up what they wait for.
    void answerDialogs() {
        for (auto* dialog : all<PopupPlaquesView>()) dialog->close("");
        if (get<PopupManager>()->onStage() > 0) get<PopupManager>()->interruptActivePopup();
    }
    // The view may exist without being shown, so both are asked.
    bool inRoom() { return ui()->roomView() && ui()->roomView()->visible(); }

    void lobby(const std::string&) {
        tidy();
        if (inRoom()) leave();
        showMachines("1");
    }
    void highRollers(const std::string&) {
        lobby("");
        showMachines("5");
    }
    void contests(const std::string&) {
        lobby("");
        showMachines("2");
    }
    void contest(const std::string& room) {
        tidy();
        bus().dispatch<PopupRequest<PopupTournamentRule>>(
            PopupCreateEvent::CREATE, make<PopupTournamentParamVO>(get<ConfigManager>()->getRoom(room)), true);
        untilDialog();
    }
    void showMachines(const char* kind) {
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::CHANGE_LOBBY, kind);
        // Only tiles that can be seen count, which takes the tile itself and its parent's parent
        // to be visible; others may stay without a picture. With no tiles at all this is fulfilled
        // at once.
        until("pictures of the machines", [&] {
            return std::ranges::none_of(all<LobbyRoomView>(), [](auto* tile) {
                return tile->visible() && tile->parent()->parent()->visible() && !tile->showsPicture();
            });
        });
        wait(1);
    }
    /// Dialogs come with art of their own.
    void untilDialog() {
        until("dialog", [&] { return popupIsThere(); });
        wait(1);
    }
    void settings(const std::string&) {
        tidy();
        // The button is found by its id among all animations, and the first one that bears it is
        // clicked, wherever the layout has put it.
        for (auto* art : all<Animation>())
            if (art->id() == "hud_settings") {
                program.click(*art);
                break;
            }
        untilDialog();
    }
    void dialog(const std::string& name) {
        tidy();
        bus().dispatch<PlaqueEvent>(PlaqueEvent::SHOW, make<PlaqueParamVO>(name), true);
        untilDialog();
    }

    /// What is on the screen stays there: it may be what the wish is about.
    void wish(const std::string& json) {
        // The player's id is put in below, so he has to be logged in by now. Later on nothing is
        // tidied away.
        if (!_loggedIn) tidy();
        auto told = json;
        // Only the first ME is replaced, so a wish can speak of the player by it once.
        if (auto place = told.find("ME"); place != told.npos) told.replace(place, 2, player().id());
        next(told);
        ask("User.get"); // it waits for a call
    }
    /// Who asks each other are friends at once.
    void friends(const std::string&) {
        tidy();
        int made = 0;
        count(BSSetDataEvent::ADD_FRIEND_FEEDBACK, made);
        for (int id = 1001; id <= 1020; ++id) {
            auto somebody = Friend::createFriendByID(std::to_string(id));
            wish(fmt::format(R"({{"regular": "{}", "does": "request", "for": "{}"}})", id, player().id()));
            bus().dispatch<BSGet<Ref<Friend>>>(BSGetDataEvent::ADD_FRIEND, somebody);
            // The requests go one at a time: for 1001 the count has to reach 1, for 1020 it has to
            // reach 20. The next wish is only made when the last request has been answered.
            until("a friend", [&] { return made == id - 1000; });
        }
        // The listener counts into a local variable, so it has to go before this returns.
        bus().removeListeners(BSSetDataEvent::ADD_FRIEND_FEEDBACK, game.get());
        // The list is fetched again, for the new friends to show in it.
        bus().dispatch<FriendsLadderEvent>(FriendsLadderEvent::GET_FRIENDS_LIST);
        wait(1);
    }
    void buddy(const std::string& screen) {
        // Once logged in nothing is cleared away, so the screen comes up over what is there.
        if (!_loggedIn) tidy();
        // The friend is made up here and not asked of the server, so "friends" need not come
        // before.
        auto somebody = make<Friend>();
        somebody->setListData(
            parseJson(R"({"user_id": "1002", "name": "Jack O'Dea", "is_app_friend": 1, "is_online": 1})"));
        bus().dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>("Buddy." + screen, somebody));
        untilDialog();
    }

    void season(const std::string& number) {
        // The clock is moved before tidy logs in, so that the season is already on when the player
        // arrives. A number that can't be read makes stoi throw, which ends this game.
        next(fmt::format(R"({{"advance": {}}})", server::secondsToSeason(std::stoi(number))));
        tidy();
        wish(R"({"players": {"level": 2}})");
    }
    // Prepares the server step by step before the popup is requested: the greetings are cleared
    // away, the player gets the level that the popup asks for, the time between two popups passes,
    // and the content is allowed for the moment. The request comes last because it relies on all
    // of these.
    void popup(const std::string& id) {
        tidy();
        wait(2);
        ask("User.get"); // what greets him is there by then
        tidy();
        const auto popups = readJsonFile(pack / "gameserver/popups.json");
        // A popup without from_level needs no wish, and the player keeps the level that he has.
        for (auto& popup : popups.items())
            if (text(popup["id"]) == id && popup.has("from_level"))
                wish(toJson(Value::record({{"players", Value::record({{"level", popup["from_level"]}})}})));
        next(R"({"advance": 300})"); // the server leaves its players in peace between two
        next(R"({"call": "Promotions.getPopupContent", "moment": 1})");
        bus().dispatch<PopupRequest<PopupSalesAndMessages>>(
            PopupCreateEvent::CREATE,
            make<PopupSalesAndMessagesParamVO>(Value::record({{"popup_id", id}, {"dynamic", 1}})), true);
        untilDialog();
    }
    void drag(const std::string& places) {
        Point from, to;
        // All four numbers have to be read; with fewer, the rest of the places would be zero and
        // the drag would go astray.
        if (std::sscanf(places.c_str(), "%lf,%lf,%lf,%lf", &from.x, &from.y, &to.x, &to.y) != 4)
            throw std::runtime_error("\"drag\" wants two places");
        program.press(onStage(from));
        // The move comes between press and release, so that the game sees a drag and not a click.
        program.move(onStage(to));
        program.release(onStage(to));
        wait(0.5);
    }

    // Takes a name or an id. A machine called Golden Sands is found as "golden-sands", its classic
    // form as "classic-golden-sands". Nothing in the game is touched until a machine fits, and a
    // word that fits none ends the game with a list of all names.
    void enterByName(const std::string& wanted) {
        std::string names;
        for (auto& machine : _machines) {
            auto name = (isClassic(machine) ? "classic " : "") + text(machine["name"]);
            std::ranges::transform(name, name.begin(),
                                   [](unsigned char c) { return c == ' ' ? '-' : std::tolower(c); });
            // Each name brings its own comma. The message drops the first one and keeps the space
            // after it.
            names += ", " + name;
            if (wanted != name && wanted != text(machine["id"])) continue;
            tidy();
            if (inRoom()) leave();
            enter(text(machine["id"]));
            // Set only after entering, and kept when the room is left, so that toRoom can come
            // back to this machine.
            _machine = machine;
            wait(1.5);
            return;
        }
        throw std::runtime_error(fmt::format("\"{}\" is no screen. Machines are{}", wanted, names.substr(1)));
    }
    bool isClassic(const Value& machine) const { return isClassicRoom(machine); }
    // Leads every word that is played at a machine. From the lobby it goes back to the machine
    // entered last, or to the first of the list when there was none.
    void toRoom() {
        tidy();
        if (!inRoom()) enterByName(text((present(_machine) ? _machine : _machines.at(0))["id"]));
    }
    // An outcome that is arranged with next is tied to the call that asks for it, and this differs
    // by the kind of room. The room has to be entered already, because its entry tells whether it
    // holds contests.
    const char* spinCall() {
        if (isClassic(_machine)) return "Game.spin";
        return holdsContests(get<SlotRoom>()->entry()) ? "Tournament.machineSpin" : "Game.machineSpin";
    }
    void turning(const std::string&) {
        toRoom();
        press(Console::spin);
        // Short enough not to wait for the outcome, which is left to chance here.
        wait(0.8);
    }
    bool isOnEachReel(const std::string& symbol) const {
        return std::ranges::all_of(_machine["reels"].items(), [&](auto& strip) {
            return std::ranges::any_of(strip.items(), [&](auto& id) { return text(id) == symbol; });
        });
    }
    /// Five of a symbol in the middle, of the cheapest one that can stand there when none is named.
    void win(const std::string& name) {
        toRoom();
        std::string symbol;
        // The loop doesn't stop at a match, so the last one counts. Without a name only NORMAL
        // symbols that are on every reel qualify, since otherwise some strip could not show it.
        for (auto& [id, told] : _machine["symbols"].members())
            if (name.empty() ? text(told["type"]) == "NORMAL" && isOnEachReel(id) : text(told["name"]) == name)
                symbol = id;
        auto stops = Value::list();
        for (auto& strip : _machine["reels"].items()) {
            auto& ids = strip.items();
            // A stop names the place above the middle, one before the symbol, and the strip is a
            // ring. On a strip of 30 a symbol at 12 needs stop 11, and one at 0 needs (0 + 29) %
            // 30 = 29. Adding the size first keeps the number from going below zero.
            auto at = std::ranges::find(ids, symbol, [](auto& id) { return text(id); }) - ids.begin();
            stops.push((at + std::ssize(ids) - 1) % std::ssize(ids));
        }
        // Has to be told before the button is pressed, or the spin would be answered without it.
        next(toJson(Value::record({{"call", spinCall()}, {"stops", stops}})));
        press(Console::spin);
        until("win", [&] {
            answerDialogs();
            return std::ranges::any_of(all<SymbolAnimation>(), [](auto* cell) { return cell->visible(); });
        });
        wait(0.5);
    }
    void bonus(const std::string& id) {
        toRoom();
        next(toJson(Value::record({{"call", spinCall()}, {"bonus", id}})));
        press(Console::spin);
        // There are two ways to be done: a symbol waits to be touched, which "tap" can do then, or
        // the game itself is there, visible or still behind a popup.
        until("bonus game", [&] {
            if (!all<TappedSymbol>().empty()) return true; // it waits behind one of them
            auto games = all<BonusGame>();
            return !games.empty() && (games[0]->visible() || popupIsThere());
        });
        wait(2);
    }
    // Whatever lies in this container counts, without regard to which popup it is.
    bool popupIsThere() { return !ui()->viewPort().flashDisplaysContainer->children().empty(); }
    /// Starts it, and touches whatever may be waiting for that.
    void summary(const std::string&) {
        // Counts the checks, too: each one that finds no summary closes the intros and touches one
        // more place.
        int touches = 0;
        until("summary", [&] {
            if (auto told = all<PopupBonusGameSummary>(); !told.empty())
                return told[0]->flashContent()->children().size() > 1; // its art has joined the shade
            for (auto* intro : all<PopupBonusGameIntro>()) intro->close();
            // As 7 and 60 share no factor, 60 touches reach all 60 places of a grid of 10 columns
            // and 6 rows. The first has place 7, column 7 of row 0, and so 960,160; the second has
            // place 14, column 4 of row 1, and so 576,276.
            const auto place = ++touches * 7 % 60; // all over the screen, in no order that a game could mind
            program.click(onStage({1280 * (0.05 + place % 10 * 0.1), 800 * (0.2 + place / 10 * 0.145)}));
            return false;
        });
        wait(1);
    }
    void tap(const std::string&) {
        // With no symbol waiting, at(0) throws and the game ends with an error.
        program.click(*all<TappedSymbol>().at(0));
        wait(1);
    }
    void gamble(const std::string&) {
        // Only a win can be staked, so one is arranged first.
        win("");
        until("offer", [&] {
            answerDialogs();
            return console().button(Console::gamble)->enabled();
        });
        press(Console::gamble);
        until("cards", [&] { return !all<CardGamble>().empty() && all<CardGamble>()[0]->touchable(); });
        wait(0.5);
    }
    // Plays the celebration by itself, with a made-up amount and no spin behind it. The callback
    // does nothing, as no one waits for its end; the next word's tidy does that.
    void celebrate(std::string_view kind) {
        toRoom();
        bus().dispatch<PlayAnimEvent>(SlotGameEvent::PLAY_ANIM, kind, 1234567, Callback<>(game.get(), [] {}));
        wait(3.5);
    }
    void bigWin(const std::string&) { celebrate(PlayAnimEvent::BIG_WIN); }
    void megaWin(const std::string&) { celebrate(PlayAnimEvent::MEGA_WIN); }
    void paytable(const std::string&) {
        toRoom();
        press(Console::help);
        untilDialog();
    }

    std::vector<Value> _machines;
    // What is known of the machine entered last, with its reels and symbols. Empty until then,
    // which toRoom asks with present.
    Value _machine;
    bool _titleSeen = false;
    bool _loggedIn = false;
};

using Words = std::vector<std::string>;

/// What is shown in one game after the other.
std::vector<Words> gamesOf(const Words& words) {
    // Starts with one empty game to append to. A comma begins another only when the last has
    // words, so "lobby , , win ," gives two games and not four.
    std::vector<Words> games(1);
    for (auto& word : words)
        if (word != ",")
            games.back().push_back(word);
        else if (!games.back().empty())
            games.emplace_back();
    if (games.back().empty()) games.pop_back();
    return games;
}

/// One game a process: all of them, and all layouts, are played side by side.
pid_t play(const Layout& layout, const Words& words, const std::filesystem::path& folder) {
    // The child gets a copy of the buffers; what is still in them could be written twice.
    std::cout.flush();
    auto child = fork();
    // The parent goes on at once, so that main can start the next game, and keeps the id to wait
    // for.
    if (child != 0) return child;
    int status = 0;
    try {
        // The operator is wanted for the whole game, so all words are searched before it begins.
        Tour tour(layout, std::ranges::any_of(words, [](auto& word) {
                      return word.starts_with("season:") || word.starts_with("popup:");
                  }));
        for (std::size_t i = 0; i < words.size(); ++i)
            tour.show(words[i], folder / fmt::format("{}-{}.png", i, layout.name));
    } catch (const std::exception& e) {
        // The words after the failing one are not played, but the pictures taken before it are
        // kept and get on the sheet.
        fmt::print(stderr, "{}: {}\n", layout.name, e.what());
        status = 1;
    }
    // The child must not return into main, where it would start games of its own and draw a sheet.
    // _exit also leaves out the exit handlers that it has inherited.
    _exit(status);
}

/// Shows a part of the picture, in units of 1280 x 800, in this place of the sheet.
void paste(cairo_t* sheet, const std::filesystem::path& file, const Rectangle& part, const Rectangle& place) {
    auto* picture = cairo_image_surface_create_from_png(file.c_str());
    // A game that ended early has left no picture for some words. Their places stay empty, and the
    // surface that cairo returns for an error is destroyed like any other.
    if (cairo_surface_status(picture) == CAIRO_STATUS_SUCCESS) {
        // The unit is the sheet's pixels for one of 1280, the scale those for a pixel of the
        // picture. With a place 800 wide for a part of 1280 the unit is 0.625, and a picture 1920
        // wide is scaled by 0.625 * 1280 / 1920, about 0.417.
        auto unit = place.width / part.width, scale = unit * 1280 / cairo_image_surface_get_width(picture);
        cairo_save(sheet);
        // The clip is set while the sheet's own coordinates still hold; it keeps the rest of the
        // picture off its neighbours. The shift is in the sheet's pixels as well, so it comes
        // before the scaling.
        cairo_rectangle(sheet, place.x, place.y, place.width, place.height);
        cairo_clip(sheet);
        cairo_translate(sheet, place.x - part.x * unit, place.y - part.y * unit);
        cairo_scale(sheet, scale, scale);
        cairo_set_source_surface(sheet, picture, 0, 0);
        cairo_pattern_set_filter(cairo_get_source(sheet), CAIRO_FILTER_GOOD);
        cairo_paint(sheet);
        cairo_restore(sheet);
    }
    cairo_surface_destroy(picture);
}

} // namespace
} // namespace zumo

int main(int argc, char** argv) {
    using namespace zumo;
    std::vector<std::string> words, names;
    std::string out = "build/look.png";
    int width = 0;
    std::vector<double> cut;
    CLI::App app(help);
    app.add_option("words", words, "what to show")->required();
    app.add_option("--out", out, "the sheet")->capture_default_str();
    // Each --layout takes a single name. Without this limit it would swallow the words that follow
    // it.
    app.add_option(
           "--layout", names,
           "androidp1, androidp2, androidt1, which are shown when none is named; ipad4, ipad2, pc, iphone4, iphone5")
        ->allow_extra_args(false);
    app.add_option("--width", width, "of each picture; as it is for a single layout, else 800");
    app.add_option("--part", cut, "only this of each screen, from near: X Y WIDTH HEIGHT in units of 1280 x 800")
        ->expected(4);
    CLI11_PARSE(app, argc, argv);

    std::vector<Layout> shown;
    for (auto& layout : layouts)
        if (names.empty() ? shown.size() < phones : std::ranges::count(names, layout.name) > 0) shown.push_back(layout);
    if (shown.empty()) {
        fmt::print(stderr, "There is no such layout.\n");
        return 2;
    }
    // The tallest layout decides, so that none is cut off: with ipad4 the part is 1280 * 1536 /
    // 2048 = 960 high, with the first three 800.
    if (cut.empty()) cut = {0, 0, 1280, std::ranges::max(shown, {}, &Layout::tall).tall()};
    // At least 1 each way, since the height of the pictures and their scale are found by dividing
    // by the width.
    const Rectangle part{cut[0], cut[1], std::max(cut[2], 1.0), std::max(cut[3], 1.0)};
    // A single layout keeps its own pixels: 640 units of androidt1 become 1920 * 640 / 1280 = 960.
    if (width <= 0) width = shown.size() == 1 ? static_cast<int>(shown[0].width * part.width / 1280) : 800;

    // The process id keeps the folders of runs at the same time apart.
    auto folder = std::filesystem::temp_directory_path() / fmt::format("zumo-look-{}", getpid());
    const auto games = gamesOf(words);
    std::size_t longest = 0;
    std::vector<pid_t> players;
    for (std::size_t i = 0; i < games.size(); ++i) {
        longest = std::max(longest, games[i].size());
        // The folder has to exist before the child is forked that saves into it.
        std::filesystem::create_directories(folder / fmt::to_string(i));
        for (auto& layout : shown) players.push_back(play(layout, games[i], folder / fmt::to_string(i)));
    }
    bool whole = true;
    // All have been started by now. A child that failed or was killed has a status other than 0;
    // the sheet is made all the same, and only the exit code tells of it.
    for (auto player : players) {
        int status = 0;
        waitpid(player, &status, 0);
        whole = whole && status == 0;
    }

    std::vector<std::vector<std::filesystem::path>> rows;
    for (std::size_t i = 0; i < games.size(); ++i)
        for (std::size_t word = 0; word < games[i].size(); ++word) {
            // A single layout's pictures follow each other like the lines of a page.
            const auto columns = games.size() > 1 ? longest : static_cast<std::size_t>(std::ceil(std::sqrt(longest)));
            // With several layouts each word has a row. With one layout and several games the
            // columns are as many as the longest has words, so a row begins at word 0 only. With
            // one game of 7 words there are 3 columns, and words 0, 3 and 6 begin rows. Word 0
            // always begins one, so rows.back() exists below.
            if (shown.size() > 1 || word % columns == 0) rows.emplace_back();
            for (auto& layout : shown)
                rows.back().push_back(folder / fmt::to_string(i) / fmt::format("{}-{}.png", word, layout.name));
        }
    // Rows may differ in length; the longest sets the width of the sheet.
    const auto columns = std::ranges::max(rows, {}, &std::vector<std::filesystem::path>::size).size();
    const double w = width, h = std::floor(w * part.height / part.width);
    constexpr int gap = 4;
    // The gaps lie between pictures only, so the last one is taken off: 3 columns of 800 make 3 *
    // 804 - 4 = 2408.
    Bitmap sheet(static_cast<int>(columns * (w + gap) - gap), static_cast<int>(rows.size() * (h + gap) - gap));
    sheet.paint([&](cairo_t* cairo) {
        for (std::size_t y = 0; y < rows.size(); ++y)
            for (std::size_t x = 0; x < rows[y].size(); ++x)
                paste(cairo, rows[y][x], part, {x * (w + gap), y * (h + gap), w, h});
    });
    writePng(sheet, out);
    // Only now, as the pictures are read from there while the sheet is painted.
    std::filesystem::remove_all(folder);
    fmt::print("{}\n", out);
    return whole ? 0 : 1;
}
