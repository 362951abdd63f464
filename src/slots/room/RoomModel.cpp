/*
 * Holds what applies to a whole room: its win sounds, the machine now played, the looks of its
 * machines, its views and its lists of steps. init reads extension and parameters, and has to run
 * before the sounds are asked for. A machine's id leads to a parameter name, that to pictures, and
 * addTiles deals these out over the reels. The lists of steps come from the room's manner, so that
 * kinds of rooms can differ without changes here.
 */
#include "slots/room/RoomModel.h"

#include "runtime/core/Json.h"
#include "slots/room/Layout.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomView.h"

namespace zumo {

namespace {
constexpr std::string_view defaultGrades = R"({"array": [
    {"multiple": 2, "sound_id": "S_210,S_211,S_212"}, {"multiple": 7, "sound_id": "S_213,S_214,S_215"},
    {"multiple": 10, "sound_id": "S_2"}, {"multiple": 12, "sound_id": "S_3"}]})";
}

void RoomModel::init() {
    music = extensions->current().music();
    isHighRoller = extensions->current().isHighRoller();
    isHideLevelUpPopup = number(room->getParam("isHideLevelUpPopup"), 0) != 0;

    Value grades = parseJson(defaultGrades);
    // A room's own grades replace the standard ones as a whole. If they can't be parsed the
    // assignment never happens, and the standard ones stay.
    if (auto own = room->getParam("graded_win_sounds_array"); !own.empty())
        log::guarded("RoomModel", [&] { grades = parseJson(own, "graded_win_sounds_array"); });
    // Grades are added to what is there, so running init twice would list them twice.
    for (auto& grade : grades["array"].items())
        gradedWinSounds.push_back({number(grade["multiple"], 0), splitList(text(grade["sound_id"]))});
}

const Class& RoomModel::getMainMachineModelClass() const {
    // A room whose extension names no class gets the common main machine.
    auto* own = extensions->current().machineModelClass();
    return own ? *own : classOf<SlotMainMachineModel>();
}

int RoomModel::playedMachineId() const {
    // -1 means that no other machine has the round, so the main one is played.
    return roundMachineId == -1 ? room->machines().mainMachineId() : roundMachineId;
}

std::string_view RoomModel::tileParam(int machineId) const {
    return playsFreeSpins(machineId) ? room->manner().freeSpinTile : "machine_bg_tile";
}
std::string_view RoomModel::borderParam(int machineId) const {
    return playsFreeSpins(machineId) ? room->manner().freeSpinBorder : "machine_border";
}

void RoomModel::addTiles(MachineVO& machine) const {
    // Unless the tiles change, every machine is looked up as 0 and gets the room's ordinary look,
    // even one that plays free spins.
    const int looksLike = changesTiles ? machine.id : 0; // which no machine has
    // Takes tileParam or borderParam as a pointer to a member, so that both kinds of pictures fall
    // back in the same way.
    auto art = [&](auto param) {
        auto own = room->pictures((this->*param)(looksLike));
        // Free spins that have none of their own look like the room.
        return own.empty() && playsFreeSpins(looksLike) ? room->pictures((this->*param)(0)) : own;
    };
    const auto tiles = art(&RoomModel::tileParam), borders = art(&RoomModel::borderParam);
    // Counts on from reel to reel instead of starting anew: with three tiles and four rows the
    // first reel takes 0, 1, 2, 0 and the second begins with 1.
    std::size_t next = 0;
    for (auto& reel : machine.reels) {
        bool last = reel == machine.reels.back();
        for (int row = 0; row < reel->rows; ++row) {
            // One tile serves every cell; of several, each cell takes the next.
            if (!tiles.empty()) reel->tiles.push_back(tiles[next++ % tiles.size()]);
            // One border runs down beside the reel; of several, each reel has its own in all its rows.
            if (last || static_cast<std::size_t>(row) >= borders.size()) continue;
            // The id wraps around when there are fewer borders than reels: of three borders, reel
            // 4 takes 4 % 3, the second. The last reel never gets here, having no neighbour to be
            // parted from.
            reel->borders.push_back(borders.size() == 1 ? borders[0]
                                                        : borders[static_cast<std::size_t>(reel->id) % borders.size()]);
        }
    }
}

std::vector<Ref<Sprite>> RoomModel::createComponents() const {
    auto consoles = make<ConsoleContainer>();
    consoles->addConsole(cast<Sprite>(room->manner().console->create()));
    std::vector<Ref<Sprite>> components{make<RoomBackground>(), make<MachineContainer>(), consoles};
    // With the flag off there is no bar, and so no mediator to hear its messages; those who send
    // them needn't check.
    if (SlotViewConfig::enabled(SlotViewConfigRoomKeys::FLAG_ROOM_MSG_BAR_ENABLED))
        components.push_back(make<MessageBar>());
    return components;
}

// The shared step for an opened room comes last, after all that the manner itself wants done.
ActionList RoomModel::getRoomInitActionList() const { return room->manner().steps->opening().add(_manners->opened); }
ActionList RoomModel::getSpinActionList(const SpinVO& spin) const { return room->manner().steps->spin(spin); }
ActionList RoomModel::getSpinResultActionList(const SpinVO& spin) const { return room->manner().steps->result(spin); }
ActionList RoomModel::getXPLevelUpUpdateActionList() const { return room->manner().steps->levelUp(); }
ActionList RoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return room->manner().steps->bonus(bonus);
}

} // namespace zumo
