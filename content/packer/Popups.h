#pragma once

#include "content/packer/Pack.h"

namespace zumo::packer {

/// A popup of those who run the game, as content/operator tells it: one file each.
///
///     art NAME                     a file of timeline/operator
///     when MOMENT                  start, lobby, coins (they change), low-coins (the dialog was closed), big-win,
///                                  mega-win, five (of a kind), spin, bonus, purchase, no-purchase, more-games; without
///                                  it another popup leads there
///     button_in_lobby sale|event   opens it at any time
///     priority N                   among those of one moment the lowest comes first
///     from_level N, to_level N     for whom
///     at_levels N...               when he reaches one of these
///     below COINS, above COINS     that he has
///     season N of M                seasons take turns, two weeks each, and this belongs to one of them
///     during_sale                  while the store has one; a timer then runs down with it
///     guest_waits                  while he is still to get what he has won as a guest
///     pays_fans                    while the game's page in the social network still pays him for looking at it
///     again N hours|days           not sooner than that; without it, each time
///     times N                      no more often in a player's life
///     gift COINS                   comes with it, however he leaves. All that gives something wants a `when`, `times`
///                                  or `again`, and no button in the lobby
///     title, message TEXT          "|" begins a new line
///     text NAME TEXT               for a text field NAME_tf of the art
///     meters N...                  frames for meter1_mc and so on in the art
///     share PICTURE TITLE TEXT     for art with "share_mc": the numbers are those of messages
///     button LABEL                 the main button; further ones follow it
///         does WHAT                nothing, room ID, store, page ADDRESS, tournaments, tournament ID, popup ID,
///                                  free-plays N, buy PRODUCT, or season: to the one that is on,
///                                  whose title the button then bears
///
/// One of these makes a game of it, and knows its own words:
///     email, survey                `reward COINS`, `thanks TEXT`, `thanks_message TEXT`; a survey also several
///                                  `answer TEXT`
///     package COINS...             one of them is behind whatever he picks
///     challenges N days            a new round begins after so long
///         challenge TITLE          up to three: `text`, `reward COINS`, `asks N spins|wins|coins|big-wins|fives`
///     puzzle SPINS                 for a heart
///         piece HEARTS REWARD TEXT six of them
///         jackpot COINS
///         finished, whole TEXT     at once, and whenever he looks at it again; several of these popups follow each
///                                  other by their priority
///     clovers N                    for a turn of the wheel
///         challenge TITLE          as above, but up to six, and their `reward` is clovers
///         slice WHAT               eight of them: coins N, clovers N, coins-clovers N N, free-plays N, jackpot N
Value readPopup(const fs::path& file);

/// The art of all popups.
void makePopupArt(Product& product, const fs::path& content);
/// The file from which the game server chooses. `art` are the notes of makePopupArt().
void writePopups(Workshop& workshop, const Value& art);

} // namespace zumo::packer
