/*
 * Shows what a room has to say in one line of text under the reels. Events reach the mediator,
 * whose two flags decide what a greeting or a message of free plays may still change, and it hands
 * the parts on to setters that write one field each. The win and the message of free plays share
 * the left end, so filling one empties the other. initView has to run before any setter, as it
 * makes the fields that they write to.
 */
#include "slots/room/MessageBar.h"

#include "slots/core/Formats.h"
#include "slots/player/FreePlaysEvent.h"
#include "slots/room/Layout.h"
#include "slots/settings/ConfigManager.h"
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

namespace {
namespace Room = SlotViewConfigRoomKeys;
}

std::optional<MessageVO> scrollMessage(const Value& answer, const std::string& key) {
    // One message for all, or one for each.
    const auto part = [&](const Value& said) -> const Value& {
        // A list is read by position and a record by name: key "2" takes the third entry of a
        // list, or the entry called "2" of a record. Anything else is one value for every key.
        if (said.isList()) return said[whole(Value(key))];
        return said.isRecord() ? said[key] : said;
    };
    // What a meter of free spins has got goes before what the spin has to say.
    const auto& collected = answer["feature_data"]["bonus_data"]["free_spins_msg"];
    // Only the answer itself, key "0", can be overruled by the collected text, and only if that
    // text isn't empty. A bonus game's key goes straight to its own words.
    const auto& words = key != "0" || text(collected).empty() ? part(answer["scroll_message"]) : collected;
    if (!present(words)) return {};
    // A missing colour becomes 0, which displayText shows as white. The number is held within 0
    // and 0xFFFFFF before the cast, so a negative or oversized one can't turn into some other
    // colour.
    const auto color = std::clamp(number(part(answer["scroll_message_color"]), 0), 0.0, double(0xFFFFFF));
    return MessageVO{text(words), static_cast<Color>(color)};
}

void MessageBar::initView(const Ref<Texture>& background, const Ref<Texture>& blackPatch) {
    setTouchable(false);
    setY(SlotViewConfig::value(Room::MACHINE_MSG_BAR));
    if (background) add<Image>(background)->setPosition(SlotViewConfig::point(Room::MACHINE_MSG_BAR_BG));
    _blackPatch = blackPatch;
    // By each field: its x, an unused number, the size of its letters, its width and height.
    auto places = SlotViewConfig::row(Room::MACHINE_MSG_BAR_TXT);
    // The fields are listed in the order of the layout's rows. Each takes five numbers and moves
    // on by five, so the layout must hold at least 20; another order here would swap their places.
    for (auto [field, align] : {std::pair{&_linePay, Align::start},
                                {&_message, Align::center},
                                {&_gamePay, Align::end},
                                {&_freePlays, Align::start}}) {
        *field = add<TextField>(places[3], places[4], "",
                                TextStyle{.font = "HelveticaCondensedBold", .size = places[2], .color = 0xFFFFFF});
        (*field)->setX(places[0]);
        (*field)->setAlign(align, Align::end);
        (*field)->setWrap(false);
        (*field)->setAutoFit(true);
        places = places.subspan(5);
    }
}

void MessageBar::displayText(const MessageVO& message) {
    _message->setColor(message.textColor ? message.textColor : 0xFFFFFF);
    _message->setText(message.text);
}

void MessageBar::updateGamePayValue(std::int64_t value) {
    _gamePay->setText(value == 0 ? "" : "GAME PAYS " + formatUint(value));
}

void MessageBar::updateLinePayValue(const MessageLinePaysVO& pays) {
    // The picture is settled first, because the text below asks _picture whether there really is
    // one. A symbol without an image leaves it null, and the type is written instead.
    showPicture(pays.value == 0 ? nullptr : pays.symbol);
    // Without coins it stops before the message of free plays is touched. updateFreePlaysMsg and
    // reset rely on that when they clear the win through here.
    if (pays.value == 0) return _linePay->setText("");
    _freePlays->setText("");
    const auto room = std::string(9, ' '); // for the picture
    // Three symbols that pay 500 give "3", nine spaces and "PAYS 500" with a picture, or "LINE
    // PAYS 500" without one.
    _linePay->setText((_picture ? fmt::to_string(pays.symCount) + room : pays.type + " ") + "PAYS " +
                      formatUint(pays.value));
}

void MessageBar::showPicture(const Ref<SymbolSettings>& symbol) {
    // The old picture goes before anything is checked, so a null symbol simply clears it.
    if (_picture) _picture->removeFromParent();
    _picture = nullptr;
    if (!symbol || !symbol->image) return;
    const auto& texture = *symbol->image;
    const auto patch = SlotViewConfig::rectangle(Room::MACHINE_MSG_BAR_BLACK_PATCH);
    _picture = add<Sprite>();
    if (_blackPatch) {
        auto behind = _picture->add<Image>(_blackPatch);
        // The height follows the symbol's own proportions, not the layout's rectangle: a patch 40
        // wide behind a texture of 100 by 50 becomes 20 high.
        behind->setSize(patch.width, patch.width * texture.height() / texture.width());
        behind->setPosition(patch.x, patch.y);
    }
    auto image = _picture->add<Image>(symbol->image);
    // The symbol fills nine tenths of the patch's width: with a patch of 40 and a texture 100 wide
    // the scale is 0.36.
    image->setScale(0.9 * patch.width / texture.width());
    image->setPosition(SlotViewConfig::point(Room::MACHINE_MSG_BAR_SPRITER));
}

void MessageBar::updateFreePlaysMsg(const std::string& message) {
    // Only a message with words drives out the win. An empty one clears its own field and leaves
    // the win standing.
    if (!message.empty()) updateLinePayValue({});
    _freePlays->setText(message);
}

void MessageBar::reset() {
    displayText({});
    updateGamePayValue(0);
    updateLinePayValue({});
}

void MessageBarMediator::onRegister() {
    auto& pool = *config->animationsPool;
    view().initView(pool.getTexture("message_bar_0001"), pool.getTexture("black_patch_square"));
    listen(MessageEvent::MESSAGE, &MessageBarMediator::onMessage);
    listen(SlotMachineEvent::STATE_LOADED, &MessageBarMediator::onMachineLoaded);
    listen(GambleMessageEvent::GAMBLE_MESSAGES, &MessageBarMediator::onGamble);
    listen(FreePlaysMessageEvent::MESSAGE, &MessageBarMediator::onFreePlays);
}

void MessageBarMediator::onMessage(MessageEvent& event) {
    if (event.messageType == MessageEvent::reset) return view().reset();
    // Outside free plays every update clears their message. While they run it takes
    // resetFreePlaysMessage, or a win that pays something.
    if (event.messageType == MessageEvent::resetFreePlaysMessage || !_hasFreePlays) view().updateFreePlaysMsg("");
    if (event.parts.message) view().displayText(*event.parts.message);
    // This asks whether the part was given, not what it is: 0 empties the field, while a missing
    // part leaves it alone.
    if (event.parts.gamePays) view().updateGamePayValue(*event.parts.gamePays);
    if (event.parts.linePays) view().updateLinePayValue(*event.parts.linePays);
}

void MessageBarMediator::onMachineLoaded(SlotMachineEvent& event) {
    // Later a machine is only loaded anew, while the bar has something else to say.
    if (std::exchange(_hasGreeted, true)) return;
    if (auto message = scrollMessage(event.data())) view().displayText(*message);
}

void MessageBarMediator::onFreePlays(FreePlaysMessageEvent& event) {
    // A machine's greeting takes the whole bar.
    if (event.areActive && !_hasFreePlays) view().displayText({});
    // Set after the test above, which needs the old value: only the change into free plays wipes
    // the middle text, not each later message.
    _hasFreePlays = event.areActive;
    view().updateFreePlaysMsg(event.message);
}

} // namespace zumo
