#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/toolkit/Animation.h"
#include "slots/toolkit/DigitalNumberSprite.h"
#include "spriter/SpriterMC.h"

namespace zumo {

struct PairsTheme;

/// Things that hide a picture and a value each. The player opens one after the other, until a picture comes for the
/// second time. Which he touches does not matter: the server has drawn what comes next.
class BonusGamePairs final : public BonusGame {
public:
    /// On the own channel.
    static constexpr EventType TAPPED{"PostcardView.click"};
    /// The rig of a pocket with a watch in it, and the room's parameter that names it. Not all rooms have one.
    static constexpr const char* WATCH = "gm_bns_watch_1";

    /// Of the values. Those that have won may have others, and those that haven't.
    struct Digits {
        std::vector<Ref<Texture>> usual, won, lost;
    };
    /// What the place lies on, where there is such. It comes first.
    void addFrame(const Ref<Texture>& frame);
    void build(const PairsTheme& theme, const Ref<Texture>& place, const AnimationsPool& pictures, Digits digits,
               Clock& clock);
    /// Things can be opened, or not.
    void setOpen(bool open) { _things->setTouchable(open); }
    bool isOpen() const { return _things->touchable(); }
    /// Shows {"image", "value"}: in the thing that was touched, else in the first that is still closed.
    void reveal(const Value& face);
    /// Opens all others, and shows what has won.
    void revealOthers(const Value& faces);
    void sayWon(std::int64_t coins);

private:
    struct Thing {
        Ref<Sprite> all;
        Ref<Image> closed;
        Ref<Sprite> face{}; ///< once it is open
        Ref<DigitalNumberSprite> value{};
        Ref<SpriterAnimation> watch{};
        std::int64_t image = 0;
        std::int64_t coins = 0;
    };
    void layOnFrame(const Ref<Texture>& place);
    void addThing(const Ref<Texture>& closed, Point at, double turned);
    void open(Thing& thing, const Value& face);
    void addWatch(Thing& thing, const Ref<Texture>& dial);
    static void playWatch(Thing& thing, const char* animation, bool loop);
    /// Returns its size.
    double write(Thing& thing, const std::vector<Ref<Texture>>& digits);
    void celebrate(Thing& thing);
    void lose(Thing& thing);
    void dim(Sprite& part);

    const PairsTheme* _theme = nullptr;
    Ref<Clock> _clock;
    Ref<Image> _frame;
    Ref<Sprite> _things;
    std::vector<Thing> _all;
    std::vector<Ref<Texture>> _faces;
    Digits _digits;
    Ref<Texture> _light;
    std::size_t _touched = 0;
    Value _last;          ///< what was opened last
    bool _isOver = false; ///< the pair is found
};

class BonusGamePairsMediator final : public BonusGameMediator {
    void init() override;
    void showIntro() override {} ///< the first thing that the player sees is the game itself
    void onIntroComplete() override;
    void gameStartCallListener(const Value& answer) override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override { stopSound("bonus_bg_loop"); }

    BonusGamePairs& screen() const { return static_cast<BonusGamePairs&>(view()); }
    void onPlace(const Ref<Texture>& place);
    void onTap();
    void takeOver(const Value& record);

    Value _next;      ///< what the next thing shows
    Value _remaining; ///< what all others do, once it is a pair
    bool _matched = false;
};

void installPairs(BonusGames& games);

} // namespace zumo
