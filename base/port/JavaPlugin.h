#pragma once

#include "base/port/Core.h"

#include <array>
#include <atomic>
#include <cstdint>

namespace port {

/// What locales, time zones and the runtime ask of the device. These are a desktop's answers; on Android the
/// bridge puts its own in their place. Any thread.
class JavaPlugin {
  public:
    virtual ~JavaPlugin() = default;

    static const JavaPlugin& GetInstance();
    /// Null: the desktop's again.
    static void SetInstance(const JavaPlugin* plugin) noexcept { instance_ = plugin; }

    /// Language and country.
    virtual std::array<Text, 2> GetDefaultLocale() const;
    virtual Text GetDefaultTimeZone() const;
    /// Milliseconds east of UTC, without daylight saving; 0 for an unknown zone.
    virtual std::int32_t GetUtcOffset(const Text& zone) const;
    // Bytes
    virtual std::int64_t FreeMemory() const;
    virtual std::int64_t TotalMemory() const;

  private:
    static inline std::atomic<const JavaPlugin*> instance_ = nullptr;
};

}  // namespace port
