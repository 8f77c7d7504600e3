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
    explicit DataPointer(const Text& line) : source_(line), splits_(line.Split(u"\t")) {}
    explicit DataPointer(std::vector<Text> cells) : splits_(std::move(cells)) {}

    int Position = 0;
    int Length() const noexcept { return static_cast<int>(splits_.size()); }
    bool IsEnd() const noexcept { return Position >= Length(); }
    /// The present one as it is written. Throws IndexOutOfRangeException after the last one.
    const Text& Cell() const { return port::At(splits_, Position); }
    const std::vector<Text>& Cells() const noexcept { return splits_; }
    /// The whole line; null when it was made of cells.
    const Text& Source() const noexcept { return source_; }
    Text ToString() const { return IsEnd() ? Text(u"[EOL]") : Cell(); }

    /// The present cell as it is written, and on to the next.
    Text Read() { return port::At(splits_, Position++); }
    /// `Read<int>()`, `Read<std::vector<Text>>()`: its value, see framework::Cell.
    template <class T>
    T Read() {
        T value{};
        framework::Cell<T>::Parse(Read(), value);
        return value;
    }
    /// The present cell as a list of so many levels, its escapes as they are written.
    template <std::size_t Levels = 1>
    auto ReadStrings() {
        return GetStrings<Levels>(Read());
    }
    template <std::size_t Levels = 1>
    static auto GetStrings(const Text& text) {
        if constexpr (Levels == 0) {
            return text;
        } else {
            std::vector<decltype(GetStrings<Levels - 1>(text))> list;
            if (text.IsEmpty()) return list;
            for (const Text& piece : text.Split(kListSeparators[Levels - 1]))
                list.push_back(GetStrings<Levels - 1>(piece));
            return list;
        }
    }

  private:
    Text source_;
    std::vector<Text> splits_;
};

}  // namespace tarvex::framework
