#pragma once

#include "slots/core/Assets.h"
#include "slots/popups/Plaque.h"
#include "slots/shell/BuiltinArt.h"
#include "slots/shell/Popup.h"

#include <map>

namespace zumo {

/// The art of the named dialogs, loaded once. Each name has one clip, which all its showings share.
class GamePlaquesData final : public SlotsActor {
public:
    void setArt(const Ref<vec::Clip>& art) {
        if (!art) return;
        for (auto& plaque : art->children())
            if (auto clip = cast<vec::Clip>(plaque)) _plaques[plaque->name()] = clip;
    }
    /// Nothing when there is no dialog of this name.
    Ref<vec::Clip> getPlaqueByName(const std::string& name) const {
        auto found = _plaques.find(name);
        return found == _plaques.end() ? nullptr : found->second;
    }

private:
    std::map<std::string, Ref<vec::Clip>> _plaques; ///< kept here: a dialog that was shown has left the others
};

/// The standard dialog: named art, filled with the texts of whoever asked for it. A press of any of its buttons closes
/// it and tells which one it was.
class PopupPlaquesView final : public SlotsPopup {
public:
    explicit PopupPlaquesView(const Ref<PlaqueParamVO>& plaque);

    PlaqueParamVO& plaque() const { return static_cast<PlaqueParamVO&>(*param()); }
    /// Closes, then tells.
    void answer(const std::string& button);
    void interrupt() override { answer("INTERRUPT"); }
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
    void showIcon(const AssetContent& content);
    void timerListener(GameLoopEvent& event) override;

    double _left = 0; ///< milliseconds until it closes by itself
    Inject<GamePlaquesData> plaques;
    Inject<BuiltinArt> builtinArt;
};

} // namespace zumo
