/*
 * Works out where the game view and the pad lie on a screen, from plain facts and without touching
 * a surface. ChooseStyle proposes a style, the caller may replace it, and LayOut turns the final
 * one into rectangles and a strip height. Sizes are given in units and become pixels by the scale
 * in percent.
 */
#include "framework/world/surfaces/SurfaceLayout.h"

#include "base/types/Graph.h"

namespace tarvex::framework {
namespace {

using Styles = TfGamePad::Styles;
using PlainSize = TfGamePad::PlainSize;

constexpr int kBaseWidth = 240;  // of the view, in units

/// Units of the screen in pixels.
int Pixels(const ScreenFacts& facts, int units) {
    // At a scale of 200, 67 units are 134 pixels; the small addend keeps float error from costing
    // a pixel where the product should be whole.
    return ToInt(facts.scale * static_cast<float>(units) / 100 + 0.01f);
}

bool HasRoomForFullPad(const ScreenFacts& facts) {
    const int base = ToInt(facts.scale * static_cast<float>(facts.viewportHeight) / 100);
    return Pixels(facts, TfGamePad::SIZE_FULL) <= facts.screen.Height - base - facts.statusBar;
}

struct Strip {
    int height;  // pixels
    PlainSize size;
};

/// The narrower the screen, the higher the strip.
Strip LayOutPlainPad(const ScreenFacts& facts) {
    const int plain = Pixels(facts, TfGamePad::SIZE_PLAIN);
    const int smart = Pixels(facts, TfGamePad::SIZE_PLAIN_SMART);
    const int free = facts.screen.Height - Pixels(facts, kBaseWidth) - facts.statusBar;
    if (facts.developerKeys && free >= plain) return {plain, PlainSize::Full};
    int height = Pixels(facts, TfGamePad::SIZE_PLAIN_MIN);
    if (facts.fullPad && HasRoomForFullPad(facts)) {
        // Width as a percentage of height: 1080 by 1920 gives 56, which puts the easing from plain
        // to smart at 1 of 10.
        const int shape = facts.screen.Width * 100 / facts.screen.Height;
        height = Graph::Easing(plain, smart, 10, shape - 55);
    }
    return {height, height >= plain ? PlainSize::Full : height < smart ? PlainSize::Mini : PlainSize::Smart};
}

}  // namespace

/// A window that is hardly wider than high has its soft keys below the view.
TfGamePad::Styles ChooseStyle(const ScreenFacts& facts) {
    // Two pixels of slack: if the view and the side keys need 600, a width of 597 gets Plain and
    // 598 gets Overlap.
    if (facts.wide)
        return facts.screen.Width + 2 < Pixels(facts, kBaseWidth + 2 * facts.keysBeside) ? Styles::Plain
                                                                                         : Styles::Overlap;
    const bool pulled = facts.fullPad && facts.pullFullPad && HasRoomForFullPad(facts);
    const Styles style = pulled ? Styles::Full : facts.defaultStyle;
    return facts.landscape && style != Styles::Tiny ? Styles::Overlap : style;
}

SurfaceLayout LayOut(const ScreenFacts& facts, TfGamePad::Styles style) {
    const auto [width, height] = facts.screen.Fields();
    SurfaceLayout layout;
    layout.style = style;
    layout.fullPadCapacity = HasRoomForFullPad(facts);
    layout.pad = layout.view = {0, facts.top, width, height};

    int strip = 0;
    if (style == Styles::Full) strip = Pixels(facts, TfGamePad::SIZE_FULL);
    if (style == Styles::Plain) {
        const Strip plain = LayOutPlainPad(facts);
        strip = plain.height;
        layout.plainSize = plain.size;
    }
    layout.padHeight = ToInt(static_cast<float>(strip * 100) / facts.scale);
    // Here the view keeps the whole area, as the pad does in every style.
    if (facts.landscape || style == Styles::Overlap || style == Styles::Tiny) return layout;

    // It rests on the strip.
    Rect& view = layout.view;
    const int most = Pixels(facts, facts.viewportHeight);
    view.Height = height - strip;
    if (facts.layoutMode && most > 0 && most < view.Height) view.Height = most;
    // What layout mode takes off the view goes above it: a height of 1280, a strip of 240 and a
    // view of 480 put it 560 below the top.
    view.Y = facts.top + std::max(height - strip - view.Height, 0);
    return layout;
}

}  // namespace tarvex::framework
