/*
 * Builds the two bars of the clam round and keeps them up to date: the best players on the left,
 * the clams and their clock on the right. Both wait beyond the screen's edges and slide between
 * two places that SideBarBase works out once. Places come partly from the fixed layout rows and
 * partly from the round's settings, where they are texts. init() creates the parts that the
 * setters change, so it has to run first; only the clock may be missing. Server values end up as
 * frames, texts and clip widths.
 */
#include "slots/rounds/clams/ClamBars.h"

#include "runtime/core/Json.h"
#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/reels/MachineRecords.h"
#include "slots/rounds/clams/Layout.h"

namespace zumo {

namespace {
namespace R = SlotViewConfigRoomKeys;
constexpr double slideTime = 0.6;

TextStyle letters(double size, Color color, bool isBold) {
    return {.font = isBold ? "FuturaCondensedBold" : "FuturaCondensed",
            .size = size,
            .color = color,
            .align = Align::center};
}
// `size` holds width, height and letter size, `place` only x and y: {112, 20, 16} at {4, 3} gives
// a field of 112 by 20 at (4, 3) with letters of 16.
TextLine lineOf(const LayoutRow& size, const LayoutRow& place, Color color) {
    auto row = SlotViewConfig::row(size);
    auto at = SlotViewConfig::point(place);
    return {{at.x, at.y, row[0], row[1]}, letters(row[2], color, true)};
}

/// Settings tell places as texts: "x,y" or "x,y,width,height".
Rectangle placeOf(const Value& told) {
    auto parts = splitList(text(told));
    // A text with only "x,y" is padded to four parts, so that width and height can be read without
    // going past the end. Parts after the fourth are dropped.
    parts.resize(4);
    const auto at = [&](std::size_t i) { return number(Value(parts[i]), 0); };
    return {at(0), at(1), at(2), at(3)};
}
void putAt(DisplayObject& thing, const Value& told) {
    auto place = placeOf(told);
    thing.setPosition(place.x, place.y);
}
} // namespace

SideBarBase::SideBarBase(Clock& clock, const LayoutRow& hidden, const LayoutRow& shown)
    : _clock(clock), _hidden(SlotViewConfig::point(hidden)), _shown(SlotViewConfig::point(shown)) {
    const double screenEdge = SlotViewConfig::screen().x; // may be further out than the board's
    // The hidden place moves outwards, whichever side the bar is on. With a screen edge of -100, a
    // left bar hidden at -180 goes to -280, and a right bar hidden at 1280 goes to 1380.
    _hidden.x += _hidden.x < _shown.x ? screenEdge : -screenEdge;
    setPosition(_hidden.x, _hidden.y);
}

void SideBarBase::slideTo(Point place) { animate(_clock, this, this, slideTime).x(place.x).y(place.y); }

LeftBarPlayer::LeftBarPlayer(const RoundArt& art) : PlayerTile(art.faces, art.defaultFace) {
    addChild(art("left_slot_bg"));
    auto face = SlotViewConfig::rectangle(R::LBPLAYER_SET_DATA_IMG_RECT);
    // The picture's rectangle is relative to its container, so both offsets are added: (34, 23)
    // and (0, 0) put it at (34, 23). Only the width, 52, is handed on as its size.
    build(SlotViewConfig::point(R::LBPLAYER_PIC_CONTAINER_POSITION) + Point{face.x, face.y}, face.width,
          lineOf(R::LBPLAYER_PLAYERNAME_TXT, R::LBPLAYER_PLAYERNAME_TXT_POSITION, 0xD2D2D2),
          lineOf(R::LBPLAYER_CLAMS_TXT, R::LBPLAYER_CLAMS_TXT_POSITION, 0xFFFF00));
    setVisible(false);
}

// Null only hides the tile; its old texts stay until the next player is shown.
void LeftBarPlayer::setData(const TopPlayer* player) {
    setVisible(player);
    if (player) show(player->picture, restrictNameLength(player->name, 7), fmt::format("{} Clams", player->score));
}

LeftBar::LeftBar(Clock& clock) : SideBarBase(clock, R::ANIM_START_POINT, R::ANIM_END_POINT) {}

void LeftBar::init(const RoundArt& art) {
    auto row = SlotViewConfig::row(R::PLAYERS_POS);
    for (std::size_t i = 0; i < MAX_PLAYERS; ++i) {
        _players.push_back(add<LeftBarPlayer>(art));
        // The row holds x, the first y and the step. With {6, 10, 99} the third tile stands at y =
        // 10 + 2 * 99 = 208.
        _players.back()->setPosition(row[0], row[1] + static_cast<double>(i) * row[2]);
    }
    addChild(art("left_bg")); // a frame around them
}

// Sorts by rank, not by the order of the list: rank 1 goes to the first tile. Ranks outside 1 to 5
// are skipped, a rank without a player hides its tile, and of two players with the same rank the
// later one is shown. The pointers lead into `players` and are used only during this call.
void LeftBar::setPlayers(const std::vector<TopPlayer>& players) {
    std::array<const TopPlayer*, MAX_PLAYERS> best{};
    for (auto& player : players)
        if (player.rank >= 1 && player.rank <= static_cast<std::int64_t>(MAX_PLAYERS))
            best[static_cast<std::size_t>(player.rank - 1)] = &player;
    for (std::size_t i = 0; i < MAX_PLAYERS; ++i) _players[i]->setData(best[i]);
}

// The same animation is used twice: frame 0 lies below as the empty bar, and the filling's frame
// lies above it in a sprite of its own, which is clipped to show the progress.
void RightBarClamsProgress::init(const AnimationModel& art, const Value& place) {
    add<Animation>(art)->gotoAndStop(0);
    _fill = add<VistrelSprite>();
    auto filling = _fill->add<Animation>(art);
    filling->gotoAndStop(static_cast<int>(whole(place["frame"])));
    _full = placeOf(place["clip"]);
    // Sets the first clip, of no width. Without it the whole filling would be seen before any
    // value arrives.
    setCurrentValue(0);
}

// Neither redraws the bar nor limits the present value again; that happens in the next
// setCurrentValue(). A negative maximum becomes 0, which keeps the clamp there valid.
void RightBarClamsProgress::setMaxVal(std::int64_t most) { _most = std::max<std::int64_t>(most, 0); }

/// A clam that wants nothing is full.
void RightBarClamsProgress::setCurrentValue(std::int64_t value) {
    _value = std::clamp<std::int64_t>(value, 0, _most);
    auto seen = _full;
    // The width shrinks in proportion: 30 of 120 leaves a quarter, so 20 of a full width of 80. A
    // maximum of 0 skips the division and leaves the full width.
    if (_most > 0) seen.width *= static_cast<double>(_value) / static_cast<double>(_most);
    _fill->setClipRect(seen);
}

void RightBarClams::init(const RoundArt& art, const Value& place) {
    const auto animation = [&](std::string_view name) {
        auto found = cast<Animation>(art(name));
        // Thrown out of init(), so that a clam is not built with a missing picture; the mediator
        // logs it, and the round goes on.
        if (!found) throw DataError(fmt::format("the clams have no \"{}\"", name));
        found->stop();
        return found;
    };
    _ground = animation("right_slots");
    addChild(_ground);
    _openFrame = static_cast<int>(whole(place["active"]));
    _closedFrame = static_cast<int>(whole(place["inactive"]));
    auto title = animation("right_titles");
    title->setCurrentFrame(static_cast<int>(whole(place["title"]["frame"])));
    putAt(*title, place["title"]["pos"]);
    addChild(title);
    _progress = add<RightBarClamsProgress>();
    _progress->init(*art.animations.getAnimationModel(text(art.names["progress_bars"])), place["progress"]);
    putAt(*_progress, place["progress"]["pos"]);
    auto field = placeOf(place["winnings"]["dimension"]);
    _winnings =
        add<TextField>(field.width, field.height, "0", letters(number(place["winnings"]["size"], 0), 0xFFFFFF, false));
    _winnings->setAutoFit(true);
    _winnings->setWrap(false);
    _winnings->setPosition(field.x, field.y);
    putAt(*this, place["pos"]);
    auto shade = SlotViewConfig::point(R::ACTIVE_MASK_BOUNDRY);
    // Added last, so that it darkens everything else in the clam while that is closed.
    _shade = add<Quad>(shade.x, shade.y, 0);
    _shade->setAlpha(0.5);
    setActive(false);
}

void RightBarClams::setActive(bool isOpen) {
    _ground->setCurrentFrame(isOpen ? _openFrame : _closedFrame);
    _shade->setVisible(!isOpen);
}

void RightBarClams::setWinnings(std::int64_t coins) { _winnings->setText(formatUint(coins)); }

void RightBarClams::update(const Value& clam) {
    setActive(text(clam["Status"]) != "NotStarted");
    // The maximum has to come before the value, which is clamped to it. With an old maximum of 100
    // and a new one of 200, 150 collected would otherwise be cut to 100.
    _progress->setMaxVal(whole(clam["SymbolsRequired"]));
    // Without a Jackpot in the record the sum shown so far stays.
    if (clam.has("Jackpot")) setWinnings(whole(clam["Jackpot"]));
    _progress->setCurrentValue(whole(clam["SymbolsCollected"]));
}

// Keeps the maximum, which the next round's start sets anew.
void RightBarClams::reset() {
    setActive(false);
    setWinnings(0);
    _progress->setCurrentValue(0);
}

RightBar::RightBar(Clock& clock) : SideBarBase(clock, R::RIGHTBAR_ANI_START_POSITION, R::RIGHTBAR_ANI_END_POSITION) {}

void RightBar::init(const RoundArt& art, const Value& settings) {
    auto all = add<VistrelSprite>();
    addChild(art("right_bg")); // a frame around them
    // The first in the settings is the last to be filled, and lies above the others.
    auto& places = settings["right_slots"].items();
    // Going backwards makes _clams[0] the last of the settings, the one that is filled first, and
    // adds the first of the settings on top. clam() and the mediator's sharing out of symbols both
    // depend on this order.
    for (auto place = places.rbegin(); place != places.rend(); ++place) {
        _clams.push_back(all->add<RightBarClams>());
        _clams.back()->init(art, *place);
    }
    auto digits = art.animations.getAnimationModel(text(settings["animations"]["text_num"]));
    auto colon = art.animations.getAnimation(text(settings["animations"]["text_colon"]));
    if (!digits || !colon) throw DataError("the clams have no clock");
    const auto number = [&](const LayoutRow& place, const LayoutRow& offset) {
        auto shown = add<DigitalNumberSprite>(digits->textures);
        constexpr double scale = 0.45;
        shown->setMinNumOfDigits(2);
        shown->setOffset(SlotViewConfig::value(offset));
        shown->setScale(scale);
        auto at = SlotViewConfig::point(place);
        shown->setPosition(at.x, at.y);
        return shown;
    };
    _minutes = number(R::RIGHTBAR_TIMER_MINTXT_POSITION, R::RIGHTBAR_TIMER_MINTXT_OFFSET);
    _seconds = number(R::RIGHTBAR_TIMER_SECTXT_POSITION, R::RIGHTBAR_TIMER_SECTXT_OFFSET);
    auto at = SlotViewConfig::point(R::RIGHTBAR_TIMER_COLONTXT_POSITION);
    colon->setPosition(at.x, at.y);
    addChild(colon);
    setTime(0);
}

RightBarClams* RightBar::clam(std::string_view name) const {
    constexpr std::array<std::string_view, 3> names{"Bronze", "Silver", "Gold"};
    // For an unknown name find() gives the end, thus place 3, which fails the test below. The
    // second test covers settings with fewer than three clams.
    const auto place = static_cast<std::size_t>(std::ranges::find(names, name) - names.begin());
    return place < names.size() && place < _clams.size() ? _clams[place].get() : nullptr;
}

void RightBar::setTime(std::int64_t seconds) {
    if (!_minutes || !_seconds) return; // the settings were not complete
    // Less than nothing counts as 0. 125 seconds give 2 minutes and 5 seconds; hours are not split
    // off, so 3600 gives 60 minutes.
    const auto left = std::max<std::int64_t>(seconds, 0);
    _minutes->setText(fmt::to_string(left / 60));
    _seconds->setText(fmt::to_string(left % 60));
}

void RightBar::reset() {
    for (auto& clam : _clams) clam->reset();
    setTime(0);
}

} // namespace zumo
