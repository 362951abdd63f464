#pragma once

#include "runtime/display/TextField.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/operator/AdminPopups.h"
#include "slots/operator/EventArt.h"
#include "slots/player/User.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/WayOut.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// How the player stands with his challenges, at the side of the machine. Of its two panels one is seen at a time: a
/// box for each challenge, and a message.
class ChristmasEvent2014View final : public VistrelSprite {
public:
    /// The player has tapped the boxes.
    static constexpr EventType TAPPED{"ChristmasEvent2014View.tapped"};

    ChristmasEvent2014View(const ConfigManager& config, Clock& clock, const SpecialEvent& event);
    void postConstruct() override;

    /// Shows how far the challenges are now.
    void initStatusBar(const Value& challenges);
    void setCECompleted(const Value& challengeId);
    void updateChristmasEventMessageBoxText(const std::string& text);
    /// Whether there is one to play, or to choose.
    bool checkUnlockedChallenges() const;
    /// What the active challenge asks for, or where to find one.
    std::string activeChallengeText() const;

    enum Panel { messageBox, statusBar };
    /// Lets one slide out, and then the other in.
    void show(Panel panel, std::function<void()> shown = {});
    /// Leaves nothing in its place.
    void hideMessage();

private:
    enum Status { locked, unlocked, active, inProgress, completed };
    void setLook(std::size_t index, Status status);
    double hiddenX(const VistrelSprite& panel) const;

    EventArt _art;
    Clock* _clock;
    Value _challenges;
    Ref<VistrelSprite> _panels[2];
    Ref<TextField> _text;
    std::vector<Ref<VistrelSprite>> _boxes;
    bool _isMoving = false;
};

class ChristmasEvent2014Mediator final : public SlotsMediator<ChristmasEvent2014View> {
    void onRegister() override;
    void showActiveChallengeMessage();
    void onHudState(HUDUpdateEvent& event) { _canTap = event.newValue != 0; }
    void onTap();
    void askMeterText();
    void onMeterText(const Value& text);
    void onCompleted(SpecialEventsEvent& event);
    void flyCoins();
    void say(const std::string& text);
    void backToBoxes();

    Value _completed;
    bool _isAllDone = false; ///< since he is here
    bool _canTap = true;     ///< as the buttons of the top bar
    Ref<Timer> _back;
    Inject<Clock> clock;
    Inject<AdminPopups> popups;
    Inject<SlotsPlayer> player;
    Inject<SlotRoom> room;
    Inject<ConfigManager> config;
    Inject<ViewPort> viewPort;
    Inject<WayOut> wayOut;
};

} // namespace zumo
