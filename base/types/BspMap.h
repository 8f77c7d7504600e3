#pragma once

#include "base/types/Rect.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace tarvex {

/// What a BspMap remembers of an object, kept in the object itself.
struct BspKey {
    int X1 = 0, Y1 = 0, X2 = -1, Y2 = -1;  // the cells that it lies in, both ends included
    bool isRegistered = false;
    bool check = false;  // already found by the running query

    bool Covers(int x, int y) const noexcept { return X1 <= x && x <= X2 && Y1 <= y && y <= Y2; }
};

/// An object that a BspMap can hold. Remove it before it ends.
class IBspObject {
  public:
    virtual ~IBspObject() = default;
    /// The area that it occupies now, if any.
    virtual std::optional<RectF> GetBspRect() const = 0;

    BspKey bspKey;
};

/// Finds the objects that may lie in a rectangle: the plane is cut into equal cells, and each object is
/// listed in all those that it touches. Grows as needed, also toward negative coordinates.
/// Nothing in this game uses it.
template <std::derived_from<IBspObject> T>
class BspMap {
  public:
    BspMap(int width, int height) : bspWidth_(width), bspHeight_(height) {}

    /// An object without an area isn't added.
    void Add(T& object) {
        if (object.bspKey.isRegistered) return Update(object);
        const std::optional<RectF> rect = object.GetBspRect();
        if (!rect) return;
        object.bspKey = RangeOf(*rect);
        object.bspKey.isRegistered = true;
        Expand(object.bspKey);
        ForEachCell(object.bspKey, [&](std::vector<T*>& cell, int, int) { cell.push_back(&object); });
        list_.push_back(&object);
    }
    void Remove(T& object) {
        if (!object.bspKey.isRegistered) return;
        ForEachCell(object.bspKey, [&](std::vector<T*>& cell, int, int) { std::erase(cell, &object); });
        std::erase(list_, &object);
        object.bspKey = BspKey();
    }
    /// After the object moved; adds it if need be.
    void Update(T& object) {
        if (!object.bspKey.isRegistered) return Add(object);
        const std::optional<RectF> rect = object.GetBspRect();
        if (!rect) return;
        const BspKey before = object.bspKey;
        BspKey now = RangeOf(*rect);
        now.isRegistered = true;
        Expand(now);
        ForEachCell(before, [&](std::vector<T*>& cell, int x, int y) {
            if (!now.Covers(x, y)) std::erase(cell, &object);
        });
        ForEachCell(now, [&](std::vector<T*>& cell, int x, int y) {
            if (!before.Covers(x, y)) cell.push_back(&object);
        });
        object.bspKey = now;
    }

    /// Each object once, by rows, columns and the order of registration. Valid until the next query.
    const std::vector<T*>& GetRange(float x, float y, float width, float height) {
        result_.clear();
        ForEachCell(RangeOf({x, y, width, height}), [&](std::vector<T*>& cell, int, int) {
            for (T* object : cell) {
                if (!std::exchange(object->bspKey.check, true)) result_.push_back(object);
            }
        });
        for (T* object : result_)
            object->bspKey.check = false;
        return result_;
    }

    int Count() const noexcept { return static_cast<int>(list_.size()); }
    T& operator[](int index) const { return *port::At(list_, index); }

  private:
    static int CellOf(float value, int size) noexcept {
        const int whole = ToInt(value);
        return whole >= 0 ? whole / size : -(-whole / size) - 1;
    }
    BspKey RangeOf(const RectF& rect) const noexcept {
        return {CellOf(rect.X, bspWidth_), CellOf(rect.Y, bspHeight_),
                CellOf(rect.X + rect.Width - 1, bspWidth_), CellOf(rect.Y + rect.Height - 1, bspHeight_)};
    }
    int Rows() const noexcept { return columns_ == 0 ? 0 : static_cast<int>(nodes_.size()) / columns_; }

    void Expand(const BspKey& range) {
        const int offsetX = std::max(offsetX_, -range.X1), offsetY = std::max(offsetY_, -range.Y1);
        const int columns = std::max(columns_ + offsetX - offsetX_, range.X2 + offsetX + 1);
        const int rows = std::max(Rows() + offsetY - offsetY_, range.Y2 + offsetY + 1);
        if (columns == columns_ && rows == Rows()) return;
        std::vector<std::vector<T*>> nodes(static_cast<std::size_t>(columns) *
                                           static_cast<std::size_t>(rows));
        for (int row = 0; row < Rows(); row++) {
            for (int column = 0; column < columns_; column++)
                nodes[(row + offsetY - offsetY_) * columns + column + offsetX - offsetX_] =
                    std::move(nodes_[row * columns_ + column]);
        }
        nodes_ = std::move(nodes);
        columns_ = columns;
        offsetX_ = offsetX;
        offsetY_ = offsetY;
    }
    /// Passes over the cells that the map doesn't have.
    template <class Visit>
    void ForEachCell(const BspKey& range, Visit visit) {
        const int lastX = std::min(range.X2, columns_ - offsetX_ - 1),
                  lastY = std::min(range.Y2, Rows() - offsetY_ - 1);
        for (int y = std::max(range.Y1, -offsetY_); y <= lastY; y++) {
            for (int x = std::max(range.X1, -offsetX_); x <= lastX; x++)
                visit(nodes_[(y + offsetY_) * columns_ + x + offsetX_], x, y);
        }
    }

    int bspWidth_, bspHeight_;
    int offsetX_ = 0, offsetY_ = 0;  // added to a cell's column and row to find its node
    int columns_ = 0;
    std::vector<std::vector<T*>> nodes_;
    std::vector<T*> list_, result_;
};

}  // namespace tarvex
