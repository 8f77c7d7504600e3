/*
 * Writes a window placement to the settings and reads it back, then puts damaged texts under the
 * same key and expects no placement from them.
 */
#include "host/sdl/Placement.h"

#include <gtest/gtest.h>

#include "host/Files.h"
#include "host/Settings.h"
#include "tests/support/TempFolder.h"

namespace host::display {
namespace {

TEST(Placement, IsKeptAmongTheSettingsUnlessItIsDamaged) {
    const support::TempFolder folder;
    files::OpenDataFolder(folder.Path().string());
    settings::Open();
    EXPECT_FALSE(ReadPlacement());
    const Placement left{-1280, 24, 1366, 700, Placement::Fills::Screen};  // on a screen to the left
    WritePlacement(left);
    EXPECT_EQ(ReadPlacement(), left);

    // Besides the incomplete ones, these texts have a width of zero, below zero or far too large,
    // or end in 7, which is no valid fill.
    for (const char* text : {"", "1366x700", "1366x700+277+190", "0x700+277+190 0", "-5x700+277+190 0",
                             "1366x700+277+190 7", "99999999x700+277+190 0", "wide"}) {
        settings::SetText("@WINDOW", text);
        EXPECT_FALSE(ReadPlacement()) << text;
    }
}

}  // namespace
}  // namespace host::display
