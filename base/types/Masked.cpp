#include "base/types/Masked.h"

#include <chrono>

namespace tarvex {

std::uint64_t XConfig::Seed() noexcept {
    const auto now = std::chrono::steady_clock::now().time_since_epoch().count();
    return (static_cast<std::uint64_t>(now) ^ reinterpret_cast<std::uintptr_t>(&state_)) | 1;
}

}  // namespace tarvex
