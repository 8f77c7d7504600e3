#pragma once

#include "base/app/IApplication.h"

namespace tarvex {

/// Calls the step after each frame's update, until it returns true or the application ends.
inline void StartRoutine(std::function<bool()> step) {
    IApplication& app = Checked(IApplication::GetCurrentApp());
    const auto routine = std::make_shared<std::function<bool()>>(std::move(step));
    app.AddUpdated(routine.get(), [&app, routine] {
        bool isDone = true;  // also when it throws
        const Finally end([&] {
            if (isDone) app.RemoveUpdated(routine.get());
        });
        isDone = (*routine)();
    });
}

}  // namespace tarvex
