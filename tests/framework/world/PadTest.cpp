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

TEST(GamePad, LooksLikeThis) {
    for (const bool portrait : {true, false}) {
        PadGame game(portrait ? 540 : 960, portrait ? 960 : 540);
        Canvas::GetInstance().SetSoftLabel(u"決定", u"戻る", nullptr, nullptr);
        game.Frames(2);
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
