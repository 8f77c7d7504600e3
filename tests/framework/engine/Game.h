/*
 * Runs a complete game without a window for tests, with the test in the role of the host. The
 * constructor binds the test types, starts the headless host and a virtual clock, and then creates
 * the game, which opens the form that boot returns. After that nothing moves until the test asks
 * for a frame, and each frame advances the clock by the same amount. NotingForm writes its calls
 * into a list of the test and runs optional callbacks, through which tests act from inside a step.
 */
#pragma once

#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Config.h"
#include "framework/core/FormManager.h"
#include "framework/core/TfAppData.h"
#include "framework/core/TfFormBase.h"
#include "framework/data/TfSaveManager.h"
#include "framework/engine/TarvexEngine.h"
#include "framework/engine/TfMain.h"
#include "host/Clock.h"
#include "host/Dialogs.h"
#include "host/Program.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

namespace tarvex::framework {

/// What happened, in order.
using Steps = std::vector<std::string>;

class TestSaves : public SaveManagerOf<TfSystemData, TfSaveData> {
  protected:
    Bytes OnPack(int /*index*/) override { return {}; }
};

/// A whole game that starts with the form of `boot`; the test is the host.
class TestGame : public TfMain {
  public:
    explicit TestGame(std::function<Ref<TfFormBase>()> boot =
                          [] { return Make<TfFormBase>(FormStyles::Game); })
        : TfMain([] {
              TarvexEngine::Types::SaveManager.Bind<TestSaves>();
              TarvexEngine::Types::AppData.Bind<Data>();
          }) {
        // Has to be stored before the host starts the game, because Data::Construct calls it.
        boot_ = std::move(boot);
        host::program::StartHeadless(240, 240);
        host::clock::UseVirtual(1'600'000'000'000);
        Config::ENGINE_EDITOR = Config::DEBUG = Config::PRINT = Config::GUI_DIALOG = false;
        HostCreate();
        HostStart();
    }
    // The canvas is a singleton and outlives the game, so it must not keep pointing to a surface
    // manager that a derived game owns.
    ~TestGame() override { Canvas::GetInstance().SetSurfaceManager(nullptr); }

    void Frame() {
        // A twentieth of a second, so 20 frames make one second of game time.
        host::clock::Advance(host::clock::kTicksPerSecond / 20);
        HostUpdate();
        HostLateUpdate();
        HostGui(true);
    }
    void Frames(int count) {
        while (count-- > 0)
            Frame();
    }
    /// Frames until it holds; workers run meanwhile.
    bool Until(const std::function<bool()>& condition) {
        // Each round sleeps one real millisecond for the workers but moves the game clock by 50
        // ms. The bound keeps a condition that never holds from hanging the test.
        for (int i = 0; i < 20'000 && !condition(); i++) {
            JThread::Sleep(1);
            Frame();
        }
        // Asked once more, so running out of rounds gives false.
        return condition();
    }

    static FormManager& Forms() { return FormManager::GetInstance(); }

  private:
    struct Data : TfAppData {
        void Construct() { TarvexEngine::GetInstance().Start(boot_()); }
    };
    // Static, because Data is created through the binding and has no reference to the game. A
    // newer game replaces the function of an earlier one.
    static inline std::function<Ref<TfFormBase>()> boot_;
};

/// Notes its steps, "name.Step".
class NotingForm : public TfFormBase {
  public:
    NotingForm(std::string name, Steps& steps, FormStyles style = FormStyles::Game)
        : TfFormBase(style), name_(std::move(name)), steps_(steps) {}

    Text ClassName() const override { return Text::FromUtf8(name_); }
    bool Init() override { return Note(".Init", onInit); }
    bool Update() override { return Note(".Update", onUpdate); }
    void Draw(Graphics& g) override {
        steps_.push_back(name_ + ".Draw");
        if (onDraw) onDraw(g);
    }
    bool Finish() override { return Note(".Finish", onFinish); }

    std::function<void()> onInit, onUpdate, onFinish;
    std::function<void(Graphics&)> onDraw;

  private:
    bool Note(const char* step, const std::function<void()>& action) {
        // Noted before the action runs, so a step whose action throws is in the list as well.
        steps_.push_back(name_ + step);
        if (action) action();
        return true;
    }

    std::string name_;
    Steps& steps_;
};

}  // namespace tarvex::framework
