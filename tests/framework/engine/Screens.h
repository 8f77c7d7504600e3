#pragma once

#include "framework/core/FormEngine.h"
#include "framework/world/surfaces/TfGameView.h"
#include "tests/framework/engine/Game.h"

#include <initializer_list>

namespace tarvex::framework {

/// Shows the components that are added to it.
class ComponentForm : public TfFormBase {
  public:
    ComponentForm() : TfFormBase(FormStyles::Game) {}
    bool Update() override {
        UpdateComponents();
        return true;
    }
    void Draw(Graphics& g) override { DrawComponents(g); }
};

/// A game of 240 x 240 units with the view on which windows and their touch areas lie.
class ScreenGame : public TestGame {
  public:
    ScreenGame() {
        screen_.GetSurfaceList().Add(Make<View>());
        Canvas::GetInstance().SetSurfaceManager(&screen_);
        Frame();
    }

    /// One after the other, each for one frame.
    void Press(std::initializer_list<int> keys) {
        for (const int key : keys) {
            Canvas::GetInstance().KeyClick(key);
            Frames(2);
        }
    }

    /// On top, in a form of its own that has been updated.
    template <class Engine>
    Ref<Engine> Open(Ref<Engine> engine, FormStyles style = FormStyles::Dialog) {
        engine->ShowForm(style);
        Frames(2);
        return engine;
    }

  private:
    struct View : TfGameView {
        View() { SetSize(240, 240); }
        void Draw(Graphics& g) override { FormManager::GetInstance().Draw(g); }
    };
    struct Surfaces : SurfaceManagerBase {
        void AdjustSurfaceLayout() override {}
    };
    Surfaces screen_;
};

}  // namespace tarvex::framework
