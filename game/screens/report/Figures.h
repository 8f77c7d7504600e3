// How several reports show figures and clerks.
#pragma once

#include "game/Prelude.h"
#include "game/player/MonthFigures.h"

#include <cstdint>
#include <span>
#include <vector>

namespace tarvex {
class Graphics;
}

namespace game {
class Clerk;
struct OnDrawData;
}  // namespace game

namespace game::report {

inline constexpr int kBarHeight = 64;
struct Bar {
    int height = 0;
    bool isRed = false, isLinkRed = false;  // the link comes from the bar before
};
/// From 0 to kBarHeight.
int BarHeight(std::int64_t value, std::int64_t best);
/// On the picture MONTHLY_GRAPH.
void DrawGraph(const OnDrawData& on, std::span<const Bar> bars);

/// The highest levels first. -1: of all stores.
std::vector<Ref<Clerk>> BestClerks(int mapId, std::size_t most, bool onlyUnique);
/// In a row, each in the uniform of their store.
void DrawClerks(Graphics& g, std::span<const Ref<Clerk>> clerks, int x, int y, int step, int sebId,
                int frame);

}  // namespace game::report
