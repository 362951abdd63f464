#include "slots/bonus/FreeSpinGames.h"

#include "slots/bonus/Sounds.h"
#include "slots/room/Manner.h"

namespace zumo {

namespace {
struct Theme {
    std::string_view game;
    std::vector<std::string> ids;
    /// Sounds of its own, where the room's "bonus_intro", "bonus_bg_loop" and "bonus_outro" are not meant.
    std::string_view intro = {}, loop = {}, outro = {};
    bool introGoesOn = false; ///< until he starts
    bool hasIntroSound = true;
    std::string_view summary;         ///< the part of the art
    bool showsTotal = false;          ///< with the spin before, and not only what the free spins have won
    std::string_view background = {}; ///< the room parameter that names its own
    int anticipates = 2;              ///< bonus symbols that make the reels hold back
    /// Seconds until the room's scenery hides the machine, and until it shows the other one.
    double covers = 0, uncovers = 0;
    // In classic rooms
    bool showsOtherSum = false; ///< where it shows the total elsewhere, it does not there, and the reverse
    bool tellsStart = false;    ///< to the server
};

const Theme themes[] = {
    {.game = ".shd.BonusGameSHD", .ids = {"19"}, .summary = "shd_bonus_result", .showsOtherSum = true},
    {.game = ".luckykitty.BonusGameLK", .ids = {"29", "42"}, .summary = "Lk_bonus_result", .showsTotal = true},
    {.game = ".bloodlines.BonusGameBL",
     .ids = {"25"},
     .intro = sound::MIDNIGHT_INTRO,
     .loop = sound::MIDNIGHT_MUSIC,
     .outro = sound::MIDNIGHT_END,
     .summary = "bl_bonus_result",
     .tellsStart = true},
    {.game = ".gnomemercy.BonusGameGNM",
     .ids = {"32"},
     .intro = sound::HARVEST_INTRO,
     .loop = sound::HARVEST_MUSIC,
     .outro = sound::HARVEST_END,
     .summary = "bl_bonus_result",
     .showsTotal = true,
     .showsOtherSum = true,
     .tellsStart = true},
    {.game = ".hfb.BonusGameHFB",
     .ids = {"21"},
     .intro = sound::EXPRESS_INTRO,
     .loop = sound::EXPRESS_MUSIC,
     .outro = sound::EXPRESS_END,
     .summary = "hfb_bonus_result",
     .showsTotal = true},
    {.game = ".whitehorse.BonusGameWH",
     .ids = {"33"},
     .intro = sound::MEADOW_INTRO,
     .loop = sound::MEADOW_MUSIC,
     .outro = sound::MEADOW_END,
     .introGoesOn = true,
     .summary = "Bonus_WH_Summarry_Win_1",
     .showsTotal = true,
     .anticipates = 1},
    {.game = ".faeriefortune.BonusGameFF",
     .ids = {"34"},
     .intro = sound::BALL_INTRO,
     .loop = sound::BALL_MUSIC,
     .outro = sound::BALL_END,
     .summary = "Bonus_WH_Summarry_Win_1",
     .showsTotal = true,
     .anticipates = 1,
     .covers = 2,
     .uncovers = 1.5},
    {.game = ".tst.sticky.BonusGameTSTStickyFS",
     .ids = {"26"},
     .intro = sound::WARDROBE_KNOCK,
     .loop = sound::SLIME_MUSIC,
     .outro = sound::WARDROBE_END,
     .summary = "Bonus_TST_Summarry_Win_1",
     .showsTotal = true,
     .background = "room_bns_bg"},
    {.game = ".mob.stickyFreeSpins.BonusGameMOBStickyFS",
     .ids = {"37"},
     .loop = sound::MARKET_MUSIC,
     .outro = sound::MARKET_END,
     .hasIntroSound = false,
     .summary = "Bonus_MOB_Summarry_Win_1",
     .showsTotal = true,
     .background = "room_bns_bg"},
};

const Theme& themeOf(const BonusGameDataVO& vo) { return lineOf(themes, &Theme::game, vo.game); }
} // namespace

std::string BonusGameFreeSpinsMediator::sound(std::string_view role) const {
    auto& theme = themeOf(vo());
    auto own = role == "bonus_intro" ? theme.intro : role == "bonus_bg_loop" ? theme.loop : theme.outro;
    return own.empty() ? room->sound(role) : std::string(own);
}

void BonusGameFreeSpinsMediator::showIntro() {
    auto spins = whole(initData()["feature_pending_count"]);
    // All of them were played before the game was cut off: only the end is missing.
    if (spins <= 0) return makeGameEndCall();
    if (themeOf(vo()).introGoesOn)
        playLoop(sound("bonus_intro"), "bonus_intro");
    else if (themeOf(vo()).hasIntroSound)
        playSound(sound("bonus_intro"), "bonus_intro");
    BonusGameMediator::showIntro("Bonus_Intro", Value::record({{"free_spins", text(spins)},
                                                               {"bet_per_line", whole(initData()["bet_per_line"])}}));
}

void BonusGameFreeSpinsMediator::onIntroComplete() {
    stopSound("bonus_intro");
    dispatch<SceneryEvent>(SceneryEvent::ENTERED_BONUS_GAME);
    if (auto wait = themeOf(vo()).covers; wait > 0) return after(wait, [this] { play(); });
    play();
}

void BonusGameFreeSpinsMediator::play() {
    playLoop(sound("bonus_bg_loop"), "bonus_bg_loop");
    tellStart();
    FreeSpinsVO spins(vo().id, initData());
    if (auto background = themeOf(vo()).background; !background.empty()) spins.background = background;
    auto& whole = vo().assets["anims"]["bg"];
    spins.picture = whole.isRecord() ? whole : vo().assets["bgData"];
    spins.pause = themeOf(vo()).uncovers;
    spins.prepare = [enough = themeOf(vo()).anticipates](SlotMainMachineModel& machine) {
        machine.bonusAnticipationMinSym = enough;
    };
    playFreeSpins(std::move(spins));
}

void BonusGameFreeSpinsMediator::gameEndCallListener(const Value& answer) {
    stopSound("bonus_bg_loop");
    playSound(sound("bonus_outro"), "bonus_result");
    if (showsTotal()) return showTotal(themeOf(vo()).summary, answer);
    showWin(themeOf(vo()).summary, answer);
}

void BonusGameFreeSpinsMediator::summaryPopupCallback() {
    dispatch<SceneryEvent>(SceneryEvent::LEFT_BONUS_GAME);
    if (auto wait = themeOf(vo()).covers; wait > 0)
        return after(wait, [this] { BonusGameMediator::summaryPopupCallback(); });
    BonusGameMediator::summaryPopupCallback();
}

void BonusGameFreeSpinsMediator::tidyUp() {
    for (auto* key : {"bonus_intro", "bonus_bg_loop", "bonus_result"}) stopSound(key);
}

bool BonusGameFreeSpinsMediator::showsTotal() const { return themeOf(vo()).showsTotal; }

bool ClassicFreeSpinsMediator::showsTotal() const {
    return BonusGameFreeSpinsMediator::showsTotal() != themeOf(vo()).showsOtherSum;
}

void ClassicFreeSpinsMediator::tellStart() {
    if (themeOf(vo()).tellsStart) tellGameStart(Value::record({{"freespins_pending", 0}, {"picks", nullptr}}));
}

void installFreeSpinGames(BonusGames& games, Manners& manners) {
    manners.inClassicRooms(
        [](Manner& classic) { classic.replace<BonusGameFreeSpinsMediator, ClassicFreeSpinsMediator>(); });
    for (auto& theme : themes)
        games.add<BonusGameFreeSpins, BonusGameFreeSpinsMediator>(std::string(theme.game), theme.ids);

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
