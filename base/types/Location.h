#pragma once

#include "base/types/Point.h"

namespace tarvex {

/// A cell of the tile map: column, row and height level.
struct Location : ValueType<Location> {
    int Xi = 0, Yi = 0, Hi = 0;

    static const Location Null;

    constexpr Location() noexcept = default;
    constexpr Location(int xi, int yi, int hi = 0) noexcept : Xi(xi), Yi(yi), Hi(hi) {}
    constexpr Location(const Point& point) noexcept : Location(point.X, point.Y, point.H) {
        empty_ = point.IsEmpty();
    }
    constexpr operator Point() const noexcept {
        Point point = empty_ ? Point::Null : Point();
        point.Set(Xi, Yi, Hi);
        return point;
    }

    constexpr void Set(int xi, int yi, int hi = 0) noexcept { Xi = xi, Yi = yi, Hi = hi; }
    constexpr auto Fields() const noexcept { return std::tie(Xi, Yi, Hi); }
    constexpr auto Fields() noexcept { return std::tie(Xi, Yi, Hi); }

    Text ToString() const {
        return IsEmpty() ? Text(u"null") : Concat(u"( Xi:", Xi, u" Yi:", Yi, u" Hi:", Hi, u" )");
    }

    friend constexpr Location operator+(const Location& a, const Location& b) noexcept {
        return a.Plain() + b.Plain();
    }
    friend constexpr Location operator-(const Location& a, const Location& b) noexcept {
        return a.Plain() - b.Plain();
    }
    friend constexpr Location operator*(const Location& a, const Location& b) noexcept {
        return a.Plain() * b.Plain();
    }
    friend constexpr Location operator/(const Location& a, const Location& b) {
        return a.Plain() / b.Plain();
    }
    friend constexpr Location operator+(const Location& a, int n) noexcept { return a.Plain() + n; }
    friend constexpr Location operator-(const Location& a, int n) noexcept { return a.Plain() - n; }
    friend constexpr Location operator*(const Location& a, int n) noexcept { return a.Plain() * n; }
    friend constexpr Location operator/(const Location& a, int n) { return a.Plain() / n; }
    constexpr Location operator+() const noexcept { return Plain(); }
    constexpr Location operator-() const noexcept { return -Plain(); }
    constexpr Location& operator++() noexcept {
        Set(Xi + 1, Yi + 1, Hi + 1);
        return *this;
    }
    constexpr Location& operator--() noexcept {
        Set(Xi - 1, Yi - 1, Hi - 1);
        return *this;
    }

  private:
    constexpr Point Plain() const noexcept { return {Xi, Yi, Hi}; }
};

inline constexpr Location Location::Null = Location::EmptyValue();

}  // namespace tarvex
