/*
 * Provides a small running app for tests that drive the engine frame by frame. Stage puts a game
 * view on the first surface, starts the app and pushes its form before the body of a test runs.
 * StageForm keeps what touches write and lets a test draw below or above its components. Thing and
 * Ground stand in for the contents of a world, with hooks that a test can fill and fixed answers
 * that are easy to calculate with.
 */
#pragma once

#include "framework/engine/TarvexEngine.h"
#include "framework/world/TfFukidashi.h"
#include "framework/world/WorldComponent.h"
#include "framework/world/WorldMap.h"
#include "framework/world/surfaces/TfGameView.h"
#include "framework/world/surfaces/TfTouchEffect.h"
#include "tests/base/app/App.h"

#include <map>
#include <string>

namespace tarvex::framework {

/// Draws and updates its components, and keeps the values that touches write.
class StageForm : public FormBase {
  public:
    StageForm() : FormBase(1) {}

    bool Update() override {
        UpdateComponents();
        return true;
    }
    void Draw(Graphics& g) override {
        if (beforeDraw) beforeDraw(g);
        DrawComponents(g);
        if (onDraw) onDraw(g);
    }
    // A type that was never written reads as 0, and reading adds it to the map. The index is
    // ignored, so there is one value for each type.
    int GetTouchValue(int type, int /*index*/) override { return values[type]; }
    void SetTouchValue(int type, int value) override { values[type] = value; }

    std::map<int, int> values;
    std::function<void(Graphics&)> beforeDraw, onDraw;
};

/// A form on the game view, which is as large as the screen.
class Stage : public testing::Test {
  protected:
    Stage() {
        TarvexEngine::Types::Fukidashi.SetDefault<TfFukidashi>();
        TarvexEngine::Types::TouchEffect.SetDefault<TfTouchEffect>();
        view_ = Make<TfGameView>();
        view_->SetSize(240, 240);
        // At 100 a unit is one pixel, so touches and areas can be given in the same numbers.
        view_->SetScaleRatio(100);
        app_.surfaces_.GetSurfaceList().SetElementAt(view_, 0);
        app_.Start();
        app_.forms_.Push(form_);
        Frames(2);
    }

    void Frames(int count) {
        while (count-- > 0)
            app_.Frame();
    }

    // Members are made in this order, so the app is there before the form is made.
    TestApp app_;
    Ref<TfGameView> view_;
    const Ref<StageForm> form_ = Make<StageForm>();
};

/// A thing that notes what the world asks of it.
class Thing : public WorldObject {
  public:
    explicit Thing(std::string name = "", std::string* notes = nullptr, int flags = Flags::All)
        : WorldObject(flags), name_(std::move(name)), notes_(notes) {}

    Text ClassName() const override { return u"Thing"; }
    float GetFriction() const override { return friction; }

    std::function<void()> onControl, onUpdate, onRender, onRemoved;
    float friction = 0;

  protected:
    void OnControl() override { Note('c', onControl); }
    void OnUpdate() override { Note('u', onUpdate); }
    void OnDynamicRender(Graphics& /*g*/) override { Note('r', onRender); }
    void OnWorldRemoved() override { Note('x', onRemoved); }

  private:
    // The note comes before the action, so whatever the action notes follows it. A thing named "a"
    // writes "ac " when it is controlled. The notes aren't owned: they may be null, and otherwise
    // have to outlive the thing.
    void Note(char step, const std::function<void()>& action) {
        if (notes_) *notes_ += name_ + step + " ";
        if (action) action();
    }

    std::string name_;
    std::string* notes_;
};

/// Flat ground in cells of 20, raised by 5.
class Ground : public WorldMap {
  public:
    Text ClassName() const override { return u"Ground"; }
    float GetDepthPosition(const PointF& position) const override { return position.X + position.Y; }
    bool IsDeluxDepth() const override { return true; }
    int GetFloorHeight(float /*x*/, float /*y*/) const override { return 5; }
    Location GetCellLocation(float x, float y, bool /*touch*/) const override {
        return {ToInt(x / 20), ToInt(y / 20)};
    }
};

}  // namespace tarvex::framework
