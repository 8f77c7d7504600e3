/*
 * Answers questions about locale, time zone and memory by calling Java's standard classes over the
 * bridge. Each answer takes two calls, a static getter for an object and then a question to that
 * object, which AskObject joins in one run on the UI thread.
 */
#include "base/bridge/AndroidJavaPlugin.h"

#include "base/bridge/PluginBase.h"

namespace tarvex {
namespace {

constexpr std::u16string_view kLocale = u"java.util.Locale", kTimeZone = u"java.util.TimeZone",
                              kRuntime = u"java.lang.Runtime";

/// A question to the object that a class hands out.
template <class T>
T AskObject(std::u16string_view type, std::u16string_view getter, PlatformValues arguments,
            std::u16string_view question) {
    return RunOnUiThread([&] {
        return PluginBase::Call<T>(PluginBase::CallStatic<Ref<PlatformObject>>(type, getter, arguments),
                                   question);
    });
}

}  // namespace

const AndroidJavaPlugin& AndroidJavaPlugin::GetInstance() {
    // Allocated once and never deleted, so the reference stays valid even while other static
    // objects are destroyed at exit.
    static const AndroidJavaPlugin& plugin = *new AndroidJavaPlugin;
    return plugin;
}

std::array<Text, 2> AndroidJavaPlugin::GetDefaultLocale() const {
    return {AskObject<Text>(kLocale, u"getDefault", {}, u"getLanguage"),
            AskObject<Text>(kLocale, u"getDefault", {}, u"getCountry")};
}

Text AndroidJavaPlugin::GetDefaultTimeZone() const {
    return AskObject<Text>(kTimeZone, u"getDefault", {}, u"getID");
}

// Java gives the raw offset in milliseconds and without daylight saving time: 32400000 for a zone
// nine hours ahead.
std::int32_t AndroidJavaPlugin::GetUtcOffset(const Text& zone) const {
    return AskObject<std::int32_t>(kTimeZone, u"getTimeZone", {zone}, u"getRawOffset");
}

// Free bytes within the heap reserved so far, so the used part is TotalMemory minus this.
std::int64_t AndroidJavaPlugin::FreeMemory() const {
    return AskObject<std::int64_t>(kRuntime, u"getRuntime", {}, u"freeMemory");
}

std::int64_t AndroidJavaPlugin::TotalMemory() const {
    return AskObject<std::int64_t>(kRuntime, u"getRuntime", {}, u"totalMemory");
}

}  // namespace tarvex
