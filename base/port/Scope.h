#pragma once

#include <utility>

namespace port {

/// Runs its action when the scope ends, whichever way: `Finally pop([&] { graphics.PopClip(); });`
template <class Action>
class [[nodiscard]] Finally {
  public:
    explicit Finally(Action action) : action_(std::move(action)) {}
    Finally(const Finally&) = delete;
    Finally& operator=(const Finally&) = delete;
    ~Finally() { action_(); }

  private:
    Action action_;
};

/// Gives a variable another value until the scope ends.
template <class T>
class [[nodiscard]] Temporarily {
  public:
    template <class U>
    Temporarily(T& variable, U&& value)
        : variable_(variable), before_(std::exchange(variable, std::forward<U>(value))) {}
    Temporarily(const Temporarily&) = delete;
    Temporarily& operator=(const Temporarily&) = delete;
    ~Temporarily() { variable_ = std::move(before_); }

  private:
    T& variable_;
    T before_;
};

}  // namespace port
