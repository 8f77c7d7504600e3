#include "base/input/TouchComponent.h"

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

}  // namespace tarvex
