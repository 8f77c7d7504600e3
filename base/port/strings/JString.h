#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/Everywhere.h"

namespace port {

/// Texts from bytes.
namespace JString {

/// UTF-8, without a leading byte-order mark.
Text New(ByteView bytes);
/// "UTF-8" or "Shift_JIS", in either case; throws ArgumentException for another encoding.
Text New(ByteView bytes, const Text& encoding);
/// One character for each code, U+0000 for an unknown one. Throws ArgumentOutOfRangeException when the second
/// byte of the last code is missing.
Text GetSJIS(ByteView bytes);
/// The character of a code; the first byte of a two-byte code counts 256 fold.
char16_t GetUnicode(int code);

}  // namespace JString

/// What Text itself doesn't offer.
namespace StringEx {

/// UTF-8.
Bytes GetBytes(const Text& text);
/// The only encoding to write is "UTF-8", in either case; throws ArgumentException for another one.
Bytes GetBytes(const Text& text, const Text& encoding);
bool EqualsIgnoreCase(const Text& a, const Text& b);
/// Whether the prefix stands at the offset.
bool StartsWith(const Text& text, std::u16string_view prefix, int offset);
/// Whether two stretches of a length are equal. Throws ArgumentOutOfRangeException outside either text.
bool RegionMatches(const Text& text, bool ignoreCase, int offset, const Text& other, int otherOffset,
                   int length);
/// The last one at or before fromIndex, or -1.
int LastIndexOf(const Text& text, char16_t unit, int fromIndex);

}  // namespace StringEx
}  // namespace port

EVERYWHERE(namespace JString = port::JString);
EVERYWHERE(namespace StringEx = port::StringEx);
