#pragma once

#include "server/core/Call.h"

namespace zumo::server {

/// Somebody as others see him, be he a player or a regular.
struct Person {
    PlayerId id;
    std::string name;
    std::string picture; ///< its address
    std::int64_t level = 1;
    std::int64_t coins = 0;
    std::int64_t coinsWon = 0;
    std::int64_t bonusGames = 0;
    bool isOnline = false;
    bool isSocial = false;
    std::string room = {}; ///< the machine that he plays; "" for none
    int socketRoom = -1;   ///< where, at the socket server; -1: any room of the machine will do
};
std::optional<Person> personOf(const Services& services, const PlayerId& id);
/// The address of a player's picture.
std::string pictureOf(const Services& services, const Player& player);
/// His friends. Regulars who have left the house are none.
std::vector<Person> friendsOf(const Services& services, const PlayerId& player);
std::int64_t friendCountOf(const Services& services, const PlayerId& player);
/// Everybody in a room of the socket server, as the accounts know them: players in the order in which they came, then
/// the regulars who play that machine.
std::vector<Person> peopleIn(const Services& services, const socket::Room& room);

/// His entry in a list, as the call's player sees him.
Value rowOf(const Call& call, const Person& person);
/// A row for the sender of each entry of an inbox. `add` tells what he wants.
Value inboxRows(const Call& call, const std::vector<Value>& entries,
                const std::function<void(Value& row, const Value& entry)>& add = {});

/// What players of a level are called.
std::string titleOf(std::int64_t level);

/// A gift as the client's settings have it, or nothing.
const Value& giftOf(const Services& services, std::string_view id);
/// The same by its product in the device's store.
const Value& giftSoldAs(const Services& services, std::string_view product);
/// It is in the receiver's inbox, and what can be shown is his.
void deliver(Services& services, const PlayerId& sender, const PlayerId& receiver, std::string_view gift,
             bool isThanks);
/// Takes out of his inbox what his game can't show him any more: all that comes from regulars who have left the house,
/// and gifts of coins of a kind that is gone. The coins are his.
void tidyInbox(Call& call);

} // namespace zumo::server
