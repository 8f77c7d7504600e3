/*
 * Builds the addresses of the server's scripts and sends requests to them. MakeUrl completes a
 * script's query, puts the host before it and scrambles the result; DecodeUrl turns such an
 * address back into readable form. Connect logs in where needed, sends through HttpConnect and
 * ends with Connected, while HttpConnect lets a running batch or the current ConnectObject take
 * the request before Http does. Encode and Decode do a similar scrambling for single texts, with a
 * key of their own.
 */
#include "base/app/LaunchFacts.h"
#include "base/io/Encrypter.h"
#include "base/port/Config.h"
#include "base/port/strings/Encoding.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/Language.h"
#include "online/http/Servers.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {
namespace {

// Has the three digits that SetLogLevel forms, and serves scripts without an entry in
// cgiLogLevel_.
constexpr int kUsualLogLevel = 222;

/// What stands before the first of the units, and what after it.
std::pair<Text, Text> CutAt(const Text& text, char16_t unit) {
    const int at = text.IndexOf(unit);
    // Without the unit the whole text is the first part: "a.php" gives "a.php" and "", "a.php?x=1"
    // gives "a.php" and "x=1".
    if (at < 0) return {text, u""};
    return {text.Substring(0, at), text.Substring(at + 1)};
}

/// Whether it holds "/gm", a number and "/cgi/".
bool HasProductPath(std::u16string_view script) {
    for (std::size_t at = 0; (at = script.find(u"/gm", at)) != script.npos;) {
        // The argument moves at past "/gm" to where the number must begin. In "/gm12/cgi/" at
        // becomes 3 and end 5, where "/cgi/" follows. Without digits end equals at, and the search
        // goes on from there.
        const std::size_t end = script.find_first_not_of(u"0123456789", at += 3);
        if (end != at && end != script.npos && script.substr(end).starts_with(u"/cgi/")) return true;
    }
    return false;
}

/// With what every script expects.
Text CompleteQuery(const Text& own, int version, const Text& userId) {
    // The leading "&" lets the names below match whole names only, even at the front: "pid=5"
    // becomes "&pid=5", so no second pid is added, while "xpid=5" doesn't count as one.
    Text query = own.IsEmpty() ? own : u"&" + own;
    const std::pair<Text, Text> pairs[] = {{u"&pid=", ToText(Config::PID)},
                                           {u"&ver=", ToText(version)},
                                           {u"&userid=", userId},
                                           {u"&pkg=", LaunchFacts::GetPackageName()}};
    for (const auto& [name, value] : pairs) {
        if (!query.Contains(name)) query = query + TarvexBase::MakeQuery(name, value);
    }
    // A query that came with its own "&" now starts with two; they are folded into one before the
    // first character is cut off.
    return query.Replace(u"&&", u"&").Substring(1);
}

Text ScrambleQuery(const Text& query) {
    Bytes bytes = StringEx::GetBytes(query);
    Encrypter::Encode(bytes, Servers::QueryKey);
    const Text scrambled = Base64::Encode(bytes);
    // The digest is taken of the Base64 text before it is escaped for the url.
    return Concat(u"_1=", URLEncoder::Encode(scrambled), u"&_2=",
                  MD5::GetValue(StringEx::GetBytes(scrambled)));
}

Bytes DecodeBase64(const Text& text) {
    std::optional<Bytes> bytes = Base64::Decode(text);
    if (!bytes) throw port::FormatException(u"no Base64");
    return std::move(*bytes);
}

Text UnscrambleQuery(const Text& value) {
    // Undoes ScrambleQuery in reverse order: the escaping, the Base64, then the key.
    Bytes bytes = DecodeBase64(URLDecoder::Decode(value));
    Encrypter::Decode(bytes, Servers::QueryKey);
    return JString::New(bytes);
}

}  // namespace

Text TarvexBase::MakeQuery(const Text& name, const Text& value) {
    // An empty value leaves out the whole pair, name included; callers rely on this for optional
    // arguments. The "&" and "=" are added only where the name lacks them, so "pw" and "&pw=" with
    // "7" both give "&pw=7".
    if (value.IsEmpty()) return u"";
    return Concat(name.StartsWith(u"&") ? u"" : u"&", name, name.EndsWith(u"=") ? u"" : u"=",
                  URLEncoder::Encode(value.Replace(u"\b", u"")));
}

Text TarvexBase::MakeScript(const Text& script, std::initializer_list<std::pair<Text, Text>> pairs) {
    TextBuilder text;
    text.Add(script);
    for (const auto& [name, value] : pairs)
        text.Add(MakeQuery(name, value));
    return text.Build();
}

Text TarvexBase::MakeUrl(const Text& script, const Body& body) {
    return MakeUrl(this, appliVersion_, GetUserId(), host_, script, body);
}

Text TarvexBase::MakeUrl(TarvexBase* service, int version, const Text& userId, const Text& host,
                         const Text& script, const Body& body) {
    // MakeScript yields "gift.php&pw=7" without a "?", so the first "&" then marks where the query
    // starts.
    const auto [path, ownQuery] = CutAt(script, script.Contains(u"?") ? u'?' : u'&');
    const Text cgi = Concat(path, u"?", CompleteQuery(ownQuery, version, userId));
    Text url = cgi;
    if (!path.StartsWith(u"http://") && !path.StartsWith(u"https://")) {
        const bool isPhone =
            Config::APPLI_TYPE == Config::APPLITYPE_ANDROID || Config::APPLI_TYPE == Config::APPLITYPE_IPHONE;
        // A path that already names its product, as "/gm12/cgi/a.php" does, follows the host
        // directly. Any other is put below this product's own directory.
        url = HasProductPath(path)
                  ? host + cgi
                  : Concat(host, isPhone ? u"android" : u"", u"/gm", Config::PID, u"/cgi/", cgi);
        // Called before the scrambling, so that a changed query is scrambled too. Full http
        // addresses and calls without a service skip it.
        if (service) url = service->Proc_changeUrl(url, cgi);
    }

    int logLevel = kUsualLogLevel;
    if (service) {
        const std::lock_guard lock(service->lock_);
        const auto own = service->cgiLogLevel_.find(Wire::ScriptName(path));
        if (own != service->cgiLogLevel_.end()) logLevel = own->second;
    }
    // Only the query is scrambled. The digest of the body, the language, the log level and the
    // package follow in plain form.
    const auto [address, query] = CutAt(url, u'?');
    return Concat(address, u"?", url.Contains(u"?") ? ScrambleQuery(query) + u"&" : Text(),
                  body ? Concat(u"_3=", MD5::GetValue(*body), u"&") : Text(), u"hl=",
                  Language::Japanese() ? u"ja" : u"en", u"&log=", logLevel, u"&pkg=",
                  LaunchFacts::GetPackageName());
}

Text TarvexBase::DecodeUrl(const Text& url) {
    const auto [address, query] = CutAt(url, u'?');
    std::vector<Text> kept;
    for (const Text& sent : query.Split(u"&")) {
        const Text plain = sent.StartsWith(u"_1=") ? UnscrambleQuery(sent.Substring(3)) : sent;
        for (const Text& pair : URLDecoder::Decode(plain).Split(u"&")) {
            if (pair.IsEmpty() || pair.StartsWith(u"_2=") || pair.StartsWith(u"hl=") ||
                pair.StartsWith(u"log="))
                continue;
            // The package stands both in the scrambled query and behind it, so a pair that was
            // already kept is dropped.
            if (std::ranges::find(kept, pair) == kept.end()) kept.push_back(pair);
        }
    }
    return Concat(URLDecoder::Decode(address), kept.empty() ? u"" : u"?", StringUtil::Join(u"&", kept));
}

void TarvexBase::SetLogLevel(const Text& script, int send, int recv, int query) {
    const std::lock_guard lock(lock_);
    // One digit each for send, recv and query, where -1 takes the default: 1, -1 and 0 give 100 +
    // 20 + 0 = 120.
    cgiLogLevel_[script] =
        (send == -1 ? 2 : send) * 100 + (recv == -1 ? 2 : recv) * 10 + (query == -1 ? 3 : query);
}

Wire::Parts TarvexBase::HttpConnect(const Text& url, const Body& send, const Http::Options& options) {
    Servers::Require();
    // A value from the batch ends the call here, and nothing is sent separately.
    if (auto held = RegistConnectBatching(url, send, options.check, options.split)) return std::move(*held);
    if (ConnectObject* own = ConnectObject::current_)
        return own->Connect(url, send, options.check, options.split);
    return Http::Connect(url, send, options);
}

Wire::Parts TarvexBase::Connect(const Text& script, const Body& send, bool split, bool autoLogin) {
    TarvexBase& hub = GetInstance();
    // Offline mode switches off both the login and the later call of Connected.
    autoLogin = autoLogin && !offlineMode_;
    // Must come before MakeUrl, which reads the user id. With a null script there is no login and
    // no request, but Connected still runs.
    if (autoLogin && script && !hub.login_) hub.ConnectLogin(false, false);
    Parts parts;
    if (script) parts = hub.HttpConnect(hub.MakeUrl(script, send), send, {.check = true, .split = split});
    if (autoLogin) hub.Connected(script, send, split);
    return parts;
}

Bytes TarvexBase::Connect(const Text& script, const Body& send) {
    Parts parts = Connect(script, send, false, true);
    return parts.empty() ? Bytes() : std::move(parts.front());
}

std::optional<Bytes> TarvexBase::ConnectUnlessOffline(const Text& script, const Body& send) {
    // Nullopt stands for offline mode, so callers can tell it from an empty reply.
    if (offlineMode_) return std::nullopt;
    return Connect(script, send);
}

std::optional<Bytes> TarvexBase::SConnect(const Text& host, const Text& script, const Body& send) {
    if (!script) return std::nullopt;
    Servers::Require();
    const Text base = Http::GetHttpsUrl(host.StartsWith(u"http") ? host : u"http://" + host);
    // Works without the hub's state: the null service means that neither Proc_changeUrl nor the
    // log levels of single scripts apply.
    return Http::Connect(MakeUrl(nullptr, 100, nullptr, base, script, send), send, true);
}

std::vector<Text> TarvexBase::ConnectGift(const Text& code) {
    const std::optional<Bytes> reply = ConnectUnlessOffline(MakeScript(u"gift.php", {{u"pw", code}}));
    return reply ? StringUtil::Split(JString::New(*reply), u"\n", true) : std::vector<Text>();
}

Text TarvexBase::Encode(const Text& text) {
    // Outside debug builds the result is always empty. Otherwise it is a list of byte values with
    // commas, in the form that Decode takes as numbers.
    if (!Config::DEBUG) return u"";
    Bytes bytes = StringEx::GetBytes(Base64::Encode(text));
    Encrypter::Encode(bytes, Servers::TextKey);
    std::vector<Text> numbers;
    for (const int byte : bytes)
        numbers.push_back(ToText(byte));
    return StringUtil::Join(u",", numbers);
}

Text TarvexBase::Decode(std::span<const int> numbers) {
    Bytes bytes(numbers.begin(), numbers.end());
    Encrypter::Decode(bytes, Servers::TextKey);
    return JString::New(DecodeBase64(JString::New(bytes)));
}

// --- Batching ----------------------------------------------------------------------------------------------

void TarvexBase::StartConnectBatching(const std::vector<Text>& extCgiList) {
    if (!offlineMode_) batching_.Start(extCgiList, [this](ByteView post) { return CgiBatch(post); });
}

std::optional<Wire::Parts> TarvexBase::RegistConnectBatching(const Text& url, const Body& send, bool check,
                                                             bool split) {
    if (offlineMode_) return std::nullopt;
    return batching_.Regist(url, send, check, split);
}

Wire::Parts TarvexBase::CgiBatch(ByteView post) {
    // Sent without autoLogin, so that a batch neither logs in nor runs Connected, which would send
    // the queued requests from within it.
    return offlineMode_ ? Parts() : Connect(u"batch.php", post, true, false);
}

}  // namespace tarvex
