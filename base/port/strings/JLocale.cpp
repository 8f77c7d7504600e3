/*
 * Finds the locale of the run, from the editor's setting if there is one, else from JavaPlugin,
 * and keeps it for later calls.
 */
#include "base/port/strings/JLocale.h"

#include "base/port/Config.h"
#include "base/port/JavaPlugin.h"
#include "host/Settings.h"

namespace port {
namespace {

JLocale FindDefault() {
    if (tarvex::Config::ENGINE_EDITOR) {
        const Text emulated = Text::FromUtf8(host::settings::GetText("LANGUAGE_EMULATION"));
        if (!emulated.IsEmpty()) {
            const auto parts = emulated.Split(u"-");
            // "ja" alone gets an empty country; parts after the second are dropped.
            return {parts[0], parts.size() > 1 ? parts[1] : Text(u"")};
        }
    }
    const auto [language, country] = JavaPlugin::GetInstance().GetDefaultLocale();
    return {language, country};
}

}  // namespace

const JLocale& JLocale::GetDefault() {
    // Fixed by the first call, so a setting changed later has no effect.
    static const JLocale locale = FindDefault();
    return locale;
}

Text JLocale::ToString() const {
    return country_.IsEmpty() ? language_ : Concat(language_, u"-", country_);
}

}  // namespace port
