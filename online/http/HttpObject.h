#pragma once

#include "base/port/TarvexException.h"
#include "online/http/Wire.h"

#include <atomic>

namespace tarvex {

/// The numbers in the first line of an error reply.
struct ErrorCode {
    static constexpr int ERROR_NG = 1, ERROR_MAINTENANCE = 2, ERROR_CHECK_SUM = 3, ERROR_VERSIONUP = 4;
    static constexpr int ERROR_PARAM_MISSING = 5, ERROR_PARAM_NG = 6, ERROR_USER_AGENT = 7;
    static constexpr int ERROR_WRITE_FILE = 9, ERROR_READ_FILE = 10, ERROR_MAKE_DIR = 11;
    static constexpr int ERROR_DB_CONNECT = 100, ERROR_DB_TRANSACTION = 101, ERROR_DB_COMMIT = 102;
    static constexpr int ERROR_DB_ROLLBACK = 103, ERROR_DB_QUERY = 104;
    static constexpr int ERROR_FRIEND_FULL = 200, ERROR_FRIEND_APPLY_FULL = 201;
    static constexpr int ERROR_FRIEND_ALREADY_APPLY = 202, ERROR_FRIEND_ALREADY_FRIEND = 203;
    static constexpr int ERROR_FRIEND_SEARCH_NOT_FOUND = 204, ERROR_FRIEND_FAILE_APPROBE = 205;
    static constexpr int ERROR_FRIEND_CONNECTION = 206, ERROR_GIFT_NOT_FOUND = 210;
};

/// The server has answered, but not with "OK".
class ErrorReplyException : public TarvexException {
  public:
    ErrorReplyException(int code, Text displayMessage)
        : TarvexException(u"http error", std::move(displayMessage), nullptr), Code(code) {}
    const int Code;
};

class ConnectionException : public Exception {
  public:
    using Exception::Exception;
    Text Name() const override { return u"ConnectionException"; }
    static constexpr int GetStatus() noexcept { return -1; }
};

/// Makes requests and waits for their replies, and keeps what went wrong with the last one. For one thread at
/// a time, but for Interrupt and IsConnect.
class HttpObject {
  public:
    static constexpr int HTTP_OK = 0, HTTP_NG = -98;
    static constexpr std::int64_t kTimeoutMs = 60'000;

    explicit HttpObject(bool retryEnable) : IsRetryEnable(retryEnable) {}

    /// With `check` the reply must begin with "OK"; `split` cuts its body into parts.
    Wire::Parts Connect(const Text& url, const Wire::Body& send, bool check, bool split);
    Bytes Connect(const Text& url, const Wire::Body& send, bool check) {
        return std::move(Connect(url, send, check, false).front());
    }
    void Interrupt() noexcept { interrupted_ = true; }
    bool IsConnect() const noexcept { return connecting_; }

    int GetErrorCode() const noexcept { return errorCode_; }
    /// For the player: the server's words, else advice.
    Text GetErrorText() const;
    /// The whole error reply.
    const Text& GetErrorText2() const noexcept { return errorTextOrg_; }
    const Text& GetErrorUrl() const noexcept { return errorUrl_; }
    int PopErrorCode() noexcept { return std::exchange(errorCode_, HTTP_OK); }
    Text PopErrorText();
    Text PopErrorUrl() noexcept { return std::exchange(errorUrl_, nullptr); }

    static Text GetTimeStampParam();
    /// Secure, unless it leads to this machine.
    static Text GetHttpsUrl(const Text& url);

    /// When the transport fails, the player is asked whether to try again.
    bool IsRetryEnable;
    /// A body ends with the mark that the maker's servers expect.
    bool UsePostMark = true;

  private:
    Wire::Parts Attempt(Text url, const Wire::Body& send, bool check, bool split);
    Bytes Transfer(const Text& url, const Wire::Body& send);
    [[noreturn]] void FailByReply(ByteView reply);

    Text errorUrl_, errorText_, errorTextOrg_;
    int errorCode_ = HTTP_OK;
    bool askRetry_ = false;
    std::atomic<bool> interrupted_ = false, connecting_ = false;
};

/// Tells the player of a trouble with the network, and asks whether to try again, where dialogs can wait.
bool AskRetry(const Text& japanese, const Text& english);

}  // namespace tarvex
