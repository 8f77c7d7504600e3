// What the shows and ceremonies share.
#pragma once

#include "game/screens/base/Notice.h"

#include <vector>

namespace game::stage {

/// The frame of a sheet of the body package after so many updates, looping.
int BodyFrame(int sheet, int counter);
/// Of the rival store next door.
std::vector<int> GetRivalClerkIds();
/// Side by side in a band of that width around the hook's point.
void DrawRivalClerks(const OnDrawData& at, const std::vector<int>& clerkIds, int width, int sheet, int frame);

}  // namespace game::stage
