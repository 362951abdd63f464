#include "slots/lobby/LobbiesView.h"

#include "runtime/core/Json.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/settings/OptionsEvent.h"
#include "slots/shell/SlotViewConfig.h"

namespace zumo {

namespace {
using G = SlotViewConfigGlobalKeys;
/// The lobby that the player looked at last comes back, also after a restart.
Value lastKind;

/// How far machines and logo come down, into the room that the friends ladder leaves while it is hidden.
double roomOfLadder() {
    auto row = SlotViewConfig::row(G::LOBBY_BOTTOM_UI_HIDE_HEIGHT);
    return SlotViewConfig::enabled(G::FLAG_HUD_FRIENDSLADDER_HIEDABLE) && row.size() > 5 ? row[5] : 0;
}
} // namespace

void LobbiesView::cleanUp() {
    lobbies.clear();
    LobbyScreen::cleanUp();
}

void LobbiesMediator::onInit() {
    view().lobbies.clear();
    view().removeChildren();
    addBackground();
    addLobbies();
    addConnectButton(); // above the rows, which take all touches on their way
    gameUI->initHUD();
    gameUI->removeLobbyLoadingScreen();
    listen(LobbyScreenEvent::CHANGE_LOBBY, &LobbiesMediator::onChangeLobby);
}

void LobbiesMediator::addBackground() {
    auto names = parseJson(config->getParam("lobby_assets_data"), "lobby_assets_data");
    auto model = config->animationsPool->getAnimationModel(text(names["lobby_bg"]));
    if (!model || model->textures.empty()) return;
    auto image = view().add<Image>(model->textures[0]);
    auto size = SlotViewConfig::point(G::DEVICE_RESOLUTION);
    image->setWidth(size.x);
    image->setHeight(size.y);
    image->setTouchable(false);

    if (auto logo = config->getAnimation("slotsZumoLogo")) {
        auto place = SlotViewConfig::point(G::LOGO_AND_FB_POS);
        auto bottom = SlotViewConfig::point(G::LOBBY_BOTTOM_UI_POS);
        logo->setPosition(bottom.x + 2 * place.x, bottom.y + roomOfLadder() + 2 * place.y);
        logo->setTouchable(false);
        view().addChild(logo);
    }
}

void LobbiesMediator::addConnectButton() {
    auto button = player->isFacebookUser() ? nullptr : config->getAnimation("fbloginBtn");
    auto places = SlotViewConfig::row(G::LOGO_AND_FB_POS);
    if (!button || places.size() < 4) return;
    auto bottom = SlotViewConfig::point(G::LOBBY_BOTTOM_UI_POS);
    button->setPosition(bottom.x + 2 * places[2], bottom.y + roomOfLadder() + 2 * places[3]);
    button->addListener(Button::TRIGGERED, this, [this, shown = Weak<Animation>(button)](Event&) {
        if (shown) shown.get()->setVisible(false);
        dispatch<OptionsEvent>(OptionsEvent::SWITCH, Value::record({{"fbAutoConnect", true}}));
    });
    view().addChild(button);
}

void LobbiesMediator::addLobbies() {
    for (auto& lobby : lobbies->getLobbiesData()) {
        auto row = make<LobbyView>(lobby);
        row->setY(roomOfLadder());
        row->setVisible(false);
        view().lobbies.push_back(row);
        view().addChild(row);
    }
    if (view().lobbies.empty()) return;
    select(lastKind);
    // The settings may no longer have the lobby of last time.
    if (std::ranges::none_of(view().lobbies, &DisplayObject::visible))
        select(view().lobbies[0]->lobby["lobby_type_id"]);
}

void LobbiesMediator::select(const Value& kind) {
    for (auto& row : view().lobbies) {
        bool chosen = looselyEqual(row->lobby["lobby_type_id"], kind);
        row->setVisible(chosen);
        if (!chosen) continue;
        lastKind = kind;
        row->align();
        if (auto group = whole(row->lobby["sfs_group_id"]); group >= 0)
            socket->joinSFSRoom(std::to_string(group));
        else
            logError("a lobby without a room at the socket server");
        dispatch<HUDUpdateEvent>(HUDUpdateEvent::ENABLE_FREE_GAME,
                                 looselyEqual(row->lobby["is_freeplay_enabled"], 1) ? 1 : 0);
    }
}

void LobbiesMediator::onChangeLobby(LobbyScreenEvent& event) {
    if (!looselyEqual(event.data(), lastKind)) select(event.data());
}

void LobbiesMediator::onRemove() {
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_BG_LOOP);
    SlotsMediatorBase::onRemove();
}

} // namespace zumo
