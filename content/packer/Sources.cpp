/*
 * Puts together the lists of source paths for the different kinds of jobs. Paths are relative to
 * the folder above packer, which is why inPacker() adds a prefix and the server's rules begin with
 * "../". Jobs that paint start from the shared brushes, and machineArt() adds sources from a table
 * when words of the table occur in the theme.
 */
#include "content/packer/Sources.h"

#include <algorithm>

namespace zumo::packer {

namespace {
// Sources that are needed only where a theme has one of these words, wherever it stands there.
const struct {
    // Any one of the words is enough. When a theme word starts to need code from a source listed
    // here, it has to join that source's words, or changes there will not reach the machines that
    // use it.
    std::string_view source;
    std::vector<std::string_view> words;
} special[] = {
    // bonus games
    {"BoardArt.cpp", {"dice-board"}},
    {"ClamArt.cpp", {"key sd_5"}},
    {"LunchArt.cpp", {"nine-reels", "respins"}},
    {"ServerMachine.cpp", {"nine-reels", "respins"}},
    {"Settings.cpp", {"nine-reels", "respins"}},
    {"MapArt.cpp", {"risk-wheel", "spot", "stone-pairs"}},
    {"PairsArt.cpp", {"postcards", "watches"}},
    {"PickArt.cpp", {"host"}},
    {"RaceArt.cpp", {"race"}},
    {"RiskWheelArt.cpp", {"risk-wheel"}},
    {"RoundArt.cpp", {"key tot_2"}},
    {"StoneArt.cpp", {"stone-pairs"}},
    {"TileArt.cpp", {"tile-match"}},
    {"WheelArt.cpp", {"big-wheel"}},
    // layers of scenes
    {"Bedroom.cpp", {"wallpaper", "wardrobe"}},
    {"Fair.cpp", {"bigtop", "awning", "pennants"}},
    {"Farm.cpp", {"barn", "fence"}},
    {"Heights.cpp", {"islands", "route", "balloon", "peaks", "flag", "rain"}},
    {"OldTown.cpp", {"gables", "lamp"}},
    {"Prairie.cpp", {"mesas", "house", "planks", "shelf"}},
    {"Theatre.cpp", {"curtain", "boards", "coins"}},
    {"Winter.cpp", {"cottages", "firs", "snowfall", "globe"}},
};

Sources inPacker(Sources names) {
    for (auto& name : names) name = "packer/" + name;
    return names;
}
// Filled while the program starts, so painting() and machineArt() must not be called from static
// initializers in other files.
const Sources brushes =
    inPacker({"paint", "Art.h", "Scene.h", "Scenery.h", "Scenery.cpp", "Timeline.h", "Timeline.cpp"});
} // namespace

Sources together(Sources one, Sources other) {
    one.insert(one.end(), other.begin(), other.end());
    return one;
}

Sources mathematics() {
    return together({"../server/machine", "../src/rules"},
                    inPacker({"ServerMachine.h", "ServerMachine.cpp", "Strips.cpp", "main.cpp", "Sources.cpp"}));
}

Sources playing() { return inPacker({"sound", "SoundJobs.cpp", "Tunes.h", "Tunes.cpp", "Art.h", "Settings.cpp"}); }

Sources painting(const Sources& own) {
    auto sources = together(brushes, inPacker(own));
    // No theme is at hand here to choose by, so the scenery is listed in full.
    for (auto* scenery : {"Bedroom.cpp", "Fair.cpp", "Farm.cpp", "Heights.cpp", "OldTown.cpp", "Prairie.cpp",
                          "Theatre.cpp", "Winter.cpp"})
        sources.push_back(std::string("packer/") + scenery);
    return sources;
}

Sources machineArt(std::string_view theme) {
    auto sources =
        together(brushes, inPacker({"BonusArt.cpp", "CascadeArt.cpp", "FrameArt.h", "FrameArt.cpp", "GalleryArt.cpp",
                                    "GuessArt.cpp", "HorseArt.cpp", "Houses.h", "LargeArt.cpp", "MachineArt.cpp",
                                    "PaytableArt.cpp", "Rigs.h", "Rigs.cpp", "ShieldArt.cpp", "SymbolArt.h",
                                    "SymbolArt.cpp", "TappedArt.cpp"}));
    for (auto& [source, words] : special)
        if (std::ranges::any_of(words, [&](auto word) { return theme.find(word) != theme.npos; }))
            sources.push_back("packer/" + std::string(source));
    return sources;
}

} // namespace zumo::packer
