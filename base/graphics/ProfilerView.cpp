/*
 * Draws the profiler's rows as a table on a half-transparent ground: a title with the mode, then a
 * line for each row with its name and time. The line height and the column of the times are worked
 * out from all the rows before any text is drawn.
 */
#include "base/graphics/ProfilerView.h"

#include <algorithm>

namespace tarvex {
namespace {

constexpr Text kModeNames[] = {u"Normal", u"Unit", u"Flat"};
constexpr int kTitleColor = Graphics::GetColorOfRGB(255, 128, 255);
constexpr float kLeft = 10;
constexpr int kColumnGap = 30;

int ColorOfRow(const Profiler::Row& row, int color) {
    if (row.depth > 0 || Profiler::Mode() == Profiler::Modes::Flat) return color;
    return Profiler::Mode() == Profiler::Modes::Normal ? Graphics::AQUA : Graphics::YELLOW;
}

}  // namespace

void Profiler::Draw(Graphics& g, float x, float y, float width, float height, float scale) {
    // Read before the pause begins, so that the title and the brightness tell the state outside of
    // it.
    const bool isEnabled = Enabled();
    const Pause pause;
    const std::vector<Row>& rows = Logs();
    // A line takes ten parts, nine for the font and one for the gap, and the title counts as one
    // more line. With 19 rows in a height of 400 that is 400 / 200 = 2, which a scale of 1 then
    // limits to 1.
    const float line = std::min(height / (static_cast<float>(rows.size()) * 10 + 10), scale);
    const int fontSize = ToInt(line * 9);
    const int gap = ToInt(line);

    g.FillRect(x, y, width, height, Graphics::GetColorOfRGB(0, 0, 0, 128));
    g.PushFont(fontSize);
    const port::Finally popFont([&g] { g.PopFont(); });

    int nameWidth = 0;
    for (const Row& row : rows) {
        nameWidth = std::max(nameWidth, g.StringWidth(row.label));
    }
    // Long names push the times to the right only so far that these still fit. A width of 300 and
    // a time text of 60 give 210, so the times begin at 240 at the latest.
    const int widest = ToInt(width) - g.StringWidth(u"000.00 ms") - kColumnGap;
    const auto timeX = static_cast<float>(std::min(widest, nameWidth) + kColumnGap);

    const Text& mode = kModeNames[static_cast<int>(Mode())];
    g.DrawString(isEnabled ? mode : mode + u" [stop]", kLeft, y + 1, Graphics::kDefaultAnchor, kTitleColor);

    const int brightness = isEnabled ? 255 : 230;
    const int textColor = Graphics::GetColorOfRGB(brightness, brightness, brightness);
    const auto step = static_cast<float>(gap + fontSize);
    float rowY = y + step + 1;
    bool isStriped = true;
    for (const Row& row : rows) {
        if (isStriped) {
            g.FillRect(x, rowY - static_cast<float>(gap / 2), width,
                       static_cast<float>(gap / 2 * 2 + fontSize), Graphics::GetColorOfRGB(0, 0, 0, 64));
        }
        const int color = ColorOfRow(row, textColor);
        g.DrawString(row.label, kLeft, rowY, Graphics::kDefaultAnchor, color);
        g.DrawString(row.time + u" ms ", timeX, rowY, Graphics::kDefaultAnchor, color);
        rowY += step;
        isStriped = !isStriped;
    }
}

}  // namespace tarvex
