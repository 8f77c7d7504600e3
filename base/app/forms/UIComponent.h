#pragma once

#include "base/app/forms/IComponentContainer.h"
#include "base/app/forms/UIOffscreen.h"
#include "base/input/Keypad.h"
#include "base/input/TouchValue.h"
#include "base/port/Core.h"
#include "base/types/Point.h"
#include "base/types/Size.h"

#include <any>
#include <functional>
#include <memory>
#include <vector>

namespace tarvex {

class FormBase;
class Graphics;
class SurfaceBase;
struct TouchEvent;

/// A part of a screen that draws and updates itself, takes touches and holds further parts.
///
/// A form updates its components last added first, each before its children, and draws them first added
/// first, each under its children. What was never drawn isn't updated; the first draw updates it.
class UIComponent : public std::enable_shared_from_this<UIComponent>, public IComponentContainer {
  public:
    using DisplayModes = tarvex::DisplayModes;
    enum class KeyInputModes { Disable, Modeless, Modal };
    using PreUpdateDelegate = std::function<void(UIComponent&)>;
    using PreDrawDelegate = std::function<void(UIComponent&, Graphics&, SurfaceBase*)>;

    explicit UIComponent(Text name);
    virtual ~UIComponent();

    /// "WorldComponent", say: of the class itself.
    virtual Text ClassName() const { return u"UIComponent"; }

    /// The one whose code runs; null when none's. `Temporarily current(UIComponent::Current, this);`
    static inline UIComponent* Current = nullptr;
    /// While it is on, requests to draw anew are dropped.
    static inline bool RefreshLock = false;

    Text Name;
    FormBase* Form = nullptr;       // whose tree holds it
    UIComponent* Parent = nullptr;  // null at the top of a form's list
    bool Enable = false;            // takes input; whoever makes the component turns it on
    int Layer = 0;
    int BackColor = 0, ForeColor = 0;  // ARGB
    KeyInputModes KeyInputMode = KeyInputModes::Disable;
    int Alpha = 255;  // of itself and all its children
    DisplayModes DisplayMode = DisplayModes::Form;
    DisplayModes DefaultDisplayMode = DisplayModes::Form;
    int DefaultLayer = 0;
    bool RenderEnable = true;  // of its picture
    bool Origin = true;        // relative to the drawing origin, else from the screen's corner
    std::any Tag, Option;      // the owner's own
    PreUpdateDelegate PreUpdate;
    PreDrawDelegate PreDraw;
    UIOffscreen Offscreen{*this};

    const PointF& Position() const noexcept { return position_; }
    void SetPosition(const PointF& position);
    void SetPosition(float x, float y, float width, float height);
    const SizeF& Size() const noexcept { return size_; }
    void SetSize(const SizeF& size);
    bool Visible() const noexcept { return visible_; }
    void SetVisible(bool visible);
    /// Its own keys while its key input is modal, else null.
    tarvex::Keypad* Keypad() noexcept { return KeyInputMode == KeyInputModes::Modal ? &keypad_ : nullptr; }

    void Draw(Graphics& g);
    void Draw(Graphics& g, float x, float y, float width, float height);
    void Update(bool forceUpdate = false);

    /// Takes it out of its form and its parent and disposes the children.
    virtual void Dispose();
    bool IsDispose() const noexcept { return isDispose_; }
    /// How many containers hold it.
    int Holds() const noexcept;

    /// False: the touch ends here.
    bool DoTouchEvent(TouchEvent& e);
    TouchValue DoGetTouchValue(int type, int index);
    bool DoSetTouchValue(int type, int value);

    void RemoveComponent(const Ref<UIComponent>& component) override;
    // The containers call these.
    void InvokeAddComponent(IComponentContainer& parent);
    void InvokeRemoveComponent(IComponentContainer& parent);
    /// It ends.
    void ForgetContainer(IComponentContainer& parent) noexcept;

    /// Draws the static layer of its picture again.
    void Refresh() noexcept { refresh_ = refresh_ || !RefreshLock; }
    /// The picture is shown blurred.
    bool Blur() const;
    void SetBlur(bool blur);
    // The picture calls these.
    void OffscreenLayout(int& width, int& height, int& format, int& filterMode);
    bool StaticRender(Graphics& g, tarvex::Offscreen& offscreen);
    bool DynamicRender(Graphics& g, tarvex::Offscreen& offscreen);

  protected:
    virtual void PositionChanged() {}
    virtual void SizeChanged() {}
    virtual void VisibleChanged() {}
    virtual void OnDispose() {}
    virtual void OnPreDraw(Graphics& /*g*/, SurfaceBase* /*surface*/) {}
    virtual void OnDraw(Graphics& /*g*/, float /*x*/, float /*y*/, float /*width*/, float /*height*/) {}
    virtual void OnPreUpdate() {}
    virtual void OnUpdate() {}
    virtual bool OnTouchEvent(TouchEvent& /*e*/) { return true; }
    virtual TouchValue GetTouchValue(int /*type*/, int /*index*/) { return TouchValue::Empty; }
    virtual bool SetTouchValue(int /*type*/, int /*value*/) { return false; }
    virtual void OnOffscreenLayout(int& /*width*/, int& /*height*/, int& /*format*/, int& /*filterMode*/) {}
    virtual void OnStaticRender(Graphics& /*g*/, tarvex::Offscreen& /*offscreen*/) {}
    virtual void OnDynamicRender(Graphics& /*g*/, tarvex::Offscreen& /*offscreen*/) {}
    virtual void OnAddComponent(IComponentContainer& /*parent*/) {}
    virtual void OnRemoveComponent(IComponentContainer& /*parent*/) {}

    void Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) override;

  private:
    void LeaveForm(const FormBase& form) noexcept;

    int drawCall_ = 0;  // draws while visible
    PointF position_{0, 0, 0};
    SizeF size_{0, 0};
    bool refresh_ = false, forceRender_ = false;
    bool visible_ = true, isDispose_ = false;
    tarvex::Keypad keypad_{this};
    /// Every container that has it in its list, to leave them in the end.
    struct Holder {
        std::weak_ptr<IComponentContainer> container;
        int holds;  // adds less removes

        const IComponentContainer* Get() const noexcept { return container.lock().get(); }
    };
    std::vector<Holder> parentContainers_;
};

}  // namespace tarvex
