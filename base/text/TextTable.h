#pragma once

#include "base/port/Core.h"

#include <span>
#include <unordered_map>
#include <vector>

namespace tarvex::Language {

using TextMap = std::unordered_map<Text, Text>;

/// The closing tags that a text owes for the colours, sizes and styles it leaves open are appended.
Text AdjustMacroScope(const Text& source);

/// One spelling for all the ways to write a source text: colour tags in lower-case hexadecimal, open tags
/// closed, the fullwidth tilde as a wave dash. Table keys and the texts looked up pass through it alike.
Text NormalizeKey(const Text& source);

/// With "<br>" for line feeds, written out or escaped, as the tables hold texts of several lines.
Text OneLine(const Text& source);

/// "<po=…>" at the start of a text, else an empty text.
Text PositionTag(const Text& source);

/// Rows of cells, key and translation first, as a table to look texts up by their normalised key. The first
/// row of a key wins; rows without a translation are passed over. Outside Japanese a backslash stands for the
/// yen sign.
TextMap MakeTextTable(std::span<const std::vector<Text>> rows, bool japanese);
/// The same for the labels of soft keys, which are looked up as they are.
TextMap MakeSoftLabelTable(std::span<const std::vector<Text>> rows);

}  // namespace tarvex::Language
