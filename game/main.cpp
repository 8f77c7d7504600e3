#include "base/app/FormManagerBase.h"
#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/io/AssetReader.h"
#include "base/port/Config.h"
#include "base/resources/Tarvexlib.h"
#include "game/TestCard.h"
#include "host/Assets.h"
#include "host/Display.h"

#include <algorithm>
#include <memory>
#include <string_view>

namespace game {
namespace {

using namespace tarvex;

struct MyConfig : Config {
    static constexpr bool ENGINE_EDITOR = false, DEBUG = false, DEBUG_CMD = false, SHOW_DEBUG = false,
                          SHOW_FPS = false;
    static constexpr bool GUI_INPUTPANEL = true, FORM_LANGUAGESELECT = true;
    static constexpr int TOUCH_EFFECT_FPS = 30;
};

class Surface : public SurfaceBase {
  public:
    Text ClassName() const override { return u"GameView"; }
    void Draw(Graphics& g) override {
        g.SetRenderRect(GetX(), GetY(), GetWidth(), GetHeight());
        g.Scale(GetScaleRatio());
        const Finally done([&] {
            g.Scale(100);
            g.ClearRenderRect();
        });
        FormManagerBase::GetInstance()->Draw(g);
    }
    void OnTouchEvent(TouchEvent& /*e*/) override {}
    bool IsGameSurface() const override { return true; }
    bool IsGameView() const override { return true; }
    void RotateClear() override {}
};

class Surfaces : public SurfaceManagerBase {
  public:
    Surfaces() { GetSurfaceList().Add(Make<Surface>()); }

    void DrawComponents(Graphics& /*g*/) override {}

  protected:
    void AdjustSurfaceLayout() override {
        const Ref<SurfaceBase> view = GetSurfaceList().FirstElement();
        view->SetSize(host::display::Width(), host::display::Height());
        view->SetScaleRatio(IApplication::GetCurrentApp()->GetScaleRatio());
    }
};

/// The site where the shop will stand. It counts touches, which shows that the frame is alive.
class Site : public FormBase {
  public:
    Site() : FormBase(1) {}

    Text ClassName() const override { return u"Site"; }
    void Draw(Graphics& g) override {
        SurfaceBase& view = port::Checked(SurfaceManagerBase::CurrentSurface());
        const int width = view.GetGameWidth(), height = view.GetGameHeight();
        g.FillRect(0, 0, static_cast<float>(width + 1), static_cast<float>(height + 1),
                   Graphics::GetColorOfRGB(150, 196, 122));
        const auto x = static_cast<float>(width / 2 - 100), y = static_cast<float>(height / 2 - 50);
        Tarvexlib::DrawWindow(g, x, y, 200, 100);
        g.DrawString(u"開店準備中", x + 100, y + 5, Graphics::ANCHOR_CENTER, Tarvexlib::COLOR_TITLE);
        g.DrawString(Concat(u"応援 ", touches_, u" 回"), x + 100, y + 50, Graphics::ANCHOR_CENTER,
                     Tarvexlib::COLOR_TEXT);
        view.AddTouchComponent(1, 0, 0, width, height, 0,
                               TouchOption::Create()->OnTouchEvent([this](TouchEvent& e) {
                                   if (e.type == TouchEvent::TYPE_CLICK) ++touches_;
                               }));
    }

  private:
    int touches_ = 0;
};

class Application : public IApplication {
  public:
    ~Application() override { Canvas::GetInstance().SetSurfaceManager(nullptr); }

  protected:
    void OnCreate() override {
        host::display::SetTitle("Game");
        Canvas::GetInstance().SetSurfaceManager(&surfaces_);
        forms_.SetTargetFps(30);
        forms_.ChangeCurrentForm(Make<Site>());
    }
    void OnUpdate() override {
        host::display::SetTargetFrameRate(forms_.GetTargetFps());
        forms_.Execute();
    }
    void OnDraw() override { forms_.OnDraw(); }

  private:
    FormManagerBase forms_;
    Surfaces surfaces_;
};

}  // namespace
}  // namespace game

int main(int argc, char** argv) {
    char** const end = argv + argc;
    if (std::remove(argv, end, std::string_view("--card")) != end) return game::RunTestCard(argc - 1, argv);
    game::MyConfig::Create<game::MyConfig>();
    return tarvex::RunApplication(argc, argv, [] {
        host::assets::Require("Data/xls");
        tarvex::AssetReader::SetSecurity(true);
        return std::make_unique<game::Application>();
    });
}
