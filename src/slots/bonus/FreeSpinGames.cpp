/*
 * Runs bonus games made up of free spins alone, with one table row per game giving its sounds,
 * summary art, waits and flags. Control passes from showIntro through onIntroComplete and play to
 * the spins; gameEndCallListener then shows the win and summaryPopupCallback leaves the scenery.
 * The classic-room mediator changes the course only through small virtual hooks that read the same
 * row. Sounds are started and stopped by key, so the two sides must agree on it.
 */
#include "slots/bonus/FreeSpinGames.h"

#include "slots/bonus/Sounds.h"
#include "slots/room/Manner.h"

namespace zumo {

namespace {
/// Sounds of its own, where the room's "bonus_intro", "bonus_bg_loop" and "bonus_outro" are not meant.
struct FreeSpinSounds {
    // An empty entry means that the room's sound for that role is played.
    std::string_view intro = {}, loop = {}, outro = {};
    // Whatever is neither of the first two roles yields the outro, so a misspelt role gives the
    // end sound and not an empty one.
    std::string_view of(std::string_view role) const {
        return role == "bonus_intro" ? intro : role == "bonus_bg_loop" ? loop : outro;
    }
};

// Rows name their fields, which must stand in the order declared here; a field left out keeps its
// default. The first of the ids matters to ClassicFreeSpinsMediator::ownSound.
struct Theme {
    std::string_view game;
    std::vector<std::string> ids;
    FreeSpinSounds sounds = {};
    bool introGoesOn = false; ///< until he starts
    bool hasIntroSound = true;
    std::string_view summary;         ///< the part of the art
    bool showsTotal = false;          ///< with the spin before, and not only what the free spins have won
    std::string_view background = {}; ///< the room parameter that names its own
    int anticipates = 2;              ///< bonus symbols that make the reels hold back
    /// Seconds until the room's scenery hides the machine, and until it shows the other one.
    double covers = 0, uncovers = 0;
    // In classic rooms
    bool showsOtherSum = false;        ///< where it shows the total elsewhere, it does not there, and the reverse
    bool tellsStart = false;           ///< to the server
    FreeSpinSounds classicSounds = {}; ///< for its other games only where the room has none
    // Read in classic rooms only; elsewhere the mediator's own default key is used.
    std::string_view loopKey = "bonus_bg_loop";
};

const Theme themes[] = {
    {.game = ".shd.BonusGameSHD",
     .ids = {"19"},
     .summary = "shd_bonus_result",
     .showsOtherSum = true,
     .classicSounds = {sound::PARK_INTRO, sound::PARK_MUSIC, sound::PARK_END}},
    {.game = ".luckykitty.BonusGameLK",
     .ids = {"29", "42"},
     .summary = "Lk_bonus_result",
     .showsTotal = true,
     .classicSounds = {sound::TEAHOUSE_INTRO, sound::TEAHOUSE_MUSIC, sound::TEAHOUSE_END}},
    {.game = ".bloodlines.BonusGameBL",
     .ids = {"25"},
     .sounds = {sound::MIDNIGHT_INTRO, sound::MIDNIGHT_MUSIC, sound::MIDNIGHT_END},
     .summary = "bl_bonus_result",
     .tellsStart = true},
    {.game = ".gnomemercy.BonusGameGNM",
     .ids = {"32"},
     .sounds = {sound::HARVEST_INTRO, sound::HARVEST_MUSIC, sound::HARVEST_END},
     .summary = "bl_bonus_result",
     .showsTotal = true,
     .showsOtherSum = true,
     .tellsStart = true,
     .loopKey = "bonus_free_spin"}, // as the room's own music, which makes way for the reels
    {.game = ".hfb.BonusGameHFB",
     .ids = {"21"},
     .sounds = {sound::EXPRESS_INTRO, sound::EXPRESS_MUSIC, sound::EXPRESS_END},
     .summary = "hfb_bonus_result",
     .showsTotal = true},
    {.game = ".whitehorse.BonusGameWH",
     .ids = {"33"},
     .sounds = {sound::MEADOW_INTRO, sound::MEADOW_MUSIC, sound::MEADOW_END},
     .introGoesOn = true,
     .summary = "Bonus_WH_Summarry_Win_1",
     .showsTotal = true,
     .anticipates = 1},
    {.game = ".faeriefortune.BonusGameFF",
     .ids = {"34"},
     .sounds = {sound::BALL_INTRO, sound::BALL_MUSIC, sound::BALL_END},
     .summary = "Bonus_WH_Summarry_Win_1",
     .showsTotal = true,
     .anticipates = 1,
     .covers = 2,
     .uncovers = 1.5},
    {.game = ".tst.sticky.BonusGameTSTStickyFS",
     .ids = {"26"},
     .sounds = {sound::WARDROBE_KNOCK, sound::SLIME_MUSIC, sound::WARDROBE_END},
     .summary = "Bonus_TST_Summarry_Win_1",
     .showsTotal = true,
     .background = "room_bns_bg"},
    {.game = ".mob.stickyFreeSpins.BonusGameMOBStickyFS",
     .ids = {"37"},
     .sounds = {.loop = sound::MARKET_MUSIC, .outro = sound::MARKET_END},
     .hasIntroSound = false,
     .summary = "Bonus_MOB_Summarry_Win_1",
     .showsTotal = true,
     .background = "room_bns_bg"},
};

// The row is looked up by the game's name each time it is needed, so the mediators keep no copy of
// it.
const Theme& themeOf(const BonusGameDataVO& vo) { return lineOf(themes, &Theme::game, vo.game); }
} // namespace

std::string BonusGameFreeSpinsMediator::sound(std::string_view role) const {
    auto own = ownSound(role);
    return own.empty() ? room->sound(role) : std::string(own);
}

// Sees only the sounds meant for all rooms; the classic override puts classicSounds before them.
std::string_view BonusGameFreeSpinsMediator::ownSound(std::string_view role) const {
    return themeOf(vo()).sounds.of(role);
}

void BonusGameFreeSpinsMediator::showIntro() {
    auto spins = whole(initData()["feature_pending_count"]);
    // All of them were played before the game was cut off: only the end is missing.
    if (spins <= 0) return makeGameEndCall();
    // A loop lasts until onIntroComplete stops it, while the other kind plays once. Both use one
    // key, so a single stop ends either.
    if (themeOf(vo()).introGoesOn)
        playLoop(sound("bonus_intro"), "bonus_intro");
    else if (themeOf(vo()).hasIntroSound)
        playSound(sound("bonus_intro"), "bonus_intro");
    // These two names are the ones that the intro fillers at the end of the file refer to, so a
    // change here needs the same change there.
    BonusGameMediator::showIntro("Bonus_Intro", Value::record({{"free_spins", text(spins)},
                                                               {"bet_per_line", whole(initData()["bet_per_line"])}}));
}

void BonusGameFreeSpinsMediator::onIntroComplete() {
    stopSound("bonus_intro");
    // Told before the wait, so that the scenery has that time to cover the machine. With covers at
    // 2 the spins begin two seconds later; at 0 they begin within this call.
    dispatch<SceneryEvent>(SceneryEvent::ENTERED_BONUS_GAME);
    if (auto wait = themeOf(vo()).covers; wait > 0) return after(wait, [this] { play(); });
    play();
}

void BonusGameFreeSpinsMediator::play() {
    // The key has to be the one that gameEndCallListener and tidyUp stop, which is why all three
    // ask loopKey.
    playLoop(sound("bonus_bg_loop"), loopKey());
    // Does nothing unless the classic override is in place and the row asks for it.
    tellStart();
    FreeSpinsVO spins(vo().id, initData());
    // Without a name in the row, the background that FreeSpinsVO came with stays.
    if (auto background = themeOf(vo()).background; !background.empty()) spins.background = background;
    // From here on the name hides the function whole within this method.
    auto& whole = vo().assets["anims"]["bg"];
    // A record is passed on as it is; anything else is replaced by the entries of bgData as a
    // list.
    spins.picture = whole.isRecord() ? whole : Value::list(entriesOf(vo().assets["bgData"]));
    spins.pause = themeOf(vo()).uncovers;
    // The number is copied into the lambda, so preparing the machine needs neither the mediator
    // nor the row. With 1, a single bonus symbol is enough.
    spins.prepare = [enough = themeOf(vo()).anticipates](SlotMainMachineModel& machine) {
        machine.bonusAnticipationMinSym = enough;
    };
    playFreeSpins(std::move(spins));
}

void BonusGameFreeSpinsMediator::gameEndCallListener(const Value& answer) {
    stopSound(loopKey());
    // Runs under "bonus_result" and may still be heard while the summary stands; tidyUp ends it.
    playSound(sound("bonus_outro"), "bonus_result");
    // The virtual hook is asked, not the row, so that classic rooms can turn the answer round.
    if (showsTotal()) return showTotal(themeOf(vo()).summary, answer);
    showWin(themeOf(vo()).summary, answer);
}

// Mirrors onIntroComplete: the scenery is told first and gets the same covers seconds before the
// base class goes on.
void BonusGameFreeSpinsMediator::summaryPopupCallback() {
    dispatch<SceneryEvent>(SceneryEvent::LEFT_BONUS_GAME);
    if (auto wait = themeOf(vo()).covers; wait > 0)
        return after(wait, [this] { BonusGameMediator::summaryPopupCallback(); });
    BonusGameMediator::summaryPopupCallback();
}

void BonusGameFreeSpinsMediator::tidyUp() {
    // Stops all three keys, whichever stage the game was left in. The literals are wrapped because
    // the list needs one type for its elements.
    for (const auto& key : {std::string("bonus_intro"), loopKey(), std::string("bonus_result")}) stopSound(key);
}

bool BonusGameFreeSpinsMediator::showsTotal() const { return themeOf(vo()).showsTotal; }

bool ClassicFreeSpinsMediator::showsTotal() const {
    // Unequal means exactly one of the two is set. For ids 19 that is false and true, so the total
    // is shown; for 32 both are true, so it is not; for 29 true and false leave the total as it
    // was.
    return BonusGameFreeSpinsMediator::showsTotal() != themeOf(vo()).showsOtherSum;
}

std::string_view ClassicFreeSpinsMediator::ownSound(std::string_view role) const {
    auto& theme = themeOf(vo());
    // The first id takes the classic sound in any case. With ids 29 and 42, a game with id 42
    // takes it only for a role in which its room has no sound.
    const bool isOfRoom = vo().id != theme.ids.front() && !room->sound(role).empty();
    // An empty classic entry, or a room with its own sound, leads on to the base class, and from
    // there an empty answer leads to the room.
    if (auto own = theme.classicSounds.of(role); !own.empty() && !isOfRoom) return own;
    return BonusGameFreeSpinsMediator::ownSound(role);
}

std::string ClassicFreeSpinsMediator::loopKey() const { return std::string(themeOf(vo()).loopKey); }

void ClassicFreeSpinsMediator::tellStart() {
    // Sent from play, before the spins are started, and with none pending and no picks.
    if (themeOf(vo()).tellsStart) tellGameStart(Value::record({{"freespins_pending", 0}, {"picks", nullptr}}));
}

void installFreeSpinGames(BonusGames& games, Manners& manners) {
    // Swaps the mediator class for classic rooms, so the registration below names the base class
    // alone.
    manners.inClassicRooms(
        [](Manner& classic) { classic.replace<BonusGameFreeSpinsMediator, ClassicFreeSpinsMediator>(); });
    for (auto& theme : themes)
        games.add<BonusGameFreeSpins, BonusGameFreeSpinsMediator>(std::string(theme.game), theme.ids);

    // In each pair the second name is a key of the data, such as the free_spins that showIntro
    // fills in. Games whose popups are laid out alike share one filler.
    const struct {
        std::vector<std::string> names;
        BonusFiller filler;
    } fillers[] = {
        {{".bloodlines.BonusGameBLIntroPopupFormater", ".hfb.BonusGameHFBIntroPopupFormater"},
         {{{"numberFreeSpins", "free_spins"}}}},
        {{".shd.BonusGameSHDIntroPopupFormater", ".luckykitty.BonusGameLKIntroPopupFormater"},
         {{{"numberFreeSpins", "free_spins"}, {"numberFreeSpins_1", "bet_per_line"}}, true}},
        {{".whitehorse.BonusGameWHIntroPopupFormater", ".faeriefortune.BonusGameFFIntroPopupFormater"},
         {{{"info_1_txt", "free_spins"}, {"info_2_txt", "bet_per_line"}}}},
        {{".tst.sticky.BonusGameTSTStickyFSIntroPopupFormater",
          ".mob.stickyFreeSpins.BonusGameMOBStickyFSIntroPopupFormater"},
         {{{"winnings_txt", "free_spins"}}}},
        {{".bloodlines.BonusGameBLMatchSummaryPopupFormater", ".gnomemercy.BonusGameGNMMatchSummaryPopupFormater",
          ".hfb.BonusGameHFBMatchSummaryPopupFormater", ".shd.BonusGameSHDMatchSummaryPopupFormater",
          ".whitehorse.BonusGameWHMatchSummaryPopupFormater", ".faeriefortune.BonusGameFFMatchSummaryPopupFormater",
          ".tst.sticky.BonusGameTSTStickyFSMatchSummaryPopupFormater",
          ".mob.stickyFreeSpins.BonusGameMOBStickyFSMatchSummaryPopupFormater"},
         {{{"winnings_txt", "winnings"}}}}};
    for (auto& [names, filler] : fillers)
        for (auto& name : names) games.addFiller(name, filler);
}

} // namespace zumo
