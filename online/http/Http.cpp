/*
 * Gives threads without an HttpObject a blocking request and a way to ask about its outcome.
 * Connect makes a new object for each request, remembers it for the calling thread, and lists it
 * while it runs so that Interrupt can reach it from another thread. The error functions all go
 * through AskLast, which picks the object to ask.
 */
#include "online/http/Http.h"

#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"

#include <mutex>

namespace tarvex::Http {
namespace {

struct Exchanges {
    std::mutex lock;
    std::vector<HttpObject*> running;
    std::shared_ptr<HttpObject> lastEnded;
};

Exchanges& GetExchanges() {
    static auto& exchanges = *new Exchanges;  // workers may outlive the statics
    return exchanges;
}

thread_local std::shared_ptr<HttpObject> ownExchange;

template <class Result, class Question>
Result AskLast(Question question, Result without) {
    Exchanges& all = GetExchanges();
    const std::lock_guard lock(all.lock);
    HttpObject* last = ownExchange ? ownExchange.get() : all.lastEnded.get();
    // Asked under the lock, and Result makes a copy before it is released, since lastEnded may be
    // replaced right after.
    return last ? Result((last->*question)()) : without;
}

}  // namespace

Wire::Parts Connect(const Text& url, const Wire::Body& send, const Options& options) {
    if (Config::DEBUG && IsUiThread())
        TarvexPlugin::ShowToast(u"UIスレッドで通信が行われました。\niOS版ではフリーズします。\n" +
                                Wire::ScriptName(url));
    const auto http = ownExchange = std::make_shared<HttpObject>(options.retry);
    http->UsePostMark = options.postMark;
    Exchanges& all = GetExchanges();
    {
        const std::lock_guard lock(all.lock);
        all.running.push_back(http.get());
    }
    // Also runs when Connect throws, so a failed request can still be asked about. It is declared
    // after http and so runs before that pointer goes, and the list keeps no pointer to a dead
    // object.
    const Finally end([&] {
        const std::lock_guard lock(all.lock);
        std::erase(all.running, http.get());
        all.lastEnded = http;
    });
    return http->Connect(url, send, options.check, options.split);
}

void Interrupt() {
    Exchanges& all = GetExchanges();
    const std::lock_guard lock(all.lock);
    // The lock keeps the listed objects from ending meanwhile. Each call only sets a flag, so this
    // doesn't wait for the requests to stop.
    for (HttpObject* http : all.running)
        http->Interrupt();
}

int GetErrorCode() {
    return AskLast(&HttpObject::GetErrorCode, HTTP_OK);
}

// Resets the code in the object asked, so a second call gives HTTP_OK until another request fails.
int PopErrorCode() {
    return AskLast(&HttpObject::PopErrorCode, HTTP_OK);
}

Text GetErrorText() {
    return AskLast<Text>(&HttpObject::GetErrorText, u"");
}

Text PopErrorText() {
    return AskLast<Text>(&HttpObject::PopErrorText, u"");
}

Text GetErrorText2() {
    return AskLast<Text>(&HttpObject::GetErrorText2, u"");
}

Text GetErrorUrl() {
    return AskLast<Text>(&HttpObject::GetErrorUrl, u"");
}

Text PopErrorUrl() {
    return AskLast<Text>(&HttpObject::PopErrorUrl, u"");
}

}  // namespace tarvex::Http
