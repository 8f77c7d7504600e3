#pragma once

#include "base/types/Vector3D.h"

#include <array>

namespace tarvex {

/// A 4 × 4 matrix, row by row, acting on column vectors: the translation lies in elements 3, 7 and 11. What
/// is added acts before the present transform. Translate, Scale and Rotate throw ArgumentException for an
/// infinite number and leave the matrix as it was.
/// Nothing in this game uses it.
class Transform {
  public:
    using Values = std::array<float, 16>;

    void SetIdentity() noexcept { mtx_ = kIdentity; }
    void Set(const Values& matrix) noexcept { mtx_ = matrix; }
    void Set(int index, float value) { port::At(mtx_, index) = value; }
    const Values& Get() const noexcept { return mtx_; }
    float Get(int index) const { return port::At(mtx_, index); }

    void Multiply(const Transform& t) noexcept { Multiply(t.mtx_); }
    void Translate(const Vector3D& by);
    void Scale(const Vector3D& by);
    /// By degrees about an axis.
    void Rotate(const Vector3D& axis, float angle);
    void Transpose() noexcept;
    /// These two have no effect.
    void Invert() noexcept {}
    void RotateQuat(const Vector3D& /*v*/, float /*w*/) noexcept {}
    /// Replaces the matrix: x to the right, y downward and z along the view. Gives `up` the length 1.
    void LookAt(const Vector3D& position, const Vector3D& look, Vector3D& up);

    /// Without a division by the last row.
    Vector3D TransVector(const Vector3D& v) const noexcept {
        const auto row = [&](int i) {
            return mtx_[i] * v.x + mtx_[i + 1] * v.y + mtx_[i + 2] * v.z + mtx_[i + 3];
        };
        return {row(0), row(4), row(8)};
    }

  private:
    static constexpr Values kIdentity{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    void Multiply(const Values& t) noexcept;

    Values mtx_ = kIdentity;
};

}  // namespace tarvex
