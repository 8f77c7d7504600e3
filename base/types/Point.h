/*
 * Gives a value of two plane coordinates and a height, over int or float, together with its
 * arithmetic. The operators between two points work component by component, and the rest builds on
 * them: a number is first spread over three components by Same, and the compound assignments go
 * through the binary operators. Cross and Dot use X and Y alone, while the arithmetic carries H
 * along. Operators build their results from components and don't hand on the empty flag of an
 * operand.
 */
#pragma once

#include "base/types/ValueType.h"
#include "base/types/Vector3D.h"

namespace tarvex {

/// X and Y on the plane and a height H.
template <class T>
struct Vec3 : ValueType<Vec3<T>> {
    T X = 0, Y = 0, H = 0;

    static const Vec3 Null;

    constexpr Vec3() noexcept = default;
    constexpr Vec3(T x, T y, T h = 0) noexcept : X(x), Y(y), H(h) {}
    /// Keeps the flag toward float and clears it toward int.
    template <class U>
    requires(!std::same_as<T, U>) constexpr explicit(std::integral<T>) Vec3(const Vec3<U>& other) noexcept
        : Vec3(ConvertComponent<T>(other.X), ConvertComponent<T>(other.Y), ConvertComponent<T>(other.H)) {
        this->empty_ = std::floating_point<T> && other.IsEmpty();
    }
    /// The ground plane becomes X and Y, the vertical axis H.
    constexpr explicit Vec3(const Vector3D& v) noexcept requires std::floating_point<T>
        : Vec3(v.x, v.z, v.y) {}

    // Writes the components alone and leaves empty_ as it was. Without an h the height goes back
    // to 0.
    constexpr void Set(T x, T y, T h = 0) noexcept { X = x, Y = y, H = h; }
    constexpr auto Fields() const noexcept { return std::tie(X, Y, H); }
    constexpr auto Fields() noexcept { return std::tie(X, Y, H); }

    /// Lengths leave H out.
    constexpr float Length2() const noexcept { return static_cast<float>(X * X + Y * Y); }
    float Length() const noexcept { return FastMath::Sqrt(Length2()); }
    /// Scales H by the new length as well.
    void SetLength(float length) noexcept requires std::floating_point<T> { *this = Normalize() * length; }
    // The sign tells the turn from this vector to v: (1, 0) with (0, 1) gives 1, the other way
    // round -1. It is calculated in T, so for int points the products have to fit into an int.
    constexpr T Cross(const Vec3& v) const noexcept { return X * v.Y - Y * v.X; }
    constexpr T Dot(const Vec3& v) const noexcept { return X * v.X + Y * v.Y; }
    /// H stays; a point of length 0 is returned unchanged.
    Vec3<float> Normalize() const noexcept {
        const float length = Length();
        // The negated test also catches NaN. An int point becomes a float one here through the
        // implicit conversion.
        if (!(length > 0)) return *this;
        return {static_cast<float>(X) / length, static_cast<float>(Y) / length, static_cast<float>(H)};
    }

    Text ToString() const {
        return this->IsEmpty() ? Text(u"null") : Concat(u"( X:", X, u" Y:", Y, u" H:", H, u" )");
    }

    friend constexpr Vec3 operator+(const Vec3& a, const Vec3& b) noexcept {
        return {a.X + b.X, a.Y + b.Y, a.H + b.H};
    }
    friend constexpr Vec3 operator-(const Vec3& a, const Vec3& b) noexcept {
        return {a.X - b.X, a.Y - b.Y, a.H - b.H};
    }
    friend constexpr Vec3 operator*(const Vec3& a, const Vec3& b) noexcept {
        return {a.X * b.X, a.Y * b.Y, a.H * b.H};
    }
    friend constexpr Vec3 operator/(const Vec3& a, const Vec3& b) {
        // Not noexcept, unlike the other operators on two points, so that an exception from
        // DivideComponent can pass.
        return {DivideComponent(a.X, b.X), DivideComponent(a.Y, b.Y), DivideComponent(a.H, b.H)};
    }
    /// A number combines with all three components; a float one gives a float point.
    template <Number N>
    friend constexpr Vec3<Mixed<T, N>> operator+(const Vec3& a, N n) noexcept {
        // The point is converted before the addition, so nothing is cut off: (1, 2, 3) + 0.5f
        // gives (1.5, 2.5, 3.5).
        return Vec3<Mixed<T, N>>(a) + Same(n);
    }
    template <Number N>
    friend constexpr Vec3<Mixed<T, N>> operator-(const Vec3& a, N n) noexcept {
        return Vec3<Mixed<T, N>>(a) - Same(n);
    }
    template <Number N>
    friend constexpr Vec3<Mixed<T, N>> operator*(const Vec3& a, N n) noexcept {
        return Vec3<Mixed<T, N>>(a) * Same(n);
    }
    template <Number N>
    friend constexpr Vec3<Mixed<T, N>> operator/(const Vec3& a, N n) {
        return Vec3<Mixed<T, N>>(a) / Same(n);
    }
    constexpr Vec3 operator+() const noexcept { return {X, Y, H}; }
    constexpr Vec3 operator-() const noexcept { return {-X, -Y, -H}; }
    constexpr Vec3& operator++() noexcept {
        Set(X + 1, Y + 1, H + 1);
        return *this;
    }
    constexpr Vec3& operator--() noexcept {
        Set(X - 1, Y - 1, H - 1);
        return *this;
    }
    template <class W>
    constexpr Vec3& operator+=(const W& w) noexcept {
        // An int point takes no float here: the result would be a float point, and the way back to
        // int is explicit.
        return *this = *this + w;
    }
    template <class W>
    constexpr Vec3& operator-=(const W& w) noexcept {
        return *this = *this - w;
    }
    template <class W>
    constexpr Vec3& operator*=(const W& w) noexcept {
        return *this = *this * w;
    }
    template <class W>
    constexpr Vec3& operator/=(const W& w) {
        return *this = *this / w;
    }

  private:
    template <Number N>
    static constexpr Vec3<Mixed<T, N>> Same(N n) noexcept {
        const auto value = static_cast<Mixed<T, N>>(n);
        return {value, value, value};
    }
};

// Defined after the class because the type is still incomplete inside its own body.
template <class T>
inline constexpr Vec3<T> Vec3<T>::Null = Vec3<T>::EmptyValue();

using Point = Vec3<int>;
using PointF = Vec3<float>;

}  // namespace tarvex
