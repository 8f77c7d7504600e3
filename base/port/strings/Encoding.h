#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/Everywhere.h"

#include <optional>

namespace port {

// Both throw ArgumentException for another encoding than UTF-8.

namespace URLEncoder {
/// Every character but "*-._" is escaped, letters and digits too; a blank is "+".
Text Encode(const Text& text, const Text& encoding = u"UTF-8");
}  // namespace URLEncoder

namespace URLDecoder {
/// Throws FormatException for a "%" without two hexadecimal digits.
Text Decode(const Text& text, const Text& encoding = u"UTF-8");
}  // namespace URLDecoder

}  // namespace port

EVERYWHERE(namespace URLEncoder = port::URLEncoder);
EVERYWHERE(namespace URLDecoder = port::URLDecoder);

namespace tarvex {

namespace Base64 {
Text Encode(ByteView bytes);
/// White space is ignored; none when the text isn't valid.
std::optional<Bytes> Decode(const Text& text);
/// Texts as their UTF-8 bytes.
inline Text Encode(const Text& text) {
    const std::string bytes = text.ToUtf8();
    return Encode(Bytes(bytes.begin(), bytes.end()));
}
inline std::optional<Bytes> Decode(ByteView text) {
    return Decode(Text::FromUtf8(std::string(text.begin(), text.end())));
}
}  // namespace Base64

namespace MD5 {
/// 32 lower-case hexadecimal digits.
Text GetValue(ByteView bytes);
}  // namespace MD5

}  // namespace tarvex
