#include "base/types/Masked.h"

#include <chrono>
#include <thread>

namespace tarvex {

std::uint64_t XConfig::Seed() noexcept {
    const auto now = std::chrono::steady_clock::now().time_since_epoch().count();
    return (static_cast<std::uint64_t>(now) ^ reinterpret_cast<std::uintptr_t>(&state_)) | 1;
}

std::uint32_t MaskedBits64::WaitForTurn() const noexcept {
    std::this_thread::yield();
    return turn_.load(kRelaxed);
}

}  // namespace tarvex
