#pragma once

#include "runtime/display/TextField.h"
#include "slots/core/SlotsActor.h"
#include "slots/operator/EventArt.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// How many hearts the player has, at the side of the machine. Those that he wins leap up in the middle of the screen,
/// and a message slides in below the meter.
class ValentineEventView final : public VistrelSprite {
public:
    /// Hearts that were won have been shown, or could not be.
    static constexpr EventType ANIM_COMPLETED{"ValentineViewAnimCompleted"};
    static constexpr EventType PLAY_HEARTS_UP{"valentine.playheartsup"};
    /// They leave the middle of the screen.
    static constexpr EventType HEARTS_FLY{"ValentineEventView.heartsFly"};

    ValentineEventView(const ConfigManager& config, Clock& clock, const SpecialEvent& event);
    void postConstruct() override;

    void initStatusBar(const Value& hearts);
    /// Shows what was won, and counts it then.
    void playValentineAnim(const Value& hearts);

    /// Of the heart in the meter, in the coordinates of the bar.
    Rectangle heart() const;
    Ref<Texture> flyingHeart() const { return _art.texture("small"); }

private:
    void showMessage(const std::string& message, double seconds);
    void endAnim(const Value& hearts);

    EventArt _art;
    Clock* _clock;
    Value _first; ///< what the machine told when it was entered
    Ref<VistrelSprite> _meter, _messageBox;
    Ref<TextField> _count, _message, _earned;
    Ref<SpriterAnimation> _anim;
    Ref<Timer> _leave, _end;
};

class ValentineEventMediator final : public SlotsMediator<ValentineEventView> {
    void onRegister() override;
    void onHearts(SpecialEventsEvent& event);
    void flyHearts();

    Inject<ViewPort> viewPort;
    Inject<Clock> clock;
};

} // namespace zumo
