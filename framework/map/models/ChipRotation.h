#pragma once

#include "framework/data/Cell.h"

#include <array>
#include <optional>

namespace tarvex::framework {

/// In which directions a chip model is drawn.
struct ChipRotation {
    std::array<int, 4> Frames{-1, -1, -1, -1};  // where the pictures of each Dir begin; -1: there are none
    int Priority = -1;                          // the Dir that the model is made for; -1: that of its frame

    /// As it stands in a table.
    Text Pack() const;
    /// Throws FormatException.
    void UnPack(const Text& source);
};

/// An empty cell leaves a model without rotation.
template <>
struct Cell<std::optional<ChipRotation>> {
    static void Parse(const Text& cell, std::optional<ChipRotation>& value) {
        if (!cell.IsEmpty()) value.emplace().UnPack(cell);
    }
};

}  // namespace tarvex::framework
