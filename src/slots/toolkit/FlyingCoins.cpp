/*
 * Lets copies of a picture fly from a small heap to a target, each a little later than the one
 * before. They share one sprite on the given layer that takes no mouse input, and the given clock
 * drives all timing. Nothing is kept in the struct, so several flights may overlap.
 */
#include "slots/toolkit/FlyingCoins.h"

#include "runtime/motion/Tween.h"
#include "runtime/vector/Shape.h"

namespace zumo {

void FlyingCoins::start(vec::Sprite& layer, Clock& clock) const {
    constexpr double flight = 0.6;
    if (!picture) return;
    auto sky = layer.add<vec::Sprite>();
    sky->setMouseEnabled(false);
    sky->setMouseChildren(false);
    for (int i = 0; i < count; ++i) {
        auto coin = sky->add<vec::Sprite>();
        auto image = coin->add<vec::Image>(picture);
        image->setScale(size / std::max(image->width(), 1.0));
        image->setPosition(-image->width() / 2, -image->height() / 2);
        // Each leaves from another spot of the heap.
        double angle = i * 2.4, away = size * 0.7 * (i % 3);
        // For size 64 the distances from the middle of the heap repeat as 0, 44.8 and 89.6.
        coin->setPosition(from.x + std::cos(angle) * away, from.y + std::sin(angle) * away);
        coin->setVisible(false);
        double start = i * interval;
        clock.after(start, coin.get(), [coin = coin.get()] { coin->setVisible(true); });
        // x and y are eased differently, which bends the path into a curve.
        animate(clock, sky.get(), coin, flight, ease::sineInOut).delay(start).x(to.x);
        animate(clock, sky.get(), coin, flight, ease::cubicIn)
            .delay(start)
            .y(to.y)
            .scale(0.5)
            .onEnd([coin = coin.get()] { coin->cleanUp(); });
    }
    // Waits for the last coin: by default 9 * 0.15 + 0.6 + 0.1 = 2.05 seconds.
    clock.after((count - 1) * interval + flight + 0.1, sky.get(), [sky = sky.get()] { sky->cleanUp(); });
}

} // namespace zumo
