/*
 * Finds out, as a room starts, which game its players can play together, and keeps that game with
 * its art settings for SocialRound.
 */
#include "slots/rounds/SocialBonusModel.h"

#include "runtime/core/Json.h"
#include "slots/room/Manner.h"
#include "slots/settings/ConfigManager.h"

namespace zumo {

void SocialBonusModel::onRoom() {
    // What the last room left is cleared before the early returns, so a room without rounds ends
    // up without data.
    isUserInSocialRound = false;
    data.reset();
    if (!_room->manner().round) return;
    auto entries = entriesOf(_room->assets()["social_games"]);
    if (entries.empty()) return;
    auto& entry = entries.front();
    auto name = text(entry["social_class_name"]);
    auto game = std::ranges::find(games, name, &RoundGame::Entry::className);
    // The race comes first.
    if (game == games.end() && !_room->manner().namesGames) game = games.begin();
    if (game == games.end()) return logError(fmt::format("there is no round \"{}\"", name));
    data = {text(entry["id"]), *game};
    // The game is already chosen here, so art settings that cannot be parsed leave it in place
    // with an empty record.
    log::guarded("SocialBonusModel", [&] {
        if (auto art = text(entry["assets_json"]); !art.empty()) data->assetsConfig = parseJson(art, "assets_json");
    });
}

bool SocialBonusModel::isLastWord(std::string_view command) const {
    // The last words of all installed games count, not just this room's, as the share may come
    // when the player has already left.
    return std::ranges::find(games, command, &RoundGame::Entry::lastWord) != games.end();
}

} // namespace zumo
