/*
 * Turns a table of five typed lists into bytes and back. The stored form is the number of kinds,
 * then for each kind its number, its count and its values. A nested table is a block behind its
 * length, and the same code runs again inside it. Write and Read each spell out this layout, so
 * they must change together.
 */
#include "base/io/Property.h"

#include "base/io/StreamUtil.h"
#include "base/port/TarvexException.h"
#include "base/port/strings/StringUtil.h"

namespace tarvex {
namespace {

// The outermost table has depth 0, so one at depth 101 is refused. This bounds the recursion
// between Load and Read.
constexpr int kDeepest = 100;

/// Reads a list's values into the places that it has; an empty list gets one for each.
template <class T, class ReadValue>
void ReadInto(InputStream& stream, std::vector<T>& list, int count, int leastBytes, ReadValue readValue) {
    // leastBytes is the smallest stored form of one value: 4 for an int or a bare length, 8 for a
    // long.
    RequireCount(stream, count, leastBytes);
    if (list.empty() && count > 0) list.resize(static_cast<std::size_t>(count));
    for (int i = 0; i < count; i++) {
        // Surplus values are still read, or the next kind would start in the middle of them. With
        // 3 places and 5 stored values the last 2 end here; with 2 stored values the third place
        // keeps its old one.
        T dropped;
        readValue(i < static_cast<int>(list.size()) ? list[static_cast<std::size_t>(i)] : dropped);
    }
}

}  // namespace

Text PropertyBase::GetTypeTag(int type) {
    constexpr Text kTags[] = {u"pro", u"int", u"lng", u"str", u"bin"};
    return type >= 0 && type < TYPE_END ? kTags[type] : nullptr;
}

template <class Int, class Long, class String>
int BasicProperty<Int, Long, String>::Size(int type) const noexcept {
    const std::size_t sizes[] = {pros.size(), ints.size(), lngs.size(), strs.size(), bins.size()};
    return type >= 0 && type < TYPE_END ? static_cast<int>(sizes[type]) : 0;
}

template <class Int, class Long, class String>
void BasicProperty<Int, Long, String>::DisposeBin() {
    // An absent block becomes present and empty too.
    for (std::optional<Bytes>& block : bins)
        block.emplace();
}

template <class Int, class Long, class String>
void BasicProperty<Int, Long, String>::ToByteArray(OutputStream& stream) const {
    // Empty lists are written as well, with count 0, so a table without values takes eleven ints:
    // the 5, then two for each kind.
    StreamUtil::WriteInt(stream, GetTypeNum());
    for (int type = 0; type < GetTypeNum(); type++) {
        StreamUtil::WriteInt(stream, type);
        StreamUtil::WriteInt(stream, Size(type));
        Write(stream, type);
    }
}

template <class Int, class Long, class String>
void BasicProperty<Int, Long, String>::Write(OutputStream& stream, int type) const {
    switch (type) {
        case TYPE_PRO:
            for (const BasicProperty& table : pros)
                StreamUtil::WriteBytes(stream, table.ToByteArray());
            break;
        case TYPE_INT:
            for (const Int& value : ints)
                StreamUtil::WriteInt(stream, value);
            break;
        case TYPE_LNG:
            for (const Long& value : lngs)
                StreamUtil::WriteLong(stream, value);
            break;
        case TYPE_STR:
            for (const String& text : strs)
                Codec<Text>::Write(stream, text);
            break;
        case TYPE_BIN:
            for (const std::optional<Bytes>& block : bins)
                StreamUtil::WriteBytes(stream, block);
            break;
    }
}

template <class Int, class Long, class String>
Bytes BasicProperty<Int, Long, String>::ToByteArray() const {
    OutputStream stream;
    ToByteArray(stream);
    return std::move(stream).ToByteArray();
}

template <class Int, class Long, class String>
void BasicProperty<Int, Long, String>::Load(ByteView data) {
    InputStream stream(data);
    Load(stream);
}

template <class Int, class Long, class String>
void BasicProperty<Int, Long, String>::Load_iOS_OLD(ByteView data) {
    InputStream stream(data);
    Load_iOS_OLD(stream);
}

template <class Int, class Long, class String>
void BasicProperty<Int, Long, String>::Load(InputStream& stream, bool mayEndEarly, int depth) {
    if (depth > kDeepest) throw IllegalFileException(u"property tables nested too deeply");
    const int kinds = StreamUtil::ReadInt(stream);
    // An early end is accepted only here, before a kind's number, and only for the outermost
    // table, as Read loads nested ones without it.
    for (int i = 0; i < kinds && !(mayEndEarly && stream.Available() <= 0); i++) {
        const int type = StreamUtil::ReadInt(stream), size = StreamUtil::ReadInt(stream);
        Read(stream, type, size, depth);
    }
}

template <class Int, class Long, class String>
void BasicProperty<Int, Long, String>::Read(InputStream& stream, int type, int size, int depth) {
    switch (type) {
        case TYPE_PRO:
            return ReadInto(stream, pros, size, 4, [&](BasicProperty& table) {
                InputStream block(stream.Take(StreamUtil::ReadInt(stream)));
                // Loads into a copy that starts with the table's own lists, so a failure inside
                // leaves this table as it was.
                BasicProperty loaded = table;
                loaded.Load(block, false, depth + 1);
                table = std::move(loaded);
            });
        case TYPE_INT:
            return ReadInto(stream, ints, size, 4, [&](Int& value) { value = StreamUtil::ReadInt(stream); });
        case TYPE_LNG:
            return ReadInto(stream, lngs, size, 8,
                            [&](Long& value) { value = StreamUtil::ReadLong(stream); });
        case TYPE_STR:
            return ReadInto(stream, strs, size, 4, [&](String& text) {
                const int length = StreamUtil::ReadInt(stream);
                // Length -1 marks a null text and has no bytes behind it.
                text = length == -1 ? Text() : StringUtil::GetString(stream.Take(length));
            });
        case TYPE_BIN:
            return ReadInto(stream, bins, size, 4,
                            [&](std::optional<Bytes>& block) { block = StreamUtil::ReadBytes(stream); });
        default:
            // An unknown kind with count 0 has no bytes to pass over. With values, their length
            // isn't known and the next kind couldn't be found.
            if (size != 0) throw IllegalFileException(Concat(u"unknown kind of property: ", type));
    }
}

// The members are defined here and not in the header, so a table of other types needs a line of
// its own.
template class BasicProperty<int, std::int64_t, Text>;
template class BasicProperty<XInt, XLong, XString>;

}  // namespace tarvex
