#pragma once

#include "base/port/Core.h"
#include "base/types/FixedFloat.h"
#include "base/types/Masked.h"
#include "base/types/XString.h"

#include <concepts>
#include <cstdint>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

namespace tarvex::framework {

/// How a value stands in a cell of a table: `Cell<T>::Parse(cell, value)`. What isn't a T throws
/// FormatException. A type without a Cell can't be read from tables.
template <class T>
struct Cell;

/// "%" and two hexadecimal digits stand for the character of that number. Null stays null.
Text TextDecode(const Text& text);
/// Each text of a list, or of lists in it.
template <class T>
std::vector<T> TextDecode(std::vector<T> list) {
    for (T& element : list)
        element = TextDecode(std::move(element));
    return list;
}

/// Numbers in decimal, with white space around them at most. A 16-bit one keeps the low bits.
template <>
struct Cell<std::int32_t> {
    static void Parse(const Text& cell, std::int32_t& value);
};
template <>
struct Cell<std::int64_t> {
    static void Parse(const Text& cell, std::int64_t& value);
};
template <>
struct Cell<float> {
    static void Parse(const Text& cell, float& value);
};
template <>
struct Cell<FixedFloat> {
    static void Parse(const Text& cell, FixedFloat& value);
};
template <>
struct Cell<Text> {
    static void Parse(const Text& cell, Text& value) { value = TextDecode(cell); }
};

/// Read as another type.
template <class T, class As>
struct CellAs {
    static void Parse(const Text& cell, T& value) {
        As plain{};
        Cell<As>::Parse(cell, plain);
        value = static_cast<T>(plain);
    }
};
template <>
struct Cell<std::int16_t> : CellAs<std::int16_t, std::int32_t> {};
template <>
struct Cell<double> : CellAs<double, float> {};
template <class T>
requires requires {
    typename T::Plain;
}
struct Cell<T> : CellAs<T, typename T::Plain> {};
/// True for 1 only.
template <>
struct Cell<bool> {
    static void Parse(const Text& cell, bool& value) {
        std::int32_t number = 0;
        Cell<std::int32_t>::Parse(cell, number);
        value = number == 1;
    }
};

/// The names of an enumeration's members, in order from 0, for tables that write them.
template <class Enum>
inline constexpr std::span<const Text> kMemberNames{};
template <class Enum>
requires std::is_enum_v<Enum>
struct Cell<Enum> {
    static void Parse(const Text& cell, Enum& value) {
        const auto& names = kMemberNames<Enum>;
        for (std::size_t i = 0; i < names.size(); i++) {
            if (names[i] == cell) {
                value = static_cast<Enum>(i);
                return;
            }
        }
        CellAs<Enum, std::int32_t>::Parse(cell, value);
    }
};

/// Types that unpack themselves. An empty cell leaves the value as it is.
template <class T>
concept TextSerializable = requires(T& value, const Text& text) {
    value.UnPack(text);
};
template <TextSerializable T>
struct Cell<T> {
    static void Parse(const Text& cell, T& value) {
        if (cell.IsEmpty()) return;
        T made{};
        made.UnPack(cell);
        value = std::move(made);
    }
};

/// Lists: the elements between "," and, for lists of lists, those between "&", then "@", "#" and "$". An
/// empty text is an empty list.
inline constexpr const char16_t* kListSeparators[] = {u",", u"&", u"@", u"#", u"$"};
template <class T>
inline constexpr std::size_t kListLevel = 0;
template <class T>
inline constexpr std::size_t kListLevel<std::vector<T>> = kListLevel<T> + 1;
template <class T>
struct Cell<std::vector<T>> {
    static void Parse(const Text& cell, std::vector<T>& list) {
        list.clear();
        if (cell.IsEmpty()) return;
        for (const Text& piece : cell.Split(kListSeparators[kListLevel<T>])) {
            T element{};
            Cell<T>::Parse(piece, element);
            list.push_back(std::move(element));
        }
    }
};

}  // namespace tarvex::framework
