#include "content/packer/TournamentArt.h"

#include "content/packer/Timeline.h"
#include "content/packer/paint/Icons.h"
#include "content/packer/paint/Treasure.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr Colour green(0x22B04A), orange(0xF08A1E), blue(0x2474E8);

/// As large as a machine's tile in the lobby.
Picture tile(double s, std::string_view first, std::string_view second) {
    return drawn(301, 346, s, [&](Pen& pen) {
        plate(pen, 5, 5, 291, 331, {Colour(0x2A6AD8), Colour(0x0A1E4E), 26, 8}, s);
        pen.drawCentred(burst(290, s, Colour(0xFFD97A), 16), 150, 150, 0.55);
        pen.drawCentred(rounded(emoji("🏆", 138, s, 4), 16, 0.5), 150, 138);
        pen.drawCentred(label(first, 38, s, 260), 150, 238);
        pen.drawCentred(label(second, 24, s, 260), 150, 280);
    });
}
} // namespace

void makeTournaments(Product& product, const fs::path& content) {
    const double s = product.scale();
    product.packed(true);
    Sheet lobby("tournaments", Priority::lobbySheet);
    const auto word = [&](const Colour& colour, std::string_view text) {
        return button(150, 60, s, colour, label(text, 24, s, 126), 17);
    };
    lobby.animation("tournament_select_btn", word(green, "SELECT"), true);
    lobby.animation("tournament_resume_btn", word(orange, "RESUME"), true);
    lobby.animation("tournament_stats_bg", {drawn(560, 62, s, [&](Pen& pen) {
                        plate(pen, 3, 2, 554, 52, {Colour(0x1C4F9A), Colour(0x0A1E4E), 20, 3.5}, s);
                        pen.drawCentred(label("IN PROGRESS", 21, s, 170), 108, 28);
                    })});
    lobby.animation("tournament_stats_view", word(blue, "HISTORY"), true);
    lobby.animation("tournament_stats_help", button(60, 60, s, orange, label("?", 32, s, 40), 17), true);
    lobby.texture("tornament_room_icon_default_0001", tile(s, "TOURNAMENT", ""));
    lobby.leaveIn(product, "common");
    product.asset("tournament_shootout", "common/tournament_shootout.webp", "image", Priority::background,
                  tile(s, "SHOOT-OUT", "THE BEST SCORE WINS").webp());

    const std::string file = "timeline/tournament.svg";
    const auto dialogs = finishTimeline(readFile(content / file), file, content, s);
    product.asset("tournament", "common/tournament.svg", "swf", Priority::onDemand, bytesOf(resized(dialogs, s)));
    auto& params = product.notes.edit("params");
    for (auto* key : {"tournament_popup", "tournament_tutorial_popup", "tournament_mystats"})
        params.set(key, "tournament");
    params.set(
        "tournament_myStats_config",
        R"({"bg": "tournament_stats_bg", "view_btn": "tournament_stats_view", "help_btn": "tournament_stats_help"})");
}

} // namespace zumo::packer
