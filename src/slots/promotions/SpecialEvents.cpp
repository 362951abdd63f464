/*
 * Picks the first entry of a type from the server's list, or nothing if there is none.
 */
#include "slots/promotions/SpecialEvents.h"

namespace zumo {

std::optional<SpecialEvent> SpecialEvent::in(const Value& specialData, std::string_view type) {
    for (auto& entry : specialData.items())
        if (text(entry["type"]) == type) return SpecialEvent{entry["data"].clone(), text(entry["asset_data"])};
    return {};
}

} // namespace zumo
