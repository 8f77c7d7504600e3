#pragma once

#include "base/types/FastMath.h"

#include <array>
#include <cmath>
#include <span>

namespace tarvex {

/// A 2D affine transform: 3 × 3, column by column, acting on column vectors (x, y, 1), so that the
/// translation lies in elements 6 and 7. "Post" operations act after the present transform, "Pre" ones before
/// it. Angles are in degrees, from the x axis toward the y axis; (px, py) is the pivot.
class Matrix {
  public:
    using Values = std::array<float, 9>;

    constexpr Matrix() noexcept = default;
    constexpr explicit Matrix(const Values& values) noexcept : mtx_(values) {}

    constexpr const Values& GetValues() const noexcept { return mtx_; }
    constexpr void SetValues(const Values& values) noexcept { mtx_ = values; }
    constexpr Matrix& Reset() noexcept { return *this = Matrix(); }
    constexpr Matrix& Set(const Matrix& transform) noexcept { return *this = transform; }
    constexpr bool IsIdentity() const noexcept { return mtx_ == kIdentity; }
    friend constexpr bool operator==(const Matrix&, const Matrix&) noexcept = default;

    constexpr Matrix& PostConcat(const Matrix& transform) noexcept {
        mtx_ = Product(transform.mtx_, mtx_);
        return *this;
    }
    constexpr Matrix& PreConcat(const Matrix& transform) noexcept {
        mtx_ = Product(mtx_, transform.mtx_);
        return *this;
    }
    /// a acts first.
    constexpr Matrix& SetConcat(const Matrix& a, const Matrix& b) noexcept {
        mtx_ = Product(b.mtx_, a.mtx_);
        return *this;
    }

    Matrix& PostRotate(float angle, float px = 0, float py = 0) {
        CheckNumbers(angle, 0);
        const bool pivot = px != 0 || py != 0;
        if (pivot) AddAfter(-px, -py);
        PostConcat(Rotation(angle));
        if (pivot) AddAfter(px, py);
        return *this;
    }
    Matrix& PreRotate(float angle, float px = 0, float py = 0) {
        CheckNumbers(angle, 0);
        const bool pivot = px != 0 || py != 0;
        if (pivot) AddBefore(px, py);
        PreConcat(Rotation(angle));
        if (pivot) AddBefore(-px, -py);
        return *this;
    }
    Matrix& SetRotate(float angle, float px = 0, float py = 0) { return Reset().PostRotate(angle, px, py); }
    static Matrix Rotate(float angle, float px = 0, float py = 0) {
        return Matrix().PostRotate(angle, px, py);
    }

    Matrix& PostScale(float x, float y, float px = 0, float py = 0) {
        CheckNumbers(x, y);
        const bool pivot = px != 0 || py != 0;
        if (pivot) AddAfter(-px, -py);
        for (int column = 0; column < 9; column += 3) {
            mtx_[column] *= x;
            mtx_[column + 1] *= y;
        }
        if (pivot) AddAfter(px, py);
        return *this;
    }
    Matrix& PreScale(float x, float y, float px = 0, float py = 0) {
        CheckNumbers(x, y);
        const bool pivot = px != 0 || py != 0;
        if (pivot) AddBefore(px, py);
        for (int row = 0; row < 3; row++) {
            mtx_[row] *= x;
            mtx_[3 + row] *= y;
        }
        if (pivot) AddBefore(-px, -py);
        return *this;
    }
    Matrix& SetScale(float x, float y, float px = 0, float py = 0) { return Reset().PostScale(x, y, px, py); }
    static Matrix Scale(float x, float y, float px = 0, float py = 0) {
        return Matrix().PostScale(x, y, px, py);
    }

    Matrix& PostTranslate(float x, float y) {
        CheckNumbers(x, y);
        AddAfter(x, y);
        return *this;
    }
    Matrix& PreTranslate(float x, float y) {
        CheckNumbers(x, y);
        AddBefore(x, y);
        return *this;
    }
    Matrix& SetTranslate(float x, float y) { return Reset().PostTranslate(x, y); }
    static Matrix Translate(float x, float y) { return Matrix().PostTranslate(x, y); }

    constexpr void MapPoints(float& x, float& y) const noexcept {
        const float oldX = x, oldY = y;
        x = mtx_[0] * oldX + mtx_[3] * oldY + mtx_[6];
        y = mtx_[1] * oldX + mtx_[4] * oldY + mtx_[7];
    }
    /// Pairs of x and y, in place or into another list of at least that length.
    void MapPoints(std::span<float> points) const { MapPoints(points, points); }
    void MapPoints(std::span<const float> from, std::span<float> to) const {
        if (from.size() % 2 != 0 || to.size() < from.size()) throw port::IndexOutOfRangeException();
        for (std::size_t i = 0; i < from.size(); i += 2) {
            float x = from[i], y = from[i + 1];
            MapPoints(x, y);
            to[i] = x;
            to[i + 1] = y;
        }
    }

  private:
    static constexpr Values kIdentity{1, 0, 0, 0, 1, 0, 0, 0, 1};

    /// a · b: b acts first.
    static constexpr Values Product(const Values& a, const Values& b) noexcept {
        Values product{};
        for (int column = 0; column < 9; column += 3) {
            for (int row = 0; row < 3; row++) {
                for (int l = 0; l < 3; l++)
                    product[column + row] += b[column + l] * a[3 * l + row];
            }
        }
        return product;
    }
    static Matrix Rotation(float angle) noexcept {
        const float cos = FastMath::Cos(angle), sin = FastMath::Sin(angle);
        return Matrix({cos, sin, 0, -sin, cos, 0, 0, 0, 1});
    }
    static void CheckNumbers(float a, float b) {
        if (std::isnan(a) || std::isnan(b)) [[unlikely]]
            throw port::ArgumentException();
    }
    constexpr void AddAfter(float x, float y) noexcept {
        for (int column = 0; column < 9; column += 3) {
            mtx_[column] += mtx_[column + 2] * x;
            mtx_[column + 1] += mtx_[column + 2] * y;
        }
    }
    constexpr void AddBefore(float x, float y) noexcept {
        for (int row = 0; row < 3; row++)
            mtx_[6 + row] += mtx_[row] * x + mtx_[3 + row] * y;
    }

    Values mtx_ = kIdentity;
};

}  // namespace tarvex
