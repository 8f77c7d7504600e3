#include "base/input/developer/CutOut.h"

#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/port/Config.h"
#include "host/Display.h"
#include "host/Input.h"

#include <cmath>

namespace tarvex::CutOut {
namespace {

constexpr float kHousingWidth = 70, kHousingHeight = 620, kCornerRadius = 100;
constexpr int kHidden = Graphics::GetColorOfRGB(0, 0, 0);

bool IsShown() {
    return Config::ENGINE_EDITOR && TarvexPlugin::IsBezelless();
}

SizeF Screen() {
    return {static_cast<float>(host::display::Width()), static_cast<float>(host::display::Height())};
}

/// Row by row, the two at the top or at the bottom.
void DrawCorners(Graphics& g, const SizeF& screen, bool top) {
    for (float row = 0; row < kCornerRadius; ++row) {
        const float rise = kCornerRadius - row, y = top ? row : screen.Height - 1 - row;
        const float width = kCornerRadius - std::sqrt(kCornerRadius * kCornerRadius - rise * rise);
        g.FillRect(0, y, width, 1, kHidden);
        g.FillRect(screen.Width - width, y, width, 1, kHidden);
    }
}

}  // namespace

void Update() {
    if (!host::input::IsMousePressed(0) || !IsShown()) return;
    const host::input::Position mouse = host::input::Mouse();
    if (std::abs(mouse.y - Screen().Height / 2) > kHousingHeight / 2) return;
    Alignment& side = TarvexPlugin::sensorHousingAlignment_;
    if (side == Alignment::Left && mouse.x < kHousingWidth) {
        side = Alignment::Right;
    } else if (side == Alignment::Right && mouse.x >= Screen().Width - kHousingWidth) {
        side = Alignment::Left;
    }
}

void Draw(Graphics& g) {
    if (!IsShown()) return;
    const SizeF screen = Screen();
    const bool lying = screen.Height < screen.Width;
    if (lying) DrawCorners(g, screen, true);
    DrawCorners(g, screen, false);
    const Alignment side = TarvexPlugin::GetSensorHousing();
    if (side == Alignment::Left || side == Alignment::Right) {
        const float edge = side == Alignment::Left ? 0 : screen.Width;  // half of it lies outside
        g.FillRoundRect(edge - kHousingWidth, (screen.Height - kHousingHeight) / 2, 2 * kHousingWidth,
                        kHousingHeight, 50, kHidden);
    }
    const float bar = lying ? 600 : 420;
    g.FillRoundRect((screen.Width - bar) / 2, screen.Height - 41, bar, 14, 7, kHidden);
}

}  // namespace tarvex::CutOut
