#pragma once

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Config.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "host/Program.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace tarvex {

/// What happened, in order.
using Steps = std::vector<std::string>;

/// A surface as large as the screen that shows the forms.
class TestSurface : public SurfaceBase {
  public:
    TestSurface() { SetSize(240, 240); }

    Text ClassName() const override { return u"TestSurface"; }
    void Draw(Graphics& g) override { FormManagerBase::GetInstance()->Draw(g); }
    void OnTouchEvent(TouchEvent& /*e*/) override {}
    bool IsGameSurface() const override { return true; }
    void RotateClear() override {}
};

class TestSurfaces : public SurfaceManagerBase {
  public:
    TestSurfaces() { GetSurfaceList().Add(surface_); }

    void DrawComponents(Graphics& /*g*/) override {}  // nobody looks for touch areas in a picture

    const Ref<TestSurface> surface_ = Make<TestSurface>();

  protected:
    void AdjustSurfaceLayout() override {}
};

/// The application with a form manager and one surface; the test is the host.
class TestApp : public IApplication {
  public:
    TestApp() {
        host::program::StartHeadless(240, 240);
        host::files::OpenDataFolder("data");
        host::clock::UseVirtual(1'600'000'000'000);
        Config::ENGINE_EDITOR = Config::DEBUG = Config::PRINT = false;
        Config::GUI_DIALOG = false;
        Config::FRAMEWORK = Config::ASIA_FONT_SCALE = false;  // as a game of the framework leaves it
        Canvas::GetInstance().SetSurfaceManager(&surfaces_);
    }
    ~TestApp() override { Canvas::GetInstance().SetSurfaceManager(nullptr); }

    /// One frame as the host runs it.
    void Frame() {
        host::clock::Advance(host::clock::kTicksPerSecond / 30);
        HostUpdate();
        HostLateUpdate();
        HostRenderTargets();
        if (Canvas::IsFingerTouch()) HostGui(false);
        HostGui(true);
    }
    void Start() {
        HostCreate();
        HostStart();
    }

    using IApplication::ExecuteUIMethods;
    FormManagerBase forms_;
    TestSurfaces surfaces_;

  protected:
    void OnUpdate() override { forms_.Execute(); }
    void OnDraw() override { forms_.OnDraw(); }
};

/// A form that notes its steps, "name.Step", and answers as it is told.
class TestForm : public FormBase {
  public:
    TestForm(std::string name, Steps& steps) : FormBase(1), name_(std::move(name)), steps_(steps) {}

    Text ClassName() const override { return Text::FromUtf8(name_); }
    bool Init() override { return Note(".Init", onInit); }
    bool Update() override { return Note(".Update", onUpdate); }
    void Draw(Graphics& /*g*/) override { steps_.push_back(name_ + ".Draw"); }
    bool Resume() override { return Note(".Resume", nullptr); }
    void Suspend() override { steps_.push_back(name_ + ".Suspend"); }
    bool Finish() override { return Note(".Finish", onFinish); }
    bool ProcessEvent(const AppEvent& /*evt*/) override {
        steps_.push_back(name_ + ".Event");
        return takesEvents;
    }
    bool ProcessBackKey() override {
        steps_.push_back(name_ + ".Back");
        return takesEvents;
    }
    bool IsShowLowerForm() const override { return showsLower; }

    using Answer = std::function<bool()>;
    Answer onInit, onUpdate, onFinish;
    bool takesEvents = false, showsLower = false;

  private:
    bool Note(const char* step, const Answer& answer) {
        steps_.push_back(name_ + step);
        return !answer || answer();
    }

    std::string name_;
    Steps& steps_;
};

}  // namespace tarvex
