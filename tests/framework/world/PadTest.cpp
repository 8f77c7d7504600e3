/*
 * Checks the touch pad at the pixels of a device. Scripts tap and slide on the screen, KeysForm
 * notes the keys and soft keys that reach its Update, and the notes are compared as text. PadGame
 * clears them before each script, so a result holds only what happened in the frames of that
 * script. After a change of labels, style or config the tests let frames pass, so that the pad can
 * take it up before it is touched.
 */
#include "framework/world/surfaces/TfGamePad.h"

#include "base/input/SteamInputManager.h"
#include "base/port/Config.h"
#include "framework/core/TfSoftLabel.h"
#include "framework/world/surfaces/TfGameView.h"
#include "host/Settings.h"
#include "tests/framework/engine/DeviceGame.h"

namespace tarvex::framework {
namespace {

/// Shows soft keys and notes the keys that are pressed.
class KeysForm : public TfFormBase {
  public:
    KeysForm() : TfFormBase(FormStyles::Game) {}

    bool Update() override {
        Canvas& canvas = Canvas::GetInstance();
        for (const auto& [name, key] : {std::pair("left", Canvas::KEY_LEFT),
                                        {"up", Canvas::KEY_UP},
                                        {"right", Canvas::KEY_RIGHT},
                                        {"select", Canvas::KEY_SELECT}}) {
            // Each note ends in a space, so a slide over two keys reads "up right ", in the order
            // in which they came.
            if (canvas.CheckKeyPulse(key)) noted += std::string(name) + " ";
        }
        for (const SoftButton& label : {TfSoftLabel::KETTEI, TfSoftLabel::MODORU, TfSoftLabel::MENU}) {
            if (label) noted += label.Name.ToUtf8() + " ";
        }
        return true;
    }
    void Draw(Graphics& g) override { g.FillRect(0, 0, 2000, 2000, Graphics::GetColorOfRGB(120, 170, 90)); }

    std::string noted;
    // EMPTY leaves the middle key out. Another label shows up once the form has been asked for its
    // labels again, a few frames later.
    int third = TfSoftLabel::EMPTY;

  protected:
    void OnUpdateSoftLabel(int& softL, int& softR, int& softM) override {
        softL = TfSoftLabel::KETTEI;
        softR = TfSoftLabel::MODORU;
        softM = third;
    }
};

class PadGame : public DeviceGame {
  public:
    PadGame(int width, int height) : DeviceGame(width, height) {
        TfSoftLabel::LabelColor = Graphics::BLACK;
        Forms().Push(form_);
        Frames(15);
    }
    /// What the form noted meanwhile.
    std::string Play(const std::string& script, int frames) {
        form_->noted.clear();
        DeviceGame::Play(script, frames);
        return form_->noted;
    }
    static TfGamePad& Pad() { return *TfGamePad::GetInstance(); }

    const Ref<KeysForm> form_ = Make<KeysForm>();
};

TEST(GamePad, PressesKeysInEachStyle) {
    using Styles = TfGamePad::Styles;
    PadGame game(540, 960);  // 2 pixels a unit
    EXPECT_EQ(PadGame::Pad().Style, Styles::Plain);
    game.Keep("pad-plain");
    EXPECT_EQ(game.Play("1 tap 70 865\n", 8), "決定 ");
    EXPECT_EQ(game.Play("1 tap 470 865\n", 8), "戻る ");
    game.form_->third = TfSoftLabel::MENU;
    game.Frames(2);
    EXPECT_EQ(game.Play("1 tap 270 865\n", 8), "メニュー ");
    game.form_->third = TfSoftLabel::EMPTY;
    game.Frames(2);

    // The key that pulls out the arrows, and their way back
    EXPECT_EQ(game.Play("1 tap 270 920\n", 8), "");
    EXPECT_EQ(PadGame::Pad().Style, Styles::Full);
    // The style that the player pulls out is kept in the settings, as 1 with the arrows and 0
    // without them.
    EXPECT_EQ(host::settings::GetText("@GAMEPAD_SETTING"), "1");
    game.Keep("pad-full");
    EXPECT_EQ(game.Play("1 tap 270 820\n", 8), "select ");
    // One finger slides from arrow to arrow.
    EXPECT_EQ(game.Play("1 press 270 746\n4 move 370 840\n7 release\n", 12), "up right ");
    // Lifting the finger has to release the key that it slid onto, not just the one where it came
    // down.
    EXPECT_FALSE(Canvas::GetInstance().CheckKeyState(Canvas::KEY_RIGHT));
    EXPECT_EQ(game.Play("1 tap 50 920\n", 8), "");
    EXPECT_EQ(PadGame::Pad().Style, Styles::Plain);
    EXPECT_EQ(host::settings::GetText("@GAMEPAD_SETTING"), "0");

    // DefaultStyle belongs to the class and not to this pad, so it gets its old value back when
    // the test ends.
    const Temporarily style(TfGamePad::DefaultStyle, Styles::Tiny);
    game.Frames(2);
    game.Keep("pad-tiny");
    EXPECT_EQ(game.Play("1 tap 45 910\n", 8), "決定 ");
    EXPECT_EQ(game.Play("1 tap 500 910\n", 8), "戻る ");
}

TEST(GamePad, LiesOverTheViewInLandscape) {
    PadGame game(960, 540);
    EXPECT_EQ(PadGame::Pad().Style, TfGamePad::Styles::Overlap);
    game.Keep("pad-overlap");
    EXPECT_EQ(game.Play("1 tap 65 500\n", 8), "決定 ");
    EXPECT_EQ(game.Play("1 tap 890 500\n", 8), "戻る ");
}

TEST(GamePad, ShowsTwoDevelopersKeysAboveTheSoftKeysWhenAskedTo) {
    PadGame game(960, 540);
    const Temporarily debug(Config::DEBUG, true), twoKeys(Config::PTW, true);
    TfGamePad& pad = PadGame::Pad();
    pad.SetGLRender(true);
    // Forms are popped until one is left, with frames in between for each pop to take effect.
    while (game.Forms().GetFormsNum() > 1) {
        game.Forms().GetDownForm()->Pop();
        game.Frames(2);
    }
    game.Frames(2);
    const float scale = pad.GetScaleRatio() / 100;
    // The key is found from the lower right corner, 12 units to the left and 50 up. Scripts count
    // in pixels, so both are scaled.
    const int x = ToInt(scale * static_cast<float>(pad.GetGameWidth() - 12)),
              y = ToInt(scale * static_cast<float>(pad.GetGameHeight() - 50));
    // There is no release in this script, because CheckTouch below asks about a finger that is
    // still down.
    game.Play(Concat(u"1 press ", x, u" ", y, u"\n").ToUtf8(), 4);
    EXPECT_TRUE(pad.CheckTouch(TfGamePad::ID_SKIP, Canvas::KEY_4));
    game.Play("1 release\n", 4);
}

TEST(GamePad, AThirdKeyToTheWebLeavesTheLeftOneItsPlace) {
    PadGame game(480, 800);
    const Rect left = PadGame::Pad().LeftSoftRect;
    // Two empty places would compare as equal below and prove nothing.
    ASSERT_FALSE(left.IsEmpty());
    game.form_->third = TfSoftLabel::Regist(u"web");
    game.Frames(3);
    EXPECT_EQ(left, PadGame::Pad().LeftSoftRect);
}

TEST(GamePad, TakesItsKeyModeFromADevelopersSetting) {
    PadGame game(480, 800);
    host::settings::SetText("JOYSTICK_EMULATION", "joystick");
    const Finally forget([] { host::settings::DeleteKey("JOYSTICK_EMULATION"); });
    // The stored setting alone changes nothing; it counts only while ENGINE_EDITOR is set.
    EXPECT_EQ(PadGame::Pad().GetKeyMode(), TfGamePad::KeyModes::None);
    const Temporarily editor(Config::ENGINE_EDITOR, true);
    EXPECT_EQ(PadGame::Pad().GetKeyMode(), TfGamePad::KeyModes::Joystick);
    game.Frames(2);
}

TEST(DesktopStoresButton, IsTouchedWhereItIsDrawn) {
    struct Form : KeysForm {
        void Draw(Graphics& g) override {
            KeysForm::Draw(g);
            // DrawButton passes the area it wants touched to this function, which notes it and
            // registers nothing. As long as no button is drawn, area stays Rect::Null.
            SteamInputManager::DrawButton(
                g, 100, 60, 7, [this](Graphics&, int, int x, int y, int w, int h, int, Ref<TouchOption>) {
                    area = {x, y, w, h};
                    return nullptr;
                });
        }
        Rect area = Rect::Null;
    };
    PadGame game(240, 400);
    const auto form = Make<Form>();
    game.Forms().Push(form);
    game.Frames(3);
    EXPECT_FALSE(form->area) << "in other builds";
    const Temporarily<int> store(Config::APPLI_TYPE, Config::APPLITYPE_STEAM);
    game.Frames(2);
    game.Keep("store-button");
    ASSERT_EQ(form->area, Rect(100, 60, 48, 16));
    const auto isGround = [](int x, int y) {
        const int top = TfGameView::GetInstance()->GetY();
        // Rows are read from the bottom of the screen, which is 400 high, so row y of the view is
        // 399 - top - y: with top at 0, row 68 is read at 331. A green of 170 is the ground that
        // KeysForm paints.
        return host::gpu::ReadPixels(host::gpu::kScreen, {x, 399 - top - y, 1, 1}).At(0, 0).g == 170;
    };
    // The button covers 100 to 147 across and 60 to 75 down, so 103 and 144 lie just inside, while
    // 97, 151 and row 79 lie just outside.
    EXPECT_FALSE(isGround(103, 68) || isGround(144, 68));
    EXPECT_TRUE(isGround(97, 68) && isGround(151, 68) && isGround(124, 79));
}

}  // namespace
}  // namespace tarvex::framework
