#pragma once

#include "framework/data/SaveDataBase.h"
#include "game/Prelude.h"

#include <cstdint>

namespace game::saved {

enum Kind { Int, Long, String, Binary };

/// The index of a value among those of its kind, from its place in the list of all.
template <std::size_t N>
constexpr int IndexOf(const Kind (&kinds)[N], int place) {
    int index = 0;
    for (int i = 0; i < place; ++i)
        index += kinds[i] == kinds[place];
    return index;
}

/// A value of the record in use, read and written like a variable. Throws while there is no such record.
/// `auto` and templates need the call form: `std::max(S::Rank(), 1)`.
template <class Record, class T, auto List, int Index>
struct Value {
    constexpr Value() = default;
    Value(const Value&) = delete;

    T operator()() const { return Slot().Value(); }
    operator T() const { return (*this)(); }  // NOLINT
    void operator=(const T& value) const { Slot() = value; }
    void operator=(const Value&) const = delete;

    void operator+=(const T& value) const { *this = (*this)() + value; }
    void operator-=(const T& value) const { *this = (*this)() - value; }
    void operator++() const { *this += 1; }
    void operator--() const { *this -= 1; }

  private:
    static auto& Slot() { return List(Checked(Record::Current()))[Index]; }
};

template <class Record, int Index>
struct Block {
    /// Empty when it is absent.
    Bytes& operator()() const {
        std::optional<Bytes>& block = Checked(Record::Current()).bins[Index];
        return block ? *block : block.emplace();
    }
    void operator=(Bytes bytes) const { (*this)() = std::move(bytes); }
};

inline std::vector<XInt>& Ints(SaveDataBase& record) {
    return record.ints;
}
inline std::vector<XLong>& Longs(SaveDataBase& record) {
    return record.lngs;
}
inline std::vector<XString>& Strings(SaveDataBase& record) {
    return record.strs;
}

template <class Record, int Index>
using IntOf = Value<Record, int, &Ints, Index>;
template <class Record, int Index>
using LongOf = Value<Record, std::int64_t, &Longs, Index>;
template <class Record, int Index>
using StringOf = Value<Record, Text, &Strings, Index>;
template <class Record, int Index>
using BinaryOf = Block<Record, Index>;

/// The record in use, and its whole lists for values that are reached by an offset. These throw without one.
template <class Record>
struct Accessors {
    /// Null without one.
    static Record* Current() noexcept { return static_cast<Record*>(Record::Current()); }
    static std::vector<XInt>& ints() { return Checked(Current()).ints; }
    static std::vector<XLong>& lngs() { return Checked(Current()).lngs; }
    static std::vector<XString>& strs() { return Checked(Current()).strs; }
    static std::vector<std::optional<Bytes>>& bins() { return Checked(Current()).bins; }
};

}  // namespace game::saved
