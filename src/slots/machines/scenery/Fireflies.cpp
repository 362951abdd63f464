/*
 * Dresses one machine in three effects: sparkles on winning symbols, particles that drift round
 * the board, and a black curtain that drops when the bonus game is entered or left. The two
 * mediators turn room events into calls on their views, while the reel view hangs its sparkles on
 * its own win display. A particle system on show must be both in the display tree and on the
 * clock, so taking one off undoes both.
 */
#include "slots/machines/scenery/Fireflies.h"

#include "runtime/motion/Tween.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/scenery/Sounds.h"
#include "slots/shell/Layout.h"
#include "slots/toolkit/PS_AssetInstances.h"

namespace zumo {

namespace {
// The effect also serves as a key in the reel's map of sets. A view owns no text, so it has to
// point at something that outlives the reel, as these literals do.
struct Royal {
    std::string_view effect;
    std::array<std::string_view, 2> symbols; ///< on the reels, and in free spins
    std::vector<Point> places;
};
const Royal royals[] = {
    {"symbol_kings_sparkle",
     {"369", "382"},
     {{.17, .24}, {.16, .44}, {.21, .78}, {.49, .16}, {.82, .78}, {.83, .42}, {.83, .23}}},
    {"symbol_queens_sparkle", {"368", "381"}, {{.25, .62}, {.72, .64}, {.74, .3}, {.27, .22}}},
};

double artScale() { return SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE); }
} // namespace

std::vector<Ref<Sprite>> Ext_FF_23_RoomModel::createComponents() const {
    auto components = RoomModel::createComponents();
    components.insert(components.begin() + 1, make<Ext_FF_23_EnvEffectsContainer>()); // behind the machine
    components.push_back(make<Ext_FF_23_Curtain>());
    return components;
}

void Ext_FF_23_MachineModel::arrangeReel(ReelVO& reel) const {
    Ext_Room_WH_20_MachineModel::arrangeReel(reel);
    reel.viewClass = &classOf<Ext_FF_23_ReelView>();
}

void Ext_FF_23_ReelView::showWin(const WinLineVO& win, Color color, double thickness, bool moving) {
    ReelView::showWin(win, color, thickness, moving);
    if (!moving) return;
    for (int row : win.rowsOn(vo().id)) {
        if (row < 0 || row >= vo().rows) continue;
        auto& id = vo().shownIn(row).shown().id;
        auto royal = std::ranges::find_if(royals, [&](auto& one) { return std::ranges::count(one.symbols, id) > 0; });
        if (royal == std::end(royals)) continue;
        // If two rows of one win hold a royal on this reel, the later row takes the sparkles over.
        stopSparkles(); // one of them on each reel
        auto& set = _sets[royal->effect];
        if (set.empty())
            for (auto& place : royal->places) set.push_back({art()->sparkles(std::string(royal->effect)), place});
        // The pointer stays good when another effect is added later, since a std::map does not
        // move its elements.
        _active = &set;
        for (auto& [sparks, place] : set) {
            sparks->setScale(artScale());
            // Rows count from 0: the place {.17, .24} in row 2 lies 0.17 symbol widths from the
            // left and 2.24 symbol heights down.
            sparks->setPosition(place.x * vo().symbolWidth, (row + place.y) * vo().symbolHeight);
            winLayer().addChild(sparks);
            art()->clock->add(sparks.get());
            sparks->start();
        }
    }
}

void Ext_FF_23_ReelView::stopWins() {
    stopSparkles();
    ReelView::stopWins();
}

void Ext_FF_23_ReelView::stopSparkles() {
    if (!_active) return;
    for (auto& [sparks, place] : *std::exchange(_active, nullptr)) {
        sparks->stop(true);
        art()->clock->remove(sparks.get());
        sparks->removeFromParent();
    }
}

// The number of systems already held picks the spot. With none the angle is -90 degrees, which
// gives (0.5, 0.05) of the board; then come (0.95, 0.5), (0.5, 0.95) and (0.05, 0.5). A fifth
// would land on the first again.
void Ext_FF_23_EnvEffectsContainer::addParticles(Place place, Ref<PDParticleSystem_2> drifting) {
    drifting->setScale(artScale());
    // From the middle of the upper edge round to the left one.
    const double angle = std::numbers::pi / 2 * (static_cast<double>(_particles[place].size()) - 1);
    const auto size = SlotViewConfig::board();
    drifting->setPosition(size.x * (0.5 + 0.45 * std::cos(angle)), size.y * (0.5 + 0.45 * std::sin(angle)));
    _particles[place].push_back(std::move(drifting));
}

void Ext_FF_23_EnvEffectsContainer::show(Place place, Clock& clock) {
    for (auto& drifting : _particles[place == base ? bonus : base]) {
        drifting->stop(true);
        clock.remove(drifting.get());
        drifting->removeFromParent();
    }
    for (auto& drifting : _particles[place]) {
        // Leaving the bonus game is heard through two events, so the same place can be shown
        // twice. What is already up drifts on and is not added again.
        if (drifting->parent()) continue;
        addChild(drifting);
        clock.add(drifting.get());
        drifting->start();
    }
}

void Ext_FF_23_EnvEffectsContaineMediator::onRegister() {
    view().setTouchable(false);
    for (auto [place, effect] : {std::pair(Ext_FF_23_EnvEffectsContainer::base, "ff_env_base"),
                                 std::pair(Ext_FF_23_EnvEffectsContainer::bonus, "ff_env_bonus")})
        for (auto* edge : {"_h", "_v", "_h", "_v"})
            view().addParticles(place, particles->create(std::string(effect) + edge, "firefly"));
    onLeftBonusGame();
    listen(SceneryEvent::ENTERED_BONUS_GAME, &Ext_FF_23_EnvEffectsContaineMediator::onEnteredBonusGame);
    listen(SceneryEvent::LEFT_BONUS_GAME, &Ext_FF_23_EnvEffectsContaineMediator::onLeftBonusGame);
    listen(BonusGameCloseEvent::CLOSE, &Ext_FF_23_EnvEffectsContaineMediator::onLeftBonusGame);
}

void Ext_FF_23_Curtain::init(Sprite& layer) {
    const auto size = SlotViewConfig::screen();
    _all = layer.add<Sprite>();
    _all->setPosition(size.x, size.y);
    _all->setTouchable(false);
    _all->setVisible(false);
    _cloth = _all->add<Quad>(size.width, 1.6 * size.height, 0x000000);
}

void Ext_FF_23_Curtain::cleanUp() {
    // _all hangs in a layer that was handed in, not below this view, so it has to be cleaned up by
    // itself.
    if (auto all = std::exchange(_all, nullptr)) all->cleanUp();
    VistrelSprite::cleanUp();
}

void Ext_FF_23_Curtain::quench(Clock& clock) {
    auto sparks = std::exchange(_sparks, nullptr);
    if (!sparks) return;
    // The falling motion writes to _sparks at its steps, and that is null by now, so it must stop
    // here. fall() sets both together, hence no test of _falling.
    _falling->stop();
    sparks->stop(true);
    clock.remove(sparks.get());
    sparks->removeFromParent();
}

void Ext_FF_23_Curtain::fall(Ref<PDParticleSystem_2> sparks, Clock& clock) {
    // If the fade of lift() ran on, its end would hide the new curtain and quench the new sparks.
    stopMotionsOf(_all.get()); // it may still be rising
    quench(clock);
    _all->setVisible(true);
    _all->setAlpha(1);
    _sparks = std::move(sparks);
    _sparks->setScale(artScale());
    _sparks->setX(SlotViewConfig::screen().width / 2);
    _all->addChild(_sparks);
    clock.add(_sparks.get());
    _sparks->start();
    // The hem runs from 0 to the cloth's height. With a cloth 1600 high and the hem at 400, the
    // cloth sits at -1200. The emitter is placed inside the scaled system, so at scale 2 it needs
    // 200 to be level with the hem.
    const double height = _cloth->height();
    _falling = animate(clock, this, 2, ease::linear).number(0, height, [this, height](double hem) {
        _cloth->setY(hem - height);
        _sparks->setEmitterY(hem / _sparks->scale());
    });
}

void Ext_FF_23_Curtain::lift(Clock& clock) {
    if (!_all->visible()) return;
    // A curtain that is still falling falls on while it fades; quench() ends motion and sparks
    // once nothing of them can be seen.
    animate(clock, this, _all, 1.5, ease::linear).alpha(0).onEnd([this, &clock] {
        _all->setVisible(false);
        quench(clock);
    });
}

void Ext_FF_23_CurtainMediator::onRegister() {
    view().init(*viewPort->animationsContainer);
    listen(SceneryEvent::ENTERED_BONUS_GAME, &Ext_FF_23_CurtainMediator::onEnteredBonusGame);
    listen(SceneryEvent::LEFT_BONUS_GAME, &Ext_FF_23_CurtainMediator::onLeftBonusGame);
    // The machines have changed places; or there is nothing to hide any more.
    listen(RoomBackgroundEvent::CHANGE, &Ext_FF_23_CurtainMediator::onLift);
    listen(BonusGameCloseEvent::CLOSE, &Ext_FF_23_CurtainMediator::onLift);
}

void Ext_FF_23_CurtainMediator::fall(const char* sparks) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::BALL_CURTAIN, SoundOptions{.key = "bonus_transition"});
    view().fall(particles->create(sparks, "firefly"), *clock);
}

void installFireflies(SlotRoomExtendedVersions& machines) {
    machines.add("ext_ff_23", sceneryMachine()
                                  .highRoller()
                                  .roomModel<Ext_FF_23_RoomModel>()
                                  .machineModel<Ext_FF_23_MachineModel>()
                                  .mediator<Ext_FF_23_EnvEffectsContainer, Ext_FF_23_EnvEffectsContaineMediator>()
                                  .mediator<Ext_FF_23_Curtain, Ext_FF_23_CurtainMediator>());
}

} // namespace zumo
