/*
 * Holds a language and a country as a plain value, with constants for common locales and one
 * default for the run. Equality compares both texts, so constants with the same codes are equal,
 * while a language alone differs from the same language with a country.
 */
#pragma once

#include "base/port/Core.h"
#include "base/port/Everywhere.h"

namespace port {

/// A language and a country: "ja", "JP".
class JLocale {
  public:
    constexpr JLocale(Text language, Text country) noexcept
        : language_(std::move(language)), country_(std::move(country)) {}

    // Only declared here, because the class is still incomplete at this point and can't hold
    // constexpr members of its own type. The definitions follow below the class.
    static const JLocale CANADA, CANADA_FRENCH, CHINA, CHINESE, ENGLISH, FRANCE, FRENCH, GERMAN, GERMANY,
        ITALIAN, ITALY, JAPAN, JAPANESE, KOREA, KOREAN, PRC, ROOT, SIMPLIFIED_CHINESE, TAIWAN,
        TRADITIONAL_CHINESE, UK, US;

    /// The device's, or what a developer set for the editor. Asked once a run.
    static const JLocale& GetDefault();

    const Text& GetLanguage() const noexcept { return language_; }
    const Text& GetCountry() const noexcept { return country_; }
    /// "ja-JP", or the language alone.
    Text ToString() const;

    friend bool operator==(const JLocale&, const JLocale&) noexcept = default;

  private:
    Text language_, country_;
};

// CHINA, PRC and SIMPLIFIED_CHINESE are the same value, as are TAIWAN and TRADITIONAL_CHINESE; a
// comparison can't tell them apart.
inline constexpr JLocale JLocale::CANADA{u"en", u"CA"}, JLocale::CANADA_FRENCH{u"fr", u"CA"},
    JLocale::CHINA{u"zh", u"CN"}, JLocale::CHINESE{u"zh", u""}, JLocale::ENGLISH{u"en", u""},
    JLocale::FRANCE{u"fr", u"FR"}, JLocale::FRENCH{u"fr", u""}, JLocale::GERMAN{u"de", u""},
    JLocale::GERMANY{u"de", u"DE"}, JLocale::ITALIAN{u"it", u""}, JLocale::ITALY{u"it", u"IT"},
    JLocale::JAPAN{u"ja", u"JP"}, JLocale::JAPANESE{u"ja", u""}, JLocale::KOREA{u"ko", u"KR"},
    JLocale::KOREAN{u"ko", u""}, JLocale::PRC{u"zh", u"CN"}, JLocale::ROOT{u"", u""},
    JLocale::SIMPLIFIED_CHINESE{u"zh", u"CN"}, JLocale::TAIWAN{u"zh", u"TW"},
    JLocale::TRADITIONAL_CHINESE{u"zh", u"TW"}, JLocale::UK{u"en", u"GB"}, JLocale::US{u"en", u"US"};

}  // namespace port

EVERYWHERE(using port::JLocale);
