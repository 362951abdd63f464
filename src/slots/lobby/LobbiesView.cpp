/*
 * Builds the lobby screen and decides which row of machines is visible on it. On INIT the mediator
 * lays down background, lobbies, tabs and connect button in that order, then returns to what the
 * player saw last. Lobbies are switched by visibility and not rebuilt: select() changes the lobby,
 * showRooms() puts the rooms of one entry in its place, and closeRooms() goes back. These three
 * keep the shared LastLobby up to date, which outlives the screen and so leads the next INIT to
 * the same place.
 */
#include "slots/lobby/LobbiesView.h"

#include "slots/core/Plaque.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/lobby/FriendsLadder.h"
#include "slots/lobby/LastLobby.h"
#include "slots/lobby/Layout.h"
#include "slots/settings/OptionsEvent.h"
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;
LastLobby& last = LastLobby::get();

/// The friends ladder leaves room while it is hidden: how far others come down into it.
constexpr std::size_t machines = 5, tabs = 6;
// Gives 0 where the friends cannot be hidden or the row is too short. Otherwise, by the usual
// numbers, machines come down by 116 and tabs by 40.
double roomOfLadder(std::size_t forWhat) {
    auto row = SlotViewConfig::row(G::LOBBY_BOTTOM_UI_HIDE_HEIGHT);
    return SlotViewConfig::enabled(G::FLAG_HUD_FRIENDSLADDER_HIEDABLE) && row.size() > forWhat ? row[forWhat] : 0;
}
} // namespace

void LobbiesView::cleanUp() {
    lobbies.clear();
    addons = nullptr;
    LobbyScreen::cleanUp();
}

void LobbiesMediator::onInit() {
    view().lobbies.clear();
    view().removeChildren();
    addBackground();
    addLobbies();
    addTabs(); // these and the button lie above the rows, which take all touches on their way
    addConnectButton();
    gameUI->initHUD();
    showLastLobby(); // tells the top bar whether free plays are good there
    // Above the top bar, which it darkens as well.
    if (_friends) _friends->cleanUp();
    // It hangs in the HUD's container and not in this view, so clearing the view does not take it
    // along. That is why it is cleaned up by hand before a new one is made, and again in
    // onRemove().
    _friends = gameUI->viewPort().hudContainer->add<FriendsDrawer>();
    gameUI->removeLobbyLoadingScreen();
    listen(LobbyScreenEvent::CHANGE_LOBBY, &LobbiesMediator::onChangeLobby);
    listen(LobbyScreenEvent::SHOW_TOURNAMENT_ROOM_LOBBY, &LobbiesMediator::onShowRooms);
    listen(LobbyScreenEvent::BACK_TO_TOURNAMENT_MODE_LOBBY, &LobbiesMediator::closeRooms);
}

void LobbiesMediator::addBackground() {
    auto model = config->animationsPool->getAnimationModel(text(config->getRecord("lobby_assets_data")["lobby_bg"]));
    // Without a background picture the logo is left out too.
    if (!model || model->textures.empty()) return;
    auto image = view().add<Image>(model->textures[0]);
    const auto screen = SlotViewConfig::screen();
    image->setPosition(screen.x, screen.y);
    image->setWidth(screen.width);
    image->setHeight(screen.height);
    image->setTouchable(false);

    if (auto logo = config->getAnimation("slotsZumoLogo")) {
        auto place = SlotViewConfig::point(G::LOGO_AND_FB_POS);
        auto bottom = SlotViewConfig::point(G::LOBBY_BOTTOM_UI_POS);
        // The logo's offsets count double: from a place at 640 with room of 116 and an offset of
        // -37, y becomes 640 + 116 - 74 = 682.
        logo->setPosition(bottom.x + 2 * place.x, bottom.y + roomOfLadder(machines) + 2 * place.y);
        logo->setTouchable(false);
        view().addChild(logo);
    }
}

void LobbiesMediator::addConnectButton() {
    auto button = player->mayConnect() ? config->getAnimation("fbloginBtn") : nullptr;
    auto places = SlotViewConfig::row(G::LOGO_AND_FB_POS);
    if (!button || places.size() < 4) return;
    auto bottom = SlotViewConfig::point(G::LOBBY_BOTTOM_UI_POS);
    button->setPosition(bottom.x + 2 * places[2], bottom.y + roomOfLadder(machines) + 2 * places[3]);
    button->addListener(Button::TRIGGERED, this, [this](Event&) {
        auto question = make<PlaqueParamVO>("switch_user");
        question->closed = {this, &LobbiesMediator::onConnect};
        dispatch<PlaqueEvent>(PlaqueEvent::SHOW, question, true);
    });
    view().addChild(button);
}

void LobbiesMediator::onConnect(const std::string& button) {
    // Any other answer leaves the player as he is.
    if (button == "btn_1") dispatch<OptionsEvent>(OptionsEvent::SWITCH, Value::record({{"fbAutoConnect", true}}));
}

void LobbiesMediator::addLobbies() {
    for (auto& lobby : lobbies->getLobbiesData()) addLobby(lobby);
}

// Adds a hidden row; the caller decides when it is seen. The returned reference stays good because
// the view's list holds a Ref to the row.
LobbyView& LobbiesMediator::addLobby(const Value& lobby) {
    auto row = make<LobbyView>(lobby);
    row->setY(roomOfLadder(machines));
    row->setVisible(false);
    view().lobbies.push_back(row);
    // Below the tabs, which take their touches first.
    view().addChildAt(row, view().addons ? static_cast<std::size_t>(view().indexOf(view().addons.get()))
                                         : view().children().size());
    return *row;
}

void LobbiesMediator::addTabs() {
    view().addons = view().add<AddonsView>();
    view().addons->setY(SlotViewConfig::value(G::LOBBY_ADDONS) + roomOfLadder(tabs));
    // Rows that showRooms() adds later are not in this list and get no tab. A lobby whose button
    // art is missing has no tab either, but keeps its row.
    for (auto& row : view().lobbies) {
        auto button = config->getAnimation(text(row->lobby["button_key"]));
        if (!button) continue;
        auto sparks = particles->create("lobby_button_particle_Vertical", "lobby_button_particle_star");
        auto star = make<LobbyBtnStar>(sparks, *clock, button->width(), button->height());
        auto kind = row->lobby["lobby_type_id"];
        // The kind is captured by value, and the tap goes out as an event, so it takes the same
        // way through onChangeLobby() as a change asked for elsewhere.
        button->addListener(Button::TRIGGERED, this, [this, kind](Event&) {
            dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
            dispatch<LobbyScreenEvent>(LobbyScreenEvent::CHANGE_LOBBY, kind);
        });
        view().addons->addTab(make<AddonsClassicView>(button, star, kind));
    }
}

void LobbiesMediator::showLastLobby() {
    if (view().lobbies.empty()) return;
    // The settings may no longer have the lobby of last time.
    auto* known = lobbyOf(last.kind);
    // Copied first, since select() calls closeRooms(), which empties last.entry.
    const auto entry = last.entry;
    select(known ? *known : *view().lobbies[0]);
    if (known && present(entry)) showRooms(entry);
    // Lines up whichever row ended up visible, be it the lobby or its rooms, with the machine
    // visited last.
    for (auto& lobby : view().lobbies)
        if (lobby->visible()) lobby->align(last.machine);
}

LobbyView* LobbiesMediator::lobbyOf(const Value& kind) const {
    for (auto& lobby : view().lobbies)
        if (looselyEqual(lobby->lobby["lobby_type_id"], kind)) return lobby.get();
    return nullptr;
}

// The row for an entry is made at its first visit and found again by its kind afterwards.
// last.kind is left alone, as closeRooms() needs it to find the way back.
void LobbiesMediator::showRooms(const Value& entry) {
    auto* rooms = lobbyOf(entry["lobby_type_id"]);
    if (!rooms) rooms = &addLobby(entry);
    for (auto& lobby : view().lobbies) lobby->setVisible(lobby.get() == rooms);
    last.entry = entry;
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::ENABLE_BACK_TO_LOBBY, 1);
}

void LobbiesMediator::closeRooms() {
    // Empties the entry and looks at the old one in a single step. With no rooms open it ends
    // here, so select() can call it without sending the top bar a needless update.
    if (!present(std::exchange(last.entry, {}))) return;
    for (auto& lobby : view().lobbies) lobby->setVisible(looselyEqual(lobby->lobby["lobby_type_id"], last.kind));
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::ENABLE_BACK_TO_LOBBY, 0);
}

void LobbiesMediator::select(LobbyView& chosen) {
    // Has to come before last.kind changes, since it still refers to the lobby being left. The
    // loop after it then settles which row is visible.
    closeRooms();
    for (auto& lobby : view().lobbies) lobby->setVisible(lobby.get() == &chosen);
    last.kind = chosen.lobby["lobby_type_id"];
    chosen.align();
    view().addons->choose(last.kind);
    if (auto group = whole(chosen.lobby["sfs_group_id"]); group >= 0)
        socket->joinSFSRoom(std::to_string(group));
    else
        logError("a lobby without a room at the socket server");
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::ENABLE_FREE_GAME,
                             looselyEqual(chosen.lobby["is_freeplay_enabled"], 1) ? 1 : 0);
}

void LobbiesMediator::onChangeLobby(LobbyScreenEvent& event) {
    // The tab of the lobby in view changes nothing. While rooms are open their lobby is hidden, so
    // its tab leads back to it.
    if (auto* lobby = lobbyOf(event.data()); lobby && !lobby->visible()) select(*lobby);
}

void LobbiesMediator::onRemove() {
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_BG_LOOP);
    if (_friends) _friends->cleanUp();
    SlotsMediatorBase::onRemove();
}

} // namespace zumo
