#pragma once

#include <cstdint>
#include <vector>

namespace game {

/// What all stores together took and spent in a month.
struct MonthFigures {
    std::int64_t sales = 0, expenses = 0;
    std::int64_t Profit() const;
};
/// The year is a REPORTYEAR_*.
MonthFigures FiguresOf(int month, int year = 0);
/// By month, from the start of this block of three years up to now.
std::vector<MonthFigures> ThreeYearFigures();

}  // namespace game
