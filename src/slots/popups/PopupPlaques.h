#pragma once

#include "runtime/vector/Art.h"
#include "slots/core/Plaque.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/shell/BuiltinArt.h"
#include "slots/shell/Popup.h"

namespace zumo {

/// The art of the named dialogs. Loaded once, so that they are at hand when nothing can be loaded any more.
class GamePlaquesData final : public SlotsActor {
public:
    void setArt(Ref<vec::Art> art) { _art = std::move(art); }
    /// A dialog of this name, new each time, or nothing when there is none.
    Ref<vec::Clip> getPlaqueByName(std::string_view name) const { return _art ? _art->create(name) : nullptr; }

private:
    Ref<vec::Art> _art;
};

/// The named dialog: art filled with the texts of whoever asked for it. A press of any of its buttons closes it and
/// tells which one it was.
class PopupPlaquesView final : public PopupOf<PlaqueParamVO> {
public:
    explicit PopupPlaquesView(const Ref<PlaqueParamVO>& plaque);
    /// Does what a button does. Only what goes by itself in a moment, and nobody waits for, stays until then.
    void interrupt() override;
};

class PopupPlaquesMediator final : public SlotsPopupMediator<PopupPlaquesView> {
    void open() override;
    void onArt() override;
    void offerSharing();
    void setSharing(bool shares);
    void press(const std::string& name);
    void showIcon(const AssetContent& content);
    void timerListener(GameLoopEvent& event) override;

    double _left = 0; ///< milliseconds until it closes by itself
    bool _shares = false;
    Inject<SlotsPlayer> player;
    Inject<GamePlaquesData> plaques;
    Inject<BuiltinArt> builtinArt;
};

} // namespace zumo
