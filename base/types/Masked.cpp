#include "base/types/Masked.h"

#include <chrono>
#include <mutex>

namespace tarvex {
namespace {

std::mutex farMutex;  // guards the far_ of all numbers, and the masks that belong to them

/// One mask for both halves.
constexpr std::uint64_t Spread(std::uint64_t mask) {
    return mask << 32 | mask;
}

}  // namespace

std::uint64_t XConfig::Seed() noexcept {
    const auto now = std::chrono::steady_clock::now().time_since_epoch().count();
    return (static_cast<std::uint64_t>(now) ^ reinterpret_cast<std::uintptr_t>(&state_)) | 1;
}

MaskedBits64::Bits MaskedBits64::LoadFar() const noexcept {
    const std::lock_guard lock(farMutex);
    const Bits cell = cell_.load(std::memory_order_relaxed);  // another thread may have written meanwhile
    return IsNear(cell) ? Near(cell) : far_ ^ Spread(cell);
}

void MaskedBits64::StoreFar(Bits bits) noexcept {
    const std::lock_guard lock(farMutex);
    const Bits mask = XConfig::NextMask();
    far_ = bits ^ Spread(mask);
    cell_.store(mask, std::memory_order_relaxed);
}

}  // namespace tarvex
