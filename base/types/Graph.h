#pragma once

#include "base/port/Unmasked.h"
#include "base/types/Point.h"

namespace tarvex {

/// Curves for animation.
class Graph {
  public:
    /// The value at `frame` of a move from v0 to v1 that lasts `length` frames, never outside v0..v1.
    /// `edging` is a percentage: 0 is a straight line, 100 ends slowly, -100 starts slowly. The result is a
    /// float if any number is one, else an integer, truncated.
    template <Number A, Number B, Number L, Number F, Number E = int>
    static auto Easing(A v0, B v1, L length, F frame, E edging = 0) noexcept {
        using T =
            std::conditional_t<(std::floating_point<A> || std::floating_point<B> || std::floating_point<L> ||
                                std::floating_point<F> || std::floating_point<E>),
                               float, std::common_type_t<int, A, B, L, F>>;
        return Ease<T>(static_cast<T>(v0), static_cast<T>(v1), static_cast<T>(length), static_cast<T>(frame),
                       static_cast<float>(edging));
    }
    /// With masked numbers among them.
    template <class... N>
    requires(!(Number<N> && ...)) static auto Easing(const N&... numbers) noexcept {
        static_assert((Number<port::Unmasked<N>> && ...));
        return Easing(port::Unmask(numbers)...);
    }

    /// Slows down toward v2 and stays one step short of it.
    static int Lerp(int v1, int v2, int length, int frame);

    /// The point at t (0 to 4096) of the quadratic curve from p1 to p3 with the control point p2.
    static constexpr Point Bezier(const Point& p1, const Point& p2, const Point& p3, int t) noexcept {
        const auto at = [t](std::int64_t c1, std::int64_t c2, std::int64_t c3) {
            const std::int64_t u = 4096 - t;
            return static_cast<int>((u * (c1 * u + 2 * c2 * t) + t * (t * c3)) / (1 << 24));
        };
        return {at(p1.X, p2.X, p3.X), at(p1.Y, p2.Y, p3.Y)};
    }
    static constexpr PointF BezierF(const PointF& p1, const PointF& p2, const PointF& p3, int time) noexcept {
        const auto at = [t = static_cast<float>(time), u = static_cast<float>(4096 - time)](
                            float c1, float c2, float c3) {
            return (t * c3 * t + ((c2 + c2) * t * u + u * c1 * u)) * (1.0f / (1 << 24));
        };
        return {at(p1.X, p2.X, p3.X), at(p1.Y, p2.Y, p3.Y)};
    }

  private:
    template <Number T>
    static T Ease(T v0, T v1, T length, T frame, float edging) noexcept {
        if (frame < 0) return v0;
        if (frame >= length) return v1;
        constexpr float kPi = 3.1415927f;
        float part = static_cast<float>(frame) / static_cast<float>(length);
        if (edging != 0) part += edging / 314.15927f * FastMath::Sin(part * kPi * 180 / kPi);
        const T value = ConvertComponent<T>(part * static_cast<float>(v1 - v0) + static_cast<float>(v0));
        if (v0 < v1) return value < v0 ? v0 : value > v1 ? v1 : value;
        return value > v0 ? v0 : value < v1 ? v1 : value;
    }
};

}  // namespace tarvex
