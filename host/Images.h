#pragma once

#include "host/Bitmap.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

/// PNG and JPEG files.
namespace host::images {

inline constexpr int kMaxSide = 16384;

/// None when it is neither PNG nor JPEG, damaged, or has a side above `kMaxSide`. Running out of memory
/// throws std::bad_alloc.
std::optional<Bitmap> Decode(std::span<const std::uint8_t> file);

std::vector<std::uint8_t> EncodePng(const Bitmap& bitmap);

}  // namespace host::images
