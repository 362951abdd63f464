/*
 * Fills one lobby with a row of tiles and limits pictures and visibility to those near the screen.
 * On registering, the mediator builds the tiles from the settings and hands their container to a
 * RowSwipe, which moves it and answers with BEGAN and RESTED. Pictures are asked for or let go on
 * registering and whenever the row rests; visibility is settled on each frame. The container comes
 * from postConstruct, so tiles can be added only after it, and they must be there before the swipe
 * is told their count.
 */
#include "slots/lobby/LobbyView.h"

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
        // Each part is rounded down before the sum, so tiles stand at whole units: a tile of 200.9
        // and a gap of 15.5 give a step of 215, not 216.
        return {std::floor(row[0]), std::floor(row[1]), std::floor(row[1]) + std::floor(row[2])};
    }
};

constexpr double dragFactor = 1.5; ///< the row is a little quicker than the finger

/// How far the row glides for each unit a millisecond of speed.
double throwFactor() {
    auto row = SlotViewConfig::row(G::LOBBY_ROOMCONTAINAR_SWIPE_VAL);
    // Without a fourth entry the factor is 0: speed adds nothing, and the row only goes back
    // within its ends.
    return row.size() < 4 ? 0 : row[3] / 5;
}
} // namespace

const LobbyKinds::Kind* LobbyKinds::of(const Value& lobby) const {
    auto kind = kinds.find(static_cast<LobbyType>(whole(lobby["lobby_type_id"])));
    return kind == kinds.end() ? nullptr : &kind->second;
}

void LobbyView::postConstruct() {
    // Where the row can be taken hold of beside its machines.
    auto areas = SlotViewConfig::row(G::LOBBY_ROOM_SWIPE_AREA);
    for (; areas.size() >= 4; areas = areas.subspan(4)) {
        auto ground = add<Quad>(areas[2], areas[3]);
        ground->setPosition(areas[0], areas[1]);
        ground->setAlpha(0);
    }
    roomsContainer = add<VistrelSprite>();
}

void LobbyView::addRoom(const Ref<LobbyRoomView>& room) {
    auto layout = RowLayout::read();
    // The count is read before the tile joins the list, so the first stands at the margin and the
    // third two steps further.
    room->setX(layout.margin + rooms.size() * layout.step);
    rooms.push_back(room);
    roomsContainer->addChild(room);
}

void LobbyMediator::onRegister() {
    build();
    listenToView(LobbyView::ALIGNED, &LobbyMediator::onAligned);
    auto layout = RowLayout::read();
    _swipe = make<RowSwipe>(view(), view().roomsContainer, *clock,
                            RowSwipe::Measures{.margin = layout.margin,
                                               .tile = layout.tile,
                                               .step = layout.step,
                                               .dragFactor = dragFactor,
                                               .throwFactor = throwFactor()});
    _swipe->setCount(view().rooms.size());
    listeners().listen(*_swipe, RowSwipe::BEGAN, &LobbyMediator::onSwipe);
    listeners().listen(*_swipe, RowSwipe::RESTED, &LobbyMediator::onRest);
    listeners().listen(view(), DisplayObject::ENTER_FRAME, &LobbyMediator::onFrame);
    loadRoomIcons();
}

void LobbyMediator::build() {
    int level = player->level();
    auto* kind = kinds->of(view().lobby);
    for (auto& room : lobbies->roomsOf(view().lobby)) {
        auto unlockLevel = whole(room["unlock_level"]);
        // An unlock level of 0 or less locks the tile for everyone, as the -1 of tournaments does.
        // A player of level 10 gets a machine of 10 but not one of 11.
        bool locked = unlockLevel <= 0 || unlockLevel > level;
        auto tile = kind ? kind->tile(room, locked) : make<LobbyRoomView>(room, locked);
        tile->ribbon = text(view().lobby["ribbon"]);
        tile->init(*config, *clock);
        view().addRoom(tile);
    }
    if (kind && kind->bar) view().addChild(cast<VistrelSprite>((*kind->bar)->create()));
}

void LobbyMediator::onAligned() {
    auto& rooms = view().rooms;
    auto chosen = std::ranges::find_if(rooms, [&](auto& tile) { return text(tile->room["id"]) == view().chosen; });
    _swipe->reset(chosen == rooms.end() ? 0 : static_cast<std::size_t>(chosen - rooms.begin()));
}

void LobbyMediator::onSwipe() {
    for (auto& room : view().rooms) room->forgetPress();
    // A new drag may begin while the row still glides; only the first is announced.
    if (!std::exchange(_swiping, true)) dispatch<LobbySwipeEvent>(LobbySwipeEvent::LOBBY_SWIPE, true);
}

void LobbyMediator::onRest() {
    loadRoomIcons();
    // RESTED also follows a reset() with no swipe before it, and then no end of a swipe is sent.
    if (std::exchange(_swiping, false)) dispatch<LobbySwipeEvent>(LobbySwipeEvent::LOBBY_SWIPE, false);
}

void LobbyMediator::loadRoomIcons() {
    auto band = SlotViewConfig::row(G::LOBBY_ICON_THRESHOLD_POS);
    if (band.size() < 4) return;
    for (auto& room : view().rooms) {
        double x = view().roomsContainer->x() + room->x();
        // The tile's left edge is measured in the view, against the outer entries of the band:
        // with -300 and 1200, a tile at 1250 is let go.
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
