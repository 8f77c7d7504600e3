#include "base/app/IApplication.h"
#include "base/port/JSystem.h"
#include "base/port/strings/JLocale.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "base/port/time/ClockTime.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {
namespace {

int IdAsInt(const Text& id) {
    return id.IsEmpty() ? -1 : Parse<int>(id);
}

/// Every later request carries the time as a date, so it has to be one.
std::int64_t ParseServerTime(const Text& text) {
    constexpr std::int64_t kYear9999 = 253'370'764'800'000;
    const auto time = Parse<std::int64_t>(text);
    if (time < 0 || time > kYear9999) throw port::FormatException(u"no time");
    return time;
}

}  // namespace

bool TarvexBase::ConnectLogin(bool enforce, bool retry) {
    // Two logins at once would give a new player two ids.
    {
        Gate::Pass pass = loggingIn_.TryEnter();
        const auto enter = [&] { return static_cast<bool>(pass = loggingIn_.TryEnter()); };
        if (!pass && Checked(IApplication::GetCurrentApp()).Wait(enter, 10) && login_) return true;
        if (!offlineMode_) {
            try {
                TakeLoginReply(CgiLogin(GetUserId(), JLocale::GetDefault().GetCountry(),
                                        LaunchFacts::GetPackageName(), u"0", retry));
            } catch (const std::exception&) {
                if (enforce || networkLevel_ >= NETLEVEL_HIGH) throw;
                if (networkLevel_ == NETLEVEL_MIDDLE && !CheckNetwork()) throw;
                return false;
            }
            AdvanceLogin(1);
        }
        if (accountType_ == Undecided) accountType_ = BuildAccountType();
        Save();
        login_ = true;
    }
    Connect(nullptr);
    AdvanceLogin(2);
    return true;
}

std::vector<Text> TarvexBase::CgiLogin(const Text& userid, const Text& c, const Text& pkg, const Text& r,
                                       bool retry) {
    if (offlineMode_) return {};
    Text script = MakeScript(u"login.php", {{u"userid", userid}, {u"c", c}, {u"pkg", pkg}, {u"r", r}});
    std::optional<Bytes> send;
    OnPreConnection(script, send);
    const Parts reply =
        HttpConnect(MakeUrl(script, send), send, {.check = true, .retry = retry || Http::IsRetryEnable});
    OnPostConnection(script, send, reply.front());
    return StringUtil::Split(JString::New(reply.front()), u"\n");
}

/// All of it or nothing.
void TarvexBase::TakeLoginReply(const std::vector<Text>& lines) {
    if (lines.size() < 5) throw port::FormatException(u"short login reply");
    const int version = Parse<int>(lines[0]), package = Parse<int>(lines[4]);
    ClockTime::SetTime(ParseServerTime(lines[1]));
    latestVersion_ = version;
    pkgId_ = package;
    const std::lock_guard lock(lock_);
    userId_ = lines[2];
    friendId_ = lines[3];
    if (lines.size() >= 7) arguments_ = StringUtil::Split(lines[6], u",");
}

void TarvexBase::AdvanceLogin(int task) {
    SetSystemStartProgress(25 * task);
    const std::lock_guard lock(lock_);
    if (processNow_ < processList_.size() && processList_[processNow_].Name == u"login")
        processList_[processNow_].TaskIndex = task;
}

// --- Counters ----------------------------------------------------------------------------------------------

void TarvexBase::AccessCounter(int type, const Text& name, std::int64_t up, bool save) {
    counters_.Add(type == ACCESSCOUNT_COMMON ? AccessCounters::Common : AccessCounters::User, name, up);
    if (save) Wire::Try(u"counter", [this] { Save(); });
}

void TarvexBase::ConnectAccessCounter() {
    const Gate::Pass pass = counting_.TryEnter();
    if (!login_ || offlineMode_ || !pass) return;
    const auto tell = [&](AccessCounters::List list, const Text& script, const Text& more) {
        const bool told = counters_.Send(list, [&](const Text& values) {
            AskPlainly(Concat(script, MakeQuery(u"values", values), more));
        });
        if (told) Save();
    };
    tell(AccessCounters::Common, u"counter.php", MakeQuery(u"pkg", LaunchFacts::GetPackageName()));
    tell(AccessCounters::User, u"user_counter.php", u"");
}

// --- Time, version and ids ---------------------------------------------------------------------------------

/// Without a login before and what waits after.
Text TarvexBase::AskPlainly(const Text& script) {
    return JString::New(HttpConnect(MakeUrl(script), {}, {.check = true}).front());
}

void TarvexBase::ConnectTime() {
    ClockTime::SetTime(ParseServerTime(CgiTime()));
}

Text TarvexBase::CgiTime() {
    return offlineMode_ ? ToText(JSystem::CurrentTimeMillis()) : AskPlainly(u"time.php");
}

void TarvexBase::ConnectVersion() {
    latestVersion_ = Parse<int>(CgiVersion());
}

Text TarvexBase::CgiVersion() {
    return offlineMode_ ? Text(u"100") : AskPlainly(u"version.php");
}

Text TarvexBase::GetUserId() const {
    const std::lock_guard lock(lock_);
    return userId_;
}

Text TarvexBase::GetFriendId() const {
    const std::lock_guard lock(lock_);
    return friendId_;
}

int TarvexBase::GetUserIdInt() const {
    return IdAsInt(GetUserId());
}

int TarvexBase::GetFriendIdInt() const {
    return IdAsInt(GetFriendId());
}

int TarvexBase::GetArgumentsNum() const {
    const std::lock_guard lock(lock_);
    return static_cast<int>(arguments_.size());
}

Text TarvexBase::GetArgument(int index) const {
    const std::lock_guard lock(lock_);
    return index >= 0 && index < std::ssize(arguments_) ? arguments_[index] : Text(u"");
}

int TarvexBase::GetArgumentInt(int index) const {
    const Text text = GetArgument(index);
    const bool isHex = text.StartsWith(u"0x");
    return Wire::TryParse<int>(text.Substring(isHex ? 2 : 0), isHex ? 16 : 10).value_or(0);
}

}  // namespace tarvex
