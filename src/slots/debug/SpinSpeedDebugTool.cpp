/*
 * Watches the stage for the lobby, lays six input fields over it while it is there and stores
 * their values in SPIN_DELAYS when it leaves. Names, fields and delays share one index. init needs
 * a stage that already exists.
 */
#include "slots/debug/SpinSpeedDebugTool.h"

#include "runtime/display/Stage.h"
#include "slots/debug/DebugControls.h"
#include "slots/reels/SpinDelays.h"
#include "slots/shell/Screens.h"
#include "slots/shell/SlotViewConfig.h"

namespace zumo {

namespace {
constexpr std::array delayNames{
    "Spin", "Spin Stop", "Delay B/w Reels", "Spin (ForceStop)", "Spin Stop (ForceStop)", "Delay B/w Reels(ForceStop)"};
// Stops the build when a delay is added without a name.
static_assert(delayNames.size() == SPIN_DELAYS.size());
} // namespace

void SpinSpeedDebugTool::init() { viewPort->contents().stage()->addObserver(this); }

void SpinSpeedDebugTool::cleanUp() {
    if (auto* stage = viewPort->contents().stage()) stage->removeObserver(this);
    SlotsActor::cleanUp();
}

void SpinSpeedDebugTool::entered(Object& view) {
    if (dynamic_cast<LobbyScreen*>(&view)) build();
}

void SpinSpeedDebugTool::build() {
    const double scale = SlotViewConfig::board().y / 768;
    _panel = viewPort->flashDisplaysContainer->add<vec::Sprite>();
    _panel->setScale(scale);
    auto fields = _panel->add<vec::Sprite>();
    fields->setVisible(false);
    for (std::size_t i = 0; i < delayNames.size(); ++i) {
        // Columns are 150 apart. For the third, the field spans 350 to 450 and the label 300 to
        // 500, so both are centred on 400.
        const double left = 150 * static_cast<double>(i);
        _fields.push_back(debug::addInput(*fields, {50 + left, 600, 100, 25}, 24, Align::center));
        debug::addLabel(*fields, {left, 570, 200, 25}, 12, delayNames[i], Align::center);
    }
    auto toggle = debug::addButton(*_panel, {30, 550, 60, 20}, "Toggle", this,
                                   [fields] { fields->setVisible(!fields->visible()); });
    toggle->setAlpha(0.5);
}

void SpinSpeedDebugTool::left(Object& view) {
    if (!dynamic_cast<LobbyScreen*>(&view)) return;
    for (std::size_t i = 0; i < _fields.size(); ++i) {
        auto& typed = _fields[i]->text();
        // Text that is no number becomes -1 and so counts as not given, while 0 is a valid delay.
        const double seconds = number(Value(typed), -1);
        SPIN_DELAYS[i] = typed.empty() || seconds < 0 ? std::nullopt : std::optional(seconds);
    }
    _fields.clear();
    // _panel is emptied before the cleanup, and nothing happens if there was none.
    if (auto panel = std::exchange(_panel, nullptr)) panel->cleanUp();
}

} // namespace zumo
