#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// A bonus game that is played on timeline art, which lies above its screen.
class BonusBoard : public BonusGame {
public:
    void cleanUp() override;

protected:
    friend class BonusBoardMediator;
    Ref<vec::Clip> _board;
};

class BonusBoardMediator : public BonusGameMediator {
protected:
    /// The art that the settings name, and the picture of a place behind it, unless it fills the screen.
    void loadBoard();
    /// Lets both come up.
    void showBoard(const std::function<void()>& shown = {});

    Inject<ViewPort> viewPort;

private:
    BonusBoard& screen() const { return static_cast<BonusBoard&>(view()); }
    Ref<Texture> _place;
};

} // namespace zumo
