#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// What kind of device this is. The one place of the answers that are fixed here: the program asks as on a
/// phone, and a desktop has no status bar or screen cut-out to tell of.
namespace host::device {

struct Locale {
    std::string language, country;  // "ja", "JP"; the country may be empty
};
/// The player's, from the environment; English when that names none.
Locale GetLocale();

inline constexpr std::string_view kTimeZone = "Asia/Tokyo";

inline constexpr std::string_view kModel = "Android";
inline constexpr std::string_view kRelease = "5.0";
inline constexpr std::int32_t kSdk = 21;
/// Digits and dots count; what follows them is the build.
inline constexpr std::string_view kEngineVersion = "2018.4.2f1";
inline constexpr std::string_view kPackageName = "";

inline constexpr float kDensity = 1.6f;  // 1 = 160 dots per inch
inline constexpr std::int32_t kDpi = 240;
inline constexpr bool kTablet = false;

struct Battery {
    std::int32_t status, level;  // status 0 = there is none, 2 = charging, 3 = in use; level 0..100
};
/// Asked of the system twice a minute. A headless run has none. UI thread.
Battery GetBattery();

/// The heap of a managed runtime, which this program has not.
inline constexpr std::int64_t kTotalMemory = 0, kFreeMemory = 0;

/// The zone's standard offset from UTC in milliseconds, without daylight saving; 0 for an unknown id. The
/// table is built in and never updated: stored times were written with it.
std::int32_t UtcOffset(std::string_view zone);
bool IsKnownZone(std::string_view zone);
/// How many ids `UtcOffset` knows.
std::size_t ZoneCount();

}  // namespace host::device
