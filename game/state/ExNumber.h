#pragma once

#include "base/types/Masked.h"
#include "game/Prelude.h"

#include <cstdint>
#include <functional>

namespace game {

/// A number that a memory editor can't find. Two holders are equal only when they are the same one.
/// Nothing in this game uses it.
class ExSecureNumber {
  public:
    void SetLong(std::int64_t value) { value_ = SecureLong(value); }
    std::int64_t GetLong() const { return value_.Value(); }
    Text ToString() const { return ToText(GetLong()); }
    int GetHashCode() const { return static_cast<int>(std::hash<const void*>()(this)); }
    bool operator==(const ExSecureNumber& other) const noexcept { return this == &other; }

  protected:
    explicit ExSecureNumber(std::int64_t value) : value_(value) {}

  private:
    SecureLong value_;
};

/// What is set stays as wide as it came; Get and Add cut it to the width of T.
template <class T, class Given = T>
class ExNumber final : public ExSecureNumber {
  public:
    explicit ExNumber(Given value = 0) : ExSecureNumber(value) {}

    T Get() const { return static_cast<T>(GetLong()); }
    ExNumber& Set(Given value) {
        SetLong(value);
        return *this;
    }
    ExNumber& Set(const ExNumber& other) { return Set(other.Get()); }
    void Add(Given value) { SetLong(static_cast<T>(value + Get())); }
};

using ExByte = ExNumber<std::int8_t, int>;
using ExInt = ExNumber<int>;
using ExLong = ExNumber<std::int64_t>;

}  // namespace game
