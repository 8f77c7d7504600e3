#pragma once

#include "base/port/Core.h"
#include "base/port/Everywhere.h"

namespace port {

/// A language and a country: "ja", "JP".
class JLocale {
  public:
    constexpr JLocale(Text language, Text country) noexcept
        : language_(std::move(language)), country_(std::move(country)) {}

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

}  // namespace port

EVERYWHERE(using port::JLocale);
