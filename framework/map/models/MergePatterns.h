#pragma once

#include <algorithm>
#include <array>

/// The patterns of neighbours that pieces of a merge set may have.
namespace tarvex::framework::MergePatterns {

inline constexpr int PATTERNS = 49;

/// Which cells have to match, row by row from the top.
inline constexpr const char* PATTERN_SOURCE[PATTERNS] = {
    "000010000", "010010000", "000011000", "000010010", "000110000", "001010000", "000010001",
    "000010100", "100010000", "010011000", "000011010", "000110010", "010110000", "010010010",
    "000111000", "010111000", "010011010", "000111010", "010110010", "011011000", "000011011",
    "000110110", "110110000", "010111010", "011111000", "011011010", "010011011", "000111011",
    "010110110", "000111110", "110111000", "110110010", "111111000", "011011011", "000111111",
    "110110110", "011111010", "010111011", "010111110", "110111010", "111111010", "011111011",
    "010111111", "110111110", "111111011", "011111111", "110111111", "111111110", "111111111"};

/// A bit for each cell: five for a row, of which three are used.
constexpr int KeyBit(int row, int column) noexcept {
    return 1 << (5 * row + column);
}
inline constexpr int kAllCells = 7 | 7 << 5 | 7 << 10;

inline constexpr std::array<int, PATTERNS> kKeys = [] {
    std::array<int, PATTERNS> keys{};
    for (std::size_t i = 0; i < keys.size(); ++i) {
        for (int cell = 0; cell < 9; ++cell) {
            if (PATTERN_SOURCE[i][cell] == '1') keys[i] |= KeyBit(cell / 3, cell % 3);
        }
    }
    return keys;
}();

/// -1 for a key of no pattern; bits outside the nine cells don't count.
constexpr int Find(int key) noexcept {
    const auto found = std::find(kKeys.begin(), kKeys.end(), key & kAllCells);
    return found == kKeys.end() ? -1 : static_cast<int>(found - kKeys.begin());
}

}  // namespace tarvex::framework::MergePatterns
