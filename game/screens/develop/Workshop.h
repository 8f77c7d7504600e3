// What the screens about development have in common.
#pragma once

#include "base/types/Color.h"
#include "game/Prelude.h"

#include <vector>

namespace tarvex {
class Graphics;
}

namespace game {
class Clerk;
class TypeData;
}  // namespace game

namespace game::workshop {

bool IsFound(const TypeData& type);
Text LevelText(int level, const Text& pattern = u"Lv<0>");
/// The ideas for the type's next level, or "MAX"; red when the player has too few.
Text CostText(const TypeData& type);
Color CostColor(const TypeData& type);

/// Those of all stores, each once.
std::vector<Ref<Clerk>> AllClerks();
/// Null when there is none.
Ref<Clerk> AnyOf(const std::vector<Ref<Clerk>>& clerks);
/// In the uniform of their store, after so many updates of that motion.
void DrawClerk(Graphics& g, int x, int y, const Clerk& clerk, int sebId, int updates);

}  // namespace game::workshop
