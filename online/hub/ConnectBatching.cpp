#include "base/io/SettingsStore.h"
#include "base/io/StreamUtil.h"
#include "base/port/UiThread.h"
#include "base/port/strings/Encoding.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "host/Clock.h"
#include "online/hub/TarvexBase.h"

#include <regex>

namespace tarvex {
namespace {

constexpr Text kBatchSetting = u"BATCH_CONNECTION";
constexpr Text kRoutineRequests[] = {
    uR"(login\.php\?userid=[0-9]+)",
    uR"(counter\.php\?values=boot\+1&)",
    uR"(appli\.php\?mode=update)",
    uR"(regist_friend\.php)",
    uR"(friend_get\.php)",
    uR"(arena_log\.php\?mode=list)",
    uR"(gamedata\.php\?mode=get)",
    u"1\t"
    uR"(lineup\.php\?mode=list)",
    uR"(friend_random\.php)",
};

struct ConnectCommand {
    Text url_, decodeUrl_;
    std::optional<Bytes> send_, result_ = {};

    bool Equals(const Text& url, const Wire::Body& send) const {
        return url == url_ && send.has_value() == send_.has_value() &&
               (!send || std::ranges::equal(*send, *send_));
    }
};
using ConnectCommands = std::vector<ConnectCommand>;

struct BatchPattern {
    explicit BatchPattern(const Text& entry) {
        const std::vector<Text> pieces = entry.Split(u"\t");
        carried = pieces.size() > 1 && (Parse<int>(pieces[0]) & 1) != 0;
        expression = "\\b" + pieces[pieces.size() > 1].ToUtf8() + "\\b";
    }
    bool operator()(const ConnectCommand& command) const {
        return std::regex_search(command.decodeUrl_.ToUtf8(), expression);
    }

    bool carried;
    std::regex expression;
};

Bytes WriteCommands(const ConnectCommands& commands, bool withReadable) {
    OutputStream stream;
    StreamUtil::WriteInt(stream, static_cast<int>(commands.size()));
    for (const ConnectCommand& command : commands) {
        StreamUtil::WriteString(stream, command.url_);
        if (withReadable) StreamUtil::WriteString(stream, command.decodeUrl_);
        StreamUtil::WriteBytes(stream, command.send_);
    }
    return std::move(stream).ToByteArray();
}

/// None when they can't all be read.
ConnectCommands ReadStoredCommands() {
    const Text stored = RunOnUiThread([] { return SettingsStore::GetString(kBatchSetting); });
    ConnectCommands commands;
    const auto read = [&] {
        InputStream stream(Base64::Decode(stored).value());
        for (int left = StreamUtil::ReadInt(stream); left > 0; left--)
            commands.push_back({StreamUtil::ReadString(stream), StreamUtil::ReadString(stream),
                                StreamUtil::ReadBytes(stream)});
    };
    return !stored.IsEmpty() && Wire::Try(kBatchSetting, read) ? commands : ConnectCommands();
}

}  // namespace

/// Its logs name scripts only: queries and replies hold the player's ids.
struct ConnectBatching::Run {
    std::vector<BatchPattern> patterns;
    ConnectCommands fetched, recorded;
    TextBuilder log;

    void Record(const Text& url, const Wire::Body& send) {
        if (std::ranges::any_of(recorded, [&](const auto& command) { return command.Equals(url, send); }))
            return;
        ConnectCommand command{url, TarvexBase::DecodeUrl(url), Wire::Copy(send)};
        const bool isRoutine =
            std::ranges::any_of(patterns, [&](const auto& matches) { return matches(command); });
        if (isRoutine) recorded.push_back(std::move(command));
        log.Add(isRoutine ? u"\n○\t" : u"\n×\t").Add(Wire::ScriptName(url));
    }

    std::optional<Bytes> TakeReply(const Text& url, const Wire::Body& send) {
        for (ConnectCommand& command : fetched) {
            if (command.result_ && command.Equals(url, send))
                return std::exchange(command.result_, std::nullopt);
        }
        return std::nullopt;
    }
};

void ConnectBatching::Start(const std::vector<Text>& extCgiList,
                            const std::function<Wire::Parts(ByteView)>& fetch) {
    const auto batching = std::make_shared<Run>();
    for (const auto entries : {std::span<const Text>(kRoutineRequests), std::span(extCgiList)}) {
        for (const Text& entry : entries)
            batching->patterns.emplace_back(entry);
    }
    batching->fetched = ReadStoredCommands();
    if (!batching->fetched.empty()) {
        const std::int64_t start = host::clock::MonotonicMs();
        Wire::Parts replies = fetch(WriteCommands(batching->fetched, false));
        Text report = Concat(u"通信バッチの実行結果(", host::clock::MonotonicMs() - start, u"ms)");
        for (std::size_t i = 0; i < std::min(replies.size(), batching->fetched.size()); i++) {
            report = Concat(report, u"\n#", i + 1, u" ", Wire::ScriptName(batching->fetched[i].url_),
                            u"\n\t[", StringUtil::Format(std::ssize(replies[i]), 3), u" bytes]");
            batching->fetched[i].result_ = std::move(replies[i]);
        }
        Log::Info(report);
    }
    const std::lock_guard lock(lock_);
    run_ = batching;
}

void ConnectBatching::End() {
    std::unique_lock lock(lock_);
    const std::shared_ptr<Run> ended = std::exchange(run_, nullptr);
    if (!ended) return;
    const Text log = log_ = log_ + ended->log.Build();
    lock.unlock();
    for (const BatchPattern& pattern : ended->patterns) {
        if (!pattern.carried || std::ranges::any_of(ended->recorded, std::cref(pattern))) continue;
        const auto earlier = std::ranges::find_if(ended->fetched, std::cref(pattern));
        if (earlier != ended->fetched.end()) ended->recorded.push_back(*earlier);
    }
    RunOnUiThread([&] {
        SettingsStore::SetString(kBatchSetting, Base64::Encode(WriteCommands(ended->recorded, true)));
        SettingsStore::Save();
    });
    if (!log.IsEmpty()) Log::Info(u"バッチ記録\t接続先" + log);
}

std::optional<Wire::Parts> ConnectBatching::Regist(const Text& url, const Wire::Body& send, bool check,
                                                   bool split) {
    const std::lock_guard lock(lock_);
    if (!run_ || !url.Contains(u".php")) return std::nullopt;
    run_->Record(url, send);
    const std::optional<Bytes> reply = run_->TakeReply(url, send);
    if (!reply || (check && !Wire::StartsWith(*reply, "OK"))) return std::nullopt;
    return Wire::Cut(check ? Wire::AfterStatus(*reply) : ByteView(*reply), split);
}

}  // namespace tarvex
