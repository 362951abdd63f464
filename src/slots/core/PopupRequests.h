#pragma once

#include "runtime/core/Class.h"
#include "slots/core/GameEvent.h"
#include "slots/core/VOBase.h"

namespace zumo {

/// What a popup is given to show. Popups with a say of their own derive their record from this one.
class PopupParamVO : public VOBase {
public:
    explicit PopupParamVO(Value data = {}) : _data(std::move(data)) {}
    const Value& data() const { return _data; }

private:
    Value _data;
};

/// Asks for a popup. It waits for its turn, unless it must be shown at once.
///
///     dispatch<PopupCreateEvent>(PopupCreateEvent::CREATE, classOf<StorePopup>(), make<StoreParamVO>(...));
class PopupCreateEvent final : public SlotGameEvent {
public:
    static constexpr EventType CREATE{"PopupCreateEvent.create"};

    PopupCreateEvent(EventType type, const Class& popupClass, Ref<PopupParamVO> param = {}, bool showImmediate = false)
        : SlotGameEvent(type), popupClass(popupClass), param(std::move(param)), showImmediate(showImmediate) {}
    const Class& popupClass;
    const Ref<PopupParamVO> param;
    const bool showImmediate;
};

class PopupEvent : public GameEvent {
public:
    /// A popup closes; said on its own channel, carries a PopupClosedEvent.
    static constexpr EventType POPUP_CLOSE{"PopupEvent.popupClose"};
    /// Popups wait while there are more blocks than releases.
    static constexpr EventType BLOCK_POPUPS{"PopupEvent.bockPopup"};
    static constexpr EventType UN_BLOCK_POPUPS{"PopupEvent.unBockPopup"};

    using GameEvent::GameEvent;
};

/// Closes the popup of this id, shown or waiting.
class PopupCloseEvent final : public PopupEvent {
public:
    static constexpr EventType CLOSE_POPUP{"PopupCloseEvent.closePopup"};

    PopupCloseEvent(EventType type, std::string id) : PopupEvent(type), id(std::move(id)) {}
    const std::string id;
};

} // namespace zumo
