#pragma once

#include "slots/actions/Action.h"

#include <map>

namespace zumo {

/// Which actions stand in for others: a machine's own win lines instead of the common ones.
using ActionSwaps = std::map<const Class*, const Class*>;

/// The steps of a flow in the order in which they run. A flow is read here from top to bottom:
///
///     ActionList::of<ActionDisableInteraction, ActionSpinStart, ActionGetSpinData>()
///
/// A machine that does something more changes the list it is given:
///
///     return RoomModel::getSpinResultActionList(spin).addAfter<ActionMachineShow, ActionColumnWild>();
class ActionList {
public:
    struct Step {
        const Class* action;
        std::function<void(Action&)> prepare; ///< tells the new action what only this step is to know
        bool isDuty = false;                  ///< also runs when the flow was aborted before its turn
    };

    template<class... Actions>
    static ActionList of() {
        ActionList list;
        (list.add<Actions>(), ...);
        return list;
    }

    template<class A>
    ActionList& add(std::function<void(A&)> prepare = {}) {
        return insert(_steps.end(), {step(std::move(prepare))});
    }
    ActionList& add(const ActionList& more) { return insert(_steps.end(), more._steps); }

    /// Beside another step; std::logic_error when that one is missing.
    template<class Place, class A>
    ActionList& addBefore(std::function<void(A&)> prepare = {}) {
        return insert(find(classOf<Place>()), {step(std::move(prepare))});
    }
    template<class Place, class A>
    ActionList& addAfter(std::function<void(A&)> prepare = {}) {
        return insert(find(classOf<Place>()) + 1, {step(std::move(prepare))});
    }
    template<class Place>
    ActionList& addAfter(const ActionList& more) {
        return insert(find(classOf<Place>()) + 1, more._steps);
    }

    template<class A>
    ActionList& remove() {
        std::erase_if(_steps, [](const Step& step) { return step.action == &classOf<A>(); });
        return *this;
    }

    /// An action that stands in for its base class is told the same; any other has the flow's record to read from.
    template<class A, class B>
    ActionList& replace() {
        return replace({{&classOf<A>(), &classOf<B>()}});
    }
    ActionList& replace(const ActionSwaps& swaps);

    const std::vector<Step>& steps() const { return _steps; }
    /// Forgets the steps from this one on, but for the duties among them.
    void keepDuties(std::size_t from);

private:
    template<class A>
    static Step step(std::function<void(A&)> prepare) {
        Step step{&classOf<A>(), {}, A::isDuty};
        if (prepare)
            step.prepare = [prepare = std::move(prepare)](Action& action) {
                if (auto* wanted = dynamic_cast<A*>(&action)) prepare(*wanted);
            };
        return step;
    }
    std::vector<Step>::iterator find(const Class& action);
    ActionList& insert(std::vector<Step>::iterator place, std::vector<Step> steps);

    std::vector<Step> _steps;
};

} // namespace zumo
