/*
 * Sums the REPORTTYPE_BENEFIT books of all stores into sales and expenses per month, and lists
 * those months for the current block of years.
 */
#include "game/player/MonthFigures.h"

#include "game/player/PlayerData.h"
#include "game/state/S.h"
#include "game/state/Sums.h"

namespace game {

std::int64_t MonthFigures::Profit() const {
    return port::SaturatingAdd(sales, -expenses);
}

MonthFigures FiguresOf(int month, int year) {
    MonthFigures sum;
    for (const auto& books : PlayerData::GetInstance().player_income_) {
        const auto& sides = books.at(year)[PlayerData::REPORTTYPE_BENEFIT].at(month);
        Accumulate(sum.sales, sides[PlayerData::REPORT_PLUS]);
        Accumulate(sum.expenses, sides[PlayerData::REPORT_MINUS]);
    }
    return sum;
}

std::vector<MonthFigures> ThreeYearFigures() {
    const int yearsBefore = (S::Year - 1) % PlayerData::REPORTYEAR_END;
    std::vector<MonthFigures> months;
    // Year 0 is the current one, so the index counts down: with yearsBefore 1 the first kMonths
    // entries come from year 1 and the rest from year 0, up to and including the current month.
    for (int i = 0; i <= yearsBefore * kMonths + S::Month; ++i)
        months.push_back(FiguresOf(i % kMonths, yearsBefore - i / kMonths));
    return months;
}

}  // namespace game
