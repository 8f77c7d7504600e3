/*
 * Checks how cell coordinates turn into map points and back in the isometric, diagonal and top
 * views, and how a view and the map settings are read from saved numbers. The expected steps are
 * written out by hand, while the way back is tested as a round trip through the centres of cells.
 * The loading tests write to an OutputStream and read the same bytes again, so they hold the order
 * and the size of the saved form in place.
 */
#include "framework/map/ViewMode.h"

#include "tests/support/MapFixture.h"

namespace tarvex::framework {
namespace {

const Size kChip{64, 32};

TEST(ViewModeTest, LaysCellsOut) {
    const ViewMode isometric = ViewMode::MakeIsometricView(kChip, 0);
    EXPECT_EQ(isometric.XStep, Point(32, 16));
    EXPECT_EQ(isometric.YStep, Point(-32, 16));
    // 2 * (32, 16) + 1 * (-32, 16) = (32, 48), and the centre lies half a chip, (32, 16), further
    // on.
    EXPECT_EQ(isometric.GetCellPosition(2, 1), Point(32, 48));
    EXPECT_EQ(isometric.GetCellCenter(2, 1), Point(64, 64));
    EXPECT_EQ(ViewMode::MakeIsometricView({64, 31}, 1).YStep, Point(-34, 17));

    const ViewMode diagonal = ViewMode::MakeDiagonalView({48, 24}, 8, 40);
    EXPECT_EQ(diagonal.XStep, Point(40, 0));
    EXPECT_EQ(diagonal.YStep, Point(-8, 24));
    EXPECT_EQ(ViewMode::MakeDiagonalView({48, 24}, 0, 40).YStep, Point(8, 24));
    EXPECT_EQ(ViewMode::MakeTopView(kChip).GetCellPosition(2, 3), Point(128, 96));
}

TEST(ViewModeTest, FindsTheCellUnderAPoint) {
    for (const ViewMode& view :
         {ViewMode::MakeIsometricView(kChip, 0), ViewMode::MakeIsometricView({90, 45}, 2),
          ViewMode::MakeDiagonalView({48, 24}, 8, 40), ViewMode::MakeTopView(kChip)}) {
        // Cells left of and above the origin are included, because rounding toward zero would only
        // show there.
        for (int yi = -9; yi < 70; yi += 3) {
            for (int xi = -9; xi < 70; ++xi) {
                const PointF center(view.GetCellCenter(xi, yi));
                ASSERT_EQ(view.GetCellLocation(center.X, center.Y), Location(xi, yi));
            }
        }
    }
    const ViewMode top = ViewMode::MakeTopView(kChip);
    // -0.5 / 64 has to be rounded down to -1 and not cut off to 0. A point on an edge belongs to
    // the cell that begins there, so (64, 32) is in (1, 1).
    EXPECT_EQ(top.GetCellLocation(-0.5f, 31.9f), Location(-1, 0));
    EXPECT_EQ(top.GetCellLocation(64, 32), Location(1, 1));
}

TEST(ViewModeTest, IsSavedIn56Bytes) {
    const ViewMode diagonal = ViewMode::MakeDiagonalView({48, 24}, 8, 40);
    OutputStream out;
    diagonal.Serialize(out);
    EXPECT_EQ(out.Size(), 56);
    InputStream in(out.View());
    ViewMode read;
    read.Deserialize(in);
    EXPECT_EQ(read.GetCellLocation(100, 100), diagonal.GetCellLocation(100, 100));
    EXPECT_EQ(read.GetCellPosition(3, 4), diagonal.GetCellPosition(3, 4));
}

TEST(MapSettingTest, ReadsOlderFilesAndRefusesUnknownViews) {
    const auto load = [](std::initializer_list<int> values) {
        OutputStream out;
        for (const int value : values)
            out.WriteNumber(value);
        InputStream in(out.View());
        MapSetting setting;
        // The reset in the next line has to remove this 9 again, as a file without that number
        // leaves 4.
        setting.QStriahgt = 9;
        setting = {};
        setting.Load(in);
        return setting;
    };
    const MapSetting old = load({0, 1, 64, 32, 0, -1000});
    EXPECT_EQ(old.DepthMode, DepthModes::Delux);
    // The saved -1000 comes back as -999.
    EXPECT_EQ(old.IgnoreDepth, -999);
    EXPECT_EQ(old.QStriahgt, 4);
    EXPECT_EQ(load({2, 0, 64, 32, 0, 5, 7, 8}).QMeandering, 8);
    // A diagonal view without a slant is like one from the top.
    EXPECT_EQ(load({1, 0, 64, 32, 0, 0}).ViewMode.GetCellPosition(1, 1), Point(64, 32));
    EXPECT_THROW(load({3, 0, 64, 32, 0, 0}), IllegalFileException);
    // The last two numbers come together or not at all: with neither it is an older file, with one
    // alone the data ends too early.
    EXPECT_THROW(load({0, 0, 64, 32, 0, 0, 7}), EOFException);
}

}  // namespace
}  // namespace tarvex::framework
