// What several reports read from the books, and how they show it.
#pragma once

#include "game/Prelude.h"

#include <cstdint>
#include <span>
#include <vector>

namespace tarvex {
class Graphics;
}

namespace game {
class Human;
struct OnDrawData;
}  // namespace game

namespace game::report {

struct MonthFigures {
    std::int64_t sales = 0, expenses = 0;
    std::int64_t Profit() const;
};
/// Of all stores together. The year is a REPORTYEAR_*.
MonthFigures FiguresOf(int month, int year = 0);
/// By month, from the start of this block of three years up to now.
std::vector<MonthFigures> ThreeYearFigures();

/// A score with its unit.
Text Points(std::int64_t value);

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
std::vector<Ref<Human>> BestClerks(int mapId, std::size_t most, bool onlyUnique);
/// In a row, each in the uniform of their store.
void DrawClerks(Graphics& g, std::span<const Ref<Human>> clerks, int x, int y, int step, int sebId,
                int frame);

/// Back to what played before a screen's own music; -1 was silence.
void RestoreBgm(int previous);

}  // namespace game::report
