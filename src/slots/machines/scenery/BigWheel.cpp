/*
 * Puts a whole slot room inside a sprite that can sink and uncover a big wheel, and gives the
 * machine long reels and a shade behind its wins. The room model hands the usual components to the
 * pier, whose mediator supplies the pictures and then moves room and wheel when the bonus game
 * begins or ends. On the reels, playWinLine and stopWins share the shade, which also serves as the
 * owner of the delayed highlights. The machine's mediator adds a sound for each bonus symbol that
 * lands.
 */
#include "slots/machines/scenery/BigWheel.h"

#include "runtime/motion/Tween.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/scenery/Layout.h"
#include "slots/shell/Backdrop.h"
#include "slots/shell/Layout.h"

namespace zumo {

namespace Room = SlotViewConfigRoomKeys;

// The pier becomes the only component and holds the usual ones, so that the room can be moved as
// one piece.
std::vector<Ref<Sprite>> Ext_WOF_26_RoomModel::createComponents() const {
    return {make<Ext_WOF_26_Pier>(RoomModel::createComponents())};
}

ActionList Ext_WOF_26_RoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return RoomModel::getBonusActionList(bonus).replace<ActionTriggerBonus, Ext_WOF_26_ActionTriggerBonus>();
}

const Class* Ext_WOF_26_MachineModel::viewClass() const { return &classOf<Ext_WOF_26_SlotMachineView>(); }

void Ext_WOF_26_MachineModel::arrangeReel(ReelVO& reel) const {
    Ext_Room_WH_20_MachineModel::arrangeReel(reel);
    // Four screens of symbols for each reel: 3 rows make 12 views.
    reel.symbolViews = 4 * reel.rows;
}

MachineSpinVO Ext_WOF_26_MachineModel::getSpinVO() const {
    auto spin = Ext_Room_WH_20_MachineModel::getSpinVO();
    for (auto& reel : spin.reels) {
        // rowsBeforeStop is set for the normal stop only; a forced one keeps what the base gave
        // it.
        reel.normal.spin = 0.07, reel.normal.stop = 0.09, reel.normal.rowsBeforeStop = 10;
        reel.forced.spin = 0.05, reel.forced.stop = 0.04;
    }
    return spin;
}

void Ext_WOF_26_SlotMachineView::playWinLine(const WinLineVO& win) {
    stopWins();
    // The shade is built with the first win, and again if it is no longer a child of this view.
    if (!_shade || _shade->parent() != this) {
        auto& reels = vo().reels;
        // The centre of the column after the last, less half a symbol, is that column's left edge;
        // taking off the gap gives the right edge of the last reel. With five symbols 100 wide,
        // gaps of 10 and the first centre at 50, that is 600 - 50 - 10 = 540.
        const double width = vo().centerOf(static_cast<int>(reels.size()), 0).x - reels[0]->symbolWidth / 2;
        _shade = make<Quad>(width - vo().distanceBetweenReels, reels[0]->rows * reels[0]->symbolHeight, 0x000000);
        _shade->setAlpha(0.5);
        _shade->setTouchable(false);
        addChildAt(_shade, children().size() - 1); // below the wins
    }
    _shade->setVisible(true);
    for (std::size_t i = 0; i < reels().size(); ++i) {
        // For a bonus win, reel 0 follows after 0 seconds and reel 2 after 1. The Ref keeps the
        // win alive until then, and booking the calls under the shade lets stopWins cancel them.
        const auto show = [this, i, win = Ref<const WinLineVO>(&win)] { reels()[i]->showWin(*win, 0, 0, true); };
        // The way to the wheel is counted out, reel by reel.
        if (win.triggersBonus())
            clock().after(0.5 * static_cast<double>(i), _shade.get(), show);
        else
            show();
    }
}

void Ext_WOF_26_SlotMachineView::showAllWins(const std::vector<Ref<WinLineVO>>& wins) {
    // Works on a copy, as the caller's list is const. Line wins are left out and the base shows
    // the rest.
    auto ways = wins;
    std::erase_if(ways, [](auto& win) { return win->mode == WinMode::line; });
    SlotMainMachineView::showAllWins(ways);
}

void Ext_WOF_26_SlotMachineView::stopWins() {
    // There is no shade before the first win. Cancelling matters as much as hiding: a highlight
    // still waiting would otherwise light up after the wins were stopped.
    if (_shade) {
        _shade->setVisible(false);
        clock().cancel(_shade.get());
    }
    SlotMainMachineView::stopWins();
}

void Ext_WOF_26_SlotMachineMediator::onRegister() {
    SlotMainMachineMediator::onRegister();
    listenToView(SlotMachineView::REEL_STOPPED, &Ext_WOF_26_SlotMachineMediator::onReelLanded);
}

void Ext_WOF_26_SlotMachineMediator::onReelLanded(ReelEvent& event) {
    auto& reel = *view().vo().reels[event.reel];
    // Reel 0 plays S_737 under the key Scatter01, reel 2 plays S_739 under Scatter03.
    for (int row = 0; row < reel.rows; ++row)
        if (reel.shownIn(row).shown().type == "BONUS")
            playSound(fmt::format("S_{}", 737 + event.reel), fmt::format("Scatter0{}", event.reel + 1));
}

// Needs a parent, whose position it reads: a parent at y = 40 gives a _top of -40, which is the
// screen's upper edge in these coordinates. It is meant to run once, since the components are
// moved out of _components into the room's sprite.
void Ext_WOF_26_Pier::init(const Ref<Texture>& backdrop, const Ref<Texture>& stand,
                           const std::vector<Ref<Texture>>& wheel) {
    // The wheel's game has the whole screen, on which the room need not begin at the top.
    _top = -parent()->y();
    _backdrop = add<Sprite>();
    _backdrop->setY(_top);
    if (backdrop) _backdrop->add<Backdrop>(backdrop);
    _wheel = add<Sprite>();
    auto place = SlotViewConfig::row(Room::WOF_BONUS_WHEEL_SPIN_POS);
    auto addPart = [&](const Ref<Texture>& texture, double pivotY) {
        if (!texture) return;
        auto image = _wheel->add<Image>(texture);
        // All parts share one point, the wheel's hub. A pivot of 0.5 centres a part on it, while 0
        // hangs the stand below it.
        image->setPivot(texture->width() / 2, texture->height() * pivotY);
        image->setPosition(place[6], place[7]);
    };
    addPart(stand, 0); // from the middle down
    for (auto& part : wheel) addPart(part, 0.5);
    _wheel->setY(_top + SlotViewConfig::value(Room::WOF_WHEEL_BASE_GAME_POS));
    _room = add<Sprite>();
    for (auto& component : std::exchange(_components, {})) _room->addChild(component);
    // Its backdrop goes on beyond the screen, and nobody is to see that when it sinks.
    const auto screen = SlotViewConfig::screen();
    _room->setClipRect(Rectangle{screen.x, screen.y + _top, screen.width, screen.height});
    _backdrop->setVisible(false); // nothing is seen of it
    _wheel->setVisible(false);
}

void Ext_WOF_26_Pier::showWheel(bool on, Clock& clock) {
    // Both are made visible for either direction, so that they are seen while they move. They are
    // hidden again only when the room is back in its place.
    _backdrop->setVisible(true);
    _wheel->setVisible(true);
    animate(clock, this, _wheel, 2, ease::quadInOut)
        .y(_top + (on ? 0 : SlotViewConfig::value(Room::WOF_WHEEL_BASE_GAME_POS)));
    animate(clock, this, _room, 2, ease::quadInOut)
        .y(on ? SlotViewConfig::value(Room::WOF_MACHINE_BONUS_GAME_POS) : 0)
        .onEnd([this, on] {
            _backdrop->setVisible(on);
            _wheel->setVisible(on);
        });
}

void Ext_WOF_26_PierMediator::onRegister() {
    auto picture = [this](std::string_view param) {
        auto pictures = room->pictures(param);
        return pictures.empty() ? nullptr : pictures[0];
    };
    // The pier is built before the events are heard, because showWheel uses the sprites that init
    // creates. A picture that is missing arrives as null, and init leaves it out.
    view().init(picture("BG_Static"), picture("Wheel_Bg"), {picture("wheel"), picture("wheel_top")});
    listen(SceneryEvent::ENTERED_BONUS_GAME, &Ext_WOF_26_PierMediator::onEnteredBonusGame);
    listen(SceneryEvent::LEFT_BONUS_GAME, &Ext_WOF_26_PierMediator::onLeftBonusGame);
    // Two events lead back to the room, so showWheel(false) may be called when the wheel is
    // already leaving or gone.
    listen(BonusGameCloseEvent::CLOSE, &Ext_WOF_26_PierMediator::onLeftBonusGame);
}

void installBigWheel(SlotRoomExtendedVersions& machines) {
    machines.add("ext_wof_26", sceneryMachine()
                                   .roomModel<Ext_WOF_26_RoomModel>()
                                   .music({.volume = 0.72, .quiet = 0.2, .idleSeconds = 20, .reelsAreHeard = true})
                                   .machineModel<Ext_WOF_26_MachineModel>()
                                   .mediator<Ext_WOF_26_SlotMachineView, Ext_WOF_26_SlotMachineMediator>()
                                   .mediator<Ext_WOF_26_Pier, Ext_WOF_26_PierMediator>());
}

} // namespace zumo
