/*
 * Shapes elapsed time into whole-number positions. Most curves turn t / total into a share that
 * Between stretches over the range, and InBounce is built from OutBounce. Nothing here clamps t,
 * and total must not be zero.
 */
#include "game/shell/Easing.h"

#include "base/port/Core.h"

#include <cmath>
#include <numbers>

namespace game::Easing {
namespace {

int Between(double share, double max, double min) {
    return ToInt((max - min) * share + min);
}

// Four parabolas, each starting where the last one touched 1. At u = 0.5 the second gives 0.75 +
// 0.015625 = 0.765625.
double Bounce(double u) {
    const auto arc = [u](double middle, double top) { return 7.5625 * std::pow(u - middle / 2.75, 2) + top; };
    if (u < 1 / 2.75) return arc(0, 0);
    if (u < 2 / 2.75) return arc(1.5, 0.75);
    if (u < 2.5 / 2.75) return arc(2.25, 0.9375);
    return u == 1 ? 1 : arc(2.625, 0.984375);
}

}  // namespace

int Linear(double t, double total, double max, double min) {
    // Multiplying before dividing keeps whole results whole: 100 * 29 / 100 is 29, while 0.29 *
    // 100 falls just short and would be cut to 28.
    return ToInt((max - min) * t / total + min);
}

int InQuad(double t, double total, double max, double min) {
    return Between(std::pow(t / total, 2), max, min);
}

int OutQuad(double t, double total, double max, double min) {
    const double p = t / total;
    return ToInt((max - min) * p * (2 - p) + min);
}

int InCubic(double t, double total, double max, double min) {
    return Between(std::pow(t / total, 3), max, min);
}

int InOutCubic(double t, double total, double max, double min) {
    const double p = t / total;
    return Between((p < 1 ? std::pow(p, 3) : std::pow(p - 2, 3) + 2) / 2, max, min);
}

int InQuart(double t, double total, double max, double min) {
    return Between(std::pow(t / total, 4), max, min);
}

int OutQuint(double t, double total, double max, double min) {
    return Between(std::pow(t / total - 1, 5) + 1, max, min);
}

int OutSine(double t, double total, double max, double min) {
    return Between(std::sin(t / total * std::numbers::pi / 2), max, min);
}

int InBounce(double t, double total, double max, double min) {
    // OutBounce run backwards and taken from max: t = 0 gives max - (max - min), which is min.
    return ToInt(max - OutBounce(total - t, total, max - min, 0));
}

int OutBounce(double t, double total, double max, double min) {
    return Between(Bounce(t / total), max, min);
}

}  // namespace game::Easing
