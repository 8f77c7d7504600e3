/*
 * Exchanges players' rows of the game table with one server script, where a mode names the kind of
 * request. A column's name alone decides how its value travels: texts are quoted, binary values
 * get a flag byte and perhaps compression, and the rest go unchanged. The batch request sorts and
 * groups the records, lets them pack themselves, and puts the answers into copies of the caller's
 * records. Search and ranking build new records from the rows found, so they must read the answer
 * with the same column list they sent. All three return early while offline.
 */
#include "base/io/Compressor.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {
namespace {

constexpr Text kGameTable = u"t_gamedata", kGameScript = u"gamedata.php";
// Unknown and plain columns pass their values unchanged in both directions; only the other two are
// converted.
enum ColumnType { UnknownColumn = -1, PlainColumn, TextColumn, BinaryColumn };

/// Empty pieces at the front vanish.
Text JoinList(const std::vector<Text>& pieces) {
    TextBuilder list;
    // A comma goes in only once there is text before it: "", "a", "", "b" give "a,,b".
    for (const Text& piece : pieces)
        list.Add(list.Length() > 0 ? u"," : u"").Add(piece);
    return list.Build();
}

// Doubling the quotes keeps the text one SQL literal: it's becomes 'it''s'. The timestamp call
// must stay bare, or it would be stored as a text instead of being evaluated.
Text QuoteForDB(const Text& text) {
    if (text.Trim() == u"CURRENT_TIMESTAMP()") return text;
    return Concat(u"'", text.Trim().Replace(u"'", u"''"), u"'");
}

Text QuoteCondition(const Text& condition) {
    // The longer signs come first because "=" is also found inside "<=>" and "!=", which would
    // leave part of the sign on the column's name. So str_1=abc becomes str_1='abc', while v0=3
    // stays as it is.
    for (const std::u16string_view sign : {u"<=>", u"<>", u"!=", u"="}) {
        const int at = condition.IndexOf(sign), end = at + static_cast<int>(sign.size());
        // Skips a sign that is absent or has no column before it, and a "=" with nothing after it.
        if (at <= 0 || at == condition.Length() - 1) continue;
        if (TarvexBase::GetColumnType(kGameTable, condition.Substring(0, at)) == TextColumn)
            return condition.Substring(0, end) + QuoteForDB(condition.Substring(end));
    }
    return condition;
}

Text ColumnsOrUsual(const Text& get) {
    return TarvexBase::CorrectGetGameData(get ? get : Text(u"friendid,number,v0"));
}

// `more` joins only the usual conditions; a caller's own replace the whole set, so a search with
// its own must name reg_friend itself if it matters.
Text ConditionsOrUsual(const Text& where, const Text& more) {
    return TarvexBase::CorrectWhereGameData(where ? where
                                                  : Concat(u"pid=", Config::PID, u",ban=0,is_alive=1", more));
}

GameDataRecord ReadFoundRow(InputStream& stream, const Text& columns, bool ranked) {
    // The order is that of the reply: player, number, the rank if there is one, then one value per
    // column. Add is used because Acquire would ignore names that the new record never asked for.
    const int friendId = StreamUtil::ReadInt(stream), number = StreamUtil::ReadInt(stream);
    GameDataRecord record(friendId, number, true);
    if (ranked) record.Add(u"_rank", StreamUtil::ReadInt(stream));
    for (const Text& name : StringUtil::Split(columns, u","))
        record.Add(name, StreamUtil::ReadBytes(stream));
    return record;
}

}  // namespace

// --- Values ------------------------------------------------------------------------------------------------

int TarvexBase::GetColumnType(const Text& table, const Text& column) {
    if (!column) return UnknownColumn;
    const Text name = column.Trim();
    if (table == u"t_user") return name == u"name" ? TextColumn : UnknownColumn;
    if (table != kGameTable) return UnknownColumn;
    if (name == u"country" || name == u"ins_date" || name == u"login" || name == u"upload") return TextColumn;
    // What stands before the first underscore decides: str_1, s_1 and s12 are texts, dat_1, d_1
    // and d4 are binary. The names tested above would otherwise count as plain.
    const Text prefix = name.Split(u"_").front();
    const auto is = [&](const Text& word) {
        const Text letter = word.Substring(0, 1);
        return prefix == word || prefix == letter ||
               (prefix.StartsWith(letter) && Wire::TryParse<int>(prefix.Substring(1)));
    };
    return is(u"str") ? TextColumn : is(u"dat") ? BinaryColumn : PlainColumn;
}

std::optional<Bytes> TarvexBase::ToDBValue(const Text& table, const Text& name,
                                           const std::optional<Bytes>& value) {
    const int type = value ? GetColumnType(table, name) : UnknownColumn;
    if (type == TextColumn) return StringEx::GetBytes(QuoteForDB(JString::New(*value)));
    if (type != BinaryColumn) return value;
    Bytes stored = Compressor::Compress(*value);
    // The first byte tells which form follows: 100 bytes that shrink to 40 are stored as 41
    // starting with 1, but if they don't shrink, as 101 starting with 0. An empty value becomes a
    // single 0.
    const bool pays = stored.size() < value->size();
    if (!pays) stored = *value;
    stored.insert(stored.begin(), pays);
    return stored;
}

std::optional<Bytes> TarvexBase::FromDBValue(const Text& table, const Text& name,
                                             const std::optional<Bytes>& value) {
    // Null and empty values return unchanged, since there is no flag byte to take off.
    const int type = value && !value->empty() ? GetColumnType(table, name) : UnknownColumn;
    if (type == TextColumn) return StringEx::GetBytes(JString::New(*value));
    if (type != BinaryColumn) return value;
    const ByteView data = ByteView(*value).subspan(1);
    return value->front() == 1 ? Compressor::Expand(data) : Wire::Copy(data);
}

Text TarvexBase::CorrectGetGameData(const Text& get) {
    return get ? JoinList(StringUtil::Split(get, u",")) : get;
}

Text TarvexBase::CorrectWhereGameData(const Text& where) {
    // Commas separate the conditions, so each is quoted on its own before they are joined again.
    std::vector<Text> conditions = StringUtil::Split(where, u",");
    std::ranges::transform(conditions, conditions.begin(), QuoteCondition);
    return where ? JoinList(conditions) : where;
}

// --- Requests ----------------------------------------------------------------------------------------------

TarvexBase::Records TarvexBase::ConnectGameData(const Text& tbname, const Records& dataList) {
    if (offlineMode_) return dataList;
    Records ordered = dataList;
    // Orders by player, then by number, as long as numbers stay below 1000: player 5, number 2
    // gives 5002. The 64-bit product can't overflow, and only the request is sorted; the result
    // keeps the caller's order.
    std::ranges::stable_sort(ordered, {}, [](const GameDataRecord& record) {
        return std::int64_t{record.GetFriendId()} * 1000 + record.GetNumber();
    });
    OutputStream body;
    std::vector<Text> modes;
    for (const Text& mode : {Text(u"set"), Text(u"upd"), Text(u"get")}) {
        Records group;
        for (const GameDataRecord& record : ordered) {
            // New rows go under set and the others under upd, while get looks at both. A new
            // record made from "a,b=1" is thus sent twice, with b under set and a under get, and
            // the mode becomes "set,get".
            if (mode != u"get" && record.isInsert_ != (mode == u"set")) continue;
            GameDataRecord part = record.Copy(mode != u"get");
            // Empty parts are dropped before the group is counted, as the count written below must
            // match the records packed after it.
            if (!part.dataSet_.empty()) group.push_back(std::move(part));
        }
        if (group.empty()) continue;
        modes.push_back(mode);
        StreamUtil::WriteInt(body, static_cast<int>(group.size()));
        for (const GameDataRecord& record : group)
            record.Pack(body);
    }
    // With nothing to write or read there is no request, and the records keep their exist_ as it
    // was.
    if (modes.empty()) return dataList;

    const Text script = MakeScript(kGameScript, {{u"mode", JoinList(modes)}, {u"tbname", tbname}});
    // From here on a row exists only if the reply names it.
    Records result = dataList;
    for (GameDataRecord& record : result)
        record.exist_ = false;
    for (const Bytes& part : Connect(script, body.View(), true, true)) {
        if (part.empty()) continue;
        InputStream row{ByteView(part)};
        const int user = StreamUtil::ReadInt(row), player = StreamUtil::ReadInt(row);
        const int number = StreamUtil::ReadInt(row);
        const auto record = std::ranges::find_if(result, [&](const GameDataRecord& asked) {
            // -1 is no user id to match by: records start with it, so it would fit rows of other
            // players. Among records with the same key, the first takes the answer.
            return ((user != -1 && asked.GetUserId() == user) || asked.GetFriendId() == player) &&
                   asked.GetNumber() == number;
        });
        // Each part has its own stream, so a row that nobody asked for can be left half read.
        if (record == result.end()) continue;
        record->exist_ = true;
        for (int left = StreamUtil::ReadInt(row); left > 0; left--) {
            const Text name = StreamUtil::ReadString(row);
            // Undoes the storage form by the rules of the game table, whatever tbname is, just as
            // Pack applies them.
            record->Acquire(name, FromDBValue(kGameTable, name, StreamUtil::ReadBytes(row)));
        }
    }
    return result;
}

std::vector<int> TarvexBase::ConnectGameDataNumbers(const Text& tbname) {
    const auto reply =
        ConnectUnlessOffline(MakeScript(kGameScript, {{u"mode", u"num"}, {u"tbname", tbname}}));
    return reply ? StringUtil::SplitIntegers(JString::New(*reply), u",") : std::vector<int>();
}

TarvexBase::Records TarvexBase::ConnectGameDataSearch(const Search& search) {
    if (offlineMode_) return {};
    std::int64_t value = search.value;
    // With no value given, these two logics start from the middle of the range: 10 to 20 gives 15,
    // and 3 to 8 gives 5. Adding half the difference avoids summing two large bounds.
    if (value == kNoValue && (search.logic == 1 || search.logic == 2) && search.high - search.low > 0)
        value = search.low + (search.high - search.low) / 2;
    // Without a column, value, low and high all go as null. With one, value is the column's name
    // alone or "column,15".
    const auto withColumn = [&](const Text& text) { return search.column ? text : Text(); };
    const Text columns = ColumnsOrUsual(search.get);
    const Text script = MakeScript(
        kGameScript,
        {{u"tbname", search.tbname},
         {u"mode", u"search"},
         {u"get", columns},
         {u"where", ConditionsOrUsual(search.where, u",reg_friend=1")},
         {u"order", search.order},
         {u"value", withColumn(value == kNoValue ? search.column : Concat(search.column, u",", value))},
         {u"low", withColumn(ToText(search.low))},
         {u"high", withColumn(ToText(search.high))},
         {u"count", search.count},
         {u"logic", ToText(std::max(search.logic, 0))}});
    Records found;
    // Here each part is a single row, unlike in a ranking, where a part is a whole list.
    for (const Bytes& part : Connect(script, true)) {
        InputStream row{ByteView(part)};
        found.push_back(ReadFoundRow(row, columns, false));
    }
    return found;
}

std::array<TarvexBase::Records, 2> TarvexBase::ConnectGameDataRanking(const Ranking& ranking) {
    if (offlineMode_) return {};
    const Text columns = ColumnsOrUsual(ranking.get);
    const Parts parts =
        Connect(MakeScript(kGameScript, {{u"tbname", ranking.tbname},
                                         {u"mode", u"rank"},
                                         {u"friendid", ranking.friendId},
                                         {u"get", columns},
                                         {u"where", ConditionsOrUsual(ranking.where, u"")},
                                         {u"column", ranking.column},
                                         {u"top", ranking.top ? ranking.top : Text(u"0")},
                                         {u"self", ToText(int{ranking.self})},
                                         {u"order", ranking.order ? ranking.order : Text(u"DESC")}}),
                true);
    std::array<Records, 2> lists;
    // Parts past the second are ignored, and a list whose part is absent stays empty.
    for (std::size_t i = 0; i < std::min(parts.size(), lists.size()); i++) {
        InputStream rows{ByteView(parts[i])};
        // The part starts with its number of rows; zero or less gives an empty list.
        for (int left = StreamUtil::ReadInt(rows); left > 0; left--)
            lists[i].push_back(ReadFoundRow(rows, columns, true));
    }
    return lists;
}

}  // namespace tarvex
