#pragma once

#include "slots/bonus/BonusGame.h"

namespace zumo {

/// A bonus game that is nothing but free spins: an intro that says how many, the spins, a summary. Machines differ in
/// sounds and art alone; theirs stand in a table.
class BonusGameFreeSpins final : public BonusGame {};

class BonusGameFreeSpinsMediator : public BonusGameMediator {
protected:
    virtual void tellStart() {}
    /// In its summary, with the spin before.
    virtual bool showsTotal() const;
    /// None where the room's is meant.
    virtual std::string_view ownSound(std::string_view role) const;
    virtual std::string loopKey() const { return "bonus_bg_loop"; }

private:
    void showIntro() override;
    void onIntroComplete() override;
    void play();
    void gameEndCallListener(const Value& answer) override;
    void summaryPopupCallback() override;
    void tidyUp() override;
    std::string sound(std::string_view role) const;
};

/// What is different in classic rooms stands in the table, too.
class ClassicFreeSpinsMediator final : public BonusGameFreeSpinsMediator {
    void tellStart() override;
    bool showsTotal() const override;
    std::string_view ownSound(std::string_view role) const override;
    std::string loopKey() const override;
};

void installFreeSpinGames(BonusGames& games, Manners& manners);

} // namespace zumo
