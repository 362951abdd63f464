#include "slots/room/RoomModel.h"

#include "runtime/core/Json.h"
#include "slots/room/LevelUp.h"
#include "slots/room/RoomInit.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

namespace {
constexpr std::string_view defaultGrades = R"({"array": [
    {"multiple": 2, "sound_id": "S_210,S_211,S_212"}, {"multiple": 7, "sound_id": "S_213,S_214,S_215"},
    {"multiple": 10, "sound_id": "S_2"}, {"multiple": 12, "sound_id": "S_3"}]})";
}

void RoomModel::init() {
    isHideLevelUpPopup = number(room->getParam("isHideLevelUpPopup"), 0) != 0;

    Value grades = parseJson(defaultGrades);
    if (auto own = room->getParam("graded_win_sounds_array"); !own.empty())
        log::guarded("RoomModel", [&] { grades = parseJson(own, "graded_win_sounds_array"); });
    for (auto& grade : grades["array"].items())
        gradedWinSounds.push_back({number(grade["multiple"], 0), splitList(text(grade["sound_id"]))});
}

const Class& RoomModel::getMainMachineModelClass() const {
    auto* own = extensions->current().machineModel;
    return own ? *own : classOf<SlotMainMachineModel>();
}

ActionList RoomModel::getRoomInitActionList() const { return roomInitActions(); }
ActionList RoomModel::getSpinActionList(const SpinVO&) const { return spinActions(); }
ActionList RoomModel::getSpinResultActionList(const SpinVO& spin) const { return spinResultActions(spin); }
ActionList RoomModel::getXPLevelUpUpdateActionList() const { return levelUpActions(); }

} // namespace zumo
