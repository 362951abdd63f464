/*
 * Parses the command line, then does one of two things. With --returns it measures the machine of
 * each room, prints the shares and ends with an exit code that scripts can test. Otherwise it
 * starts the game server, prints its address and sleeps until SIGINT or SIGTERM; a std::exception
 * on that path becomes one line on stderr and exit code 1.
 */
#include "server/GameServer.h"
#include "server/content/Content.h"
#include "server/gamble/CardGuess.h"
#include "server/machine/Returns.h"

#include <CLI/CLI.hpp>
#include <fmt/format.h>

#include <csignal>

namespace {
/// What every machine of the pack gives back. The last line tells whether all are honest.
int reportReturns(const std::filesystem::path& pack) {
    zumo::server::Content content(pack);
    for (auto& fault : content.faults()) fmt::print("{}\n", fault.what);
    // A fault in the content is enough to fail the report, even when all returns lie in range.
    bool honest = content.faults().empty();
    for (auto& room : content.rooms()) {
        auto returns = zumo::server::measure(*room.rules, 10'000'000);
        auto percent = returns.total * 100;
        // Compared before rounding, with both ends included: 93.996 prints as 94.00 and still
        // fails.
        honest = honest && percent >= 94 && percent <= 96;
        fmt::print("{:>6}  {:6.2f} %, of it {:5.2f} % by bonus games  {}\n", room.id, percent, returns.byBonuses * 100,
                   zumo::text(room.settings["name"]));
    }
    // Printed for information; these shares do not enter the verdict.
    for (auto guess : {zumo::server::CardGuess{false, 1}, zumo::server::CardGuess{true, 1}})
        fmt::print("{:>6}  {:6.2f} %  Card gamble, by {}\n", "", guess.returned() * 100,
                   guess.ofSuit ? "suit" : "colour");
    fmt::print("{}\n",
               honest ? "all machines between 94 and 96 per cent" : "not all machines between 94 and 96 per cent");
    return honest ? 0 : 1;
}
} // namespace

int main(int argc, char** argv) {
    zumo::server::Options options;
    // Set before the options are registered, because capture_default_str() copies the value of
    // that moment into the help text.
    options.port = 8080;
    options.socketPort = 9933;
    options.data = "slotszumo-data";
    options.content = "pack";
    bool returns = false;

    CLI::App app("The local server of Slots Zumo. It listens on 127.0.0.1.");
    app.add_option("--port", options.port, "HTTP port; 0 takes any free one")->capture_default_str();
    app.add_option("--socket-port", options.socketPort, "socket server's port")->capture_default_str();
    app.add_option("--data", options.data, "folder of the players' database")->capture_default_str();
    app.add_option("--content", options.content, "the packed content")->capture_default_str();
    app.add_option("--log", options.log, "write every request and its answer to this file");
    // A key given on the command line goes before the one in the environment variable.
    app.add_option("--social-key", options.socialKey,
                   "the key of the game's local social network; without it only guests can log in")
        ->envname("SLOTSZUMO_SOCIAL_KEY");
    app.add_option("--log-key", options.logKey, "the key that games sign their logs with; without it all are taken")
        ->envname("SLOTSZUMO_LOG_KEY");
    app.add_option("--seed", options.seed, "let the regulars do the same things every time");
    app.add_option("--store-key", options.storeKey,
                   "the key of the game's local store and videos; without it nobody can buy")
        ->envname("SLOTSZUMO_STORE_KEY");
    app.add_option("--host-key", options.hostKey,
                   "the key of the publisher's host; without it none of its players is let in")
        ->envname("SLOTSZUMO_HOST_KEY");
    app.add_flag("--accept-loss", options.mayLose,
                 "where there is no backup: start with what can be read of a damaged database, and tell who has lost "
                 "what");
    app.add_flag("--test", options.test, "let POST /test/next decide what comes next");
    app.add_flag("--returns", returns, "only tell what each machine gives back");
    // Returns from main on a bad option, and also after --help.
    CLI11_PARSE(app, argc, argv);
    if (returns) return reportReturns(options.content);

    try {
        // Blocked before any thread starts, so that the wait below gets them.
        sigset_t signals;
        sigemptyset(&signals);
        sigaddset(&signals, SIGINT);
        sigaddset(&signals, SIGTERM);
        // Threads inherit this mask. One that left the signals open could take SIGTERM by its
        // default action, which ends the process without destroying `server`.
        pthread_sigmask(SIG_BLOCK, &signals, nullptr);

        zumo::server::GameServer server(options);
        server.start();
        fmt::print("http://127.0.0.1:{}/slots/app/api/startup.php\n", server.port());
        // Into a pipe stdout is fully buffered, so without this a program waiting for the address
        // would not see it.
        std::fflush(stdout);
        int signal = 0;
        sigwait(&signals, &signal);
        // Leaving the block destroys `server` before the process ends.
        return 0;
    } catch (const std::exception& e) {
        fmt::print(stderr, "slotszumo-server: {}\n", e.what());
        return 1;
    }
}
