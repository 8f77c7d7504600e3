#pragma once

#include "base/resources/Tarvexlib.h"
#include "host/Assets.h"
#include "host/Dialogs.h"
#include "host/Display.h"
#include "host/Files.h"
#include "host/Gpu.h"
#include "host/Images.h"
#include "host/Input.h"
#include "host/sdl/InputEvents.h"
#include "tests/base/app/App.h"

#include <cstdlib>

namespace tarvex {

/// A form with something to see on it.
class Scenery : public FormBase {
  public:
    Scenery() : FormBase(1) {}

    void Draw(Graphics& g) override {
        g.FillRect(0, 0, 1000, 1000, Graphics::GetColorOfRGB(140, 190, 120));
        for (int i = 0; i < 40; ++i) {
            g.FillRect(static_cast<float>(i % 5 * 60 + 10), static_cast<float>(i / 5 * 60 + 10), 40, 40,
                       Graphics::GetColorOfRGB(200, 120 + i * 3, 90));
        }
    }
};

/// A player with a phone: the game fills the screen at the scale that fits, and scripts of the host move
/// fingers and keys. With the variable PICTURES set to a folder, pictures of the screen are kept there; with
/// CONTENT set to the program's content, they have the library's own windows.
class Phone : public testing::Test {
  protected:
    explicit Phone(int width = 480, int height = 800) {
        host::program::StartHeadless(width, height);
        host::input::ReleaseAll();
        host::dialogs::Toast("", false);  // one that stays would take the first key
        app_.surfaces_.GetSurfaceList().SetElementAt(surface_, 0);
        surface_->SetSize(width, height);
        surface_->SetScaleRatio(app_.GetScaleRatio());
        Canvas::GetInstance().SetInputGuard(0);
        app_.Start();
        if (const char* content = std::getenv("CONTENT")) {
            host::assets::Open(content);
            Tarvexlib::Load();
        }
        app_.forms_.Push(below_);
        Frames(12);  // an application that has just started is deaf to fingers
    }
    ~Phone() override { Config::GUI_DIALOG = Config::GUI_INPUTPANEL = false; }

    /// As the host's loop does it: the picture before stays until the next one is painted.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            host::clock::Advance(host::clock::kTicksPerSecond / 30);
            host::input::BeginFrame(host::display::Width(), host::display::Height(), 1 / 30.f);
            app_.HostUpdate();
            app_.HostLateUpdate();
            app_.HostRenderTargets();
            host::gpu::SetTarget(host::gpu::kScreen);
            host::gpu::Clear({.depth = true, .color = true, .stencil = true});
            if (!host::input::Touches().empty()) app_.HostGui(false);
            app_.HostGui(true);
        }
    }

    void Play(const std::string& script, int frames) {
        host::files::Write("script.txt", script);
        host::input::LoadScript("script.txt");
        Frames(frames);
    }

    /// Places are pixels from the top left.
    static int At(int x, int y) {
        const host::Pixel p = Picture().At(x, host::display::Height() - 1 - y);
        return Graphics::GetColorOfRGB(p.r, p.g, p.b);
    }

    static void KeepPicture(const std::string& name) {
        const char* folder = std::getenv("PICTURES");
        if (!folder) return;
        host::files::Write(std::string(folder) + "/" + name + ".png", host::images::EncodePng(Picture()));
    }

    static host::Bitmap Picture() {
        return host::gpu::ReadPixels(host::gpu::kScreen,
                                     {0, 0, host::display::Width(), host::display::Height()});
    }

    class GameView : public TestSurface {
      public:
        Text ClassName() const override { return u"GameView"; }
        bool IsGameView() const override { return true; }
        void Draw(Graphics& g) override {
            g.SetRenderRect(GetX(), GetY(), GetWidth(), GetHeight());
            g.Scale(GetScaleRatio());
            TestSurface::Draw(g);
            g.Scale(100);
            g.ClearRenderRect();
        }
    };

    TestApp app_;
    const Ref<GameView> surface_ = Make<GameView>();
    const Ref<FormBase> below_ = Make<Scenery>();
};

}  // namespace tarvex
