/*
 * Converts formula values and computes with them, choosing the rule by the kinds of both operands.
 * Two integers stay 64-bit integers, and a single float turns both numbers into floats. The left
 * operand leads, so swapping the two can change the outcome or turn a result into an exception.
 * Operands that an operator can't take end in Refuse, while a text or an unevaluated element that
 * is to become a number or a boolean throws from To.
 */
#include "framework/data/FormulaValue.h"

#include "framework/data/FormulaData.h"

#include <cmath>
#include <functional>

namespace tarvex::framework {
namespace {

using Type = FormulaValue::Type;

[[noreturn]] void Refuse(const FormulaValue& a, std::u16string_view sign, const FormulaValue& b) {
    throw port::ArithmeticException(
        Concat(u"不正な計算が発生しました。", a.ToString(), u" ", sign, u" ", b.ToString()));
}

bool IsNumber(const FormulaValue& value) {
    return value.Kind() == Type::Integer || value.Kind() == Type::Single;
}

/// Both numbers as integers if they are, else as floats.
template <class Operation>
auto OfNumbers(const FormulaValue& a, const FormulaValue& b, Operation operation) {
    // One float is enough to compare as floats, which hold 24 significant bits: 16777217 ==
    // 16777216.0 is true.
    return a.Kind() == Type::Integer && b.Kind() == Type::Integer ? operation(a.ToLong(), b.ToLong())
                                                                  : operation(a.ToFloat(), b.ToFloat());
}

template <class Operation>
bool Compare(const FormulaValue& a, std::u16string_view sign, const FormulaValue& b, Operation operation) {
    if (!IsNumber(a)) Refuse(a, sign, b);
    // Only the left side has to be a number: 3 > "x" is false, while "x" > 3 throws. >= and <=
    // start with this comparison, so they refuse the same left sides.
    return IsNumber(b) && OfNumbers(a, b, operation);
}

template <class Operation>
FormulaValue Calculate(const FormulaValue& a, std::u16string_view sign, const FormulaValue& b,
                       Operation operation) {
    if (!IsNumber(a) || !IsNumber(b)) Refuse(a, sign, b);
    // OfNumbers needs one result type for both of its branches, but the operation gives an integer
    // in one and a float in the other. Wrapping each in a FormulaValue unites them.
    return OfNumbers(a, b, [&](auto x, auto y) { return FormulaValue(operation(x, y)); });
}

void CheckDivisor(const FormulaValue& a, std::u16string_view sign, const FormulaValue& b) {
    // Only integers are stopped here: 5 / 0.0 is computed in floats and gives infinity.
    if (a.Kind() == Type::Integer && b.Kind() == Type::Integer && b.ToLong() == 0) Refuse(a, sign, b);
}

}  // namespace

template <class T>
T FormulaValue::To(std::u16string_view type) const {
    // true becomes 1. In the other direction, any number but zero is true, even 0.5.
    if (const bool* flag = std::get_if<bool>(&value_)) return static_cast<T>(*flag);
    if (const std::int64_t* number = std::get_if<std::int64_t>(&value_)) return static_cast<T>(*number);
    if (const float* number = std::get_if<float>(&value_)) {
        // A plain C++ cast is undefined for a float beyond the integer's range, so whole targets
        // go through port::Truncate.
        if constexpr (std::same_as<T, int> || std::same_as<T, std::int64_t>)
            return port::Truncate<T>(*number);
        else
            return static_cast<T>(*number);
    }
    // Texts aren't parsed: "12" ends here too.
    throw port::InvalidCastException(Concat(type, u"型への変換に失敗:", ToString()));
}

bool FormulaValue::ToBoolean() const {
    return To<bool>(u"boolean");
}
int FormulaValue::ToInt() const {
    return To<int>(u"int");
}
std::int64_t FormulaValue::ToLong() const {
    return To<std::int64_t>(u"long");
}
float FormulaValue::ToFloat() const {
    return To<float>(u"float");
}

Text FormulaValue::ToString() const {
    switch (Kind()) {
        case Type::Boolean:
            return std::get<bool>(value_) ? Text(u"true") : Text(u"false");
        case Type::Integer:
            return ToText(std::get<std::int64_t>(value_));
        case Type::Single:
            return ToText(std::get<float>(value_));
        case Type::String: {
            const Text& text = std::get<Text>(value_);
            return text ? text : Text(u"null");
        }
        case Type::Contents:
            break;
    }
    return std::get<Ref<const framework::Contents>>(value_)->ToString();
}

bool operator==(const FormulaValue& a, const FormulaValue& b) {
    if (a.Kind() == Type::Contents) Refuse(a, u"==", b);
    // "1" == 1 is true because the number becomes a text; 1 == "1" ends as false on the next line.
    if (a.Kind() == Type::String) return a.ToString() == b.ToString();
    if (b.Kind() == Type::String || b.Kind() == Type::Contents) return false;
    // One boolean turns the other side into a boolean: true == 5 is true.
    if (a.Kind() == Type::Boolean || b.Kind() == Type::Boolean) return a.ToBoolean() == b.ToBoolean();
    return OfNumbers(a, b, std::equal_to<>());
}
bool operator>(const FormulaValue& a, const FormulaValue& b) {
    return Compare(a, u">", b, std::greater<>());
}
bool operator<(const FormulaValue& a, const FormulaValue& b) {
    return Compare(a, u"<", b, std::less<>());
}

FormulaValue operator+(const FormulaValue& a, const FormulaValue& b) {
    // 1 + "a" is "1a" and "a" + true is "atrue", but true + "a" goes on to Calculate, which
    // refuses it.
    if (a.Kind() == Type::String || (IsNumber(a) && b.Kind() == Type::String))
        return Concat(a.ToString(), b.ToString());
    return Calculate(a, u"+", b, std::plus<>());
}
FormulaValue operator-(const FormulaValue& a, const FormulaValue& b) {
    return Calculate(a, u"-", b, std::minus<>());
}
FormulaValue operator*(const FormulaValue& a, const FormulaValue& b) {
    return Calculate(a, u"*", b, std::multiplies<>());
}
FormulaValue operator/(const FormulaValue& a, const FormulaValue& b) {
    // Has to precede Calculate, as dividing integers by zero is undefined in C++.
    CheckDivisor(a, u"/", b);
    return Calculate(a, u"/", b, [](auto x, auto y) {
        if constexpr (std::integral<decltype(x)>)
            return port::Divide(x, y);
        else
            return x / y;
    });
}
FormulaValue operator%(const FormulaValue& a, const FormulaValue& b) {
    CheckDivisor(a, u"%", b);
    return Calculate(a, u"%", b, [](auto x, auto y) {
        // fmod keeps the sign of the left side: -5.5 % 2 is -1.5.
        if constexpr (std::integral<decltype(x)>)
            return port::Remainder(x, y);
        else
            return std::fmod(x, y);
    });
}

}  // namespace tarvex::framework
