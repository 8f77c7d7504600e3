// How a constant table names the variables, rows and hooks of its screen. Each becomes one small function.
#pragma once

#include "base/types/Color.h"
#include "game/screens/base/SubFormEx.h"

#include <array>
#include <cstdint>
#include <type_traits>

namespace game::layout {

/// Its address stands for the class. What every screen has belongs to none.
template <class>
inline constexpr char kTag = 0;
template <class Owner>
inline constexpr const char* kOwnerOf = std::is_base_of_v<Owner, SubFormEx> ? nullptr : &kTag<Owner>;

/// Where variables are read.
struct Scope {
    const SubFormEx& screen;
    const void* row = nullptr;
    int index = -1;  // of the row
};

enum class Property : std::uint8_t {
    None,
    Visible,
    X,
    Y,
    W,
    H,
    Alpha,
    Scale,
    Blend,
    Image,
    Sheet,
    Frame,
    Color,
    Font,
    Arg,
    Value,
    Touch,
    Focus,
};

/// One of its three functions is set.
struct Binding {
    const char* owner = nullptr;
    std::int64_t (*number)(const Scope&) = nullptr;
    float (*real)(const Scope&) = nullptr;
    Text (*text)(const Scope&) = nullptr;
    Property property = Property::None;
    bool negated = false, needsRow = false;
};

template <class T>
struct Bound : Binding {};
using Flag = Bound<bool>;
using Int = Bound<int>;

constexpr Flag operator!(Flag flag) {
    flag.negated = !flag.negated;
    return flag;
}

/// What fills a placeholder, or is shown in digits: a whole number or a text.
struct Arg : Binding {
    constexpr Arg(const Int& b) : Binding(b) {}
    constexpr Arg(const Bound<std::int64_t>& b) : Binding(b) {}
    constexpr Arg(const Bound<Text>& b) : Binding(b) {}
};

namespace detail {

template <class>
struct OwnerOf;
template <class O, class T>
struct OwnerOf<T O::*> {
    using Type = O;
};
template <auto M>
using Owner = typename OwnerOf<decltype(M)>::Type;

template <auto M>
inline constexpr bool kIsOfScreen = std::is_base_of_v<FormBase, Owner<M>>;
template <auto M>
inline constexpr bool kTakesRow = std::is_invocable_v<decltype(M), const Owner<M>&, int>;

template <auto M, int... Entry>
decltype(auto) Fetch(const Scope& scope) {
    const Owner<M>* owner;
    if constexpr (kIsOfScreen<M>) {
        owner = static_cast<const Owner<M>*>(&scope.screen);
    } else {
        owner = static_cast<const Owner<M>*>(scope.row);
    }
    if constexpr (sizeof...(Entry) != 0) {
        return std::get<Entry...>(owner->*M);
    } else if constexpr (kTakesRow<M>) {
        return (owner->*M)(scope.index);
    } else if constexpr (std::is_member_function_pointer_v<decltype(M)>) {
        return (owner->*M)();
    } else {
        return (owner->*M);
    }
}

template <class Result, auto M, int... Entry>
Result Read(const Scope& scope) {
    return static_cast<Result>(Fetch<M, Entry...>(scope));
}

template <auto M, int... Entry>
constexpr auto Bind() {
    using T = std::remove_cvref_t<decltype(Fetch<M, Entry...>(std::declval<Scope>()))>;
    Binding b{.owner = kOwnerOf<Owner<M>>, .needsRow = kTakesRow<M>};
    if constexpr (std::is_same_v<T, Text>) {
        return b.text = &Read<Text, M, Entry...>, Bound<Text>{b};
    } else if constexpr (std::is_floating_point_v<T>) {
        return b.real = &Read<float, M, Entry...>, Bound<float>{b};
    } else {
        constexpr bool kKept =
            std::is_same_v<T, bool> || std::is_same_v<T, Color> || std::is_same_v<T, std::int64_t>;
        return b.number = &Read<std::int64_t, M, Entry...>, Bound<std::conditional_t<kKept, T, int>>{b};
    }
}

template <auto M>
struct RowsOf {
    static const auto& Get(const SubFormEx& s) { return static_cast<const Owner<M>&>(s).*M; }
    static int Size(const SubFormEx& s) { return static_cast<int>(Get(s).size()); }
    static const void* At(const SubFormEx& s, int i) {
        return i >= 0 && i < Size(s) ? Get(s).data() + i : nullptr;
    }
    using Row = typename std::remove_cvref_t<decltype(std::declval<Owner<M>>().*M)>::value_type;
};

template <auto F>
void Invoke(SubFormEx& screen, const OnDrawData& data) {
    (static_cast<Owner<F>&>(screen).*F)(data);
}

}  // namespace detail

/// A variable of the layout class or of its list's row: a member, an entry of a std::array (`Var<&S::a_,
/// 2>`), a const getter, or the screen's const getter that takes the row's number. Of bool (`!` negates), a
/// whole number, an enumeration, float, Text or Color.
template <auto Member, int... Entry>
inline constexpr auto Var = detail::Bind<Member, Entry...>();

struct RowSource {
    const char *owner = nullptr, *row = nullptr;
    int (*size)(const SubFormEx&) = nullptr;
    const void* (*at)(const SubFormEx&, int) = nullptr;  // null outside
};
/// The rows of a list: a std::vector or a std::array of structs.
template <auto Member>
inline constexpr RowSource Rows{kOwnerOf<detail::Owner<Member>>, &kTag<typename detail::RowsOf<Member>::Row>,
                                &detail::RowsOf<Member>::Size, &detail::RowsOf<Member>::At};

struct HookFn {
    const char* owner = nullptr;
    void (*call)(SubFormEx&, const OnDrawData&) = nullptr;
};
/// A `virtual void OnDrawSomething(const OnDrawData&)` of the layout class.
template <auto Method>
inline constexpr HookFn Call{kOwnerOf<detail::Owner<Method>>, &detail::Invoke<Method>};

}  // namespace game::layout
