#pragma once

#include "base/port/Core.h"
#include "framework/data/Cell.h"

#include <utility>
#include <vector>

namespace tarvex::framework {

/// Goes through the cells of one line of a table.
class DataPointer {
  public:
    DataPointer() = default;
    explicit DataPointer(const Text& line) : DataPointer(line.Split(u"\t")) {}
    explicit DataPointer(std::vector<Text> cells) : splits_(std::move(cells)) {}

    int Position = 0;
    int Length() const noexcept { return static_cast<int>(splits_.size()); }
    bool IsEnd() const noexcept { return Position >= Length(); }
    /// The present one as it is written. Throws IndexOutOfRangeException after the last one.
    const Text& Cell() const { return port::At(splits_, Position); }
    const std::vector<Text>& Cells() const noexcept { return splits_; }

    /// The present cell as it is written, and on to the next.
    Text Read() { return port::At(splits_, Position++); }
    /// `Read<int>()`, `Read<std::vector<Text>>()`: its value, see framework::Cell.
    template <class T>
    T Read() {
        T value{};
        framework::Cell<T>::Parse(Read(), value);
        return value;
    }

  private:
    std::vector<Text> splits_;
};

}  // namespace tarvex::framework
