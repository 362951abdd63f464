#pragma once

#include <cstdint>

namespace zumo::server {

/// What a player says of a face-down card: its colour or its suit. All four cards are equally likely, and half as often
/// means twice as much: whatever he says, the cards neither take nor give in the long run.
struct CardGuess {
    static constexpr int cards = 4;         ///< 1 spade, 2 heart, 3 diamond, 4 club
    static constexpr std::int64_t most = 4; ///< that a right guess makes of the stake

    bool ofSuit;
    int detail; ///< the suit; of colours 1 red, 2 black

    bool isRight(int card) const {
        const bool isRed = card == 2 || card == 3;
        return ofSuit ? card == detail : isRed == (detail == 1);
    }
    /// What a right guess makes of the stake.
    std::int64_t times() const { return ofSuit ? most : 2; }

    /// What it gives back on the average, 1 being the stake.
    double returned() const {
        double sum = 0;
        for (int card = 1; card <= cards; ++card) sum += isRight(card) ? static_cast<double>(times()) : 0;
        return sum / cards;
    }
};

} // namespace zumo::server
