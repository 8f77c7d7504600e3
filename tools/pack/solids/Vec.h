#pragma once

#include <algorithm>
#include <cmath>

namespace pack::solids {

/// A cell of the map is so many units wide and deep. On the screen, sx = x - y and sy = (x + y) / 2 - z.
inline constexpr int kCell = 30;

struct Vec {
    double x = 0, y = 0, z = 0;

    constexpr double operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr double& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }

    friend constexpr Vec operator+(Vec a, Vec b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vec operator-(Vec a, Vec b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vec operator*(Vec a, Vec b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend constexpr Vec operator/(Vec a, Vec b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
    friend constexpr Vec operator*(Vec a, double k) { return {a.x * k, a.y * k, a.z * k}; }
};

constexpr Vec All(double value) {
    return {value, value, value};
}
constexpr double Dot(Vec a, Vec b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr Vec Cross(Vec a, Vec b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr Vec Min(Vec a, Vec b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
constexpr Vec Max(Vec a, Vec b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}
inline Vec Unit(Vec v) {
    return v * (1 / (std::sqrt(Dot(v, v)) + 1e-12));
}

/// Quarter turns about the upright axis: the first takes +x to +y.
constexpr Vec Turned(Vec v, int quarters) {
    for (int i = 0; i < (quarters & 3); i++)
        v = {-v.y, v.x, v.z};
    return v;
}

}  // namespace pack::solids
