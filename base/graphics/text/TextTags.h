#pragma once

#include "base/port/Core.h"

#include <optional>

/// The tags of texts, such as <co=00B0F0>.
namespace tarvex::TextTags {

/// Longer ones are none.
inline constexpr int kLongest = 32;

/// ARGB, from "00B0F0" or "0,176,240". Black for anything else; throws FormatException for a component that
/// is no number.
int ReadColor(const Text& value);
/// 0 for anything but a number.
int ReadNumber(const Text& value);
/// None for an empty part.
std::optional<int> ReadParameter(const Text& part);

}  // namespace tarvex::TextTags
