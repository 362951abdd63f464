#pragma once

#include "runtime/motion/Motion.h"
#include "runtime/vector/Stage.h"
#include "slots/room/SlotRoom.h"
#include "slots/shell/GameUI.h"

namespace zumo {

/// What the machine pays: pages side by side, to be leafed through.
class PopupPaytable final : public SlotsPopup {};

class PayTableMediators final : public SlotsPopupMediator<PopupPaytable> {
    void open() override { useArt(gameUI->paytableClip()); }
    void onArt() override;
    /// Writes the machine's own numbers into the art's fields.
    void fill();
    void next() { turnTo(_page + 1); }
    void previous() { turnTo(_page - 1); }
    void back();
    void turnTo(int page);
    void showPage();
    void onPress(vec::MouseEvent& event) { _pressedAt = event.at.x; }
    void onRelease(vec::MouseEvent& event);

    vec::Sprite* _strip = nullptr;
    double _pageWidth = 1;
    int _page = 0;
    int _pages = 1;
    double _pressedAt = 0;
    Ref<Motion> _turn;
    Inject<GameUI> gameUI;
    Inject<SlotRoom> room;
    Inject<Clock> clock;
};

} // namespace zumo
