/*
 * Runs a popup that a server record describes. open() fetches newer content for a dynamic record,
 * loadPopupArt() brings the drawing, and onArt() fills it and binds its buttons. A press goes
 * through choose() to answer(), which reports it and carries it out. Three fields guard the way:
 * _hasChosen stops a second choice, _giftsTaken stops a second gift, and while _purchase is set
 * the store's outcome closes the popup, not the server's answer.
 */
#include "slots/operator/PopupSalesAndMessages.h"

#include "runtime/device/MobileDevice.h"
#include "runtime/vector/TextField.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/FacebookEvent.h"
#include "slots/core/Formats.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/core/Plaque.h"
#include "slots/core/Sounds.h"
#include "slots/operator/PopupScreens.h"
#include "slots/operator/Sounds.h"
#include "slots/player/FreePlaysEvent.h"
#include "slots/store/Purchases.h"
#include "slots/toolkit/TimerButton.h"

namespace zumo {

namespace {
struct AMFDataPromotionsVO final : AMFDataVO {
    std::string popup_id;
    Value value, misc_data;
    void fields(Fields& f) override {
        AMFDataVO::fields(f);
        f("popup_id", popup_id)("value", value)("misc_data", misc_data);
    }
};

// A record without an id is reported as "-1".
std::string idOf(const Value& record) { return present(record["popup_id"]) ? text(record["popup_id"]) : "-1"; }
// A flag that is loosely equal to 0 counts as unset even where truthy() accepts it.
bool isSet(const Value& flag) { return truthy(flag) && !looselyEqual(flag, 0); }

/// What a button can do. Who shares a popup without a main action chooses "".
bool isKnown(std::string_view actionType) {
    // A type with a step in carryOut() must stand here too, or choose() turns it away before
    // answer() is reached.
    static constexpr std::string_view types[] = {"",
                                                 "NONE",
                                                 "PUZZLE_BUTTON",
                                                 "ROOM",
                                                 "ROOM_TOURNAMENT",
                                                 "LOBBY_TOURNAMENT",
                                                 "BUY_COINS",
                                                 "OPEN_URL",
                                                 "INAPP_COMBO_SALE",
                                                 "GET_EMAIL",
                                                 "SURVEY",
                                                 "COINS_AWARDED",
                                                 "AWARD",
                                                 "PUZZLE",
                                                 "CHALLENGE",
                                                 "STPATRICKS_CHALLENGE"};
    return std::ranges::find(types, actionType) != std::end(types);
}

/// For dollars, in the game's own store.
bool sellsCoins(const Value& record) {
    auto sells = [](const Value& action) {
        auto type = text(action["type"]);
        return type == "INAPP_COMBO_SALE" || type == "BUY_COINS";
    };
    // One button that sells is enough, be it the main one or another.
    return sells(record["action"]) || std::ranges::any_of(record["other_action"].items(), sells);
}
} // namespace

void PopupSalesAndMessages::interrupt() {
    // goBack is set in onArt(); until then, or when no screen has a step to go back, the popup
    // closes.
    if (!goBack || !goBack()) close();
}

void PopupSalesAndMessagesMediator::open() {
    if (view().param().isForLobby) {
        // A lobby popup has no place in a room: it closes if the player has left the lobby
        // already, and later as soon as a room is shown.
        if (!state->isInLobby()) return close();
        listen(GameUIEvent::SHOW_ROOM, &PopupSalesAndMessagesMediator::close);
    }
    wait(true);
    // A record that is not dynamic is complete as it stands and needs no call.
    if (!isSet(record()["dynamic"])) return loadPopupArt();
    auto params = make<AMFDataAdminPopupVO>();
    params->send_immediate = true;
    params->popup_id = idOf(record());
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Promotions.getPopupContent", params,
                                           AMFCallVO::Answer(this, &PopupSalesAndMessagesMediator::onContent),
                                           AMFCallVO::Answer(this, [this](const Value&) { giveUp(); })));
}

void PopupSalesAndMessagesMediator::onContent(const Value& answer) {
    if (answer.empty()) return giveUp();
    popups->insertAdminpopup(answer);
    // The answer goes into the store first and is then looked up by the id of the old record. If
    // nothing is found there, the old record stays in use.
    if (auto fresh = popups->getAdminPopupDataByPopupId(record()["popup_id"]); present(fresh))
        view().param().record = fresh;
    loadPopupArt();
}

/// It is over, or nothing for this player: then he sees nothing at all.
void PopupSalesAndMessagesMediator::giveUp() {
    // Must come before close(), since popupCloseListener() hands this record on to AdminPopups.
    view().param().record.set("frequency", 0);
    close();
}

void PopupSalesAndMessagesMediator::loadPopupArt() {
    // Where the host sells coins itself, a popup with even one selling button is not shown.
    if (player->host.sellsCoins && sellsCoins(record())) return giveUp();
    auto asset = make<AssetVO>();
    asset->id = "";
    asset->remoteUrl = text(record()["swf_url"]);
    asset->cache = looselyEqual(record()["cache_asset"], 1);
    if (present(record()["cache_version"])) asset->version = text(record()["cache_version"]);
    asset->type = AssetVO::TYPE_SWF;
    if (asset->remoteUrl.empty()) return close();
    auto loaded = [this](const AssetContent& content) {
        wait(false);
        auto file = content.as<vec::Clip>();
        // The drawing is the first child of the loaded file. A file that is no clip, or an empty
        // one, closes the popup.
        if (!file || file->children().empty()) return close();
        useArt(cast<vec::Clip>(file->children().front()));
    };
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, asset, AssetLoaded(this, loaded),
                             Callback<>(this, &PopupSalesAndMessagesMediator::close));
}

void PopupSalesAndMessagesMediator::wait(bool waiting) {
    // Tells the game of changes and not of repeats, so callers may end the wait twice, as
    // onPurchased() and then popupCloseListener() do.
    if (std::exchange(_isWaiting, waiting) == waiting) return;
    dispatch<GameUIEvent>(waiting ? GameUIEvent::SHOW_WAITING_SCREEN : GameUIEvent::CLEAR_WAITING_SCREEN);
}

void PopupSalesAndMessagesMediator::onArt() {
    art().setScale(SlotViewConfig::unit()); // one drawing for all screens
    // Hides the action clips first; bindActions() then shows those that the record has an action
    // for, and spare ones in the drawing stay out of sight.
    for (auto& child : art().children())
        if (child->name().starts_with("action")) child->setVisible(false);
    view().isInterruptable = !looselyEqual(record()["backkey_close"], 1);
    if (auto* ground = art().find("dummy_bg")) {
        ground->setAlpha(0);
        ground->setMouseEnabled(false);
    }
    startTimer();
    fillTexts();
    bindActions();
    bindSocialButtons();
    button("cross_btn", [this] { leave(); });
    _screens = PopupScreen::of(*this);
    // The callback holds its own copy of the list and asks the screens in turn until one of them
    // has gone back a step.
    view().goBack = [screens = _screens] { return std::ranges::any_of(screens, &PopupScreen::goBack); };
    // Comes last, so that what a screen writes or hides stands over the general texts and buttons.
    for (auto& screen : _screens) screen->build();
}

void PopupSalesAndMessagesMediator::startTimer() {
    const auto seconds = AdminPopups::saleSecondsLeft(record());
    auto* time = art().find<vec::TextField>("timer_txt");
    // Either the record says so or the drawing has a field for the time.
    _isTimerPopup = whole(record()["timer"]) != 0 || time;
    if (!time) return;
    time->setVisible(seconds > 0);
    if (auto* word = art().find("expires_txt")) word->setVisible(seconds > 0);
    // Without time left _saleLeft stays unset, and popupCloseListener() passes on 0.
    if (seconds <= 0) return;
    auto countdown = make<TimerButton>([time = Ref(time)](const std::string& left) { time->setText(left); }, seconds);
    view().addChild(countdown);
    // Holds the countdown itself, so the time left can still be asked for when the popup closes.
    _saleLeft = [countdown] { return countdown->isTimeExpires() ? 0 : countdown->expiryTime(); };
}

void PopupSalesAndMessagesMediator::fillTexts() {
    for (auto [field, key] : {std::pair("title_tf", "title"), {"body_tf", "message"}})
        if (present(record()[key])) write(field, text(record()[key]));
    // Runs after the fixed fields, so an entry named "body" replaces the message in "body_tf".
    for (auto& [name, value] : record()["text"].members()) write(name + "_tf", text(value));
    int number = 0;
    for (auto& meter : record()["meters"].items()) {
        // The number goes up even when the drawing lacks the clip, so the third meter belongs to
        // "meter3_mc" whatever came before it.
        auto* clip = art().find<vec::Clip>(fmt::format("meter{}_mc", ++number));
        if (!clip) continue;
        // A text that names a frame of the clip goes there by its label; anything else is taken as
        // a frame number.
        if (auto& frame = meter["frame"]; frame.isText() && clip->frameNamed(frame.asText()) > 0)
            clip->gotoAndStop(frame.asText());
        else
            clip->gotoAndStop(static_cast<int>(whole(frame)));
    }
}

void PopupSalesAndMessagesMediator::bindActions() {
    for (auto& found : buttons()) {
        auto press = [this, action = found.action] { choose(action); };
        found.clip->setVisible(true);
        if (found.action.has("label")) setLabel(*found.clip, text(found.action["label"]));
        // Buttons that a screen binds for itself are left out, or one press would be handled
        // twice.
        if (!PopupScreen::binds(found)) button(found.clip->name(), press);
        // Beside a main button, the whole background does the same as that button.
        if (found.place == PopupButton::main && art().find("bg_container")) bind("bg_container", press);
    }
}

std::vector<PopupButton> PopupSalesAndMessagesMediator::buttons() const {
    std::vector<PopupButton> found;
    auto& main = record()["action"];
    if (auto* clip = art().find<vec::Clip>("action_mc"); clip && present(main))
        found.push_back({clip, main, PopupButton::main});
    // Settled before the others are added, while an empty list still means that there is no main
    // button.
    const auto place = found.empty() ? PopupButton::alone : PopupButton::besideMain;
    int number = 0;
    for (auto& other : entriesOf(record()["other_action"])) {
        auto* clip = art().find<vec::Clip>(fmt::format("action{}_mc", ++number));
        // Unlike the meters, the first gap ends the list: with "action1_mc" and "action3_mc"
        // drawn, three actions give one button.
        if (!clip) break;
        found.push_back({clip, other, place});
    }
    return found;
}

void PopupSalesAndMessagesMediator::bindSocialButtons() {
    bind("Like_btn", [this] {
        popups->like();
        close();
    });
    auto* share = art().find("share_mc");
    if (!share) return;
    // Without a title for the story there is nothing to share, even for a player who can.
    share->setVisible(player->canShare() && record().has("fb_share_title_id"));
    if (share->visible())
        button("share_mc", [this] { this->share(); });
    else if (auto* action = art().find("action_mc"))
        action->setX(640); // alone in the middle
}

/// His friends hear of it, and the rest is as if he had pressed the main button.
void PopupSalesAndMessagesMediator::share() {
    auto& action = record()["action"];
    auto story = make<ShareVO>();
    story->id = idOf(record());
    story->title = text(record()["title"]);
    // A main action whose value is negative counts as no winnings.
    story->winnings = std::max<std::int64_t>(whole(action["value"]), 0);
    story->imageUrl = text(record()["fb_share_image_path"]);
    story->imageTitle = text(record()["fb_share_title_id"]);
    story->imageDesc = text(record()["fb_share_message_id"]);
    dispatch<FacebookEvent>(FacebookEvent::POST_FEED_REWARD_POPUP_REQUEST, story);
    choose(action);
}

Ref<MovieclipButton> PopupSalesAndMessagesMediator::button(std::string_view name, std::function<void()> pressed) {
    auto* clip = art().find<vec::Clip>(name);
    // Drawings differ in what they contain, so callers must reckon with a null button.
    if (!clip) return nullptr;
    _buttons.push_back(make<MovieclipButton>(Ref(clip), [this, pressed = std::move(pressed)] {
        // Asked at the press and not when binding, so one choice silences the buttons made before
        // and after it.
        if (!_hasChosen) pressed();
    }));
    return _buttons.back();
}

void PopupSalesAndMessagesMediator::playSound(const std::string& id, std::string_view channel) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, id, SoundOptions{.key = std::string(channel)});
}

std::int64_t PopupSalesAndMessagesMediator::takeGifts() {
    // The first call gives the coins and later ones give 0: a gift of 500 is credited by leave()
    // or by answer(), but not by both.
    return std::exchange(_giftsTaken, true) ? 0 : whole(record()["gifts"]["coins"]);
}

void PopupSalesAndMessagesMediator::leave() {
    playSound(sound::POPUP_PRESSED);
    // Set before the report, so that no button answers while the popup is on its way out.
    _hasChosen = true;
    report("BUTTON_CLOSE", Value::record(), takeGifts());
    close();
}

void PopupSalesAndMessagesMediator::choose(const Value& action, Value misc) {
    // Looks and sets in one step; a second choice ends here, also when it does not come from a
    // button.
    if (std::exchange(_hasChosen, true)) return;
    // A word of a newer server's. The gift is his all the same.
    if (!isKnown(text(action["type"]))) return whole(record()["gifts"]["coins"]) > 0 ? leave() : close();
    playSound(sound::POPUP_PRESSED);
    // Kept before the screens are asked, because answer() takes the type from here and not from
    // its arguments.
    _chosen = action;
    // A screen that takes the choice for itself returns true, and then nothing is reported from
    // here.
    if (std::ranges::any_of(_screens, [&](auto& screen) { return screen->choose(action); })) return;
    answer(action["value"], std::move(misc));
}

void PopupSalesAndMessagesMediator::answer(const Value& value, Value misc) {
    auto action = _chosen; // carrying it out may close the popup
    auto type = text(action["type"]);
    // Gift and prize go out as one sum: a gift of 500 and a "COINS_AWARDED" of 2000 credit 2500.
    // Negative prizes count as 0.
    auto coins = takeGifts();
    if (type == "COINS_AWARDED") coins += std::max<std::int64_t>(whole(value), 0);
    if (type == "AWARD") {
        coins += std::max<std::int64_t>(whole(value["coins"]), 0);
        misc.set("award", value);
    }
    // Reported before it is carried out, since some steps close the popup.
    report(value, std::move(misc), coins, AMFCallVO::Answer(this, &PopupSalesAndMessagesMediator::onAnswer));
    carryOut(action);
    const bool leadsAway = type == "ROOM" || type == "BUY_COINS";
    // A following popup is not shown when the choice takes the player to a room or to the store.
    if (present(action["popup_id"]) && !leadsAway) popups->showFromPopup(action["popup_id"]);
}

void PopupSalesAndMessagesMediator::report(const Value& value, Value misc, std::int64_t coins,
                                           AMFCallVO::Answer answered) {
    auto params = make<AMFDataPromotionsVO>();
    params->send_immediate = true;
    params->popup_id = idOf(record());
    params->value = value;
    params->misc_data = std::move(misc);
    // A failed call gets the same answer as a successful one, so the popup does not stay open
    // because of it. The copy must be made before answered is moved away.
    auto failed = answered;
    auto call = make<AMFCallVO>("Promotions.popupResponse", params, std::move(answered), std::move(failed));
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, call);
    if (coins <= 0) return;
    // Credited at once and not when the answer comes.
    dispatch<CoinsEvent>(CoinsEvent::CREDIT, call->place(), coins);
    playSound(sound::COINS, "collectBonus");
}

void PopupSalesAndMessagesMediator::onAnswer(const ServerAnswer& answer) {
    if (_purchase || !_hasChosen) return; // what the store says counts, or his next choice
    const bool isReward = whole(answer[0]["coins"]) > 0;
    // A screen that shows the reward keeps the popup open; otherwise the answer closes it.
    if (isReward && std::ranges::any_of(_screens, [&](auto& screen) { return screen->showReward(answer); })) return;
    close();
}

void PopupSalesAndMessagesMediator::reward(const ServerAnswer& answer, std::int64_t coins) {
    // Tied to the call that brought the answer, where report() uses the call that it has just
    // sent.
    dispatch<CoinsEvent>(CoinsEvent::CREDIT, answer.call, coins);
    playSound(sound::COINS, "collectBonus");
}

void PopupSalesAndMessagesMediator::addFreePlays(bool choosesNow) {
    dispatch<FreePlaysGivenEvent>(FreePlaysGivenEvent::FREE_PLAY_UPDATE, choosesNow);
}

void PopupSalesAndMessagesMediator::track(const char* messageType, const Value& value) {
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_COLLECT_SPL_BONUS,
                                    Value::record({{"message_type", messageType}, {"level", whole(value)}}));
}

void PopupSalesAndMessagesMediator::thank(const std::string& title, const std::string& message) {
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, PlaqueParamVO::message(title, message), true);
}

void PopupSalesAndMessagesMediator::carryOut(const Value& action) {
    using Self = PopupSalesAndMessagesMediator;
    // Plain function pointers let the table be constexpr. The steps can therefore capture nothing
    // and are handed the popup and the value.
    struct Step {
        std::string_view type;
        void (*run)(Self& popup, const Value& value);
    };
    constexpr auto enterRoom = [](Self& popup, const Value& room) {
        popup.dispatch<JoinRoomEvent>(JoinRoomEvent::JOIN, text(room));
        popup.close();
    };
    // All others are done with their report, and close with its answer.
    static constexpr Step steps[] = {
        {"ROOM", enterRoom},
        {"ROOM_TOURNAMENT", enterRoom},
        {"BUY_COINS",
         [](Self& popup, const Value&) {
             popup.dispatch<StorePopupOpenEvent>(StorePopupOpenEvent::OPEN);
             popup.close();
         }},
        {"LOBBY_TOURNAMENT",
         [](Self& popup, const Value&) { popup.dispatch<LobbyScreenEvent>(LobbyScreenEvent::CHANGE_LOBBY, "2"); }},
        {"AWARD",
         [](Self& popup, const Value& award) {
             // The award's coins were counted in answer(); what is left to do here is the free
             // plays, if there are any.
             if (auto& freePlays = award["freeplay"]; whole(freePlays["count"]) > 0)
                 popup.addFreePlays(isSet(freePlays["open_dialog"]));
         }},
        {"OPEN_URL", [](Self&, const Value& page) { MobileDevice::sharedInstance()->openUrl(text(page)); }},
        {"INAPP_COMBO_SALE", [](Self& popup, const Value& pack) { popup.buy(pack); }},
    };
    auto type = text(action["type"]);
    for (auto& step : steps)
        if (step.type == type) step.run(*this, action["value"]);
}

void PopupSalesAndMessagesMediator::buy(const Value& pack) {
    wait(true);
    // Both listeners are in place before the purchase is asked for, so an outcome that comes
    // during the dispatch is heard.
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, &PopupSalesAndMessagesMediator::onPurchased);
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_FAIL, &PopupSalesAndMessagesMediator::onNotPurchased);
    // Set before the dispatch, because the listeners know their purchase by this very object. It
    // also keeps onAnswer() from closing the popup while the store is at work.
    _purchase = make<PurchaseVO>();
    _purchase->coinPack = make<CoinsPackVO>(pack);
    _purchase->productId = _purchase->coinPack->id();
    _purchase->coins = _purchase->coinPack->coins();
    _purchase->dollars = number(pack["dollar_value"], 0);
    _purchase->discount = text(pack["coins_discount"]);
    _purchase->from_where = "DIRECT_SALES_POPUP";
    dispatch<PurchaseEvent>(InAppPurchaseEvent::MAKE_PURCHASE, _purchase);
}

void PopupSalesAndMessagesMediator::onPurchased(PurchaseEvent& event) {
    // Purchases made elsewhere send the same events and must not close this popup.
    if (event.purchase != _purchase) return;
    wait(false);
    // Without coins in the reward the popup closes with no word of thanks.
    if (event.data()["reward"].has("coins")) thank("Purchase Success!", purchaseMessage(*config, event.data()));
    close();
}

void PopupSalesAndMessagesMediator::onNotPurchased(PurchaseEvent& event) {
    if (event.purchase != _purchase) return;
    wait(false);
    if (_purchase->isMistaken) {
        // Forgotten before the popup opens again, so that onAnswer() no longer leaves the closing
        // to the store.
        _purchase = nullptr;
        return reopen();
    }
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, make<PlaqueParamVO>("purchase_error"), true);
    close();
}

void PopupSalesAndMessagesMediator::popupCloseListener() {
    // The popup may close while its drawing loads or a purchase runs, and the waiting screen must
    // not outlive it.
    wait(false);
    popups->popupClosed(record(), _isTimerPopup, _saleLeft ? _saleLeft() : 0);
}

} // namespace zumo
