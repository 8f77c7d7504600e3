#pragma once

#include "base/port/Core.h"
#include "framework/data/DataPointer.h"
#include "framework/data/FormulaData.h"
#include "framework/data/FormulaValue.h"

#include <optional>
#include <span>
#include <vector>

namespace tarvex::framework {

class DataTable;

/// A property that formulas read by its name and call with "@" before it.
struct PropertyFormat {
    /// What an argument may be.
    struct ArgumentsInfo {
        enum class Type { Integer, String, Data, User };
        Type type_ = Type::Integer;
        DataTable* table_ = nullptr;  // Data: the argument is the name of a record, which stands for its id
        bool dot_ = false;            // the last one: any number of them
    };

    int Id = 0;
    Text Name;
    std::vector<ArgumentsInfo> CallArgs, GetArgs;

    /// Upper and lower case are the same.
    bool EqualsName(const Text& name) const;
};

/// The language of conditions and effects: compiles texts and evaluates them. A game derives its engine from
/// FormulaEngine, declares its properties in the constructor and implements them.
class FormulaBase {
  public:
    FormulaBase(const FormulaBase&) = delete;
    FormulaBase& operator=(const FormulaBase&) = delete;
    virtual ~FormulaBase() = default;

    /// Throws, with the part that it can't read.
    FormulaData Parse(const Text& text) { return Parse(text, 0); }
    /// `argi` are $0, $1 …
    FormulaValue Calculate(const FormulaData& data, FormulaArgs* args = nullptr,
                           std::span<const int> argi = {});
    FormulaValue Calculate(const Text& text, FormulaArgs* args = nullptr, std::span<const int> argi = {}) {
        return Calculate(Parse(text), args, argi);
    }

    const std::vector<PropertyFormat>& Properties() const noexcept { return propertyFormats_; }
    /// Null for an unknown name.
    const PropertyFormat* FindProperty(const Text& name) const;
    /// Of any engine, for logs; null for an unknown number.
    static Text NameOfProperty(int id);

  protected:
    FormulaBase() = default;

    /// The arguments are kinds between commas: "int", "str", "?" for ReadPropertyArgument, or the class of a
    /// record; "..." after the last one lets it repeat. Null: any.
    void AddProperty(int id, const Text& name, const Text& callArgs = nullptr, const Text& getArgs = nullptr);
    /// The value of an argument "?".
    virtual FormulaValue ReadPropertyArgument(int id, int index, const Text& text, bool isCall);

    virtual FormulaValue GetProperty(int id, std::span<const FormulaValue> values, FormulaArgs* args);
    /// Also for an assignment, with the value.
    virtual void CallProperty(int id, std::span<const FormulaValue> values, FormulaArgs* args);

  private:
    using ArgumentsInfo = PropertyFormat::ArgumentsInfo;

    FormulaData Parse(const Text& text, int depth);
    Contents ParseToken(const Text& token, const Text& text, int depth);
    /// None for an unknown name.
    std::optional<Contents> ParseProperty(const Text& token, const Text& text, int depth);
    FormulaData ParseArgument(const Contents& property, int index, const ArgumentsInfo* slot,
                              const Text& argument, int depth);

    /// Replaces an element by what it stands for. A call runs and stays.
    void Determine(FormulaValue& value, FormulaArgs* args, std::span<const int> argi);

    std::vector<PropertyFormat> propertyFormats_;
};

/// Gives each engine its one instance: `class GameFormula : public FormulaEngine<GameFormula>`.
template <class T>
class FormulaEngine : public FormulaBase {
  public:
    static T& instance() {
        static T engine;
        return engine;
    }
};

/// The framework's own engine, without properties.
class Formula : public FormulaEngine<Formula> {};

/// Formulas in tables
template <>
struct Cell<FormulaData> {
    static void Parse(const Text& cell, FormulaData& value) { value = Formula::instance().Parse(cell); }
};

}  // namespace tarvex::framework
