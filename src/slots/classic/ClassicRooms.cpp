/*
 * Keeps the table of classic rooms and finds the line of the open room by its "room_class". The
 * calls, the opening steps and the free spins on own reels each look their line up when they need
 * it and take from it their loop, strip, timings and switches. Nothing is changed after the table
 * is built, so what sets one room apart from another is to be found here.
 */
#include "slots/classic/ClassicRooms.h"
#include "slots/classic/Sounds.h"

namespace zumo {

namespace {
// Fills in what most loops share: they yield to celebrated wins and, unless told otherwise, lead
// to games. Fields not named here keep the defaults of AmbientLoop itself, not those of the loop
// in ClassicRoom, which sets reelsAreHeard. A room that needs more, such as a quiet volume or idle
// seconds, writes its loop out, as ".gnomemercy.SlotRoomViewGNM" does.
AmbientLoop tune(std::string id, std::string key, double volume, bool leadsToGames = true) {
    return {.sound = std::move(id),
            .key = std::move(key),
            .volume = volume,
            .yields = AmbientLoop::Yields::toCelebrated,
            .leadsToGames = leadsToGames};
}

// The table is built at the first call and lives as long as the program, so references to its
// lines stay valid.
const std::vector<ClassicRoom>& rooms() {
    using enum FreeSpinStrip;
    // The plain line must stay first, because the lookup falls back to the front. Fields have to
    // be named in the order in which ClassicRoom declares them, and those left out take its
    // defaults: ".rw.SlotRoomViewRW" has no loop, so its reels are heard, and it gets pips, a
    // common strip and one second for each timing. The two timings are separate: with
    // consoleLeaves at 0 alone, as for ".hfb.SlotRoomViewHFB", the strip still waits its second.
    // Different views may share a value of plays, so only view identifies a line.
    static const std::vector<ClassicRoom> rooms = {
        // all others
        {.view = ""},
        // Confetti Circus
        {.view = ".coc.SlotRoomViewCarnival",
         .plays = "ext_coc_1",
         .loop = tune(sound::CIRCUS, "base_ambient_coc", 0.65)},
        // Three Flags Mountain
        {.view = ".tot.SlotRoomViewTOT", .plays = "ext_tot_2", .loop = tune(sound::MOUNTAIN, "base_ambient_tot", 0.8)},
        // Balloon Post
        {.view = ".grandetour.SlotRoomViewGrandeTour", .plays = "ext_gt_3"},
        // The Quiet Umbrella
        {.view = ".jb.SlotRoomViewJB", .plays = "ext_gt_3"},
        // Saucer Variety Show
        {.view = ".ccc.SlotRoomViewCCC",
         .plays = "ext_ccc_4",
         .loop = tune(sound::SAUCERS, "base_ambient_ccc", 0.72),
         .bonusSymbolSounds = false},
        // Rock Pool Rumba
        {.view = ".splashdance.SlotRoomViewSplashDance",
         .plays = "ext_sd_5",
         .loop = tune(sound::REEF, "base_ambient_sd", 0.8),
         .strip = multiplier,
         .hidesSocialBar = false,
         .hasGlows = true},
        // Owl Street Café
        {.view = ".midnightexpresso.SlotRoomViewMidnightExpresso",
         .plays = "ext_sd_5",
         .loop = tune(sound::CAFE, "base_ambient_ME", 0.8),
         .strip = multiplier,
         .hidesSocialBar = false,
         .hasGlows = true},
        // Llama Gulch
        {.view = ".bar.SlotRoomViewBAR", .plays = "ext_bar_6", .loop = tune(sound::GULCH, "base_ambient_bar", 0.72)},
        // Soapbox Sunday
        {.view = ".rg.SlotRoomViewRG",
         .plays = "ext_rg_9",
         .loop = tune(sound::SOAPBOX, "base_ambient_rg", 0.72),
         .hasPips = false},
        // Nine Lunches
        {.view = ".bsd.SlotRoomViewBSD", .hasPips = false},
        // Good Dog Park
        {.view = ".showdogz.SlotRoomViewSHD",
         .plays = "ext_shd_11",
         .loop = tune(sound::DOG_PARK, "base_ambient_SHD", 0.8, false),
         .strip = meter,
         .hasPips = false,
         .hidesSocialBar = false,
         .changesTiles = true,
         .bonusSymbolSounds = false,
         .consoleLeaves = 0,
         .stripComes = 0},
        // Camper Van Coast
        {.view = ".rt.SlotRoomViewRT", .plays = "ext_rt_12", .hasPips = false},
        // The Long Train Home
        {.view = ".hfb.SlotRoomViewHFB",
         .plays = "ext_hfb_13",
         .loop = {.sound = "", .reelsAreHeard = true, .reelLoops = 4},
         .strip = lastWin,
         .hasPips = false,
         .hidesSocialBar = false,
         .consoleLeaves = 0},
        // Mirror Manor
        {.view = ".bl.SlotRoomViewBL",
         .plays = "ext_bl_14",
         .loop = tune(sound::REEF, "base_ambient_sd", 0.8),
         .strip = lastWin,
         .hasPips = false,
         .hidesSocialBar = false,
         .changesTiles = true,
         .cascades = true,
         .consoleLeaves = 0},
        // Fox and Fob
        {.view = ".gm.SlotRoomViewGM",
         .plays = "ext_gm_15",
         .loop = tune(sound::FOXES, "base_ambient_gotham", 0.56),
         .hasPips = false,
         .bonusSymbolSounds = false},
        // Wardrobe Monsters
        {.view = ".tst.SlotRoomViewTST",
         .plays = "ext_tst_16",
         .loop = tune(sound::WARDROBE, "base_ambient_tst", 0.8),
         .strip = lastWin,
         .hasPips = false,
         .hidesSocialBar = false,
         .changesTiles = true,
         .consoleLeaves = 0,
         .stripComes = 0},
        // Market Day Monkeys
        {.view = ".mob.SlotRoomViewMOB",
         .plays = "ext_mob",
         .loop = tune(sound::WARDROBE, "base_ambient_tst", 0.8),
         .strip = lastWin,
         .hasPips = false,
         .hidesSocialBar = false,
         .consoleLeaves = 0,
         .stripComes = 0},
        // Teahouse Cats
        {.view = ".luckykitty.SlotRoomViewLK",
         .plays = "ext_lk_17",
         .loop = tune(sound::TEAHOUSE, "base_ambient_LK", 0.72),
         .strip = meter,
         .hasPips = false,
         .hidesSocialBar = false,
         .changesTiles = true,
         .bonusSymbolSounds = false,
         .consoleLeaves = 0,
         .stripComes = 0},
        // Snail's Kitchen Garden
        {.view = ".gnomemercy.SlotRoomViewGNM",
         .plays = "ext_gnm_18",
         .loop = {.sound = sound::GARDEN,
                  .key = "bonus_free_spin",
                  .volume = 0.8,
                  .quiet = 0.2,
                  .idleSeconds = 20,
                  .yields = AmbientLoop::Yields::never,
                  .leadsToGames = true},
         .strip = lastWin,
         .hasPips = false,
         .hidesSocialBar = false,
         .cascades = true,
         .consoleLeaves = 0},
        // Farmyard Choir
        {.view = ".rw.SlotRoomViewRW", .plays = "ext_rw_19"},
        // Snow Globe Lane
        {.view = ".wom.SlotRoomViewWOM", .plays = "ext_wom_22"},
    };
    return rooms;
}
} // namespace

// Compares the whole name, and the first match wins, so a view should stand in the table once.
const ClassicRoom& classicRoomOf(const SlotRoom& room) {
    auto name = text(room.document()["room_class"]);
    auto found = std::ranges::find(rooms(), name, &ClassicRoom::view);
    // An unknown name gives the plain line, whose view is empty. A caller can therefore tell a
    // fallback by comparing the name with the view, as ActionFurnishClassicRoom does before it
    // logs.
    return found == rooms().end() ? rooms().front() : *found;
}

} // namespace zumo
