#include "slots/lobby/LobbyView.h"

#include "runtime/motion/Tween.h"
#include "slots/lobby/Layout.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;

/// The row's measures: the space before the first tile, a tile, and from one tile to the next.
struct RowLayout {
    double margin, tile, step;
    static RowLayout read() {
        auto row = SlotViewConfig::row(G::LOBBY_ROOMCONTAINAR_VAL);
        if (row.size() < 3) throw std::logic_error("the layout has no row for the machines");
        return {std::floor(row[0]), std::floor(row[1]), std::floor(row[1]) + std::floor(row[2])};
    }
};

constexpr double dragFactor = 1.5; ///< the row is a little quicker than the finger
constexpr int farthestGlide = 3;   ///< tiles

/// How far the row glides for each unit a millisecond of speed.
double throwFactor() {
    auto row = SlotViewConfig::row(G::LOBBY_ROOMCONTAINAR_SWIPE_VAL);
    return row.size() < 4 ? 0 : row[3] / 5;
}
} // namespace

void LobbyView::postConstruct() {
    // Where the row can be taken hold of beside its machines.
    auto areas = SlotViewConfig::row(G::LOBBY_ROOM_SWIPE_AREA);
    for (; areas.size() >= 4; areas = areas.subspan(4)) {
        auto ground = add<Quad>(areas[2], areas[3]);
        ground->setPosition(areas[0], areas[1]);
        ground->setAlpha(0);
    }
    roomsContainer = add<VistrelSprite>();
    pan = make<PanGesture>(this);
    pan->direction = Gesture::Direction::horizontal;
}

void LobbyView::addRoom(const Ref<LobbyRoomView>& room) {
    auto layout = RowLayout::read();
    room->setX(layout.margin + rooms.size() * layout.step);
    rooms.push_back(room);
    roomsContainer->addChild(room);
}

void LobbyView::align() {
    roomsContainer->setX(0);
    dispatchNativeEvent(ALIGNED);
}

void LobbyMediator::onRegister() {
    build();
    listenToView(LobbyView::ALIGNED, &LobbyMediator::onAligned);
    listeners().listen(*view().pan, Gesture::STATE, &LobbyMediator::onPan);
    listeners().listen(view(), DisplayObject::ENTER_FRAME, &LobbyMediator::onFrame);
    loadRoomIcons();
}

void LobbyMediator::build() {
    int level = player->level();
    for (auto& room : lobbies->roomsOf(view().lobby)) {
        auto unlockLevel = whole(room["unlock_level"]);
        auto tile = make<LobbyRoomView>(room, unlockLevel <= 0 || unlockLevel > level);
        view().addRoom(tile);
        tile->init(*config, *clock);
    }
}

LobbyMediator::Bounds LobbyMediator::bounds() const {
    auto layout = RowLayout::read();
    double screen = SlotViewConfig::point(G::DEVICE_RESOLUTION).x;
    double row = view().rooms.empty() ? 0 : view().rooms.back()->x() + layout.tile - layout.margin;
    double restLeft = screen - row - 2 * layout.margin;
    double beyond = screen - layout.margin - 2 * layout.step;
    return {restLeft, 0, std::min(restLeft, 0.0) - beyond, beyond};
}

void LobbyMediator::onPan(Event&) {
    switch (view().pan->state()) {
    case Gesture::State::began:
        stopGlide();
        for (auto& room : view().rooms) room->forgetPress();
        if (!std::exchange(_swiping, true)) dispatch<LobbySwipeEvent>(LobbySwipeEvent::LOBBY_SWIPE, true);
        [[fallthrough]];
    case Gesture::State::changed: return drag();
    case Gesture::State::ended: return glide();
    default: return; // a tap, or ready for the next
    }
}

void LobbyMediator::drag() {
    double moved = view().pan->offset().x * dragFactor;
    auto allowed = bounds();
    auto& row = *view().roomsContainer;
    row.setX(std::clamp(row.x() + moved, allowed.dragLeft, allowed.dragRight));
}

void LobbyMediator::glide() {
    double farthest = farthestGlide * RowLayout::read().step;
    double thrown = std::clamp(view().pan->velocity().x * dragFactor * throwFactor(), -farthest, farthest);

    auto allowed = bounds();
    double target = std::ceil(view().roomsContainer->x() + thrown);
    // A row that is shorter than the screen rests at either side of it.
    if (target < allowed.restLeft)
        target = allowed.restLeft;
    else if (target > allowed.restRight)
        target = allowed.restRight;
    _glide = animate(*clock, this, view().roomsContainer, 0.5, ease::cubicOut).x(target).onEnd(&LobbyMediator::rest);
}

void LobbyMediator::stopGlide() {
    if (auto running = std::exchange(_glide, nullptr)) running->stop();
}

void LobbyMediator::onAligned() {
    stopGlide();
    rest();
}

void LobbyMediator::rest() {
    loadRoomIcons();
    if (std::exchange(_swiping, false)) dispatch<LobbySwipeEvent>(LobbySwipeEvent::LOBBY_SWIPE, false);
}

void LobbyMediator::loadRoomIcons() {
    auto band = SlotViewConfig::row(G::LOBBY_ICON_THRESHOLD_POS);
    if (band.size() < 4) return;
    for (auto& room : view().rooms) {
        double x = view().roomsContainer->x() + room->x();
        bool near = x >= band[0] && x <= band[3];
        if (near && room->canInitIconLoading()) room->dispatchNativeEvent(SlotGameEvent::LOAD_REMOTE_RESOURCE);
        if (!near && !room->canInitIconLoading()) room->unloadIcon();
    }
}

void LobbyMediator::onFrame() {
    auto band = SlotViewConfig::row(G::LOBBY_ICON_THRESHOLD_POS);
    if (band.size() < 4) return;
    for (auto& room : view().rooms) {
        double x = view().roomsContainer->x() + room->x();
        bool near = x >= band[0] && x <= band[3];
        if (room->visible() != near) room->setVisible(near);
    }
}

} // namespace zumo
