#pragma once

#include "runtime/net/HttpClient.h"
#include "runtime/vector/TextField.h"
#include "slots/actions/Action.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/debug/ForcedStops.h"
#include "slots/room/SlotRoom.h"
#include "slots/shell/ViewPort.h"
#include "slots/spin/DebugToolEvent.h"
#include "slots/tournament/SlotTournament.h"

namespace zumo {

/// A panel in each room that chooses what its spins come to. What is typed there holds until it is wiped out again.
class DebugTool final : public VistrelSprite {
public:
    /// It lies on the classic tree, in `overlay`.
    void initView(const Ref<vec::Sprite>& overlay);
    /// Another button under the fields.
    void addButton(const std::string& text, Object* owner, std::function<void()> pressed);
    void toggleVisibility();

    OutcomeWish wish() const;
    /// So many of this symbol, wherever they are seen.
    void wishFor(const std::string& symbol, std::size_t occurs);
    void cleanUp() override;

private:
    enum Field { lineNum, symNum, numOccur, numWilds, wildIndex, scatterIndex, stopPos, fieldCount };
    std::string typed(Field field) const { return _fields[field]->text(); }

    Ref<vec::Sprite> _toolContainer; ///< the panel, and the button that shows and hides it
    Ref<vec::Sprite> _container;
    std::array<Ref<vec::TextField>, fieldCount> _fields;
    double _nextButton = 0;
};

class DebugToolMediator final : public SlotsMediator<DebugTool> {
    void onRegister() override;
    void onSpin(DebugToolEvent& event);
    void onToggle() { view().toggleVisibility(); }
    void triggerBonus();
    /// Asks the server to end it now, which only one for tests does.
    void stopTournament();
    OutcomeReels reelsOf(const SlotMachineModel& machine) const;

    std::minstd_rand _random{std::random_device{}()};
    const Ref<HttpClient> _http = make<HttpClient>();
    Inject<SlotRoom> room;
    Inject<SlotTournament> tournament;
    Inject<ViewPort> viewPort;
    Inject<ZumoGameEnvironment> environment;
};

class ActionAddDebugTool final : public Action {
    void execute() override;
};

} // namespace zumo
