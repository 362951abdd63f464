/*
 * Runs the server's own steps one by one, so that an exception from one is logged and the next
 * still gets its turn.
 */
#include "server/core/Tick.h"

#include "server/core/Change.h"
#include "server/core/Say.h"

namespace zumo::server {

namespace {
void guarded(const std::function<void()>& step) {
    try {
        step();
    } catch (const std::exception& e) {
        say(e.what());
    }
}
} // namespace

void tick(Services& services, std::span<const Tick> features) {
    for (auto feature : features) guarded([&] { feature(services); });
}

void attempt(Services& services, const std::function<void()>& step) {
    guarded([&] {
        Change change(services);
        step();
        // Reached only when the step returns; a throw skips it.
        change.keep();
    });
}

} // namespace zumo::server
