#pragma once

#include "runtime/core/Callback.h"
#include "slots/core/PopupRequests.h"

namespace zumo {

/// What the standard dialog is to show, and who hears how it ended. data() holds its texts by the names of their
/// fields: {txt_1: title, txt_2: message, btn_1: label}.
class PlaqueParamVO final : public PopupParamVO {
public:
    explicit PlaqueParamVO(std::string type = "generic", Value texts = {})
        : PopupParamVO(std::move(texts)), type(std::move(type)) {}

    const std::string type; ///< "generic", "room_unlock", "level_up", "exit_game" ...
    std::vector<std::string> hidden;
    bool showClose = false;
    bool isBlockable = false;
    bool isInterruptable = true;
    std::string roomId;      ///< of "room_unlock"
    std::string iconAssetId; ///< the same
    int seconds = 0;         ///< closes by itself after these; 0: never

    /// The dialog has closed. Told the name of the button, "INTERRUPT" for the back key, "" when its time was over.
    Callback<const std::string&> closed;
};

/// Asks for the standard dialog.
class PlaqueEvent final : public SlotGameEvent {
public:
    static constexpr EventType SHOW{"PlaqueEvent.show"};

    PlaqueEvent(EventType type, Ref<PlaqueParamVO> plaque, bool showImmediate = false)
        : SlotGameEvent(type), plaque(std::move(plaque)), showImmediate(showImmediate) {}
    const Ref<PlaqueParamVO> plaque;
    const bool showImmediate; ///< over everything else, instead of waiting for its turn
};

} // namespace zumo
