/*
 * Carries a form's identity, soft labels, frame rates and components, and hands stack requests to
 * the manager that holds it. Until a manager takes the form, its soft labels are ignored and its
 * stack requests change nothing. Changes to labels and to the component list go through
 * RunOnUiThread, because a form's steps may run on a worker while frames are drawn. Lookups start
 * with the form's own components and then reach the floating ones of the other forms in the stack.
 */
#include "base/app/forms/FormBase.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/app/forms/UIComponent.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"

#include <atomic>
#include <limits>
#include <utility>

namespace tarvex {
namespace {

std::atomic<std::int64_t> lastSerial = 0;

}  // namespace

FormBase::FormBase(int id) : serial_(++lastSerial), id_(id) {}

FormBase::~FormBase() {
    for (const Ref<UIComponent>& component : Components.List()) {
        component->ForgetContainer(*this);
    }
}

bool FormBase::CheckMainWindow() const {
    return !Config::FRAMEWORK;
}

bool FormBase::Push(const Ref<FormBase>& form) {
    // Without a manager nothing is pushed and the answer is still true, so the result doesn't tell
    // whether the form is on a stack.
    return !formManager_ || formManager_->Push(Self(this), form);
}

bool FormBase::Pop() {
    return !formManager_ || formManager_->Pop(Self(this));
}

void FormBase::SetSoftLabel(Text left, Text right, Text soft3, Text soft4) {
    if (!CheckUsable()) return;
    // Here and below: a form's Init and Finish may run on a worker, while the frames go on.
    const auto set = [&] {
        leftSoftLabel_ = std::move(left);
        rightSoftLabel_ = std::move(right);
        softLabel3_ = std::move(soft3);
        softLabel4_ = std::move(soft4);
        Canvas::GetInstance().SetSoftLabel(leftSoftLabel_, rightSoftLabel_, softLabel3_, softLabel4_);
    };
    RunOnUiThread(std::ref(set));  // a copy would be allocated, in every frame
}

void FormBase::SetFrameRate(int frameRate, int updateFrameRate, bool frameSkip) noexcept {
    frameRate_ = frameRate;
    // An update rate of -1 follows the frame rate: (30, -1) gives 30 and 30, while (30, 60) keeps
    // 60 updates.
    updateFrameRate_ = updateFrameRate == -1 ? frameRate : updateFrameRate;
    frameSkip_ = frameSkip;
}

void FormBase::UpdateComponents() {
    for (int i = Components.Size(); --i >= 0;) {
        // With five components, if the update of index 4 removes three, indices 3 and 2 are
        // skipped and the loop goes on at 1.
        if (i >= Components.Size()) continue;  // one of them took others away
        const Ref<UIComponent> component = Components[i];
        if (component->DisplayMode != DisplayModes::Float) component->Update(false);
    }
}

void FormBase::DrawComponents(Graphics& g) {
    DrawComponents(g, std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
}

void FormBase::DrawComponents(Graphics& g, int beginLayer, int lastLayer) {
    for (int i = 0; i < Components.Size(); ++i) {
        const Ref<UIComponent> component = Components[i];
        if (component->DisplayMode == DisplayModes::Form && component->Layer >= beginLayer &&
            component->Layer <= lastLayer)
            component->Draw(g);
    }
}

void FormBase::Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) {
    RunOnUiThread([&] {
        // Mode, layer and owner are set before InvokeAddComponent, so the component finds itself
        // fully attached there.
        component->DisplayMode = mode;
        component->Layer = layer;
        Components.Add(component);
        component->Form = this;
        component->InvokeAddComponent(*this);
    });
}

void FormBase::RemoveComponent(const Ref<UIComponent>& component) {
    // A reference of its own, since the argument may be the very list element that the removal
    // destroys.
    const Ref<UIComponent> hold = component;
    RunOnUiThread([&] { hold->InvokeRemoveComponent(*this); });
}

Ref<UIComponent> FormBase::Find(const Match& match) const {
    if (Ref<UIComponent> found = IComponentContainer::Find(match)) return found;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    for (int i = 0; forms && i < forms->GetFormsNum(); ++i) {
        const Ref<FormBase> form = forms->GetForm(i);
        if (form == this) continue;
        // The base class search is named outright. The virtual Find would walk through all forms
        // again from each form.
        Ref<UIComponent> found = form->IComponentContainer::Find([&](const Ref<UIComponent>& component) {
            return component->DisplayMode == DisplayModes::Float && match(component);
        });
        if (found) return found;
    }
    return nullptr;
}

}  // namespace tarvex
