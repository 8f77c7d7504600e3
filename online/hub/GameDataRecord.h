#pragma once

#include "base/port/Bytes.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Masked.h"
#include "base/types/XString.h"

#include <optional>
#include <vector>

namespace tarvex {

/// A player's row in a table of the server: values to write to its columns, and columns to read. Texts and
/// numbers are their UTF-8.
/// Nothing in this game uses it.
class GameDataRecord {
  public:
    using Value = std::optional<Bytes>;

    GameDataRecord() : GameDataRecord(-1, 0, true) {}
    /// `insert`: the row is new.
    GameDataRecord(int friendId, int number, bool insert)
        : friendId_(friendId), number_(number), isInsert_(insert) {}
    GameDataRecord(int friendId, int number, const Text& list, bool insert);
    // The player's own; they throw FormatException before the first login.
    GameDataRecord(int number, std::same_as<bool> auto insert) : GameDataRecord(OwnId(), number, insert) {}
    GameDataRecord(int number, const Text& list, bool insert)
        : GameDataRecord(OwnId(), number, list, insert) {}

    /// "a,b=1": reads a, writes b.
    void AddList(const Text& list);
    /// To read.
    void Add(const Text& name);
    // To write
    void Add(const Text& name, const Value& data);
    void Add(const Text& name, const Text& value);
    void Add(const Text& name, std::int64_t value) { Add(name, ToText(value)); }
    /// The server's answer for a column to read.
    void Acquire(const Text& name, const Value& data);

    // What was read, else what is to be written. Numbers throw FormatException for another text.
    bool Contains(const Text& name) const { return Find(name) != nullptr; }
    Value GetData(const Text& name) const;
    Text GetString(const Text& name) const;
    /// The smallest number when there is none.
    int GetInteger(const Text& name) const;
    std::int64_t GetValue(const Text& name) const;
    // False and the default when there is none; the default too for a null value.
    bool TryGetData(const Text& name, Value& to, const Value& def) const;
    bool TryGetString(const Text& name, Text& to, const Text& def) const;
    bool TryGetInteger(const Text& name, int& to, int def) const;
    bool TryGetValue(const Text& name, std::int64_t& to, std::int64_t def) const;
    std::vector<Text> GetNames() const;

    int GetUserId() const { return userId_; }
    int GetFriendId() const { return friendId_; }
    int GetNumber() const { return number_; }
    /// After a request: the server has that row.
    bool Exist() const noexcept { return exist_; }

    /// With only what is to be written, or only what is to be read.
    GameDataRecord Copy(bool toSet) const;
    GameDataRecord Clone() const;

    Text ToString() const;
    /// As a request carries it.
    void Pack(OutputStream& os) const;
    void Serialize(OutputStream& os) const;
    void Deserialize(InputStream& stream);

  private:
    friend class TarvexBase;
    struct Data {
        XString name_;
        SecureByteArray value_;
        bool toset_ = false, acquired_ = false;

        Value Get() const;
        void Set(const Value& value);
    };

    static int OwnId();
    const Data* Find(const Text& name) const;
    Data* FindEntry(const Text& name, bool toSet);

    XInt userId_ = -1, friendId_, number_;
    std::vector<Data> dataSet_;
    bool exist_ = true, isInsert_;
};

}  // namespace tarvex
