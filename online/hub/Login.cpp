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
    const auto begin = [this] { return !loggingIn_.exchange(true); };
    const bool hasWaited = !begin() && Checked(IApplication::GetCurrentApp()).Wait(begin, 10);
    {
        const Finally end([this] { loggingIn_ = false; });
        if (hasWaited && login_) return true;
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
    {
        const std::lock_guard lock(lock_);
        std::vector<AccessCount>& counters = counters_[type != ACCESSCOUNT_COMMON];
        auto counter = std::ranges::find(counters, name, &AccessCount::name_);
        if (counter == counters.end()) counter = counters.insert(counter, {name});
        counter->value_ += up;
    }
    if (save) Wire::Try(u"counter", [this] { Save(); });
}

void TarvexBase::ConnectAccessCounter() {
    if (!login_ || offlineMode_ || counting_.exchange(true)) return;
    const Finally end([this] { counting_ = false; });
    SendCounters(ACCESSCOUNT_COMMON, u"counter.php", MakeQuery(u"pkg", LaunchFacts::GetPackageName()));
    SendCounters(ACCESSCOUNT_USER, u"user_counter.php", u"");
}

/// They stay in their list until the server has them: neither a failure nor a save meanwhile loses a count.
void TarvexBase::SendCounters(int type, const Text& script, const Text& more) {
    std::unique_lock lock(lock_);
    const std::vector<AccessCount> sent = counters_[type];
    lock.unlock();
    if (sent.empty()) return;
    std::vector<Text> values;
    for (const AccessCount& counter : sent)
        values.push_back(Concat(counter.name_, counter.value_ >= 0 ? u"+" : u"", counter.value_));
    AskPlainly(Concat(script, MakeQuery(u"values", StringUtil::Join(u",", values)), more));

    lock.lock();
    std::vector<AccessCount>& counters = counters_[type];
    for (const AccessCount& done : sent) {
        const auto counter = std::ranges::find(counters, done.name_, &AccessCount::name_);
        if (counter != counters.end() && (counter->value_ -= done.value_) == 0) counters.erase(counter);
    }
    lock.unlock();
    Save();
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
