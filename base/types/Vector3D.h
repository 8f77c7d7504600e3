/*
 * Does float arithmetic on three components: the operators return new vectors, while Set, Add,
 * Cross and Normalize overwrite this one. Normalize builds on Dot and the division. Serialize and
 * Deserialize must name the components in the same order.
 */
#pragma once

#include "base/types/FastMath.h"
#include "base/types/Fields.h"

namespace tarvex {

/// A vector in space; x and z span the ground plane, y points up.
struct Vector3D {
    float x = 0, y = 0, z = 0;

    constexpr Vector3D() noexcept = default;
    constexpr Vector3D(float x, float y, float z) noexcept : x(x), y(y), z(z) {}

    constexpr void Set(float newX, float newY, float newZ) noexcept { *this = {newX, newY, newZ}; }
    constexpr void Set(const Vector3D& v) noexcept { *this = v; }
    constexpr void Add(float dx, float dy, float dz) noexcept { *this = {x + dx, y + dy, z + dz}; }
    constexpr void Add(const Vector3D& v) noexcept { Add(v.x, v.y, v.z); }

    /// This becomes u × v.
    constexpr void Cross(const Vector3D& u, const Vector3D& v) noexcept {
        *this = {u.y * v.z - u.z * v.y, u.z * v.x - u.x * v.z, u.x * v.y - u.y * v.x};
    }
    // Works although u is this vector: all three components are computed before the assignment.
    constexpr void Cross(const Vector3D& v) noexcept { Cross(*this, v); }
    constexpr float Dot(const Vector3D& v) const noexcept { return x * v.x + y * v.y + z * v.z; }
    static constexpr float Dot(const Vector3D& a, const Vector3D& b) noexcept { return a.Dot(b); }

    /// Throws ArithmeticException for a zero vector.
    void Normalize() {
        // (3, 0, 4) has the dot product 25 with itself, so its length is 5 and it becomes (0.6, 0,
        // 0.8).
        const float length = FastMath::Sqrt(Dot(*this));
        if (length == 0) throw port::ArithmeticException();
        *this = *this / length;
    }

    void Serialize(OutputStream& stream) const { WriteFields(stream, std::tie(x, y, z)); }
    void Deserialize(InputStream& stream) { ReadFields(stream, std::tie(x, y, z)); }

    friend constexpr Vector3D operator+(const Vector3D& a, const Vector3D& b) noexcept {
        return {a.x + b.x, a.y + b.y, a.z + b.z};
    }
    friend constexpr Vector3D operator-(const Vector3D& a, const Vector3D& b) noexcept {
        return {a.x - b.x, a.y - b.y, a.z - b.z};
    }
    friend constexpr Vector3D operator*(const Vector3D& a, float w) noexcept {
        return {a.x * w, a.y * w, a.z * w};
    }
    // Doesn't test w: a zero gives infinities or NaN, which is why Normalize checks the length
    // first.
    friend constexpr Vector3D operator/(const Vector3D& a, float w) noexcept {
        return {a.x / w, a.y / w, a.z / w};
    }
};

}  // namespace tarvex
