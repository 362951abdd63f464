#include "slots/classic/ClassicRooms.h"

namespace zumo {

namespace {
AmbientLoop tune(std::string id, std::string key, double volume) {
    return {.sound = std::move(id), .key = std::move(key), .volume = volume};
}
const AmbientLoop reels{.sound = "", .reelsAreHeard = true};

const std::vector<ClassicRoom>& rooms() {
    using enum FreeSpinStrip;
    static const std::vector<ClassicRoom> rooms = {
        {""},
        {".coc.SlotRoomViewCarnival", "ext_coc_1", tune("S_649", "base_ambient_coc", 0.65)},
        {".tot.SlotRoomViewTOT", "ext_tot_2", tune("S_650", "base_ambient_tot", 0.8)},
        {".grandetour.SlotRoomViewGrandeTour", "ext_gt_3"},
        {".jb.SlotRoomViewJB", "ext_gt_3"},
        {".ccc.SlotRoomViewCCC", "ext_ccc_4", tune("S_653", "base_ambient_ccc", 0.72), .bonusSymbolSounds = false},
        {".splashdance.SlotRoomViewSplashDance", "ext_sd_5", tune("S_648", "base_ambient_sd", 0.8), multiplier,
         .hidesSocialBar = false},
        {".midnightexpresso.SlotRoomViewMidnightExpresso", "ext_sd_5", tune("S_680", "base_ambient_ME", 0.8),
         multiplier, .hidesSocialBar = false},
        {".bar.SlotRoomViewBAR", "ext_bar_6", tune("S_651", "base_ambient_bar", 0.72)},
        {".rg.SlotRoomViewRG", "ext_rg_9", tune("S_652", "base_ambient_rg", 0.72), .hasPips = false},
        {".bsd.SlotRoomViewBSD", "", reels, .hasPips = false},
        {".showdogz.SlotRoomViewSHD", "ext_shd_11", tune("S_647", "base_ambient_SHD", 0.8), meter, .hasPips = false,
         .hidesSocialBar = false, .changesTiles = true, .bonusSymbolSounds = false},
        {".rt.SlotRoomViewRT", "ext_rt_12", reels, .hasPips = false},
        {".hfb.SlotRoomViewHFB", "ext_hfb_13", reels, lastWin, .hasPips = false, .hidesSocialBar = false},
        {".bl.SlotRoomViewBL", "ext_bl_14", tune("S_648", "base_ambient_sd", 0.8), lastWin, .hasPips = false,
         .hidesSocialBar = false, .changesTiles = true, .cascades = true},
        {".gm.SlotRoomViewGM", "ext_gm_15", tune("S_679", "base_ambient_gotham", 0.56), .hasPips = false,
         .bonusSymbolSounds = false},
        {".tst.SlotRoomViewTST", "ext_tst_16", tune("S_654", "base_ambient_tst", 0.8), lastWin, .hasPips = false,
         .hidesSocialBar = false, .changesTiles = true},
        {".mob.SlotRoomViewMOB", "ext_mob", tune("S_654", "base_ambient_tst", 0.8), lastWin, .hasPips = false,
         .hidesSocialBar = false},
        {".luckykitty.SlotRoomViewLK", "ext_lk_17", tune("S_660", "base_ambient_LK", 0.72), meter, .hasPips = false,
         .hidesSocialBar = false, .changesTiles = true, .bonusSymbolSounds = false},
        {".gnomemercy.SlotRoomViewGNM",
         "ext_gnm_18",
         {.sound = "S_511", .key = "bonus_free_spin", .volume = 0.8, .quiet = 0.2, .idleSeconds = 20},
         lastWin,
         .hasPips = false,
         .hidesSocialBar = false,
         .cascades = true},
        {".rw.SlotRoomViewRW", "ext_rw_19"},
        {".wom.SlotRoomViewWOM", "ext_wom_22"},
    };
    return rooms;
}
} // namespace

const ClassicRoom& classicRoomOf(const SlotRoom& room) {
    auto name = text(room.document()["room_class"]);
    auto found = std::ranges::find(rooms(), name, &ClassicRoom::view);
    return found == rooms().end() ? rooms().front() : *found;
}

} // namespace zumo
