/*
 * Keeps the matrix that takes drawing positions to target pixels. A point passes through the local
 * matrices from the innermost level down to level 0, then through the world matrix made of origin,
 * scale and render rectangle. Each change to either part has to end in UpdateScreenMatrix, because
 * drawing and the GetTrans methods read only the combined result. Local coordinate systems are
 * translations slipped in among the local levels, and they must be closed in reverse order.
 */
#include "base/graphics/DrawingSpace.h"

#include "base/port/Log.h"

#include <algorithm>

namespace tarvex {

void DrawingSpace::ResetSpace() noexcept {
    originStack_.Clear();
    localMatrices_.clear();
    localCoordinates_.clear();
    scale_ = 100;
}

void DrawingSpace::UpdateWorldMatrix() {
    // The origin is applied first and is therefore scaled too: with a render rectangle at 5, a
    // scale of 200 and an origin of 10, x = 0 lands on 5 + 2 * 10 = 25.
    worldMatrix_.SetTranslate(static_cast<float>(renderRect_.X), static_cast<float>(renderRect_.Y));
    worldMatrix_.PreScale(scale_ / 100, scale_ / 100).PreTranslate(origin_.X, origin_.Y);
    UpdateScreenMatrix();
}

void DrawingSpace::UpdateScreenMatrix() noexcept {
    if (localMatrices_.empty())
        screenMatrix_ = worldMatrix_;
    else
        screenMatrix_.SetConcat(localMatrices_.back().all, worldMatrix_);
}

void DrawingSpace::UpdateLocalMatrices(std::size_t from) noexcept {
    // Each level builds on the result of the one below, so a change at `from` spoils that level
    // and those above it, while lower ones still hold.
    for (std::size_t i = from; i < localMatrices_.size(); i++) {
        LocalMatrix& level = localMatrices_[i];
        level.all = level.own;
        if (i > 0) level.all.PostConcat(localMatrices_[i - 1].all);
    }
    UpdateScreenMatrix();
}

void DrawingSpace::Scale(float scaleRatio) {
    scale_ = scaleRatio;
    UpdateWorldMatrix();
}

void DrawingSpace::SetOrigin(float x, float y) {
    origin_ = {x, y};
    UpdateWorldMatrix();
}

void DrawingSpace::PushOrigin(float x, float y, bool concat) {
    PushOrigin();
    if (concat)
        SetOrigin(origin_.X + x, origin_.Y + y);
    else
        SetOrigin(x, y);
}

void DrawingSpace::PopOrigin() {
    if (const auto saved = originStack_.Pop()) SetOrigin(saved->X, saved->Y);
}

void DrawingSpace::PushMatrix(const Matrix& matrix) {
    localMatrices_.push_back({matrix, {}});
    UpdateLocalMatrices(localMatrices_.size() - 1);
}

void DrawingSpace::PopMatrix() {
    if (localMatrices_.empty()) {
        Log::Info(u"PopMatrix の呼び出し回数が PushMatrix を超えています");
        return;
    }
    localMatrices_.pop_back();
    UpdateScreenMatrix();
}

void DrawingSpace::SetMatrix(const Matrix& matrix) {
    // Without local levels the world matrix itself is replaced, and that lasts only until the next
    // Scale or SetOrigin rebuilds it.
    if (localMatrices_.empty()) {
        worldMatrix_ = matrix;
        UpdateScreenMatrix();
    } else {
        localMatrices_.back().own = matrix;
        UpdateLocalMatrices(localMatrices_.size() - 1);
    }
}

Matrix DrawingSpace::GetMatrix() const noexcept {
    return localMatrices_.empty() ? worldMatrix_ : localMatrices_.back().own;
}

void DrawingSpace::InsertMatrix(int index, const Matrix& matrix) {
    const int at = std::clamp(index, 0, static_cast<int>(localMatrices_.size()));
    localMatrices_.insert(localMatrices_.begin() + at, {matrix, {}});
    UpdateLocalMatrices(at);
}

void DrawingSpace::RemoveMatrix(int index) {
    if (index < 0 || index >= static_cast<int>(localMatrices_.size())) return;
    localMatrices_.erase(localMatrices_.begin() + index);
    UpdateLocalMatrices(index);
}

void DrawingSpace::ClearLocalMatrix() {
    localMatrices_.clear();
    UpdateScreenMatrix();
}

Matrix DrawingSpace::GetLocalMatrix() const noexcept {
    return localMatrices_.empty() ? Matrix() : localMatrices_.back().all;
}

void DrawingSpace::BeginLocalCoordination(float x, float y) {
    // The translation goes beneath the levels pushed since the enclosing system began, so that
    // they turn about (x, y). With one matrix pushed, it is inserted at 0, the matrix moves up to
    // level 1, and the system is recorded with index 0 and begin 2, where a nested system would
    // put its own translation.
    const int index = localCoordinates_.empty() ? 0 : localCoordinates_.back().begin;
    InsertMatrix(index, Matrix::Translate(x, y));
    localCoordinates_.push_back({static_cast<int>(localMatrices_.size()), index});
}

void DrawingSpace::EndLocalCoordination() {
    if (localCoordinates_.empty()) return;
    const int index = localCoordinates_.back().index;
    localCoordinates_.pop_back();
    RemoveMatrix(index);
}

void DrawingSpace::RenderMatrix::Move(float& x, float& y) {
    moved_ = true;
    world_ = g_.worldMatrix_;
    // Remembered now, because the system opened below would make a later check true in any case.
    // Inside a system the position must be turned by the outer levels, so it becomes a level;
    // otherwise moving the world matrix is enough.
    inSystem_ = g_.CheckLocalCoordinate();
    if (inSystem_) {
        g_.BeginLocalCoordination(x, y);
    } else {
        g_.worldMatrix_.PreTranslate(x, y);
        g_.UpdateScreenMatrix();
    }
    x = y = 0;
}

void DrawingSpace::RenderMatrix::Restore() {
    // The world matrix comes first, since both branches work out the screen matrix from it.
    g_.worldMatrix_ = world_;
    if (inSystem_)
        g_.EndLocalCoordination();
    else
        g_.UpdateScreenMatrix();
}

RectangleF DrawingSpace::GetTransRect(float x, float y, float width, float height) const noexcept {
    RectangleF r(x, y, x + width, y + height);
    // The corners are mapped one by one, so a mirroring matrix leaves left greater than right.
    screenMatrix_.MapPoints(r.left, r.top);
    screenMatrix_.MapPoints(r.right, r.bottom);
    return r;
}

PointF DrawingSpace::GetTransPoint(float x, float y) const noexcept {
    screenMatrix_.MapPoints(x, y);
    return {x, y};
}

PointF DrawingSpace::GetTransScale() const noexcept {
    const Matrix::Values& m = screenMatrix_.GetValues();
    return {PointF(m[0], m[1]).Length(), PointF(m[3], m[4]).Length()};
}

}  // namespace tarvex
