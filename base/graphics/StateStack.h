#pragma once

#include <cstddef>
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
    /// What was pushed last, until the next push; null when nothing is left.
    const T* Pop() noexcept { return depth_ == 0 ? nullptr : &entries_[--depth_]; }
    const T* Top() const noexcept { return depth_ == 0 ? nullptr : &entries_[depth_ - 1]; }
    int Depth() const noexcept { return static_cast<int>(depth_); }
    void Clear() noexcept { depth_ = 0; }

  private:
    std::vector<T> entries_;
    std::size_t depth_ = 0;
};

}  // namespace tarvex
