#pragma once

#include "slots/core/InternetEvent.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// Tells the player that the server takes its time, wherever he is, until it has answered.
class SlowServer final : public SlotsActor {
public:
    void postConstruct() override { listen(InternetEvent::SLOW, &SlowServer::onSlow); }

private:
    void onSlow(InternetEvent& event);

    Ref<VistrelSprite> _notice;
    Inject<ViewPort> _viewPort;
    Inject<ConfigManager> _config;
};

} // namespace zumo
