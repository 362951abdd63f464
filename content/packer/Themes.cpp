/*
 * Reads the theme files into machines and stops with an error where a theme clashes with another
 * one or with what the client can play. readMachines goes through the sorted files once; for each
 * it claims the ids, checks the key against clientKeys and hands the bonuses to refuseUnplayable,
 * which looks them up in clientViews. Errors are raised on the theme's own line, and the code
 * counts on fail() not returning. The tables here stand for the client, so what is added there
 * needs an entry here before a theme can use it.
 */
#include "content/packer/Themes.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <map>

namespace zumo::packer {

namespace {
/// A bonus game as the client has it.
struct View {
    // Has to match the theme's "view" letter by letter; it is also what the error messages show.
    std::string_view name;
    std::vector<std::string_view> games; ///< of the server's, which it can play
    // Empty where the client does not tie the view to an id; a theme then has to name the view
    // itself.
    std::vector<std::string_view> ids;   ///< under which the client plays this one, whatever a theme says
};

const std::vector<std::string_view> anyFreeSpins{"free-spins", "meter-spins"};
// The search by id takes the first row that has it, so an id belongs in one row only.
const View clientViews[] = {
    {".shd::BonusGameSHD", anyFreeSpins, {"19"}},
    {".luckykitty::BonusGameLK", anyFreeSpins, {"29", "42"}},
    {".bloodlines::BonusGameBL", anyFreeSpins, {"25"}},
    {".gnomemercy::BonusGameGNM", anyFreeSpins, {"32"}},
    {".hfb::BonusGameHFB", anyFreeSpins, {"21"}},
    {".whitehorse::BonusGameWH", anyFreeSpins, {"33"}},
    {".faeriefortune::BonusGameFF", anyFreeSpins, {"34"}},
    {".tst.sticky::BonusGameTSTStickyFS", anyFreeSpins, {"26"}},
    {".mob.stickyFreeSpins::BonusGameMOBStickyFS", anyFreeSpins, {"37"}},
    {".splashdance.yellow::BonusGameYellowFish", {"coin-pick"}, {}},
    {".coral::BonusGameClams", {"coin-pick"}, {"43"}},
    {".midnightexpresso.bongos::BonusGameBongos", {"coin-pick"}, {}},
    {".bar.pickawin::BonusGamePickAWin", {"coin-pick"}, {}},
    {".splashdance::BonusGameRedFish", {"wild-pick"}, {"7"}},
    {".midnightexpresso.artiste::BonusGameArtiste", {"wild-pick"}, {"14"}},
    {".splashdance::BonusGameBlueFish", {"ways-pick"}, {"8"}},
    {".midnightexpresso::BonusGameRadical", {"ways-pick"}, {"15"}},
    {".splashdance.purple::BonusGamePurpleFish", {"multiplier-pick"}, {"9"}},
    {".midnightexpresso.poet::BonusGamePoet", {"multiplier-pick"}, {"16"}},
    {".bar.hilo::BonusGameHilo", {"hi-lo"}, {}},
    {".rollerGirlz.jam::BonusGameJam", {"race"}, {}},
    {".rollerGirlz.reelWheel::BonusGameRGReelWheel", {"reel-wheel"}, {"18"}},
    {".gt::BonusGameGT", {"map-picks"}, {"3"}},
    {".at::BonusGameAT", {"map-picks"}, {}},
    {".jb::BonusGameJB", {"map-picks"}, {"12"}},
    {".tot::BonusGameTOTMatchTwo", {"stone-pairs"}, {}},
    {".roadtrip.jackPotJourney::BonusGameJackPotJourney", {"dice-board"}, {}},
    {".gotham.midtownMoney::BonusGameMidtownMoney", {"dice-board"}, {}},
    {".roadtrip.postcard::BonusGameRTPostcard", {"postcards"}, {}},
    {".gotham.watch::BonusGameWatch", {"watches"}, {}},
    {".wof::BonusGameWOFWheelSpin", {"big-wheel"}, {}},
    {".coc::BonusGameCOCBigSpin", {"risk-wheel"}, {}},
    {".coc::BonusGameCOCQuickPay", {"quick-pay"}, {"4"}},
    {".ccc::BonusGameCCC", {"alien-shots"}, {}},
    {".bsd::Bonus3x3View", {"nine-reels"}, {}},
    {".bsd.respin::BonusBSDReSpinView", {"respins"}, {}},
    {".tst.monster::BonusGameTSTMonster", {"tile-match"}, {"27"}},
    {".mob.monkeyMatcher::BonusGameMOBMatcher", {"tile-match"}, {"35"}},
    {".tst.ww::BonusGameTSTWW", {"coins"}, {"28"}},
    {".mob.freeMoney::BonusGameMOBFM", {"coins"}, {"36"}},
};

/// The keys under which the client has classes for a machine's rules.
const std::vector<std::string> clientKeys{
    "bar_6", "bl_14", "bsd_10", "ccc_4", "coc_1",  "ff_23",    "gm_15", "gnm_18", "gt_3",  "hfb_13", "lk_17", "mob",
    "rg_9",  "rt_12", "rw_19",  "sd_5",  "shd_11", "test_3x3", "tot_2", "tst_16", "wh_20", "wof_26", "wom_22"};

/// Fails where the client would play nothing, or something else.
void refuseUnplayable(const Bonus& bonus) {
    const auto has = [](auto& all, std::string_view one) { return std::ranges::find(all, one) != std::end(all); };
    // The id comes first, because it decides in the client whatever "view" says; the name counts
    // only for an id that no row has. Bonus 19 is thus the first row's even without a "view".
    auto view = std::ranges::find_if(clientViews, [&](auto& view) { return has(view.ids, bonus.id); });
    const bool isKnownById = view != std::end(clientViews);
    if (!isKnownById) view = std::ranges::find(clientViews, bonus.view, &View::name);
    // Has to come before the next check, which reports on the "view" line, and here there is none.
    if (view == std::end(clientViews) && bonus.view.empty())
        bonus.line->fail(fmt::format("\"view\" is missing: the client does not know bonus {} by its id", bonus.id));
    if (view == std::end(clientViews)) {
        std::vector<std::string> names;
        for (auto& known : clientViews) names.emplace_back(known.name);
        // Empty when no name is near enough; the message then ends without a suggestion.
        const auto close = nearest(bonus.view, names);
        bonus.line->one("view").fail(fmt::format("the client has no \"{}\"{}", bonus.view,
                                                 close.empty() ? "" : "; did you mean \"" + close + "\"?"));
    }
    // For a known id "view" may be left out, but if given it has to be the same one: bonus 19 with
    // the view of the clams fails here.
    const bool isAnother = isKnownById && !bonus.view.empty() && bonus.view != view->name;
    // A view that exists is not enough: bonus 43 with "wild-pick" fails, since its view plays only
    // "coin-pick".
    if (isAnother || !has(view->games, bonus.game()))
        bonus.line->fail(fmt::format("in the client bonus {} is {}, which plays {}", bonus.id, view->name,
                                     fmt::join(view->games, " or ")));
}
} // namespace

std::vector<Machine> readMachines(const std::filesystem::path& content) {
    namespace fs = std::filesystem;
    std::vector<fs::path> themes;
    for (auto& entry : fs::directory_iterator(content / "machines"))
        if (entry.path().extension() == ".theme") themes.push_back(entry.path());
    // A directory is listed in no particular order. Sorting gives the promised order and makes the
    // positions below the same on each run.
    std::ranges::sort(themes);

    std::vector<Machine> machines;
    // From each claimed id, prefixes included, to the position of its theme; themes and machines
    // share their positions.
    std::map<std::string, std::size_t> owners;
    for (std::size_t i = 0; i < themes.size(); ++i) {
        // The reference holds for this round only, as the next emplace_back may move the machines;
        // earlier ones are reached by position.
        auto& machine = machines.emplace_back(readMachine(themes[i]));
        for (auto* kind : {"", "7", "8", "9"}) { // rooms for contests, classics and high rollers bear its id, too
            // Machine 12 claims 12, 712, 812 and 912, so a theme with the id 712 clashes with it
            // as well. emplace leaves an existing owner in place and returns it.
            const auto [owner, isFree] = owners.emplace(kind + machine.id, i);
            if (isFree) continue;
            // Whoever copies a theme forgets the id in the copy.
            const bool isOlder = fs::last_write_time(themes[i]) < fs::last_write_time(themes[owner->second]);
            // The file changed last is taken for the copy, and the error goes to its "id" line,
            // even if that theme was read earlier. With equal times the later name gets the blame.
            const auto [copy, first] = isOlder ? std::pair(owner->second, i) : std::pair(i, owner->second);
            machines[copy].theme->one("id").fail(
                fmt::format("id {} belongs to {}", owner->first, themes[first].filename().string()));
        }
        // The key is optional; only one that is given has to be among the client's.
        if (auto* key = machine.theme->find("key")) key->choice(key->text(), clientKeys);
        for (auto& bonus : machine.bonuses) refuseUnplayable(bonus);
    }
    return machines;
}

} // namespace zumo::packer
