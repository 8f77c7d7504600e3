/*
 * Writes compiled formulas as bytes, reads them back and prints them for logs. A formula is a
 * count followed by its elements; an element is its type, a value whose size depends on the type,
 * and the count of its arguments, which follow as formulas in the same form. Serialize with
 * WriteValue and Deserialize with ReadValue mirror each other, so a change to one side needs the
 * same change on the other. Pack and UnPack carry these bytes as text. FormulaArgs writes a number
 * of its own and then leaves the rest to the derived class.
 */
#include "framework/data/FormulaData.h"

#include "base/io/StreamUtil.h"
#include "base/resources/TextTable.h"
#include "framework/data/FormulaBase.h"
#include "framework/data/Operator.h"
#include "framework/data/Padded.h"

#include <limits>
#include <utility>

namespace tarvex::framework {
namespace {

// Stands for "no arguments". It comes back as -1 from a signed byte, and real counts end at 127,
// so the two can't be confused.
constexpr int kNoArguments = 0xFF;

template <class Stored>
void WriteSmall(OutputStream& stream, std::int64_t value) {
    // A plain cast would cut the value silently: 300 would become 44 in a byte.
    if (!std::in_range<Stored>(value))
        throw port::OverflowException(
            Concat(value, u" in a formula, of at most ", std::numeric_limits<Stored>::max()));
    stream.WriteNumber(static_cast<Stored>(value));
}

void WriteValue(OutputStream& stream, const Contents& element) {
    switch (element.Type) {
        case ContentsType::Operator:
        // One signed byte: $127 can be written, $128 throws.
        case ContentsType::Argument:
            return WriteSmall<std::int8_t>(stream, element.Value);
        case ContentsType::Boolean:
            return StreamUtil::WriteBoolean(stream, element.Value == 1);
        case ContentsType::Integer:
            return StreamUtil::WriteInt(stream, static_cast<std::int32_t>(element.Value));
        case ContentsType::Long:
            return StreamUtil::WriteLong(stream, element.Value);
        case ContentsType::Single:
            return StreamUtil::WriteFloat(stream, element.Single);
        case ContentsType::String:
            // OWN_TEXT is -1 and fits in here too. The text itself follows only then; otherwise
            // the number in the TextTable is all there is.
            WriteSmall<std::int16_t>(stream, element.Value);
            if (element.Value == Contents::OWN_TEXT) StreamUtil::WriteString(stream, element.String);
            return;
        case ContentsType::Property:
        case ContentsType::Call:
            // The form holds the id and not the name, so giving a property another id changes what
            // formulas already written mean. Ids end at 32767.
            return WriteSmall<std::int16_t>(stream, element.Value);
    }
}

void ReadValue(InputStream& stream, Contents& element) {
    switch (element.Type) {
        case ContentsType::Operator:
            element.Value = StreamUtil::ReadByte(stream);
            // Calculate and the tracing use this index for Operator::data as it is, so its range
            // is settled here.
            if (element.Value < 0 || element.Value >= Operator::END)
                throw port::FormatException(Concat(u"unknown operator ", element.Value));
            return;
        case ContentsType::Argument:
        case ContentsType::Boolean:
            element.Value = StreamUtil::ReadByte(stream);
            return;
        case ContentsType::Integer:
            element.Value = StreamUtil::ReadInt(stream);
            return;
        case ContentsType::Long:
            element.Value = StreamUtil::ReadLong(stream);
            return;
        case ContentsType::Single:
            element.Single = StreamUtil::ReadFloat(stream);
            return;
        case ContentsType::String:
            element.Value = StreamUtil::ReadShort(stream);
            if (element.Value == Contents::OWN_TEXT) element.String = StreamUtil::ReadString(stream);
            return;
        case ContentsType::Property:
        case ContentsType::Call:
            element.Value = StreamUtil::ReadShort(stream);
            return;
    }
    // The type is a byte from the stream and may be a number without an enumerator, such as 9.
    // Such an element matches no case and ends here.
    throw port::FormatException(Concat(u"unknown element ", static_cast<int>(element.Type)));
}

}  // namespace

// --- Elements ----------------------------------------------------------------------------------------------

Text Contents::GetText() const {
    // A text with a number is looked up whenever it is needed, not when the formula is read.
    return Value == OWN_TEXT ? String : TextTable::Get(static_cast<int>(Value));
}

// Shows the order of evaluation and not the source: the elements of "1+2" are printed as 1, 2 and
// then the operator.
Text Contents::ToString() const {
    TextBuilder text;
    switch (Type) {
        case ContentsType::Operator:
            text.Add(port::At(Operator::data, Value).Name);
            break;
        case ContentsType::Boolean:
            text.Add(Value == 1 ? u"true" : u"false");
            break;
        case ContentsType::Integer:
        case ContentsType::Long:
            text.Add(Value);
            break;
        case ContentsType::Single:
            text.Add(Single);
            break;
        case ContentsType::String:
            text.Add(u'"').Add(GetText()).Add(u'"');
            break;
        case ContentsType::Argument:
            text.Add(u'$');
            break;
        case ContentsType::Property:
        case ContentsType::Call: {
            // The shared table is enough here, so no engine is needed. An id without a name is
            // shown as its number.
            const Text name = FormulaBase::NameOfProperty(static_cast<int>(Value));
            text.Add(name ? name : ToText(Value));
            break;
        }
    }
    // An empty list shows as "()", none as nothing.
    if (Arguments) {
        text.Add(u'(');
        for (std::size_t i = 0; i < Arguments->size(); i++)
            text.Add(i > 0 ? u"," : u"").Add((*Arguments)[i].ToString());
        text.Add(u')');
    }
    return text.Build();
}

// --- Formulas ----------------------------------------------------------------------------------------------

FormulaData::FormulaData(std::span<const int> codes) {
    // {12, 3, 4} calls property 12 with 3 and 4. {12} alone gets an empty list, not none.
    Contents call{ContentsType::Call, port::At(codes, 0), 0, nullptr, std::vector<FormulaData>()};
    // Arguments are evaluated as formulas, so a plain number has to become a formula of one
    // element.
    for (const int code : codes.subspan(1))
        call.Arguments->push_back(FormulaData({Make<const Contents>(Contents{ContentsType::Integer, code})}));
    Elements.push_back(Make<const Contents>(std::move(call)));
}

void FormulaData::Serialize(OutputStream& stream) const {
    // More than 127 elements throw. If this happens in an argument, what came before it is already
    // in the stream.
    WriteSmall<std::int8_t>(stream, static_cast<std::int64_t>(Elements.size()));
    for (const Ref<const Contents>& element : Elements) {
        stream.Write(static_cast<int>(element->Type));
        WriteValue(stream, *element);
        if (!element->Arguments) {
            // The formula "5" is thus the count 1, the type 2, the value 5 and this byte.
            stream.Write(kNoArguments);
            continue;
        }
        WriteSmall<std::int8_t>(stream, static_cast<std::int64_t>(element->Arguments->size()));
        for (const FormulaData& argument : *element->Arguments)
            argument.Serialize(stream);
    }
}

void FormulaData::Deserialize(InputStream& stream, int depth) {
    // Each level of arguments is a call of this method, so a damaged stream could otherwise
    // exhaust the stack. Depth 64 is still read.
    if (depth > MAX_DEPTH) throw port::FormatException(u"formulas nested too deeply");
    Elements.clear();
    const int count = StreamUtil::ReadByte(stream);
    if (count < 0) throw port::FormatException(Concat(u"a formula of ", count, u" elements"));
    for (int i = 0; i < count; i++) {
        Contents element;
        element.Type = static_cast<ContentsType>(StreamUtil::ReadUnsignedByte(stream));
        ReadValue(stream, element);
        // Negative means none, while 0 makes an empty list.
        if (const int arguments = StreamUtil::ReadByte(stream); arguments >= 0) {
            // Makes all arguments as empty formulas first, which the loop then fills in their
            // order.
            element.Arguments.emplace(static_cast<std::size_t>(arguments));
            for (FormulaData& argument : *element.Arguments)
                argument.Deserialize(stream, depth + 1);
        }
        // Elements are shared as const, so this one has to be complete before it is added.
        Elements.push_back(Make<const Contents>(std::move(element)));
    }
}

Text FormulaData::Pack() const {
    OutputStream stream;
    Serialize(stream);
    return Padded::Encode(std::move(stream).ToByteArray());
}

// Goes past the parser: neither property names nor tables of records are needed, as the bytes hold
// numbers.
FormulaData FormulaData::UnPack(const Text& text) {
    InputStream stream(Padded::Decode(text));
    FormulaData data;
    data.Deserialize(stream);
    return data;
}

Text FormulaData::ToString() const {
    TextBuilder text;
    for (const Ref<const Contents>& element : Elements)
        text.Add(text.Length() > 0 ? u" " : u"").Add(element->ToString());
    return text.Build();
}

// --- Arguments ---------------------------------------------------------------------------------------------

void FormulaArgs::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, 0);
    OnSerialize(stream);
}

void FormulaArgs::Deserialize(InputStream& stream) {
    // The number isn't used, but has to be consumed so that OnDeserialize starts where OnSerialize
    // did.
    StreamUtil::ReadInt(stream);
    OnDeserialize(stream);
}

port::ClassRegistry<FormulaArgs>& FormulaArgs::Classes() {
    // The base class is entered while the registry is built, so it is there for the first caller.
    // Derived classes are added to this same object.
    static port::ClassRegistry<FormulaArgs> classes = [] {
        port::ClassRegistry<FormulaArgs> own;
        own.Add(port::ClassInfo<FormulaArgs>::Of<FormulaArgs>(u"FormulaArgs"));
        return own;
    }();
    return classes;
}

}  // namespace tarvex::framework
