/*
 * Builds the popups shown before and after a machine's bonus games, and the sheet of pictures for
 * those games in which the reels turn. makeBonusArt goes through the bonuses, hands a game to its
 * own maker where it has one, and gets the popups as markup from the functions above it. These
 * nest texts, pictures and buttons in board() or ending(), and refer to pictures by their key. The
 * map of pictures is shared by the bonuses, and some of its entries are replaced from pass to
 * pass, so a drawing is finished before the next bonus begins.
 */
#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/Scenery.h"
#include "content/packer/SymbolArt.h"
#include "content/packer/Timeline.h"
#include "content/packer/paint/Effects.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr std::string_view look =
    R"svg(text-anchor="middle" dominant-baseline="middle" font-family="FuturaCondensedExtraBold")svg";

// For words that stay as they are: unlike the texts of said(), they carry no data-name to be found
// by.
std::string line(double y, double size, std::string_view colour, std::string_view text) {
    return fmt::format(
        R"svg(<text x="640" y="{}" {} font-size="{}" fill="{}" data-width="620" data-fit="true">{}</text>)svg", y, look,
        size, colour, text);
}

/// A number that the game writes, in a glow that turns.
std::string figure(std::string_view name, double y, double size) {
    // The light is written before the text and so lies behind it; both have y as their middle. 900
    // frames for 360 degrees make 0.4 degrees a frame. The key "light" must be in the pictures.
    return fmt::format(
        R"svg(<g data-frames="900" data-play="loop" transform="translate(640 {0})" data-move="1 rotation=0; 900 rotation=360"><paint what="picture light"/></g><text data-name="{1}" x="640" y="{0}" {2} font-size="{3}" fill="#fff4b0" stroke="#6a2a00" stroke-width="8" data-width="600" data-fit="true">0</text>)svg",
        y, name, look, size);
}

/// What the client writes, or leaves as it is: one line, or as many as find room in a height.
std::string said(std::string_view name, double y, double size, std::string_view colour, std::string_view first = " ",
                 double height = 0) {
    // A height above 0 is what turns on wrapping. Without one the text stays a single line and is
    // fitted to the width alone.
    return fmt::format(
        R"svg(<text data-name="{}" x="640" y="{}" {} font-size="{}" fill="{}" data-width="700" data-fit="true"{}>{}</text>)svg",
        name, y, look, size, colour, height > 0 ? fmt::format(R"( data-wrap="true" data-height="{}")", height) : "",
        first);
}

// The pieces lie in the order written: board, title, then inside on top. Which title is meant
// depends on when the markup is finished, as makeBonusArt puts a new one in the map for each bonus
// it draws.
std::string board(std::string_view name, std::string_view inside, bool isTitled = true) {
    return fmt::format(R"svg(<g data-name="{}"><paint what="picture board" x="640" y="410"/>{}{}</g>)svg", name,
                       isTitled ? R"svg(<paint what="picture title" x="640" y="116"/>)svg" : "", inside);
}

/// What is shown at the end, before the screen of the game. Some of these bear its name already.
std::string ending(const Bonus& bonus, std::string_view name, std::string_view inside) {
    // find() gives the end when the game is not listed, and that asks for the title: dice-board
    // gets one, watches does not. Intros go through board() directly and keep theirs in either
    // case.
    constexpr std::string_view named[] = {"nine-reels", "tile-match", "big-wheel", "watches"};
    return board(name, inside, std::ranges::find(named, bonus.game()) == std::end(named));
}

constexpr std::string_view startButton =
    R"svg(<button name="start_btn" x="640" y="634" width="300" height="80" fill="#2fb344">START</button>)svg";
/// What he may do besides, when it is over: buy the game again, and tell his friends.
constexpr std::string_view offers =
    R"svg(<button name="bonus_retry_mc" x="890" y="620" width="186" height="70" fill="#8a3fd0">AGAIN!</button><g data-name="share_check" transform="translate(336 620)"><g data-frame="1"><paint what="plate 56 56"/><paint what="emoji 30 ✔️"/></g><g data-frame="2"><paint what="plate 56 56"/></g><text x="32" y="0" dominant-baseline="middle" font-family="Futura" font-size="20" fill="#fff0d4">Tell friends</text><rect x="-28" y="-28" width="180" height="56" fill="#ffffff" fill-opacity="0"/></g>)svg";

std::string leaveButton(std::string_view name, std::string_view text) {
    return fmt::format(R"svg(<button name="{}" x="640" y="620" width="300" height="88" fill="#2fb344">{}</button>)svg",
                       name, text);
}
std::string collectButton() { return leaveButton("back_btn", "COLLECT") + std::string(offers); }

// One part with two frames, 1 for a win and 2 for none. The offers come after both groups and
// belong to neither, so they show in either frame. The way out has another name in each: back_btn
// and close_btn.
std::string coinsWon(const Bonus& bonus) {
    return ending(bonus, bonus.summary,
                  R"svg(<g data-name="won" data-frame="1">)svg" + said("heading_txt", 236, 44, "#ffffff", "YOU WON") +
                      figure("winnings_txt", 384, 130) + said("account_txt", 522, 32, "#ffffff") +
                      leaveButton("back_btn", "COLLECT") + R"svg(</g><g data-name="lost" data-frame="2">)svg" +
                      line(236, 44, "#ffffff", "NO WIN THIS TIME") +
                      R"svg(<paint what="picture consoles" x="640" y="392"/>)svg" +
                      line(532, 30, "#fff0d4", "Better luck next time!") + leaveButton("close_btn", "CONTINUE") +
                      "</g>" + std::string(offers));
}

/// Nobody sees it: the bubble that counts follows its part, out of the fish's mouth and upwards.
constexpr std::string_view bubblePath =
    R"svg(<g data-name="bubble_anim_ref" data-frames="168"><g data-name="mc" transform="translate(800 600)" data-move="1 scale=0.45 alpha=0; 8 x=-30 alpha=1; 60 x=-170 y=-50 scale=1 smooth; 115 x=-250 y=-110 scale=1.5 smooth; 168 x=-290 y=-120 scale=2 smooth"><rect x="-5" y="-5" width="10" height="10" fill="#ffffff"/></g></g>)svg";

/// How many there are, below their symbol.
std::string counted(const std::string& emblem, std::string_view name, const std::string& what = "FREE SPIN",
                    const std::string& rest = "") {
    // Frame 1 has the plural and frame 2 the singular, with the S put between the two pieces of
    // text: "SPIN" and " OF THE WHEEL" give SPINS OF THE WHEEL and SPIN OF THE WHEEL. The emblem
    // is a key of the pictures.
    return fmt::format(R"svg(<paint what="picture {}" x="640" y="256"/>)svg", emblem) + figure(name, 420, 150) +
           R"svg(<g data-frame="1">)svg" + line(510, 40, "#ffffff", what + "S" + rest) +
           R"svg(</g><g data-frame="2">)svg" + line(510, 40, "#ffffff", what + rest) + "</g>";
}

/// Before and after a game in which free spins are played, or coins found.
std::string popups(const Bonus& bonus, const std::string& intro, std::string_view part = "Bonus_Intro") {
    return board(part, intro + line(556, 26, "#fff0d4", bonus.description) + std::string(startButton)) +
           coinsWon(bonus);
}

/// At which bet free spins turn.
std::string stake(std::string_view name) {
    // The label ends at 700 and the number starts at 712, so a longer number grows to the right
    // and the label stays put.
    return fmt::format(
        R"svg(<text x="700" y="556" text-anchor="end" dominant-baseline="middle" font-family="Futura" font-size="26" fill="#fff0d4">At your bet per line of</text><text data-name="{}" x="712" y="556" text-anchor="start" dominant-baseline="middle" font-family="FuturaCondensedExtraBold" font-size="32" fill="#ffe27a">0</text>)svg",
        name);
}

/// The client has a filler of its own for what this game says before it.
void nameFiller(Product& product, const Bonus& bonus) {
    // The suffix is appended to the view as it stands, so .whitehorse::BonusGameWH becomes
    // .whitehorse::BonusGameWHIntroPopupFormater.
    product.notes.edit("bonuses").set(bonus.id,
                                      Value::record({{"intro_formatter", bonus.view + "IntroPopupFormater"}}));
}

/// The same in a landscape, where the player sees his bet.
bool isInScenery(const Bonus& bonus) {
    return bonus.view == ".whitehorse::BonusGameWH" || bonus.view == ".faeriefortune::BonusGameFF";
}
// Leaves a note in the product besides returning markup. The two numbers go by info_1_txt and
// info_2_txt here, where popups() is given numberFreeSpins.
std::string sceneryPopups(Product& product, const Bonus& bonus, const std::string& emblem) {
    nameFiller(product, bonus);
    return board("Bonus_Intro", counted(emblem, "info_1_txt") + stake("info_2_txt") + std::string(startButton)) +
           coinsWon(bonus);
}

/// The same where a meter has counted them: there are always several, and the player sees at which bet they turn. In a
/// contest they have none of his.
std::string meterPopups(Product& product, const Bonus& bonus, const std::string& emblem) {
    // Frame 1 shows the stake and frame 2 the line for a contest. Both stand at y 556, so they
    // rely on their frames to keep apart.
    nameFiller(product, bonus);
    const auto intro = fmt::format(R"svg(<paint what="picture {}" x="640" y="256"/>)svg", emblem) +
                       figure("numberFreeSpins", 420, 150) + line(510, 40, "#ffffff", "FREE SPINS") +
                       R"svg(<g data-frame="1" data-name="stake">)svg" + stake("numberFreeSpins_1") +
                       R"svg(</g><g data-frame="2">)svg" + line(556, 26, "#fff0d4", "Every win adds to your score") +
                       "</g>" + std::string(startButton);
    return board("Bonus_Intro", intro) + coinsWon(bonus);
}

/// A number with its label.
std::string row(double y, std::string_view label, std::string_view name) {
    // The label starts at 420 and the number ends at 860, so numbers in several rows line up on
    // the right whatever their length.
    return fmt::format(
        R"svg(<text x="420" y="{0}" text-anchor="start" dominant-baseline="middle" font-family="FuturaCondensedExtraBold" font-size="32" fill="#fff0d4">{1}</text><text data-name="{2}" x="860" y="{0}" text-anchor="end" dominant-baseline="middle" font-family="FuturaCondensedExtraBold" font-size="36" fill="#ffffff">0</text>)svg",
        y, label, name);
}

/// What has been won, and below it how that came about.
std::string account(std::string_view total, const std::vector<std::pair<std::string_view, std::string_view>>& rows) {
    auto svg =
        R"svg(<g data-name="txtContainer">)svg" + said("heading_txt", 214, 30, "#ffffff") + figure(total, 290, 84);
    // y is raised before a row is written, so rows stand at 424, 474 and 524. The button below is
    // 88 high round 620 and begins at 576, so a fourth row at 574 would run into it.
    double y = 374;
    for (auto& [label, name] : rows) svg += row(y += 50, label, name);
    return svg + "</g>" + collectButton();
}

/// Before and after a round on the dice board. The client has a part for a won jackpot, and another one.
std::string boardPopups(const Bonus& bonus) {
    const auto intro = std::string(R"svg(<paint what="picture player" x="640" y="258"/>)svg") +
                       line(350, 34, "#ffffff", "PLAY FOR THE JACKPOT!") + figure("jackpot", 436, 96) +
                       line(518, 25, "#ffe9a0", "Sights pay coins, and double on the second lap.") +
                       line(554, 25, "#fff0d4", "Stop on the crown and the jackpot is yours!") +
                       std::string(startButton);
    const auto without = figure("win", 290, 76) + R"svg(<paint what="picture player" x="640" y="430"/>)svg" +
                         line(542, 26, "#ffe9a0", "The jackpot is still there. Fill the column again!") +
                         collectButton();
    const auto with = line(222, 40, "#ffe9a0", "THE JACKPOT IS YOURS!") + figure("totalWin", 312, 108) +
                      row(440, "JACKPOT", "jackpotWin") + row(494, "WON ON THE WAY", "bonusActualWins") +
                      collectButton();
    return board("Bonus_Intro", intro) + ending(bonus, "summary_mc", without) +
           ending(bonus, "summary_noJackpot_mc", with);
}

/// What a game without reels says before and after it, and what the client calls the parts.
struct Talk {
    std::string_view game, intro, summary;
    std::string_view question, rule, advice;
    std::string_view points{}, pointsName{}, bet{}, betName{}; ///< how the win came about, where he did not see it grow
};
// A row is found by comparing its game with bonus.game(). A new row alone is not enough for a new
// game: makeBonusArt calls makeRace for race and makeHiLo for whatever else is found here.
constexpr Talk talks[] = {
    {"hi-lo", "introContent", "summaryContent", "HIGHER OR LOWER?", "Each right guess takes you up a rung.",
     "Collect at any time, or play on to the last guess."},
    {"race", "Bonus_Intro", "summary_mc", "WHO GETS THE MONEY BAGS?", "Two teams race down the hill. Back one of them,",
     "and every money bag it picks up is yours!", "YOUR TEAM SCORED", "jamPoints", "TIMES YOUR BET PER LINE",
     "totalBet"}};

std::string talkPopups(const Bonus& bonus, const Talk& talk) {
    const auto intro = std::string(R"svg(<paint what="picture player" x="640" y="310"/>)svg") +
                       line(476, 38, "#ffffff", talk.question) + line(522, 25, "#ffe9a0", talk.rule) +
                       line(558, 25, "#fff0d4", talk.advice) + std::string(startButton);
    // points decides: hi-lo leaves it empty and shows the player's picture, while race gets three
    // rows at the same heights as in account(). In this function the name account means this
    // string and hides the function.
    const auto account = talk.points.empty() ? R"svg(<paint what="picture player" x="640" y="450"/>)svg"
                                             : row(424, talk.points, talk.pointsName) +
                                                   row(474, talk.bet, talk.betName) + row(524, "BONUS WIN", "bonusWin");
    const auto won =
        R"svg(<g data-name="txtContainer">)svg" + figure("totalWin", 290, 84) + account + "</g>" + collectButton();
    return board(talk.intro, intro) + ending(bonus, talk.summary, won);
}

/// Before and after a game in which three tiles are alike.
std::string tilePopups(const Bonus& bonus) {
    auto intro = line(474, 38, "#ffffff", "FIND THREE OF A KIND") + line(520, 25, "#ffe9a0", bonus.description) +
                 line(556, 25, "#fff0d4", "From your third pick on, you climb the prize ladder, too.") +
                 std::string(startButton);
    // Three tiles at x 450, 640 and 830; the outer two hang 20 lower, since i is 0 just for the
    // middle one. They are one picture, "alike", which makeBonusArt has to paint first.
    for (int i = -1; i <= 1; ++i)
        intro += fmt::format(R"svg(<paint what="picture alike" x="{}" y="{}"/>)svg", 640 + 190 * i, i ? 330 : 310);
    return board(bonus.line->textOf("intro", "Bonus_Intro"), intro) +
           ending(bonus, bonus.summary,
                  account("winnings_txt", {{"YOUR TILES", "bonusWin"},
                                           {"TIMES YOUR BET PER LINE", "totalBet"},
                                           {"BONUS WIN", "totalBonusWin"}}));
}

/// Before and after the wheel, which consoles those who have lost all.
std::string wheelPopups(const Bonus& bonus) {
    const auto intro = std::string(R"svg(<paint what="picture player" x="640" y="310"/>)svg") +
                       line(478, 38, "#ffffff", "SPIN THE WHEEL UP TO THREE TIMES") +
                       line(520, 25, "#ffe9a0", "After each spin you can take your win and go.") +
                       line(556, 25, "#fff0d4", "But watch out: some slices blow it all up!") +
                       std::string(startButton);
    const auto consoled = line(236, 44, "#ffffff", "BAD LUCK! HERE'S A CONSOLATION PRIZE:") +
                          figure("bonus_txt", 400, 120) + collectButton();
    // Both endings go into one drawing, and their numbers have different names: bonus1_txt with
    // two rows for a win, bonus_txt for the consolation.
    return board("Bonus_Intro", intro) +
           ending(bonus, "Bonus_Summarry_Win",
                  account("bonus1_txt", {{"YOUR SLICES", "reward_txt"}, {"TIMES YOUR BET PER LINE", "bet_txt"}})) +
           ending(bonus, "Bonus_Summarry_Fail", consoled);
}

/// Before and after a map.
std::string mapPopups(const Bonus& bonus, const std::string& emblem) {
    const auto intro = fmt::format(R"svg(<paint what="picture {}" x="640" y="284"/>)svg", emblem) +
                       said("rule_txt", 432, 40, "#ffffff", " ", 96) + said("level_txt", 506, 38, "#ffe27a") +
                       line(556, 25, "#fff0d4", bonus.description) + std::string(startButton);
    // Shared by both endings, which therefore have the same four texts by the same names. They
    // differ below: the first has COLLECT with the offers, the second just GO!, and both buttons
    // are called back_btn.
    const auto won = said("title_txt", 226, 42, "#ffffff") + said("info_1_txt", 276, 30, "#fff0d4") +
                     figure("winnings_txt", 414, 130) + said("info_2_txt", 526, 44, "#ffffff");
    return board("Bonus_Intro", intro) + ending(bonus, "Bonus_TOT_Summarry_Win_1", won + collectButton()) +
           ending(bonus, "Bonus_TOT_Summarry_Win_2", won + leaveButton("back_btn", "GO!"));
}

/// Before and after stones are turned.
std::string stonePopups(const Bonus& bonus, const std::string& emblem) {
    // Picture and number stand side by side, so the number is written out here: figure() would
    // centre it at 640 and put a light behind it.
    const auto intro =
        said("title_txt", 222, 44, "#ffffff") +
        fmt::format(R"svg(<paint what="picture {}" x="452" y="364"/>)svg", emblem) +
        R"svg(<text data-name="scatter_award_txt" x="740" y="372" )svg" + std::string(look) +
        R"svg( font-size="110" fill="#fff4b0" stroke="#6a2a00" stroke-width="8" data-width="330" data-fit="true">0</text>)svg" +
        line(496, 36, "#ffffff", "Find matching pairs to win more!") +
        line(546, 25, "#ffe27a", "Find them all in time and climb to the next camp.") + std::string(startButton);
    // Four endings from one pattern. The name winnings_txt occurs in each of them, so it tells a
    // text apart just within its own ending.
    const struct {
        std::string_view name, first, second;
    } ends[] = {{"Bonus_TOT_Summarry_Fail", "THE STONES KEPT THEIR SECRET", "You will find a pair next time!"},
                {"Bonus_TOT_Summarry_Win_1", "WELL CLIMBED!", "Find every pair to reach the next camp."},
                {"Bonus_TOT_Summarry_Win_2", "EVERY PAIR FOUND!", "The next camp is open: more stones, more coins."},
                {"Bonus_TOT_Summarry_Win_3", "YOU REACHED THE SUMMIT!", "All three flags are yours."}};
    auto art = board("Bonus_Intro", intro);
    for (auto& [name, first, second] : ends)
        art += ending(bonus, name,
                      line(232, 46, "#ffffff", first) + figure("winnings_txt", 396, 130) +
                          line(540, 26, "#ffe27a", second) + collectButton());
    return art;
}

/// Before and after the shooting gallery.
std::string galleryPopups(const Bonus& bonus, const std::string& emblem) {
    const auto intro = fmt::format(R"svg(<paint what="picture {}" x="640" y="288"/>)svg", emblem) +
                       R"svg(<text data-name="rule_txt" x="640" y="446" )svg" + std::string(look) +
                       R"svg( font-size="36" fill="#ffffff" data-width="640" data-fit="true">.</text>)svg" +
                       line(502, 25, "#ffe9a0", "Each ship shows its prize, times your bet per line.") +
                       line(538, 25, "#fff0d4", "Just press FIRE. You never miss!") + std::string(startButton);
    // Written out instead of calling account(), because the words at the top are fixed here and
    // not a named heading_txt. The rows keep the heights that account() would give them.
    const auto won = R"svg(<g data-name="txtContainer">)svg" + line(214, 34, "#ffffff", "YOU WON") +
                     figure("totalWin", 296, 84) + row(424, "YOUR HITS", "alienScore") +
                     row(474, "TIMES YOUR BET PER LINE", "betPerLine") + row(524, "BONUS WIN", "bonusWin") + "</g>" +
                     collectButton();
    return board("Bonus_Intro", intro) + ending(bonus, "Bonus_Summarry_Win", won);
}

/// The place of the reels in another light.
Picture atNight(const Picture& stage, const Colour& light, double s) {
    return drawn(1280, 800, s, [&](Pen& pen) {
        pen.draw(stage, 0, 0);
        pen.cover(Colour(0x1A0A50).alpha(0.45));
        // The burst is 1500 across, so at -110 -350 its middle is 640 400, that of the screen. It
        // comes after the dark cover, and the screen operator can only lighten what is there, so
        // the place still shows under the rays.
        pen.draw(burst(1500, s, light, 20), -110, -350, 0.55, CAIRO_OPERATOR_SCREEN);
    });
}

/// Behind the three numbers of free spins.
Picture consoleStrip(double s) {
    return drawn(1280, 134, s, [&](Pen& pen) {
        pen.cover(linear(0, 0, 0, 134, {{0, Colour(0x5A1A9A)}, {0.08, Colour(0x3A0F70)}, {1, Colour(0x1A0640)}}));
        // Middle and width of the plates: they reach from 130 to 360, 410 to 870 and 885 to 1185.
        // The last one has a blank for its label and so no visible caption.
        const struct {
            double x, width;
            const char* label;
        } places[] = {{245, 230, "FREE SPINS"}, {640, 460, "WON SO FAR"}, {1035, 300, " "}};
        for (auto& [x, width, label] : places) {
            plate(pen, x - width / 2, 42, width, 80, {}, s);
            pen.drawCentred(tinted(lettering(label, fonts::narrow.sized(26), s, 4), Colour(0xFFD84A)), x, 24);
        }
    });
}

/// What free-spin meters collect, and the meter itself.
void addMeter(Product& product, Sheet& sheet, const Machine& machine, double s) {
    // The rule "collects" names a symbol of this machine. If no symbol bears that name, the
    // function ends here and adds nothing, so makeBonusArt can call it without asking first. The
    // greeting figure below is then left out as well.
    const auto collected = std::ranges::find(machine.symbols, machine.rules["collects"].asText(), &Symbol::name);
    if (collected == machine.symbols.end()) return;
    // The figure and the note that names rig_greet go together: a theme without "greets" gets
    // neither.
    if (auto* greets = machine.theme->find("greets")) {
        sheet.texture("base_dalmation_anim/figure", rounded(emoji(greets->text(), 160, s, 8), 16, 0.5));
        product.notes.edit("params").set("dalmation_base_anim", "rig_greet");
    }
    sheet.animation("bone", {paintSymbol(*collected, 100, s)});
    // Within addMeter this name hides the function said() above. It paints a small plate with a
    // label and returns a picture, not markup.
    const auto said = [&](std::string_view text, const Colour& colour) {
        return drawn(150, 34, s, [&](Pen& pen) {
            plate(pen, 2, 2, 146, 29, {colour, colour.darker(0.6), 12, 3}, s);
            pen.drawCentred(label(text, 17, s, 134), 75, 16);
        });
    };
    sheet.animation("meter_spinsEarned", {said("EARNED", Colour(0x5A1A9A))});
    sheet.animation("meter_spinsMax", {said("MAXIMUM!", Colour(0xD8264F))});
    // As a rule, and when it flashes
    const auto meter = [&](const Colour& top, const Colour& bottom, double light) {
        // The large plate starts at 34, so the burst from 12 and the symbol round 80 rise above
        // its edge. The burst is laid on after the plates, to lighten them, and before symbol and
        // caption, which keep their colours.
        return drawn(164, 250, s, [&](Pen& pen) {
            plate(pen, 4, 34, 156, 212, {.top = top, .bottom = bottom, .radius = 26}, s);
            plate(pen, 22, 152, 120, 70, {}, s);
            pen.draw(burst(150, s, Colour(0xFFD97A), 14), 7, 12, light, CAIRO_OPERATOR_SCREEN);
            pen.drawCentred(paintSymbol(*collected, 118, s), 82, 80);
            pen.drawCentred(tinted(lettering("FREE SPINS", fonts::narrow.sized(19), s, 4), Colour(0xFFD84A)), 82, 231);
        });
    };
    // Two frames: violet with the light at 0.7, then golden with the light at full strength.
    sheet.animation("room_meter",
                    {meter(Colour(0x5A1A9A), Colour(0x1A0640), 0.7), meter(Colour(0xF0A828), Colour(0x8A1A6A), 1)});
}
} // namespace

// paintSymbol() wants a Symbol, so one is made up for the call with nothing but its look set. It
// holds a pointer to the outline and not a copy, so look must stay alive until the painting is
// done.
Picture paintFace(const Outline& look, double size, double scale) {
    Symbol face;
    face.look = &look;
    return paintSymbol(face, size, scale);
}

// bonus.thing is followed without a test, so a bonus painted this way has to have one. The dice
// board takes its player from here too.
Picture paintThing(const Bonus& bonus, double size, double scale) { return paintFace(*bonus.thing, size, scale); }

// scene goes into the board behind the popups, stage into the night background. A bonus gets a
// drawing of its popups, or just what its maker leaves, or nothing at all if it is played on the
// reels as they are.
void makeBonusArt(Product& product, const Machine& machine, const fs::path& content, const Picture& scene,
                  const Picture& stage) {
    if (machine.bonuses.empty()) return;
    const double s = product.scale();
    const Frame frame(*machine.theme);
    const auto folder = "rooms/" + machine.key;
    // The bonus symbol stands for the games, or the wild one if there is none. One of the two must
    // exist, since its name is read right below without a further test.
    const auto* emblem = machine.symbol(Symbol::Type::bonus);
    if (!emblem) emblem = machine.symbol(Symbol::Type::wild);
    // The emblem goes in under its own symbol name, and that name is what the popup functions are
    // given. The keys player, alike, reveal and title follow in the loop.
    Pictures pictures{{emblem->name, paintSymbol(*emblem, 190, s)},
                      {"consoles", rounded(emoji("🍀", 190, s, 8), 20, 0.5)},
                      {"board", framedBoard(scene, frame, machine, s)},
                      {"light", burst(520, s * 0.4, frame.glass.lighter(0.7))}};
    // Set by the branches whose games turn the reels; the sheet after the loop is made once,
    // however many of them were taken.
    bool reelsTurn = false; // in some of its bonus games
    for (auto& bonus : machine.bonuses) {
        // Stays empty where there are no popups to draw, as with houses and postcards, and the
        // bonus is then done. The first test that fits wins, so a bonus with houses does not get
        // to those on game names, and what is left over falls to the last branch as free spins.
        std::string parts;
        if (!bonus.houses.empty()) {
            makeHouses(product, machine, bonus);
        } else if (bonus.game() == "reel-wheel" || bonus.game() == "quick-pay") {
            continue; // played on the reels
        } else if (auto* talk = std::ranges::find(talks, bonus.game(), &Talk::game); talk != std::end(talks)) {
            (bonus.game() == "race" ? makeRace : makeHiLo)(product, machine, bonus);
            // Several branches write the key "player" anew, at 270, 170 or 250 as their popups
            // want it. This works because the drawing is finished in the same pass.
            pictures["player"] = paintThing(bonus, 270, s);
            parts = talkPopups(bonus, *talk);
        } else if (bonus.game() == "postcards" || bonus.game() == "watches") {
            makePairs(product, machine, bonus);
            if (bonus.game() == "watches") parts = coinsWon(bonus); // postcards say it themselves
        } else if (bonus.game() == "dice-board") {
            // The board keeps a player of its own in a map of its own, so the one set below serves
            // the popups alone.
            makeDiceBoard(product, machine, bonus, content);
            pictures["player"] = paintThing(bonus, 170, s);
            parts = boardPopups(bonus);
        } else if (bonus.game() == "risk-wheel") {
            makeRiskWheel(product, machine, bonus);
            pictures["player"] = paintThing(bonus, 250, s);
            parts = wheelPopups(bonus);
        } else if (bonus.game() == "tile-match") {
            makeTiles(product, machine, bonus, content);
            // The first face stands for the three tiles in the intro, so the bonus needs at least
            // one "face".
            pictures["alike"] = paintFace(*bonus.line->all("face")[0], 180, s);
            parts = tilePopups(bonus);
        } else if (bonus.game() == "big-wheel") {
            makeWheel(product, machine, bonus);
            parts =
                popups(bonus, counted(emblem->name, "numberFreeSpins", "SPIN", " OF THE WHEEL"), "Bonus_Intro_respin");
        } else if (bonus.game() == "stone-pairs") {
            makeStones(product, machine, bonus);
            parts = stonePopups(bonus, emblem->name);
        } else if (bonus.game() == "alien-shots") {
            makeGallery(product, machine, bonus);
            parts = galleryPopups(bonus, emblem->name);
        } else if (bonus.game() == "nine-reels") {
            makeLunchBox(product, machine, bonus);
            parts = popups(bonus, counted(emblem->name, "numberFreeSpins"));
        } else if (!bonus.spots.empty()) {
            makeMap(product, machine, bonus);
            reelsTurn = true;
            parts = mapPopups(bonus, emblem->name);
        } else if (bonus.line->find("host")) {
            makePicks(product, machine, bonus);
            reelsTurn = true;
            // No intro is drawn for this game, just the summary and beside it the path that the
            // bubble follows.
            parts = coinsWon(bonus) + std::string(bubblePath);
        } else if (isInScenery(bonus)) {
            reelsTurn = true;
            parts = sceneryPopups(product, bonus, emblem->name);
        } else if (bonus.game() == "meter-spins") {
            reelsTurn = true;
            parts = meterPopups(product, bonus, emblem->name);
        } else {
            // This branch takes plain free spins as well as respins; the latter need their own
            // maker and an intro under another name.
            const bool isRespin = bonus.game() == "respins";
            if (isRespin) makeRespins(product, machine, bonus);
            reelsTurn = true;
            // With a "reveal", its face takes the emblem's place in the intro. The key in the map
            // has to match the one given to counted() below.
            auto* reveal = bonus.line->find("reveal");
            if (reveal) pictures["reveal"] = paintFace(*reveal, 190, s);
            parts = popups(bonus, counted(reveal ? "reveal" : emblem->name, "numberFreeSpins"),
                           isRespin ? "Bonus_Intro_respin" : "Bonus_Intro");
        }
        if (parts.empty()) continue;
        // Has to be in the map before finishTimeline gets it, as board() refers to the title by
        // that key. It replaces the title of the bonus before.
        pictures["title"] = framedTitle(bonus.name, frame, s);
        const auto art = R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1280 800">)svg" + parts + "</svg>";
        // The popups are laid out on 1280 by 800 whatever the scale; resized() gets the scale at
        // the end.
        product.asset(
            fmt::format("{}_bonus_{}", machine.id, bonus.id), fmt::format("{}/bonus_{}.svg", folder, bonus.id), "swf",
            Priority::onDemand,
            bytesOf(resized(finishTimeline(art, "the bonus games of " + machine.name, content, s, pictures), s)));
    }
    // A machine whose bonuses leave the reels alone needs neither the night background nor the
    // meter, and gets no place.jpg from here either.
    if (!reelsTurn) return;

    Sheet sheet(machine.id + "_bonus", Priority::onDemand);
    const auto night = atNight(stage, Colour(0xFFC24A), s);
    leaveBackground(sheet, "bonus_room_bg", night);
    sheet.animation("bonus_spin_bg", {consoleStrip(s)});
    addMeter(product, sheet, machine, s);
    // An asset of its own beside the sheet; a theme without "place" goes without it.
    if (auto* place = machine.theme->find("place"))
        product.asset(machine.id + "_place", folder + "/place.jpg", "image", Priority::onDemand,
                      paintScene(*place, s).jpeg());
    // Comes last, when the background, the strip and the meter have been added to the sheet.
    sheet.leaveIn(product, folder);
}

} // namespace zumo::packer
