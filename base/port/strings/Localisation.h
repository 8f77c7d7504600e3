#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <functional>
#include <vector>

namespace tarvex {

/// The translation as the packages below it use it. It fills these in at start-up; until then every text
/// stays Japanese and no file has a translated variant.
struct Localisation {
    Localisation();

    std::function<Text(const Text& text, const Text& arguments)> LT;
    std::function<Text(const Text& text)> TranslateText;
    std::function<bool()> Japanese;
    std::function<bool()> JapanesePackage;
    std::function<Text()> GetFolder;
    std::function<std::vector<Text>()> GetLanguagePackFolders;
    std::function<bool()> UseResourceLanguage;
    std::function<Bytes(const Text& file, Bytes data)> ConvertLanguagePack;
};

Localisation& GetLocalisation();

}  // namespace tarvex
