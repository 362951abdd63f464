#pragma once

#include "runtime/mvc/MediatorMap.h"
#include "slots/bonus/BonusPopups.h"
#include "slots/core/SlotsCommand.h"
#include "slots/room/BonusEvents.h"
#include "slots/room/SlotRoom.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

class BonusGame;

/// Which classes play which bonus game. Each game adds its line at start-up:
///
///     games.add<BonusGameHilo, BonusGameHiloMediator>(".bar.hilo::BonusGameHilo");
///
/// One view can serve several games: it tells them apart by that name, which rooms' settings use.
class BonusGames final : public SlotsActor {
public:
    /// In rooms of the newer engine the games of these ids are always this one, whatever the settings name.
    template<class View, class M>
    void add(const std::string& name, const std::vector<std::string>& newerIds = {}) {
        _games.insert_or_assign(plain(name), &classOf<View>());
        for (auto& id : newerIds) _newer.insert_or_assign(id, plain(name));
        _mediators->map<View, M>();
    }
    /// Where the popups of a game want their figures.
    void addFiller(const std::string& name, BonusFiller filler) {
        _fillers.insert_or_assign(plain(name), std::move(filler));
    }

    /// The name of the game that a room plays under this id; "" for one that nobody here knows.
    std::string nameOf(const SlotRoom& room, const std::string& id) const;
    Ref<BonusGame> create(const std::string& name) const;
    /// An unknown name is logged. Without one the popup shows free spins and winnings.
    BonusFiller filler(const std::string& name) const;

private:
    /// ".a.b::C" and ".a.b.C" are the same.
    static std::string plain(std::string name);
    std::map<std::string, const Class*> _games;
    std::map<std::string, std::string> _newer; ///< names by ids
    std::map<std::string, BonusFiller> _fillers;
    Inject<MediatorMap> _mediators;
};

/// Makes the bonus game that a room's settings list under an id.
class BonusGameCreateCommand final : public SlotsCommand {
    void execute() override;
    Inject<SlotRoom> room;
    Inject<BonusGames> games;
    Inject<ViewPort> viewPort;
};

} // namespace zumo
