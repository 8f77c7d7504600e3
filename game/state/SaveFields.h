// A block of a save is one function that names its fields to `auto& io`, which is one of these two.
#pragma once

#include "base/io/Sealed.h"
#include "base/io/StreamUtil.h"
#include "game/data/SaveStream.h"
#include "game/state/S.h"

#include <algorithm>

namespace game {

/// Both know the version of the save that is being written or read.
struct SavedFields {
    /// `if (io.Has(SaveVersion::MOODS)) io(h.mood_);`: in an older save it keeps its first value.
    static bool Has(SaveVersion version) { return S::SavedataVersion >= static_cast<int>(version); }
};

class FieldWriter : public SavedFields {
  public:
    explicit FieldWriter(OutputStream& stream) noexcept : stream_(stream) {}

    /// Values, and lists without their count.
    template <class... Values>
    void operator()(const Values&... values) {
        (Put(values), ...);
    }
    /// Lists as long as a table, with their count: a save outlives a change of the table's length.
    template <class... Lists>
    void Rows(const Lists&... lists) {
        WriteValues(stream_, lists...);
    }
    /// The same for lists that have a count only from SaveVersion::TABLE_LENGTHS on. Before, they have
    /// `first` entries.
    template <class... Lists>
    void CountedRows(int first, const Lists&... lists) {
        const auto write = [&](const auto& list) {
            const int count = Has(SaveVersion::TABLE_LENGTHS) ? static_cast<int>(list.size()) : first;
            if (Has(SaveVersion::TABLE_LENGTHS)) Put(count);
            for (int row = 0; row < count; row++)
                Put(list[row]);
        };
        (write(lists), ...);
    }
    /// A list of any length, with its count; entry(element) names the fields of each.
    template <class List, class Entry>
    void Queue(const List& list, Entry entry) {
        Put(static_cast<int>(list.size()));
        std::ranges::for_each(list, entry);
    }
    template <class List>
    void Queue(const List& list) {
        Rows(list);
    }
    /// In 16 bits, at whose ends a number stays.
    void Short(int value) { StreamUtil::WriteShort(stream_, std::clamp(value, -32768, 32767)); }
    void Shorts(const std::vector<int>& values) {
        for (const int value : values)
            Short(value);
    }
    /// Returns the version that the block has from here on.
    int Version(int code) {
        StreamUtil::WriteVersion(stream_, code);
        return code;
    }
    template <class T>
    void Object(const T& object) {
        object.Serialize(stream_);
    }

  private:
    template <class T>
    void Put(const T& value) {
        if constexpr (requires { std::size(value); }) {
            for (const typename T::value_type& element : value)
                Put(element);
        } else {
            Codec<T>::Write(stream_, value);
        }
    }

    OutputStream& stream_;
};

/// Lists keep the length that they have, queues excepted. Nothing is allocated by a stored count alone.
class FieldReader : public SavedFields {
  public:
    explicit FieldReader(InputStream& stream) noexcept : stream_(stream) {}

    template <class... Values>
    void operator()(Values&... values) {
        (Get(values), ...);
    }
    template <class... Lists>
    void Rows(Lists&... lists) {
        (GetRows(lists), ...);
    }
    template <class... Lists>
    void CountedRows(int first, Lists&... lists) {
        const auto read = [&]<class List>(List& list) {
            const int stored = Has(SaveVersion::TABLE_LENGTHS) ? SaveStream::ReadLength(stream_) : first;
            for (int row = 0; row < stored; row++) {
                typename List::value_type value{};
                Get(value);
                if (row < std::ssize(list)) list[row] = value;
            }
        };
        (read(lists), ...);
    }
    template <class List, class Entry>
    void Queue(List& list, Entry entry) {
        list.clear();
        for (int count = SaveStream::ReadLength(stream_); count > 0; count--)
            entry(list.emplace_back());
    }
    template <class List>
    void Queue(List& list) {
        ReadValues(stream_, list);
    }
    void Short(int& value) { value = StreamUtil::ReadShort(stream_); }
    void Shorts(std::vector<int>& values) {
        for (int& value : values)
            Short(value);
    }
    int Version(int /*code*/) {
        const auto stamp = StreamUtil::ReadVersion(stream_);
        return stream_.Version();
    }
    template <class T>
    void Object(T& object) {
        object.Deserialize(stream_);
    }

  private:
    template <class T>
    void Get(T& value) {
        if constexpr (std::same_as<T, std::vector<bool>>) {
            for (auto bit : value)
                bit = Codec<bool>::Read(stream_);
        } else if constexpr (requires { std::size(value); }) {
            for (auto& element : value)
                Get(element);
        } else {
            value = Codec<T>::Read(stream_);
        }
    }
    template <class List>
    void GetRows(List& list) {
        const std::size_t length = list.size();
        ReadValues(stream_, list);
        if constexpr (requires { list.resize(length); }) list.resize(length);
    }

    InputStream& stream_;
};

/// Throws IllegalFileException unless it holds.
inline void RequireInSave(bool holds, const Text& what) {
    if (!holds) throw IllegalFileException(Concat(u"the save has a wrong ", what));
}

}  // namespace game
