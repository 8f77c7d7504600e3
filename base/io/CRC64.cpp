#include "base/io/CRC64.h"

#include <array>

namespace tarvex::CRC64 {
namespace {

constexpr auto kTable = [] {
    std::array<std::int64_t, 256> table{};
    for (int i = 0; i < 256; ++i) {
        std::int64_t c = i;
        for (int bit = 0; bit < 8; ++bit)
            c = (c & 1) ? c >> 1 : (c >> 1) ^ 0xEDB88320;  // the opposite test of the usual table
        table[static_cast<std::size_t>(i)] = c;
    }
    return table;
}();

constexpr std::int64_t Step(std::int64_t crc, std::uint8_t byte) {
    return (crc >> 8) ^ kTable[static_cast<std::size_t>((crc ^ byte) & 0xFF)];
}

// A save has more than a million bytes, so four steps are taken at once. What they make of a sum is what they
// make of 0, changed by each of its bytes apart.
constexpr std::int64_t FourSteps(std::int64_t crc) {
    return Step(Step(Step(Step(crc, 0), 0), 0), 0);
}
constexpr std::int64_t kOfZero = FourSteps(0);
constexpr auto kChanges = [] {
    std::array<std::array<std::int64_t, 256>, 4> changes{};
    for (std::size_t place = 0; place < 4; ++place) {
        for (std::size_t byte = 0; byte < 256; ++byte)
            changes[place][byte] = FourSteps(static_cast<std::int64_t>(byte << 8 * place)) ^ kOfZero;
    }
    return changes;
}();

}  // namespace

std::int64_t Update(std::int64_t crc, ByteView bytes) noexcept {
    for (; bytes.size() >= 4; bytes = bytes.subspan(4)) {
        const auto change = [&](std::size_t place) {
            return kChanges[place][static_cast<std::uint8_t>((crc >> 8 * place) ^ bytes[place])];
        };
        crc = (crc >> 32) ^ kOfZero ^ change(0) ^ change(1) ^ change(2) ^ change(3);
    }
    for (const std::uint8_t byte : bytes)
        crc = Step(crc, byte);
    return crc;
}

std::int64_t GetValue(ByteView bytes) noexcept {
    return Update(kStart, bytes) ^ 0xFFFFFFFF;
}

}  // namespace tarvex::CRC64
