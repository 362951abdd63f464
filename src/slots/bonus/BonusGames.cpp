/*
 * Finds which bonus game a room plays under an id, makes its view and supplies the figures for its
 * popups. Names from settings go through plain() before they are looked up, because the maps hold
 * them in that spelling. The command gives the new view its data before it adds it to the
 * container.
 */
#include "slots/bonus/BonusGames.h"

#include "slots/bonus/BonusGame.h"
#include "slots/room/Manner.h"

namespace zumo {

std::string BonusGames::plain(std::string name) {
    // Only the first "::" is replaced: ".bar.hilo::BonusGameHilo" becomes
    // ".bar.hilo.BonusGameHilo", and a name with dots alone stays as it is.
    if (auto colons = name.find("::"); colons != std::string::npos) name.replace(colons, 2, ".");
    return name;
}

std::string BonusGames::nameOf(const SlotRoom& room, const std::string& id) const {
    auto& settings = room.assets()["bonus_games"][id];
    if (!settings.isRecord()) return "";
    auto name = plain(text(settings["bonus_class_name"]));
    // Settings need not name what is the same everywhere.
    if (auto newer = _newer.find(id); newer != _newer.end() && (name.empty() || !room.manner().namesGames))
        name = newer->second;
    return _games.contains(name) ? name : "";
}

// Needs a name as nameOf() returns it: at() throws for one that was never added.
Ref<BonusGame> BonusGames::create(const std::string& name) const { return cast<BonusGame>(_games.at(name)->create()); }

BonusFiller BonusGames::filler(const std::string& name) const {
    if (auto found = _fillers.find(plain(name)); found != _fillers.end()) return found->second;
    if (!name.empty()) logError("Error in getting Formatter class by dynamic className - " + name);
    return {.texts = {{"winnings_txt", "winnings"}, {"numberFreeSpins", "free_spins"}}};
}

void BonusGameCreateCommand::execute() {
    auto& trigger = event<BonusGameCreateEvent>().trigger;
    auto name = games->nameOf(*room, trigger->bonusGameId);
    if (name.empty()) logError(fmt::format("room {} has no bonus game {}", room->id(), trigger->bonusGameId));
    auto game = games->create(name);
    game->init(make<BonusGameDataVO>(name, room->assets()["bonus_games"][trigger->bonusGameId], trigger));
    viewPort->bonusGamesContainer->addChild(game);
}

} // namespace zumo
