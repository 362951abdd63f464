/*
 * Builds the player's picture with its gift, and the inbox button with its count, and keeps both
 * current. Each view lays out its parts in createComps from a layout row, and its mediator starts
 * work when the view sends INIT, since only then do the parts exist. The gift's mediator waits for
 * the gift to run out and then asks the server whether it really has. The inbox's mediator counts
 * down an interval and asks for the number anew. Both show what the player's model holds.
 */
#include "slots/hud/HUDFriends.h"

#include "slots/hud/Layout.h"
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;
} // namespace

// Without a picture address no PictureHolder is made, and loadPicture then does nothing. The tap
// area is built either way, so the profile can still be opened.
void HUDProfile::createComps(const ConfigManager& config, Clock&) {
    auto row = SlotViewConfig::row(G::HUD_PROFILE_BTN);
    if (row.size() < 10) throw std::logic_error("the layout has no row for the player's picture");
    bool newer = SlotViewConfig::enabled(G::FLAG_HUD_NEWLAYOUT);
    auto frame = config.getAnimation("hud_profile");
    if (!newer) addArt(config, "hud_profile", row[0], row[1]);
    if (!_pictureUrl.empty()) {
        auto& pool = *config.animationsPool;
        if (auto ground = pool.getTexture("profile_default_icon_0002"); ground && newer)
            add<Image>(ground)->setPosition(row[0] + 0.2 * row[5], row[1] + 0.2 * row[6]);
        _picture = add<PictureHolder>(row[4], row[4], pool.getTexture("profile_default_icon_0001"));
        _picture->setPosition(row[0] + row[5], row[1] + row[6]);
        _picture->setTouchable(false);
    }
    // The size of the tap area comes from the newer layout's row if that is long enough, else from
    // the frame's art, else from the picture's side, row[4].
    double width = newer && row.size() > 13 ? row[12] : frame ? frame->width() : row[4];
    double height = newer && row.size() > 13 ? row[13] : frame ? frame->height() : row[4];
    // This button is invisible and lies over the picture. The picture, and the gift that is added
    // on top later, are made untouchable so that they do not catch the tap.
    _tap = add<VistrelButton>(Texture::filled(0x00FF00, width, height));
    _tap->setPosition(row[2], row[3]);
    _tap->setAlpha(0);
    _tap->addListener(Button::TRIGGERED, this, [this](Event&) { say(HUDEvent::PROFILE_CLICKED); });
}

// Removes the old icon first, so a null icon just clears the corner. The row's length is not
// tested again: createComps has already refused one with fewer than 10 values.
void HUDProfile::showGift(const Ref<Texture>& icon) {
    if (auto old = std::exchange(_gift, nullptr)) old->cleanUp();
    if (!icon) return;
    auto row = SlotViewConfig::row(G::HUD_PROFILE_BTN);
    _gift = add<Image>(icon);
    _gift->setPosition(row[0] + row[8], row[1] + row[9]);
    _gift->setWidth(row[7]);
    _gift->setHeight(row[7]);
    _gift->setTouchable(false);
}

void HUDProfileMediator::onRegister() {
    listen(UserModelUpdatedEvent::GIFT_UPDATED, &HUDProfileMediator::onGift);
    listenToView(SlotGameEvent::INIT, &HUDProfileMediator::onInit);
}

void HUDProfileMediator::onInit() {
    view().loadPicture(*pictures);
    onGift();
}

void HUDProfileMediator::onGift() {
    auto& gift = player->userVO().gift;
    // Any earlier wait is dropped first, so that no gift, or one that lasts for ever, leaves no
    // timer running.
    unregisterFromTimer();
    if (gift && !gift->lastsForEver()) {
        // The end is kept as a point in time: 90 seconds left become the present moment plus
        // 90000.
        _ends = Loop::current().wallMilliseconds() + gift->remainingTime * 1000;
        registerToTimer();
    }
    auto icon = gift ? gift->iconURL : "";
    // The same icon is not loaded again. The timer above has been renewed by then, so a gift that
    // was only lengthened gets its new end.
    if (std::exchange(_icon, icon) == icon) return;
    view().showGift(nullptr);
    if (!icon.empty())
        dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, icon,
                                 AssetLoaded(this, [this, icon](const AssetContent& loaded) {
                                     // The player's gift may change while the asset loads. If A
                                     // arrives when _icon already names B, A is dropped.
                                     if (icon == _icon) view().showGift(loaded.as<Texture>());
                                 }));
}

void HUDProfileMediator::timerListener(GameLoopEvent&) {
    if (Loop::current().wallMilliseconds() < _ends) return;
    // Stops before asking, so that one expiry makes one call and not one for each tick while the
    // answer is awaited.
    unregisterFromTimer();
    // Not as the screens ask: he wants nothing just now, and need not hear that it fails.
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Gifts.activeGifts", make<AMFDataVOBase>(),
                                           AMFCallVO::Answer(this, &HUDProfileMediator::onGifts),
                                           AMFCallVO::Answer(this, [this](const Value&) { onGifts({}); })));
}

// Looks up the shown gift among the server's rows. A row with its id and 600 seconds left sends
// the gift back to the model with 600; no such row, or a failed call that comes here with an empty
// list, leaves 0 and sends an empty value instead.
void HUDProfileMediator::onGifts(const Value& rows) {
    auto& shown = player->userVO().gift;
    if (!shown || shown->lastsForEver()) return;
    auto gift = shown->toAssociativeArray();
    gift.set("remainingTime", 0);
    for (auto& row : entriesOf(rows))
        if (text(row["gift_id"]) == shown->id) gift.set("remainingTime", whole(row["expires_in_secs"]));
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_GIFT,
                                   whole(gift["remainingTime"]) > 0 ? gift : Value());
}

void HUDEmail::createComps(const ConfigManager& config, Clock&) {
    auto row = SlotViewConfig::row(G::HUD_EMAIL_NOTIFICATION_BTN);
    if (row.size() < 9) throw std::logic_error("the layout has no row for the inbox");
    btn = addArt(config, "hud_notification", row[0], row[1]);
    // The art may be missing from the assets; the badge below is made all the same.
    if (btn) btn->addListener(Button::TRIGGERED, this, [this](Event&) { say(HUDEvent::EMAIL_CLICKED); });

    _badge = add<HUDBadge>(
        HUDBadge::Size{.disc = row[3], .width = row[2], .height = row[6], .letters = row[7], .shift = row[8]});
    _badge->setPosition(row[4], row[5]);
}

void HUDEmailMediator::onRegister() {
    listenToView(SlotGameEvent::INIT, &HUDEmailMediator::ask);
    listen(UserModelUpdatedEvent::EMAIL_NOTIFCATION_COUNT_UPDATED, &HUDEmailMediator::onCount);
    listen(BSGetDataEvent::STOP_NOTIFICATION_TIMER, &HUDEmailMediator::onPause);
}

// Shows the number already known before asking for a newer one, and starts the interval afresh.
// With the default of 60 the next question comes after 60000 milliseconds.
void HUDEmailMediator::ask() {
    onCount();
    _remaining = 1000 * parameters->seconds("inbox_count_refresh_interval", 60);
    registerToTimer();
    dispatch<BSGetDataEvent>(BSGetDataEvent::GET_NOTIFICATION_COUNT);
}

void HUDEmailMediator::onPause(BSGet<bool>& event) {
    // Set anew both on stopping and on going on, so that a full interval passes after a pause,
    // whatever was left before it.
    _remaining = 1000 * parameters->seconds("inbox_count_refresh_interval", 60);
    if (event.what)
        unregisterFromTimer();
    else
        registerToTimer();
}

void HUDEmailMediator::timerListener(GameLoopEvent& event) {
    _remaining -= event.passedTime;
    if (_remaining <= 0) ask();
}

} // namespace zumo
