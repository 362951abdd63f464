/*
 * Writes down, as one text that is read into a `Table`, which fields the answers, messages and
 * records may carry. Shared records come first, then owed bonus games by number, remote calls and
 * socket messages. `Speech::answer` holds what it is given against this table, so a new field in a
 * handler's answer has to be named here before a client hears of it. Records are shared by name: a
 * field added to `spin` counts for both Game.machineSpin and Tournament.machineSpin, while
 * Game.spin has a list of its own.
 */
#include "server/protocol/Table.h"

namespace zumo::server {

/// What this server says, in all answers and messages. Another server that says the same can stand in its place.
///
/// Each name has its fields, which may all be missing. A field is a value, or something that is described where it is
/// made; after a colon stands what it holds: a record of fields in {}, or one that has a name below; in [] a list of
/// such. "owed.3" is what a record of bonus game 3 holds beside the fields of "owed", and calls about a bonus game are
/// told in the same way.
///
/// A + marks what only this server says: a game that was cut off goes on with it where it stood, and a player is told
/// more. The client does without. A - marks what stands in a record and stays here, and "-:owed" all that "owed" names.
/// Every answer may also be a refusal, with `err` and `message`.
const Table& Table::ofProtocol() {
    // BonusGame.gameStart returns the whole owed record; `-:owed` holds back what `owed` names,
    // and the entry with the game's number says what the start tells. For bonus game 10, `success`
    // has a - in owed.10, so a spin's bonus_pending_data doesn't show it, but
    // BonusGame.gameStart.10 names it and tells it. A new field of one game thus belongs in its
    // owed entry, and also in its gameStart entry if the start is to tell it. Likewise jackpotWins
    // is named for gameEnd of 20 and 23 only. A C++ comment between the parentheses would become
    // part of the table's text.
    static const Table table(R"(
# Records

popup = {+greets message action:action asset_data backkey_close cache_asset cache_version clovers clovers_per_spin
    disc_index displayon dynamic enable_ingame_sale_icon enable_special_event_icon extra:{coins coins_chk}
    fb_share_image_path fb_share_message_id fb_share_title_id frequency gifts:{coins} hearts_earned insufficient_message
    is_completed jackpot_message meters:[{frame}] options other_action:[action] other_popup:[popup] parent_id popup_id
    priority recently_completed swf_url text timer title type unlocked_count wheel_config:[{type value}]}
action = {+label hearts other_text popup_id progressive_text recently_completed reward status text type value:coin-pack}
coin-pack = {+free_plays actual_coins coins coins_discount description dollar dollar_value highlight price_discount
    product_id selected freeplay:{count open_dialog}}
win = {symbol_id symbol_type mode payline highlight count pays payline_number scroll_message bonus_game_id wild_used}
free-plays = {+freeplay_winnings freespin_remaining bet_per_line inventory_freespin_count freeplay_consolation}
meter = {feature_pending_count -bonus_data}
classic-win = {+wild_used payline count pays mode symbol_type highlight payline_number symbol_id bonus_game_id}
special = {type asset_data data:{challenge_id status text display_message coins is_all_challenge_completed hearts_count
    hearts_earned clovers earned_clovers challenges:[{challenge_id status text}] seconds_to_display}}
shields = {wins:[{position shield_bonus}] previous_shield_count current_shield_count previous_amount current_amount}
classic-meter = {feature_pending_count bonus_data:{free_spins_msg highlightPawSymbol}}
friend = {+room_id first_name image_url is_app_friend is_fb_user is_online level name profile_gift_id user_id}
top-player = {user_tournament_id user_id rank pic score is_completed}
clam = {Status Name Jackpot SymbolsRequired SymbolsCollected}
socket-server = {ip port udpIp udpPort zone debug}
machine = {+paid_back_to reels payline_template_id machine_state_stops special_data:[special] is_all_way_wins
    default_bet_per_line_index denominations user_data:{coins} bonus_pending_data:[owed] inventory:free-plays
    go_wild_bonus_data:meter feature_data:{jackpot_pending_data:{jackpot_amount shield_count}}}
spin = {+bonus_games_wait +paid_back_to +score stops pending_credits machine_id totalWin totalBet coins xp
    allow_to_gamble isBigWin isMegaWin scroll_message five_in_a_row_symbols lifetime_spin_count free_spin_end wins:[win]
    bonus_pending_data:[owed] inventory:free-plays special_data:[special] analytics:{spin_type}
    winning_objects:[{wins:[win] totalWin stops}] sfs_data:{totalBet totalWin data_encrypted}
    feature_data:{modified_display display wild_converstion go_wild_bonus_data:meter bonus_data:{highlightBoneSymbol}
    jackpot_data:{shield_multiplier wins:[{position shield_bonus}] previous_shield_count current_shield_count
    previous_amount current_amount}}}

# Bonus games that wait to be played, by their number

owed = {bet_per_line bonus_game_id current_win feature_earnings feature_pending_count feature_total_count level lines
    resell_enabled room_id +pending_id +choices_left +turned +deck +match_status +multiplier -additional_wild_symbol_id
    -bonus_wins -bought_for -follows -is_all_way_wins -jackpot_win -seat -settled_at_end -spin_worth -won_by -worth}
owed.1 = {+bonus_wins +is_consolation display -win_position}
owed.2 = {positions winnings_multiplier -pairs}
owed.3 = {map picks picks_awarded}
owed.4 = {quickpay_prize_denominations quickpay_winnings}
owed.5 = {list picks}
owed.6 = {list pick winning}
owed.7 = {list pick}
owed.8 = {map pick}
owed.9 = {list pick}
owed.10 = {bonus_wins number_to_show pays_index rounds_left -success}
owed.11 = {list winning -pick}
owed.12 = {map picks picks_awarded}
owed.13 = {list pick winning}
owed.14 = {list pick}
owed.15 = {map pick}
owed.16 = {list pick}
owed.17 = {game_path_id -money_bags}
owed.18 = {bonus}
owed.20 = {attraction_positions bonus current_position game_end game_message jackpot_positions jackpot_win lap
    lap_bonus_multiplier mystery_positions total_bonus total_jackpot total_spot -actual_bonus -bonus_message
    -card_message -held_jackpot -move_ahead -spin_result -type}
owed.22 = {pick_card -remainning_cards}
owed.23 = {attraction_positions bonus current_position game_end game_message jackpot_positions jackpot_win lap
    lap_bonus_multiplier mystery_positions total_bonus total_jackpot total_spot -actual_bonus -bonus_message
    -card_message -held_jackpot -move_ahead -spin_result -type}
owed.24 = {pick_watch -remainning_watches}
owed.26 = {+display}
owed.27 = {item_value ladder_awards positions}
owed.28 = {coins}
owed.35 = {item_value ladder_awards positions}
owed.36 = {coins}
owed.37 = {+display}
owed.38 = {map picks picks_awarded}
owed.39 = {spin_win wheel_position wheel_value}
owed.43 = {list pick winning}

# Remote calls

ABTest.getGameConfigDataToReplace = [{}]
Bonus.getBonus
Bonus.getBonusValue = {user_bonus_value}
BonusGame.gameEnd = {+score bonusWins totalWin bonusActualWins isBigWin isMegaWin allow_to_gamble special_data:[special]
    bet_per_line lines inventory:free-plays}
BonusGame.gameEnd.20 = {jackpotWins}
BonusGame.gameEnd.23 = {jackpotWins}
BonusGame.gameStart = {-:owed}
BonusGame.gameStart.1 = {win_position is_consolation}
BonusGame.gameStart.10 = {number_to_show bonus_wins rounds_left pays_index success}
BonusGame.gameStart.17 = {money_bags:{red_bags orange_bags}}
BonusGame.gameStart.20 = {spin_result type game_end lap lap_bonus_multiplier bonus actual_bonus total_bonus jackpot_win
    move_ahead current_position card_message bonus_message}
BonusGame.gameStart.22 = {match_status pick_card:{image value} remainning_cards:[{image value}]}
BonusGame.gameStart.23 = {spin_result type game_end lap lap_bonus_multiplier bonus actual_bonus total_bonus jackpot_win
    move_ahead current_position card_message bonus_message}
BonusGame.gameStart.24 = {match_status pick_watch:{image value} remainning_watches:[{image value}]}
BonusGame.gameStart.39 = {feature_pending_count wheel_position wheel_value spin_win}
BonusGame.getBonusReplayParams = {+total_bet coinpack message_id}
BonusGame.initiateBonusGamePurchase = {}
Friends.acceptFriendship
Friends.addFriend
Friends.getAllFriends = [friend]
Friends.getDetailedFriendData = {coins config_url friend_code image_url ip is_reported level level_title
    lifetime_bonus_games_played lifetime_coins_won name number_of_friends room_id sfs_room_id}
Friends.getFriendSocialProfile = {coins config_url first_name friend_code image_url ip is_app_friend is_fb_user
    is_reported level level_title lifetime_bonus_games_played lifetime_coins_won name number_of_friends profile_gift_id
    room_id sfs_room_id}
Friends.getPendingRequests = [friend]
Friends.getUserLadderList = [friend]
Friends.rejectFriendship
Gamble.collect = {total_winnings}
Gamble.flip = {+flipped_card winnings is_last_call}
Gamble.initiate = {history}
Game.getDialog = popup
Game.instantiate = {reels machine_state coins denominations default_bet_per_line_index scroll_message is_all_way_wins
    special_data:[special] inventory:{+freeplay_consolation +freeplay_winnings +inventory_freespin_count
    freespin_remaining bet_per_line} bonus_pending_data:[owed] jackpot_pending_data:{jackpot_amount shield_count}
    go_wild_bonus_data:classic-meter}
Game.leaveRoom = {}
Game.machineLoad = machine
Game.machineLoad.31 = {reels}
Game.machineSpin = spin
Game.saveMachineState = {}
Game.spin = {+bonus_games_wait +five_in_a_row_symbols totalWin totalBet coins xp stops display isBigWin isMegaWin
    scroll_message scroll_message_color machine_id lifetime_spin_count social_symbol_position sticky_positions
    modified_display additional_wild_symbol_id allow_to_gamble free_spin_end wins:[classic-win] winning_objects:[{+stops
    wins:[classic-win] display totalWin totalBet}] sfs_data:{totalBet totalWin social_symbol_count data_encrypted}
    jackpot_data:shields go_wild_bonus_data:classic-meter bonus_data:{free_spins_msg highlightBoneSymbol}
    inventory:{+freeplay_winnings +inventory_freespin_count freespin_remaining bet_per_line freeplay_consolation}
    analytics:{spin_type} bonus_pending_data:[owed] special_data:[special]}
Game.startUp = {}
Gifts.acceptGift
Gifts.activeGifts = [{expires_in_secs gift_id}]
Gifts.giftNotifications = [{+room_id first_name gift_id gifted_back image_url is_app_friend is_fb_user is_online level
    name profile_gift_id user_gift_id user_id}]
Gifts.sendGift
Gifts.useGift = {expires_in_secs}
GooglePlay.processCreditBuy = [{+coins bonus:{coins} bonus_pending_data:[owed] order_id product_id purchase_state
    reward:{coins freeplay_count} status store_change_required tx_count tx_total}]
Inventory.getInventoryDetails = [{room_id freespin_count}]
Inventory.setFreespinCount = {}
Invites.deleteInvitation = {}
Invites.getPendingInvites = [{config_url first_name image_url is_app_friend is_fb_user is_online level name
    profile_gift_id room_id sfs_room_id user_id}]
Invites.inviteToPlay = {}
Notifications.getNotificationCount = {friends gifts invites}
Promotions.getEventMeterText
Promotions.getInAppItems = {data:[coin-pack] expires_at in_app_asset}
Promotions.getPopupContent = [popup]
Promotions.popupResponse = [{message clovers_added coins coins_added freeplay_added spin_index spin_type title}]
QELUserProcess.updateCoinBalance = {+coins}
Reports.reportUser = {}
Reports.revokeReport = {}
Requests.acceptFeed = {message coins title}
Room.getConfigForRoom = {sfs_config:socket-server sfs_config_backup:socket-server ip port udpIp udpPort zone debug}
startup.php = {+fb_app_install_pixel +fb_pixel_client_token +purchase_identifier_key +push_sender_id fb_appName fb_appId
    fb_appHandle fb_appUrl fb_perms itunes_app_id buy_coins_popular internet_ping_url company_url support_url
    company_privacy_policy enable_ratings_dialog enable_push_notifications enable_local_notifications
    enable_flurry_session_pings enable_flurry_analytics enable_flurry_logs flurry_log_level enable_google_analytics
    enable_kochava enable_kochava_session_pings enable_chartbooost enable_chartbooost_session_pings enable_playhaven
    enable_playhaven_session_pings enable_fb_pixel_tracking enable_fb_publish_install_tracking app_login_message_title
    app_login_message app_maintenance app_maintenance_message app_build_latest app_build_min_supported
    app_suggest_update in_app_asset amf_gateway_url base_url base_url_backup client_log_level client_log_url
    config_version gamesettings_url message_url itunes_app_url viral_url enable_social_bar enable_tapjoy
    enable_tapjoy_session_pings enable_adcolony enable_vertica enable_button_analytics vertica_params vertica_url
    vertica_user vertica_pass qel_analytics_url inbox_count_refresh_interval ladder_refresh_interval
    max_name_character_length retry_timeout_in_secs m_ga_property_id m_ga_sample_rate flurry_key kochava_id
    chartboost_id chartboost_signature playhaven_token playhaven_secret adcolony_version adcolony_app_id
    adcolony_zone_id tapjoy_id tapjoy_secret tapjoy_action_id tapjoy_action_params adx_app_id adx_client_id
    adx_platform_id}
Tournament.collectPrize = {coins}
Tournament.getPendingTournaments = {data:[{room_id user_tournament_id tournament_instance_id sfs_room_id
    remainning_time_in_seconds score pending_credits}] count}
Tournament.machineLoad = machine
Tournament.machineSpin = spin
Tournament.myStats = [{name_id user_tournament_id started_at rank prize show_collect in_progress room_id score status}]
User.get = {coin_discount gift_coin_discount current_level_max_xp current_level_min_xp level_title server_time
    denominations login_bonus_interval login_bonus_ttl default_room_id used_purchasable_items in_app_items:{in_app_asset
    expires_at data:[coin-pack]} userinfo:{promo fname name number_of_friends friend_code gender level gems coins xp
    lifetime_bonus_games_played lifetime_coins_won lifetime_spins_count last_bonus_collected_at last_logged_in_at
    profile_gift_icon:{gift_id expires_in_secs} profile:{image_url}} urchin:{+login_after_hours day_of_year level_range
    created_at_week login_after_days is_whale} ios:{enabled token} ads:{is_eligible_for_ads reward custom_id}
    vertica_startup_params:{install_days cents_paid max_periodic_bonus is_test_user local_time_zone_offset}}
User.getEventCompletionStatus = [{message coins title}]
User.getProfileData = {+number_of_friends bonus_events_played coins level level_title life_time_winnings}
User.getStartupFlags = startup.php
User.getUserRoomData = {group_id room_id}
User.initiateUserEvent = {}
User.login = {user_id account_merged facebook_login_bonus new_user}
User.notification = {local_notify:{install_hour4 install_hour24 install_hour72 install_hour168 not_login_day2
    not_login_day7 not_login_day30}}
User.pushNotificationReceiver = {}
User.saveDeviceId = {}
User.searchUserByCode = {coins config_url first_name friend_code image_url ip is_app_friend is_fb_user is_online
    is_reported level level_title lifetime_bonus_games_played lifetime_coins_won name number_of_friends profile_gift_id
    room_id sfs_room_id user_id}
User.setTokenState = {}
User.updateData = {}
UserLevel.levelUp = {current_level level_up_bonus max_bet denominations current_level_min_xp current_level_max_xp
    store_change_required}
UserMeta.saveDeviceCountryLocale = {}

# Messages through the socket

JoinRoomStatus = {roomid}
Machine_StopPositions = {positions}
ResumeTournamentResponse = {roomJoinSuccess}
SB_Confirmation = {Eligible}
SB_CountDown = {TimeLeft}
SB_GameEnds = {+allow_to_gamble UserWinnings TotalJackpot UserSymbols TotalSymbols}
SB_GamePlayStarts = {jackpot timer}
SB_GamePlayTimer = {timeleft jackpot}
SB_GameStarts = {GamePlayTime ClamBar:[clam]}
SB_GameUpdates = {ClamBar:[clam] TimeLeft}
SB_RoundBeginTimer = {timeleft teamname}
SB_Starting = {TriggeredBy pic}
SB_TeamScore = {TeamScore:[{Name Score}]}
SB_TeamTopPlayers = {TopPlayers:[{Name Win pic}] UserData:{Win Rank}}
SB_TopPlayers = {TopPlayers:[{Name pic Rank Win}]}
SB_UserWinnings = {+allow_to_gamble Jackpot UserWinning social_game_id TeamScore:[{Rank Winning Name}]}
SFS_PHP_Response_Data = {response}
SocialBar = {PlayerList:[{ID Name Pic Wins giftID}]}
SocialBar_Gift = {Sender:{Name Pic} Receiver:{Name Pic} Gift:{Pic}}
TournamentLeaderBoard = {time_left current_user_data:top-player top_players:[top-player]}
TournamentRoomJoined = {instance_id user_tournament_id sfs_room_id}
UserTournamentComplete = {message +prize +rank score timeleft}
Winnings = {WinType userID}
)");
    // The text is read once, at the first call, and other threads that come meanwhile wait until
    // the static is made. Later calls get the same object, so a reference to it can be held while
    // the program runs, and asking again for each answer costs no new reading. One table serves
    // strangers and the server's own clients alike: which marks count is decided with each call of
    // `told`, through `withOurs`, and not when the table is made.
    return table;
}

} // namespace zumo::server
