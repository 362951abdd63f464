#pragma once

#include <cmath>
#include <numbers>

namespace zumo {

/// How far a movement has come (0 to 1, or a little beyond) when the given share of its time is over.
using Ease = double (*)(double share);

namespace ease {

namespace curve {
inline double quad(double t) { return t * t; }
inline double cubic(double t) { return t * t * t; }
inline double sine(double t) { return 1 - std::cos(t * std::numbers::pi / 2); }
inline double circ(double t) { return 1 - std::sqrt(1 - t * t); }
/// Draws back before it goes.
inline double back(double t) { return t * t * (2.70158 * t - 1.70158); }
/// Swings around its place, at full amplitude with a period of 0.3.
inline double elastic(double t) {
    if (t <= 0 || t >= 1) return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075) * 2 * std::numbers::pi / 0.3);
}

template<Ease start>
double in(double t) {
    return start(t);
}
template<Ease start>
double out(double t) {
    return 1 - start(1 - t);
}
template<Ease start>
double inOut(double t) {
    return t < 0.5 ? start(2 * t) / 2 : 1 - start(2 - 2 * t) / 2;
}
} // namespace curve

inline double linear(double t) { return t; }
inline constexpr Ease quadIn = curve::in<curve::quad>, quadOut = curve::out<curve::quad>,
                      quadInOut = curve::inOut<curve::quad>;
inline constexpr Ease cubicIn = curve::in<curve::cubic>, cubicOut = curve::out<curve::cubic>,
                      cubicInOut = curve::inOut<curve::cubic>;
inline constexpr Ease sineIn = curve::in<curve::sine>, sineOut = curve::out<curve::sine>,
                      sineInOut = curve::inOut<curve::sine>;
inline constexpr Ease circIn = curve::in<curve::circ>, circOut = curve::out<curve::circ>,
                      circInOut = curve::inOut<curve::circ>;
inline constexpr Ease backIn = curve::in<curve::back>, backOut = curve::out<curve::back>,
                      backInOut = curve::inOut<curve::back>;
inline constexpr Ease elasticIn = curve::in<curve::elastic>, elasticOut = curve::out<curve::elastic>,
                      elasticInOut = curve::inOut<curve::elastic>;

} // namespace ease
} // namespace zumo
