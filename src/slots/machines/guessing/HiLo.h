#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/settings/ConfigManager.h"
#include "slots/toolkit/DigitalNumberSprite.h"
#include "spriter/SpriterMC.h"

namespace zumo {

/// A number on the left board, a question mark on the right one: is the next number higher or lower? Right guesses
/// climb a ladder of wins. A hostess carries each new number to the left before the next guess.
class BonusGameHilo final : public BonusGame {
public:
    /// On the own channel; the data is "high" or "low".
    static constexpr EventType ON_SELECT{"BonusGameHilo.onSelect"};
    static constexpr EventType ON_COLLECT{"BonusGameHilo.onCollect"};

    /// The rig of the hostess.
    static constexpr const char* HOSTESS = "ladyAnim";

    /// Builds everything from the settings and the server's record, and appears when the hostess is there.
    void initGameScreen(const Ref<Texture>& background, const AnimationsPool& pictures, Clock& clock);
    /// What the server says: at the start, and after each guess.
    void show(const Value& answer);
    void showNext(const Value& number);
    void say(const std::string& line);
    /// Brings the new number to the left board, and says this there. Then the player may guess again.
    void carryNumber(std::string question);
    /// Whether the buttons answer.
    void setOpen(bool open);

private:
    Ref<TextField> addText(const char* place, const char* font, Color color);
    Ref<Animation> addPart(const AnimationsPool& pictures, const char* animation, const char* place = "");
    void addButton(const AnimationsPool& pictures, const char* animation, const char* place, EventType says,
                   const char* guess);
    void prepareHostess();
    void moveWithCard(const spriter::DrawnObject& card);
    void putDown();

    Ref<TextField> _left, _right, _won, _feedback;
    Ref<DigitalNumberSprite> _guesses;
    Ref<Animation> _rung;
    Ref<SpriterAnimation> _hostess;
    std::vector<Ref<Animation>> _buttons;
    std::string _question;
    bool _carrying = false; ///< the new number is still on its way
};

class BonusGameHiloMediator final : public BonusGameMediator {
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void gameStartCallListener(const Value& answer) override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;

    BonusGameHilo& screen() const { return static_cast<BonusGameHilo&>(view()); }
    void onSelect(GameEvent& event);
    void onCollect();

    Inject<ConfigManager> config;
    Ref<Texture> _background;
};

} // namespace zumo
