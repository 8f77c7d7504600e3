/*
 * Shows short texts on a form as components that rise, fade and remove themselves. No list is kept
 * here: the toasts on a form are found by going through its components, and the Name of each one
 * is its message. Add uses them to find a place, OnUpdate then moves a toast and ends its life,
 * and OnDraw takes the fade from the same starting time. All of it goes by the clock in
 * milliseconds, not by counted updates.
 */
#include "framework/widgets/components/ToastComponent.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/port/JSystem.h"
#include "base/types/Graph.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

// The fade is part of the life, not added to it: it runs from 1500 to 2000 ms.
constexpr int kLifeMs = 2000, kFadeMs = 500;
constexpr int kLineHeight = 12;

std::vector<Ref<ToastComponent>> ToastsOn(const FormBase& form) {
    std::vector<Ref<ToastComponent>> toasts;
    for (const Ref<UIComponent>& component : form.Components.List()) {
        if (Ref<ToastComponent> toast = As<ToastComponent>(component)) toasts.push_back(std::move(toast));
    }
    return toasts;
}

}  // namespace

// The message becomes the component's Name, which Add and TryAdd compare and OnDraw draws.
ToastComponent::ToastComponent(Text message, int color)
    : ComponentBase(std::move(message)),
      color_(color),
      time_(port::JSystem::CurrentTimeMillis()),
      lastTime_(time_) {}

// The first toast starts at half the height, later ones a line below the lowest. On a game 240
// high, one at 120 puts the next at 132.
bool ToastComponent::Add(const Ref<FormBase>& form, const Text& message, int color) {
    const tarvex::Size game = TfGameView::GameSize();
    auto y = static_cast<float>(game.Height / 2);
    const std::vector<Ref<ToastComponent>> toasts = ToastsOn(*form);
    const auto lowest = std::ranges::max_element(
        toasts, {}, [](const Ref<ToastComponent>& toast) { return toast->Position().Y; });
    if (lowest != toasts.end()) {
        y = std::max(y, (*lowest)->Position().Y + kLineHeight);
        // Stops a repeated message from piling up at the lower edge: at a height of 240, nothing
        // is added when y is over 210 and the lowest toast says the same. Another text is still
        // added.
        if ((*lowest)->Name == message && y > static_cast<float>(game.Height - 30)) return true;
    }
    const auto toast = Make<ToastComponent>(message, color);
    form->AddComponent(toast, DisplayModes::Float, 10);
    toast->SetPosition({static_cast<float>(game.Width / 2), y, 0});
    return true;
}

bool ToastComponent::TryAdd(const Ref<FormBase>& form, const Text& message, int color) {
    const auto isShown = [&](const Ref<ToastComponent>& toast) { return toast->Name == message; };
    if (std::ranges::any_of(ToastsOn(*form), isShown)) return false;
    // Add can't drop the message here, since no toast on the form has the same text.
    return Add(form, message, color);
}

Ref<FormBase> ToastComponent::GetToastForm() {
    const FormManagerBase& forms = Checked(FormManagerBase::GetInstance());
    // Goes from the last form down, and falls back on the top form when none is usable.
    for (int i = forms.GetFormsNum(); --i >= 0;) {
        if (FormManagerBase::CheckUsable(forms.GetForm(i))) return forms.GetForm(i);
    }
    return forms.GetTopForm();
}

void ToastComponent::Clear() {
    const FormManagerBase& forms = Checked(FormManagerBase::GetInstance());
    for (int i = 0; i < forms.GetFormsNum(); i++) {
        for (const Ref<ToastComponent>& toast : ToastsOn(*forms.GetForm(i)))
            toast->Dispose();
    }
}

void ToastComponent::OnUpdate() {
    const std::int64_t now = port::JSystem::CurrentTimeMillis(), age = now - time_;
    // A negative age means that the clock was set back; without this test the toast would stay
    // until the clock caught up.
    if (age > kLifeMs || age < 0 || Checked(FormManagerBase::GetInstance()).GetTopForm() != Form)
        return Dispose();
    const PointF& position = Position();
    // One unit for each 100 ms, so 20 in a whole life, however often updates come.
    SetPosition({position.X, position.Y - static_cast<float>(now - lastTime_) / 100, 0});
    lastTime_ = now;
}

void ToastComponent::OnDraw(Graphics& g, float x, float y, float /*width*/, float /*height*/) {
    Font::PushLocalizeSetting(false);
    g.PushFont(10);
    // Undoes both pushes in reverse order on every way out.
    const Finally pop([&] {
        g.PopFont();
        Font::PopLocalizeSetting();
    });
    const auto age = static_cast<int>(port::JSystem::CurrentTimeMillis() - time_);
    // Before 1500 ms the time given is negative and the fade hasn't begun; at 1750 ms it is 250 of
    // 500.
    const int alpha = Graph::Easing(255, 0, kFadeMs, age - (kLifeMs - kFadeMs));
    const Color color = color_;
    const auto draw = [&](float dx, float dy, int argb) {
        g.DrawString(Name, x + dx, y + dy, Graphics::ANCHOR_CENTER, argb);
    };
    // The shadow isn't given the fading alpha, so it is left out as soon as the text fades. Its
    // colour is a quarter of the text's: 255 becomes 63.
    if (alpha == 255) {
        const int shadow = Color(color.R() >> 2, color.G() >> 2, color.B() >> 2);
        draw(0, 0.5f, shadow);
        draw(0.5f, 0.5f, shadow);
        draw(0.5f, 0, shadow);
    }
    draw(0, 0, Color(color.R(), color.G(), color.B(), alpha));
}

}  // namespace tarvex::framework
