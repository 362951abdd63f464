/*
 * Reads the options and then does one of three things: finds strips for one machine, prints what
 * all machines return, or makes the pack. The first two end before the workshop is set up. For the
 * pack, each part is entered as a job with a name, a layout, the sources it depends on and a
 * function that fills a product. The jobs are entered first and run together, so whatever their
 * functions capture by reference has to live until then. The notes that come back go into the
 * settings and the popups, which are therefore written after the run.
 */
#include "content/packer/Art.h"
#include "content/packer/Friends.h"
#include "content/packer/Popups.h"
#include "content/packer/ServerMachine.h"
#include "content/packer/Settings.h"
#include "content/packer/Sources.h"
#include "content/packer/Themes.h"
#include "content/packer/TournamentArt.h"

#include <CLI/CLI.hpp>
#include <fmt/format.h>

#include <chrono>
#include <iostream>

using namespace zumo;
using namespace zumo::packer;

int main(int argc, char** argv) {
    fs::path content = "content", out = "pack";
    CLI::App options("Makes the pack, all that the game shows, plays and reads, from content/.");
    options.add_option("--content", content, "the folder with the sources")->capture_default_str();
    options.add_option("--out", out, "where the pack goes; what did not change stays")->capture_default_str();
    // The comma as delimiter lets one value, from the command line or the environment, name
    // several machines.
    std::vector<std::string> only;
    options.add_option("--only", only, "of the machines, make only these anew; all others stay as they were")
        ->envname("SLOTSZUMO_ONLY")
        ->delimiter(',');
    std::vector<std::string> others;
    options.add_option("--take-from", others, "packs of other working trees, which may have made the same already")
        ->envname("SLOTSZUMO_PACKS")
        ->delimiter(',');
    bool progress = false;
    options.add_flag("--progress", progress, "tell how far it is, a line for each part")->envname("SLOTSZUMO_PROGRESS");
    bool odds = false;
    options.add_flag("--odds", odds, "only tell what the machines return, and how they feel");
    std::string strips;
    options.add_option("--strips", strips, "only find strips for this machine, with which it returns what it should");
    // This macro returns from main by itself, with its own exit code, when the options are wrong
    // or only help was asked for.
    CLI11_PARSE(options, argc, argv);

    try {
        // Comes before the odds, so if both options are given only the strips are found. The name
        // is that of the theme file without its extension.
        if (!strips.empty()) {
            // Apart from the strips, which may go straight into a file.
            const auto tell = [](const std::string& progress) { std::cerr << progress << std::endl; };
            // Only the result goes to the standard output, and progress goes to the error stream.
            std::cout << findStrips(readMachine(content / "machines" / (strips + ".theme")), tell);
            return 0;
        }
        const auto began = std::chrono::steady_clock::now();
        // The jobs keep references to these machines, so the list must stay unchanged and alive
        // until the workshop has run.
        const auto machines = readMachines(content);
        const auto themeOf = [](const Machine& machine) { return "machines/" + machine.key + ".theme"; };

        if (odds) {
            for (auto& machine : machines) {
                // The rules pass through the same server file that the pack's returns are computed
                // from, rather than straight from the theme, so what is measured is what a server
                // would read.
                const auto file = serverMachine(machine);
                const auto returns = server::measure(*server::readRules(file, machine.key), measuredSpins);
                std::cout << fmt::format("{:20} returns {:.2f} %, of it {:.2f} % by bonus games, one in {:.0f} spins; "
                                         "{:.1f} % of spins win, "
                                         "{:.2f} % ten bets or more; the best won {:.0f}\n",
                                         machine.name, returns.total * 100, returns.byBonuses * 100,
                                         returns.spinsPerBonus, returns.winning * 100, returns.large * 100,
                                         returns.largest);
            }
            return 0;
        }

        // The parts with pictures are entered once for each of these layouts. Names need to be
        // unique only within a layout: "machine/" with a key stands for the sounds under shared
        // and for the pictures under the others.
        const std::vector<Layout> layouts{{"androidp1", 1}, {"androidp2", 0.6}, {"androidt1", 1.5, true}};
        const Layout shared{"shared", 1}; // sounds, and pictures that the client stretches
        Workshop workshop(content, out);
        // Without the option the list is empty, and the same holds for the other packs below.
        workshop.only({only.begin(), only.end()});
        workshop.takeFrom({others.begin(), others.end()});
        if (progress)
            workshop.tell([](std::size_t done, std::size_t all) {
                // The line is flushed at once, so whoever reads the output through a pipe sees the
                // progress while it happens.
                std::cout << fmt::format("Packing: {} of {}", done, all) << std::endl;
            });
        // The returns are a job apart from the pictures and sounds. It depends on the theme and on
        // mathematics(), so the sources of the painting are not among its own.
        for (auto& machine : machines)
            workshop.job("returns/" + machine.key, shared, together({themeOf(machine)}, mathematics()),
                         [&machine](Product& product) {
                             const auto returns = returnsOf(machine);
                             const auto rules = server::readRules(serverMachine(machine), machine.key);
                             // Turns a share into per cent with two decimals: 0.95437 becomes
                             // 9543.7, is rounded to 9544 and gives 95.44.
                             const auto percent = [](double part) { return std::round(part * 1e4) / 1e2; };
                             product.notes.set("returns",
                                               Value::record({{"return", percent(returns.total)},
                                                              {"return_by_bonuses", percent(returns.byBonuses)},
                                                              {"return_in_contests", percent(measureContests(*rules))},
                                                              {"spins_per_bonus", std::round(returns.spinsPerBonus)}}));
                         });
        // The path is captured by value and the theme read anew inside the job, so this job does
        // not touch the machine that the list holds.
        for (auto& machine : machines)
            workshop.job("machine/" + machine.key, shared, together({themeOf(machine)}, playing()),
                         [theme = content / themeOf(machine)](Product& product) {
                             makeMachineSounds(product, readMachine(theme));
                         });
        // Whatever lies in the folder becomes a job of its own, named after the file with its
        // extension. The name is captured by value, because it ends with the loop's body, long
        // before the jobs run.
        for (auto& entry : fs::directory_iterator(content / "sounds")) {
            const auto file = entry.path().filename().string();
            workshop.job(file, shared, together({"sounds/" + file}, playing()),
                         [&content, file](Product& product) { makeSounds(product, content, file); });
        }
        workshop.job("friends", shared, together({"settings/friends.json"}, painting({"Friends.h", "Friends.cpp"})),
                     [&](Product& product) { Society(content).draw(product); });
        workshop.job("feed", shared, painting({"FeedArt.cpp"}), makeFeed);
        workshop.job("builtin", shared, together({"timeline", "scenes"}, painting({"BuiltinArt.cpp"})),
                     [&](Product& product) { makeBuiltin(product, content); });
        // This job's name and layout form the key "shared/popups", under which its notes are
        // fetched after the run. Renaming one means changing the other.
        workshop.job("popups", shared,
                     together({"timeline/operator"},
                              painting({"GameFile.h", "GameFile.cpp", "Popups.cpp", "Themes.h", "Themes.cpp"})),
                     [&](Product& product) { makePopupArt(product, content); });
        for (auto& layout : layouts) {
            for (auto& machine : machines) {
                // A local of the loop's body, so the job below takes a copy. The content folder
                // belongs to main and may be captured by reference.
                const auto theme = content / themeOf(machine);
                // The text of the theme decides which art sources this job depends on, so the
                // theme is read here already, when the job is entered, and once more when it runs.
                workshop.job("machine/" + machine.key, layout,
                             together({themeOf(machine)}, machineArt(readFile(theme))),
                             [&content, theme](Product& product) {
                                 // Each layout's job reads a theme of its own. The check for
                                 // unread entries at its end thus concerns this job's reading and
                                 // not that of another.
                                 const auto machine = readMachine(theme);
                                 makeMachine(product, machine, content);
                                 makePaytable(product, machine, content);
                                 // These entries are for sound, which the shared job of the same
                                 // name makes. They are named before the check and after both
                                 // painters, since refuseUnread has to see what those have read.
                                 machine.theme->leave({"voice", "music", "sings", "sound"});
                                 machine.theme->refuseUnread();
                             });
            }
            workshop.job("lobby", layout, together({"scenes"}, painting({"ScreenArt.cpp"})),
                         [&](Product& product) { makeLobby(product, content); });
            workshop.job("topbar", layout, painting({"ScreenArt.cpp"}), makeTopBar);
            workshop.job("freecoins", layout, painting({"FreeCoinsArt.cpp"}), makeFreeCoins);
            workshop.job("console", layout, painting({"ScreenArt.cpp"}), makeConsole);
            workshop.job("gamble", layout, together({"scenes/gamble.scene"}, painting({"GambleArt.cpp"})),
                         [&](Product& product) { makeGamble(product, content); });
            workshop.job("wins", layout, painting({"ScreenArt.cpp"}), makeWins);
            workshop.job("events", layout, painting({"EventArt.cpp", "Rigs.h", "Rigs.cpp"}), makeEvents);
            workshop.job("rigs", layout, painting({"Rigs.h", "Rigs.cpp", "RiskWheelArt.cpp", "TappedArt.cpp"}),
                         makeRigs);
            workshop.job("dialogs", layout, together({"timeline", "scenes"}, painting({"ScreenArt.cpp"})),
                         [&](Product& product) { makeDialogs(product, content); });
            workshop.job("tournaments", layout,
                         together({"timeline/tournament.svg"}, painting({"TournamentArt.h", "TournamentArt.cpp"})),
                         [&](Product& product) { makeTournaments(product, content); });
            workshop.job("buddy", layout, together({"timeline/buddy"}, painting({"ScreenArt.cpp"})),
                         [&](Product& product) { makeBuddyScreens(product, content); });
        }
        // All jobs run here. Their notes are needed by the two writers that follow, and
        // removeOthers waits until both are done.
        const auto notes = workshop.run();
        writeSettings(workshop, machines, notes, layouts);
        writePopups(workshop, notes.at("shared/popups"));
        workshop.removeOthers();
        // Says nothing when no part was made, and nothing either with progress on, where the lines
        // above have already told it.
        if (workshop.made() && !progress) {
            const std::chrono::duration<double> took = std::chrono::steady_clock::now() - began;
            std::cout << fmt::format("pack: {} parts made in {:.1f} s\n", workshop.made(), took.count());
        }
    } catch (const std::exception& error) {
        // An error that reaches this point ends the program with its message and code 1, so a
        // script that calls it can stop. The steps after the one that failed are skipped.
        std::cerr << error.what() << "\n";
        return 1;
    }
}
