#pragma once

#include "base/app/forms/AppEvent.h"
#include "base/app/forms/FormModes.h"
#include "base/app/forms/IComponentContainer.h"
#include "base/input/TouchValue.h"
#include "base/port/Core.h"

#include <cstdint>
#include <memory>

namespace tarvex {

class FormManagerBase;
class Graphics;

/// One screen or overlay on the form stack. The form manager calls its steps: Init until it returns true,
/// then each frame Update (of the top form only) until it returns true, and Draw; after Pop, Finish until it
/// returns true.
class FormBase : public std::enable_shared_from_this<FormBase>,
                 public TouchValueAccessor,
                 public IComponentContainer {
  public:
    static constexpr int FORMID_CONTROLLER = 200, FORMID_LANGUAGESELECT = 201, FORMID_GAMEOVER = 202;
    static constexpr int FORMID_DIALOG = 203, FORMID_SPLASH = 204, FORMID_TROPHY = 205, FORMID_SOCIAL = 206;

    explicit FormBase(int id);
    ~FormBase() override;

    /// "TitleForm", say: of the class itself.
    virtual Text ClassName() const { return u"FormBase"; }
    /// For developers.
    virtual Text ToString() const { return ClassName(); }

    // --- Steps -------------------------------------------------------------------------------------------

    virtual bool Init() { return true; }
    virtual bool Update() { return true; }
    virtual void Draw(Graphics& /*g*/) {}
    /// The application comes back from the background, or goes there.
    virtual bool Resume() { return true; }
    virtual void Suspend() {}
    virtual bool Finish() { return true; }

    /// True keeps the event or the key from the forms below.
    virtual bool ProcessEvent(const AppEvent& /*evt*/) { return false; }
    virtual bool ProcessBackKey() { return !CheckMainWindow(); }

    /// On top, it loads or opens by itself, and does so to the end also when the player looks elsewhere.
    virtual bool IsArriving() const { return false; }

    int GetTouchValue(int /*type*/, int /*index*/) override { return 0; }
    void SetTouchValue(int /*type*/, int /*value*/) override {}

    virtual bool CheckMainWindow() const;
    /// Nothing below it needs drawing, unless it lets the forms below show through.
    virtual bool IsFilledScreen() const { return CheckMainWindow(); }
    virtual bool IsShowLowerForm() const { return false; }

    // --- The stack ---------------------------------------------------------------------------------------

    int GetId() const noexcept { return id_; }
    /// One of FormModes.
    int GetProcessMode() const noexcept { return formProcMode_; }
    void SetProcessMode(int mode) noexcept { formProcMode_ = mode; }
    /// Initialised and not finishing.
    bool IsAlive() const noexcept {
        return formProcMode_ > FormModes::MODE_INIT && formProcMode_ < FormModes::MODE_FINISH;
    }
    bool CheckUsable() const noexcept { return formManager_ && formProcMode_ != FormModes::MODE_FINISH; }
    /// The other form comes right above this one.
    bool Push(const Ref<FormBase>& form);
    bool Pop();
    /// Closes it at once, as the player does by going back. Whatever it has begun is then complete or undone.
    virtual void Leave() { Pop(); }

    /// Ignored while the form isn't on the stack.
    void SetSoftLabel(Text left, Text right, Text soft3 = nullptr, Text soft4 = nullptr);
    const Text& GetLeftSoftLabel() const noexcept { return leftSoftLabel_; }
    const Text& GetRightSoftLabel() const noexcept { return rightSoftLabel_; }
    const Text& GetSoftLabel3() const noexcept { return softLabel3_; }
    const Text& GetSoftLabel4() const noexcept { return softLabel4_; }

    /// Wanted while it is on top; -1 leaves it to the manager. With frameSkip, updates catch up after a slow
    /// frame.
    void SetFrameRate(int frameRate, int updateFrameRate = -1, bool frameSkip = false) noexcept;
    void SetFrameRate(bool frameSkip) noexcept { frameSkip_ = frameSkip; }
    int GetFrameRate() const noexcept { return frameRate_; }
    int GetUpdateFrameRate() const noexcept { return updateFrameRate_; }
    bool IsFrameSkip() const noexcept { return frameSkip_; }

    // --- Components. A form calls these from its own Update and Draw. -------------------------------------

    void UpdateComponents();
    void DrawComponents(Graphics& g);
    void DrawComponents(Graphics& g, int layer) { DrawComponents(g, layer, layer); }
    /// Both ends belong to it.
    void DrawComponents(Graphics& g, int beginLayer, int lastLayer);
    void RemoveComponent(const Ref<UIComponent>& component) override;

    int continuousUpdate_ = 0;    // frames in a row in which it was updated
    bool updated_ = false;        // once at least
    bool opensByItself_ = false;  // the player didn't ask for it
    bool followsPlayer_ = false;  // it has come up over what he had opened
    /// Tells forms apart, also after their end.
    const std::int64_t serial_;

  protected:
    void Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) override;
    /// Then also the floating components of the other forms.
    Ref<UIComponent> Find(const Match& match) const override;

    /// Null until the first push.
    FormManagerBase* formManager_ = nullptr;

  private:
    friend class FormManagerBase;

    int id_;
    Text leftSoftLabel_ = u"", rightSoftLabel_ = u"", softLabel3_, softLabel4_;
    int formProcMode_ = FormModes::MODE_INIT;
    int frameRate_ = -1, updateFrameRate_ = -1;
    bool frameSkip_ = false;
};

}  // namespace tarvex
