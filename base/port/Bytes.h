#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace port {

using Bytes = std::vector<std::uint8_t>;
using ByteView = std::span<const std::uint8_t>;

}  // namespace port

namespace tarvex {
using port::Bytes;
using port::ByteView;
}  // namespace tarvex
