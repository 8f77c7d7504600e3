/*
 * Holds a script as a flat list of lines, answers which properties it calls or reads, and converts
 * it to bytes or table text. Nesting exists only as a rank on each line. Pack and UnPack wrap
 * Serialize and Deserialize in Padded's Base64, and both directions must agree on the order of
 * fields. The queries look at the compiled formulas without running the script, though arguments
 * of calls are calculated.
 */
#include "framework/data/ScriptData.h"

#include "base/io/StreamUtil.h"
#include "framework/data/FormulaBase.h"
#include "framework/data/Padded.h"
#include "framework/data/ScriptEngine.h"

#include <limits>

namespace tarvex::framework {
namespace {

// The number of lines is stored in one signed byte.
constexpr int kMostCodes = std::numeric_limits<std::int8_t>::max();

// One row for each call: its id, then its arguments as integers. Call 12 with the arguments 3 and
// 2 + 2 gives {12, 3, 4}. Only Formula lines count, so a call within a condition isn't found.
std::vector<std::vector<int>> CallsOf(const std::vector<ScriptCode>& codes, int propertyId) {
    std::vector<std::vector<int>> calls;
    for (const ScriptCode& code : codes) {
        if (code.type_ != ScriptType::Formula || !code.formula_) continue;
        for (const Ref<const Contents>& element : code.formula_->Elements) {
            const int id = static_cast<int>(element->Value);
            if (element->Type != ContentsType::Call || (propertyId != -1 && id != propertyId)) continue;
            std::vector<int>& call = calls.emplace_back(1, id);
            if (!element->Arguments) continue;
            // Arguments are calculated without the script's own args, and one that yields a text
            // throws in ToInt.
            for (const FormulaData& argument : *element->Arguments)
                call.push_back(ScriptEngine::GetInstance().GetFormulaEngine().Calculate(argument).ToInt());
        }
    }
    return calls;
}

/// Each with the numbers in its arguments, and those up to the next property: what it is compared with.
std::vector<std::vector<int>> ReadsOf(const std::vector<ScriptCode>& codes, int propertyId) {
    std::vector<std::vector<int>> reads;
    // Stays set across elements and lines until the next property. It is true only after a row has
    // been added, which is what makes reads.back() valid.
    bool open = false;
    const auto addNumbers = [&](const FormulaData& formula) {
        for (const Ref<const Contents>& element : formula.Elements) {
            // Only literal integers are taken, nothing is calculated. Property 7 with the argument
            // 2, followed by a 5 in the formula, gives {7, 2, 5}.
            if (element->Type == ContentsType::Integer)
                reads.back().push_back(static_cast<int>(element->Value));
        }
    };
    for (const ScriptCode& code : codes) {
        if (!code.formula_) continue;
        for (const Ref<const Contents>& element : code.formula_->Elements) {
            const int value = static_cast<int>(element->Value);
            if (element->Type == ContentsType::Property) {
                // Another property closes the row when one id is sought, so its numbers don't end
                // up with the wrong one.
                open = propertyId == -1 || value == propertyId;
                if (!open) continue;
                reads.emplace_back(1, value);
                if (!element->Arguments) continue;
                for (const FormulaData& argument : *element->Arguments)
                    addNumbers(argument);
            } else if (open && element->Type == ContentsType::Integer) {
                reads.back().push_back(value);
            }
        }
    }
    return reads;
}

}  // namespace

Text ScriptCode::ToString() const {
    // Indexed by ScriptType, so the names must stay in the order of the enum.
    static constexpr Text kNames[] = {u"Formula", u"If", u"ElseIf", u"Else", u"EndIf", u"Return"};
    port::TextBuilder text;
    for (int i = 0; i < rank_; i++)
        text.Add(u"    ");
    text.Add(u"[").Add(kNames[static_cast<int>(type_)]).Add(u"] ");
    if (formula_) text.Add(formula_->ToString());
    return text.Build();
}

ScriptData::ScriptData(const std::vector<std::vector<int>>& rows) {
    for (const std::vector<int>& row : rows)
        Codes.push_back({ScriptType::Formula, FormulaData(row), 0});
}

std::vector<std::vector<int>> ScriptData::GetProperties(int propertyId) const {
    std::vector<std::vector<int>> calls = CallsOf(Codes, propertyId);
    // Reads count only if there is no matching call at all; the two are never mixed.
    return calls.empty() ? ReadsOf(Codes, propertyId) : calls;
}

std::vector<int> ScriptData::GetProperty(int propertyId) const {
    std::vector<std::vector<int>> all = GetProperties(propertyId);
    return all.empty() ? std::vector<int>() : std::move(all.front());
}

Text ScriptData::ToString() const {
    port::TextBuilder text;
    for (const ScriptCode& code : Codes)
        text.Add(text.Length() == 0 ? Text(u"{") : Text(u"  {")).Add(code.ToString()).Add(u"}");
    return text.Build();
}

// --- Stored form -------------------------------------------------------------------------------------------

void ScriptData::Serialize(OutputStream& stream) const {
    // Checked before the first byte is written, so a refused script leaves the stream as it was.
    if (Codes.size() > kMostCodes)
        throw port::InvalidOperationException(
            Concat(u"a script of ", Codes.size(), u" lines can't be saved"));
    stream.Write(static_cast<int>(Codes.size()));
    for (const ScriptCode& code : Codes) {
        stream.Write(static_cast<int>(code.type_));
        // The flag tells Deserialize whether a formula follows; without it, the rank would be
        // taken for the start of one.
        StreamUtil::WriteBoolean(stream, code.formula_.has_value());
        if (code.formula_) code.formula_->Serialize(stream);
        stream.Write(code.rank_);
    }
}

void ScriptData::Deserialize(InputStream& stream) {
    Codes.clear();
    const int count = StreamUtil::ReadByte(stream);
    if (count < 0) throw port::FormatException(Concat(u"a script of ", count, u" lines"));
    for (int i = 0; i < count; i++) {
        ScriptCode& code = Codes.emplace_back();
        const int type = StreamUtil::ReadByte(stream);
        // Checked before the cast, because ToString uses the kind as an index into its names.
        if (type < 0 || type > static_cast<int>(ScriptType::Return))
            throw port::FormatException(Concat(u"a line of the kind ", type));
        code.type_ = static_cast<ScriptType>(type);
        if (StreamUtil::ReadBoolean(stream)) code.formula_.emplace().Deserialize(stream);
        code.rank_ = StreamUtil::ReadByte(stream);
    }
}

Text ScriptData::Pack() const {
    // No lines give an empty text instead of an encoded count of zero, and UnPack takes it back
    // the same way.
    if (IsEmpty()) return u"";
    ByteArrayOutputStream stream;
    Serialize(stream);
    return Padded::Encode(std::move(stream).ToByteArray());
}

void ScriptData::UnPack(const Text& source) {
    Codes.clear();
    if (source.IsEmpty()) return;
    InputStream stream(Padded::Decode(source));
    // The zeros that Padded added do no harm: the stored count ends the reading before them.
    Deserialize(stream);
}

}  // namespace tarvex::framework
