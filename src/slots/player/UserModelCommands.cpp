/*
 * Turns requests and server answers into changes of the player's record. An ordinary request is
 * looked up in a table by its type, and the function found there writes the fields; then an event
 * tells that the record has changed. The answer that opens a session takes another way, through a
 * second command that fills the whole record. Coins pass through the purse on both ways, together
 * with the place of their call, so that answers handled late do not spoil the balance.
 */
#include "slots/player/UserModelCommands.h"

#include "slots/promotions/SalesAndMessagesEvent.h"

namespace zumo {

namespace {

std::string levelTitle(const Value& answer) {
    auto title = text(answer["level_title"]);
    return title.empty() ? "Level King" : title;
}

std::vector<std::int64_t> wholeNumbers(const Value& list) {
    std::vector<std::int64_t> numbers;
    for (auto& item : list.items()) numbers.push_back(whole(item));
    return numbers;
}

// Every new balance goes through here, since vo.coins is only a copy of what the purse reckons.
// Example: call 7 told 500 and call 9 brought 100. If call 8 now tells 450, the 100 is still added
// and coins become 550; another balance from call 7 would then be ignored.
void tellCoins(UserVO& vo, const Value& coins, CallPlace call) {
    vo.purse.tell(call, whole(coins));
    vo.coins = vo.purse.coins();
}

// A gain counts only if its call is later than the one that told the balance. After a balance from
// call 8, a gain of call 8 is already in it and is dropped, while one of call 9 is added.
void creditCoins(UserVO& vo, const Value& coins, CallPlace call) {
    vo.purse.credit(call, whole(coins));
    vo.coins = vo.purse.coins();
}

void setProfilePopupData(UserVO& vo, const Value& answer, CallPlace call) {
    vo.levelTitle = levelTitle(answer);
    tellCoins(vo, answer["coins"], call);
    vo.level = text(answer["level"]);
    vo.lifetimeBonusGamesPlayed = whole(answer["bonus_events_played"]);
    vo.lifetimeCoinsWon = whole(answer["life_time_winnings"]);
    // Somebody may have accepted him meanwhile. Older servers do not tell.
    if (auto& friends = answer["number_of_friends"]; present(friends)) vo.totalFriends = whole(friends);
}

/// Takes what the answer of a machine or a new level names. A 0 says nothing, but for coins: they can be gone.
void updateGameData(UserVO& vo, const Value& data, CallPlace call) {
    // Leaves the field as it was when the name is missing or its value is 0.
    auto take = [&](std::string_view name, std::int64_t& field) {
        if (truthy(data[name])) field = whole(data[name]);
    };
    // Tests for presence, not for truth: {coins: 0, xp: 0} empties the balance but keeps the old
    // xp.
    if (present(data["coins"])) tellCoins(vo, data["coins"], call);
    take("xp", vo.xp);
    take("bonusReceived", vo.bonusReceived);
    take("minXP", vo.minXP);
    take("maxXP", vo.maxXP);
    if (truthy(data["level"])) vo.level = text(data["level"]);
    if (truthy(data["bets"])) vo.bets = wholeNumbers(data["bets"]);
}

void setGift(UserVO& vo, const Value& gift, CallPlace) {
    // The old gift is taken out first, so an answer without a gift removes it. A new one is filled
    // from scratch and inherits no fields from the old.
    auto before = std::exchange(vo.gift, nullptr);
    if (present(gift)) {
        vo.gift = make<GiftItemVO>();
        fillFields(*vo.gift, gift);
    }
    // With gift A before, B or nothing now gives "A"; A again gives "", as does having had no
    // gift.
    vo.expiredGiftID = before && !(vo.gift && vo.gift->id == before->id) ? before->id : "";
}

/// Who he is and what he has, as the answer that opens a session tells it.
void setUserInfo(UserVO& vo, const Value& info, CallPlace call) {
    vo.promo = text(info["promo"]);
    // Only the id and the seconds left are told here; the gift's other fields keep their defaults.
    if (present(info["profile_gift_icon"])) {
        vo.gift = make<GiftItemVO>();
        vo.gift->id = text(info["profile_gift_icon"]["gift_id"]);
        vo.gift->remainingTime = whole(info["profile_gift_icon"]["expires_in_secs"]);
    }
    vo.firstname = text(info["fname"]);
    vo.name = text(info["name"]);
    // An account without a picture keeps the one that the record already has.
    if (auto picture = text(info["profile"]["image_url"]); !picture.empty()) vo.imageUrl = picture;
    vo.totalFriends = whole(info["number_of_friends"]);
    vo.friendCode = text(info["friend_code"]);
    vo.gender = text(info["gender"]);
    vo.level = text(info["level"]);
    vo.gems = whole(info["gems"]);
    tellCoins(vo, info["coins"], call);
    vo.xp = whole(info["xp"]);
    vo.lifetimeBonusGamesPlayed = whole(info["lifetime_bonus_games_played"]);
    vo.lifetimeCoinsWon = whole(info["lifetime_coins_won"]);
    vo.lifetimeSpinsCount = whole(info["lifetime_spins_count"]);
    vo.last_bonus_collected = number(info["last_bonus_collected_at"], 0);
    vo.last_logged_in = number(info["last_logged_in_at"], 0);
}

// One row of the table below: a type of request and the function that applies its data. All share
// one signature, so the lambdas capture nothing and can serve as plain function pointers.
struct FieldRequest {
    EventType type;
    void (*apply)(UserVO& vo, const Value& value, CallPlace call);
};

// To support another request, add a row. A type without a row changes nothing in the loop of
// execute(), yet is still announced.
constexpr FieldRequest requests[] = {
    {CoinsEvent::CREDIT, creditCoins},
    {CoinsEvent::BALANCE, tellCoins},
    {UserModelUpdateEvent::UPDATE_XP, [](UserVO& vo, const Value& value, CallPlace) { vo.xp = whole(value); }},
    {UserModelUpdateEvent::UPDATE_GAME_DATA, updateGameData},
    {UserModelUpdateEvent::UPDATE_BONUS_RECEIVED,
     [](UserVO& vo, const Value& value, CallPlace) { vo.bonusReceived = whole(value); }},
    {UserModelUpdateEvent::UPDATE_LAST_BONUS_COLLECTED,
     [](UserVO& vo, const Value& value, CallPlace) { vo.login_bonus_ttl = number(value, 0); }},
    {UserModelUpdateEvent::UPDATE_PROFILE_NAME,
     [](UserVO& vo, const Value& value, CallPlace) { vo.name = text(value); }},
    {UserModelUpdateEvent::UPDATE_PROFILE_POPUP_DATA, setProfilePopupData},
    {UserModelUpdateEvent::UPDATE_GIFT, setGift},
    {UserModelUpdateEvent::UPDATE_EMAIL_NOTIFCATION_COUNT,
     [](UserVO& vo, const Value& value, CallPlace) { vo.emailNotificationCount = whole(value); }},
    {UserModelUpdateEvent::UPDATE_TOTAL_FRIENDS,
     [](UserVO& vo, const Value& value, CallPlace) { vo.totalFriends += whole(value); }},
};

} // namespace

void UserModelUpdateCommand::execute() {
    auto& request = event<UserModelUpdateEvent>();
    auto type = request.updateEventType;
    // The opening answer has no row in the table. The nested command fills the record during this
    // dispatch, so that the announcement at the end comes after it.
    if (type == UserModelUpdateEvent::INITIALIZE_USER_MODEL)
        dispatch<SetPlayerDataEvent>(SetPlayerDataEvent::PLAYER, Ref<SlotsPlayer>(player.get()), request.data(),
                                     request.call);
    for (auto& field : requests)
        if (field.type == type) field.apply(player->editUser({}), request.data(), request.call);
    // Comes after the loop, so that whoever handles the check finds the new balance in the record.
    if (type == CoinsEvent::BALANCE || type == CoinsEvent::CREDIT)
        dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "COIN_BALANCE_REDUCED", true);
    dispatch<UserModelUpdatedEvent>(UserModelUpdatedEvent::answering(type));
}

void SetPlayerDataCommand::execute() {
    auto& request = event<SetPlayerDataEvent>();
    auto& answer = request.data();
    // The record to fill comes with the event, not from the injector. If it is no User, nothing is
    // written.
    auto player = cast<User>(request.player);
    if (!player) return;
    auto& vo = player->editUser({});
    auto& info = answer["userinfo"];
    // A missing part is only logged; whatever else the answer holds is still taken over.
    for (auto key : {"userinfo", "denominations", "server_time"})
        if (!present(answer[key])) logError(fmt::format("the player's data have no \"{}\"", key));

    if (present(info)) setUserInfo(vo, info, request.call);
    // The discounts, urchin and the push settings keep their old values when the answer leaves
    // them out. The fields from maxXP on are set from the answer each time.
    if (truthy(answer["coin_discount"])) vo.coinsDiscount = whole(answer["coin_discount"]);
    if (truthy(answer["gift_coin_discount"])) vo.giftCoinsDiscount = whole(answer["gift_coin_discount"]);
    if (present(answer["urchin"])) vo.urchin = answer["urchin"];
    if (present(answer["ios"])) player->pushNotifyInfo = answer["ios"];
    vo.maxXP = whole(answer["current_level_max_xp"]);
    vo.minXP = whole(answer["current_level_min_xp"]);
    vo.levelTitle = levelTitle(answer);
    vo.serverTime = number(answer["server_time"], 0);
    vo.bets = wholeNumbers(answer["denominations"]);
    vo.login_bonus_interval = number(answer["login_bonus_interval"], 0);
    vo.login_bonus_ttl = number(answer["login_bonus_ttl"], 0);
    vo.verticaVO->setData(answer["vertica_startup_params"]);
    vo.playerDefaultRoom = whole(answer["default_room_id"]);
    // Falls back to an empty record, so that the ads of an earlier session do not linger.
    vo.ads = present(answer["ads"]) ? answer["ads"] : Value::record();
}

} // namespace zumo
