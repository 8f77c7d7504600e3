/*
 * Declares the one shared, stateless object through which the program's Java layer learns the
 * locale, time zone and memory figures of an Android device.
 */
#pragma once

#include "base/port/JavaPlugin.h"

namespace tarvex {

/// Asks Android's standard classes.
class AndroidJavaPlugin final : public port::JavaPlugin {
  public:
    static const AndroidJavaPlugin& GetInstance();

    std::array<Text, 2> GetDefaultLocale() const override;
    Text GetDefaultTimeZone() const override;
    std::int32_t GetUtcOffset(const Text& zone) const override;
    std::int64_t FreeMemory() const override;
    std::int64_t TotalMemory() const override;
};

}  // namespace tarvex
