/*
 * Keeps the properties of an engine and evaluates compiled formulas on a stack. Calculate pushes
 * operands as they are and lets Determine resolve them once an operator, or the end of the
 * formula, needs their value. Determine hands properties to GetProperty and calls to CallProperty,
 * which a derived engine implements, and evaluates their arguments through Calculate again.
 * FindProperty searches the engine's own list, while the table of names is shared by the engines
 * and serves NameOfProperty. A property has to be added before a text that names it is parsed.
 */
#include "framework/data/FormulaBase.h"

#include "base/port/Log.h"
#include "base/port/strings/JString.h"
#include "framework/core/Debug.h"
#include "framework/data/DataManager.h"
#include "framework/data/Operator.h"

#include <algorithm>
#include <array>
#include <map>

namespace tarvex::framework {
namespace {

/// Of all engines
std::map<int, Text>& PropertyTable() {
    // Built at the first use, so that an engine made during static initialisation can already add
    // to it.
    static std::map<int, Text> names;
    return names;
}

PropertyFormat::ArgumentsInfo ParseSlot(Text kind) {
    PropertyFormat::ArgumentsInfo slot;
    using Type = PropertyFormat::ArgumentsInfo::Type;
    // The dots go first, as the kind is compared and looked up without them: "Item..." repeats,
    // and searches for "data.Item" and then "data.ItemData".
    slot.dot_ = kind.EndsWith(u"...");
    if (slot.dot_) kind = kind.Substring(0, kind.Length() - 3);
    const Text name = kind.ToLower();
    if (name == u"i" || name == u"int" || name == u"integer") {
        slot.type_ = Type::Integer;
    } else if (name == u"s" || name == u"str" || name == u"string") {
        slot.type_ = Type::String;
    } else if (name == u"?") {
        slot.type_ = Type::User;
    } else {
        slot.type_ = Type::Data;
        // Takes the name in the case in which it is written; the short kinds above ignore case.
        slot.table_ = DataManager::Find(Concat(u"data.", kind));
        if (!slot.table_) slot.table_ = DataManager::Find(Concat(u"data.", kind, u"Data"));
        if (!slot.table_)
            throw port::ArgumentException(
                Concat(u"AddProperty で指定された ", kind, u" クラスが見つかりません。"));
    }
    return slot;
}

std::vector<PropertyFormat::ArgumentsInfo> ParseSlots(const Text& kinds) {
    std::vector<PropertyFormat::ArgumentsInfo> slots;
    // No kinds give no slots, and the parser then reads the arguments as formulas of any kind.
    if (!kinds) return slots;
    for (const Text& kind : kinds.Split(u","))
        slots.push_back(ParseSlot(kind));
    return slots;
}

/// Room for so many values, usually without an allocation.
class Values {
  public:
    // Up to 8 values lie in the array and the vector stays empty, which is how Data() tells the
    // two apart; 9 go into the vector.
    explicit Values(std::size_t count) : many_(count > few_.size() ? count : 0), count_(count) {}

    FormulaValue& operator[](std::size_t index) noexcept { return Data()[index]; }
    std::span<const FormulaValue> All() noexcept { return {Data(), count_}; }

  private:
    FormulaValue* Data() noexcept { return many_.empty() ? few_.data() : many_.data(); }

    std::array<FormulaValue, 8> few_;
    std::vector<FormulaValue> many_;
    std::size_t count_;
};

// Both sides have been evaluated by now, so || and && here skip no property on the right.
FormulaValue Compute(Operator::Index operation, const FormulaValue& a, const FormulaValue& b) {
    switch (operation) {
        case Operator::OR:
            return a.ToBoolean() || b.ToBoolean();
        case Operator::AND:
            return a.ToBoolean() && b.ToBoolean();
        case Operator::EQUAL:
            return a == b;
        case Operator::NOT_EQUAL:
            return !(a == b);
        case Operator::GREATER:
            return a > b;
        case Operator::GREATER_EQUAL:
            return a >= b;
        case Operator::LESS:
            return a < b;
        case Operator::LESS_EQUAL:
            return a <= b;
        case Operator::ADDITION:
            return a + b;
        case Operator::SUBTRACT:
            return a - b;
        case Operator::MULTIPLY:
            return a * b;
        case Operator::DIVISION:
            return a / b;
        case Operator::SURPLUS:
            return a % b;
        default:
            // An assignment to something that is no property or call ends here and has the value
            // of its right side.
            return b;
    }
}

template <class... Parts>
void Trace(const Parts&... parts) {
    // The parts are joined only while scripts are traced, so pass the objects themselves and not
    // their finished text.
    if (Debug::Script) Log::Info(Concat(u" ", parts...));
}

}  // namespace

// --- Properties --------------------------------------------------------------------------------------------

bool PropertyFormat::EqualsName(const Text& name) const {
    return StringEx::EqualsIgnoreCase(Name, name);
}

void FormulaBase::AddProperty(int id, const Text& name, const Text& callArgs, const Text& getArgs) {
    // Built first, as an unknown class throws here and must leave the table and the list as they
    // were.
    PropertyFormat format{id, name, ParseSlots(callArgs), ParseSlots(getArgs)};
    PropertyTable()[id] = name;
    propertyFormats_.push_back(std::move(format));
}

// The pointer goes into the vector, so it holds only until the next AddProperty.
const PropertyFormat* FormulaBase::FindProperty(const Text& name) const {
    const auto found = std::ranges::find_if(
        propertyFormats_, [&](const PropertyFormat& format) { return format.EqualsName(name); });
    return found == propertyFormats_.end() ? nullptr : &*found;
}

Text FormulaBase::NameOfProperty(int id) {
    const auto found = PropertyTable().find(id);
    return found == PropertyTable().end() ? nullptr : found->second;
}

// An engine that declares an argument "?" has to override this.
FormulaValue FormulaBase::ReadPropertyArgument(int /*id*/, int /*index*/, const Text& text, bool /*isCall*/) {
    throw port::FormatException(Concat(u"プロパティ引数の解析に失敗しました : ", text));
}

FormulaValue FormulaBase::GetProperty(int id, std::span<const FormulaValue> /*values*/,
                                      FormulaArgs* /*args*/) {
    throw port::NotSupportedException(Concat(u"プロパティの取得に失敗しました : ", id));
}

// "Name = 3" and "@Name(3)" both arrive here with the single value 3.
void FormulaBase::CallProperty(int id, std::span<const FormulaValue> /*values*/, FormulaArgs* /*args*/) {
    throw port::NotSupportedException(Concat(u"プロパティの実行に失敗しました : ", id));
}

// --- Evaluation --------------------------------------------------------------------------------------------

FormulaValue FormulaBase::Calculate(const FormulaData& data, FormulaArgs* args, std::span<const int> argi) {
    // An element adds at most one value, so their count is room enough. "1+2*3" comes as 1 2 3 *
    // +, fills three places and ends with 7 in the first.
    Values stack(data.Elements.size());
    std::size_t depth = 0;
    for (const Ref<const Contents>& element : data.Elements) {
        if (element->Type != ContentsType::Operator) {
            stack[depth++] = element;
            continue;
        }
        const auto operation = static_cast<Operator::Index>(element->Value);
        const std::size_t operands = operation == Operator::NOT ? 1 : 2;
        if (depth < operands)
            throw port::FormatException(Concat(u"an operand is missing: ", data.ToString()));
        FormulaValue& right = stack[depth - 1];
        // For "!" both are the same place, the top of the stack.
        FormulaValue& left = stack[depth - operands];
        // What an assignment changes isn't read.
        if (operands == 2 && operation != Operator::SUBSTITUTION) Determine(left, args, argi);
        Determine(right, args, argi);
        if (operation == Operator::NOT) {
            Trace(u"[", static_cast<int>(depth) - 2, u"] = ! ", right);
            right = !right.ToBoolean();
            continue;
        }
        // The left side is still an element here and names the property to set. Its place keeps
        // that element after the call, so a property there is read anew when its value is needed.
        const Contents* target = operation == Operator::SUBSTITUTION ? left.Element() : nullptr;
        if (target && (target->Type == ContentsType::Property || target->Type == ContentsType::Call)) {
            Trace(u"Call ", *target);
            CallProperty(static_cast<int>(target->Value), {&right, 1}, args);
        } else {
            if (operation == Operator::SUBSTITUTION)
                Trace(u"[", depth - 2, u"] = ", right);
            else
                Trace(u"[", depth - 2, u"] = ", left, u" ", Operator::data[operation].Name, u" ", right);
            left = Compute(operation, left, right);
        }
        // The result lies where the left side was; the right side is dropped.
        depth--;
    }
    if (depth == 0) return {};
    // A formula of one operand, such as "$0", meets no operator and is resolved only here. A
    // computed value passes unchanged.
    Determine(stack[0], args, argi);
    return std::move(stack[0]);
}

void FormulaBase::Determine(FormulaValue& value, FormulaArgs* args, std::span<const int> argi) {
    const Contents* element = value.Element();
    if (!element) return;
    switch (element->Type) {
        case ContentsType::Boolean:
            value = element->Value != 0;
            return;
        case ContentsType::Integer:
        case ContentsType::Long:
            value = element->Value;
            return;
        case ContentsType::Single:
            value = element->Single;
            return;
        case ContentsType::String:
            value = element->GetText();
            return;
        case ContentsType::Argument:
            // A number beyond the given ones counts as 0: with {5, 7}, $1 is 7 and $2 is 0.
            value = element->Value >= 0 && element->Value < std::ssize(argi)
                        ? argi[static_cast<std::size_t>(element->Value)]
                        : 0;
            return;
        case ContentsType::Operator:
            return;
        case ContentsType::Property:
        case ContentsType::Call:
            break;
    }
    Values values(element->Arguments ? element->Arguments->size() : 0);
    // Arguments are formulas that see the same args and argi, so $0 means the same inside as
    // outside. They are evaluated from left to right, before the property itself.
    for (std::size_t i = 0; i < values.All().size(); i++)
        values[i] = Calculate((*element->Arguments)[i], args, argi);
    const int id = static_cast<int>(element->Value);
    if (element->Type == ContentsType::Call) {
        Trace(u"Call ", *element);
        CallProperty(id, values.All(), args);
        return;
    }
    FormulaValue result = GetProperty(id, values.All(), args);
    Trace(u"Get ", *element, u" -> ", result);
    value = std::move(result);
}

}  // namespace tarvex::framework
