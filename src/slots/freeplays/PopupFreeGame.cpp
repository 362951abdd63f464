/*
 * Lets the player choose free plays and shows him what they have won. The choice pages through the
 * entries of the popup's list; each page hands its number of plays to a CountPicker, which keeps
 * the chosen count between 1 and that number. Playing hands the count to TakenFreePlays, then
 * either asks the lobby for a machine or joins the entry's room. The popup at the end shows the
 * win or the consolation and can pass it on as a story.
 */
#include "slots/freeplays/PopupFreeGame.h"

#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"
#include "slots/core/Formats.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/freeplays/Sounds.h"

namespace zumo {

CountPicker::CountPicker(vec::Clip& art, Clock& clock, std::function<void(int)> changed)
    : _art(&art), _clock(&clock), _changed(std::move(changed)) {
    auto button = [this](const char* name, int direction) {
        auto clip = Ref(_art->find<vec::Clip>(name));
        if (!clip) throw std::runtime_error(fmt::format("the art has no \"{}\"", name));
        // The press itself makes the first step, so the MovieclipButton below gets a click handler
        // that does nothing.
        clip->addListener(vec::MouseEvent::PRESS, this, [this, direction](Event&) { hold(direction); });
        for (auto end : {vec::MouseEvent::RELEASE, vec::MouseEvent::OUT})
            clip->addListener(end, this, [this](Event&) { letGo(); });
        return make<MovieclipButton>(clip, [] {});
    };
    _minus = button("minus_btn_mc", -1);
    _plus = button("plus_btn_mc", 1);
}

// Starts at 20 or at all there are, if fewer: 50 give 20, 7 give 7, and 0 counts as 1. step(0)
// then only rewrites the text, without telling `changed`.
void CountPicker::setMost(std::int64_t most) {
    constexpr std::int64_t aMinuteOfPlay = 20;
    _most = std::max<std::int64_t>(most, 1);
    _count = std::min(_most, aMinuteOfPlay);
    step(0);
    showButtons();
}

void CountPicker::hold(int direction) {
    _direction = direction;
    _heldFor = 0;
    // The timer has to exist before the first step: step() cancels it when that step already
    // reaches the end.
    _repeating = _clock->every(0.1, this, [this] { repeat(); });
    step(1);
}

// Runs ten times a second. The thresholds stand from longest to shortest because the first that
// fits wins: nothing more happens during the first second, then each tick moves by 1, after 2
// seconds by 5, after 2.5 by 10 and after 3 by 50.
void CountPicker::repeat() {
    constexpr std::pair<double, int> speeds[] = {{3, 50}, {2.5, 10}, {2, 5}, {1, 1}};
    _heldFor += 0.1;
    for (auto& [after, by] : speeds)
        if (_heldFor > after) return step(by);
}

void CountPicker::step(std::int64_t by) {
    // The last stride is cut short: at 95 of 100, a step of 50 upwards gives 100.
    _count = std::clamp<std::int64_t>(_count + by * _direction, 1, _most);
    if (auto* text = _art->find<vec::TextField>("count_txt")) text->setText(formatUint(_count));
    if (by != 0) _changed(_direction);
    bool isAtEnd = _count == (_direction > 0 ? _most : 1);
    if (isAtEnd && _repeating) _repeating->cancel();
}

void CountPicker::letGo() {
    // RELEASE and OUT both end up here, and OUT also comes when nothing was pressed. Only the
    // first one after a press finds a direction.
    if (std::exchange(_direction, 0) == 0) return;
    if (_repeating) _repeating->cancel();
    showButtons();
}

void CountPicker::showButtons() {
    _count == 1 ? _minus->selectedMode() : _minus->resetMode();
    _count == _most ? _plus->selectedMode() : _plus->resetMode();
}

void PopupFreeGameMediator::onArt() {
    auto button = [this](const char* name, int by) {
        auto* clip = art().find<vec::Clip>(name);
        // Art without arrows is accepted: the button stays null, and show() passes over it.
        return clip ? make<MovieclipButton>(Ref(clip), [this, by] { turn(by); }) : nullptr;
    };
    _left = button("leftBtn", -1);
    _right = button("rightBtn", 1);
    _icon = make<ImageHolderVO>(art().find<vec::Sprite>("icon_mc"));
    // Must be made before show(0), which sets its maximum.
    _count = make<CountPicker>(art(), *clock, [this](int by) {
        by > 0 ? playSound(sound::MORE, "freePlaysUp") : playSound(sound::FEWER, "freePlaysDown");
    });
    bind("btn_1", &PopupFreeGameMediator::play);
    bind("close_btn", &PopupFreeGameMediator::leave);
    show(0);
}

void PopupFreeGameMediator::playSound(const char* id, const char* key) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, id, SoundOptions{.key = key});
}

void PopupFreeGameMediator::turn(int by) {
    by > 0 ? playSound(sound::MORE, "freePlaysUp") : playSound(sound::FEWER, "freePlaysDown");
    // For -1 the cast gives the largest size_t, and the unsigned sum wraps round: entry 3 becomes
    // entry 2.
    show(_entry + static_cast<std::size_t>(by));
}

void PopupFreeGameMediator::show(std::size_t index) {
    _entry = index;
    auto room = text(entry()["room_id"]);
    auto& settings = config->getRoom(room);
    // Room "0" stands for plays that are not tied to a machine, so icon and name do not come from
    // a room's settings.
    bool isAnywhere = room == "0";
    _icon->show(isAnywhere ? config->getParam("freePlayDefaultRoomIcon") : text(settings["freeplay_icon_id"]),
                *pictures);
    write("room_txt", isAnywhere ? "On any machine" : config->getMessageByID(text(settings["name_id"])));
    _count->setMost(whole(entry()["freespin_count"]));
    // The first entry marks the left arrow, the last one the right. A list with a single entry
    // marks both.
    for (auto& [button, isLast] :
         {std::pair{_left, _entry == 0}, std::pair{_right, _entry + 1 == view().param().freeGameArray.size()}})
        if (button) isLast ? button->selectedMode() : button->resetMode();
}

void PopupFreeGameMediator::play() {
    playSound(sound::TAP, "freePlaysPlay");
    // Room and count are read before the view closes, since entry() reaches into the view's
    // parameters.
    const auto room = text(entry()["room_id"]);
    const auto count = _count->count();
    const bool isAnywhere = room == "0";
    freePlays->take(count, isAnywhere);
    view().close();
    if (isAnywhere) {
        dispatch<LobbyScreenEvent>(LobbyScreenEvent::FREE_GAME_COUNT_SELECTION, count);
    } else {
        // The server is told the count before the request to join goes out.
        dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                               make<AMFCallVO>("Inventory.setFreespinCount", make<AMFFreePlayDataVO>(count)));
        dispatch<JoinRoomEvent>(JoinRoomEvent::JOIN, room);
    }
}

// Closing without a choice gives up what was taken and tells the lobby a count of 0.
void PopupFreeGameMediator::leave() {
    freePlays->drop();
    view().close();
    dispatch<LobbyScreenEvent>(LobbyScreenEvent::FREE_GAME_COUNT_SELECTION, 0);
}

void PopupFreeGameEndMediator::open() {
    loadArt(config->getParam("free_game_swf"), view().param().consolation ? "free_game_no_win" : "free_game_win");
}

void PopupFreeGameEndMediator::onArt() {
    write("count_txt", formatUint(view().param().win));
    if (auto* action = art().find<vec::Clip>("action_mc")) action->gotoAndStop(player->canShare() ? 2 : 1);
    for (auto* button : {"close_btn", "back_btn"}) bind(button, [this] { view().close(); });
    bind("share_mc", &PopupFreeGameEndMediator::share);
}

// Closes as soon as the story is handed over, without waiting for how the posting ends.
void PopupFreeGameEndMediator::share() {
    auto story = make<ShareVO>();
    story->winnings = view().param().win;
    dispatch<FacebookEvent>(FacebookEvent::POST_FEED_FREE_GAME_REQUEST, story);
    view().close();
}

} // namespace zumo
