#pragma once

#include "runtime/display/TextField.h"
#include "slots/core/RoomEvents.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/SlotRoom.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

struct MessageVO {
    std::string text;
    Color textColor = 0; ///< 0: white
};

/// What a shown win pays. Without coins nothing is said.
struct MessageLinePaysVO {
    std::int64_t value = 0;
    int symCount = 0;
    Ref<SymbolSettings> symbol{}; ///< takes the place of the type, in a small picture
    std::string type = "LINE";
};

/// A word for the bar under the reels. Who speaks need not know whether the room has one.
///
///     dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.message = MessageVO{"Good Luck!"}, .gamePays = 0});
struct MessageParts {
    std::optional<MessageVO> message{};
    std::optional<std::int64_t> gamePays{}; ///< of the whole spin; 0: nothing is said
    std::optional<MessageLinePaysVO> linePays{};
};

class MessageEvent final : public GameEvent {
public:
    static constexpr EventType MESSAGE{"MessageBarEvent.message"};
    /// What an update doesn't tell stays as it is.
    enum MessageType { update, reset, resetFreePlaysMessage };

    MessageEvent(EventType type, MessageParts parts) : GameEvent(type), messageType(update), parts(std::move(parts)) {}
    MessageEvent(EventType type, MessageType messageType) : GameEvent(type), messageType(messageType) {}
    const MessageType messageType;
    const MessageParts parts;
};

/// What a server's answer has to say: by itself ("0"), or of one of the bonus games that it brings.
std::optional<MessageVO> scrollMessage(const Value& answer, const std::string& key = "0");

/// A line of text under the reels. From the left: what the shown win pays, whatever there is to say, and what the whole
/// spin pays.
class MessageBar final : public VistrelSprite {
public:
    void initView(const Ref<Texture>& background, const Ref<Texture>& blackPatch);

    void displayText(const MessageVO& message);
    void updateGamePayValue(std::int64_t value);
    void updateLinePayValue(const MessageLinePaysVO& pays);
    /// In the place of what a win pays. Both are never shown together.
    void updateFreePlaysMsg(const std::string& message);
    /// The message of free plays stays.
    void reset();

private:
    void showPicture(const Ref<SymbolSettings>& symbol);

    Ref<TextField> _linePay, _message, _gamePay, _freePlays;
    Ref<Texture> _blackPatch;
    Ref<Sprite> _picture; ///< of the symbol that has won
};

class FreePlaysMessageEvent;

class MessageBarMediator final : public SlotsMediator<MessageBar> {
    void onRegister() override;
    void onMessage(MessageEvent& event);
    void onMachineLoaded(SlotMachineEvent& event);
    void onGamble(GambleMessageEvent& event) { view().displayText({event.text}); }
    void onFreePlays(FreePlaysMessageEvent& event);

    Inject<SlotRoom> room;
    Inject<ConfigManager> config;
    bool _hasFreePlays = false, _hasGreeted = false;
};

} // namespace zumo
