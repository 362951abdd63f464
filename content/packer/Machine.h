#pragma once

#include "content/packer/Outline.h"

#include <fmt/format.h>

#include <array>
#include <memory>

namespace zumo::packer {

constexpr int reelCount = 5;

struct Symbol {
    enum class Type { normal, wild, bonus, scatter, quickpay };
    const char* typeName() const {
        return std::array{"NORMAL", "WILD", "BONUS", "SCATTER", "QUICKPAY"}[static_cast<std::size_t>(type)];
    }
    bool paysAnywhere() const { return type == Type::bonus || type == Type::scatter || type == Type::quickpay; }

    std::string name;
    std::string id;
    Type type = Type::normal;
    std::array<int, reelCount + 1> pays{}; ///< by number of a kind; times the bet per line, a bonus times the total bet
    const Outline* look = nullptr;         ///< how it is drawn
    std::string moves;                     ///< the rig that plays when it wins
    int stack = 1;                         ///< so many stand together on the strips
    const Outline* large = nullptr;        ///< how it looks on whole reels, when it can grow over them

    /// A picture of it that covers so many reels. Names are parts of the texture's.
    struct LargePart {
        std::string name;
        int reels;
    };
    std::vector<LargePart> largeParts() const;
};

/// A bonus game that a machine can win.
struct Bonus {
    std::string id;
    std::string name, description;
    std::string view;               ///< the client's class for it, as its settings name it
    std::string summary;            ///< the client's name for the popup that ends it
    const Outline* thing = nullptr; ///< how that looks which the player picks, or who plays with him; may be missing
    const Outline* place = nullptr; ///< where it is played; the machine's own, or nothing
    std::vector<const Outline*> houses; ///< one of which the player enters; none in other games
    std::vector<const Outline*> spots;  ///< places on a map; none in other games
    std::vector<const Outline*> teams;  ///< one of which he backs; none in other games
    const Outline* doors = nullptr;     ///< what slides aside before the map; may be missing
    Value server;                       ///< for the game server: `game`, and whatever that game wants to know
    const Outline* line = nullptr;      ///< in the theme, for those who paint what the server need not know

    std::string game() const { return server["game"].asText(); }
};

/// One machine, as its theme file tells it.
struct Machine {
    std::string id;
    std::string key; ///< the file's name; its assets bear it too
    std::string name, description;
    int unlockLevel = 1, order = 0;
    int rows = 3;
    int ways = 0;                    ///< what a bet on all ways costs, in bets per line; 0: lines pay
    int highRollerLevel = 0;         ///< opens its table for high bets; 0: it has none
    bool spinsThroughSocket = false; ///< and not over HTTP, which stays for when the socket fails
    bool isHidden = false;           ///< stands in no lobby
    std::string identifier;          ///< names the classes with which the client plays it
    Value rules;                     ///< for the game server: `name`, and whatever those rules want to know
    std::vector<Bonus> bonuses;
    std::vector<Symbol> symbols;
    std::array<std::vector<int>, reelCount> strips; ///< indices into `symbols`
    /// The whole file, for those who draw and play. Copies of a machine share it.
    std::shared_ptr<const Outline> theme;

    const Symbol* symbol(Symbol::Type type) const;
    /// How many of this symbol the reels can bring that count for one win, on a paid spin or in a bonus game.
    int mostOf(const Symbol& symbol) const;
    std::string highRollerId() const { return "9" + id; }

private:
    bool canShow(const Symbol& symbol, std::size_t reel) const;
};

/// How symbols can celebrate, as `moves` names it.
const std::vector<std::string>& symbolMoves();
/// The rig that does it in cells of that size.
inline std::string rigOf(const std::string& moves, int rows) {
    return rows == 3 ? moves : fmt::format("{}_{}", moves, rows);
}

/// Those with which symbols celebrate that cover so many reels.
inline std::string largeRig(int reels) { return fmt::format("large_{}", reels); }

/// Reads the mathematics and the names of a theme; looks and sounds are read by those who make them.
///
///     id 105                        its sounds, sheets and symbols bear this number
///     name, description             for the lobby and the loading screen
///     unlock LEVEL, order PLACE     in the lobby
///     high_roller LEVEL             opens it once more, among the high rollers; may be left out
///     spins_through socket          or http, as without it
///     rows N                        in sight; 3 when left out
///     ways N                        all ways pay instead of lines, and a bet is N bets per line
///     hidden                        not in the lobby yet; may be left out
///     rules NAME                    how it plays, with what these rules want to know below; left out by plain machines
///     key KEY                       of the client's classes for these rules
///     bonus ID GAME                 a bonus game, with what it wants to know below
///         name, description
///         view                      the client's class, where it does not know it by the id
///         summary                   what the client calls the popup that ends it
///         thing                     painted like a symbol: that which the player picks, or who plays with him
///         at X Y [SIZE [TURN]]      where a thing lies, in games in which the player picks one: `bubble COLOUR`,
///                                   `clam`, `drum`, `canvas`, `frame` or `page`
///         host EMOJI X Y SIZE [COLOUR]   who looks on there, dyed in this colour
///         place                     where this one is played, if not where the others are; only for those that have
///                                   a screen of their own
///         road COLOUR COLOUR        of a `dice-board`, and its edge
///         sight EMOJI               on the board, one for each of its `sights`
///         back EMOJI COLOUR         their other side: a stamp on cards, an emblem on pockets
///         face EMOJI COLOUR         the pictures of `postcards` and `watches`, as many as they have `pays`
///         house SIGN EMOJI COLOUR   three of them, in a `coin-pick` of which the player enters one
///         spot EMOJI X Y [SIZE]     a place on the map of `map-picks`, one for each of its prizes
///         doors EMOJI COLOUR        two of them, before such a map; any other has its own `words`: the `rule` before
///                                   it, with %n% for the picks, a second line for the `reward`, and the headings
///                                   over `spins` and `coins` that were found
///         sounds                    instead of those that the room has for a map, by their parts: `map_pick S_803`
///         team EMOJI COLOUR NAME    two of them, in a `race`: who drives
///         stones EMOJI...           what is under those of `stone-pairs`, as many as its `pays`
///         cell SYMBOL PAYS COUNT    in `nine-reels`, in bets per line for three, and how often each reel has it
///         face LOOK...              or, painted like symbols, what lies under the tiles of a `tile-match`
///         reveal                    painted likewise: what a tapped symbol turns into that has won it
///         won_by NAME               the symbol that wins this one, where several do
///         chance N                  how often symbols win it, among several; 1 when left out
///     symbol NAME
///         id ID                     only where the client's rules know symbols by their ids
///         type wild|bonus|scatter   or neither; a scatter pays anywhere, too, but starts no bonus game; `quickpay`
///                                   starts one that is played on the reels
///         look, moves               how it is painted, and how it celebrates
///         pays 10 40 150            for three, four and five of a kind
///         stack N                   so many stand together on the strips; --strips leaves them there
///         couples EMOJI EMOJI STONE on neighbouring reels it becomes a train: its first car, the others, their bridge.
///                                   What it runs through is listed below, in layers like those of `scene`
///         grows EMOJI COLOUR WORD   on its own reel it becomes a flagpole, with the sky below in the same way
///     tip TEXT                      what is special here, in one line of the paytable
///     place                         where bonus games are played, with layers like those of `scene`
///     greets EMOJI                  jumps for joy when the room opens; only where a meter collects free spins
///     horse EMOJI                   gallops past when its symbol wins; only with the key wh_20
///     voice INSTRUMENT              plays the machine's small win tunes
///     sound ID [PART]               one that only this machine's rules or bonus games ask for, as in sounds/. With a
///                                   part, such as `bonus_bg_loop`, it takes the place of the one that all rooms have
///     sings SYMBOL                  sounds a note higher on each reel, where the client's rules let symbols sing
///     strips
///         reel NAME NAME...         five of them
Machine readMachine(const std::filesystem::path& file);

/// The rows of each payline, by its number - 1. They are those of three rows.
using PaylineRows = std::array<int, reelCount>;
const std::vector<PaylineRows>& paylines();

} // namespace zumo::packer
