#pragma once

#include "base/port/Core.h"

namespace tarvex {

/// A number that a form or a component offers to its touch areas, or none.
struct TouchValue {
    int Value = 0;
    bool Active = false;

    static const TouchValue Empty;

    constexpr TouchValue() noexcept = default;
    constexpr TouchValue(int value) noexcept : Value(value), Active(true) {}
    constexpr TouchValue(std::same_as<bool> auto active) noexcept : Active(active) {}

    constexpr explicit operator bool() const noexcept { return Active; }
    constexpr explicit operator int() const noexcept { return Value; }
    Text ToString() const { return ToText(Value); }
};

inline constexpr TouchValue TouchValue::Empty{};

/// Values by kind that touch areas read and write, such as the selected row of a list.
class TouchValueAccessor {
  public:
    virtual ~TouchValueAccessor() = default;
    virtual int GetTouchValue(int type, int index) = 0;
    virtual void SetTouchValue(int type, int value) = 0;
};

}  // namespace tarvex
