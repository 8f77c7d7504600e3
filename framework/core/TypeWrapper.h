#pragma once

#include "base/port/ClassInfo.h"
#include "base/port/Core.h"

#include <concepts>

namespace tarvex::framework {

/// A class that a game may replace by its own: whoever needs an object of it makes it here. `Args` are what
/// its constructor takes.
template <class Base, class... Args>
class TypeWrapper {
  public:
    /// The framework's own class, which is made as long as the game has none.
    template <std::derived_from<Base> T>
    void SetDefault() {
        if (!bound_) create_ = &Make<T>;
    }

    /// The game's class. The first one stays, unless T derives from it: `Parents` are the game's classes that
    /// T derives from. So the most derived one wins in whatever order they come.
    template <std::derived_from<Base> T, class... Parents>
    void Bind() {
        static_assert((std::derived_from<T, Parents> && ...));
        if (bound_ && ((bound_ != port::KeyOf<Parents>()) && ...)) return;
        bound_ = port::KeyOf<T>();
        create_ = &Make<T>;
    }

    /// Throws InvalidOperationException while there is no class.
    Ref<Base> Create(Args... args) const {
        if (!create_) throw port::InvalidOperationException(u"no class bound");
        return create_(std::forward<Args>(args)...);
    }

    explicit operator bool() const noexcept { return create_ != nullptr; }

  private:
    template <class T>
    static Ref<Base> Make(Args... args) {
        return port::Make<T>(std::forward<Args>(args)...);
    }

    Ref<Base> (*create_)(Args...) = nullptr;
    port::TypeKey bound_ = nullptr;  // the game's class
};

}  // namespace tarvex::framework
