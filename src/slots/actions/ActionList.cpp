#include "slots/actions/ActionList.h"

#include <iterator>

namespace zumo {

ActionList& ActionList::replace(const ActionSwaps& swaps) {
    for (auto& step : _steps)
        if (auto swap = swaps.find(step.action); swap != swaps.end()) step.action = swap->second;
    return *this;
}

ActionList& ActionList::insert(std::vector<Step>::iterator place, std::vector<Step> steps) {
    _steps.insert(place, std::make_move_iterator(steps.begin()), std::make_move_iterator(steps.end()));
    return *this;
}

} // namespace zumo
