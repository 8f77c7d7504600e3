#pragma once

#include "tools/check_content/Content.h"

namespace game::check {

/// Walks every area's map, with each of its expansions, by the engine's own routes, and tells where somebody
/// wouldn't get through. The tables must be loaded and sound; `packed` is the folder that the game loads.
std::vector<Text> FindTownProblems(const Content& content, const std::string& packed);

}  // namespace game::check
