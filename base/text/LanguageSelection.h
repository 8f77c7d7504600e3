#pragma once

#include "base/port/strings/JLocale.h"
#include "base/text/Language.h"

namespace tarvex::Language {

// Keys of the stored settings.
inline constexpr Text PREF_LANG_PACK = u"_language_pack";
inline constexpr Text PREF_LANG_MATCH = u"_language_pack_match";
inline constexpr Text PREF_LAST_LOCALE = u"_language_pack_locale";
inline constexpr Text PREF_CUSTOM_LANG_LOCATION = u"_language_pack_location";
inline constexpr Text PREF_CUSTOM_LANG_SEND = u"_language_pack_send";
inline constexpr Text PREF_LANG_NEW = u"_language_pack_new";

/// The player's own pack in the data folder.
inline constexpr Text CUSTOM_LANG_FILE = u"_custom_lang_pack.csv";

/// The languages on offer. Main thread.
struct Selection {
    bool listed = false;
    LanguageConfig config;
    std::vector<LanguagePackFile> offered;   // highest priority first
    std::vector<LanguagePackFile> disabled;  // switched off by the configuration or the build
};
Selection& GetSelection();

/// The offered language of the device, its country's own if there is one; null for none.
const LanguagePackFile* MatchLocale(const std::vector<LanguagePackFile>& offered, const JLocale& device);

}  // namespace tarvex::Language
