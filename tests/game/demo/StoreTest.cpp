/*
 * Plays the demo store through a whole program run without a visible window, then starts it again
 * and checks that its state was kept. Play calls a function at chosen frames: one moment feeds
 * taps and drags through an input script, and a later one looks at the map, the camera or the
 * pixels. The helpers turn map cells into screen pixels for both. The second run depends on what
 * the first leaves behind, and the values to compare are kept in variables outside the runs.
 */
#include "base/app/IApplication.h"
#include "base/text/Language.h"
#include "framework/world/BalloonObject.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/MyConfig.h"
#include "game/demo/Demo.h"
#include "game/demo/Person.h"
#include "host/Dialogs.h"
#include "host/Display.h"
#include "host/Files.h"
#include "host/Gpu.h"
#include "host/Input.h"
#include "tests/support/PackedContent.h"
#include "tests/support/PrintText.h"

#include <gmock/gmock.h>

#include <map>

namespace game::demo {
namespace {

using namespace testing;

/// What the player does and sees, by the frame in which it is.
using Moments = std::map<int, std::function<void()>>;

/// Runs the program as it is started, in a window that nobody sees. The exit status.
int Play(const Moments& moments) {
    // The argument pointers lead into these strings, so the array has to live until RunApplication
    // returns.
    std::string options[] = {"game",     "--headless", "--size",    "300x540",
                             "--frames", "2000",       "--seed",    "1",
                             "--data",   "player",     "--content", support::PackedContent()};
    std::vector<char*> arguments;
    for (std::string& option : options)
        arguments.push_back(option.data());
    MyConfig::Create<MyConfig>();
    return RunApplication(static_cast<int>(arguments.size()), arguments.data(), [&] {
        auto app = MakeApplication();
        // A moment runs when an update sees exactly its frame number, and two things for one frame
        // have to share a function.
        app->AddUpdated(&moments, [&moments] {
            if (const auto moment = moments.find(IApplication::TotalFrames()); moment != moments.end())
                moment->second();
        });
        return app;
    });
}

Store& TheStore() {
    return *AppData::Get().Store;
}

/// Of a place in the world on the screen, in pixels from the top left corner.
Point ToScreen(const PointF& place) {
    const TfGameView& view = Checked(TfGameView::GetInstance());
    const float scale = static_cast<float>(IApplication::GetCurrentApp()->GetScaleRatio()) / 100;
    // H is a height and lifts the point on the screen. The view's offset is added before scaling:
    // at a ratio of 150, 100 in a view at X 20 becomes (100 + 20) * 1.5 = 180.
    const PointF at = TheStore().GetScreenPosition(place.X, place.Y - place.H);
    return {ToInt((at.X + static_cast<float>(view.GetX())) * scale),
            ToInt((at.Y + static_cast<float>(view.GetY())) * scale)};
}
Point ToCenter(const Location& cell) {
    return TheStore().Map().GetCellCenter(cell);
}
Point ToScreen(const Location& cell) {
    return ToScreen(PointF(ToCenter(cell)));
}

host::Pixel PixelAt(const Point& at) {
    const int height = host::display::Height();
    // Points count rows from the top, the pixels read back count them from the bottom: on a screen
    // 540 high, Y 0 is row 539.
    return host::gpu::ReadPixels(host::gpu::kScreen, {at.X, height - 1 - at.Y, 1, 1}).At(0, 0);
}
int Brightness(const Location& cell) {
    const host::Pixel pixel = PixelAt(ToScreen(cell));
    return (pixel.r + pixel.g + pixel.b) / 3;
}

void Input(const std::string& lines) {
    host::files::Write("script", lines);
    host::input::LoadScript("script");
}
void Tap(const Point& at) {
    Input("1 tap " + std::to_string(at.X) + " " + std::to_string(at.Y));
}

/// A place of the screen in units; a negative one counts from below.
void Tap(int x, int y) {
    const int percent = IApplication::GetCurrentApp()->GetScaleRatio();
    // At a ratio of 150 and a height of 540, y = -43 becomes -64 + 540 = 476; the division drops
    // the half.
    Tap(Point(x * percent / 100, y * percent / 100 + (y < 0 ? host::display::Height() : 0)));
}

// Taps are to turn kFree into a shelf and kShelf into floor; the other cells are looked at for
// their brightness.
constexpr Location kFree{10, 12}, kShelf{11, 10}, kFloor{14, 14}, kLawn{17, 19}, kGarden{18, 13};

int ModelAt(const Location& cell) {
    return TheStore().Map().GetChipFromLocation(cell)->ModelId();
}

TEST(StoreTest, IsPlayedForADayAndFoundAgain) {
    PointF corner, center;
    int customers = 0, time = 0;
    const auto clerk = [] { return TheStore().GetObject<Person>(); };

    EXPECT_EQ(0, Play({
                     {60,
                      [&] {
                          // By day the floor and the lawn are both bright, which gives the night
                          // further down something to differ from.
                          EXPECT_GT(Brightness(kFloor), 200);
                          EXPECT_GT(Brightness(kLawn), 100);
                          // The effect of a tap is checked in a later moment, since the script
                          // still has to be played.
                          Tap(ToScreen(kFree));
                      }},
                     {65,
                      [&] {
                          EXPECT_EQ(ChipModel::SHELF, ModelAt(kFree));
                          Tap(ToScreen(kShelf));
                      }},
                     {70,
                      [&] {
                          EXPECT_EQ(ChipModel::FLOOR, ModelAt(kShelf));
                          Tap(ToScreen(clerk()->Position + PointF(0, 0, 20)));
                      }},
                     {80,
                      [&] {
                          EXPECT_TRUE(clerk()->FukidashiObject());
                          Tap(31, -43);  // menu
                      }},
                     {110, [&] { Tap(120, 190); }},  // English
                     {130,
                      [&] {
                          EXPECT_EQ(u"en-US", Language::GetLanguageCode());
                          corner = TheStore().Camera.Position();
                          // The finger goes 55 to the left and 60 down, so the camera has to go
                          // right and up: its X grows and its Y falls.
                          Input("1 press 150 250\n2 move 140 260\n3 move 120 280\n4 move 95 310\n5 release");
                      }},
                     {136,
                      [&] {
                          const PointF dragged = TheStore().Camera.Position();
                          EXPECT_GT(dragged.X, corner.X + 20);
                          EXPECT_LT(dragged.Y, corner.Y - 20);
                          // Taken again after the release, so that the next moment sees movement
                          // that no finger causes.
                          corner = dragged;
                      }},
                     {145,
                      [&] {
                          EXPECT_LT(TheStore().Camera.Position().Y, corner.Y) << "flung";
                          TheStore().SetCursor(ToCenter(kFloor).X, ToCenter(kFloor).Y);
                          host::display::SetOrientation(host::display::Orientation::LandscapeLeft);
                      }},
                     {150, [&] { Input("1 wheel -3"); }},
                     {165,
                      [&] {
                          EXPECT_LT(TheStore().Camera.Zoom(), 100);
                          EXPECT_GT(Brightness(kFloor), 200);
                          // Time counts minutes, so this is ten in the evening, and the next
                          // moment expects it to be dark.
                          TheStore().Time = 22 * 60;
                          TheStore().AddCustomer();
                      }},
                     {200,
                      [&] {
                          EXPECT_GT(Brightness(kFloor), 180) << "lamps";
                          EXPECT_LT(Brightness(kGarden), 80) << "night";
                          customers = TheStore().Customers();
                          time = TheStore().Time;
                          center = TheStore().Camera.Center();
                          // The answer has to be waiting before the tap raises the question. With
                          // it the run ends; if the store is still going at frame 250, the test
                          // fails.
                          host::dialogs::AddAnswer(0);
                          Tap(390, -35);
                      }},
                     {250, [] { ADD_FAILURE() << "goes on"; }},
                 }));
    EXPECT_EQ(0, Play({{10, [&] {
                            // The second run has already gone on for ten frames, hence the leeway
                            // for customers, time and camera.
                            EXPECT_NEAR(customers, TheStore().Customers(), 1);
                            EXPECT_NEAR(time, TheStore().Time, 15);
                            EXPECT_EQ(ChipModel::SHELF, ModelAt(kFree));
                            EXPECT_EQ(ChipModel::FLOOR, ModelAt(kShelf));
                            EXPECT_EQ(u"en-US", Language::GetLanguageCode());
                            EXPECT_LT((center - TheStore().Camera.Center()).Length(), 3);
                            IApplication::GetCurrentApp()->Terminate();
                        }}}));
}

}  // namespace
}  // namespace game::demo
