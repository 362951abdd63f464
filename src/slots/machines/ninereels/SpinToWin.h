#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/machines/ninereels/NineReels.h"
#include "slots/room/SecondMachine.h"
#include "slots/room/SpinEvents.h"

namespace zumo {

/// The screen around the nine reels: how many spins are left, what the last one won, and all of them. The player starts
/// the first spin; the others follow.
class Bonus3x3View final : public BonusGame {
public:
    /// On the own channel.
    static constexpr EventType START{"Bonus3x3View.start"};

    // What the settings call its texts and its button
    static constexpr const char *TXT_FIELD_SPIN_COUNT = "SpinsCount", *TXT_FIELD_BONUS_WINS = "BonusWin",
                                *TXT_FIELD_TOTAL_BONUS_WINS = "TotalBonusWin", *TXT_FIELD_MESSAGE_BAR = "MessageBar";
    static constexpr const char* BTN_START_SPIN = "startBtn";

    void initGameScreen(const Ref<Texture>& background, const Ref<Sprite>& machine, const AnimationsPool& pictures,
                        Clock& clock);
    void setStartEnabled(bool enabled) { _start->setEnabled(enabled); }
    void show(const char* field, std::int64_t value) { write(field, fmt::to_string(value)); }
    void write(const char* field, const std::string& text);
    /// Counts up, so that it is seen to grow.
    void count(const char* field, std::int64_t from, std::int64_t to);

private:
    std::map<std::string, Ref<TextField>> _texts;
    std::map<std::string, Ref<Motion>> _counting;
    Ref<Animation> _start;
    Ref<Clock> _clock;
};

class Bonus3x3Mediator final : public BonusGameMediator {
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;

    Bonus3x3View& screen() const { return static_cast<Bonus3x3View&>(view()); }
    void onMachineLoaded(FlowEnd end);
    void spin();
    void onAnswer(GameEvent& event) { _won = whole(event.data()["totalWin"]); }
    void onWin(BonusFreeSpinWinEvent& event);
    void onSpinEnded(FlowEnd end);

    Inject<SecondMachine> _machine;
    Ref<Sprite> _machineView;
    Ref<Texture> _background;
    std::int64_t _total = 0, _won = 0; ///< by all spins, and by the last one
    int _spinsLeft = 0;
};

} // namespace zumo
