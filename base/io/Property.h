#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/XString.h"

#include <optional>
#include <vector>

namespace tarvex {

struct PropertyBase {
    /// The kinds of values, in their stored order.
    enum Type : int { TYPE_PRO = 0, TYPE_INT = 1, TYPE_LNG = 2, TYPE_STR = 3, TYPE_BIN = 4, TYPE_END = 5 };

    static constexpr int GetTypeNum() { return TYPE_END; }
    /// "pro", "int", "lng", "str" or "bin"; null for any other number.
    static Text GetTypeTag(int type);
};

/// A table of five typed lists with a stored form, in which records keep their fields. Plain and masked
/// tables have the same stored form and convert into one another.
template <class Int, class Long, class String>
class BasicProperty : public PropertyBase {
  public:
    std::vector<BasicProperty> pros;
    std::vector<Int> ints;
    std::vector<Long> lngs;
    std::vector<String> strs;                // with null texts
    std::vector<std::optional<Bytes>> bins;  // with absent blocks

    BasicProperty() = default;
    BasicProperty(std::vector<BasicProperty> pros, std::vector<Int> ints, std::vector<Long> lngs,
                  std::vector<String> strs, std::vector<std::optional<Bytes>> bins)
        : pros(std::move(pros)),
          ints(std::move(ints)),
          lngs(std::move(lngs)),
          strs(std::move(strs)),
          bins(std::move(bins)) {}
    template <class I, class L, class S>
    requires(!std::same_as<I, Int>) BasicProperty(const BasicProperty<I, L, S>& other)
        : pros(other.pros.begin(), other.pros.end()),
          ints(other.ints.begin(), other.ints.end()),
          lngs(other.lngs.begin(), other.lngs.end()),
          strs(other.strs.begin(), other.strs.end()),
          bins(other.bins) {}

    /// The number of values of a kind.
    int Size(int type) const noexcept;
    /// Empties every block; their number stays.
    void DisposeBin();

    void ToByteArray(OutputStream& stream) const;
    Bytes ToByteArray() const;
    BasicProperty<int, std::int64_t, Text> ToProperty() const { return *this; }

    /// Fills the lists that the table has: surplus stored values are dropped, and those that aren't stored
    /// stay. An empty list takes the stored length. Throws EOFException or IllegalFileException for damaged
    /// data, which leaves what was read before.
    void Load(InputStream& stream) { Load(stream, false, 0); }
    void Load(ByteView data);
    /// Older data may end early, between two kinds.
    void Load_iOS_OLD(InputStream& stream) { Load(stream, true, 0); }
    void Load_iOS_OLD(ByteView data);

    /// The values of one kind alone, as the stored form has them behind their number.
    void Write(OutputStream& stream, int type) const;
    void Read(InputStream& stream, int type, int size) { Read(stream, type, size, 0); }

  private:
    void Load(InputStream& stream, bool mayEndEarly, int depth);
    void Read(InputStream& stream, int type, int size, int depth);
};

using Property = BasicProperty<int, std::int64_t, Text>;
using XProperty = BasicProperty<XInt, XLong, XString>;
using SecureProperty = XProperty;

extern template class BasicProperty<int, std::int64_t, Text>;
extern template class BasicProperty<XInt, XLong, XString>;

}  // namespace tarvex
