/*
 * Runs a pick game in which the player opens cards or pockets until two show the same picture. The
 * mediator loads the pictures and has build() lay out the board. The server's last record already
 * holds the next face, so reveal() answers a tap at once, and the following face is fetched
 * afterwards. If the opened face completes the pair, nothing more is fetched: revealOthers() opens
 * the rest, and the end call follows. The mediator keeps _next, _remaining and _matched; the
 * screen keeps the things and the last face shown.
 */
#include "slots/machines/shields/Pairs.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/Assets.h"
#include "slots/core/Formats.h"
#include "slots/machines/shields/Layout.h"
#include "slots/machines/shields/Sounds.h"
#include "slots/shell/Backdrop.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

namespace Room = SlotViewConfigRoomKeys;

// What sets one game apart from the other. Both others and ends count from the tap, so ends must
// be the larger: with 1.5 and 4 seconds the fully opened board can be looked at for 2.5.
struct PairsTheme {
    std::string_view game;
    std::string_view pick, remaining;         ///< as the server calls them
    std::string_view music, open, match, end; ///< sounds
    double volume;                            ///< of the music
    /// Cards turn over; else the face rises out of the thing.
    bool turns;
    /// After the second of a pair has been opened: when the others follow, and when the server is told.
    double others, ends;
    std::string_view summary; ///< the popup's part; without one the screen itself says what was won
    const LayoutRow& values;
};

namespace {
const PairsTheme pairsThemes[] = {
    {.game = ".roadtrip.postcard.BonusGameRTPostcard",
     .pick = "pick_card",
     .remaining = "remainning_cards",
     .music = sound::COAST_MUSIC,
     .open = sound::COAST_CARD,
     .match = sound::COAST_ARRIVAL,
     .end = sound::COAST_END,
     .volume = 0.6,
     .turns = true,
     .others = 1.5,
     .ends = 4,
     .summary = "",
     .values = Room::BONUS_POSTCARD_GAME_RT_POS},
    {.game = ".gotham.watch.BonusGameWatch",
     .pick = "pick_watch",
     .remaining = "remainning_watches",
     .music = sound::FOG_MUSIC,
     .open = sound::FOG_POCKET,
     .match = sound::FOG_PURSE_SWELLS,
     .end = sound::FOG_END,
     .volume = 0.8,
     .turns = false,
     .others = 1.5,
     .ends = 5,
     .summary = "bonusGTMSummarry",
     .values = Room::BONUS_GOTHAM_WATCH_POS},
};
const PairsTheme& pairsTheme(const BonusGameDataVO& vo) { return lineOf(pairsThemes, &PairsTheme::game, vo.game); }

// With the pivot in the middle, positions mean centres, and a card that loses its width closes
// evenly from both sides.
Ref<Image> addCentred(Sprite& to, const Ref<Texture>& texture) {
    auto image = to.add<Image>(texture);
    image->setPivot(texture->width() / 2, texture->height() / 2);
    return image;
}
} // namespace

void BonusGamePairs::build(const PairsTheme& theme, const Ref<Texture>& place, const AnimationsPool& pictures,
                           Digits digits, Clock& clock) {
    // Only the address is kept, so the theme must outlive the screen, as the rows of pairsThemes
    // do.
    _theme = &theme;
    _clock = Ref<Clock>(&clock);
    _digits = std::move(digits);
    auto& assets = vo().assets;
    auto texturesOf = [&](const Value& animation) {
        auto model = pictures.getAnimationModel(text(animation));
        return model ? model->textures : std::vector<Ref<Texture>>();
    };
    // Each card has its own picture, watches have one animation for all.
    _faces = texturesOf(assets["watch"]["id"]);
    for (auto& face : assets["imgInfo"].items())
        if (auto textures = texturesOf(face["id"]); !textures.empty()) {
            // mapIndex counts from 1: a 3 fills _faces[2] and lengthens the list if need be, while
            // 0 is passed over. Gaps stay null, and open() then adds no picture.
            const auto number = static_cast<std::size_t>(whole(face["mapIndex"]));
            if (_faces.size() < number) _faces.resize(number);
            if (number > 0) _faces[number - 1] = textures[0];
        }
    auto closed = texturesOf(assets["backCard"]);
    // Glow and advice may be lacking, these may not: closed.back() and closed[0] below would read
    // from an empty list.
    if (_faces.empty() || closed.empty() || _digits.usual.empty()) throw std::runtime_error("its pictures are missing");
    if (auto light = texturesOf(assets["glow"]); !light.empty()) _light = light[0];

    // Goes to the very bottom, because addFrame() may have put a frame on the screen already.
    addChildAt(make<Backdrop>(place, Backdrop::drawnOut), 0);
    for (auto* advice : {"bottumText", "headerText"})
        if (auto textures = texturesOf(assets[advice]["id"]); !textures.empty())
            addCentred(*this, textures[0])->setPosition(number(assets[advice]["x"], 0), number(assets[advice]["y"], 0));
    _things = add<Sprite>();
    if (theme.turns) {
        for (auto& at : assets["cardPosInfo"].items())
            addThing(closed.back(), {number(at["xPos"], 0), number(at["yPos"], 0)}, number(at["turned"], 0));
    } else {
        auto places = SlotViewConfig::row(Room::WATCH_POCKETS);
        // The row is read in pairs: 310, 386 is the first pocket, and twelve numbers make six.
        for (std::size_t i = 0; i + 1 < places.size(); i += 2) addThing(closed[0], {places[i], places[i + 1]}, 0);
    }
    // Comes last, since it scales and moves _things with what it holds.
    if (_frame) layOnFrame(place);
}

// To be called before build(), which looks at _frame to decide whether the smaller layout is
// needed.
void BonusGamePairs::addFrame(const Ref<Texture>& frame) {
    auto& at = vo().assets["bg2"];
    _frame = addCentred(*this, frame);
    _frame->setPosition(number(at["x"], 0), number(at["y"], 0));
}

/// The place lies on its frame, smaller than without one, and all that can be opened on the place.
void BonusGamePairs::layOnFrame(const Ref<Texture>& place) {
    const auto inFrame = SlotViewConfig::row(Room::WATCH_PLACE_IN_FRAME);
    const Point middle{inFrame[0], inFrame[1]}, things{inFrame[4], inFrame[5]};
    // The smaller ratio wins, so that neither side sticks out.
    const auto fitting = [&](double width, double height) { return std::min(inFrame[2] / width, inFrame[3] / height); };
    auto picture = make<Image>(place);
    picture->centerPivot();
    picture->setPosition(middle);
    picture->setScale(fitting(place->width(), place->height()));
    // Right above the frame, and so beneath the advice and the things, which were added after it.
    addChildAt(picture, indexOf(_frame.get()) + 1);
    // By the numbers in the layout, the pockets want 900 by 580 and get 870 by 479, so the size is
    // the smaller of 0.967 and 0.826. The position then brings their middle, 640, 500, onto the
    // frame's: 643 - 640 * 0.826 is about 114, and 387 - 500 * 0.826 about -26.
    const double size = fitting(inFrame[6], inFrame[7]);
    _things->setScale(size);
    _things->setPosition(middle - things * size);
}

void BonusGamePairs::addThing(const Ref<Texture>& closed, Point at, double turned) {
    Thing thing{.all = _things->add<Sprite>(), .closed = nullptr};
    thing.closed = addCentred(*thing.all, closed);
    thing.all->setPosition(at);
    thing.all->setRotation(turned);
    thing.all->setScale(0);
    thing.all->setHandCursor(true);
    // They pop up one after another, the first after 0.3 seconds and the sixth after 0.65.
    animate(*_clock, this, thing.all, 0.4, ease::backOut).scale(1).delay(0.3 + 0.07 * static_cast<double>(_all.size()));
    // Keeps the index and not a reference, because the list still grows while things are added.
    thing.all->addListener(TouchEvent::TOUCH, this, [this, i = _all.size()](Event& event) {
        auto& touch = dynamic_cast<TouchEvent&>(event);
        // What is open already no longer responds, and a touch counts when it begins.
        if (_all[i].face || !touch.on(*_all[i].all, TouchPhase::began)) return;
        // Set before the event goes out, as reveal() reads it in response.
        _touched = i;
        dispatchNativeEvent(TAPPED);
    });
    _all.push_back(thing);
}

void BonusGamePairs::reveal(const Value& face) {
    // When a game that was cut off is restored, nobody has tapped, so the first thing still closed
    // is taken. If none is left, the search yields the list's size and the next line returns.
    if (_touched >= _all.size() || _all[_touched].face)
        _touched = static_cast<std::size_t>(
            std::ranges::find(_all, nullptr, [](auto& thing) { return thing.face.get(); }) - _all.begin());
    if (_touched >= _all.size()) return;
    open(_all[_touched], face);
    // Once the pair is complete this is the winning face, which revealOthers() and celebrate()
    // rely on.
    _last = face.clone();
}

void BonusGamePairs::open(Thing& thing, const Value& face) {
    thing.image = whole(face["image"]);
    thing.coins = whole(face["value"]);
    thing.face = make<Sprite>();
    // Images count from 1, so image 3 is _faces[2]. An image of 0 becomes a huge index, which the
    // next line turns into no picture.
    const auto picture = static_cast<std::size_t>(thing.image - 1);
    const auto look = picture < _faces.size() ? _faces[picture] : nullptr;
    const bool hasRig = SpriterMCFactory::has(WATCH);
    if (look && !hasRig) addCentred(*thing.face, look);
    auto show = make<Timeline>(this);
    if (_theme->turns) {
        thing.all->addChild(thing.face);
        // The closed side narrows to nothing in 0.2 seconds, then the face widens from nothing in
        // 0.25, which together look like one turn.
        thing.face->setScaleX(0);
        show->then(tween(this, thing.closed, 0.2).scaleX(0));
        show->then(tween(this, thing.face, 0.25, ease::backOut).scaleX(1));
    } else if (hasRig) {
        thing.closed->setVisible(false); // the rig brings the pocket along
        thing.all->addChild(thing.face);
        addWatch(thing, look);
    } else {
        thing.all->addChildAt(thing.face, 0); // out of the pocket, and behind it
        thing.face->setScale(0.7);
        // Only the pockets' row has this fourth number; cards turn over and do not get here.
        const double rises = SlotViewConfig::row(_theme->values)[3];
        show->then(tween(this, thing.face, 0.6, ease::backOut).y(-rises).scale(1));
    }
    const double size = write(thing, _digits.usual);
    // write() has already set the size that fits. The number is hidden again and grows to that
    // size as the last step of the opening.
    thing.value->setScale(0);
    show->then(tween(this, thing.value, 0.2, ease::backOut).scale(size));
    show->start(*_clock);
}

void BonusGamePairs::addWatch(Thing& thing, const Ref<Texture>& dial) {
    constexpr std::size_t dialFile = 4;
    auto place = SlotViewConfig::row(Room::WATCH_RIG);
    thing.watch = SpriterMCFactory::generateInstance(WATCH);
    thing.watch->setTexture(dialFile, dial);
    thing.watch->setPosition(place[0], place[1]);
    thing.watch->setScale(place[2]);
    thing.face->addChild(thing.watch);
    // revealOthers() sets _isOver before it opens the rest, so those move differently from the
    // ones the player picked.
    playWatch(thing, _isOver ? "pocketFadeOut" : "watchUp", false);
}

void BonusGamePairs::playWatch(Thing& thing, const char* animation, bool loop) {
    thing.watch->setAnimationByName(animation, false);
    thing.watch->setLoop(loop);
    thing.watch->play();
}

double BonusGamePairs::write(Thing& thing, const std::vector<Ref<Texture>>& digits) {
    // A thing is written on again when its digits change, and the old number has to go first.
    if (thing.value) thing.value->cleanUp();
    auto values = SlotViewConfig::row(_theme->values);
    thing.value = thing.all->add<DigitalNumberSprite>(digits);
    thing.value->setGrouped(true);
    thing.value->setValue(static_cast<double>(thing.coins));
    thing.value->setPosition(values[0], values[1]);
    // Shrinks but never enlarges: where 200 is allowed, a number 250 wide gets 0.8, and one 120
    // wide stays at 1.
    const double size = std::min(1.0, values[2] / thing.value->width());
    thing.value->setScale(size);
    return size;
}

/// The same, but nobody looks there any more.
void BonusGamePairs::dim(Sprite& part) {
    // The tint starts after 0.7 seconds and takes 0.5. lose() relies on that sum.
    for (auto& child : part.children())
        if (auto* image = dynamic_cast<Image*>(child.get()))
            animate(*_clock, this, image, 0.5).color(0x777777).delay(0.7);
        else if (auto* sprite = dynamic_cast<Sprite*>(child.get()))
            dim(*sprite);
}

void BonusGamePairs::lose(Thing& thing) {
    // The delay plus the duration in dim(); change them together. The opening, at most 0.8 seconds
    // long, is over by then too, so the number that write() replaces is no longer growing.
    constexpr double dark = 1.2; // seconds until it is
    dim(*thing.all);
    // The reference holds because build() has added all things by now, and the list does not grow
    // any more.
    if (!_digits.lost.empty()) _clock->after(dark, this, [this, &thing] { write(thing, _digits.lost); });
}

// Closed things get the remaining faces in the order of the layout. Usually two things show the
// last image and isAlone is false. If only one does, a closed thing left over after the faces have
// run out is opened as its partner, and exchange() sees to it that this happens once.
void BonusGamePairs::revealOthers(const Value& faces) {
    // A game that was cut off may have begun anew: then the first of the pair is closed again.
    bool isAlone = std::ranges::count(_all, whole(_last["image"]), &Thing::image) < 2;
    std::size_t next = 0;
    _isOver = true;
    for (auto& thing : _all) {
        // Asked before open(), so that one of the remaining cards is not celebrated for bearing
        // the same image.
        bool hasWon = thing.face && thing.image == whole(_last["image"]);
        if (!thing.face && next < faces.size())
            open(thing, faces[next++]);
        else if (!thing.face && std::exchange(isAlone, false))
            open(thing, _last), hasWon = true;
        if (hasWon)
            celebrate(thing);
        else
            lose(thing);
    }
}

void BonusGamePairs::celebrate(Thing& thing) {
    // Adding it again brings it to the top, where its neighbours do not cover it as it swells.
    _things->addChild(thing.all);
    // Both of the pair show the value of the last face, whatever the first one was opened with.
    thing.coins = whole(_last["value"]);
    if (!_digits.won.empty()) write(thing, _digits.won);
    if (thing.watch) playWatch(thing, "winAnimation", true);
    if (_light) {
        auto light = addCentred(*thing.all, _light);
        // Behind everything else of this thing, so the light shows only round its edges.
        thing.all->setChildIndex(light.get(), 0);
        animate(*_clock, this, light, 6, ease::linear).rotation(2 * std::numbers::pi).repeat(Motion::forever);
    }
    animate(*_clock, this, thing.all, 0.4, ease::quadInOut).scale(1.2).repeat(Motion::forever).yoyo();
}

void BonusGamePairs::sayWon(std::int64_t coins) {
    auto box = SlotViewConfig::row(Room::PAIRS_WON);
    auto won = add<TextField>(box[2], box[3], "You Won\n" + formatUint(coins),
                              TextStyle{.font = "FuturaCondensedExtraBold",
                                        .size = box[4],
                                        .color = 0xFFF04A,
                                        .outlineWidth = box[4] * 0.14,
                                        .outlineColor = 0x2A1030});
    won->setAutoFit(true);
    won->centerPivot();
    won->setPosition(box[0], box[1]);
    won->setScale(0);
    animate(*_clock, this, _things, 0.4).alpha(0.25);
    animate(*_clock, this, won, 0.5, ease::backOut).scale(1);
}

void BonusGamePairsMediator::init() {
    const auto loadPlace = [this] {
        loadPicture(text(vo().assets["bg"]["id"]), [this](auto& place) { onPlace(place); });
    };
    // A frame is loaded before the place, because onPlace() builds the board right away and
    // build() has to know of it. The callback takes loadPlace by value, as it may run after init()
    // has returned.
    if (auto frame = text(vo().assets["bg2"]["id"]); frame.empty())
        loadPlace();
    else
        loadPicture(frame, [this, loadPlace](auto& picture) {
            screen().addFrame(picture);
            loadPlace();
        });
    constexpr auto watch = BonusGamePairs::WATCH;
    // A room without this parameter does without the rig, and open() lets the plain picture rise
    // instead.
    if (auto rig = room->getParam(watch); !rig.empty()) loadRig(watch, rig, watch, std::string(watch) + "/");
    playLoop(std::string(pairsTheme(vo()).music), "bonus_bg_loop", pairsTheme(vo()).volume);
}

void BonusGamePairsMediator::onPlace(const Ref<Texture>& place) {
    BonusGamePairs::Digits digits{room->pictures("whiteNum"), room->pictures("dollarNum"), room->pictures("greyNum")};
    // The game's own digits are used for cards, or where the room has no usual ones. They come in
    // one look, so celebrate() and lose() find their sets empty and leave the number as it was
    // written.
    if (auto own = room->animations().getAnimationModel(vo().asset("numbers"));
        own && (pairsTheme(vo()).turns || digits.usual.empty()))
        digits = {own->textures, {}, {}};
    screen().build(pairsTheme(vo()), place, room->animations(), std::move(digits), *clock);
    listenToView(BonusGamePairs::TAPPED, [this](Event&) { guard([this] { onTap(); }); });
    introPopupCallback();
}

void BonusGamePairsMediator::onIntroComplete() {
    takeOver(initData());
    _matched &= initData().has("match_status"); // the first card alone is no pair
    // A game that was cut off goes on: what lay open then, lies open now.
    for (std::int64_t i = 0; i < whole(initData()["turned"]); ++i) screen().reveal(initData()["deck"][i]);
}

void BonusGamePairsMediator::takeOver(const Value& record) {
    auto& theme = pairsTheme(vo());
    // Describes the card that has not been tapped yet, so _matched, set below, tells whether that
    // one will complete the pair.
    _next = record[theme.pick].clone();
    _remaining = record[theme.remaining].clone();
    // A record without this key counts as matched, which is why onIntroComplete() also asks
    // whether the key is there.
    _matched = text(record["match_status"]) != "false";
}

void BonusGamePairsMediator::onTap() {
    auto& theme = pairsTheme(vo());
    // No further tap until the answer has come: gameStartCallListener() opens the screen again
    // half a second after it. After a match it stays closed.
    screen().setOpen(false);
    playSound(std::string(theme.open), "pair_open");
    screen().reveal(_next);
    // Still speaks of the card just opened, as the next record has not been taken over yet.
    if (!_matched) return makeGameStartCall();
    playSound(std::string(theme.match), "pair_matched");
    after(theme.others, [this] { screen().revealOthers(_remaining); });
    after(theme.ends, [this] {
        endGame();
        makeGameEndCall();
    });
}

void BonusGamePairsMediator::gameStartCallListener(const Value& answer) {
    takeOver(answer);
    after(0.5, [this] { screen().setOpen(true); });
}

void BonusGamePairsMediator::gameEndCallListener(const Value& answer) {
    auto& theme = pairsTheme(vo());
    const auto won = whole(answer["bonusActualWins"]);
    stopSound("bonus_bg_loop");
    playSound(std::string(theme.end), "summary_sound");
    if (!theme.summary.empty()) return showSummary(theme.summary, Value::record({{"winnings", won}}));
    screen().sayWon(won);
    // This theme has no popup whose closing could carry the game on, so the callback is made from
    // here, after the text has stood for a while.
    after(3, [this] { summaryPopupCallback(); });
}

void installPairs(BonusGames& games) {
    // One screen and one mediator serve both games; pairsTheme() finds the row again by the name
    // registered here.
    for (auto& theme : pairsThemes) games.add<BonusGamePairs, BonusGamePairsMediator>(std::string(theme.game));
}

} // namespace zumo
