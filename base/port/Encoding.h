#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/Everywhere.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <optional>

namespace port {

namespace URLEncoder {
/// Every character but "*-._" is escaped, letters and digits too; a blank is "+".
Text Encode(const Text& text);
}  // namespace URLEncoder

namespace URLDecoder {
/// Throws FormatException for a "%" without two hexadecimal digits.
Text Decode(const Text& text);
}  // namespace URLDecoder

}  // namespace port

EVERYWHERE(namespace URLEncoder = port::URLEncoder);
EVERYWHERE(namespace URLDecoder = port::URLDecoder);

namespace tarvex {

namespace Base64 {
Text Encode(ByteView bytes);
/// White space is ignored; none when the text isn't valid.
std::optional<Bytes> Decode(const Text& text);
}  // namespace Base64

namespace MD5 {
/// 32 lower-case hexadecimal digits.
Text GetValue(ByteView bytes);
}  // namespace MD5

/// Numbers as bytes.
namespace EncodeUtil {

enum Endian { Host = 0, Big = 1 };

template <class T>
requires std::is_arithmetic_v<T> std::array<std::uint8_t, sizeof(T)> ToByteAry(T value, int endian) {
    auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(value);
    if (endian == Big && std::endian::native == std::endian::little) std::reverse(bytes.begin(), bytes.end());
    return bytes;
}

/// From the first bytes; throws ArgumentException when there are too few.
template <class T>
requires std::is_arithmetic_v<T> T ByteAryTo(ByteView data, int endian) {
    std::array<std::uint8_t, sizeof(T)> bytes;
    if (data.size() < sizeof(T)) throw port::ArgumentException(Concat(u"too few bytes: ", data.size()));
    std::memcpy(bytes.data(), data.data(), sizeof(T));
    if (endian == Big && std::endian::native == std::endian::little) std::reverse(bytes.begin(), bytes.end());
    return std::bit_cast<T>(bytes);
}

}  // namespace EncodeUtil
}  // namespace tarvex
