#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/Unmasked.h"

#include <algorithm>
#include <array>
#include <bit>

/// Numbers to and from their bytes: the most significant one first for kBigEndian, else in the machine's
/// order.
/// Nothing in this game uses it.
namespace tarvex::EncodeUtil {

inline constexpr int kHostOrder = 0, kBigEndian = 1;

/// The first bytes, turned between the machine's order and big-endian. Throws ArgumentException for too few.
inline Bytes ConvertEndian(ByteView data, std::size_t length, int endian = kBigEndian) {
    if (data.size() < length) throw port::ArgumentException(Concat(data.size(), u" bytes of ", length));
    Bytes bytes(data.begin(), data.begin() + static_cast<std::ptrdiff_t>(length));
    if (endian == kBigEndian && std::endian::native != std::endian::big) std::ranges::reverse(bytes);
    return bytes;
}

/// `ToByteAry<std::int16_t>(value, kBigEndian)`
template <port::Arithmetic T>
Bytes ToByteAry(std::type_identity_t<T> value, int endian) {
    return ConvertEndian(std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(value), sizeof(T), endian);
}
/// To the front of a buffer. Throws ArgumentOutOfRangeException when it is too short.
template <port::Arithmetic T>
void ToByteAry(std::type_identity_t<T> value, std::span<std::uint8_t> buffer, int endian) {
    if (buffer.size() < sizeof(T)) throw port::ArgumentOutOfRangeException(u"the buffer is too short");
    std::ranges::copy(ToByteAry<T>(value, endian), buffer.begin());
}
template <port::Arithmetic T>
T ByteAryTo(ByteView bytes, int endian) {
    std::array<std::uint8_t, sizeof(T)> ordered;
    std::ranges::copy(ConvertEndian(bytes, sizeof(T), endian), ordered.begin());
    return std::bit_cast<T>(ordered);
}

}  // namespace tarvex::EncodeUtil
