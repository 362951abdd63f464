/*
 * Shows the card gamble: the table, six guesses, a card that turns over, and a strip of earlier
 * cards. The view decides nothing; it dispatches the guess and the clicks, and its owner calls
 * back. A round goes from endChoice to turn, showOutcome and nextTurn, whose end opens the table
 * again through onCardKept. Places come from one row of numbers in the config, read by position,
 * and cards are counted from 1 to 4.
 */
#include "slots/gamble/CardGamble.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/gamble/Layout.h"
#include "slots/shell/Backdrop.h"

namespace zumo {

namespace {
namespace Global = SlotViewConfigGlobalKeys;

// The order matters: the index names the button, option_btn1 for btn_red, and is what choose uses
// to find the guess.
const struct {
    std::string_view role;
    CardGuess guess;
} options[] = {{"btn_red", {"color", 1}},  {"btn_black", {"color", 2}},  {"btn_spade", {"suit", 1}},
               {"btn_heart", {"suit", 2}}, {"btn_diamond", {"suit", 3}}, {"btn_club", {"suit", 4}}};

constexpr int cardBack = 4; ///< the frame of the card's art

std::span<const double> layout(std::size_t from, std::size_t count) {
    return SlotViewConfig::row(Global::GAMBLE_DATA).subspan(from, count);
}
// Reads a pair: place(12) is made of the numbers 12 and 13.
Point place(std::size_t at) { return {layout(at, 2)[0], layout(at, 2)[1]}; }

// For art that the view cannot do without. The glow is optional and is therefore fetched directly.
Ref<Animation> pieceOf(const CardGamble::Art& art, std::string_view role) {
    auto found = art(role);
    if (!found) throw std::runtime_error("the card gamble has no " + std::string(role));
    return found;
}
} // namespace

void CardGamble::build(Clock& clock, const Ref<Texture>& table, const Art& art) {
    _clock = Ref<Clock>(&clock);
    add<Backdrop>(table, Backdrop::drawnOut)->setPosition(place(0));

    const auto texts = layout(2, 6);
    const double width = texts[3], height = texts[5];
    // The config gives left edges and a top, counted from the table, while addText wants the
    // middle. With x 100 and width 80 the middle is at 140.
    for (auto [text, x] : {std::pair{&doubleWin, texts[0]}, std::pair{&quadrableWin, texts[1]}})
        *text = addText(place(0) + Point{x + width / 2, texts[2] + height / 2}, width, height, texts[4]);
    const auto message = SlotViewConfig::row(Global::GAMBLE_MESSAGE);
    _message = addText({message[0], message[1]}, message[2], message[3], message[4]);

    for (std::size_t i = 0; i < std::size(options); ++i)
        _options.push_back(
            addButton(art, options[i].role, fmt::format("option_btn{}", i + 1), [this, i] { choose(i); }));

    const auto cards = pieceOf(art, "card"), symbols = pieceOf(art, "symbol");
    // Frames 0 to 3 are the faces, so card 1 is frame 0.
    for (int i = 0; i < 4; ++i) _faces[i] = cards->getTexture(i), _symbols[i] = symbols->getTexture(i);
    _cardPlace = place(12);
    const auto addCard = [&] {
        auto card = add<Image>(cards->getTexture(cardBack));
        card->centerPivot();
        card->setPosition(_cardPlace);
        return card;
    };
    // The window stays put and cuts off what lies outside; the strip within it is what slides.
    auto window = add<Sprite>();
    window->setPosition(place(14));
    window->setClipRect(Rectangle{layout(17, 4)[0], layout(17, 4)[1], layout(17, 4)[2], layout(17, 4)[3]});
    _history = window->add<Sprite>();
    // Added before the cards, so that it shines from behind them.
    if (_glow = art("glow"); _glow) {
        _glow->centerPivot();
        _glow->setPosition(_cardPlace);
        _glow->setTouchable(false);
        _glow->setAlpha(0);
        addChild(_glow);
    }
    addCard(); // the next one shows while this one is turned
    _revealed = addCard();
    _revealed->setVisible(false);
    // Lies on top, so it hides the revealed card until it has been turned.
    _faceDown = addCard();

    const auto collect = [this] { dispatchNativeEvent(COLLECT_CLICK); };
    auto first = addButton(art, "btn_collect", "collect_btn1", collect);
    // addButton has already added the table's place; this is a further shift on top of it.
    first->setPosition(first->position() + place(10));
    _collectButtons = {first, addButton(art, "btns_close", "close_btn", [this] { dispatchNativeEvent(CLOSE_CLICK); })};
    // The older layouts have room for one under each half.
    if (place(8) != Point{}) {
        _collectButtons.push_back(addButton(art, "btn_collect", "collect_btn2", collect));
        // Set outright, so this place counts from the view's own origin and not from the table's.
        _collectButtons.back()->setPosition(place(8));
    }

    setCurrentWin(stake);
    setAlpha(0);
    animate(*_clock, this, this, 0.3).alpha(1);
}

Ref<Animation> CardGamble::addButton(const Art& art, std::string_view role, std::string name,
                                     std::function<void()> pressed) {
    auto button = pieceOf(art, role);
    button->setName(std::move(name));
    button->setPosition(button->position() + place(0));
    button->addListener(Button::TRIGGERED, this, [pressed = std::move(pressed)](Event&) { pressed(); });
    addChild(button);
    return button;
}

Ref<TextField> CardGamble::addText(Point middle, double width, double height, double size) {
    auto text = add<TextField>(width, height);
    text->setFont("FuturaCondensedExtraBold");
    text->setFontSize(size);
    text->setColor(0xFFF0A0);
    text->setAutoFit(true);
    text->setTouchable(false);
    text->centerPivot();
    text->setPosition(middle);
    return text;
}

void CardGamble::choose(std::size_t option) {
    // The guess stays bright while the others fade to 0.4; onCardKept brings them all back.
    for (std::size_t i = 0; i < _options.size(); ++i) _options[i]->setAlpha(i == option ? 1 : 0.4);
    dispatchNativeEvent<GambleOptionEvent>(OPTION_SELECTED, options[option].guess);
}

void CardGamble::setCurrentWin(std::int64_t win) {
    // A win of 50 shows as 100 and 200: the texts tell what the next guess can bring.
    doubleWin->setText(formatUint(2 * win));
    quadrableWin->setText(formatUint(4 * win));
}

void CardGamble::setCollectEnabled(bool enabled) {
    for (auto& button : _collectButtons) button->setEnabled(enabled);
}

void CardGamble::begin(const std::vector<int>& history) {
    int count = 0;
    // Earlier cards take the places 0, 1, 2 and so on; those of this game go to the negative side.
    for (int card : history) addToHistory(card, count++);
    setTouchable(true);
}

void CardGamble::addToHistory(int card, int place) {
    // Any other number draws nothing, though begin still counts its place.
    if (card < 1 || card > 4) return;
    auto symbol = _history->add<Image>(_symbols[card - 1]);
    // With a symbol 20 wide and a gap of 5, place 2 is at 50 and place -1 at -25.
    symbol->setX(place * (symbol->width() + layout(16, 1)[0]));
}

void CardGamble::endChoice() {
    setTouchable(false);
    setCollectEnabled(false);
    _message->setText("");
}

void CardGamble::turn(int card) {
    ++turnCount;
    // Keeps the index within the four faces: 0 is shown as card 1, and 7 as card 4.
    _card = std::clamp(card, 1, 4);
    _revealed->setTexture(_faces[_card - 1]);
    // nextTurn has left this card small, pale and away from its place, so all of that is set back
    // before it is used again.
    _revealed->setPosition(_cardPlace);
    _revealed->setScaleX(0);
    _revealed->setScaleY(1);
    _revealed->setAlpha(1);
    _revealed->setVisible(true);
    _faceDown->setScaleX(1);
    // The turn is two halves: the back narrows to nothing, and only then does the face widen from
    // nothing.
    animate(*_clock, this, _faceDown.get(), turnTime / 2, ease::quadIn).scaleX(0).onEnd([this] {
        animate(*_clock, this, _revealed.get(), turnTime / 2).scaleX(1);
    });
}

void CardGamble::showOutcome(std::int64_t win, const std::string& message) {
    setCurrentWin(win);
    _message->setText(message);
    // A loss changes the texts but has no glow and no bounce.
    if (win == 0) return;
    if (_glow) {
        _glow->setAlpha(1);
        _glow->setScale(1.2);
        _glow->setRotation(0);
        animate(*_clock, this, _glow.get(), 1.5, ease::linear).scale(1.8).alpha(0).rotation(0.8);
    }
    for (auto& text : {doubleWin, quadrableWin}) {
        text->setScale(1.35);
        animate(*_clock, this, text.get(), 0.5, ease::backOut).scale(1);
    }
}

void CardGamble::nextTurn() {
    // The target is reckoned from where the strip is now, so the last slide has to be over. The
    // shift should match the step in addToHistory: at 25, the strip stands at 50 after turn 2 and
    // the new symbol at -50, which is 0 in the window.
    animate(*_clock, this, _history.get(), 0.3).x(_history->x() + layout(23, 1)[0]);
    const auto target = place(21);
    animate(*_clock, this, _revealed.get(), 0.3)
        .x(target.x)
        .y(target.y)
        .scale(0.2)
        .alpha(0.5)
        .onEnd(&CardGamble::onCardKept);
}

void CardGamble::onCardKept() {
    _revealed->setVisible(false);
    for (auto& option : _options) option->setAlpha(1);
    // turnCount grows with each turn, so the first card goes to place -1, the second to -2.
    addToHistory(_card, -turnCount);
    setCollectEnabled(true);
    setTouchable(true);
}

void CardGamble::fadeOut() {
    // Touches end at once, not only when the view has become invisible.
    setTouchable(false);
    animate(*_clock, this, this, 0.3).alpha(0);
}

} // namespace zumo
