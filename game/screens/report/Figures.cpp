/*
 * Holds the drawing and selection helpers of the report: a bar graph with its trend line, and a
 * row of the highest-level clerks. BarHeight scales amounts to the heights that DrawGraph expects
 * in its bars, and BestClerks yields a list that DrawClerks can take as it is.
 */
#include "game/screens/report/Figures.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/state/Sums.h"
#include "game/store/AppDraw.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game::report {

// Zero maps to 0 and best to kBarHeight, so half of best gives half the full height.
int BarHeight(std::int64_t value, std::int64_t best) {
    return static_cast<int>(Util::RateConvert(value, {}, best, {}, std::int64_t{kBarHeight}, true));
}

void DrawGraph(const OnDrawData& on, std::span<const Bar> bars) {
    constexpr int kLeft = 8, kBaseline = 81, kStep = 11, kWidth = 3;
    const auto color = [](bool isRed) { return isRed ? layout::kRed : Color(167, 205, 255); };
    const int x = on.x_ + kLeft, y = on.y_ + kBaseline;
    // Bars grow upwards from the baseline: one of height 20 starts at y - 20. The third bar's left
    // edge is 8 + 2 * 11 = 30 from the corner.
    for (int i = 0; i < std::ssize(bars); ++i)
        on.g_.FillRect(x + kStep * i, y - bars[i].height, kWidth, bars[i].height, color(bars[i].isRed));
    // Links join the middles of the bar tops, hence the 1 added for a width of 3. A link takes its
    // colour from the later bar, so isLinkRed of the first bar has no effect.
    for (int i = 1; i < std::ssize(bars); ++i) {
        on.g_.DrawLine(x + 1 + kStep * (i - 1), y - bars[i - 1].height, x + 1 + kStep * i, y - bars[i].height,
                       1, color(bars[i].isLinkRed));
    }
}

std::vector<Ref<Clerk>> BestClerks(int mapId, std::size_t most, bool onlyUnique) {
    std::vector<Ref<Clerk>> clerks =
        HumanManager::GetInstance().GetClerkList(mapId, false, false, onlyUnique);
    // Clerks of equal level keep the order of GetClerkList, so the choice at the cut doesn't vary
    // between calls with the same list.
    std::ranges::stable_sort(clerks, std::greater(), [](const Ref<Clerk>& h) { return h->cl_data_->lv_; });
    // The minimum keeps resize from padding a short list with null Refs.
    clerks.resize(std::min(clerks.size(), most));
    return clerks;
}

void DrawClerks(Graphics& g, std::span<const Ref<Clerk>> clerks, int x, int y, int step, int sebId,
                int frame) {
    for (const Ref<Clerk>& clerk : clerks) {
        // The uniform follows the clerk's own map, so clerks of different stores can stand in one
        // row.
        AppDraw::DrawCharacter(g, AppDraw::CLERK, x, y, clerk->cl_data_id, sebId, frame,
                               AppDraw::UniformOf(clerk->mapId_));
        x += step;
    }
}

}  // namespace game::report
