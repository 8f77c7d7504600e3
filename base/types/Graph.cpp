#include "base/types/Graph.h"

#include <algorithm>

namespace tarvex {

int Graph::Lerp(int v1, int v2, int length, int frame) {
    constexpr std::int64_t kScale = 100000000;
    std::int64_t value = v1 * kScale;
    const std::int64_t n = std::min(frame, length - 1);
    if (n >= 1) {
        const std::int64_t step = (v2 * kScale - v1 * kScale) / (std::int64_t{length} * (length + 1) / 2);
        value += step * (length + (length - 1) * (n - 1) - (n - 1) * (n - 2) / 2);
    }
    return static_cast<int>(value / kScale);
}

}  // namespace tarvex
