/*
 * Edits the ordered steps of a flow before and while it runs.
 */
#include "slots/actions/ActionList.h"

#include <iterator>

namespace zumo {

// Each step is looked up once, so swaps do not chain; its preparation and duty mark stay those of
// the replaced action.
ActionList& ActionList::replace(const ActionSwaps& swaps) {
    for (auto& step : _steps)
        if (auto swap = swaps.find(step.action); swap != swaps.end()) step.action = swap->second;
    return *this;
}

// Keeps the order; `from` may equal the number of steps, but not exceed it.
void ActionList::keepDuties(std::size_t from) {
    auto first = _steps.begin() + static_cast<std::ptrdiff_t>(from);
    _steps.erase(std::remove_if(first, _steps.end(), [](auto& step) { return !step.isDuty; }), _steps.end());
}

std::vector<ActionList::Step>::iterator ActionList::find(const Class& action) {
    auto place = std::ranges::find(_steps, &action, &Step::action);
    if (place == _steps.end()) throw std::logic_error("there is no step " + std::string(action.name()));
    return place;
}

// Takes the steps by value, so a list can be added to itself.
ActionList& ActionList::insert(std::vector<Step>::iterator place, std::vector<Step> steps) {
    _steps.insert(place, std::make_move_iterator(steps.begin()), std::make_move_iterator(steps.end()));
    return *this;
}

} // namespace zumo
