/*
 * Gives an identifier its text forms and carries it through a stream as name, type, key and value,
 * an order that Serialize and Deserialize must share.
 */
#include "base/resources/Id.h"

#include "base/io/StreamUtil.h"

namespace tarvex {

Text Id::Key() const {
    if (Value == -1) return u"";
    return Type.IsEmpty() ? ToText(Value) : Concat(Type, u".", Value);
}

Text Id::ToString() const {
    // Keeps what follows the last dot; a type without a dot is left out of the text.
    const int dot = Type.LastIndexOf(u'.');
    return Concat(dot < 0 ? Text() : Type.Substring(dot + 1), dot < 0 ? u"" : u".", Name, u"(", Value, u")");
}

void Id::Serialize(OutputStream& stream) const {
    StreamUtil::WriteString(stream, Name);
    StreamUtil::WriteString(stream, Type);
    StreamUtil::WriteString(stream, Key());
    StreamUtil::WriteInt(stream, Value);
}

void Id::Deserialize(InputStream& stream) {
    Name = StreamUtil::ReadString(stream);
    Type = StreamUtil::ReadString(stream);
    StreamUtil::ReadString(stream);  // the key follows from the others
    Value = StreamUtil::ReadInt(stream);
}

}  // namespace tarvex
