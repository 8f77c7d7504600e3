/*
 * Builds each elementary transform as a 16-element matrix and multiplies it onto the right of the
 * present one. Scale by 2 and then Translate by 5 along x therefore puts 2 * 5 = 10 into element
 * 3. Input is tested for infinity before the matrix is touched. LookAt replaces the matrix
 * outright and then moves it through Translate.
 */
#include "base/types/Transform.h"

#include <utility>

namespace tarvex {
namespace {

void CheckFinite(float a, float b, float c) {
    if (std::isinf(a) || std::isinf(b) || std::isinf(c)) throw port::ArgumentException();
}

}  // namespace

void Transform::Multiply(const Values& t) noexcept {
    // A separate sum, because t may be this matrix itself and the elements of both factors are
    // read four times.
    Values product{};
    for (int row = 0; row < 16; row += 4) {
        for (int column = 0; column < 4; column++) {
            for (int k = 0; k < 4; k++)
                product[row + column] += mtx_[row + k] * t[4 * k + column];
        }
    }
    mtx_ = product;
}

void Transform::Translate(const Vector3D& by) {
    CheckFinite(by.x, by.y, by.z);
    Multiply({1, 0, 0, by.x, 0, 1, 0, by.y, 0, 0, 1, by.z, 0, 0, 0, 1});
}

void Transform::Scale(const Vector3D& by) {
    CheckFinite(by.x, by.y, by.z);
    Multiply({by.x, 0, 0, 0, 0, by.y, 0, 0, 0, 0, by.z, 0, 0, 0, 0, 1});
}

void Transform::Rotate(const Vector3D& axis, float angle) {
    CheckFinite(axis.x, axis.y, axis.z);
    CheckFinite(angle, 0, 0);
    if (axis.x == 0 && axis.y == 0 && axis.z == 0 && angle != 0) throw port::ArgumentException();
    Vector3D unit = axis;
    unit.Normalize();
    const auto [x, y, z] = unit;
    const float s = FastMath::Sin(angle), c = FastMath::Cos(angle), d = 1 - c;
    Multiply({x * x * d + c, x * y * d - s * z, s * y + x * z * d, 0,  //
              s * z + x * y * d, y * y * d + c, y * z * d - s * x, 0,  //
              x * z * d - s * y, s * x + y * z * d, z * z * d + c, 0,  //
              0, 0, 0, 1});
}

void Transform::Transpose() noexcept {
    for (int row = 0; row < 4; row++) {
        // Below the diagonal only: a full pass would swap each pair twice and undo itself.
        for (int column = 0; column < row; column++)
            std::swap(mtx_[4 * row + column], mtx_[4 * column + row]);
    }
}

void Transform::LookAt(const Vector3D& position, const Vector3D& look, Vector3D& up) {
    Vector3D f = look - position, s, u;
    // Throws when look equals position, before up or the matrix has changed.
    f.Normalize();
    up.Normalize();
    s.Cross(f, up);
    u.Cross(s, f);
    mtx_ = {s.x, s.y, s.z, 0, -u.x, -u.y, -u.z, 0, f.x, f.y, f.z, 0, 0, 0, 0, 1};
    // Multiplied last so that it acts first: position goes to the origin before the rows turn it.
    Translate(position * -1);
}

}  // namespace tarvex
