/*
 * Checks how a screen is divided between the game view and the pad, without running a game. Each
 * case fills a ScreenFacts, ChooseStyle picks the style from it, and LayOut turns both into the
 * heights and rectangles that are compared.
 */
#include "framework/world/surfaces/SurfaceLayout.h"

#include <gtest/gtest.h>

namespace tarvex::framework {
namespace {

using Styles = TfGamePad::Styles;
using PlainSize = TfGamePad::PlainSize;

TEST(SurfaceLayoutTest, ThePadGetsWhatTheScreenHasToSpare) {
    const struct {
        const char* name;
        Size screen;
        // In percent: 450 makes a unit 4.5 pixels.
        float scale;
        Styles defaultStyle;
        // On an upright screen fullPad and pullFullPad have to be true together to give the style
        // Full. With only one of them these cases stay Plain.
        bool fullPad, pullFullPad, landscape;
        Styles style;
        // Whole units, rounded down. On the phone the view leaves 1920 - 1628 = 292 pixels, which
        // are 64.9 units and count as 64. On the tablet 288 pixels at 6.4 a unit are exactly 45.
        int padHeight;  // units
        PlainSize size;
        Rect view;
    } cases[] = {
        {"phone",
         {1080, 1920},
         450,
         Styles::Plain,
         true,
         false,
         false,  //
         Styles::Plain,
         64,
         PlainSize::Smart,
         {0, 0, 1080, 1628}},
        {"long phone",
         {1080, 2340},
         450,
         Styles::Plain,
         true,
         false,
         false,  //
         Styles::Plain,
         66,
         PlainSize::Full,
         {0, 0, 1080, 2039}},
        {"tablet",
         {1536, 2048},
         640,
         Styles::Plain,
         true,
         false,
         false,  //
         Styles::Plain,
         45,
         PlainSize::Mini,
         {0, 0, 1536, 1760}},
        {"small pad only",
         {1080, 1920},
         450,
         Styles::Plain,
         false,
         true,
         false,  //
         Styles::Plain,
         44,
         PlainSize::Mini,
         {0, 0, 1080, 1718}},
        {"arrow keys",
         {1080, 1920},
         450,
         Styles::Plain,
         true,
         true,
         false,  //
         Styles::Full,
         120,
         PlainSize::Full,
         {0, 0, 1080, 1380}},
        {"wide",
         {1920, 1080},
         450,
         Styles::Tiny,
         true,
         true,
         false,  //
         Styles::Overlap,
         0,
         PlainSize::Full,
         {0, 0, 1920, 1080}},
        {"landscape game",
         {1080, 1920},
         450,
         Styles::Tiny,
         true,
         false,
         true,  //
         Styles::Tiny,
         0,
         PlainSize::Full,
         {0, 0, 1080, 1920}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenFacts facts;
        facts.screen = c.screen;
        facts.scale = c.scale;
        // A square screen counts as wide. This goes before the default style: the wide case asks
        // for Tiny and gets Overlap.
        facts.wide = c.screen.Width >= c.screen.Height;
        facts.landscape = c.landscape;
        facts.fullPad = c.fullPad;
        facts.pullFullPad = c.pullFullPad;
        facts.defaultStyle = c.defaultStyle;
        const SurfaceLayout layout = LayOut(facts, ChooseStyle(facts));
        EXPECT_EQ(c.style, layout.style);
        EXPECT_EQ(c.padHeight, layout.padHeight);
        EXPECT_EQ(c.size, layout.plainSize);
        EXPECT_EQ(c.view, layout.view);
        // The pad's rectangle is the whole screen even where its height is 0, so padHeight and not
        // this rectangle tells how much the view gives up.
        EXPECT_EQ(Rect(0, 0, c.screen.Width, c.screen.Height), layout.pad);
    }
}

}  // namespace
}  // namespace tarvex::framework
