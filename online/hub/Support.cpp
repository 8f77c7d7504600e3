/*
 * Sends a player's data with facts about the device to the support server, and fetches data back
 * from there. SpOut has MakeSendDataTask cut everything into tasks and passes them one by one to
 * AskSupport. SpIn first asks for the size, then collects the pieces in order. Both report
 * progress in percent and give up with an exception when a piece is refused or incomplete.
 */
#include "base/app/LaunchFacts.h"
#include "base/app/forms/UIException.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/port/strings/Encoding.h"
#include "base/port/strings/JLocale.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "host/Web.h"
#include "online/http/Servers.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {
namespace {

// 1,048,576 bytes, the largest piece in either direction.
constexpr std::size_t kSupportPiece = 1 << 20;

Bytes AskSupport(const Text& query, const Wire::Body& send, bool retry) {
    Servers::Require();
    // URL_SP already holds "?pid=", so whatever is passed as query must begin with "&".
    const Text url = Concat(TarvexBase::URL_SP(), u"&ver=", Config::APPLI_VERSION, query);
    return std::move(Http::Connect(url, send, Http::Options{.retry = retry}).front());
}

bool IsRefusal(ByteView reply) {
    return Wire::StartsWith(reply, "NG");
}

/// None when there is no such file.
std::optional<std::size_t> AskSize(const Text& load) {
    const Bytes reply = AskSupport(load + u"&size=1", {}, false);
    if (IsRefusal(reply)) {
        const std::vector<Text> lines = StringUtil::Split(JString::New(reply), u"\n");
        // Only this code on the second line means a missing file; any other refusal is an error.
        if (lines.size() > 1 && lines[1] == u"-200") return std::nullopt;
        throw port::IOException(u"refused");
    }
    const int size = Parse<int>(JString::New(reply));
    // Checked before anything is fetched, since SpIn collects the whole file in memory. A size of
    // 0 is allowed and leads to an empty result.
    if (size < 0 || static_cast<std::size_t>(size) > host::web::kMaxReply)
        throw port::IOException(u"bad size");
    return size;
}

Text MakeSenderTag(const Text& name) {
    std::u16string cleaned(name.View());
    // Removes backspaces, line breaks and tabs, which would otherwise end up escaped in the query.
    std::erase_if(cleaned, [](char16_t unit) {
        return std::u16string_view(u"\b\r\n\t").find(unit) != std::u16string::npos;
    });
    const Text shown = Text(cleaned).Trim();
    // A name of nothing but blanks leaves only the time in brackets.
    return Concat(u"(", Wire::FormatTime(JSystem::CurrentTimeMillis(), {u".", u".", u"_", u".", u"."}), u")",
                  shown.IsEmpty() ? Text() : URLEncoder::Encode(u" " + shown));
}

Text DescribeForSupport(const std::exception_ptr& error) {
    const Text url = Http::GetErrorUrl();
    const Text text =
        Concat(url.IsEmpty() ? Text() : Concat(Wire::ScriptName(url), u",", Http::GetErrorCode(), u"\n"),
               port::Describe(error));
    try {
        // Rethrown only to learn its type: two kinds of exception carry a status that is added to
        // the text, and all others are described without one.
        std::rethrow_exception(error);
    } catch (const ConnectionException&) {
        return Concat(text, u",", ConnectionException::GetStatus());
    } catch (const UIException&) {
        return Concat(text, u",", UIException::GetStatus());
    } catch (...) {
        return text;
    }
}

Text DeviceModel() {
    // The editor is ruled out first, so that the plugin is asked for a model only in a real
    // Android build.
    if (Config::ENGINE_EDITOR) return u"Editor";
    return Config::APPLI_TYPE == Config::APPLITYPE_ANDROID ? TarvexPlugin::GetModel() : Text(u"iOS");
}

}  // namespace

Text TarvexBase::URL_SP() {
    return Concat(Config::SERVER, u"/", Servers::SupportSegment,
                  BuildAccountType() == Development ? u"/save_debug.php" : u"/save.php", u"?pid=",
                  Config::PID);
}

void TarvexBase::SpOut(Progress& progress, ByteView data, const Text& name, const Text& infomation,
                       const std::exception_ptr& error) {
    progress.Value = 0;
    const Text package = u"pkg=" + LaunchFacts::GetPackageName(), sender = MakeSenderTag(name);
    // A null infomation leaves just the package in the facts.
    const std::vector<SpTask> tasks =
        MakeSendDataTask(data, infomation ? Concat(package, u"\n", infomation) : package, error);
    for (std::size_t i = 0; i < tasks.size(); i++) {
        // The index lets the server order the pieces; err=1 marks a report that comes with an
        // error.
        const Text query = Concat(error ? u"&err=1&" : u"&", package, u"&file=", tasks[i].File, u"&index=",
                                  tasks[i].Position, u"&name=", sender);
        if (IsRefusal(AskSupport(query, tasks[i].Data, true))) throw port::IOException(u"refused");
        // With 2.5 MiB of data there are four tasks, the facts and three pieces, so this runs
        // through 25, 50, 75 and 100. The facts are always there, so the divisor is never 0.
        progress.Value = static_cast<int>((i + 1) * 100 / tasks.size());
    }
}

std::vector<TarvexBase::SpTask> TarvexBase::MakeSendDataTask(ByteView data, const Text& infomation,
                                                             const std::exception_ptr& error) {
    const Text facts =
        Concat(u"dev=", Config::GetPlatform(), u"[", DeviceModel(), u"]\nver=", Config::APPLI_VERSION, u"\n",
               CheckUserId() ? Concat(u"userid=", GetUserId(), u"\n") : Text(), u"locale=",
               JLocale::GetDefault().ToString(), u"\n", infomation, infomation.EndsWith(u"\n") ? u"" : u"\n",
               error ? u"error=" + DescribeForSupport(error) : Text());
    std::vector<SpTask> tasks{{u"info", StringEx::GetBytes(facts)}};
    // Empty data adds no piece, and only the facts are sent. 2.5 MiB give indices 0 to 2, the last
    // with half a piece.
    for (int index = 0; !data.empty(); index++) {
        const ByteView piece = data.first(std::min(data.size(), kSupportPiece));
        tasks.push_back({u"save", Bytes(piece.begin(), piece.end()), index});
        data = data.subspan(piece.size());
    }
    return tasks;
}

Bytes TarvexBase::SpIn(Progress& progress, const Text& code) {
    progress.Value = 0;
    // Without a code the common "save.bin" is read, which is never deleted below.
    const Text file = code.IsEmpty() ? Text(u"save.bin") : URLEncoder::Encode(code) + u".bin";
    const std::optional<std::size_t> size = AskSize(u"&load=" + file);
    // A missing file gives the same empty result as an empty one.
    if (!size) return {};
    Bytes data;
    while (data.size() < *size) {
        // The last piece is only as long as what remains, which the check of its length below
        // relies on.
        const std::size_t length = std::min(*size - data.size(), kSupportPiece);
        // A refusal is known by its length: the data itself may begin with "NG".
        const Bytes piece =
            AskSupport(Concat(u"&load=", file, u"&pos=", data.size(), u"&len=", length), {}, false);
        if (piece.size() != length) throw port::IOException(u"incomplete piece");
        data.insert(data.end(), piece.begin(), piece.end());
        progress.Value = static_cast<int>(data.size() * 100 / *size);
    }
    // Only now that every piece has arrived may the server's copy go. Debug builds keep it, so
    // that the same code can be loaded again.
    if (!code.IsEmpty() && !Config::DEBUG) AskSupport(u"&delete=" + file, {}, true);
    return data;
}

}  // namespace tarvex
