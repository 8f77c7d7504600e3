#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "framework/data/Cell.h"
#include "framework/data/FormulaData.h"

#include <optional>
#include <vector>

namespace tarvex::framework {

class BaseData;

/// The kinds of lines, with their numbers in saves.
enum class ScriptType { Formula, If, ElseIf, Else, EndIf, Return };

struct ScriptCode {
    ScriptType type_ = ScriptType::Formula;
    std::optional<FormulaData> formula_;  // none for a line of keywords only
    int rank_ = 0;                        // how deep it is nested

    Text ToString() const;
};

/// A compiled script. Scripts that wait are told apart by this object: hold it by Ref.
class ScriptData {
  public:
    ScriptData() = default;
    explicit ScriptData(std::vector<ScriptCode> codes) : Codes(std::move(codes)) {}
    /// Each row is the call of a property, see FormulaData.
    explicit ScriptData(const std::vector<std::vector<int>>& rows);

    std::vector<ScriptCode> Codes;
    // The record that holds it, if one does, and the field there
    BaseData* BelongData = nullptr;
    Text BelongField;

    bool IsEmpty() const noexcept { return Codes.empty(); }
    static bool CheckEmpty(const Ref<ScriptData>& script) noexcept { return !script || script->IsEmpty(); }

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
    /// The same in Base64, for tables; empty for an empty script.
    Text Pack() const;
    void UnPack(const Text& source);
    Text ToString() const;

    /// The id of a property that it calls, or else reads, and the arguments; -1 is any property. Empty when
    /// there is none.
    std::vector<int> GetProperty(int propertyId) const;
    std::vector<std::vector<int>> GetProperties(int propertyId) const;
};

/// Packed scripts in tables
template <>
struct Cell<Ref<ScriptData>> {
    static void Parse(const Text& cell, Ref<ScriptData>& value) {
        value = Make<ScriptData>();
        value->UnPack(cell);
    }
};

}  // namespace tarvex::framework
