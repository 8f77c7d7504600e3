#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

/// Bytes as a text for the cell of a table: Base64 that always ends in "==". Zeros follow the bytes, so they
/// have to tell their own length.
/// Nothing in this game uses it.
namespace tarvex::framework::Padded {

Text Encode(Bytes bytes);
/// Throws FormatException for any other text.
Bytes Decode(const Text& text);

}  // namespace tarvex::framework::Padded
