#pragma once

#include <cstddef>
#include <optional>
#include <utility>
#include <vector>

namespace tarvex {

/// Saved values of one piece of drawing state. Popped entries stay allocated for the next push.
template <class T>
class StateStack {
  public:
    void Push(T value) {
        if (depth_ == entries_.size())
            entries_.push_back(std::move(value));
        else
            entries_[depth_] = std::move(value);
        depth_++;
    }
    /// What was pushed last; none when nothing is left.
    std::optional<T> Pop() { return depth_ == 0 ? std::optional<T>() : entries_[--depth_]; }
    std::optional<T> Top() const { return depth_ == 0 ? std::optional<T>() : entries_[depth_ - 1]; }
    int Depth() const noexcept { return static_cast<int>(depth_); }
    void Clear() noexcept { depth_ = 0; }

  private:
    std::vector<T> entries_;
    std::size_t depth_ = 0;
};

}  // namespace tarvex
