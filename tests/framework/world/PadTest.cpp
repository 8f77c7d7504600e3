#include "framework/world/surfaces/TfGamePad.h"

#include "base/app/IApplication.h"
#include "framework/widgets/R.h"
#include "framework/widgets/TfSoftLabel.h"
#include "framework/world/surfaces/SurfaceManager.h"
#include "framework/world/surfaces/TfGameBanner.h"
#include "framework/world/surfaces/TfGameView.h"
#include "framework/world/surfaces/TfTouchEffect.h"
#include "host/Assets.h"
#include "host/Images.h"
#include "host/Settings.h"
#include "tests/framework/core/Game.h"
#include "tests/support/PackedContent.h"

#include <fstream>

namespace tarvex::framework {
namespace {

/// A game with its real surfaces on a screen of that size.
class PadGame : public TestGame {
  public:
    PadGame(int width, int height) {
        host::program::StartHeadless(width, height);
        host::assets::Open(support::PackedContent());
        using Types = TarvexEngine::Types;
        Types::GameView.Bind<TfGameView>();
        Types::GamePad.Bind<TfGamePad>();
        Types::GameBanner.Bind<TfGameBanner>();
        Types::TouchEffect.Bind<TfTouchEffect>();
        SurfaceManager::Install();
        GameScreen::GetInstance().Setup();
        Canvas::GetInstance().SetSurfaceManager(SurfaceManager::GetInstance());
        Frames(3);
    }
    ~PadGame() override { SurfaceManager::Uninstall(); }

    static TfGamePad& Pad() { return *TfGamePad::GetInstance(); }

    void Keep(const char* name) {
        const char* folder = std::getenv("PICTURES");
        if (!folder) return;
        const auto png = host::images::EncodePng(
            host::gpu::ReadPixels(host::gpu::kScreen, {0, 0, GetWidth(), GetHeight()}));
        std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary)
            .write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    }
};

/// Shows two soft keys, and perhaps a third.
struct KeysForm : TfFormBase {
    KeysForm() : TfFormBase(FormStyles::Game) {}
    void OnUpdateSoftLabel(int& softL, int& softR, int& softM) override {
        softL = TfSoftLabel::KETTEI;
        softR = TfSoftLabel::MODORU;
        softM = third;
    }
    void Draw(Graphics& g) override {
        g.FillRect(0, 0, 2000, 2000, Graphics::GetColorOfRGB(120, 170, 90));
        if (onDraw) onDraw(g);
    }
    int third = TfSoftLabel::EMPTY;
    std::function<void(Graphics&)> onDraw;
};

class GamePad : public testing::Test {
  protected:
    static constexpr int kWidth = 540, kHeight = 960;  // 2.25 pixels a unit

    PadGame game_{kWidth, kHeight};
};

TEST(PadPictures, InEachStyle) {
    for (const bool portrait : {true, false}) {
        PadGame game(portrait ? 540 : 960, portrait ? 960 : 540);
        TfSoftLabel::LabelColor = Graphics::BLACK;
        FormManager::GetInstance().Push(Make<KeysForm>());
        game.Frames(3);
        game.Keep(portrait ? "pad-plain" : "pad-overlap");
        if (!portrait) continue;
        PadGame::Pad().PullFullPad = true;
        game.Frames(2);
        game.Keep("pad-full");
        PadGame::Pad().PullFullPad = false;
        TfGamePad::DefaultStyle = TfGamePad::Styles::Tiny;
        game.Frames(2);
        game.Keep("pad-tiny");
        TfGamePad::DefaultStyle = TfGamePad::Styles::Plain;
    }
}

}  // namespace
}  // namespace tarvex::framework
