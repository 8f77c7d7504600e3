#pragma once

#include "base/graphics/Rectangle.h"
#include "base/graphics/StateStack.h"
#include "base/types/Matrix.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"

#include <vector>

namespace tarvex {

/// Where a Graphics draws: the way from the positions that it is given to the pixels of its target.
class DrawingSpace {
  public:
    /// In percent; 100 is unscaled.
    void Scale(float scaleRatio);
    float GetScale() const noexcept { return scale_; }
    void SetOrigin(float x, float y);
    int GetOriginX() const noexcept { return ToInt(origin_.X); }
    int GetOriginY() const noexcept { return ToInt(origin_.Y); }
    float GetOriginFX() const noexcept { return origin_.X; }
    float GetOriginFY() const noexcept { return origin_.Y; }
    void PushOrigin() { originStack_.Push(origin_); }
    void PushOrigin(float x, float y, bool concat);
    void PushOrigin(const PointF& p, bool concat) { PushOrigin(p.X, p.Y, concat); }
    void PopOrigin();

    /// A local matrix turns and scales each primitive about its own position, or about the origin of the
    /// innermost local coordinate system that was begun after it.
    void PushMatrix(const Matrix& matrix = {});
    void PopMatrix();
    void SetMatrix(const Matrix& matrix);
    Matrix GetMatrix() const noexcept;
    void InsertMatrix(int index, const Matrix& matrix);
    void RemoveMatrix(int index);
    void ClearLocalMatrix();
    bool CheckLocalMatrix() const noexcept { return !localMatrices_.empty() || CheckLocalCoordinate(); }
    bool CheckLocalCoordinate() const noexcept { return !localCoordinates_.empty(); }
    Matrix GetLocalMatrix() const noexcept;
    const Matrix& GetScreenMatrix() const noexcept { return screenMatrix_; }

    void BeginLocalCoordination(float x = 0, float y = 0);
    void BeginLocalCoordination(const PointF& p) { BeginLocalCoordination(p.X, p.Y); }
    void EndLocalCoordination();

    /// While it lives, the parts of one thing at (x, y) are turned and scaled together: under a local
    /// transform it opens a system there, and x and y become 0.
    class [[nodiscard]] LocalCoordination {
      public:
        LocalCoordination(DrawingSpace& g, float& x, float& y) : g_(g), isOpen_(g.CheckLocalMatrix()) {
            if (isOpen_) g.BeginLocalCoordination(std::exchange(x, 0), std::exchange(y, 0));
        }
        LocalCoordination(const LocalCoordination&) = delete;
        LocalCoordination& operator=(const LocalCoordination&) = delete;
        ~LocalCoordination() {
            if (isOpen_) g_.EndLocalCoordination();
        }

      private:
        DrawingSpace& g_;
        const bool isOpen_;
    };

    /// While it lives and a local transform is in force, the draw position belongs to the matrices, x and y
    /// become 0. Every primitive is drawn inside one.
    class [[nodiscard]] RenderMatrix {
      public:
        RenderMatrix(DrawingSpace& g, float& x, float& y) : g_(g) {
            if (g.CheckLocalMatrix() && (x != 0 || y != 0)) Move(x, y);
        }
        RenderMatrix(const RenderMatrix&) = delete;
        RenderMatrix& operator=(const RenderMatrix&) = delete;
        ~RenderMatrix() {
            if (moved_) Restore();
        }

      private:
        void Move(float& x, float& y);
        void Restore();

        DrawingSpace& g_;
        bool moved_ = false, inSystem_ = false;
        Matrix world_;
    };

    /// Drawing coordinates to pixels of the target. Only two corners of a rectangle are mapped.
    RectangleF GetTransRect(float x, float y, float width, float height) const noexcept;
    PointF GetTransPoint(float x, float y) const noexcept;
    /// The pixels that a unit of x and one of y are long.
    PointF GetTransScale() const noexcept;

  protected:
    /// The origin and the render rectangle have to be set after it.
    void ResetSpace() noexcept;
    void UpdateWorldMatrix();
    void UpdateScreenMatrix() noexcept;
    void UpdateLocalMatrices(std::size_t from) noexcept;

    float scale_ = 100;
    PointF origin_;
    StateStack<PointF> originStack_;
    Rect renderRect_;
    Matrix worldMatrix_, screenMatrix_;
    struct LocalMatrix {
        Matrix own, all;  // `all` is followed by those of the levels below
    };
    std::vector<LocalMatrix> localMatrices_;
    struct LocalCoordinate {
        int begin;  // the first level inside the system
        int index;  // the level of its translation
    };
    std::vector<LocalCoordinate> localCoordinates_;
};

}  // namespace tarvex
