#pragma once

#include "base/port/Core.h"

#include <concepts>

namespace tarvex::framework {

/// A class that a game may replace by its own: whoever needs an object of it makes it here. `Args` are what
/// its constructor takes.
template <class Base, class... Args>
class TypeWrapper {
  public:
    /// From now on a T is made. A class that doesn't derive from the present one changes nothing, so the most
    /// derived one wins in whatever order they come.
    template <class T>
    void Bind() {
        static_assert(std::derived_from<T, Base>);
        if (create_ && !isBaseOf_(&Throw<T>)) return;
        create_ = [](Args... args) -> Ref<Base> { return Make<T>(std::forward<Args>(args)...); };
        isBaseOf_ = &Catches<T>;
    }

    /// Throws InvalidOperationException before the first Bind.
    Ref<Base> Create(Args... args) const {
        if (!create_) throw port::InvalidOperationException(u"no class bound");
        return create_(std::forward<Args>(args)...);
    }

    explicit operator bool() const noexcept { return create_ != nullptr; }

  private:
    // A handler for pointers to a class also catches those to classes derived from it.
    template <class T>
    static void Throw() {
        throw static_cast<T*>(nullptr);
    }
    template <class T>
    static bool Catches(void (*raise)()) {
        try {
            raise();
        } catch (T*) {
            return true;
        } catch (...) {
        }
        return false;
    }

    Ref<Base> (*create_)(Args...) = nullptr;
    bool (*isBaseOf_)(void (*raise)()) = nullptr;
};

}  // namespace tarvex::framework
