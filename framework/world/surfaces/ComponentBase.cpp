/*
 * Gives a component its first size and state, finds the container that is current, and measures
 * the time between two calls.
 */
#include "framework/world/surfaces/ComponentBase.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/port/JSystem.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {

ComponentBase::ComponentBase(Text name) : UIComponent(std::move(name)) {
    UIComponent::SetSize(TfGameView::GameSize());
    Enable = true;
}

IComponentContainer* ComponentBase::CurrentContainer() {
    if (UIComponent::Current) return UIComponent::Current;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    return forms ? forms->GetCurrentForm().Get() : nullptr;
}

std::int64_t StepClock::Next() {
    const std::int64_t now = JSystem::CurrentTimeMillis();
    // The first call gives 100, as `lastTime_` is still 0; a clock that was set back gives 0.
    return std::clamp<std::int64_t>(now - std::exchange(lastTime_, now), 0, 100);
}

}  // namespace tarvex::framework
