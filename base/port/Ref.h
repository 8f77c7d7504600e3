#pragma once

#include "base/port/Exception.h"

#include <memory>
#include <type_traits>

namespace port {

[[noreturn]] void ThrowNullReference();

template <class U, class T>
concept KindOf = std::is_convertible_v<U*, T*>;

/// Shared ownership of an object with a life of its own. Using a null Ref throws NullReferenceException,
/// which ends in the frame's error handling and not in the process's death. Remember what may vanish by
/// Weak<T>.
template <class T>
class Ref {
  public:
    constexpr Ref() noexcept = default;
    constexpr Ref(std::nullptr_t) noexcept {}
    template <KindOf<T> U>
    Ref(std::shared_ptr<U> object) noexcept : object_(std::move(object)) {}
    template <KindOf<T> U>
    Ref(const Ref<U>& other) noexcept : object_(other.Shared()) {}
    template <KindOf<T> U>
    Ref(Ref<U>&& other) noexcept : object_(std::move(other).Shared()) {}

    T* operator->() const { return Checked(); }
    T& operator*() const { return *Checked(); }
    T* Get() const noexcept { return object_.get(); }
    explicit operator bool() const noexcept { return object_ != nullptr; }
    void Reset() noexcept { object_.reset(); }

    const std::shared_ptr<T>& Shared() const& noexcept { return object_; }
    std::shared_ptr<T>&& Shared() && noexcept { return std::move(object_); }
    operator std::weak_ptr<T>() const noexcept { return object_; }

    template <class U>
    friend bool operator==(const Ref& a, const Ref<U>& b) noexcept {
        return a.Get() == b.Get();
    }
    friend bool operator==(const Ref& a, std::nullptr_t) noexcept { return !a.object_; }
    friend bool operator==(const Ref& a, const T* b) noexcept { return a.Get() == b; }

  private:
    T* Checked() const {
        if (!object_) [[unlikely]]
            ThrowNullReference();
        return object_.get();
    }

    std::shared_ptr<T> object_;
};

template <class T>
using Weak = std::weak_ptr<T>;

/// The object that a Weak remembers, or null.
template <class T>
Ref<T> Lock(const Weak<T>& weak) noexcept {
    return weak.lock();
}

/// Constructs and then calls Construct(), in which virtual calls and other singletons are allowed.
template <class T, class... Args>
Ref<T> Make(Args&&... args) {
    auto object = std::make_shared<T>(std::forward<Args>(args)...);
    if constexpr (requires { object->Construct(); }) object->Construct();
    return object;
}

/// The same object as a U, or null if it is none.
template <class U, class T>
Ref<U> As(const Ref<T>& object) noexcept {
    return std::dynamic_pointer_cast<U>(object.Shared());
}

/// The Ref of an object that derives from std::enable_shared_from_this, for use inside its methods.
template <class T>
Ref<T> Self(T* object) {
    return std::shared_ptr<T>(object->shared_from_this(), object);
}

/// Checks a raw pointer that may be null before it is used.
template <class T>
T& Checked(T* pointer) {
    if (!pointer) [[unlikely]]
        ThrowNullReference();
    return *pointer;
}

}  // namespace port

template <class T>
struct std::hash<port::Ref<T>> {
    std::size_t operator()(const port::Ref<T>& ref) const noexcept { return std::hash<T*>()(ref.Get()); }
};
