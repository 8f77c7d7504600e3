#pragma once

#include "base/port/Core.h"

#include <cstdint>
#include <map>
#include <vector>

namespace tarvex {

/// Texts by key, read from one line such as `shop=12, name="a b"`.
/// Nothing in this game uses it.
class Bundle {
  public:
    Bundle() = default;
    explicit Bundle(const Text& data);

    std::vector<Text> Keys() const;
    bool ContainsKey(const Text& key) const { return data_.contains(key); }
    bool IsEmpty() const noexcept { return data_.empty(); }

    // Without a default, these throw when the key is missing or its value is no such number.
    Text GetString(const Text& key) const;
    Text GetString(const Text& key, const Text& defaultValue) const;
    int GetInt(const Text& key) const;
    int GetInt(const Text& key, int defaultValue) const;
    std::int64_t GetLong(const Text& key) const;
    std::int64_t GetLong(const Text& key, std::int64_t defaultValue) const;
    float GetFloat(const Text& key) const;
    float GetFloat(const Text& key, float defaultValue) const;

    /// Reads the token at the index. Returns the index after it, -1 at the end.
    static int GetBundleString(const Text& src, int index, Text& result);

  private:
    std::map<Text, Text> data_;
};

}  // namespace tarvex
