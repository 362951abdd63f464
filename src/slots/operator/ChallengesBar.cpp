/*
 * Slides two panels in and out beside the room, a grid of challenge boxes and a message, and
 * steers them by room, HUD and server events. Texts reach the message panel through say, which
 * also starts the timer that brings the boxes back. A completed challenge takes a longer way: its
 * data waits in _completed while the message slides in, then flyCoins uses and empties it. As long
 * as it waits, answers to askMeterText are dropped. The view builds its panels in postConstruct,
 * and its other methods need them.
 */
#include "slots/operator/ChallengesBar.h"

#include "runtime/core/Json.h"
#include "runtime/display/TextField.h"
#include "runtime/motion/Tween.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/hud/Layout.h"
#include "slots/operator/Layout.h"
#include "slots/operator/Sounds.h"
#include "slots/toolkit/AnimationsPool.h"
#include "slots/toolkit/FlyingCoins.h"

namespace zumo {

namespace {
namespace R = SlotViewConfigRoomKeys;
constexpr std::size_t boxesInARow = 3;
// Seconds from the call that sets the timer until backToBoxes; in say this includes the slides.
constexpr double readingTime = 5;
constexpr const char* roomMusic = "room_bg_sound";
} // namespace

ChristmasEvent2014View::ChristmasEvent2014View(const ConfigManager& config, Clock& clock, const SpecialEvent& event)
    : _art(config, event), _clock(&clock), _challenges(event.data) {}

void ChristmasEvent2014View::postConstruct() {
    // The row holds, in order: the view's x, the gap between boxes, the text size, the left and
    // top of the grid, and the gap between rows.
    auto row = SlotViewConfig::row(R::CHRISTMAS_EVENT_UI_VALUES);
    setX(row[0]);

    _panels[messageBox] = add<VistrelSprite>();
    _panels[messageBox]->setVisible(false); // until there is something to say
    auto ground = _art.picture("messageBox");
    _panels[messageBox]->addChild(ground);
    _text = _panels[messageBox]->add<TextField>(
        ground->width() * 0.88, ground->height() * 0.88, "",
        TextStyle{.font = "HelveticaCondensedBold", .size = row[2], .color = 0xFFFFFF, .align = Align::center});
    _text->setPosition(ground->width() * 0.06, ground->height() * 0.06);
    _text->setAutoFit(true);

    auto bar = make<VistrelInteractiveObject>();
    _panels[statusBar] = bar;
    addChild(bar);
    auto panel = _art.picture("redBox");
    bar->addChild(panel);
    // A tap during a slide is dropped, for the panel under the finger may be about to leave.
    bar->addListener(VistrelInteractiveObject::TRIGGERED, this, [this](Event&) {
        if (!_isMoving) dispatchNativeEvent(TAPPED);
    });
    auto boxes = bar->add<VistrelSprite>();
    double x = 0, y = 0;
    // Each box starts with the default picture alone, which gives the grid its measures before any
    // status is drawn.
    for (std::size_t i = 0; i < _challenges.size(); ++i) {
        auto box = boxes->add<VistrelSprite>();
        auto empty = _art.picture("fillDefault");
        box->addChild(empty);
        box->setPosition(x, y);
        _boxes.push_back(box);
        x += empty->width() + row[1];
        // After every third box the next starts a new row: box 3 lies at x 0, one box height and
        // row[5] further down.
        if ((i + 1) % boxesInARow == 0) x = 0, y += empty->height() + row[5];
    }
    // More than a row gets smaller, so that the panel holds all, and stays in its middle.
    const double width = boxes->width();
    // With a panel 100 high, a top of 20, gaps of 5 and boxes 140 high, the scale is (100 - 20 -
    // 10) / 140 = 0.5. The limits keep the grid from vanishing or growing.
    if (_boxes.size() > boxesInARow)
        boxes->setScale(std::clamp((panel->height() - row[4] - 2 * row[5]) / boxes->height(), 0.1, 1.0));
    // width was taken before scaling, so half of what was lost goes to the left and the grid keeps
    // its middle.
    boxes->setPosition(row[3] + (width - boxes->width()) / 2, row[4]);
    // The width depends on the children, so this has to follow their adding.
    bar->setX(hiddenX(*bar));
    initStatusBar(_challenges);
}

// The panels lie inside a view that itself stands row[0] from the left. A panel 200 wide with
// row[0] of 10 goes to -210, which puts its right edge at 0 in the view's parent.
double ChristmasEvent2014View::hiddenX(const VistrelSprite& panel) const {
    return -(panel.width() + SlotViewConfig::row(R::CHRISTMAS_EVENT_UI_VALUES)[0]);
}

// The number of boxes is fixed in postConstruct. A longer list leaves its surplus without a box,
// and a shorter one leaves the last boxes as they were.
void ChristmasEvent2014View::initStatusBar(const Value& challenges) {
    _challenges = challenges;
    for (std::size_t i = 0; i < std::min(_boxes.size(), challenges.size()); ++i)
        setLook(i, static_cast<Status>(whole(challenges[i]["status"])));
}

// Changes the look only. The status in _challenges stays as it was until initStatusBar gets a new
// list, so the two questions below still answer by the old one.
void ChristmasEvent2014View::setCECompleted(const Value& challengeId) {
    for (std::size_t i = 0; i < std::min(_boxes.size(), _challenges.size()); ++i)
        if (whole(_challenges[i]["challenge_id"]) == whole(challengeId)) setLook(i, completed);
}

// Rebuilds the box from pictures laid over each other. A status outside the enum takes the nearest
// look: 7 is drawn as completed.
void ChristmasEvent2014View::setLook(std::size_t index, Status status) {
    // Rows follow the order of Status, which is the index.
    static constexpr std::initializer_list<const char*> looks[] = {
        {"fillDefault"},
        {"fillDefault", "fillBlue"},
        {"fillDefault", "ce_ingame_fill_green", "ce_ingame_active_challenge"},
        {"fillDefault", "fillGreen"},
        {"fillDefault", "ce_ingame_fill_blue", "ce_ingame_completed"}};
    auto& box = *_boxes[index];
    box.removeChildren();
    Ref<Animation> empty;
    for (auto* name : looks[std::clamp<int>(status, locked, completed)]) {
        auto part = _art.picture(name);
        box.addChild(part);
        if (!empty) empty = part;
        // Parts are centred on the first one: on a base 60 wide, a part 40 wide gets x 10. The
        // base itself lands at 0.
        part->setPosition((empty->width() - part->width()) / 2, (empty->height() - part->height()) / 2);
    }
}

void ChristmasEvent2014View::updateChristmasEventMessageBoxText(const std::string& text) {
    _text->setText(text);
    _panels[messageBox]->setVisible(true);
}

// A challenge that is inProgress does not count here.
bool ChristmasEvent2014View::checkUnlockedChallenges() const {
    return std::ranges::any_of(_challenges.items(), [](auto& challenge) {
        auto status = whole(challenge["status"]);
        return status == unlocked || status == active;
    });
}

std::string ChristmasEvent2014View::activeChallengeText() const {
    for (auto& challenge : _challenges.items())
        if (whole(challenge["status"]) == active) return text(challenge["text"]);
    return "Select a new challenge from the lobby";
}

// The panels take turns, half a second each, and _isMoving covers both halves. It is cleared
// before shown runs, so the callback finds the slide finished.
void ChristmasEvent2014View::show(Panel panel, std::function<void()> shown) {
    auto in = _panels[panel], out = _panels[panel == messageBox ? statusBar : messageBox];
    _isMoving = true;
    auto come = [this, in, shown = std::move(shown)] {
        animate(*_clock, this, in, 0.5).x(0).onEnd([this, shown] {
            _isMoving = false;
            if (shown) shown();
        });
    };
    // The other panel may be outside already, as the boxes are before their first show; then there
    // is no first half to wait for.
    if (out->x() <= hiddenX(*out)) return come();
    animate(*_clock, this, out, 0.5).x(hiddenX(*out)).onEnd(come);
}

// The boxes left before the message came, so nothing has to be done about them.
void ChristmasEvent2014View::hideMessage() {
    animate(*_clock, this, _panels[messageBox], 0.5).x(hiddenX(*_panels[messageBox]));
}

void ChristmasEvent2014Mediator::onRegister() {
    listen(ConfigManagerEvent::ROOM_LOAD_COMPLETE, &ChristmasEvent2014Mediator::showActiveChallengeMessage);
    listen(SpecialEventsEvent::CHALLENGE_COMPLETED, &ChristmasEvent2014Mediator::onCompleted);
    listen(HUDUpdateEvent::SET_STATE, &ChristmasEvent2014Mediator::onHudState);
    listenToView(ChristmasEvent2014View::TAPPED, &ChristmasEvent2014Mediator::onTap);
}

// If a challenge can be played or chosen, the text comes from the data at hand; otherwise the
// server is asked.
void ChristmasEvent2014Mediator::showActiveChallengeMessage() {
    popups->expectNews();
    if (view().checkUnlockedChallenges()) return say(view().activeChallengeText());
    askMeterText();
}

/// For as long as it takes to read it.
void ChristmasEvent2014Mediator::say(const std::string& text) {
    // Without this the timer of an older message would cut the new one short: said at second 3, it
    // would go at second 5.
    if (_back) _back->cancel();
    if (text.empty()) return backToBoxes();
    view().updateChristmasEventMessageBoxText(text);
    view().show(ChristmasEvent2014View::messageBox);
    _back = clock->after(readingTime, this, &ChristmasEvent2014Mediator::backToBoxes);
}

void ChristmasEvent2014Mediator::backToBoxes() {
    if (_isAllDone) return view().hideMessage();
    view().show(ChristmasEvent2014View::statusBar);
}

// The view has already held back taps during a slide; this second gate follows the state of the
// HUD, where 0 forbids them.
void ChristmasEvent2014Mediator::onTap() {
    if (!_canTap) return;
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::CHALLENGE_METER, SoundOptions{.key = "challengeTapTracker"});
    askMeterText();
}

// Success and failure both end in onMeterText, so a failed call shows its sentence just as an
// answer would.
void ChristmasEvent2014Mediator::askMeterText() {
    struct AMFDataSpecialEventsVO final : AMFDataVO {
        std::string event_name = "christmasevent", popup_id;
        void fields(Fields& f) override {
            AMFDataVO::fields(f);
            f("event_name", event_name)("popup_id", popup_id);
        }
    };
    auto params = make<AMFDataSpecialEventsVO>();
    params->send_immediate = true;
    auto failed = [this](const Value&) {
        onMeterText("Your challenges cannot be loaded right now. Please try again.");
    };
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Promotions.getEventMeterText", params,
                                           AMFCallVO::Answer(this, &ChristmasEvent2014Mediator::onMeterText),
                                           AMFCallVO::Answer(this, failed)));
}

// An answer may arrive while a win is being shown, and must not replace its message.
void ChristmasEvent2014Mediator::onMeterText(const Value& meter) {
    if (!present(_completed)) say(text(meter));
}

// The win is stored first, which shuts out meter texts. The music goes down to 0.3 and returns to
// 0.5 when the reward sound has finished.
void ChristmasEvent2014Mediator::onCompleted(SpecialEventsEvent& event) {
    _completed = event.data();
    dispatch<SoundChangeEvent>(SoundChangeEvent::CHANGE_VOLUME, roomMusic, true, 0.3);
    Callback<> louder(this,
                      [this] { dispatch<SoundChangeEvent>(SoundChangeEvent::CHANGE_VOLUME, roomMusic, true, 0.5); });
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::REWARD,
                             SoundOptions{.key = "challengeComplete", .finished = louder});
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_COLLECT_SPL_BONUS,
                                    Value::record({{"message_type", "CH_WIN"},
                                                   {"level", _completed["challenge_id"]},
                                                   {"coin_balance", player->coins()},
                                                   {"coins_gained", _completed["coins"]}}));
    // A timer left from an earlier message would call the boxes back in the middle of the win;
    // flyCoins sets a new one.
    if (_back) _back->cancel();
    view().setCECompleted(_completed["challenge_id"]);
    view().updateChristmasEventMessageBoxText(text(_completed["display_message"]));
    wayOut->close("challenge"); // he shall see what he has won
    // The coins wait for the message to arrive. flyCoins also opens the way out under the same
    // key, so this callback has to run.
    view().show(ChristmasEvent2014View::messageBox, [this] { flyCoins(); });
}

void ChristmasEvent2014Mediator::flyCoins() {
    wayOut->open("challenge");
    // A room without this sound lets the coins fly in silence.
    if (auto sound = room->sound("coin_loop"); !sound.empty())
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound, SoundOptions{.key = "coinTally"});
    auto bar = SlotViewConfig::point(SlotViewConfigGlobalKeys::HUD_CASH_BTN);
    auto unit = SlotViewConfig::unit();
    FlyingCoins{.picture = config->animationsPool->getTexture("coin_0001"),
                .from = {view().x() + 90 * unit, view().y() + 60 * unit},
                .to = {bar.x + 42 * unit, bar.y + 42 * unit},
                .size = 54 * unit}
        .start(*viewPort->flashDisplaysContainer, *clock);
    // Emptying _completed lets meter texts through again, while done keeps the data for the lines
    // below.
    auto done = std::exchange(_completed, Value());
    // Without a new list the boxes keep the look that setCECompleted gave them.
    if (done["challenges"].isList()) view().initStatusBar(done["challenges"]);
    // Has to be known before the timer ends, as backToBoxes then chooses between the boxes and
    // nothing.
    _isAllDone = truthy(done["is_all_challenge_completed"]);
    _back = clock->after(readingTime, this, &ChristmasEvent2014Mediator::backToBoxes);
}

} // namespace zumo
