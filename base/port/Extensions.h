#pragma once

#include "base/port/Core.h"

namespace tarvex::Extensions {

/// What stands behind the point, with the value's sign.
template <class T>
T GetDecimals(T value) {
    return value - static_cast<T>(static_cast<std::int64_t>(value));
}

/// Cut, not rounded, to so many decimals; figures is the least width in front of the point.
Text ToString(double value, int figures, int decimals);

}  // namespace tarvex::Extensions
