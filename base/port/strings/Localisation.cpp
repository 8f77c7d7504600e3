/*
 * Supplies the translation hooks with defaults that leave texts and data as they are, in one
 * instance shared by all callers.
 */
#include "base/port/strings/Localisation.h"

#include "base/port/strings/StringUtil.h"

namespace tarvex {

// An empty std::function throws when called, so each hook needs a default for calls before
// start-up.
Localisation::Localisation()
    : LT(StringUtil::Fill),
      TranslateText([](const Text& text) { return text; }),
      Japanese([] { return true; }),
      JapanesePackage([] { return true; }),
      GetFolder([] { return Text(u"Japanese.lproj"); }),
      GetLanguagePackFolders([] { return std::vector<Text>(); }),
      UseResourceLanguage([] { return false; }),
      ConvertLanguagePack([](const Text&, Bytes data) { return data; }) {}

Localisation& GetLocalisation() {
    static Localisation& localisation = *new Localisation;  // outlives the workers that translate
    return localisation;
}

}  // namespace tarvex
