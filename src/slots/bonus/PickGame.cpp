/*
 * Lets the player pick one of several things, reveals it beside what the others held, and then
 * either pays coins or starts free spins with an extra wild or with all ways paying. The mediator
 * loads art, builds the view, offers the things and answers the first pick; timers then lead
 * through an optional prize scene to goOn, where the kinds of prize part. A table row per game
 * decides the kind, texts, sounds and layout. What must survive into the free spins hangs on the
 * view itself, because the screen is cleared before they begin.
 */
#include "slots/bonus/PickGame.h"

#include "runtime/motion/Tween.h"
#include "slots/bonus/Layout.h"
#include "slots/bonus/Sounds.h"
#include "slots/core/Assets.h"
#include "slots/core/Formats.h"
#include "slots/room/Manner.h"
#include "slots/room/RoomModel.h"
#include "slots/shell/Backdrop.h"
#include "slots/shell/Layout.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

namespace {
namespace Room = SlotViewConfigRoomKeys;

// Decides the course after the pick: coins go straight to the end call, the other two lead into
// free spins.
enum class Prize { coins, wild, allWays };

// Rows are filled by position, so a field added or moved here shifts the meaning of what stands in
// the table.
struct PickTheme {
    std::string_view game;
    std::vector<std::string> ids;
    Prize prize;
    // A {} in a line is replaced by the number of spins and their noun.
    std::vector<std::string> lines; ///< where all ways pay the settings have the rest of them
    const LayoutRow& box;           ///< of its things
    std::string_view summary;
    std::string_view loop, appear, pick, outro; ///< sounds
    // At 0 the scene of showPrize is left out and goOn follows the reveal.
    double shows = 0;                           ///< seconds in which the prize has the place for itself
};

const PickTheme pickThemes[] = {
    {".splashdance.yellow.BonusGameYellowFish",
     {},
     Prize::coins,
     {"YELLOW FISH ‘BUBBLE’ BONUS!", "PICK A BUBBLE TO REVEAL", "YOUR INSTANT AWARD!"},
     Room::BONUS_BUBBLE,
     "yellow_summary_popup",
     sound::REEF_MUSIC,
     sound::REEF_BUBBLES,
     sound::REEF_BUBBLE_BURSTS,
     sound::REEF_END},
    {".splashdance.BonusGameRedFish",
     {"7"},
     Prize::wild,
     {"RED FISH 'EXTRA WILD' BONUS!", "YOU WON {}", "pick a clam to reveal extra wild symbol"},
     Room::BONUS_CLAM,
     "red_summary_popup",
     sound::REEF_MUSIC,
     sound::REEF_BUBBLES,
     sound::REEF_CLAM_OPENS,
     sound::REEF_END,
     3},
    {".splashdance.BonusGameBlueFish",
     {"8"},
     Prize::allWays,
     {"BLUE FISH ‘243’ BONUS!"},
     Room::BONUS_BUBBLE,
     "blue_summary_popup",
     sound::REEF_MUSIC,
     sound::REEF_BUBBLES,
     sound::REEF_BUBBLE_BURSTS,
     sound::REEF_END},
    {".coral.BonusGameClams",
     {"43"},
     Prize::coins,
     {"WHICH CLAM HAS YOUR PEARL?", "PICK ONE TO REVEAL", "YOUR INSTANT AWARD!"},
     Room::BONUS_CLAM,
     "bonus_result",
     sound::REEF_MUSIC,
     sound::REEF_BUBBLES,
     sound::REEF_CLAM_OPENS,
     sound::REEF_END},
    {".midnightexpresso.bongos.BonusGameBongos",
     {},
     Prize::coins,
     {"BONGO SOLO BONUS!", "HIT A BONGO TO REVEAL YOUR INSTANT REWARD!"},
     Room::BONUS_DRUM,
     "bongos_summary_popup",
     sound::CAFE_MUSIC,
     "",
     sound::CAFE_PICK,
     sound::CAFE_END},
    {".midnightexpresso.artiste.BonusGameArtiste",
     {"14"},
     Prize::wild,
     {"ARTISTE BONUS!", "YOU WON {}!", "PICK A CANVAS FOR YOUR EXTRA WILD SYMBOL"},
     Room::BONUS_CANVAS,
     "artiste_summary_popup",
     sound::CAFE_MUSIC,
     "",
     sound::CAFE_PICK,
     sound::CAFE_END,
     5},
    {".midnightexpresso.BonusGameRadical",
     {"15"},
     Prize::allWays,
     {"RADICAL ‘243’ BONUS!"},
     Room::BONUS_FRAME,
     "radical_summary_popup",
     sound::CAFE_MUSIC,
     "",
     sound::CAFE_PICK,
     sound::CAFE_END},
};

const PickTheme& pickTheme(const BonusGameDataVO& vo) { return lineOf(pickThemes, &PickTheme::game, vo.game); }

/// Where a thing lies.
struct PickPlace {
    // For frames this is the upper left corner; build turns it into a middle once the thing's size
    // is known.
    Point at;
    double size = 1, turn = 0;
    bool isCorner = false; ///< and not its middle
};

/// Each kind of things has a word of its own in the settings.
std::vector<PickPlace> pickPlaces(const Value& assets) {
    std::vector<PickPlace> places;
    // A copy, so that sorting leaves the settings as they are.
    auto things = (assets.has("clams") ? assets["clams"] : assets["bubbles"]).items();
    // Things are added in this order, so a higher scale_order lies further in front. Equal ones
    // keep the order of the settings.
    std::ranges::stable_sort(things, {}, [](auto& thing) { return number(thing["scale_order"], 0); });
    for (auto& thing : things) {
        auto& at = thing["position"];
        places.push_back(
            {{number(at["x"], 0), number(at["y"], 0)}, number(thing["scaling"], 1), number(thing["turn"], 0)});
    }
    // Frames are plain lists of x, y, size and turn, where the others have named fields. They come
    // after the others, and the index over both is what names a thing when it is picked.
    for (auto& frame : assets["frames"]["pos"].items())
        places.push_back({{number(frame[0], 0), number(frame[1], 0)}, number(frame[2], 1), number(frame[3], 0), true});
    return places;
}

/// Its middle lies on its parent's origin.
void center(DisplayObject& object) {
    object.centerPivot();
    object.setPosition(0, 0);
}

/// Places are told for a stage 1280 wide.
double unit() { return SlotViewConfig::unit(); }

// Rigs differ in the animations they have, and this question is how a bubble is told from other
// rigs.
bool canPlay(const SpriterMC& rig, std::string_view animation) {
    const auto names = rig.getAnimationNames();
    return std::ranges::find(names, animation) != names.end();
}
void playOn(SpriterMC& rig, const char* animation, bool loop) {
    rig.setAnimationByName(animation, false);
    rig.setLoop(loop);
    // Starts the animation from its beginning, whatever frame the one before had reached.
    rig.setCurrentFrame(0);
    rig.play();
}
} // namespace

// The first picture is the closed thing, the second the open one, and the third lies in front of
// what is inside. Only the first is required.
BonusThing::BonusThing(std::vector<Ref<Texture>> looks) : _looks(std::move(looks)) {
    if (_looks.empty()) throw std::runtime_error("a thing has no picture");
    _picture = add<Image>(_looks[0]);
    center(*_picture);
}

BonusThing::BonusThing(const std::string& rig) {
    // Also where the rig cannot be had, there is something to tap.
    const double side = SlotViewConfig::value(Room::BONUS_THING);
    // Invisible, but it gives a rig that is small or not yet loaded an area of at least
    // BONUS_THING on each side.
    auto finger = add<Quad>(side, side);
    finger->setAlpha(0);
    center(*finger);
    _rig = SpriterMCFactory::generateInstance(rig, SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
    addChild(_rig);
    // The callback holds a plain pointer: a Ref kept inside the rig's own callback would make the
    // rig own itself.
    _rig->whenReady([rig = _rig.get()] {
        if (canPlay(*rig, "bbl_floating")) playOn(*rig, "bbl_floating", true);
    });
}

// Pictures change to their open look, or stay if there is just one. A picked bubble plays its
// touch and then glows, another picked rig plays once, and an unpicked one jumps to its end; an
// unpicked bubble goes on floating.
void BonusThing::open(bool isPicked) {
    if (!_rig) return _picture->setTexture(_looks[_looks.size() > 1 ? 1 : 0]);
    const bool isBubble = canPlay(*_rig, "bbl_touch");
    if (isPicked && isBubble) {
        _rig->addListener(SpriterMC::COMPLETE, this, [this](Event&) {
            // Removed before the glow starts, so that a later COMPLETE does not start it over
            // again.
            _rig->removeListeners(this);
            playOn(*_rig, "bbl_glow_floating", true);
        });
        playOn(*_rig, "bbl_touch", false);
    } else if (isPicked) {
        _rig->setLoop(false);
        _rig->play();
    } else if (!isBubble) {
        // Shows it open at once, without the movement that is kept for the picked one.
        _rig->setCurrentFrame(_rig->numFrames() - 1);
    }
}

void BonusThing::put(const Ref<DisplayObject>& content, const LayoutRow& box) {
    const auto place = SlotViewConfig::row(box);
    content->centerPivot();
    // The smaller ratio keeps the proportions and lets both sides fit: 300 by 100 in a box of 118
    // by 118 is scaled by 118 / 300, about 0.39.
    content->setScale(std::min(place[2] / content->width(), place[3] / content->height()));
    content->setPosition(place[0], place[1]);
    addChild(content);
    // Added after the content so that it covers its edges, as the front of a frame does.
    if (_looks.size() > 2) center(*add<Image>(_looks[2]));
}

void BonusThing::burst(Clock& clock) {
    // A rig with a burst of its own plays it; anything else shrinks and fades in 0.3 seconds.
    if (_rig && canPlay(*_rig, "bbl_bust")) return playOn(*_rig, "bbl_bust", false);
    animate(clock, this, this, 0.3).scale(0.01).alpha(0);
}

// Sets up what the place games share: clock, backdrop, swaying host and text lines. It must run
// before say or anything that uses the clock or the screen.
void BonusPlace::buildPlace(const Ref<Texture>& place, const SlotRoom& room, const std::vector<std::string>& lines,
                            Clock& clock) {
    _clock = Ref<Clock>(&clock);
    const double u = unit();
    // All that belongs to the place goes under this one sprite, so clear can remove it in one go
    // without touching what hangs on the view.
    _screen = add<Sprite>();
    // Added first, so that it lies behind the rest.
    if (place) _screen->add<Backdrop>(place);
    if (auto picture = room.picture(vo().asset("host"))) {
        auto host = _screen->add<Image>(picture);
        host->centerPivot();
        auto& at = vo().assets["hostPos"];
        host->setPosition(number(at[0], 0), number(at[1], 0));
        // The motion runs from this tilt to its opposite and back, so the host sways evenly around
        // the upright.
        host->setRotation(-0.05);
        animate(clock, this, host, 1.9, ease::quadInOut)
            .y(host->y() - 16 * u)
            .rotation(0.05)
            .repeat(Motion::forever)
            .yoyo();
    }
    // At least three fields are made even for fewer lines, because say fills existing fields and
    // makes none; later texts may be longer than the first.
    for (std::size_t i = 0; i < std::max<std::size_t>(3, lines.size()); ++i) {
        auto line = _screen->add<TextField>(1040 * u, (i ? 50 : 90) * u, "",
                                            TextStyle{.font = "FuturaCondensedExtraBold",
                                                      .size = (i ? 34 : 64) * u,
                                                      .color = i ? 0xFFFFFFu : 0xFFE04Au,
                                                      .outlineWidth = (i ? 6 : 9) * u,
                                                      .outlineColor = 0x1A1030});
        line->setAutoFit(true);
        line->centerPivot();
        // In units, the title stands at 134 and the next lines at 158 + 46 = 204 and 158 + 92 =
        // 250.
        line->setPosition(640 * u, (i ? 158 + 46 * static_cast<double>(i) : 134) * u);
        _lines.push_back(line);
    }
    say(lines);
}

void BonusPlace::say(const std::vector<std::string>& lines) {
    // Fields without a line are emptied, so old text does not stay behind; lines beyond the fields
    // are dropped.
    for (std::size_t i = 0; i < _lines.size(); ++i) _lines[i]->setText(i < lines.size() ? lines[i] : "");
}

void BonusPlace::clear() {
    // The exchange lets a second call pass without effect, which gameEndCallListener relies on
    // after free spins.
    if (auto screen = std::exchange(_screen, nullptr)) screen->cleanUp();
    // The fields went with the screen. With the list empty, a later say does nothing.
    _lines.clear();
}

// Calls back within this call if the room has the picture or none is named, and otherwise after
// loading. Callers must be ready for both, and for a null picture, with which buildPlace leaves
// the backdrop out.
void BonusPlaceMediator::loadPlace(std::function<void(const Ref<Texture>&)> take) {
    const auto name = vo().asset("bg_asset_id");
    if (auto picture = room->picture(name); picture || name.empty()) return take(picture);
    loadPicture(name, std::move(take));
}

void BonusPickGame::build(const Ref<Texture>& place, const SlotRoom& room, std::size_t count,
                          const std::vector<std::string>& lines, const LayoutRow& box, Clock& clock) {
    buildPlace(place, room, lines, clock);
    // Only the address is kept, as reveal needs it later, so the row must outlive the view; those
    // of the table do.
    _box = &box;
    for (auto& [at, size, turn, isCorner] : pickPlaces(vo().assets)) {
        // The settings may have more places than the server has things; the rest stay empty.
        if (_things.size() == count) break;
        Thing thing{thingAt(room, _things.size()), size};
        _screen->addChild(thing.all);
        // A corner is moved by half the size, which has to be read before the turn and the zero
        // scale below change it.
        thing.all->setPosition(isCorner ? at + Point{thing.all->width(), thing.all->height()} * 0.5 : at);
        thing.all->setRotation(turn);
        // Stays out of sight until offer lets it grow.
        thing.all->setScale(0);
        _things.push_back(thing);
    }
}

// Looks for a picture set shared by the frames, then for one per place, then for that of the
// bongos. If no name is found, the thing is made from the rig that showIntro loaded.
Ref<BonusThing> BonusPickGame::thingAt(const SlotRoom& room, std::size_t place) const {
    auto& assets = vo().assets;
    auto& frames = assets["frames"];
    const bool hasCovers = frames.has("asset_id");
    const auto name = text(hasCovers                 ? frames["asset_id"]
                           : frames.has("asset_ids") ? frames["asset_ids"][place]
                                                     : assets["bongos_asset_ids"]);
    if (name.empty()) return make<BonusThing>(THING);
    auto model = room.animations().getAnimationModel(name);
    if (!model) throw std::runtime_error(fmt::format("it has no pictures \"{}\"", name));
    auto looks = model->textures;
    // Only a set with a shared asset_id has a third picture that serves as a cover; elsewhere it
    // is cut off, or put would lay it over the content. Shorter sets stay as they are.
    looks.resize(std::min<std::size_t>(looks.size(), hasCovers ? 3 : 2));
    return make<BonusThing>(looks);
}

void BonusPickGame::offer() {
    for (std::size_t i = 0; i < _things.size(); ++i) {
        auto& thing = *_things[i].all;
        // Each starts a tenth of a second after the one before, so they pop up in turn.
        animate(*_clock, this, &thing, 0.4, ease::backOut).scale(_things[i].size).delay(0.1 * static_cast<double>(i));
        // Takes 1.6, 1.8 or 2 seconds depending on the index, so neighbours do not bob in step.
        animate(*_clock, this, &thing, 1.6 + 0.2 * static_cast<double>(i % 3), ease::quadInOut)
            .y(thing.y() - 14 * unit())
            .repeat(Motion::forever)
            .yoyo();
        thing.addListener(TouchEvent::TOUCH, this, [this, i](Event& event) {
            auto& touch = dynamic_cast<TouchEvent&>(event);
            // The exchange runs only for a touch that begins on the thing. The first one sets the
            // flag and is reported; later ones on whatever thing find it set and are ignored.
            if (touch.on(*_things[i].all, TouchPhase::began) && !std::exchange(_picked, true))
                dispatchNativeEvent<PickEvent>(PICKED, i);
        });
    }
}

void BonusPickGame::reveal(std::size_t picked, const PickFace& prize, const std::vector<PickFace>& others) {
    // Hands out the other faces in order to the things that were not picked. With thing 1 of three
    // picked, thing 0 gets the first and thing 2 the second; if the faces run out, the remaining
    // things stay closed.
    auto other = others.begin();
    for (std::size_t i = 0; i < _things.size(); ++i) {
        if (i == picked)
            open(_things[i], prize, true);
        else if (other != others.end())
            open(_things[i], *other++, false);
    }
}

void BonusPickGame::open(Thing& thing, const PickFace& face, bool isPrize) {
    // Ends the bobbing and any growing still under way, which would otherwise work against the
    // scaling below.
    stopMotionsOf(thing.all.get());
    const auto box = SlotViewConfig::row(*_box);
    Ref<DisplayObject> content;
    // A picture goes before the text of a face, which is used only without one.
    if (face.picture) {
        content = make<Image>(face.picture);
    } else {
        auto words = make<TextField>(box[2], box[3], face.text,
                                     TextStyle{.font = "FuturaCondensedExtraBold",
                                               .size = 60 * unit(),
                                               .color = isPrize ? 0xFFF04Au : 0xFFFFFFu,
                                               .outlineWidth = 8 * unit(),
                                               .outlineColor = 0x2A1040});
        words->setAutoFit(true);
        content = words;
    }
    thing.all->open(isPrize);
    thing.all->put(content, *_box);
    content->setAlpha(0);
    animate(*_clock, this, content, 0.3).alpha(1).delay(0.15);
    if (isPrize) {
        // Added once more to come in front of its neighbours, since it grows to 1.35 of its size
        // and would otherwise slip under later ones.
        _screen->addChild(thing.all);
        animate(*_clock, this, thing.all, 0.5, ease::backOut).scale(thing.size * 1.35);
    } else {
        animate(*_clock, this, thing.all, 0.5).scale(thing.size * 0.85).alpha(0.7);
    }
}

void BonusPickGame::showPrize(const Ref<Texture>& prize, const std::vector<std::string>& lines) {
    // The member is emptied before the things are cleaned up, so the view keeps no reference to
    // them.
    for (auto& thing : std::exchange(_things, {})) thing.all->cleanUp();
    say(lines);
    // Without a picture the lines alone make up the scene.
    if (!prize) return;
    const auto place = SlotViewConfig::row(Room::BONUS_PRIZE);
    auto picture = _screen->add<Image>(prize);
    picture->centerPivot();
    picture->setPosition(place[0], place[1]);
    picture->setScale(0);
    // The longer side gets the size in the row: 460 by 300 with a size of 230 is scaled by 0.5.
    animate(*_clock, this, picture, 0.5, ease::backOut).scale(place[2] / std::max(prize->width(), prize->height()));
}

void BonusPickGame::showWays(const Ref<DisplayObject>& badge, const LayoutRow& place) {
    // At most one badge is shown: a new one takes the place of the old, and null just removes it.
    if (_ways) _ways->removeFromParent();
    _ways = badge;
    if (!badge) return;
    // Hangs on the view and not on the screen, so it is still there during the free spins.
    addChild(badge);
    badge->setTouchable(false);
    badge->centerPivot();
    const auto row = SlotViewConfig::row(place);
    // A row with a third value sets the width, one with two leaves the badge at its natural size.
    // The width is read before the scale goes to 0.
    const auto scale = row.size() > 2 ? row[2] / badge->width() : 1;
    badge->setPosition(row[0], row[1]);
    badge->setScale(0);
    animate(*_clock, this, badge, 0.6, ease::backOut).scale(scale);
}

void BonusPickGameMediator::showIntro() {
    // All free spins were played before the game was cut off: only the end is missing.
    if (pickTheme(vo()).prize != Prize::coins && whole(initData()["feature_pending_count"]) <= 0)
        return makeGameEndCall();
    // Asked for before the place, because building the place may make things from this rig.
    if (auto rig = vo().asset("scml_asset_ids"); !rig.empty())
        loadRig(BonusPickGame::THING, rig, "bubble", text(vo().assets["clams"][0]["path"]));
    loadPlace([this](auto& place) { onPlace(place); });
}

std::vector<std::string> BonusPickGameMediator::lines() const {
    // A copy, so that filling in the numbers does not alter the table.
    auto lines = pickTheme(vo()).lines;
    const auto count = whole(initData()["feature_pending_count"]);
    const auto spins = fmt::format("{} {}", count, nounFor(count, "FREE SPIN"));
    for (auto& line : lines)
        if (auto at = line.find("{}"); at != std::string::npos) line.replace(at, 2, spins);
    // These follow the title of the row, and can make more lines than stay while picking;
    // onIntroComplete deals with that.
    if (pickTheme(vo()).prize == Prize::allWays)
        for (auto& line : vo().assets["text"].items()) lines.push_back(text(line));
    return lines;
}

void BonusPickGameMediator::onPlace(const Ref<Texture>& place) {
    auto& theme = pickTheme(vo());
    // The server lists what the others hold, or all of them.
    const auto things = theme.prize == Prize::allWays ? initData()["map"].size() + 1 : initData()["list"].size();
    screen().build(place, *room, things, lines(), theme.box, *clock);
    if (theme.prize == Prize::allWays) screen().showWays(badge(false), Room::SD_243_WAYS_PICK);
    // In place before offer makes the things tappable.
    listenToView(BonusPickGame::PICKED, &BonusPickGameMediator::onPick);
    playLoop(std::string(theme.loop), "bonus_bg_loop");
    introPopupCallback();
}

// May return null if neither the game nor the animations have a picture; showWays accepts that.
// The moving star is tried only for the place by the reels.
Ref<DisplayObject> BonusPickGameMediator::badge(bool aboveReels) const {
    // There some rooms have a star that moves.
    if (auto star = aboveReels ? room->rig("all_way_star_scml") : nullptr) {
        star->setLoop(false);
        star->play();
        return star;
    }
    auto picture = room->picture(vo().asset("ways"));
    if (!picture) picture = room->animations().getTexture("243-way-pays_ipad3");
    return picture ? make<Image>(picture) : nullptr;
}

void BonusPickGameMediator::onIntroComplete() {
    constexpr std::size_t fewLines = 3;
    constexpr double reads = 3.5; // seconds
    auto offer = [this] {
        playSound(std::string(pickTheme(vo()).appear), "bubble_grow");
        screen().offer();
    };
    // With up to three lines the things are offered at once. Longer texts stay for 3.5 seconds,
    // then are cut to three, and say empties the fields left over.
    auto said = lines();
    if (said.size() <= fewLines) return offer();
    // Some of them are there to be read before.
    after(reads, [this, offer, said]() mutable {
        said.resize(fewLines);
        screen().say(said);
        offer();
    });
}

PickFace BonusPickGameMediator::face(const Value& value) const {
    switch (pickTheme(vo()).prize) {
    case Prize::wild: {
        // A picture named in the settings for this symbol goes before the one from the room's
        // symbols.
        auto own = room->picture(text(vo().assets["symbol_asset_ids"][text(value)]));
        return {own ? own : room->symbols().get(text(value))->image, ""};
    }
    // An amount of zero is shown as the word, not as a number.
    case Prize::coins: return {nullptr, whole(value) ? formatUint(whole(value)) : "ALL!"};
    // Gives three rows of text, the count, FREE and the noun that suits the count.
    case Prize::allWays: return {nullptr, text(value) + "\nFREE\n" + nounFor(whole(value), "SPIN")};
    }
    return {};
}

void BonusPickGameMediator::onPick(PickEvent& event) {
    guard([&] {
        auto& theme = pickTheme(vo());
        playSound(std::string(theme.pick), "bonus_pick");
        auto& pick = initData()["pick"];
        std::vector<PickFace> others;
        // Tells whether the picked value has been left out yet. With a list of 5, 10, 5, 20 and a
        // pick of 5, only the first 5 is dropped and the others are 10, 5, 20. The map is without
        // the pick, so nothing of it may be dropped.
        bool passed = theme.prize == Prize::allWays; // whose list is without the pick
        for (auto& value : initData()[theme.prize == Prize::allWays ? "map" : "list"].items())
            if (passed || !looselyEqual(value, pick))
                others.push_back(face(value));
            else
                passed = true;
        screen().reveal(event.thing, face(pick), others);
        if (theme.prize == Prize::allWays) {
            // Some may have been played already, before the game was cut off.
            const auto spins = whole(initData()["feature_pending_count"]);
            screen().say({theme.lines[0], fmt::format("YOU WON {} {}", spins, nounFor(spins, "FREE SPIN"))});
        }
        // Leaves three seconds to look at what was revealed before going on.
        after(3, [this] { pickTheme(vo()).shows > 0 ? showPrize() : goOn(); });
    });
}

// Gives the won wild the place for itself. The title of the row comes first; the first line from
// the settings follows with the symbol's description before it, and the rest are taken as they
// are.
void BonusPickGameMediator::showPrize() {
    auto symbol = room->symbols().get(text(initData()["pick"]));
    std::vector<std::string> lines{pickTheme(vo()).lines[0]};
    for (auto& line : vo().assets["text"].items())
        lines.push_back(lines.size() == 1 ? symbol->description + " " + text(line) : text(line));
    screen().showPrize(symbol->image, lines);
    after(pickTheme(vo()).shows, [this] { goOn(); });
}

// Coins end the game here. The other prizes clear the screen, set up the machine and start the
// spins, which lead to gameEndCallListener later.
void BonusPickGameMediator::goOn() {
    auto prize = pickTheme(vo()).prize;
    if (prize == Prize::coins) {
        endGame();
        return makeGameEndCall(Value::record({{"coins", ""}, {"winning", text(initData()["winning"])}}));
    }
    screen().clear();
    FreeSpinsVO spins(vo().id, initData());
    spins.background = "";
    if (prize == Prize::wild) {
        const auto wild = text(initData()["pick"]);
        auto face = room->pictureOf(*room->symbols().get(wild), "wild_", 1);
        // Symbol and picture are captured by value, since prepare is called with the machine after
        // this block has ended.
        spins.prepare = [wild, face](auto& machine) { machine.paintWild(wild, face); };
    }
    if (prize == Prize::allWays) {
        tellFreeSpins(spins.pending);
        // Holds for the room's model and not for this game alone, so tidyUp has to take it back.
        room->model().setGamePaysAllWays(true);
        // Replaces the badge shown while picking. It comes after the clear and goes to the left if
        // something else stands to the right of the reels.
        screen().showWays(badge(true),
                          side->isFree(MachineSide::right) ? Room::SD_243_WAYS : Room::BONUS_BADGE_AT_LEFT);
    }
    playFreeSpins(std::move(spins));
}

void BonusPickGameMediator::gameEndCallListener(const Value& answer) {
    auto& theme = pickTheme(vo());
    stopSound("bonus_bg_loop");
    playSound(std::string(theme.outro), "bonus_result");
    // After coins the place is still up; after free spins it has gone already and this does
    // nothing.
    screen().clear();
    showWin(theme.summary, answer);
}

std::int64_t BonusPickGameMediator::summaryStays() const {
    constexpr std::int64_t afterFreeSpins = 4;
    // Only games with an extra wild have a stay of their own; the others keep that of the base
    // class.
    return pickTheme(vo()).prize == Prize::wild ? afterFreeSpins : BonusPlaceMediator::summaryStays();
}

void BonusPickGameMediator::tidyUp() {
    stopSound("bonus_bg_loop");
    // The model is touched only while the room is open; turning the setting off does no harm where
    // it was not on.
    if (room->isOpen()) room->model().setGamePaysAllWays(false);
}

// Reports the spins still pending, which goOn passes on before they start, together with empty
// picks.
void ClassicPickGameMediator::tellFreeSpins(int pending) {
    tellGameStart(Value::record({{"freespins_pending", pending}, {"picks", nullptr}}));
}

void installPickGames(BonusGames& games, Manners& manners) {
    // Swaps the class for classic rooms, so the loop below names the base mediator alone.
    manners.inClassicRooms([](Manner& classic) { classic.replace<BonusPickGameMediator, ClassicPickGameMediator>(); });
    for (auto& theme : pickThemes) games.add<BonusPickGame, BonusPickGameMediator>(std::string(theme.game), theme.ids);
}

} // namespace zumo
