#pragma once

#include "framework/core/TfFormBase.h"
#include "game/shell/Screens.h"

#include <vector>

namespace game {

/// While it lives, a blank form opens in place of the screen, and what it was opened with is noted.
template <class Screen>
struct Opened : std::vector<Screen> {
    Opened() {
        screens::factory<Screen> = [this](const Screen& screen) {
            this->push_back(screen);
            return Make<TfFormBase>(FormStyles::Dialog);
        };
    }
    Opened(const Opened&) = delete;
    ~Opened() { screens::factory<Screen> = real; }

    std::function<Ref<TfFormBase>(const Screen&)> real = screens::factory<Screen>;
};

}  // namespace game
