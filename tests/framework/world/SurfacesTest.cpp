/*
 * Runs whole games without a window and checks the surfaces around them: the places of view and
 * pad on a changing screen, rotation, hints for controller buttons and the banner. Settings,
 * config and services are shared by the process, so a test can meet what an earlier one left
 * unless it is put back or cleared. Changes show after frames have run, and the turns of the
 * banner follow a clock that the tests advance by hand.
 */
#include "base/app/OnlineServices.h"
#include "base/io/Encrypter.h"
#include "base/io/JarWriter.h"
#include "framework/core/R.h"
#include "framework/world/surfaces/SurfaceManager.h"
#include "framework/world/surfaces/TfGameBanner.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfGameView.h"
#include "host/Assets.h"
#include "host/Files.h"
#include "host/Images.h"
#include "host/Settings.h"
#include "tests/framework/engine/Game.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

std::string Setting(const char* key) {
    return host::settings::GetText(key);
}

TEST(Surfaces, FollowTheScreen) {
    TestGame game;
    const TfGameView& view = *TfGameView::GetInstance();
    const TfGamePad& pad = *TfGamePad::GetInstance();
    host::program::StartHeadless(480, 960);
    game.Frames(15);
    EXPECT_EQ(TfGamePad::Styles::Plain, pad.Style);
    EXPECT_LT(view.GetHeight(), 960);
    // On a width of 480 a unit is 2 pixels, so the pad's height counts twice. View and pad have to
    // fill the screen without a gap.
    EXPECT_EQ(960, view.GetY() + view.GetHeight() + 2 * pad.padHeight_);
    host::program::StartHeadless(960, 480);
    game.Frames(15);
    EXPECT_EQ(TfGamePad::Styles::Overlap, pad.Style);
    EXPECT_EQ(Rect(0, 0, 960, 480), Rect(view.GetX(), view.GetY(), view.GetWidth(), view.GetHeight()));
}

TEST(Surfaces, LeaveRoomForAnAdvert) {
    struct Adverts : OnlineServices {
        int GetAdHeight() override { return 100; }
    } adverts;
    TestGame game;
    // This points to a local object. The guard below is made later than that object and so runs
    // earlier, which takes the pointer back before the object is gone.
    OnlineServices::SetInstance(&adverts);
    const Finally end([] { OnlineServices::SetInstance(nullptr); });
    const Temporarily enabled(Config::ADMOB_ENABLE, true);
    const Temporarily place(Config::AD_LOCATION, 0);
    host::program::StartHeadless(480, 960);
    game.Frames(15);
    const TfGamePad& pad = *TfGamePad::GetInstance();
    EXPECT_EQ(100, TfGameView::GetInstance()->GetY());
    EXPECT_EQ(Rect(0, 100, 480, 860), Rect(pad.GetX(), pad.GetY(), pad.GetWidth(), pad.GetHeight()));
    // With 0 the advert of 100 lies at the top and pushes the view down. With 1 it lies at the
    // bottom, so the pad ends at 960 - 100 = 860. The guard above restores the value even though
    // it is changed directly here.
    Config::AD_LOCATION = 1;
    game.Frames(2);
    EXPECT_EQ(0, TfGameView::GetInstance()->GetY());
    EXPECT_EQ(860, pad.GetY() + pad.GetHeight());
}

TEST(Surfaces, TurnAsThePlayerChose) {
    TestGame game;
    SurfaceManager::SetAutoRotation(false);
    EXPECT_FALSE(SurfaceManager::IsAutoRotation());  // this game doesn't turn at all

    const Temporarily turns(Config::SCREEN_ROTATION, true);
    // The choice made before had no effect while the game couldn't turn, so rotation is still
    // automatic here.
    EXPECT_TRUE(SurfaceManager::IsAutoRotation());
    game.Frame();
    EXPECT_TRUE(game.IsAutoOrientation());
    SurfaceManager::SetAutoRotation(false);
    game.Frame();
    EXPECT_FALSE(game.IsAutoOrientation());
}

// --- Hints at the buttons of a controller ------------------------------------------------------------------

TEST(ControllerHints, PassOverDamagedLines) {
    const TestGame game;
    // The number in the first line doesn't fit an int of 32 bits, and the second line has letters
    // where numbers belong.
    host::settings::SetText("@ONCE_BUTTONS", "99999999999,F_0_0,1\nx,y,z");
    EXPECT_NO_THROW(TfGameView::UpdateOnceButtons());
}

TEST(ControllerHints, AreShownUntilTheScreenDropsThem) {
    TestGame game;
    game.HostFocus(true);
    GameScreen::GetInstance().SetDefaultKeyMode(GameScreen::KeyModes::Joystick);
    host::settings::DeleteKey("@ONCE_BUTTONS");
    TfGameView::ResetOnceButtons();
    Steps steps;
    const auto form = Make<NotingForm>("shop", steps, FormStyles::Game);
    const auto hint = [](Graphics& g) {
        TfGameView::ShowOnceJoystickButton(g, TfGameView::JoystickButtons::ZL, 10, 10);
    };
    form->onDraw = hint;
    game.Forms().Push(form);
    game.Frames(5);
    // The last field is 1 while the hint is to be shown. Frames that don't draw it turn this to 0,
    // and drawing it again doesn't bring it back until ResetOnceButtons is called.
    EXPECT_EQ("8,shop_-1_-1,1", Setting("@ONCE_BUTTONS"));
    form->onDraw = nullptr;
    game.Frames(2);
    EXPECT_EQ("8,shop_-1_-1,0", Setting("@ONCE_BUTTONS"));
    form->onDraw = hint;
    game.Frames(2);
    EXPECT_EQ("8,shop_-1_-1,0", Setting("@ONCE_BUTTONS"));
    TfGameView::ResetOnceButtons();
    game.Frames(2);
    EXPECT_EQ("8,shop_-1_-1,1", Setting("@ONCE_BUTTONS"));
}

// --- Banner ------------------------------------------------------------------------------------------------

class Banners : public testing::Test {
  protected:
    Banners() {
        banner_->SetLocation(0, 0);
        banner_->SetSize(240, 50);
    }
    ~Banners() override {
        // The assets are opened on an empty folder, so that they no longer refer to folder_ when
        // the members are destroyed after this body.
        const support::TempFolder nothing;
        host::assets::Open(nothing.Path().string());
    }

    void Pack(std::initializer_list<Text> images) {
        JarWriter archive;
        archive.Add(u"friend_banner.txt", Bytes{'h', 'i'});
        // Every image gets the same picture, since the tests tell banners apart by their number
        // and not by their pixels.
        const host::Bitmap picture{80, 25, std::vector<host::Pixel>(80 * 25)};
        for (const Text& name : images)
            archive.Add(name, host::images::EncodePng(picture));
        Bytes file = archive.Build();
        Encrypter::Encode(file);
        host::files::Write((folder_.Path() / "Data" / "banner.dat").string(), file);
        host::assets::Open(folder_.Path().string());
    }
    /// The number of the one that is shown after that time, or -1.
    int Show(int seconds) {
        host::clock::Advance(host::clock::kTicksPerSecond * seconds);
        banner_->ClearTouchComponent();
        banner_->BeginTouchRegist(g_);
        banner_->Draw(g_);
        banner_->EndTouchRegist(g_);
        // The banner registers its area under id 0 with its number as the value, and has no such
        // area when it shows nothing.
        const Ref<TouchComponent> area = banner_->GetComponentId(0);
        return area ? area->value : -1;
    }

    support::TempFolder folder_;
    TestGame game_;
    const Ref<TfGameBanner> banner_ = Make<TfGameBanner>();
    Graphics g_;
};

TEST_F(Banners, TakeTurnsAndBeginWithTheFriends) {
    Pack({u"friend_banner_00.png", u"lumbra_banner_01.png"});
    EXPECT_EQ(0, Show(0));
    // A turn lasts 20 seconds inclusive: after 20 it is still 0, one second more brings 3, and 21
    // further seconds lead back to 0.
    EXPECT_EQ(0, Show(20));
    EXPECT_EQ(3, Show(1));
    EXPECT_EQ(0, Show(21));
}

TEST_F(Banners, NeedNoArchive) {
    EXPECT_EQ(-1, Show(0));
    Pack({u"friend_banner_00.png"});
    EXPECT_EQ(0, Show(0));  // it is looked for in each frame
    banner_->SetLocation(0, 240);
    EXPECT_EQ(-1, Show(0));  // below the screen
}

TEST_F(Banners, OfferNothingWithoutAdvertsBeforeTheGame) {
    Pack({u"friend_banner_00.png", u"ad_off_banner_00.png"});
    game_.Forms().Push(Make<TfFormBase>(FormStyles::Title));
    game_.Frame();
    EXPECT_EQ(0, Show(0));
    EXPECT_EQ(-1, Show(21));  // no other is left
    // The empty turn doesn't last: the next draw is back at 0 although no time has passed.
    EXPECT_EQ(0, Show(0));
}

}  // namespace
}  // namespace tarvex::framework
