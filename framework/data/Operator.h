#pragma once

#include <cstdint>
#include <string_view>

namespace tarvex::framework {

/// An operator of formulas. Compiled ones hold its place in the table.
struct Operator {
    enum Index : std::int8_t {
        SUBSTITUTION,
        OR,
        AND,
        EQUAL,
        NOT_EQUAL,
        GREATER,
        GREATER_EQUAL,
        LESS,
        LESS_EQUAL,
        ADDITION,
        SUBTRACT,
        MULTIPLY,
        DIVISION,
        SURPLUS,
        NOT,
        END,
    };

    std::u16string_view Name;
    int Priority;  // higher ones bind more tightly

    static const Operator data[END];
    /// Null for any other text.
    static const Operator* GetOperator(std::u16string_view name) noexcept {
        for (const Operator& operation : data) {
            if (operation.Name == name) return &operation;
        }
        return nullptr;
    }
};

inline constexpr Operator Operator::data[] = {
    {u"=", 1},  {u"||", 2}, {u"&&", 3}, {u"==", 4}, {u"!=", 4}, {u">", 4}, {u">=", 4}, {u"<", 4},
    {u"<=", 4}, {u"+", 5},  {u"-", 5},  {u"*", 6},  {u"/", 6},  {u"%", 6}, {u"!", 7},
};

}  // namespace tarvex::framework
