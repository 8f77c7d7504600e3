/*
 * Keeps one row as a list of named entries, each either to be written or to be read. One name may
 * have an entry of both kinds, and an entry to read counts only after Acquire has stored the
 * server's answer in it. Lookups then prefer that answer and fall back on the value to write, and
 * the typed getters parse the text they find. Pack writes the form for a request, while Serialize
 * and Deserialize keep the record's entries with their state.
 */
#include "online/hub/GameDataRecord.h"

#include "base/io/StreamUtil.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {

// No value is kept as a null array, so null can be told from a value and goes back out as none.
GameDataRecord::Value GameDataRecord::Data::Get() const {
    return value_.IsNull() ? Value() : Value(value_.ToArray());
}

void GameDataRecord::Data::Set(const Value& value) {
    value_ = value ? SecureByteArray(ByteView(*value)) : SecureByteArray(nullptr);
}

GameDataRecord::GameDataRecord(int friendId, int number, const Text& list, bool insert)
    : GameDataRecord(friendId, number, insert) {
    AddList(list);
}

int GameDataRecord::OwnId() {
    return Parse<int>(Concat(TarvexBase::GetInstance().GetFriendId()));
}

void GameDataRecord::AddList(const Text& list) {
    // Commas separate the pieces, so a value can't contain one. Only the first "=" splits a piece:
    // "b=x=y" writes "x=y" to b. A name before "=" is trimmed, but the value, and a name to read,
    // are taken as they stand.
    for (const Text& piece : StringUtil::Split(list, u",")) {
        if (const int equals = piece.IndexOf(u'='); equals >= 0)
            Add(piece.Substring(0, equals).Trim(), piece.Substring(equals + 1));
        else
            Add(piece);
    }
}

void GameDataRecord::Add(const Text& name) {
    // Asking again for a column changes nothing, and an answer already acquired stays.
    if (!FindEntry(name, false)) dataSet_.push_back({name, nullptr});
}

void GameDataRecord::Add(const Text& name, const Value& data) {
    // A second value for the same name replaces the first, even if there is also an entry to read
    // by that name.
    Data* entry = FindEntry(name, true);
    (entry ? *entry : dataSet_.emplace_back(Data{name, nullptr, true})).Set(data);
}

void GameDataRecord::Add(const Text& name, const Text& value) {
    Add(name, value ? Value(StringEx::GetBytes(value)) : Value());
}

void GameDataRecord::Acquire(const Text& name, const Value& data) {
    Data* entry = FindEntry(name, false);
    // Answers for columns that weren't asked for are dropped.
    if (!entry) return;
    entry->Set(data);
    // Set for a null answer too, so that null then hides a value to be written under the same
    // name.
    entry->acquired_ = true;
}

// The pointer leads into dataSet_ and holds only until an entry is added.
GameDataRecord::Data* GameDataRecord::FindEntry(const Text& name, bool toSet) {
    const auto found = std::ranges::find_if(
        dataSet_, [&](const Data& entry) { return entry.toset_ == toSet && entry.name_.Value() == name; });
    return found == dataSet_.end() ? nullptr : &*found;
}

const GameDataRecord::Data* GameDataRecord::Find(const Text& name) const {
    const Data* toWrite = nullptr;
    for (const Data& entry : dataSet_) {
        if (entry.name_.Value() != name) continue;
        // An answer wins wherever it stands in the list. After "a,a=1" the result is 1, and once 5
        // is acquired for a, it is 5. A column that was only asked for isn't found at all.
        if (!entry.toset_ && entry.acquired_) return &entry;
        if (entry.toset_ && !toWrite) toWrite = &entry;
    }
    return toWrite;
}

// None can mean a missing entry or a null value; Contains tells them apart.
GameDataRecord::Value GameDataRecord::GetData(const Text& name) const {
    const Data* entry = Find(name);
    return entry ? entry->Get() : Value();
}

Text GameDataRecord::GetString(const Text& name) const {
    const Value data = GetData(name);
    return data ? JString::New(*data) : Text();
}

int GameDataRecord::GetInteger(const Text& name) const {
    int value = 0;
    // A null value gives the smallest number as well.
    TryGetInteger(name, value, INT32_MIN);
    return value;
}

std::int64_t GameDataRecord::GetValue(const Text& name) const {
    std::int64_t value = 0;
    TryGetValue(name, value, INT64_MIN);
    return value;
}

bool GameDataRecord::TryGetData(const Text& name, Value& to, const Value& def) const {
    // An entry with a null value yields null and true here. The text and number forms below put
    // the default in its place, yet also return true.
    to = Contains(name) ? GetData(name) : def;
    return Contains(name);
}

bool GameDataRecord::TryGetString(const Text& name, Text& to, const Text& def) const {
    const Text text = GetString(name);
    to = text ? text : def;
    return Contains(name);
}

bool GameDataRecord::TryGetInteger(const Text& name, int& to, int def) const {
    const Text text = GetString(name);
    to = text ? Parse<int>(text) : def;
    return Contains(name);
}

bool GameDataRecord::TryGetValue(const Text& name, std::int64_t& to, std::int64_t def) const {
    const Text text = GetString(name);
    to = text ? Parse<std::int64_t>(text) : def;
    return Contains(name);
}

std::vector<Text> GameDataRecord::GetNames() const {
    std::vector<Text> names;
    for (const Data& entry : dataSet_) {
        // A name that is both read and written is listed once, at its first place.
        if (std::ranges::find(names, entry.name_.Value()) == names.end()) names.push_back(entry.name_);
    }
    return names;
}

GameDataRecord GameDataRecord::Copy(bool toSet) const {
    // The copy starts with user id -1 and exist_ true, whatever this record has; only the key,
    // isInsert_ and the chosen entries carry over.
    GameDataRecord copy(GetFriendId(), GetNumber(), isInsert_);
    // A name with a dot is a column of another table, which can only be read.
    std::ranges::copy_if(dataSet_, std::back_inserter(copy.dataSet_), [&](const Data& entry) {
        return entry.toset_ == toSet && !(toSet && entry.name_.Value().Contains(u"."));
    });
    return copy;
}

GameDataRecord GameDataRecord::Clone() const {
    GameDataRecord copy = *this;
    // Everything else is kept, acquired answers included, but a row that the server didn't have
    // counts as existing again.
    copy.exist_ = true;
    return copy;
}

Text GameDataRecord::ToString() const {
    TextBuilder text;
    text.Add(
        Concat(u"userId [", GetUserId(), u"] friendId [", GetFriendId(), u"] number [", GetNumber(), u"]"));
    for (const Data& entry : dataSet_) {
        const Value value = entry.Get();
        text.Add(Concat(entry.toset_ ? u"\nset:" : u"\nget:", entry.name_.Value(), u":",
                        value ? JString::New(*value) : Text(u"null")));
    }
    return text.Build();
}

// The kind of an entry isn't written, so a record should first go through Copy, and the request's
// mode tells whether its columns are set or read. Entries not yet answered go with a null value.
void GameDataRecord::Pack(OutputStream& os) const {
    for (const int number : {GetUserId(), GetFriendId(), GetNumber(), static_cast<int>(dataSet_.size())})
        StreamUtil::WriteInt(os, number);
    for (const Data& entry : dataSet_) {
        StreamUtil::WriteBytes(os, StringEx::GetBytes(entry.name_));
        StreamUtil::WriteBytes(os, TarvexBase::ToDBValue(u"t_gamedata", entry.name_, entry.Get()));
    }
}

void GameDataRecord::Serialize(OutputStream& os) const {
    for (const int number : {GetUserId(), GetFriendId(), GetNumber()})
        StreamUtil::WriteInt(os, number);
    StreamUtil::WriteBoolean(os, exist_);
    StreamUtil::WriteInt(os, static_cast<int>(dataSet_.size()));
    for (const Data& entry : dataSet_) {
        StreamUtil::WriteBytes(os, StringEx::GetBytes(entry.name_));
        // The value goes unconverted, without the quotes or flag byte that Pack adds, so it comes
        // back exactly as it was.
        StreamUtil::WriteBytes(os, entry.Get());
        StreamUtil::WriteBoolean(os, entry.toset_);
        StreamUtil::WriteBoolean(os, entry.acquired_);
    }
}

// Must read in the order in which Serialize writes. isInsert_ isn't part of the data, so the
// record keeps its own.
void GameDataRecord::Deserialize(InputStream& stream) {
    for (XInt* number : {&userId_, &friendId_, &number_})
        *number = StreamUtil::ReadInt(stream);
    exist_ = StreamUtil::ReadByte(stream) == 1;
    // Old entries go first, or they would mix with those read and could hide them in lookups.
    dataSet_.clear();
    for (int left = StreamUtil::ReadInt(stream); left > 0; left--) {
        Data& entry = dataSet_.emplace_back();
        if (const Value name = StreamUtil::ReadBytes(stream)) entry.name_ = JString::New(*name);
        entry.Set(StreamUtil::ReadBytes(stream));
        entry.toset_ = StreamUtil::ReadBoolean(stream);
        entry.acquired_ = StreamUtil::ReadBoolean(stream);
    }
}

}  // namespace tarvex
