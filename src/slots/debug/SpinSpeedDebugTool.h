#pragma once

#include "runtime/core/TreeObserver.h"
#include "runtime/vector/TextField.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// Six fields over the lobby for the timings of spins. What stands in them when the player leaves it holds in all rooms
/// until he leaves it again. It comes and goes with the lobby, which knows nothing of it.
class SpinSpeedDebugTool final : public SlotsActor, public TreeObserver {
public:
    void init();
    void cleanUp() override;

private:
    void entered(Object& view) override;
    void left(Object& view) override;
    void build();

    std::vector<Ref<vec::TextField>> _fields; ///< in the order of SPIN_DELAYS
    Ref<vec::Sprite> _panel;
    Inject<ViewPort> viewPort;
};

} // namespace zumo
