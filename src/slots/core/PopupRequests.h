#pragma once

#include "runtime/core/Callback.h"
#include "runtime/core/Class.h"
#include "slots/core/GameEvent.h"
#include "slots/core/VOBase.h"

namespace zumo {

/// What a popup is given to show, and who hears of its end. Popups that are shown more than this derive their record
/// from it.
class PopupParamVO : public VOBase {
public:
    explicit PopupParamVO(Value data = {}) : _data(std::move(data)) {}
    const Value& data() const { return _data; }

    /// Told once that the popup has ended, whoever ended it and whether it was ever seen, with the player's answer. ""
    /// when he gave none: the popup closed by itself, or somebody else closed it. It is gone by then.
    Callback<const std::string&> closed;

private:
    Value _data;
};

/// Asks for a popup of a class that is only known at run time; PopupRequest is for all others.
class PopupCreateEvent : public SlotGameEvent {
public:
    static constexpr EventType CREATE{"PopupCreateEvent.create"};

    PopupCreateEvent(EventType type, const Class& popupClass, Ref<PopupParamVO> param = {}, bool showImmediate = false)
        : SlotGameEvent(type), popupClass(popupClass), param(std::move(param)), showImmediate(showImmediate) {}
    const Class& popupClass;
    const Ref<PopupParamVO> param;
    const bool showImmediate; ///< over everything else, instead of waiting for its turn
};

/// Asks for a popup and gives it the record that it is made for:
///
///     dispatch<PopupRequest<StorePopup>>(PopupCreateEvent::CREATE, make<StoreParamVO>(...));
template<class Popup>
class PopupRequest final : public PopupCreateEvent {
public:
    explicit PopupRequest(EventType type, Ref<typename Popup::Param> param = make<typename Popup::Param>(),
                          bool showImmediate = false)
        : PopupCreateEvent(type, classOf<Popup>(), std::move(param), showImmediate) {}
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
    static constexpr EventType CLOSE_POPUP{"PopupCloseEvent.closePopup"}; ///< contract

    PopupCloseEvent(EventType type, std::string id) : PopupEvent(type), id(std::move(id)) {}
    const std::string id;
};

} // namespace zumo
