/*
 * Checks that saving a player neither overwrites what his running call holds nor touches columns
 * that the code doesn't know.
 */
#include "server/player/Players.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

TEST(PlayersTest, NobodyIsSavedBesideHisOwnCall) {
    Database database("");
    Players players(database);
    Player ann, bob;
    players.add(ann);
    players.add(bob);
    // This is a copy, so it doesn't follow the changes to ann below. Saved during her call it
    // would be an outdated record; after the call it may win.
    auto other = *players.find(ann.id);
    other.coins = 700;
    {
        const Players::Answering his(players, ann);
        EXPECT_THROW(players.save(other), std::logic_error) << "the call's own record would undo it";
        players.save(bob);
        ann.coins = 500;
        players.save(ann);
    }
    EXPECT_EQ(players.find(ann.id)->coins, 500);
    players.save(other);
    EXPECT_EQ(players.find(ann.id)->coins, 700);
}

TEST(PlayersTest, WhatALaterVersionKeepsOfAPlayerStays) {
    Database database("");
    Players players(database);
    Player ann;
    players.add(ann);
    // A save that replaced the whole row would put the new column back to its default of 0.
    database.run("ALTER TABLE players ADD COLUMN medals INTEGER NOT NULL DEFAULT 0");
    database.run("UPDATE players SET medals = 3");
    ann.coins = 500;
    players.save(ann);
    const auto row = database.run("SELECT coins, medals FROM players").at(0);
    EXPECT_EQ(whole(row["coins"]), 500);
    EXPECT_EQ(whole(row["medals"]), 3);
}

} // namespace
} // namespace zumo::server
