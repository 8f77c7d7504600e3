#pragma once

#include "base/port/Core.h"
#include "base/port/Everywhere.h"

#include <cstdint>
#include <iterator>

namespace port::JSystem {

/// The device's clock: UTC, milliseconds since 1970.
std::int64_t CurrentTimeMillis();

/// The model for "microedition.platform" and "Platform"; null for any other key.
Text GetProperty(const Text& key);

[[noreturn]] void Exit(int status);
/// Nothing is left to collect: memory is freed with its last owner.
inline void Gc() {}

/// Copies elements, also between plain and masked ones and inside one list. Throws IndexOutOfRangeException,
/// and then copies nothing, when the range leaves either list.
template <class From, class To>
void Arraycopy(const From& from, std::int64_t fromPosition, To&& to, std::int64_t toPosition,
               std::int64_t length) {
    const auto fits = [length](const auto& list, std::int64_t position) {
        const auto size = static_cast<std::int64_t>(std::size(list));
        return position >= 0 && length >= 0 && length <= size && position <= size - length;
    };
    if (!fits(from, fromPosition) || !fits(to, toPosition))
        throw IndexOutOfRangeException(
            Concat(u"copy of ", length, u" from ", fromPosition, u" to ", toPosition));
    const auto source = std::begin(from) + fromPosition;
    const auto target = std::begin(to) + toPosition;
    if (static_cast<const void*>(std::data(from)) == std::data(to) && toPosition > fromPosition) {
        for (std::int64_t i = length; i-- > 0;) {
            target[i] = source[i];
        }
    } else {
        for (std::int64_t i = 0; i < length; ++i) {
            target[i] = source[i];
        }
    }
}

}  // namespace port::JSystem

/// Nothing in this game uses it.
namespace port::JRuntime {

/// In bytes, as the device tells them.
std::int64_t FreeMemory();
std::int64_t TotalMemory();
using JSystem::Exit;
using JSystem::Gc;

}  // namespace port::JRuntime

EVERYWHERE(namespace JSystem = port::JSystem);
EVERYWHERE(namespace JRuntime = port::JRuntime);
