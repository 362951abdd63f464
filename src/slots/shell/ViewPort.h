#pragma once

#include "runtime/vector/Sprite.h"
#include "slots/core/NamedLock.h"
#include "slots/core/SlotsActor.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

class PreloaderView;

/// The order in which everything on the screen lies above everything else. Each screen, popup and overlay belongs to
/// one layer, so it does not matter when it was made. Classic art lies above the whole GPU tree.
class ViewPort final : public SlotsActor {
public:
    ViewPort();
    ~ViewPort() override;
    void postConstruct() override;

    // GPU layers, from the back to the front
    Ref<VistrelSprite> vistrelGameContainer; ///< the lobby or a room
    Ref<VistrelSprite> hudContainer;
    Ref<VistrelSprite> popupContainer;
    Ref<VistrelSprite> animationsContainer;        ///< big and mega wins
    Ref<VistrelSprite> loadingAnimationsContainer; ///< the waiting screen
    Ref<VistrelSprite> bonusGamesContainer;
    Ref<VistrelSprite> loadingScreenContainer;
    Ref<VistrelSprite> gambleGamesContainer;
    Ref<VistrelSprite> debugContainer;

    // Classic layers
    Ref<vec::Sprite> nativeGameContainer; ///< holds the two others
    Ref<vec::Sprite> flashDisplaysContainer;
    Ref<vec::Sprite> waitingScreenFlashContainer;

    /// The whole classic tree of the game, where the preloader puts its art below everything.
    vec::Sprite& nativeStage() const { return *_nativeStage; }
    /// All GPU layers together.
    VistrelSprite& contents() const { return *_contents; }

    /// Keeps touches from the GPU layers until the same holder lets go, whatever others do: a popup, which is worked
    /// through its classic art alone, or the start of the game.
    void lockTouches(std::string_view holder);
    void unlockTouches(std::string_view holder);

    void showPreloader();
    void hidePreloader();

private:
    Inject<vec::Sprite> _nativeStage{"nativeStage"};
    Inject<VistrelSprite> _vistrelStage{"vistrelStage"};
    Ref<VistrelSprite> _contents;
    Ref<PreloaderView> _preloader;
    NamedLock _touches;
};

} // namespace zumo
