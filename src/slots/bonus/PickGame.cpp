#include "slots/bonus/PickGame.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Assets.h"
#include "slots/core/Formats.h"
#include "slots/room/RoomModel.h"
#include "slots/shell/Layout.h"

namespace zumo {

namespace {
enum class Prize { coins, wild, allWays, multiplier };

struct Theme {
    std::string_view game;
    std::vector<std::string> ids;
    Prize prize;
    std::vector<std::string> lines;
    std::string_view summary;
    std::string_view loop, appear, pick, outro; ///< sounds
};

const Theme themes[] = {
    {".splashdance.yellow.BonusGameYellowFish",
     {},
     Prize::coins,
     {"YELLOW FISH ‘BUBBLE’ BONUS!", "PICK A BUBBLE TO REVEAL", "YOUR INSTANT AWARD!"},
     "yellow_summary_popup",
     "S_170",
     "S_164",
     "S_165",
     "S_163"},
    {".splashdance.BonusGameRedFish",
     {"7"},
     Prize::wild,
     {"RED FISH 'EXTRA WILD' BONUS!", "YOU WON {} FREE SPINS", "pick a clam to reveal extra wild symbol"},
     "red_summary_popup",
     "S_170",
     "S_164",
     "S_166",
     "S_163"},
    {".splashdance.BonusGameBlueFish",
     {"8"},
     Prize::allWays,
     {"BLUE FISH ‘243’ BONUS!", "FREE SPINS IN WHICH EVERY WAY PAYS", "pick a bubble to see how many"},
     "blue_summary_popup",
     "S_170",
     "S_164",
     "S_165",
     "S_163"},
    {".splashdance.purple.BonusGamePurpleFish",
     {"9"},
     Prize::multiplier,
     {"PURPLE FISH ‘MULTIPLIER’ BONUS!", "YOU WON {} FREE SPINS", "pick a bubble: it multiplies all that they win"},
     "purple_summary",
     "S_170",
     "S_164",
     "S_165",
     "S_163"},
    {".midnightexpresso.bongos.BonusGameBongos",
     {},
     Prize::coins,
     {"BONGO SOLO BONUS!", "HIT A BONGO TO REVEAL YOUR INSTANT REWARD!"},
     "bongos_summary_popup",
     "S_276",
     "",
     "S_278",
     "S_279"},
    {".midnightexpresso.artiste.BonusGameArtiste",
     {"14"},
     Prize::wild,
     {"ARTISTE BONUS!", "YOU WON {} FREE SPINS!", "PICK A CANVAS FOR YOUR EXTRA WILD SYMBOL"},
     "artiste_summary_popup",
     "S_276",
     "",
     "S_278",
     "S_279"},
    {".midnightexpresso.BonusGameRadical",
     {"15"},
     Prize::allWays,
     {"RADICAL ‘243’ BONUS!", "FREE SPINS IN WHICH EVERY WAY PAYS", "pick a frame to see how many"},
     "radical_summary_popup",
     "S_276",
     "",
     "S_278",
     "S_279"},
    {".midnightexpresso.poet.BonusGamePoet",
     {"16"},
     Prize::multiplier,
     {"POET BONUS!", "YOU WON {} FREE SPINS!", "pick a verse: it multiplies all that they win"},
     "poet_outro",
     "S_276",
     "",
     "S_278",
     "S_279"},
};

const Theme& themeOf(const BonusGameDataVO& vo) { return *std::ranges::find(themes, vo.game, &Theme::game); }

/// Its middle lies on its parent's origin.
void center(DisplayObject& object) {
    object.centerPivot();
    object.setPosition(0, 0);
}

/// Places are told for a stage 1280 wide.
double unit() { return SlotViewConfig::point(SlotViewConfigGlobalKeys::DEVICE_RESOLUTION).x / 1280; }
} // namespace

void BonusPickGame::build(const Ref<Texture>& place, const Ref<Texture>& thing, std::size_t count,
                          const std::vector<std::string>& lines, Clock& clock) {
    _clock = Ref<Clock>(&clock);
    const double u = unit();
    _screen = add<Sprite>();
    if (place)
        _screen->add<Image>(place);
    else
        _screen->add<Quad>(1280 * u, 800 * u, 0x1A0640);
    for (std::size_t i = 0; i < 3; ++i) {
        auto line = _screen->add<TextField>(1120 * u, (i ? 50 : 90) * u, "");
        line->setFont("FuturaCondensedExtraBold");
        line->setFontSize((i ? 34 : 64) * u);
        line->setColor(i ? 0xFFFFFF : 0xFFE04A);
        line->setAutoFit(true);
        line->centerPivot();
        line->setPosition(640 * u, (i ? 178 + 46 * static_cast<double>(i) : 150) * u);
        _lines.push_back(line);
    }
    say(lines);
    for (std::size_t i = 0; i < count; ++i) {
        auto thingHere = _screen->add<Sprite>();
        if (thing) center(*thingHere->add<Image>(thing));
        // A gentle arc, so that they do not stand in a queue.
        double along = count > 1 ? static_cast<double>(i) / static_cast<double>(count - 1) : 0.5;
        thingHere->setPosition((166 + 948 * along) * u, (500 - 60 * std::sin(along * M_PI) + (i % 2 ? 70 : 0)) * u);
        thingHere->setScale(0);
        _things.push_back(thingHere);
    }
}

void BonusPickGame::say(const std::vector<std::string>& lines) {
    for (std::size_t i = 0; i < _lines.size(); ++i) _lines[i]->setText(i < lines.size() ? lines[i] : "");
}

void BonusPickGame::offer() {
    for (std::size_t i = 0; i < _things.size(); ++i) {
        auto& thing = *_things[i];
        Ref<Motion> grow = animate(*_clock, this, &thing, 0.4, ease::backOut).scale(1);
        grow->setDelay(0.1 * static_cast<double>(i));
        Ref<Motion> floating = animate(*_clock, this, &thing, 1.6 + 0.2 * static_cast<double>(i % 3), ease::quadInOut)
                                   .y(thing.y() - 18 * unit());
        floating->setRepeat(Motion::forever);
        floating->setYoyo(true);
        thing.addListener(TouchEvent::TOUCH, this, [this, i](Event& event) {
            auto& touch = dynamic_cast<TouchEvent&>(event);
            if (touch.on(*_things[i], TouchPhase::began) && !std::exchange(_picked, true))
                dispatchNativeEvent<PickEvent>(PICKED, i);
        });
    }
}

void BonusPickGame::reveal(std::size_t picked, const PickFace& prize, const std::vector<PickFace>& others) {
    auto other = others.begin();
    for (std::size_t i = 0; i < _things.size(); ++i) {
        if (i == picked)
            open(*_things[i], prize, true);
        else if (other != others.end())
            open(*_things[i], *other++, false);
    }
}

void BonusPickGame::open(Sprite& thing, const PickFace& face, bool isPrize) {
    stopMotionsOf(&thing);
    if (face.picture) {
        center(*thing.add<Image>(face.picture));
    } else {
        auto text = thing.add<TextField>(190 * unit(), 80 * unit(), face.text);
        text->setStyle({.font = "FuturaCondensedExtraBold",
                        .size = 56 * unit(),
                        .color = isPrize ? 0xFFF04Au : 0xFFFFFFu,
                        .outlineWidth = 8 * unit(),
                        .outlineColor = 0x3A1060});
        text->setAutoFit(true);
        center(*text);
    }
    if (isPrize) {
        _screen->addChild(Ref<Sprite>(&thing));
        animate(*_clock, this, &thing, 0.5, ease::backOut).scale(1.45);
    } else {
        animate(*_clock, this, &thing, 0.5).scale(0.75).alpha(0.6);
    }
}

void BonusPickGame::clear() {
    if (auto screen = std::exchange(_screen, nullptr)) screen->cleanUp();
    _things.clear();
    _lines.clear();
}

void BonusPickGameMediator::showIntro() {
    loadPicture(vo().asset("bg_asset_id"), [this](auto& place) { onPlace(place); });
}

void BonusPickGameMediator::onPlace(const Ref<Texture>& place) {
    auto& theme = themeOf(vo());
    auto lines = theme.lines;
    auto spins = text(initData()["feature_pending_count"]);
    for (auto& line : lines)
        if (auto at = line.find("{}"); at != std::string::npos) line.replace(at, 2, spins);
    auto things = std::max<std::size_t>(initData()[theme.prize == Prize::allWays ? "map" : "list"].size(), 3);
    screen().build(place, room->picture(vo().asset("thing")), std::min<std::size_t>(things, 6), lines, *clock);
    listenToView(BonusPickGame::PICKED, &BonusPickGameMediator::onPick);
    playLoop(std::string(theme.loop), "bonus_bg_loop");
    introPopupCallback();
}

void BonusPickGameMediator::onIntroComplete() {
    playSound(std::string(themeOf(vo()).appear), "bubble_grow");
    screen().offer();
}

PickFace BonusPickGameMediator::face(const Value& value) const {
    switch (themeOf(vo()).prize) {
    case Prize::wild: return {room->symbols().get(text(value))->image, ""};
    case Prize::coins: return {nullptr, whole(value) ? formatUint(whole(value)) : "ALL!"};
    case Prize::allWays: return {nullptr, text(value)};
    case Prize::multiplier: return {nullptr, text(value) + "x"};
    }
    return {};
}

void BonusPickGameMediator::onPick(PickEvent& event) {
    guard([&] {
        auto& theme = themeOf(vo());
        playSound(std::string(theme.pick), "bonus_pick");
        auto& pick = initData()["pick"];
        std::vector<PickFace> others;
        bool passed = theme.prize == Prize::allWays; // whose list is without the pick
        for (auto& value : initData()[theme.prize == Prize::allWays ? "map" : "list"].items())
            if (passed || !looselyEqual(value, pick))
                others.push_back(face(value));
            else
                passed = true;
        screen().reveal(event.thing, face(pick), others);
        after(3, [this] { playFreeSpins(); });
    });
}

void BonusPickGameMediator::playFreeSpins() {
    auto prize = themeOf(vo()).prize;
    if (prize == Prize::coins) {
        endGame();
        return makeGameEndCall(Value::record({{"coins", ""}, {"winning", text(initData()["winning"])}}));
    }
    screen().clear();
    FreeSpinsVO spins(vo().id, initData());
    if (prize == Prize::wild)
        spins.prepare = [wild = text(initData()["pick"])](auto& machine) { machine.paintWild(wild); };
    if (prize == Prize::allWays) _allWays = !std::exchange(room->model().isAllWayWinLines, true);
    _freeSpins->play(std::move(spins), guarded(&BonusPickGameMediator::onBonusFreeSpinCompleted));
}

void BonusPickGameMediator::onBonusFreeSpinCompleted(FlowEnd end) {
    if (end != FlowEnd::completed) return fail(end, "its free spins were cut off");
    makeGameEndCall();
}

void BonusPickGameMediator::gameEndCallListener(const Value& answer) {
    auto& theme = themeOf(vo());
    stopSound("bonus_bg_loop");
    playSound(std::string(theme.outro), "bonus_result");
    screen().clear();
    showSummary(theme.summary, Value::record({{"winnings", whole(answer["bonusActualWins"])}}));
}

void BonusPickGameMediator::tidyUp() {
    stopSound("bonus_bg_loop");
    _freeSpins->tidyUp();
    if (std::exchange(_allWays, false) && room->isOpen()) room->model().isAllWayWinLines = false;
}

void installPickGames(BonusGames& games) {
    for (auto& theme : themes) games.add<BonusPickGame, BonusPickGameMediator>(std::string(theme.game), theme.ids);
}

} // namespace zumo
