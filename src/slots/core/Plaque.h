#pragma once

#include "slots/core/PopupRequests.h"

namespace zumo {

/// What a named dialog is to show. data() holds its texts by the names of their fields, those of buttons too.
///
/// `closed` is told the name of the pressed button, and "INTERRUPT" for the back key.
class PlaqueParamVO final : public PopupParamVO {
public:
    explicit PlaqueParamVO(std::string type, Value texts = {})
        : PopupParamVO(std::move(texts)), type(std::move(type)) {}
    /// A message with one button, "btn_1".
    static Ref<PlaqueParamVO> message(std::string_view title, std::string_view text, std::string_view button = "OKAY") {
        return make<PlaqueParamVO>("generic", Value::record({{"txt_1", title}, {"txt_2", text}, {"btn_1", button}}));
    }

    const std::string type; ///< "generic", "room_unlock", "level_up", "exit_game" ...
    std::vector<std::string> hidden;
    bool showClose = false;
    bool isBlockable = false;
    bool isInterruptable = true;
    std::string roomId;      ///< of "room_unlock"
    std::string iconAssetId; ///< the same
    int seconds = 0;         ///< closes by itself after these; 0: never
};

/// Asks for a named dialog.
class PlaqueEvent final : public SlotGameEvent {
public:
    static constexpr EventType SHOW{"PlaqueEvent.show"};

    PlaqueEvent(EventType type, Ref<PlaqueParamVO> plaque, bool showImmediate = false)
        : SlotGameEvent(type), plaque(std::move(plaque)), showImmediate(showImmediate) {}
    const Ref<PlaqueParamVO> plaque;
    const bool showImmediate; ///< over everything else, instead of waiting for its turn
};

} // namespace zumo
