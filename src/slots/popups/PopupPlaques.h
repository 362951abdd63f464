#pragma once

#include "slots/core/Assets.h"
#include "slots/core/GameState.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/popups/Plaque.h"
#include "slots/shell/BuiltinArt.h"
#include "slots/shell/Popup.h"

namespace zumo {

/// The art of the named dialogs, loaded once. Each name has one clip, which all its showings share.
class GamePlaquesData final : public SlotsActor {
public:
    void setArt(Ref<vec::Clip> art) { _art = std::move(art); }
    /// Nothing when there is no dialog of this name.
    Ref<vec::Clip> getPlaqueByName(std::string_view name) const {
        return Ref<vec::Clip>(_art ? _art->childNamed<vec::Clip>(name) : nullptr);
    }

private:
    Ref<vec::Clip> _art;
};

/// The standard dialog: named art, filled with the texts of whoever asked for it. A press of any of its buttons closes
/// it and tells which one it was.
class PopupPlaquesView final : public SlotsPopup {
public:
    explicit PopupPlaquesView(const Ref<PlaqueParamVO>& plaque);

    PlaqueParamVO& plaque() const { return static_cast<PlaqueParamVO&>(*param()); }
    /// Closes, then tells.
    void answer(const std::string& button);
    /// The back key answers only where somebody listens for it.
    void interrupt() override;
    void cleanUp() override;

    Ref<vec::Clip> art;

private:
    bool _answered = false;
};

class PopupPlaquesMediator final : public SlotsPopupMediator<PopupPlaquesView> {
public:
    void onRegister() override;

private:
    void fill();
    void bindButtons();
    void onButton(const std::string& name);
    void showIcon(const AssetContent& content);
    void timerListener(GameLoopEvent& event) override;

    bool _share = true;
    double _left = 0; ///< milliseconds until it closes by itself
    Inject<GamePlaquesData> plaques;
    Inject<BuiltinArt> builtinArt;
    Inject<SlotsPlayer> player;
    Inject<GameState> state;
};

} // namespace zumo
