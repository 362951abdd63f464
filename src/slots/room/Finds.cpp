/*
 * Tells which sounds a stopping reel earns through symbols that may lead to a bonus.
 * postConstruct() reads the triggers from the room's settings, begin() clears their counts for
 * each spin, and on() must then see the reels in the order in which a trigger lists them.
 */
#include "slots/room/Finds.h"

#include "runtime/core/Json.h"

namespace zumo {

namespace {
std::vector<int> numbers(const Value& list) {
    std::vector<int> result;
    for (auto& item : list.items()) result.push_back(static_cast<int>(whole(item)));
    return result;
}
} // namespace

void Finds::postConstruct() {
    if (auto told = room->getParam("flash_symbols"); !told.empty())
        log::guarded("Finds", [&] { settings = parseJson(told, "flash_symbols"); });
    for (auto& entry : settings["symbols"].items())
        triggers.push_back({text(entry["id"]), numbers(entry["reels"]), numbers(entry["pos"])});
}

void Finds::begin() {
    for (auto& trigger : triggers) trigger.found = 0;
    _mostFound = 0;
}

// As long as three can still come.
std::vector<int> Finds::on(const ReelVO& reel) {
    std::vector<int> sounds;
    // At most one symbol counts per trigger and reel. With reels 1, 2, 3, a find on reel 1 passes
    // as 0 + 3 and sounds 0. Had it failed there, reel 2 would give 0 + 2, too few. A trigger
    // behind the leader stays silent.
    for (auto& trigger : triggers) {
        auto place = std::ranges::find(trigger.reels, reel.id);
        auto stillToCome = trigger.reels.end() - place;
        for (int row = 0; row < reel.rows && place != trigger.reels.end(); ++row) {
            if (reel.shownIn(row).shown().id != trigger.symbolId) continue;
            if (std::ranges::find(trigger.rows, row) == trigger.rows.end() || trigger.found + stillToCome < 3 ||
                trigger.found < _mostFound)
                break;
            sounds.push_back(trigger.found);
            _mostFound = ++trigger.found;
            break;
        }
    }
    return sounds;
}

} // namespace zumo
