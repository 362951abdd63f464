#pragma once

#include "slots/room/BonusEvents.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

/// Bonus games that the player is still owed when another has ended. They begin after his next spin.
class OwedGames final : public SlotsActor {
public:
    void postConstruct() override;

    /// The server's records of them, as a load tells.
    void note(const Value& pending) { _records = playable(pending); }
    bool any() const { return !_records.empty(); }
    Value take() { return std::exchange(_records, Value::list()); }

    /// Without those that have broken off again and again: they wait for his next visit.
    Value playable(const Value& pending) const;

private:
    void onClosed(BonusGameCloseEvent& event);

    Value _records = Value::list();
    std::string _running;
    std::map<std::string, int> _brokenOff; ///< how often, in this visit
};

/// Nothing is left then of the lines that the spin has won.
class ActionPlayOwedGames final : public SpinAction {
    void execute() override;
    Inject<OwedGames> _games;
};

} // namespace zumo
