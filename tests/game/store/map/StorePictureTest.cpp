// To look at the pictures, name a folder for them: STORE_PICTURES=/tmp/stores test_game_store
// --gtest_filter='StorePicture*'

#include "base/resources/Image.h"
#include "game/screens/main/GameForm.h"
#include "game/store/business/RivalManager.h"
#include "tests/game/store/map/Stores.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <numeric>

namespace game::stores {
namespace {

// Each test runs its own game, sets the clock and the camera, takes pictures and compares them by
// brightness alone. The game has a fixed size of 960 by 1024, and the pixel limits in the tests
// depend on it.
class StorePictureTest : public testing::Test {
  protected:
    StorePictureTest() { game.NewQuietGame(); }

    struct Picture {
        int width, height;
        std::vector<int> light;  // of each pixel, 0 to 255
        int Mean() const { return std::accumulate(light.begin(), light.end(), 0LL) / std::ssize(light); }
    };

    /// The world stands still meanwhile.
    Picture Take(const std::string& name) {
        const char* kept = std::getenv("STORE_PICTURES");
        const std::filesystem::path folder = kept ? kept : scratch.Path();
        std::filesystem::create_directories(folder);
        const std::string path = folder / (name + ".png");
        game.CloseScreens();
        game.Shot(path);
        std::ifstream file(path, std::ios::binary);
        const Bytes png{std::istreambuf_iterator<char>(file), {}};
        const Ref<Image> image = Image::Load(png);
        Picture picture{image->GetWidth(), image->GetHeight(), {}};
        // Only the average of the three channels is kept, so a change of hue alone can go
        // unnoticed: (200, 100, 0) and (100, 100, 100) both give 100.
        for (const Color pixel : image->GetRGBPixels(0, 0, picture.width, picture.height))
            picture.light.push_back((pixel.R() + pixel.G() + pixel.B()) / 3);
        return picture;
    }

    /// It begins with the next frame.
    static void SetHour(int hour, int month = 0) { SetClock(1, month, hour, 1); }
    static void LookAt(const Point& at, int zoom) {
        Maps().world_->Camera.SetZoom(zoom);
        Maps().world_->Camera.SetCenter(at.X, at.Y);
    }

    /// How many pixels around the middle of the map, which lies above the soft keys, differ clearly.
    static int Changed(const Picture& a, const Picture& b) {
        // At 960 by 1024 this covers rows 256 to 459 and columns 384 to 575, 39168 pixels in all.
        // Both pictures must have the same size, because the width of the first also indexes the
        // second. A pixel counts when its light differs by 25 or more.
        int count = 0;
        for (int y = a.height / 4; y < a.height * 9 / 20; y++) {
            for (int x = a.width * 2 / 5; x < a.width * 3 / 5; x++)
                count += std::abs(a.light[y * a.width + x] - b.light[y * a.width + x]) > 24;
        }
        return count;
    }

    // Declared before game and therefore destroyed after it, so the folder is there for as long as
    // the game runs.
    support::TempFolder scratch;
    support::Game game{{.width = 960, .height = 1024}};
};

TEST_F(StorePictureTest, EachStoreIsBrightByDayAndDarkByNight) {
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        Maps().ChangeMap(mapId, true, true);
        RivalManager::GetInstance().Appear(mapId, mapId % Data::rivalData.Size(), false);
        for (int i = 0; i < 3; i++)
            Stock(Place(kSmallShelf + 4 * i, 1 + i, 2), {9, 9, 9, 9, 9, 9});
        Maps().world_->Camera.SetZoom(50);
        SetHour(13, mapId % kMonths);
        const int day = Take("day" + std::to_string(mapId)).Mean();
        SetHour(21, mapId % kMonths);
        const int night = Take("night" + std::to_string(mapId)).Mean();
        EXPECT_GT(day, 110) << mapId;
        // Night has to be more than a tenth darker: with a day of 120 it must stay below 108.
        EXPECT_LT(night, day * 9 / 10) << mapId;
    }
}

TEST_F(StorePictureTest, WindowsAreLitAllEveningHoweverThePictureComesAbout) {
    const auto houses = Shown().FindBuildings([](const Building& b) {
        return b.Type() == ChipModel::TYPE_OTHER && b.Check(ChipModel::FLAG_LIGHT) &&
               b.Model()->GetSeb()->GetMaxFrame() > 1;
    });
    ASSERT_FALSE(houses.empty());
    const auto look = [&](const std::string& name) {
        LookAt(houses.front()->GetCenter(), 200);
        return Take(name);
    };
    const auto enter = [&](int hour, int speed, int quality, int framesBefore) {
        S::System::GameSpeed = speed;
        S::System::Quality = quality;
        // The clock starts just before the hour and runs one frame longer than that, so the hour
        // begins while the game is running instead of being set outright.
        SetClock(1, 0, hour, -framesBefore);
        game.Frames(framesBefore + 1);
    };
    enter(20, AppData::GAME_SPEED_NORMAL, AppData::PRIORITY_DRAW, 1);
    const Picture lit = look("lit");
    enter(2, AppData::GAME_SPEED_NORMAL, AppData::PRIORITY_DRAW, 1);
    EXPECT_GT(Changed(lit, look("asleep")), 1000);
    for (const int quality : {AppData::PRIORITY_DRAW, AppData::PRIORITY_PERFORMANCE}) {
        // From -1 the two steps reach 0 and 1, from -2 they reach -1 and 0, so the hour begins
        // once in the first step and once in the second.
        for (const int framesBefore : {1, 2}) {  // two steps a frame: the hour begins in either
            enter(20, AppData::GAME_SPEED_HIGH, quality, framesBefore);
            EXPECT_LT(Changed(lit, look("fast")), 300) << quality << framesBefore;
        }
    }
    MainScreen::RedrawMap();
    EXPECT_LT(Changed(lit, look("repainted")), 300);
    // The house found at the start is used again afterwards, so store 0 has to keep its buildings
    // while store 1 is shown. Speed and quality are still those of the last pass above.
    Maps().ChangeMap(1, true, true);
    Maps().ChangeMap(0, true, true);
    EXPECT_LT(Changed(lit, look("back")), 300);
}

TEST_F(StorePictureTest, AShelfFillsAndEmptiesRowByRow) {
    SetHour(13);
    Building& shelf = Place(kSmallShelf, 1, 2);
    // With an empty back room nothing can refill the slots between the pictures.
    shelf.monthly_restockLeft_ = 0;
    LookAt(shelf.GetCenter(), 200);
    Stock(shelf, {9, 9, 9, 9, 9, 9});
    const Picture full = Take("shelf-full");
    Stock(shelf, {0, 0, 1, 9, 9, 9});
    const int fewer = Changed(full, Take("shelf-fewer"));
    Stock(shelf, {0, 0, 0, 9, 9, 9});
    const int half = Changed(full, Take("shelf-half"));
    Stock(shelf, {0, 0, 0, 0, 0, 0});
    // Selling the last unit of the first three slots must show as a clear step: if fewer is 200,
    // half has to exceed 300, and the empty shelf has to exceed half by another 100.
    EXPECT_GT(half, fewer + 100);
    EXPECT_GT(Changed(full, Take("shelf-empty")), half + 100);
}

TEST_F(StorePictureTest, WhatNeedsThePlayerShowsASign) {
    SetHour(13);
    Building* shelves[6];
    // Rows alternate between 2 and 3, which leaves the cell below shelves[4] free for the litter.
    for (int i = 0; i < 6; i++)
        shelves[i] =
            &Place(kSmallShelf, i, 2 + i % 2, Data::chipModel[kSmallShelf].Core->GetRotationFrame(i % 4));
    Stock(*shelves[1], {0});
    Stock(*shelves[2], {0});
    // shelves[1] and shelves[2] are both sold out, but only this one has nothing behind it either.
    shelves[2]->monthly_restockLeft_ = 0;
    Stock(*shelves[3], {9, 9, 9, 9});
    shelves[3]->flag_.Set(Building::FLAG_SLOT_AVAILABLE, Building::FLAG_HAS_DEMAND_PRODUCT);
    Stock(*shelves[4], {9});
    shelves[4]->isNowProductSetting_[0] = true;
    shelves[4]->product_setting_cnt_[0] = Data::productData[0].setting_frame_ / 2;
    Stock(*shelves[5], {9, 9, 9, 9});
    shelves[5]->UpdateShelfAppearance();
    MapChip& littered = *Shown().Mapchip(shelves[4]->xi_, shelves[4]->yi_ + 1);
    littered.AddGarbage(GarbageManager::GARBAGE_TYPE::MEDIUM, -1);
    littered.garbageDate_ -= CElapsedTime::HOUR_FRAME;
    LookAt(shelves[3]->GetCenter() + Point(15, -15), 100);

    const Picture signs = Take("signs");
    EXPECT_TRUE(Player().flg_eventAct.Has(PlayerData::EVENT_ACT_INIT_PURCHASE_OUT));
    game.Frames(2);
    EXPECT_TRUE(Data::eventData[62].isExecuted_);

    shelves[5]->monthly_deliveredPurchase_ = 1200;
    Player().purchaseAnim_frame_ = 120;
    EXPECT_GT(Changed(signs, Take("delivery")), 500);
    // Set back so that the delivery stays out of the next comparison, which is again made against
    // signs.
    Player().purchaseAnim_frame_ = 0;
    game.CloseScreens();
    GameForm::GetInstance().BuildMode(&Data::chipModel[kSmallShelf]);
    EXPECT_GT(Changed(signs, Take("building")), 2000);
}

TEST_F(StorePictureTest, AStoreAndItsRivalAreSeenToGrow) {
    SetHour(13);
    const Rect lot = Shown().Lot.Range(), other = Shown().rivalRect;
    const auto grow = [&](const std::string& name, const Point& at, const auto& change) {
        // The camera is set once, so both pictures show the same spot, and what differs comes from
        // the change and the 20 frames after it.
        LookAt(at, 75);
        const Picture before = Take(name + "-before");
        change();
        game.Frames(20);
        EXPECT_GT(Changed(before, Take(name + "-after")), 2000) << name;
    };
    grow("store", Shown().GetCellCenter(lot.X - 1, lot.Y + 2), [] {
        MapManager::AreaExpandLvUp(0);
        Maps().UnlockExpandChip(0);
    });
    const Point rival = Shown().GetCellCenter(other.X, other.Y);
    grow("rival-opens", rival, [] { RivalManager::GetInstance().Appear(0, 0, false); });
    // Relies on the rival opened by the step before.
    grow("rival-grows", rival, [] {
        Maps().UnlockRivalExpandChip(0);
        Maps().UnlockRivalExpandChip(0);
    });
}

}  // namespace
}  // namespace game::stores
