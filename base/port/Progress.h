#pragma once

#include <atomic>

namespace tarvex {

/// What a worker has done, for a screen that shows it.
struct Progress {
    std::atomic<int> Value = 0;
};

}  // namespace tarvex
