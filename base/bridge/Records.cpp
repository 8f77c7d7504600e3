// The tables that Android keeps, and what a member's account has on the server.

#include "base/app/OnlineServices.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/io/StreamUtil.h"
#include "base/port/JThread.h"
#include "host/Web.h"

#include <algorithm>

namespace tarvex {
namespace {

using TarvexPlugin::RecordMap;
using TarvexPlugin::RecordValue;

// These numbers are the tag bytes of the packed form that PackRecords writes and UnpackRecord
// reads, so their order must stay.
enum Tag { kInteger, kText, kBytes, kAbsent };

// Reads entries to the end of the stream, each a name, a tag byte and the value that the tag calls
// for.
RecordMap UnpackRecord(ByteView bytes) {
    InputStream stream(bytes);
    RecordMap record;
    while (stream.Available() > 0) {
        const Text name = StreamUtil::ReadString(stream);
        RecordValue value;
        switch (StreamUtil::ReadUnsignedByte(stream)) {
            case kInteger:
                value = StreamUtil::ReadInt(stream);
                break;
            case kText:
                value = StreamUtil::ReadString(stream);
                break;
            case kBytes:
                // Null bytes become empty ones, so the entry keeps its kind.
                value = StreamUtil::ReadBytes(stream).value_or(Bytes());
                break;
            case kAbsent:
                break;
            default:
                continue;
        }
        // A repeated name keeps its first place but takes the last value.
        const auto known = std::ranges::find(record, name, &RecordMap::value_type::first);
        if (known == record.end())
            record.emplace_back(name, std::move(value));
        else
            known->second = std::move(value);
    }
    return record;
}

// Works on UTF-8 bytes, so one character can give several groups: a space becomes %20, é becomes
// %C3%A9.
Text PercentEncode(const Text& text) {
    port::TextBuilder encoded;
    for (const char c : text.ToUtf8()) {
        // A plain char may be signed; bytes from 0x80 up would then give a negative index into the
        // digits below.
        const auto byte = static_cast<unsigned char>(c);
        const bool plain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                           c == '-' || c == '.' || c == '_' || c == '~';
        if (plain)
            encoded.Add(static_cast<char16_t>(byte));
        else
            encoded.Add(u'%').Add(u"0123456789ABCDEF"[byte >> 4]).Add(u"0123456789ABCDEF"[byte & 15]);
    }
    return encoded.Build();
}

// Blocks the calling thread until the request is done. A failed request throws IOException, so an
// empty result means an empty reply.
Bytes AskServer(std::u16string_view mode, const Text& account, std::optional<ByteView> body) {
    const Text server = OnlineServices::GetInstance().GetHttpsUrl(TarvexPlugin::Club.server);
    const host::web::WebRequest request(
        Concat(server, u"/android/gm904/cgi/user.php?mode=", mode, u"&userid=", PercentEncode(account))
            .ToUtf8(),
        body);
    while (!request.IsDone()) {
        JThread::Sleep(10);
    }
    if (!request.Error().empty()) throw port::IOException(Text::FromUtf8(request.Error()));
    return request.Bytes();
}

}  // namespace

// The counterpart of UnpackRecord: the pair id, 7 is written as the name id, the byte 0 and the
// integer 7.
Bytes TarvexPlugin::PackRecords(const RecordMap& record) {
    OutputStream stream;
    for (const auto& [name, value] : record) {
        StreamUtil::WriteString(stream, name);
        if (const auto* number = std::get_if<std::int32_t>(&value)) {
            StreamUtil::WriteByte(stream, kInteger);
            StreamUtil::WriteInt(stream, *number);
        } else if (const auto* text = std::get_if<Text>(&value)) {
            StreamUtil::WriteByte(stream, kText);
            StreamUtil::WriteString(stream, *text);
        } else if (const auto* bytes = std::get_if<Bytes>(&value)) {
            StreamUtil::WriteByte(stream, kBytes);
            StreamUtil::WriteBytes(stream, *bytes);
        } else {
            // The name is kept even when there is no value to follow it.
            StreamUtil::WriteByte(stream, kAbsent);
        }
    }
    return std::move(stream).ToByteArray();
}

void TarvexPlugin::InsertSQL(const Text& table, const RecordMap& record) {
    Utility(u"InsertSQL", {table, PackRecords(record)});
}

void TarvexPlugin::UpdateSQL(const Text& table, const RecordMap& record, const Text& where,
                             const std::vector<Text>& arguments) {
    Utility(u"UpdateSQL", {table, PackRecords(record), where, arguments});
}

void TarvexPlugin::DeleteSQL(const Text& table, const Text& where, const std::vector<Text>& arguments) {
    Utility(u"DeleteSQL", {table, where, arguments});
}

bool TarvexPlugin::ExistsSQL(const Text& table, const Text& where) {
    const int equals = where.IndexOf(u'=');
    // A condition needs an equals sign, as the text before the first one names the column to
    // select: id=5 asks for the column id. A null condition passes a null column.
    if (where && equals < 0) throw port::ArgumentException(where);
    const Text column = where ? where.Substring(0, equals) : nullptr;
    return Utility<std::optional<Bytes>>(u"SelectSQL", {table, column, where}).has_value();
}

std::optional<std::vector<RecordMap>> TarvexPlugin::SelectSQL(const Text& table, const Text& columns,
                                                              const Text& where) {
    const auto bytes = Utility<std::optional<Bytes>>(u"SelectSQL", {table, columns, where});
    // No answer and an answer without rows stay apart: nullopt for the first, an empty list for
    // the second.
    if (!bytes) return std::nullopt;
    std::vector<RecordMap> rows;
    InputStream stream{ByteView(*bytes)};
    while (stream.Available() > 0) {
        // Each row is a byte block of its own, which tells UnpackRecord where the row ends.
        rows.push_back(UnpackRecord(StreamUtil::ReadBytes(stream).value_or(Bytes())));
    }
    return rows;
}

// The table is probed before it is read, and just the first row counts. An account that is missing
// or not text gives null.
Text TarvexPlugin::GetAccount() {
    if (!IsInstalledTarvexClub() || !ExistsSQL(u"club_user")) return nullptr;
    const auto rows = SelectSQL(u"club_user");
    if (!rows || rows->empty()) return nullptr;
    const RecordMap& user = rows->front();
    const auto account = std::ranges::find(user, Text(u"account"), &RecordMap::value_type::first);
    const Text* text = account == user.end() ? nullptr : std::get_if<Text>(&account->second);
    return text ? *text : nullptr;
}

std::optional<Bytes> TarvexPlugin::GetCloudData() {
    const Text account = GetAccount();
    if (!account) return std::nullopt;
    Bytes reply = AskServer(u"get_data", account, std::nullopt);
    // An empty reply counts as no data, the same answer as without an account.
    return reply.empty() ? std::nullopt : std::optional(std::move(reply));
}

void TarvexPlugin::SetCloudData(ByteView data) {
    // Without an account nothing is sent.
    if (const Text account = GetAccount()) AskServer(u"set_data", account, data);
}

}  // namespace tarvex
