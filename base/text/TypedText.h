#pragma once

#include "base/port/Core.h"

namespace tarvex {

/// Invisible in every font. A text that begins with it isn't translated, and a "<" or a backslash before it
/// is nothing but that character, however often the text is put into others, translated and drawn.
inline constexpr char16_t kTypedMark = u'\u2060';

/// What somebody typed, ready to be shown as it is typed. The same for one that already is.
Text AsTyped(const Text& text);
/// As it was typed, without any mark: for a text field or another program.
Text WithoutTypedMarks(const Text& text);

}  // namespace tarvex
