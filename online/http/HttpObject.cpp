/*
 * Makes one blocking request at a time and turns its reply into parts or an exception. Connect
 * repeats Attempt for as long as the transport fails and the player agrees; Attempt completes the
 * address, has Transfer do the waiting, and checks and cuts the reply. Transfer reports through
 * askRetry_ whether a failure is of the kind that may be repeated. The error fields are reset
 * before an attempt goes out and filled when it fails, so they describe the last one.
 */
#include "online/http/HttpObject.h"

#include "base/app/dialogs/Dialog.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/JThread.h"
#include "base/port/OutputStream.h"
#include "base/port/UiThread.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "base/port/time/ClockTime.h"
#include "base/text/Language.h"
#include "host/Clock.h"
#include "host/Web.h"
#include "online/http/Servers.h"

namespace tarvex {
namespace {

bool IsPlainLoopback(std::u16string_view url) {
    constexpr std::u16string_view kScheme = u"http://";
    if (!url.starts_with(kScheme)) return false;
    url.remove_prefix(kScheme.size());
    // The host ends at the path, query or fragment and is compared whole, so
    // "localhost.example.com" doesn't pass.
    std::u16string_view host = url.substr(0, url.find_first_of(u"/?#"));
    const std::size_t port = host.find_last_not_of(u"0123456789");
    if (port != host.npos && host[port] == u':') host = host.substr(0, port);
    return host == u"127.0.0.1" || host == u"localhost" || host == u"[::1]";
}

}  // namespace

bool AskRetry(const Text& japanese, const Text& english) {
    // The answer comes back from the UI thread, so the caller waits until the dialog is closed.
    return RunOnUiThread([&] {
        const bool isJapanese = Language::Japanese();
        const auto dialog = Make<Dialog>(Config::GUI_DIALOG ? Dialog::DIALOG_ERROR : Dialog::DIALOG_YESNO,
                                         isJapanese ? Text(u"接続確認") : Text(u"Connection"));
        dialog->SetText(isJapanese ? japanese : english);
        if (!Config::GUI_DIALOG)
            dialog->SetButtons((isJapanese ? Text(u"再接続,中止") : Text(u"Retry,Cancel")).Split(u","));
        return dialog->Show() == Dialog::BUTTON_YES;
    });
}

Wire::Parts HttpObject::Connect(const Text& url, const Wire::Body& send, bool check, bool split) {
    // Cleared once per call and not per attempt, so an Interrupt during the dialog or the pause
    // still ends the next attempt.
    interrupted_ = false;
    for (int attempts = 0;; attempts++) {
        try {
            return Attempt(url, send, check, split);
        } catch (const std::exception&) {
            // Error replies, interruptions and replies that are too short leave askRetry_ false
            // and go straight to the caller.
            if (!askRetry_) throw;
            // The first failure asks at once; later ones wait half a second, so that the dialog
            // doesn't reappear the moment it was answered.
            if (attempts > 0) JThread::Sleep(500);
            if (!AskRetry(u"ネットワーク接続に失敗しました。\n電波が無いか、通信が許可されていない可能性があ"
                          u"ります。",
                          u"Failure to network connection. \nOr radio waves do not, there is a possibility "
                          u"that the communication is not permitted."))
                throw;
        }
    }
}

Wire::Parts HttpObject::Attempt(Text url, const Wire::Body& send, bool check, bool split) {
    // Reset first, or a transport failure of the last attempt would make an error reply of this
    // one ask for a retry.
    askRetry_ = false;
    // Answered without the network, with one fixed part whatever check and split say.
    if (url.Contains(u"get_score.php")) return {StringEx::GetBytes(u"OK\n0,0")};
    errorUrl_ = errorText_ = errorTextOrg_ = nullptr;
    errorCode_ = HTTP_OK;
    try {
        if (url.Contains(u"NULLGWDOCOMO")) throw port::IOException(u"the address isn't complete");
        // "a.php" gets "?_ts=" and "a.php?id=5" gets "&_ts=", each followed by the time.
        url = GetHttpsUrl(Concat(url, url.Contains(u"?") ? u'&' : u'?', GetTimeStampParam()));
        if (Config::TRACE_URL) Log::Info(u"[URL] " + Wire::ScriptName(url));
        if (!Config::INTERNET)
            throw Exception(u"インターネット通信は無効です！。Config.INTERNETを確認してください。");
        const Bytes reply = Transfer(url, send);
        // Without check the reply is cut from its first byte, with any status still in it.
        if (!check) return Wire::Cut(reply, split);
        if (reply.size() < 2) throw port::IOException(Concat(u"response ", reply.size(), u" bytes"));
        if (!Wire::StartsWith(reply, "OK")) FailByReply(reply);
        return Wire::Cut(Wire::AfterStatus(reply), split);
    } catch (const std::exception&) {
        errorUrl_ = url;
        // Keeps a code that FailByReply has read, such as 200; a failure without one becomes
        // HTTP_NG.
        if (errorCode_ == HTTP_OK) errorCode_ = HTTP_NG;
        throw;
    }
}

Bytes HttpObject::Transfer(const Text& url, const Wire::Body& send) {
    OutputStream body;
    if (send) body.Write(*send);
    // Added only to a body, so a GET stays a GET.
    if (send && UsePostMark && Config::POST_MARK) StreamUtil::WriteInt(body, Servers::PostMark);
    // Only a timeout and an error of the transport are made here, so only these can lead to the
    // retry dialog.
    const auto fail = [this](const Text& why) {
        askRetry_ = IsRetryEnable;
        return port::IOException(why);
    };

    TarvexPlugin::LogAndroidOnly(u"[HttpObject._connect] " + Wire::ScriptName(url));
    // The request gets a view of body, which is declared earlier and so outlives it.
    const host::web::WebRequest request(url.ToUtf8(), send ? Wire::Body(body.View()) : std::nullopt);
    connecting_ = true;
    const Finally end([this] { connecting_ = false; });
    // Polls every 10 ms, which is also about how long an Interrupt takes to be noticed.
    for (const std::int64_t start = host::clock::MonotonicMs(); !interrupted_ && !request.IsDone();) {
        if (host::clock::MonotonicMs() - start >= kTimeoutMs) throw fail(u"timeout");
        JThread::Sleep(10);
    }
    // Tested before the result, so an interrupted request throws even if its reply has just
    // arrived.
    if (interrupted_) throw InterruptedException(u"interrupted");
    if (!request.Error().empty()) throw fail(Text::FromUtf8(request.Error()));
    return request.Bytes();
}

void HttpObject::FailByReply(ByteView reply) {
    // What isn't from the server's scripts may be of any size, and ends in a dialog.
    reply = reply.first(std::min<std::size_t>(reply.size(), 2048));
    errorTextOrg_ = JString::New(reply);
    const Text body = JString::New(Wire::AfterStatus(reply));
    const std::vector<Text> lines = StringUtil::Split(body, u"\n");
    // "NG\n200\nList|full" gives code 200 and the text "List" and "full" on two lines. Without a
    // second line errorText_ stays null, and GetErrorText falls back to its advice. If the first
    // line isn't a number, the whole body becomes the text, with its angle brackets and line feeds
    // replaced.
    if (const auto code = lines.empty() ? HTTP_NG : Wire::TryParse<int>(lines[0])) {
        errorCode_ = *code;
        if (lines.size() > 1) errorText_ = lines[1].Replace(u"|", u"\n");
    } else {
        errorCode_ = HTTP_NG;
        errorText_ = body.Replace(u"<", u"(").Replace(u">", u")").Replace(u"\n", u" ");
    }
    Log::Info(Concat(u"Http\t\t[error]", errorCode_, u":", errorText_));
    throw ErrorReplyException(errorCode_, errorText_);
}

Text HttpObject::GetErrorText() const {
    if (errorText_) return errorText_;
    if (Language::Japanese()) return Language::TranslateText(u"通信を許可し電波状況<br>を確認して下さい");
    return u"Make sure to allow connection to network and<br>check your signal quality.";
}

// Afterwards GetErrorText gives the general advice again, not an empty text.
Text HttpObject::PopErrorText() {
    const Text text = GetErrorText();
    errorText_ = nullptr;
    return text;
}

Text HttpObject::GetTimeStampParam() {
    return u"_ts=" + Wire::FormatTime(ClockTime::GetTime(), {});
}

Text HttpObject::GetHttpsUrl(const Text& url) {
    if (!Config::HTTPS || IsPlainLoopback(url)) return url;
    Text secure = url;
    // The pairs are applied in order, each to the result of the one before, and ahead of the
    // general change of scheme.
    for (const auto& [old, present] : Servers::HTTP_TO_HTTPS)
        secure = secure.Replace(old, present);
    return secure.Replace(u"http://", u"https://");
}

}  // namespace tarvex
