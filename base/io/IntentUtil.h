#pragma once

#include "base/port/Bytes.h"
#include "base/types/XString.h"

/// Data as a text that can be handed to another application: compressed, checked and hidden from a casual
/// look.
/// Nothing in this game uses it.
namespace tarvex::IntentUtil {

XString PackSendData(ByteView data);
/// Throws FormatException for a text that isn't one of these, and IllegalFileException for a damaged one.
Bytes UnpackReceivedData(const Text& text);

// Their last and their first step: the text of bytes, which it scrambles in place, and the bytes of a text.
XString EncodeSendData(std::span<std::uint8_t> bytes);
Bytes DecodeReceivedData(const Text& text);

}  // namespace tarvex::IntentUtil
