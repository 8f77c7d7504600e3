#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game::stage {

/// Of the rival store next door.
std::vector<int> GetRivalClerkIds();
/// Side by side in a band of that width around the hook's point.
void DrawRivalClerks(const OnDrawData& at, const std::vector<int>& clerkIds, int width, int sheet, int frame);

}  // namespace game::stage
