#pragma once

#include "base/port/Core.h"

#include <vector>

namespace tarvex {

/// Objects for one frame: an object that nobody else holds any more is lent again.
template <class T>
class Pool {
  public:
    /// The caller clears it.
    Ref<T> Take() {
        for (std::size_t looked = 0; looked < objects_.size(); ++looked) {
            next_ = next_ + 1 < objects_.size() ? next_ + 1 : 0;
            if (objects_[next_].Shared().use_count() == 1) return objects_[next_];
        }
        next_ = objects_.size();
        objects_.push_back(Make<T>());
        return objects_.back();
    }

  private:
    std::vector<Ref<T>> objects_;
    std::size_t next_ = 0;
};

}  // namespace tarvex
