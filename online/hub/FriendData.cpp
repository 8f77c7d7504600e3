#include "online/hub/FriendData.h"

#include "base/graphics/Graphics.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"
#include "base/port/strings/Encoding.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/Language.h"
#include "online/hub/TarvexBase.h"
#include "online/platform/AppPlugin.h"

namespace tarvex {
namespace {

Text Untranslated(const Text& name) {
    return name.EndsWith(u"\b") ? name : name + u"\b";
}

SecureProperty NewFriendSave() {
    return {{},
            std::vector<XInt>(FriendData::FRISAVEI_END, 0),
            {},
            std::vector<XString>(FriendData::FRISAVES_END, u""),
            std::vector<std::optional<Bytes>>(FriendData::FRISAVEB_END, Bytes())};
}

auto StoredFields(FriendPlayTimeData& seen) {
    return std::tie(seen.friendId_, seen.minute_, seen.state_);
}

auto StoredFields(Friend& other) {
    return std::tie(other.friendId_, other.state_, other.minute_, other.updated_, other.name_);
}

void WriteFriendField(OutputStream& stream, const XString& text) {
    StreamUtil::WriteString(stream, text);
}

void WriteFriendField(OutputStream& stream, const XInt& number) {
    StreamUtil::WriteInt(stream, number);
}

void ReadFriendField(InputStream& stream, XString& text) {
    text = StreamUtil::ReadString(stream);
}

void ReadFriendField(InputStream& stream, XInt& number) {
    number = StreamUtil::ReadInt(stream);
}

template <class Entry>
Bytes PackFriends(std::vector<Entry>& entries) {
    OutputStream stream;
    StreamUtil::WriteInt(stream, static_cast<int>(entries.size()));
    for (Entry& entry : entries)
        std::apply([&](auto&... fields) { (WriteFriendField(stream, fields), ...); }, StoredFields(entry));
    return std::move(stream).ToByteArray();
}

template <class Entry>
void UnpackFriends(const std::optional<Bytes>& block, std::vector<Entry>& entries) {
    entries.clear();
    if (!block || block->empty()) return;
    InputStream stream{ByteView(*block)};
    for (int left = StreamUtil::ReadInt(stream); left > 0; left--)
        std::apply([&](auto&... fields) { (ReadFriendField(stream, fields), ...); },
                   StoredFields(entries.emplace_back()));
}

Bytes AskFriendScript(const Text& script) {
    return TarvexBase::GetInstance().OfflineMode() ? Bytes() : TarvexBase::Connect(u"friend/" + script);
}

std::optional<Friend> OneOrNone(ByteView reply) {
    return reply.empty() ? std::nullopt : std::optional(Friend(reply));
}

}  // namespace

Friend::Friend(const Text& record) {
    const std::vector<Text> fields = StringUtil::Split(record, u"|");
    friendId_ = fields.empty() ? Text(u"") : fields[0];
    name_ = Untranslated(fields.size() > 1 ? URLDecoder::Decode(fields[1]) : Text(u""));
    XInt* const numbers[] = {&state_, &minute_, &updated_};
    for (std::size_t i = 0; i < std::size(numbers) && i + 2 < fields.size(); i++)
        *numbers[i] = Parse<int>(fields[i + 2]);
}

Friend::Friend(ByteView record) : Friend(JString::New(record)) {}

Friend::Friend(const Text& friendId, const Text& name, int state, int minute, int updated)
    : friendId_(friendId), name_(Untranslated(name)), state_(state), minute_(minute), updated_(updated) {}

FriendData::FriendData() : friSave_(NewFriendSave()) {
    instance_ = this;
}

FriendData::~FriendData() {
    if (instance_ == this) instance_ = nullptr;
}

void FriendData::ChooseInvitations() {
    const Text link = Concat(Config::SERVER, u"/friend/?gm=", Config::PID, u"&dl=store");
    if (Language::Japanese()) {
        INTRODUCTION_SUBJECT = u"フレンド申請 すみかノート";
        INTRODUCTION_APPLY_TEXT = u"すみかノートfor Androidで\nフレンド申請したよ!\n承認してね。";
        INTRODUCTION_TEXT =
            u"すみかノートfor Androidをインストールして\nフレンドで\nID：「<0>」\nを探してね。\n\n"
            u"DLはこっちだよ\n" +
            link;
    } else {
        INTRODUCTION_SUBJECT = u"Friend Request (Dwellora)";
        INTRODUCTION_APPLY_TEXT =
            u"I'd like to be friends in Dwellora for Android. Please approve my request!";
        INTRODUCTION_TEXT =
            u"Try Dwellora for Android and search for the ID \"<0>\" to find me.<br><br>"
            u"You can download the app here:<br>" +
            link;
    }
    INTRODUCTION_APPLY_SUBJECT = INTRODUCTION_SUBJECT;
}

void FriendData::Load(ByteView data) {
    friSave_ = NewFriendSave();
    friSave_.Load(data);
    UnpackFriends(friSave_.bins[FRISAVEB_FRIEND_HISTORY], friendHistory_);
    UnpackFriends(friSave_.bins[FRISAVEB_NEW_FRIEND], newFriendList_);
    friSave_.ints[FRISAVEI_MINUTE_PREVIOUS] = friSave_.ints[FRISAVEI_MINUTE_TOTAL];
}

Bytes FriendData::Write() {
    friSave_.bins[FRISAVEB_FRIEND_HISTORY] = PackFriends(friendHistory_);
    friSave_.bins[FRISAVEB_NEW_FRIEND] = PackFriends(newFriendList_);
    return friSave_.ToByteArray();
}

Text FriendData::GetFriendID() {
    return TarvexBase::GetInstance().GetFriendId();
}

bool FriendData::IsEffectiveRegistName(const Text& name, int max) {
    return !name.Trim().IsEmpty() && (max == -1 || name.Length() <= max);
}

// --- Requests ----------------------------------------------------------------------------------------------

void FriendData::CgiRegistFriend(const Text& name, int minute) {
    AskFriendScript(TarvexBase::MakeScript(
        u"regist_friend.php", {{u"name", name}, {u"m", minute == -1 ? Text() : ToText(minute)}}));
}

const std::vector<Friend>& FriendData::CgiGetFriendList() {
    friendList_.clear();
    applyList_.clear();
    const std::vector<Text> records =
        StringUtil::Split(JString::New(AskFriendScript(u"friend_get.php")), u",");
    const std::vector<Friend> all(records.begin(), records.end());
    for (const Friend& other : all) {
        if (other.state_ == Friend::STATE_FRIEND) friendList_.push_back(other);
        if (other.state_ == Friend::STATE_APPLY) applyList_.push_back(other);
    }
    return friendList_;
}

Bytes FriendData::AskAbout(const Text& script, const Text& friendId, const Text& max) const {
    if (!CheckRegistFriend()) throw Exception();
    return AskFriendScript(TarvexBase::MakeScript(script, {{u"friendid", friendId}, {u"max", max}}));
}

std::optional<Friend> FriendData::CgiSearchFriend(const Text& friendId) {
    return OneOrNone(AskAbout(u"friend_search.php", friendId.Trim()));
}

void FriendData::CgiApplyFriend(const Text& friendId) {
    AskAbout(u"friend_apply.php", friendId, ToText(FRIEND_MAX));
}

void FriendData::CgiApproveFriend(const Text& friendId) {
    AskAbout(u"friend_approve.php", friendId, ToText(FRIEND_MAX));
}

void FriendData::CgiRefuseFriend(const Text& friendId) {
    AskAbout(u"friend_refuse.php", friendId);
}

std::optional<Friend> FriendData::CgiRandomFriend() {
    return CheckRegistFriend() ? OneOrNone(AskFriendScript(u"friend_random.php")) : std::nullopt;
}

bool FriendData::UpdateRandomFriend() {
    randomFriend_.reset();
    Wire::Try(u"random friend", [this] { randomFriend_ = CgiRandomFriend(); });
    return ExistRandomFriend();
}

// --- The bonus ---------------------------------------------------------------------------------------------

void FriendData::RefreshFriendList() {
    // Offline the lists are empty, which must not look as if all friends had left.
    if (!CheckRegistFriend() || TarvexBase::GetInstance().OfflineMode()) return;
    friendDataUpdated_ = false;
    try {
        CgiGetFriendList();
        RunOnUiThread([this] {  // which may be saving the history
            UpdateHistory();
            TarvexBase::GetInstance().Save();
        });
    } catch (const std::exception& error) {
        Log::Info(error);
        friendDataUpdated_ = false;
        throw;
    }
}

void FriendData::UpdateHistory() {
    int gained = 0;
    for (const std::vector<Friend>* list : {&friendList_, &applyList_}) {
        for (const Friend& other : *list)
            gained += NoteInHistory(other);
    }
    friSave_.ints[FRISAVEI_MINUTE_DIFF] += gained;
    friSave_.ints[FRISAVEI_MINUTE_TOTAL] += gained;
    for (FriendPlayTimeData& seen : friendHistory_) {
        const auto isThem = [&](const Friend& other) {
            return other.friendId_.Value() == seen.friendId_.Value();
        };
        if (seen.state_ == Friend::STATE_FRIEND && std::ranges::none_of(friendList_, isThem))
            seen.state_ = -1;
    }
}

int FriendData::NoteInHistory(const Friend& other) {
    const bool isFriend = other.state_ == Friend::STATE_FRIEND;
    const int minutes = other.minute_;
    for (FriendPlayTimeData& seen : friendHistory_) {
        if (seen.friendId_.Value() != other.friendId_.Value()) continue;
        seen.state_ = other.state_;
        return isFriend ? std::max(minutes - std::exchange(seen.minute_, minutes).Value(), 0) : 0;
    }
    friendDataUpdated_ = true;
    if (!isFriend) return 0;
    friendHistory_.push_back({other.friendId_, minutes, other.state_});
    newFriendList_.push_back(other);
    return minutes;
}

int FriendData::GetPlayBonus() const {
    if (PLAY_BONUS_INTERVAL_MINUTE == 0) return 0;
    return std::min(friSave_.ints[FRISAVEI_MINUTE_DIFF].Value() / PLAY_BONUS_INTERVAL_MINUTE, PLAY_BONUS_MAX);
}

// --- For screens -------------------------------------------------------------------------------------------

void FriendData::ActionSendMail(const Text& subject, const Text& text) {
    framework::AppPlugin::LaunchMailer(subject, text);
}

void FriendData::DrawGradation(Graphics& g, int dx, int dy, int /*sx*/, int sy, int w, int h, int sr, int sg,
                               int sb, int dr, int dg, int db) {
    if (w < 1 || h < 1) return;
    struct Channel {
        float step, value;
        int Next() {
            const float now = std::clamp(value, 0.f, 255.f);
            value = now + step;
            return ToInt(now);
        }
    };
    const auto channel = [&](int from, int to) {
        const float step = static_cast<float>(to - from) / static_cast<float>(h / 4 + 1);
        return Channel{step, static_cast<float>(from) + step * static_cast<float>(sy / 4)};
    };
    Channel red = channel(sr, dr), green = channel(sg, dg), blue = channel(sb, db);
    for (int y = 0, rows = sy % 4 > 0 ? sy % 4 : 4; y < h; y += std::exchange(rows, 4)) {
        g.SetColor(red.Next(), green.Next(), blue.Next());
        g.FillRect(dx, dy + y, w, std::min(rows, h - y));
    }
}

}  // namespace tarvex
