/*
 * Shows an overlay in which the player chooses a machine for his free plays or gives them up. The
 * command first makes sure that he is in a lobby where they are valid, then adds the view. Its
 * mediator changes the HUD state for as long as the view is there, and drops the free plays when
 * the close button is pressed.
 */
#include "slots/freeplays/FreePlaySelection.h"

#include "runtime/display/TextField.h"
#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/core/ScreenEvents.h"
#include "slots/freeplays/Layout.h"
#include "slots/lobby/LastLobby.h"
#include "slots/toolkit/Animation.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;
}

void addMessage(VistrelSprite& to, const std::string& text, const LayoutRow& place, Clock& clock) {
    auto row = SlotViewConfig::row(place);
    auto line = to.add<TextField>(row[0], row[1], text,
                                  TextStyle{.font = "FuturaCondensedExtraBold",
                                            .size = row[2],
                                            .color = 0xFFE24A,
                                            .outlineWidth = 3,
                                            .outlineColor = 0x3A1266});
    line->setTouchable(false);
    // With the pivot in the middle the line swells around its centre, and the position below means
    // that centre.
    line->setPivotX(row[0] / 2);
    line->setPivotY(row[1] / 2);
    line->setPosition(row[3], row[4]);
    auto beat = make<Timeline>(&to);
    // Up to 1.3 and back to 1 takes 0.8 seconds.
    beat->then(tween(&to, line, 0.4, ease::cubicIn).scale(1.3));
    beat->then(tween(&to, line, 0.4, ease::cubicOut).scale(1));
    beat->setRepeat(3);
    beat->start(clock);
}

void FreePlaySelection::build(const ConfigManager& config, Clock& clock) {
    auto row = SlotViewConfig::row(G::LOBBY_FREEPLAY_POS);
    // Two dark bands of the same width, each with its own height and top from the row.
    for (auto [height, top] : {std::pair{row[1], row[3]}, std::pair{row[2], row[4]}}) {
        auto band = add<Quad>(row[0], height, 0);
        band->setY(top);
        band->setAlpha(0.8);
    }
    addMessage(*this, config.getMessageByID("M_166"), G::LOBBY_ROOM_MESSAGE_TEXT, clock);
    auto close = config.getAnimation("free_play_close");
    // Without this button the player could not give up, so a missing animation is an error and not
    // just a gap.
    if (!close) throw std::runtime_error("there is no way out of the choice of a machine");
    close->addListener(Button::TRIGGERED, this, [this](Event&) { dispatchNativeEvent(GIVEN_UP); });
    addChild(close);
}

void FreePlaySelectionMediator::onRegister() {
    listenToView(FreePlaySelection::GIVEN_UP, &FreePlaySelectionMediator::onGivenUp);
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::SET_STATE, 0);
    view().build(*config, *clock);
}

// Also when he has entered a machine: should that fail, he is back in the lobby.
void FreePlaySelectionMediator::onRemove() {
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::SET_STATE, 1);
    SlotsMediatorBase::onRemove();
}

void FreePlaySelectionMediator::onGivenUp() {
    // The free plays are given up before the view goes. Leaving by way of a machine doesn't pass
    // here and keeps them.
    freePlays->drop();
    view().removeFromParent();
    view().cleanUp();
}

void ShowFreePlaySelectionCommand::execute() {
    // With no free plays there is nothing to choose.
    if (whole(event<LobbyScreenEvent>().data()) <= 0) return;
    leadToFreeMachines();
    viewPort->animationsContainer->addChild(make<FreePlaySelection>());
}

/// He may have been given some over tournaments or the high rollers' machines, where he would have to pay.
void ShowFreePlaySelectionCommand::leadToFreeMachines() {
    auto all = lobbies->getLobbiesData();
    // Works on a list of its own, so the model keeps all its lobbies.
    std::erase_if(all, [](auto& lobby) { return !looselyEqual(lobby["is_freeplay_enabled"], 1); });
    const bool isThere = std::ranges::any_of(
        all, [](auto& lobby) { return looselyEqual(lobby["lobby_type_id"], LastLobby::get().kind); });
    // Changes only if the present lobby doesn't allow free plays, and then to the first that does.
    // If none does, he stays where he is.
    if (!isThere && !all.empty())
        dispatch<LobbyScreenEvent>(LobbyScreenEvent::CHANGE_LOBBY, all.front()["lobby_type_id"]);
}

} // namespace zumo
