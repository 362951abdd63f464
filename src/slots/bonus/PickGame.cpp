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

namespace zumo {

namespace {
namespace Room = SlotViewConfigRoomKeys;

enum class Prize { coins, wild, allWays };

struct PickTheme {
    std::string_view game;
    std::vector<std::string> ids;
    Prize prize;
    std::vector<std::string> lines;
    std::string_view summary;
    std::string_view loop, appear, pick, outro; ///< sounds
};

const PickTheme pickThemes[] = {
    {".splashdance.yellow.BonusGameYellowFish",
     {},
     Prize::coins,
     {"YELLOW FISH ‘BUBBLE’ BONUS!", "PICK A BUBBLE TO REVEAL", "YOUR INSTANT AWARD!"},
     "yellow_summary_popup",
     sound::REEF_MUSIC,
     sound::REEF_BUBBLES,
     sound::REEF_BUBBLE_BURSTS,
     sound::REEF_END},
    {".splashdance.BonusGameRedFish",
     {"7"},
     Prize::wild,
     {"RED FISH 'EXTRA WILD' BONUS!", "YOU WON {}", "pick a clam to reveal extra wild symbol"},
     "red_summary_popup",
     sound::REEF_MUSIC,
     sound::REEF_BUBBLES,
     sound::REEF_CLAM_OPENS,
     sound::REEF_END},
    {".splashdance.BonusGameBlueFish",
     {"8"},
     Prize::allWays,
     {"BLUE FISH ‘243’ BONUS!", "FREE SPINS WITH 243 WAYS TO WIN", "PICK A BUBBLE TO SEE HOW MANY"},
     "blue_summary_popup",
     sound::REEF_MUSIC,
     sound::REEF_BUBBLES,
     sound::REEF_BUBBLE_BURSTS,
     sound::REEF_END},
    {".coral.BonusGameClams",
     {"43"},
     Prize::coins,
     {"WHICH CLAM HAS YOUR PEARL?", "PICK ONE TO REVEAL", "YOUR INSTANT AWARD!"},
     "bonus_result",
     sound::REEF_MUSIC,
     sound::REEF_BUBBLES,
     sound::REEF_CLAM_OPENS,
     sound::REEF_END},
    {".midnightexpresso.bongos.BonusGameBongos",
     {},
     Prize::coins,
     {"BONGO SOLO BONUS!", "HIT A BONGO TO REVEAL YOUR INSTANT REWARD!"},
     "bongos_summary_popup",
     sound::CAFE_MUSIC,
     "",
     sound::CAFE_PICK,
     sound::CAFE_END},
    {".midnightexpresso.artiste.BonusGameArtiste",
     {"14"},
     Prize::wild,
     {"ARTISTE BONUS!", "YOU WON {}!", "PICK A CANVAS FOR YOUR EXTRA WILD SYMBOL"},
     "artiste_summary_popup",
     sound::CAFE_MUSIC,
     "",
     sound::CAFE_PICK,
     sound::CAFE_END},
    {".midnightexpresso.BonusGameRadical",
     {"15"},
     Prize::allWays,
     {"RADICAL ‘243’ BONUS!", "FREE SPINS WITH 243 WAYS TO WIN", "PICK A FRAME TO SEE HOW MANY"},
     "radical_summary_popup",
     sound::CAFE_MUSIC,
     "",
     sound::CAFE_PICK,
     sound::CAFE_END},
};

const PickTheme& pickTheme(const BonusGameDataVO& vo) { return lineOf(pickThemes, &PickTheme::game, vo.game); }

/// Its middle lies on its parent's origin.
void center(DisplayObject& object) {
    object.centerPivot();
    object.setPosition(0, 0);
}

/// Places are told for a stage 1280 wide.
double unit() { return SlotViewConfig::unit(); }
} // namespace

std::vector<Ref<Texture>> BonusPlace::looks(const SlotRoom& room, const char* asset) const {
    auto model = room.animations().getAnimationModel(vo().asset(asset));
    if (!model || model->textures.empty()) throw std::runtime_error(fmt::format("it has no picture of its {}", asset));
    return model->textures;
}

void BonusPlace::buildPlace(const Ref<Texture>& place, const SlotRoom& room, const std::vector<std::string>& lines,
                            Clock& clock) {
    _clock = Ref<Clock>(&clock);
    const double u = unit();
    _screen = add<Sprite>();
    _screen->add<Backdrop>(place);
    if (auto picture = room.picture(vo().asset("host"))) {
        auto host = _screen->add<Image>(picture);
        host->centerPivot();
        auto& at = vo().assets["hostPos"];
        host->setPosition(number(at[0], 0), number(at[1], 0));
        host->setRotation(-0.05);
        animate(clock, this, host, 1.9, ease::quadInOut)
            .y(host->y() - 16 * u)
            .rotation(0.05)
            .repeat(Motion::forever)
            .yoyo();
    }
    for (std::size_t i = 0; i < 3; ++i) {
        auto line = _screen->add<TextField>(1040 * u, (i ? 50 : 90) * u, "",
                                            TextStyle{.font = "FuturaCondensedExtraBold",
                                                      .size = (i ? 34 : 64) * u,
                                                      .color = i ? 0xFFFFFFu : 0xFFE04Au,
                                                      .outlineWidth = (i ? 6 : 9) * u,
                                                      .outlineColor = 0x1A1030});
        line->setAutoFit(true);
        line->centerPivot();
        line->setPosition(640 * u, (i ? 158 + 46 * static_cast<double>(i) : 134) * u);
        _lines.push_back(line);
    }
    say(lines);
}

void BonusPlace::say(const std::vector<std::string>& lines) {
    for (std::size_t i = 0; i < _lines.size(); ++i) _lines[i]->setText(i < lines.size() ? lines[i] : "");
}

void BonusPlace::clear() {
    if (auto screen = std::exchange(_screen, nullptr)) screen->cleanUp();
    _lines.clear();
}

void BonusPickGame::build(const Ref<Texture>& place, const SlotRoom& room, std::size_t count,
                          const std::vector<std::string>& lines, Clock& clock) {
    buildPlace(place, room, lines, clock);
    _looks = looks(room, "thing");
    for (auto& at : vo().assets["places"].items()) {
        if (_things.size() == count) break;
        Thing thing{_screen->add<Sprite>(), nullptr, number(at[2], 1)};
        thing.picture = thing.all->add<Image>(_looks[0]);
        center(*thing.picture);
        thing.all->setPosition(number(at[0], 0), number(at[1], 0));
        thing.all->setRotation(number(at[3], 0));
        thing.all->setScale(0);
        _things.push_back(thing);
    }
}

void BonusPickGame::offer() {
    for (std::size_t i = 0; i < _things.size(); ++i) {
        auto& thing = *_things[i].all;
        animate(*_clock, this, &thing, 0.4, ease::backOut).scale(_things[i].size).delay(0.1 * static_cast<double>(i));
        animate(*_clock, this, &thing, 1.6 + 0.2 * static_cast<double>(i % 3), ease::quadInOut)
            .y(thing.y() - 14 * unit())
            .repeat(Motion::forever)
            .yoyo();
        thing.addListener(TouchEvent::TOUCH, this, [this, i](Event& event) {
            auto& touch = dynamic_cast<TouchEvent&>(event);
            if (touch.on(*_things[i].all, TouchPhase::began) && !std::exchange(_picked, true))
                dispatchNativeEvent<PickEvent>(PICKED, i);
        });
    }
}

void BonusPickGame::reveal(std::size_t picked, const PickFace& prize, const std::vector<PickFace>& others) {
    auto other = others.begin();
    for (std::size_t i = 0; i < _things.size(); ++i) {
        if (i == picked)
            open(_things[i], prize, true);
        else if (other != others.end())
            open(_things[i], *other++, false);
    }
}

void BonusPickGame::open(Thing& thing, const PickFace& face, bool isPrize) {
    auto& all = *thing.all;
    stopMotionsOf(&all);
    thing.picture->setTexture(_looks[_looks.size() > 1 ? 1 : 0]);
    auto& room = vo().assets["face"]; // within the thing
    const Point middle{number(room[0], 0), number(room[1], 0)};
    const double width = number(room[2], 0), height = number(room[3], 0);
    if (face.picture) {
        auto picture = all.add<Image>(face.picture);
        center(*picture);
        picture->setPosition(middle);
        picture->setScale(std::min(width / face.picture->width(), height / face.picture->height()));
    } else {
        auto text = all.add<TextField>(width, height, face.text,
                                       TextStyle{.font = "FuturaCondensedExtraBold",
                                                 .size = 60 * unit(),
                                                 .color = isPrize ? 0xFFF04Au : 0xFFFFFFu,
                                                 .outlineWidth = 8 * unit(),
                                                 .outlineColor = 0x2A1040});
        text->setAutoFit(true);
        center(*text);
        text->setPosition(middle);
    }
    if (isPrize) {
        _screen->addChild(thing.all);
        animate(*_clock, this, thing.all, 0.5, ease::backOut).scale(thing.size * 1.35);
    } else {
        animate(*_clock, this, thing.all, 0.5).scale(thing.size * 0.85).alpha(0.7);
    }
}

void BonusPickGame::showWays(const Ref<Texture>& badge, bool aboveReels) {
    if (_ways) _ways->removeFromParent();
    if (!badge) return;
    _ways = add<Image>(badge);
    _ways->setTouchable(false);
    _ways->centerPivot();
    _ways->setPosition(SlotViewConfig::point(aboveReels ? Room::SD_243_WAYS : Room::SD_243_WAYS_PICK));
    _ways->setScale(0);
    animate(*_clock, this, _ways, 0.6, ease::backOut).scale(1);
}

void BonusPickGameMediator::showIntro() {
    // All free spins were played before the game was cut off: only the end is missing.
    if (pickTheme(vo()).prize != Prize::coins && whole(initData()["feature_pending_count"]) <= 0)
        return makeGameEndCall();
    loadPicture(vo().asset("bg_asset_id"), [this](auto& place) { onPlace(place); });
}

void BonusPickGameMediator::onPlace(const Ref<Texture>& place) {
    auto& theme = pickTheme(vo());
    auto lines = theme.lines;
    const auto count = whole(initData()["feature_pending_count"]);
    const auto spins = fmt::format("{} {}", count, nounFor(count, "FREE SPIN"));
    for (auto& line : lines)
        if (auto at = line.find("{}"); at != std::string::npos) line.replace(at, 2, spins);
    // The server lists what the others hold, or all of them.
    const auto things = theme.prize == Prize::allWays ? initData()["map"].size() + 1 : initData()["list"].size();
    screen().build(place, *room, things, lines, *clock);
    if (theme.prize == Prize::allWays) screen().showWays(room->picture(vo().asset("ways")), false);
    listenToView(BonusPickGame::PICKED, &BonusPickGameMediator::onPick);
    playLoop(std::string(theme.loop), "bonus_bg_loop");
    introPopupCallback();
}

void BonusPickGameMediator::onIntroComplete() {
    playSound(std::string(pickTheme(vo()).appear), "bubble_grow");
    screen().offer();
}

PickFace BonusPickGameMediator::face(const Value& value) const {
    switch (pickTheme(vo()).prize) {
    case Prize::wild: return {room->symbols().get(text(value))->image, ""};
    case Prize::coins: return {nullptr, whole(value) ? formatUint(whole(value)) : "ALL!"};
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
        bool passed = theme.prize == Prize::allWays; // whose list is without the pick
        for (auto& value : initData()[theme.prize == Prize::allWays ? "map" : "list"].items())
            if (passed || !looselyEqual(value, pick))
                others.push_back(face(value));
            else
                passed = true;
        screen().reveal(event.thing, face(pick), others);
        if (theme.prize == Prize::allWays)
            screen().say(
                {theme.lines[0], fmt::format("YOU WON {} {}", whole(pick), nounFor(whole(pick), "FREE SPIN"))});
        after(3, [this] { goOn(); });
    });
}

void BonusPickGameMediator::goOn() {
    auto prize = pickTheme(vo()).prize;
    if (prize == Prize::coins) {
        endGame();
        return makeGameEndCall(Value::record({{"coins", ""}, {"winning", text(initData()["winning"])}}));
    }
    screen().clear();
    FreeSpinsVO spins(vo().id, initData());
    if (prize == Prize::wild) {
        const auto wild = text(initData()["pick"]);
        auto face = room->picture(room->symbols().get(wild)->imageId + "_wild");
        spins.prepare = [wild, face](auto& machine) { machine.paintWild(wild, face); };
    }
    if (prize == Prize::allWays) {
        tellFreeSpins(spins.pending);
        room->model().setGamePaysAllWays(true);
        screen().showWays(room->picture(vo().asset("ways")), true);
    }
    playFreeSpins(std::move(spins));
}

void BonusPickGameMediator::gameEndCallListener(const Value& answer) {
    auto& theme = pickTheme(vo());
    stopSound("bonus_bg_loop");
    playSound(std::string(theme.outro), "bonus_result");
    screen().clear();
    showWin(theme.summary, answer);
}

void BonusPickGameMediator::tidyUp() {
    stopSound("bonus_bg_loop");
    if (room->isOpen()) room->model().setGamePaysAllWays(false);
}

void ClassicPickGameMediator::tellFreeSpins(int pending) {
    makeGameStartCall(Value::record({{"freespins_pending", pending}, {"picks", nullptr}}));
}

void installPickGames(BonusGames& games, Manners& manners) {
    manners.inClassicRooms([](Manner& classic) { classic.replace<BonusPickGameMediator, ClassicPickGameMediator>(); });
    for (auto& theme : pickThemes) games.add<BonusPickGame, BonusPickGameMediator>(std::string(theme.game), theme.ids);
}

} // namespace zumo
