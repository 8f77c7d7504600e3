#pragma once

#include "base/port/Core.h"

#include <vector>

/// Lists of texts as one text, which is how they cross the bridge: `"a","b\,c",` holds a, b,c and a null. The
/// rows of a table are separated by &, tables by @.
namespace tarvex::native::StringUtil {

Text Escape(const Text& item);
Text Unescape(const Text& item);
/// At separators that no backslash stands before; always at least one part.
std::vector<Text> Split(const Text& list, char16_t separator);

Text GetString(const std::vector<Text>& items);
Text GetString2(const std::vector<std::vector<Text>>& rows);
Text GetString3(const std::vector<std::vector<std::vector<Text>>>& tables);
/// Nothing out of a null text, one null out of an empty one.
std::vector<Text> GetStrArray(const Text& list);
std::vector<std::vector<Text>> GetStrArray2(const Text& list);
std::vector<std::vector<std::vector<Text>>> GetStrArray3(const Text& list);

}  // namespace tarvex::native::StringUtil
