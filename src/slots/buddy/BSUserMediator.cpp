/*
 * Shows the player's own profile on three tabs: figures and name, friends, and gifts. The profile
 * is drawn at once and again on each update event, while the two lists are asked for when their
 * tab is opened and not yet known. A new name is sent when the screen is left, not while it is
 * typed. The gift on display changes before the server agrees, with the former one kept aside so
 * that a refusal or a failure can bring it back.
 */
#include "slots/buddy/BSUserMediator.h"

#include "runtime/display/Program.h"
#include "runtime/vector/TextField.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/buddy/GenericPlaques.h"
#include "slots/core/Formats.h"
#include "slots/settings/RoomEntry.h"

#include <SDL_keycode.h>

namespace zumo {

namespace {
constexpr std::int64_t usualNameLength = 15;
constexpr double secondsOfPencil = 10;
} // namespace

// Above a day it rounds up: 90000 seconds, which are 25 hours, read "2 days". Below a day it gives
// hours and minutes and drops the seconds: 16200 reads "04:30", and 59 reads "00:00". Exactly 0
// stands for no limit, so a caller with little time left must not let it fall to 0.
std::string lastingText(std::int64_t seconds) {
    constexpr std::int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
    if (seconds == 0) return "unlimited";
    if (seconds == day) return "1 day";
    if (seconds > day) return fmt::format("{} days", (seconds + day - 1) / day);
    return fmt::format("{:02}:{:02}", seconds / hour, seconds % hour / minute);
}

void BSUserMediator::initView() {
    _profile = make<PlayerProfileView>(section(0), *pictures);
    initName();
    write("fieldGameStatus", gameStatus());
    // An invitation needs an open room, and one that holds no contests.
    if (auto* invite = art().find("inviteBtn")) invite->setVisible(room->isOpen() && !holdsContests(room->entry()));
    bind("inviteBtn", [this] { push(BuddyPopupParamVO::INVITE_FRIENDS); });
    if (auto* edit = art().find("editPicBtn")) edit->setVisible(user->mayConnect());
    bind("editPicBtn", [this] {
        track("PROFILE_SELF_EDIT_PICTURE");
        push(GenericPlaques::switchToFaceBookForEditrPic());
    });
    for (auto changed : {UserModelUpdatedEvent::PROFILE_POPUP_DATA_UPDATED, UserModelUpdatedEvent::COINS_UPDATED,
                         UserModelUpdatedEvent::TOTAL_FRIENDS_UPDATED})
        listen(changed, &BSUserMediator::showProfile);
    listen(UserModelUpdatedEvent::GIFT_UPDATED, &BSUserMediator::onGiftChanged);
    listen(BSSetDataEvent::GET_USER_FRIENDS_LIST, &BSUserMediator::onFriends);
    listen(BSSetDataEvent::ADD_FRIEND_FEEDBACK, &BSUserMediator::onFriendAdded);
    listen(BSSetDataEvent::GET_USER_GIFTS_LIST, &BSUserMediator::onGifts);
    listen(BSSetDataEvent::DISPLAY_GIFT_FEEDBACK, &BSUserMediator::onDisplayed);

    _friendsList = makeList(section(1), {.fill = [this](auto& row, auto index) { fillFriend(row, index); },
                                         .pressed = [this](auto index, auto&) { openFriend(index); }});
    _giftsList = makeList(section(2), {.fill = [this](auto& row, auto index) { fillGift(row, index); },
                                       .pressed = [this](auto index, auto&) { displayGift(index); }});
    showProfile();
    onGiftChanged();
    setTab(0);
    // What is known of him stands there meanwhile.
    dispatch<BSSetDataEvent>(BSSetDataEvent::GET_USER_PROFILE_DATA);
}

void BSUserMediator::initSections(int index) {
    if (index == 1) track("PROFILE_SELF_TAB_FRIENDS");
    // An empty optional means not answered yet, unlike an empty list. After a failure it is still
    // empty, so opening the tab again repeats the question.
    if (index == 1 && !_friends)
        ask<BSGetDataEvent>(BSGetDataEvent::GET_FRIENDS_LIST, BSSetDataEvent::GET_USER_FRIENDS_LIST);
    if (index != 2) return;
    track("PROFILE_SELF_TAB_GIFTS");
    dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Gift button");
    if (!_gifts) ask<BSGetDataEvent>(BSGetDataEvent::GET_USER_GIFTS_LIST, BSSetDataEvent::GET_USER_GIFTS_LIST);
}

// The profile

void BSUserMediator::initName() {
    auto* field = art().find<vec::TextField>("fieldProfileName");
    if (!field) return;
    auto longest = parameters->whole("max_name_character_length");
    // A limit that is missing or makes no sense gives way to the usual one.
    if (longest <= 0) longest = usualNameLength;
    field->setInput(static_cast<int>(longest));
    // The shortened name is what counts as saved; otherwise a name cut to fit the field would pass
    // for an edit in onLeave().
    _name = firstLetters(user->vo().name, static_cast<std::size_t>(longest));
    field->setText(_name);

    // _before has a value just as long as the field has the focus, so onKey() and onBack() also
    // use it to tell whether he is typing.
    listeners().listen(*field, vec::TextField::FOCUS_IN, [this, field](Event&) { _before = field->text(); });
    listeners().listen(*field, vec::TextField::FOCUS_OUT, [this](Event&) { _before.reset(); });
    listen(Program::KEY_UP, &BSUserMediator::onKey);

    auto* pencil = art().find("cBlink");
    if (!pencil) return;
    listeners().listen(*pencil, vec::MouseEvent::PRESS, [field = Ref(field)](Event&) {
        if (auto* stage = field->stage()) stage->setFocus(field.get());
        field->selectAll();
    });
    listeners().listen(*field, vec::TextField::FOCUS_IN, [pencil = Ref(pencil)](Event&) { pencil->setVisible(false); });
    // The pencil goes after ten seconds, or sooner if he begins to type.
    clock->after(secondsOfPencil, this, [pencil = Ref(pencil)] { pencil->setVisible(false); });
}

// Return ends the typing by taking the focus away. Nothing is saved yet; that is left to
// onLeave().
void BSUserMediator::onKey(KeyEvent& event) {
    if (_before && event.code == SDLK_RETURN) art().stage()->setFocus(nullptr);
}

/// While he types, it takes back what he has typed.
void BSUserMediator::onBack(Event& event) {
    if (!_before) return;
    // Tells BuddyPopup::interrupt() that the step back is used up, so the screen stays open.
    event.preventDefault();
    // Must come before the focus is taken away, because losing it empties _before.
    write("fieldProfileName", *_before);
    art().stage()->setFocus(nullptr);
}

void BSUserMediator::onLeave() {
    auto* field = art().find<vec::TextField>("fieldProfileName");
    // An untouched field sends nothing.
    if (!field || field->text() == _name) return;
    auto name = field->text();
    // Spaces go from both ends and stay in the middle: "  Ann Lee " becomes "Ann Lee". Of spaces
    // alone nothing remains, and the old name is kept.
    name.erase(0, name.find_first_not_of(' '));
    name.erase(name.find_last_not_of(' ') + 1);
    if (name.empty()) return;
    _name = name;
    track("PROFILE_SELF_EDIT_NAME");
    dispatch<BSSet<std::string>>(BSSetDataEvent::UPDATE_USER_NAME, name);
}

void BSUserMediator::showProfile() { _profile->setProfileGameData(user->userVO()); }

std::string BSUserMediator::gameStatus() const {
    if (!room->isOpen()) return config->getMessageByID("M_91");
    return config->getMessageByID("M_90") + " " + config->getMessageByID(text(room->entry()["name_id"]));
}

// His friends. Before them stands the way to new ones.

void BSUserMediator::onFriends(BSSet<Friends>& event) {
    _friends = event.what;
    // One more row than friends, for the way to new ones at the top: 3 friends make 4 rows, and
    // row 1 is friend 0.
    _friendsList->initSwipeList(_friends->size() + 1);
}

void BSUserMediator::onFriendAdded(BSSet<Ref<Friend>>& event) {
    // Someone who is not an app friend is left out, and before the list has come there is nothing
    // to add to.
    if (!event.what->friendVO().isAppFriend || !_friends) return;
    _friends->push_back(event.what);
    _friendsList->onDataEdited(_friends->size() + 1);
}

void BSUserMediator::fillFriend(BuddyRow& row, std::size_t index) const {
    // Frame 2 draws the way to new friends, frame 1 a friend; both are set because a row can be
    // filled more than once.
    row.art.gotoAndStop(index == 0 ? 2 : 1);
    if (index == 0) return;
    auto& vo = (*_friends)[index - 1]->friendVO();
    row.write("userName", vo.name);
    row.write("level", "Level " + formatUint(whole(vo.level)));
    row.show("holder", vo.imageUrl);
    row.show("giftIconHolder", vo.giftIconURL);
}

void BSUserMediator::openFriend(std::size_t index) {
    // Row 0 is no friend, so it has to be told apart before the index is shifted.
    if (index > 0) return push(BuddyPopupParamVO::OTHERS_PROFILE, (*_friends)[index - 1]);
    dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Add Friend button");
    push(BuddyPopupParamVO::ADD_BUDDIES);
}

// The gifts that he was given

void BSUserMediator::onGifts(BSSet<Gifts>& event) {
    _gifts = event.what;
    // The gift on display is looked up by id among those just received, and _displayed then points
    // to the list's own object. That lets the rows and removeGift() compare objects instead of
    // ids. It stays null when the list lacks that gift.
    _displayed = nullptr;
    if (auto& gift = user->userVO().gift) {
        auto shown = std::ranges::find(*_gifts, gift->id, [](auto& known) { return known->id; });
        if (shown != _gifts->end()) _displayed = *shown;
    }
    _giftsList->initSwipeList(_gifts->size());
    write("gift_txt", _gifts->empty() ? config->getMessageByID("no_gifts_message") : "");
}

void BSUserMediator::fillGift(BuddyRow& row, std::size_t index) const {
    auto& gift = (*_gifts)[index];
    const bool isDisplayed = gift == _displayed;
    row.write("giftName", gift->name);
    // A gift with less than a minute left is lifted to 60 seconds and reads "00:01"; a remainder
    // of 0 would otherwise read "unlimited".
    row.write("time", lastingText(gift->lastsForEver() ? 0 : std::max<std::int64_t>(gift->remainingTime, 60)));
    row.show("giftHolder", gift->imageURL);
    row.write("displayBtn", isDisplayed ? "SHOWING" : "SHOW");
    row.enableBtn("displayBtn", !isDisplayed);
}

// The row changes at once, before the server has answered. The former gift is put aside for
// onDisplayed() and onFailed().
void BSUserMediator::displayGift(std::size_t index) {
    _displayedBefore = std::exchange(_displayed, (*_gifts)[index]);
    _giftsList->onDataEdited(_gifts->size());
    ask<BSGet<Ref<GiftItemVO>>>(BSGetDataEvent::DISPLAY_GIFT, BSSetDataEvent::DISPLAY_GIFT_FEEDBACK, _displayed);
}

void BSUserMediator::onDisplayed(BSSet<Ref<GiftItemVO>>& event) {
    if (!event.res) {
        // Restored before the removal, so that the list is updated with the former gift on display
        // and removeGift() finds no reason to clear it.
        _displayed = _displayedBefore;
        removeGift(event.what.get());
    }
    push(GenericPlaques::displayGiftSuccess(event.res));
}

// No answer is not a refusal: the former gift is shown again, but the new one stays in the list
// and can be tried later.
void BSUserMediator::onFailed(EventType question) {
    if (!(question == BSGetDataEvent::DISPLAY_GIFT)) return;
    _displayed = _displayedBefore;
    _giftsList->onDataEdited(_gifts->size());
}

/// He shows another one, or the time of the last is over.
void BSUserMediator::onGiftChanged() {
    auto& gift = user->userVO().gift;
    _profile->setGiftIcon(gift ? gift->iconURL : "");
    // With a gift on display, or with no list yet, the icon is all there is to change. Otherwise
    // the one that ran out is searched for by id and taken from the list.
    if (gift || !_gifts) return;
    auto expired = std::ranges::find(*_gifts, user->userVO().expiredGiftID, [](auto& known) { return known->id; });
    if (expired != _gifts->end()) removeGift(expired->get());
}

// Needs the list to have come. The pointer is compared and not read, since the list may hold the
// last reference to the gift and erasing may free it.
void BSUserMediator::removeGift(const GiftItemVO* gift) {
    if (_displayed == gift) _displayed = nullptr;
    std::erase_if(*_gifts, [&](auto& known) { return known == gift; });
    _giftsList->onDataEdited(_gifts->size());
    if (_gifts->empty()) write("gift_txt", config->getMessageByID("no_gifts_message"));
}

} // namespace zumo
