#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace tarvex::framework {

struct Contents;

/// A compiled formula: its elements in the order in which they are evaluated, operators after their operands.
class FormulaData {
  public:
    FormulaData() = default;
    explicit FormulaData(std::vector<Ref<const Contents>> elements) : Elements(std::move(elements)) {}
    /// The call of the property with the first number, with the others as its arguments.
    explicit FormulaData(std::span<const int> codes);

    std::vector<Ref<const Contents>> Elements;

    /// How deep formulas may lie in the arguments of others.
    static constexpr int MAX_DEPTH = 64;

    /// Throws OverflowException for what the form has no room for: it counts elements, and arguments, up to
    /// 127.
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream) { Deserialize(stream, 0); }
    /// The same in Base64, for tables.
    Text Pack() const;
    static FormulaData UnPack(const Text& text);
    Text ToString() const;

  private:
    void Deserialize(InputStream& stream, int depth);
};

/// The kinds of elements, with their numbers in saves.
enum class ContentsType : std::uint8_t {
    Operator,
    Boolean,
    Integer,  // 32 bits
    Long,     // 64 bits
    Single,
    String,
    Property,  // is read
    Call,      // a property that is called
    Argument,  // $0, $1 …
};

/// One element of a compiled formula.
struct Contents {
    ContentsType Type = ContentsType::Operator;
    /// The operator's index, the flag, the integer, the property's id or the argument's number. Of a text its
    /// number in the TextTable, or OWN_TEXT.
    std::int64_t Value = 0;
    float Single = 0;
    Text String = nullptr;

    static constexpr int OWN_TEXT = -1;
    Text GetText() const;

    /// Of a property. An empty list isn't the same as none.
    std::optional<std::vector<FormulaData>> Arguments = std::nullopt;

    Text ToString() const;
};

/// What an evaluation hands to the properties: derive it for a game's formula engine.
class FormulaArgs {
  public:
    virtual ~FormulaArgs() = default;
    /// As it is registered in Classes, for scripts that wait in a save.
    virtual Text ClassName() const { return u"FormulaArgs"; }

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    static port::ClassRegistry<FormulaArgs>& Classes();

  protected:
    virtual void OnSerialize(OutputStream& /*stream*/) const {}
    virtual void OnDeserialize(InputStream& /*stream*/) {}
};

}  // namespace tarvex::framework
