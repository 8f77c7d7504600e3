#pragma once

#include <functional>

namespace tarvex {

using Job = std::function<void()>;

/// Runs the job on the thread that owns all objects: at once when this is it, else at its next frame. With
/// wait, returns after the job and throws what the job threw.
void RunOnUiThread(const Job& job, bool wait = true);

/// The application tells how; until then every job runs at once.
void SetUiThreadRunner(std::function<void(const Job& job, bool wait)> runner);

}  // namespace tarvex
