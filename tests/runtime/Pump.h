#pragma once

#include "runtime/core/Loop.h"

#include <gtest/gtest.h>

#include <chrono>

namespace zumo {

/// Turns the loop, without moving its clocks, until something that comes from another thread has come.
template<class Condition>
void pumpUntil(Loop& loop, Condition condition) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition()) {
        ASSERT_LT(std::chrono::steady_clock::now(), end) << "waited in vain";
        loop.wait(0.01);
        loop.turn(0);
    }
}

} // namespace zumo
