#include "base/input/TouchComponent.h"

#include <algorithm>

namespace tarvex {

Ref<TouchComponent> TouchComponent::Copy(const TouchComponent& other) {
    const auto copy = Make<TouchComponent>(other);
    copy->hasCount = 0;
    if (other.option) {
        copy->option = Make<TouchOption>(*other.option);
        copy->option->hasCount = 0;
    }
    return copy;
}

int TouchComponent::GetPriority() const noexcept {
    if (option) {
        if (option->flag & TouchOption::FLAG_TOP_PRIORITY) return 3;
        if (option->flag & TouchOption::FLAG_MAX_PRIORITY) return 2;
        if (option->flag & TouchOption::FLAG_MIN_PRIORITY) return 0;
    }
    return hasCount < 1 ? 1 : -10;
}

// By insertion: the areas are nearly in order, and std::stable_sort allocates in every frame.
void SortByPriority(std::vector<Ref<TouchComponent>>& areas) {
    for (auto area = areas.begin(); area != areas.end(); ++area) {
        const int priority = (*area)->GetPriority();
        if (area == areas.begin() || (*std::prev(area))->GetPriority() <= priority) continue;
        const auto place = std::find_if(areas.begin(), area, [&](const Ref<TouchComponent>& other) {
            return other->GetPriority() > priority;
        });
        std::rotate(place, area, std::next(area));
    }
}

}  // namespace tarvex
