/*
 * Answers questions of locale, time zone and memory from the host layer, turning its UTF-8 into
 * Text and back. Callers go through GetInstance, which prefers the plugin given to SetInstance.
 */
#include "base/port/JavaPlugin.h"

#include "host/Device.h"

namespace port {

const JavaPlugin& JavaPlugin::GetInstance() {
    static const JavaPlugin& desktop = *new JavaPlugin;  // outlives the workers that ask
    // Read once, since another thread may set null between the test and the use.
    const JavaPlugin* plugin = instance_;
    return plugin ? *plugin : desktop;
}

std::array<Text, 2> JavaPlugin::GetDefaultLocale() const {
    const host::device::Locale locale = host::device::GetLocale();
    return {Text::FromUtf8(locale.language), Text::FromUtf8(locale.country)};
}

Text JavaPlugin::GetDefaultTimeZone() const {
    return Text::FromUtf8(host::device::kTimeZone);
}

std::int32_t JavaPlugin::GetUtcOffset(const Text& zone) const {
    return host::device::UtcOffset(zone.ToUtf8());
}

std::int64_t JavaPlugin::FreeMemory() const {
    return host::device::kFreeMemory;
}

std::int64_t JavaPlugin::TotalMemory() const {
    return host::device::kTotalMemory;
}

}  // namespace port
