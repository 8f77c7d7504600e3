#pragma once

#include "base/text/TextTable.h"

#include <string_view>

namespace tarvex::Language {

/// A text of the library and its translation.
struct BuiltInText {
    std::u16string_view japanese, english;
};

/// A text that is translated into more languages; an empty cell means the English one.
struct MultiLangText {
    std::u16string_view japanese, english;
    std::u16string_view simplifiedChinese{}, traditionalChinese{}, korean{}, thai{};
};

extern const std::span<const BuiltInText> BUILTIN_TRANSLATE_TABLE;
extern const std::span<const BuiltInText> BUILTIN_SOFTLABEL_TABLE;
extern const std::span<const MultiLangText> BUILTIN_MULTI_LANG_TABLE;

/// The English texts by their normalised Japanese key, with "<br>" for every line feed.
const TextMap& BuiltInTextTable();
const TextMap& BuiltInSoftLabelTable();

/// The texts for a language code: the table's column, overridden by the library's built-in pack. None for
/// Japanese.
TextMap MakeBuiltInMultiLangTable(const Text& code, bool japanese);

/// On game consoles, texts that name the keys differently: "console_xx.txt" for the language code.
TextMap LoadConsoleTexts(const Text& code, bool japanese);

}  // namespace tarvex::Language
