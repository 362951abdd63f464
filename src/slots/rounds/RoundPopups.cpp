/*
 * The popups of a round: somebody has begun one, it starts in a moment, the result, and the
 * question whether to leave. Each mediator picks its art in open() and fills it in onArt(), when
 * the art is there. SocialRound closes the first two by events, and DISCONNECT closes all four
 * when the round is broken off. What the player chooses in the last two goes back to SocialRound
 * through the popup's closing.
 */
#include "slots/rounds/RoundPopups.h"

#include "slots/core/FacebookEvent.h"
#include "slots/core/Formats.h"
#include "slots/core/SoundEvents.h"

namespace zumo {

template<class Popup>
void RoundPopupMediator<Popup>::playSound(const char* name, double volume) {
    // The name serves twice: to look up the room's sound and as the key that it plays under.
    this->template dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, room->sound(name),
                                            SoundOptions{.key = name, .volume = volume});
}

template<class Popup>
void RoundPopupMediator<Popup>::loadStartArt(std::string_view builtin, const char* param, const char* part) {
    // The machine's ways decide between art of the program and art that the room names in its
    // settings. Without a machine the room's art is loaded.
    if (model->machine && model->machine->ways().hasBuiltinArt)
        this->useArt(_builtinArt->create(builtin));
    else
        this->loadArt(room->getParam(param), part);
}

void PopupSocialBonusTriggeredMediator::open() {
    closeOn(SocialBonusEvent::CLOSE_TRIGGER_POPUP);
    closeOn(SocialBonusEvent::DISCONNECT);
    loadStartArt(BuiltinArt::TOT_SOCIAL_INTRO, "social_trigger_asset", "social_intro_popup");
}

void PopupSocialBonusTriggeredMediator::onArt() {
    constexpr std::size_t letters = 23;
    auto name = restrictNameLength(text(view().data()["name"]), letters);
    for (auto* field : {"tf_name_1", "tf_name_2"}) write(field, name);
    _picture = make<ImageHolderVO>(art().find<vec::Sprite>("mc_pic"));
    _picture->show(text(view().data()["pic"]), *pictures);
    playSound("social_intro", 0.9);
}

void PopupSocialBonus3SecCounterMediator::open() {
    closeOn(SocialBonusEvent::CLOSE_COUNTDOWN_POPUP);
    closeOn(SocialBonusEvent::DISCONNECT);
    listen(SocialBonusEvent::ROUND_START_TIME, &PopupSocialBonus3SecCounterMediator::onSeconds);
    // This comes before the art is asked for, because built-in art can be there at once and
    // onArt() writes the number.
    _seconds = whole(view().data()["time"]);
    loadStartArt(BuiltinArt::TOT_SOCIAL_TIMER, "socialRnd_countdown", "mc_timer");
}

// Seconds and art may come in either order. A number that comes first is kept in _seconds and
// written here; once _hasArt is set, onSeconds() writes each new one itself.
void PopupSocialBonus3SecCounterMediator::onArt() {
    _hasArt = true;
    if (auto* team = art().find<vec::Clip>("mc_team")) team->gotoAndStop(text(view().data()["team"]));
    write("tf_time", std::to_string(_seconds));
}

void PopupSocialBonus3SecCounterMediator::onSeconds(SocialBonusEvent& event) {
    _seconds = whole(event.data());
    playSound("social_timer", 1);
    if (_hasArt) write("tf_time", std::to_string(_seconds));
}

void PopupSocialBonusResultsMediator::open() {
    if (!model->machine) return view().close(); // he has left the room while it waited for its turn
    closeOn(SocialBonusEvent::DISCONNECT);
    loadArt(room->getParam("social_result_asset"), "social_summary_popup");
}

void PopupSocialBonusResultsMediator::onArt() {
    auto& data = view().data();
    for (int rank = 1; rank <= 3; ++rank) {
        auto& team = data[fmt::format("rank{}", rank)];
        if (auto* flag = art().find<vec::Clip>(fmt::format("mc_team_{}", rank))) flag->gotoAndStop(text(team["color"]));
        // Each total stands in two fields, so that of the second team goes to tf_win_1_2 and
        // tf_win_2_2.
        for (int copy : {1, 2}) write(fmt::format("tf_win_{}_{}", copy, rank), formatUint(whole(team["total"])));
    }
    const auto mine = whole(data["mine"]);
    for (auto* field : {"tf_my_share_1", "tf_my_share_2"}) write(field, "YOU WIN " + formatUint(mine));
    // This has to follow the loop above, since it replaces the text of the first field.
    if (auto& share = data["myShare"]; present(share)) write("tf_my_share_1", formatUint(whole(share))); // of clams
    // Frame 2 is for a win that the player can share; a round without a win, or a player who
    // cannot share, gets frame 1.
    if (auto* action = art().find<vec::Clip>("action_mc")) action->gotoAndStop(mine > 0 && player->canShare() ? 2 : 1);
    for (auto* button : {"close_btn", "back_btn", "btn_back"}) bind(button, [this] { view().close(); });
    bind("share_mc", &PopupSocialBonusResultsMediator::share);
    playSound("social_result", 0.9);
}

void PopupSocialBonusResultsMediator::share() {
    auto story = make<ShareVO>();
    story->id = text(view().data()["id"]);
    story->title = "TREASURE RACE SOCIAL ROUND!"; // by which the story is known for one of a whole team
    story->winnings = whole(view().data()["mine"]);
    dispatch<FacebookEvent>(FacebookEvent::POST_FEED_FREE_GAME_REQUEST, story);
    // Sharing closes the popup as its other buttons do, and that closing lets SocialRound::finish
    // give the room back.
    view().close();
}

void PopupSocialBonusLobbyWarnMediator::open() {
    closeOn(SocialBonusEvent::DISCONNECT);
    loadArt(room->getParam("socialRnd_lobby_warn"), "mc_popup");
}

void PopupSocialBonusLobbyWarnMediator::onArt() {
    // SocialRound::onLeaving compares the word given here with LEAVE. The other button closes
    // without it, which means that he stays.
    bind("btn_1", [this] { view().close(std::string(PopupSocialBonusLobbyWarn::LEAVE)); });
    bind("btn_2", [this] { view().close(); });
}

} // namespace zumo
