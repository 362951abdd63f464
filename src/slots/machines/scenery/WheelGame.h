#pragma once

#include "runtime/motion/Timeline.h"
#include "slots/bonus/BonusGame.h"

// WOF: Big Wheel Pier
namespace zumo {

/// The big wheel: a tap turns it, and what stops below the pointer is won.
class BonusGameWOFWheelSpin final : public BonusGame {
public:
    /// Throws when a part of it has no picture.
    void initView(const SlotRoom& room);
    VistrelInteractiveObject& wheel() const { return *_wheelContainer; }

    void say(const std::string& line) { _message->setText(line); }
    void showSpinsLeft(std::int64_t spins);
    void dimPointer(); ///< which blinks where the wheel has stopped
    /// Until it is turned an arrow runs round the hub.
    void invite(Clock& clock);
    /// Turns the wheel until stopAt().
    void turn(Clock& clock);
    void stopAt(std::int64_t position, Clock& clock, Callback<> stopped);
    void hideWheel() { setVisible(false); }

private:
    Ref<Image> addPart(Sprite& layer, const SlotRoom& room, const char* asset, std::size_t place);
    Ref<TextField> addText(Point middle, double width, double height, double size, Color color);

    Ref<VistrelInteractiveObject> _wheelContainer;
    Ref<VistrelSprite> _wheelTopContainer; ///< lets taps through to the wheel
    Ref<Image> _arrow, _pointerGlow;
    Ref<TextField> _message, _spinsLeft;
    Ref<Motion> _turning, _inviting;
};

class BonusGameWOFWheelSpinMediator final : public BonusGameMediator {
    void init() override;
    void showIntro() override;
    void introPopupCallback() override;
    void onIntroComplete() override { invite(); }
    void gameStartCallListener(const Value& answer) override;
    void gameEndCallListener(const Value& answer) override;
    void summaryPopupCallback() override;
    void tidyUp() override;

    /// One turn of the wheel, as the server has drawn it.
    struct Turn {
        explicit Turn(const Value& record);
        std::int64_t pending; ///< that follow
        std::int64_t position, value, win;
    };

    BonusGameWOFWheelSpin& screen() const { return static_cast<BonusGameWOFWheelSpin&>(view()); }
    void invite();
    void onTap();
    void stop();
    void onStopped();
    void checkForNextSpin();

    std::optional<Turn> _turn, _next; ///< the next one is drawn while this one turns
};

} // namespace zumo
