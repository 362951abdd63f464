/*
 * Defines the messages between the host and the game as event classes, with their type names and,
 * where there is data, a constant payload. AdjustTokensVO and AnalyticsVO are records that name
 * their members in fields(); the other payloads are plain members or a Value. The type names begin
 * with the class name and an underscore, which keeps equal words of two classes apart. A payload
 * is set in the constructor and can't be replaced later, so one listener can't change it for the
 * next.
 */
#pragma once

#include "runtime/core/Event.h"
#include "runtime/core/Fields.h"
#include "slots/host/HostWords.h"

namespace zumo {

// What the publisher's host and the game say to each other, on the host's dispatcher. The names are fixed between them.

class PlatformNotificationEvent final : public Event {
public:
    static constexpr EventType PAUSE_GAME{"PlatformNotificationEvent_PAUSE_GAME"};
    static constexpr EventType RESUME_GAME{"PlatformNotificationEvent_RESUME_GAME"};
    // Like the other two it brings no data of its own: a listener learns that the inventory has
    // changed, not what is in it.
    static constexpr EventType INVENTORY_UPDATED{"PlatformNotificationEvent_INVENTORY_UPDATED"};

    using Event::Event;
};

/// The game has taken or given tokens.
struct AdjustTokensVO {
    // The record has no word for the direction; that lies in the event's type. AdjustTokensVO{50}
    // sent as PLACE_BET is a bet of 50, with is_asynchronous left on.
    std::int64_t amount = 0;
    bool is_asynchronous = true;

    // These strings are the names under which the members are known outside the struct, so they
    // have to stay when a member is renamed.
    void fields(Fields& f) { f("amount", amount)("is_asynchronous", is_asynchronous); }
};

class AdjustTokensEvent final : public Event {
public:
    static constexpr EventType PLACE_BET{"AdjustTokensEvent_PLACE_BET"};
    static constexpr EventType WIN_TOKENS{"AdjustTokensEvent_WIN_TOKENS"};

    // The true is handed to the base class. AnalyticTrackingEvent does the same, while the
    // constructors of GUIEvent, ShowPurchaseDialogEvent and PlayerManagerEvent leave that argument
    // out.
    AdjustTokensEvent(EventType type, AdjustTokensVO vo) : Event(type, true), vo(vo) {}
    const AdjustTokensVO vo;
};

/// Something that the publisher counts, in words of the HostWords.
struct AnalyticsVO {
    std::string category, action, label;
    // Narrower than the 64 bits of the token amounts: a number above 2,147,483,647 doesn't fit and
    // has to be dealt with before it is put here.
    std::int32_t value = 0;
    bool isOneTimeEvent = false;

    void fields(Fields& f) {
        f("category", category)("action", action)("label", label)("value", value)("isOneTimeEvent", isOneTimeEvent);
    }
};

class AnalyticTrackingEvent final : public Event {
public:
    static constexpr EventType TRACK{"AnalyticTrackingEvent_TRACK"};

    // The record is taken by value and moved on, which spares a second copy of its three texts.
    // Within the constructor vo means the parameter, so code added to the body would see what the
    // move has left, not the member.
    AnalyticTrackingEvent(EventType type, AnalyticsVO vo) : Event(type, true), vo(std::move(vo)) {}
    const AnalyticsVO vo;
};

class GUIEvent final : public Event {
public:
    static constexpr EventType CASH_OUT{"GUIEvent_CASH_OUT"};
    static constexpr EventType QUIT_GAME{"GUIEvent_QUIT_GAME"};
    static constexpr EventType RELOAD_GAME{"GUIEvent_RELOAD_GAME"};
    static constexpr EventType MORE_PURCHASE_OPTIONS{"GUIEvent_MORE_PURCHASE_OPTIONS"};
    static constexpr EventType INTERFACE_READY{"GUIEvent_INTERFACE_READY"};

    // The parameters may be left out, as for an event that says everything by its type. A listener
    // then gets a default Value and can't count on members in it.
    explicit GUIEvent(EventType type, Value paramsObj = {}) : Event(type), paramsObj(std::move(paramsObj)) {}
    const Value paramsObj;
};

class ShowPurchaseDialogEvent final : public Event {
public:
    static constexpr EventType SHOW_PURCHASE_DIALOG{"ShowPurchaseDialogEvent_SHOW_PURCHASE_DIALOG"};
    // Fixed at compile time, and also the tab that is used when the sender names none.
    static constexpr auto TOKENS = HostWords::of("TAB_TOKENS"); ///< a tab of the dialog

    // With the type alone, the event suggests a minimum of 0 and starts on TOKENS. To choose a
    // tab, the minimum has to be given too, since it comes first.
    explicit ShowPurchaseDialogEvent(EventType type, std::int64_t suggestedMinimum = 0,
                                     std::string_view startTab = TOKENS)
        : Event(type), suggestedMinimum(suggestedMinimum), startTab(startTab) {}
    const std::int64_t suggestedMinimum;
    // A text of its own, though the constructor takes a view: what the view points to may be gone
    // before a listener reads the event.
    const std::string startTab;
};

/// What became of the host's own doings with its player.
class PlayerManagerEvent final : public Event {
public:
    // The game hears these two.
    static constexpr EventType TOKEN_BALANCE_CHANGE{"PlayerManagerEvent_TOKEN_BALANCE_CHANGE"};
    // The type is the prefix and a word that also stands in the list below: "PlayerManagerEvent_"
    // and "PURCHASE_TOKENS_COMPLETE". If the word changes in one place, it has to change in the
    // other.
    static constexpr EventType PURCHASE_TOKENS_COMPLETE{"PlayerManagerEvent_PURCHASE_TOKENS_COMPLETE"};

    /// All that there are, in the host's order. Their types begin with "PlayerManagerEvent_".
    static constexpr std::string_view names[] = {"PLAYERMANAGER_STARTUP_COMPLETE",
                                                 "PLAYERMANAGER_STARTUP_ERROR",
                                                 "GAMESTATE_LOAD_COMPLETE",
                                                 "GAMESTATE_LOAD_ERROR",
                                                 "GAMESTATE_LOAD_FAIL",
                                                 "TOKEN_LOAD_COMPLETE",
                                                 "TOKEN_LOAD_ERROR",
                                                 "TOKEN_LOAD_FAIL",
                                                 "PROFILE_LOAD_COMPLETE",
                                                 "PROFILE_LOAD_ERROR",
                                                 "PROFILE_LOAD_FAIL",
                                                 "FRIENDS_LOAD_COMPLETE",
                                                 "FRIENDS_LOAD_ERROR",
                                                 "FRIENDS_LOAD_FAIL",
                                                 "GAMESTATE_SAVED",
                                                 "GAMESTATE_NOT_SAVED",
                                                 "BET_PLACED_COMPLETE",
                                                 "BET_PLACED_ERROR",
                                                 "BET_PLACED_FAIL",
                                                 "WIN_TOKENS_COMPLETE",
                                                 "WIN_TOKENS_ERROR",
                                                 "WIN_TOKENS_FAIL",
                                                 "PURCHASE_TOKENS_COMPLETE",
                                                 "PURCHASE_TOKENS_ERROR",
                                                 "PURCHASE_TOKENS_FAIL",
                                                 "INVENTORY_LOAD_COMPLETE",
                                                 "INVENTORY_LOAD_ERROR",
                                                 "INVENTORY_LOAD_FAIL",
                                                 "INVENTORY_UPDATE_COMPLETE",
                                                 "INVENTORY_UPDATE_ERROR",
                                                 "INVENTORY_UPDATE_FAIL",
                                                 "PMAP_LOAD_COMPLETE",
                                                 "PMAP_LOAD_ERROR",
                                                 "PMAP_LOAD_FAIL",
                                                 "PMAP_NODE_UPDATE_COMPLETE",
                                                 "PMAP_NODE_UPDATE_ERROR",
                                                 "CHARM_LOAD_COMPLETE",
                                                 "CHARM_LOAD_ERROR",
                                                 "CHARM_UPDATE_COMPLETE",
                                                 "CHARM_UPDATE_ERROR",
                                                 "CHARM_UPDATE_FAIL",
                                                 "TOKEN_BALANCE_CHANGE",
                                                 "GAMESTATE_CHANGE",
                                                 "INVENTORY_CHANGE",
                                                 "GIFT_MESSAGES_CHANGE",
                                                 "PMAP_ITEM_CHANGE",
                                                 "CHARM_ITEM_CHANGE"};

    // The balance has no default, so whoever creates the event must give one for every type,
    // including those that tell of an error.
    PlayerManagerEvent(EventType type, std::int64_t tokenBalance) : Event(type), tokenBalance(tokenBalance) {}
    const std::int64_t tokenBalance;
};

} // namespace zumo
