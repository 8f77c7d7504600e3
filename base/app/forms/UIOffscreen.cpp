/*
 * Makes, replaces and drops the picture that a component draws itself into. A changed setting
 * leads to ResetOffscreen, which disposes the old picture and may create another, whose callbacks
 * lead back to the component for its layout, static layer and dynamic layer. The component's half
 * then decides whether the dynamic layer needs drawing at all.
 */
#include "base/app/forms/UIOffscreen.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/app/forms/UIComponent.h"
#include "base/graphics/Offscreen.h"
#include "base/resources/Image.h"

#include <utility>

namespace tarvex {

UIOffscreen::~UIOffscreen() {
    if (Object) Object->Dispose();
}

void UIOffscreen::SetEnable(bool enable) {
    // std::exchange returns the old value, so setting what is already set keeps the picture.
    if (std::exchange(enable_, enable) != enable) ResetOffscreen();
}

void UIOffscreen::SetDensity(int density) {
    if (std::exchange(density_, density) != density) ResetOffscreen();
}

void UIOffscreen::SetOrder(int order) {
    if (std::exchange(order_, order) != order) ResetOffscreen();
}

Ref<Image> UIOffscreen::Image() const {
    return Object ? Object->Image() : nullptr;
}

void UIOffscreen::Render() {
    if (Object) Object->Render();
}

void UIOffscreen::ResetOffscreen() {
    // Object is null before the old picture is disposed, so nothing that runs meanwhile can reach
    // it through here.
    if (const Ref<Offscreen> before = std::exchange(Object, nullptr)) before->Dispose();
    if (!enable_ || com_.Holds() == 0) return;
    // The callbacks keep a bare pointer to this object, so the picture must not call them once it
    // is gone.
    Object = Offscreen::CreateOffscreen(
        [this](Graphics& g, Offscreen& target) { return com_.DynamicRender(g, target); },
        [this](Graphics& g, Offscreen& target) { return com_.StaticRender(g, target); },
        [this](int& width, int& height, int& format, int& filterMode) {
            com_.OffscreenLayout(width, height, format, filterMode);
        },
        order_, density_);
}

// --- The component's side ----------------------------------------------------------------------------------

void UIComponent::OffscreenLayout(int& width, int& height, int& format, int& filterMode) {
    // Defaults first, so that the hook can change any of them.
    width = ToInt(size_.Width);
    height = ToInt(size_.Height);
    format = static_cast<int>(Image::Format::ARGB32);
    filterMode = static_cast<int>(Image::Filter::Point);
    OnOffscreenLayout(width, height, format, filterMode);
}

bool UIComponent::StaticRender(Graphics& g, tarvex::Offscreen& offscreen) {
    OnStaticRender(g, offscreen);
    return true;
}

/// A component of a covered form keeps its last picture until it is asked to refresh it.
bool UIComponent::DynamicRender(Graphics& g, tarvex::Offscreen& offscreen) {
    if (!std::exchange(forceRender_, false)) {
        // Returning here leaves refresh_ set: the request waits until the component can be
        // rendered.
        if (!Form || drawCall_ == 0 || !RenderEnable) return false;
        const FormManagerBase* forms = FormManagerBase::GetInstance();
        if (!refresh_ && !offscreen.IsEmpty() && (!forms || forms->GetTopForm() != Form)) return false;
    }
    offscreen.DrawAnew(BackColor);
    if (refresh_) offscreen.RenderStatics();
    OnDynamicRender(g, offscreen);
    refresh_ = false;
    return true;
}

bool UIComponent::Blur() const {
    return Offscreen.Object && Offscreen.Object->Blur();
}

void UIComponent::SetBlur(bool blur) {
    if (!Offscreen.Object) return;
    // Blur() must be asked before SetBlur changes it. The forced render skips the tests in
    // DynamicRender once, so even a covered form gets a new picture.
    if (!blur && Blur()) forceRender_ = true;
    Offscreen.Object->SetBlur(blur);
}

}  // namespace tarvex
