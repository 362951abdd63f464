#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// Something for the game's own analytics: what happened, by its code, and what belongs to it. Features only say it;
/// who passes it on, and whether anybody does, is not their business.
///
///     dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::ROOM_ENTER, Value::record({{"machine_id", id}}));
class VerticaAnalyticsEvent final : public GameEvent {
public:
    static constexpr EventType VERTICA_EVENT{"VerticaAnalyticsEvent.VerticaEvent"}; ///< what all are dispatched as

    static constexpr EventType APP_LOAD_BEGIN{"SZ_APLDBG"};
    static constexpr EventType APP_LOAD_SUCCESS{"SZ_APLDSC"};
    static constexpr EventType APP_SESSION_BEGIN1{"SZ_SSBEGN1"};
    static constexpr EventType APP_GENERIC_EVENT{"SZ_SSEVNT"};
    static constexpr EventType APP_ERROR{"SZ_SSERRO"};
    static constexpr EventType APP_COLLECT_BONUS{"SZ_SSGPBS"};
    static constexpr EventType APP_COLLECT_SPL_BONUS{"SZ_SSGSBS"};
    static constexpr EventType PURCHASE_BEGIN{"SZ_SSPCBG"};
    static constexpr EventType PURCHASE_SUCCESS{"SZ_SSPCSC"};
    static constexpr EventType PURCHASE_FAILURE{"SZ_SSPCFL"};
    static constexpr EventType FACEBOOK_CONNECT{"SZ_ACFBCN"};
    static constexpr EventType ROOM_ENTER{"SZ_MCENTR"};
    static constexpr EventType ROOM_SPIN{"SZ_MCSPIN"};
    static constexpr EventType ROOM_LEAVE{"SZ_MCLEAV"};
    static constexpr EventType BONUS_ENTER{"SZ_BGENTR"};
    static constexpr EventType BONUS_END{"SZ_BGEND"};
    static constexpr EventType SOCIALGAME_START{"SZ_SGENTR"};
    static constexpr EventType SOCIALGAME_END{"SZ_SGEND"};

    explicit VerticaAnalyticsEvent(EventType code, Value data = {})
        : GameEvent(VERTICA_EVENT, std::move(data)), code(code) {}
    const EventType code;
};

/// Something for the web analytics, by its tracking name: "MACHINE_ENTER", "HUD_SETTINGS_MUTE".
class AnalyticsEvent final : public GameEvent {
public:
    static constexpr EventType MAKE_TRACKING_CALLS{"AnalyticsEvent.makeTrackingCalls"};

    AnalyticsEvent(EventType type, std::string name, Value data = {})
        : GameEvent(type, std::move(data)), name(std::move(name)) {}
    const std::string name;
};

/// The player pressed a button that the operators count, by its label: "Buy button".
class VerticaForPopupsEvent final : public GameEvent {
public:
    static constexpr EventType POPUP_CLICKED{"VerticaForPopupsEvent.popupClicked"};

    VerticaForPopupsEvent(EventType type, std::string label) : GameEvent(type), label(std::move(label)) {}
    const std::string label;
};

} // namespace zumo
