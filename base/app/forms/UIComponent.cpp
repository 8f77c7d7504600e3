/*
 * Draws and updates a tree of UI components, passes touches to them and keeps count of the
 * containers that hold each one. Drawing places a component, gives it a first update if it has
 * never been drawn, and goes on to its children; Update walks down the same tree. Adding and
 * removing change the holds in parentContainers_, and when none is left, Dispose takes the
 * component out of its containers and disposes its children. Enable is changed for the length of a
 * draw, so the value seen inside one may not be the component's own.
 */
#include "base/app/forms/UIComponent.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"

#include <algorithm>
#include <utility>

namespace tarvex {

UIComponent::UIComponent(Text name) : Name(std::move(name)) {}

UIComponent::~UIComponent() {
    // Children may live on in another container or reference, and their Parent would point to a
    // dead object.
    for (const Ref<UIComponent>& child : Components.List()) {
        child->ForgetContainer(*this);
    }
}

void UIComponent::SetPosition(const PointF& position) {
    position_ = position;
    PositionChanged();
}

void UIComponent::SetSize(const SizeF& size) {
    size_ = size;
    SizeChanged();
}

// Draw comes through here each time, so both hooks run even when nothing has moved.
void UIComponent::SetPosition(float x, float y, float width, float height) {
    SetPosition({x, y, 0});
    SetSize({width, height});
}

void UIComponent::SetVisible(bool visible) {
    visible_ = visible;
    VisibleChanged();
}

// --- Drawing ---------------------------------------------------------------------------------------------

void UIComponent::Draw(Graphics& g) {
    const auto self = weak_from_this().lock();  // it may remove itself
    const Temporarily current(Current, this);
    const bool enable = Enable, absolute = !Origin;
    const Font font = g.GetFont();
    if (absolute) g.PushOrigin(0, 0, false);
    // Runs on each way out, exceptions included. A change that a hook makes to Enable during the
    // draw is undone too.
    const Finally restore([&] {
        if (absolute) g.PopOrigin();
        g.SetFont(font);
        Enable = enable;
    });

    g.SetFont(Font());
    SurfaceBase* const surface = SurfaceManagerBase::CurrentSurface();
    // The hooks come before the inner Draw tests visible_, so they can still show or hide the
    // component for this draw.
    OnPreDraw(g, surface);
    if (PreDraw) PreDraw(*this, g, surface);

    // For this draw only: what lies under another form takes no touches.
    if (DisplayMode != DisplayModes::Float) {
        // The parent's Enable is already the one for this draw, so a root switched off under
        // another form switches off its whole tree.
        if (Parent) {
            Enable = Parent->Enable;
        } else if (const FormManagerBase* forms = FormManagerBase::GetInstance();
                   forms && forms->GetTopForm() != Form) {
            Enable = false;
        }
    }

    if (Alpha == 255) {
        Draw(g, position_.X, position_.Y, size_.Width, size_.Height);
        return;
    }
    // Alpha 128 weighs the component with 128 and what is behind it with 127. The mode is popped
    // before the origin and the font are restored.
    g.PushRenderMode(Graphics::OP_ADD, Alpha, 255 - Alpha);
    const Finally pop([&] { g.PopRenderMode(); });
    Draw(g, position_.X, position_.Y, size_.Width, size_.Height);
}

void UIComponent::Draw(Graphics& g, float x, float y, float width, float height) {
    if (!visible_) return;
    SetPosition(x, y, width, height);
    // The count goes up before Update runs, which would otherwise return early at a drawCall_ of
    // 0. So OnUpdate comes before the first OnDraw if the component is enabled.
    if (drawCall_++ == 0) {
        Update(false);
        if (Offscreen.Enable()) Offscreen.Render();
    }
    // A fully transparent component is still placed and updated, but neither it nor its children
    // are drawn.
    if (Alpha <= 0) return;

    SurfaceBase* const surface = SurfaceManagerBase::CurrentSurface();
    if (!surface || Enable) {
        OnDraw(g, x, y, width, height);
    } else {
        // A disabled component draws without registering touches. The old setting is back before
        // the children draw, as each goes by its own Enable.
        const bool regist = surface->registTouch();
        surface->SetTouchRegistEnable(false);
        const Finally restore([&] { surface->SetTouchRegistEnable(regist); });
        OnDraw(g, x, y, width, height);
    }

    // The size is read each time and the child is held, because drawing may change the list.
    for (int i = 0; i < Components.Size(); ++i) {
        const Ref<UIComponent> child = Components[i];
        if (child->DisplayMode == DisplayModes::Form) child->Draw(g);
    }
}

// The keypad and the pre-update hooks run even for a component that is hidden, disabled or not yet
// drawn. forceUpdate lifts that test for this component only; the children are tested as usual.
void UIComponent::Update(bool forceUpdate) {
    const auto self = weak_from_this().lock();
    if (tarvex::Keypad* keypad = Keypad()) keypad->DecideKeyState();
    OnPreUpdate();
    if (PreUpdate) PreUpdate(*this);
    if (!forceUpdate && (!Enable || !visible_ || drawCall_ == 0)) return;
    {
        const Temporarily current(Current, this);
        tarvex::Keypad*& slot = Canvas::GetInstance().CurrentKeypadSlot();
        // During OnUpdate the component's own keypad is the current one; without one, the slot
        // keeps what it had.
        const Temporarily keypad(slot, Keypad() ? Keypad() : slot);
        OnUpdate();
    }
    for (int i = 0; i < Components.Size(); ++i) {
        const Ref<UIComponent> child = Components[i];
        if (child->DisplayMode != DisplayModes::Float) child->Update(false);
    }
}

// --- Touches ---------------------------------------------------------------------------------------------

bool UIComponent::DoTouchEvent(TouchEvent& e) {
    return !Enable || OnTouchEvent(e);
}

TouchValue UIComponent::DoGetTouchValue(int type, int index) {
    return Enable ? GetTouchValue(type, index) : TouchValue::Empty;
}

bool UIComponent::DoSetTouchValue(int type, int value) {
    return Enable && SetTouchValue(type, value);
}

// --- The tree --------------------------------------------------------------------------------------------

void UIComponent::Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) {
    // The nearest form up the tree. A floating component is handed over to it, and this component
    // doesn't become its Parent.
    FormBase* form = nullptr;
    for (const UIComponent* node = this; node && !form; node = node->Parent) {
        form = node->Form;
    }
    if (mode == DisplayModes::Float && form) {
        form->AddComponent(component, mode, layer);
        return;
    }
    component->DisplayMode = mode;
    component->Layer = layer;
    Components.Add(component);
    // Parent and Form are set before InvokeAddComponent, so OnAddComponent can use them.
    component->Parent = this;
    if (form) component->Form = form;
    component->InvokeAddComponent(*this);
}

void UIComponent::RemoveComponent(const Ref<UIComponent>& component) {
    // The argument may be an element of the very list that Dispose takes it from.
    const Ref<UIComponent> hold = component;
    hold->InvokeRemoveComponent(*this);
}

int UIComponent::Holds() const noexcept {
    int holds = 0;
    for (const Holder& holder : parentContainers_) {
        if (holder.Get()) holds += holder.holds;
    }
    return holds;
}

// Added twice to one container, a component has 2 holds: the first removal leaves 1, the second 0,
// and only then is it disposed.
void UIComponent::InvokeAddComponent(IComponentContainer& parent) {
    const auto holder = std::ranges::find(parentContainers_, &parent, &Holder::Get);
    if (holder == parentContainers_.end()) {
        parentContainers_.push_back({parent.WeakContainer(), 1});
    } else {
        ++holder->holds;
    }
    OnAddComponent(parent);
    Offscreen.ResetOffscreen();
}

void UIComponent::InvokeRemoveComponent(IComponentContainer& parent) {
    const auto holder = std::ranges::find(parentContainers_, &parent, &Holder::Get);
    if (holder != parentContainers_.end() && holder->holds > 0) --holder->holds;
    OnRemoveComponent(parent);
    if (Holds() == 0) Dispose();
    Offscreen.ResetOffscreen();
}

// For a container that is going away: the component drops its holds there but isn't disposed, even
// if none are left.
void UIComponent::ForgetContainer(IComponentContainer& parent) noexcept {
    std::erase_if(parentContainers_, [&](const Holder& holder) { return holder.Get() == &parent; });
    if (Parent == &parent) Parent = nullptr;
    if (Form && Form == &parent) LeaveForm(*Form);
}

void UIComponent::LeaveForm(const FormBase& form) noexcept {
    if (Form == &form) Form = nullptr;
    // The children carry their own pointers to the form.
    for (const Ref<UIComponent>& child : Components.List()) {
        child->LeaveForm(form);
    }
}

void UIComponent::Dispose() {
    const auto self = weak_from_this().lock();  // the lists may be the last that hold it
    // The list is emptied first, so nothing called from here finds old holds. The inner loop also
    // removes repeated entries.
    for (const Holder& holder : std::exchange(parentContainers_, {})) {
        const auto container = holder.container.lock();
        while (container && container->Components.RemoveElement(this)) {
        }
    }
    Form = nullptr;
    Parent = nullptr;
    // Goes backwards because a child's Dispose takes it out of this list; the test inside covers a
    // disposal that removed several.
    for (int i = Components.Size(); --i >= 0;) {
        if (i >= Components.Size()) continue;
        const Ref<UIComponent> child = Components[i];
        child->Dispose();
    }
    // Parent and Form are already null and the children disposed when OnDispose runs.
    OnDispose();
    isDispose_ = true;
}

}  // namespace tarvex
