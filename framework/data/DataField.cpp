/*
 * Reads saved values even when a field has changed its type since the save was written. A table
 * pairs each type that can be saved with its name and a reader, and Find searches it by either.
 * Read takes a value directly if the types agree; otherwise it turns the saved value into text and
 * lets the field's cell parser try that.
 */
#include "framework/data/DataField.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

template <class T>
Text ReadText(InputStream& stream) {
    // The value is read before its type is looked at, so the stream moves past it even where null
    // is returned, as for lists. A text has its "%" written as "%25", because parsing a text cell
    // decodes it again.
    const T value = Codec<T>::Read(stream);
    if constexpr (std::is_same_v<T, bool>)
        return value ? u"1" : u"0";
    else if constexpr (std::is_convertible_v<T, Text>)
        return Text(value).Replace(u"%", u"%25");
    else if constexpr (requires { value.ToString(); })
        return value.ToString();
    else if constexpr (std::is_arithmetic_v<T>)
        return ToText(value);
    else
        return nullptr;
}

/// The type and lists of it, of so many levels.
template <class T, int Levels>
void Add(std::vector<SavedKind>& kinds, const Text& name) {
    kinds.push_back({name, port::KeyOf<T>(), &ReadText<T>});
    // Each step wraps the type in one more vector: int32 with 5 levels gives six kinds, from
    // "int32" to "int32[][][][][]".
    if constexpr (Levels > 0) Add<std::vector<T>, Levels - 1>(kinds, Concat(name, u"[]"));
}

const std::vector<SavedKind>& Kinds() {
    // Built at the first call and never changed afterwards, so the pointers that FindBy returns
    // stay valid.
    static const std::vector<SavedKind> kinds = [] {
        std::vector<SavedKind> list;
        Add<bool, 2>(list, u"bool");
        Add<std::int16_t, 0>(list, u"int16");
        Add<std::int32_t, 5>(list, u"int32");
        Add<std::int64_t, 2>(list, u"int64");
        Add<float, 0>(list, u"float");
        Add<double, 0>(list, u"double");
        Add<FixedFloat, 1>(list, u"FixedFloat");
        Add<Text, 5>(list, u"text");
        Add<XShort, 0>(list, u"XShort");
        Add<XInt, 5>(list, u"XInt");
        Add<XLong, 0>(list, u"XLong");
        Add<XString, 5>(list, u"XString");
        return list;
    }();
    return kinds;
}

template <class Key, class Member>
const SavedKind* FindBy(const Key& key, Member member) noexcept {
    const auto found = std::ranges::find(Kinds(), key, member);
    return found == Kinds().end() ? nullptr : &*found;
}

}  // namespace

const SavedKind* SavedKind::Find(port::TypeKey type) noexcept {
    return FindBy(type, &SavedKind::type);
}

const SavedKind* SavedKind::Find(const Text& name) noexcept {
    return FindBy(name, &SavedKind::name);
}

void SavedKind::Read(InputStream& stream, const ValueKind* kind, void* value) const {
    // The same type needs no detour through text, and this is the way by which lists are restored.
    if (kind && kind->savedAs == type) {
        kind->stored.read(stream, value);
        return;
    }
    // Read even if there is no field to fill, so that the stream stands at the next value.
    const Text text = readText(stream);
    if (!text || !kind || !kind->parse) return;
    try {
        kind->parse(text, value);
    } catch (const port::Exception&) {
        // The new type has no such value.
    }
}

}  // namespace tarvex::framework
