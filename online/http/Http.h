#pragma once

#include "online/http/HttpObject.h"

/// Requests for workers that have no HttpObject of their own. They block.
namespace tarvex::Http {

inline constexpr int HTTP_OK = HttpObject::HTTP_OK, HTTP_NG = HttpObject::HTTP_NG;

/// Every request offers the retry dialog.
inline std::atomic<bool> IsRetryEnable = false;

struct Options {
    bool check = false;  // the reply must begin with "OK"
    bool split = false;
    bool retry = IsRetryEnable;
    bool postMark = true;
};

Wire::Parts Connect(const Text& url, const Wire::Body& send, const Options& options);
inline Wire::Parts Connect(const Text& url, const Wire::Body& send, bool check, bool split) {
    return Connect(url, send, Options{.check = check, .split = split});
}
inline Bytes Connect(const Text& url, const Wire::Body& send, std::same_as<bool> auto check) {
    return std::move(Connect(url, send, check, false).front());
}

/// Ends all that are under way. From any thread.
void Interrupt();

// Of this thread's last request, and for a thread that has made none of the last one that ended. 0 or ""
// before any.
int GetErrorCode();
int PopErrorCode();
Text GetErrorText();
Text PopErrorText();
Text GetErrorText2();
Text GetErrorUrl();
Text PopErrorUrl();

inline Text GetHttpsUrl(const Text& url) {
    return HttpObject::GetHttpsUrl(url);
}

}  // namespace tarvex::Http
