#pragma once

#include "base/port/Bytes.h"

/// The checksum of stored records. Neither the usual CRC-32 nor any 64-bit CRC: files on devices carry
/// exactly this.
namespace tarvex::CRC64 {

/// The bytes that it takes when stored, big-endian.
inline constexpr int SIZE = 8;

/// The running value after more bytes; it starts from kStart and isn't inverted.
inline constexpr std::int64_t kStart = 0xFFFFFFFF;
std::int64_t Update(std::int64_t crc, ByteView bytes) noexcept;

std::int64_t GetValue(ByteView bytes) noexcept;

}  // namespace tarvex::CRC64
