/*
 * Carries out web requests in the background with libcurl and hands addresses and folders to the
 * desktop. A WebRequest and the single Worker thread share a Transfer: the constructor fills and
 * queues it, the thread runs it through curl's multi interface, and setting `isDone` passes the
 * results back. Giving up travels the other way, through `isGivenUp`, which curl's progress
 * callback reads. The lock guards just the queue of added transfers; the table of running ones
 * belongs to the thread until it has been joined.
 */
#include "host/Web.h"

#include "host/Clock.h"
#include "host/Log.h"

#include <SDL_misc.h>
#include <curl/curl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <atomic>
#include <filesystem>
#include <mutex>
#include <thread>

namespace host::web {

// Both sides hold it by shared_ptr, so either may let go first: a request can be destroyed while
// curl still writes into `reply`.
struct Transfer {
    std::string url;
    std::optional<std::vector<std::uint8_t>> body;
    std::atomic<bool> isGivenUp = false;

    // The worker's until `isDone`, after that the requester's.
    std::string status;  // "404 Not Found"
    std::string error;
    std::vector<std::uint8_t> reply;
    // Set last. The atomic store makes the plain fields above visible to a thread that reads true
    // here.
    std::atomic<bool> isDone = false;
};

namespace {

constexpr char kProtocols[] = "http,https";

// Carries out every request, on one thread that starts with the first of them.
class Worker {
  public:
    static Worker& GetInstance() {
        static Worker worker;
        return worker;
    }

    void Add(std::shared_ptr<Transfer> transfer) {
        {
            const std::lock_guard lock(lock_);
            added_.push_back(std::move(transfer));
        }
        // Ends the wait in Run. If the thread isn't waiting yet, curl keeps the wakeup for the
        // next poll, so a transfer added just after StartAdded doesn't wait out the second.
        curl_multi_wakeup(multi_);
    }

  private:
    struct Running {
        std::shared_ptr<Transfer> transfer;
        // Curl doesn't copy the list, so it is kept here until End frees it.
        curl_slist* headers;
    };

    Worker() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi_ = curl_multi_init();
        // Started last, since Run uses `multi_` from its first step.
        thread_ = std::jthread([this](std::stop_token stop) { Run(stop); });
    }
    ~Worker() {
        thread_.request_stop();
        curl_multi_wakeup(multi_);
        // Until the join, `running_` and the curl handles are the thread's. Transfers ended below
        // never get `isDone`.
        thread_.join();
        while (!running_.empty())
            End(running_.begin()->first);
        curl_multi_cleanup(multi_);
    }

    void Run(const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            StartAdded();
            int count = 0;
            curl_multi_perform(multi_, &count);
            // Finish removes the handle, which invalidates the message, so the handle and result
            // are passed as values.
            while (const CURLMsg* message = curl_multi_info_read(multi_, &count))
                if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
            curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
        }
    }

    void StartAdded() {
        std::vector<std::shared_ptr<Transfer>> added;
        {
            const std::lock_guard lock(lock_);
            // Taken out in one step, so that Start runs without the lock and callers of Add aren't
            // held up.
            added.swap(added_);
        }
        for (std::shared_ptr<Transfer>& transfer : added)
            Start(std::move(transfer));
    }

    void Start(std::shared_ptr<Transfer> transfer) {
        CURL* curl = curl_easy_init();
        curl_easy_setopt(curl, CURLOPT_URL, transfer->url.c_str());
        curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, kProtocols);
        // What was asked for under encryption isn't carried on without it.
        const bool isPlain = strncasecmp(transfer->url.c_str(), "http://", 7) == 0;
        // The comparison ignores case. An address without a scheme doesn't count as plain, so its
        // redirects must lead to https.
        curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, isPlain ? kProtocols : "https");
        curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 10L);
        // Without this curl may use signals for its timeouts, which doesn't go with several
        // threads.
        curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, 30L);
        // A server that says nothing for a minute never will.
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, 60L);
        curl_slist* headers = nullptr;
        if (transfer->body) {
            curl_easy_setopt(curl, CURLOPT_POST, 1L);
            curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE,
                             static_cast<curl_off_t>(transfer->body->size()));
            // Curl keeps the pointer and copies nothing, so the body must stay unchanged until
            // End.
            curl_easy_setopt(curl, CURLOPT_POSTFIELDS, reinterpret_cast<const char*>(transfer->body->data()));
            headers = curl_slist_append(headers, "Expect:");  // the body goes out at once
            curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
        }
        curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, &OnHeader);
        curl_easy_setopt(curl, CURLOPT_HEADERDATA, transfer.get());
        curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &OnReply);
        curl_easy_setopt(curl, CURLOPT_WRITEDATA, transfer.get());
        curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, &OnProgress);
        curl_easy_setopt(curl, CURLOPT_XFERINFODATA, transfer.get());
        curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
        // The callbacks were given the raw pointer before this move; from here on the entry keeps
        // the transfer alive.
        running_[curl] = {std::move(transfer), headers};
        curl_multi_add_handle(multi_, curl);
    }

    void Finish(CURL* curl, CURLcode result) {
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        // A copy, because End erases the entry and `isDone` is still to be set after it.
        const std::shared_ptr<Transfer> transfer = running_[curl].transfer;
        if (result != CURLE_OK) {
            // A text set by OnReply says more than curl's write error, so it stays.
            if (transfer->error.empty()) transfer->error = curl_easy_strerror(result);
        } else if (status >= 400) {
            transfer->error = transfer->status;
        }
        End(curl);
        transfer->isDone = true;
    }

    void End(CURL* curl) {
        curl_multi_remove_handle(multi_, curl);
        curl_easy_cleanup(curl);
        curl_slist_free_all(running_[curl].headers);
        running_.erase(curl);
    }

    // Gets one header line a call. "HTTP/1.1 404 Not Found" with its line end has its first space
    // at 8, so 9 characters go and "404 Not Found" remains. Without a space the whole line goes
    // and the status is empty.
    static std::size_t OnHeader(const char* data, std::size_t, std::size_t size, Transfer* transfer) {
        std::string_view line(data, size);
        if (line.starts_with("HTTP/")) {
            transfer->reply.clear();  // of the redirect before
            line.remove_prefix(std::min(line.find(' '), line.size() - 1) + 1);
            transfer->status = line.substr(0, line.find_last_not_of(" \r\n") + 1);
        }
        return size;
    }

    static std::size_t OnReply(const char* data, std::size_t, std::size_t size, Transfer* transfer) {
        if (transfer->reply.size() + size > kMaxReply) {
            transfer->reply.clear();
            transfer->error = "The reply is too large";
            // Taking fewer bytes than offered makes curl end the transfer with an error, which
            // leads to Finish.
            return 0;
        }
        transfer->reply.insert(transfer->reply.end(), data, data + size);
        return size;
    }

    static int OnProgress(const Transfer* transfer, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
        // Nonzero makes curl abort the transfer.
        return transfer->isGivenUp;
    }

    std::mutex lock_;
    std::vector<std::shared_ptr<Transfer>> added_;
    CURLM* multi_;
    std::map<CURL*, Running> running_;  // the thread's
    std::jthread thread_;
};

// Percent-encodes byte by byte: "&" is 38, 2 * 16 + 6, and becomes "%26"; a space becomes "%20",
// not "+". The unsigned byte keeps the table index from going negative, and the test of `c` is
// there because strchr also finds the terminating zero.
std::string Escape(std::string_view text) {
    constexpr char kDigits[] = "0123456789ABCDEF";
    std::string out;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if ((c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
            (c && strchr("-._~", c)))
            out += c;
        else
            out += {'%', kDigits[byte / 16], kDigits[byte % 16]};
    }
    return out;
}

}  // namespace

WebRequest::WebRequest(std::string_view url, std::optional<std::span<const std::uint8_t>> body)
    : transfer_(std::make_shared<Transfer>()) {
    transfer_->url = url;
    if (body) transfer_->body.emplace(body->begin(), body->end());
    // Last, as the worker may read the transfer from here on. The body was copied, so the caller's
    // bytes needn't outlive the constructor.
    Worker::GetInstance().Add(transfer_);
}

WebRequest::~WebRequest() {
    // Doesn't wait for the worker, which drops its own reference later. A request that was moved
    // from has no transfer.
    if (transfer_) transfer_->isGivenUp = true;
}

WebRequest::WebRequest(WebRequest&&) noexcept = default;

WebRequest& WebRequest::operator=(WebRequest&& other) noexcept {
    // The former transfer isn't given up here but when `other` is destroyed.
    std::swap(transfer_, other.transfer_);
    return *this;
}

bool WebRequest::IsDone() const {
    // Needs a transfer, so it must not be called on a request that was moved from.
    return transfer_->isDone;
}

std::string WebRequest::Error() const {
    return IsDone() ? transfer_->error : std::string();
}

const std::vector<std::uint8_t>& WebRequest::Bytes() const {
    static const std::vector<std::uint8_t> none;
    return IsDone() ? transfer_->reply : none;
}

// {"a", "1 2"} and {"b", "&"} give "a=1%202&b=%26". Without fields it is still a POST, with an
// empty body.
WebRequest PostForm(std::string_view url, const Fields& fields) {
    std::string body;
    for (const auto& [name, value] : fields)
        body += (body.empty() ? "" : "&") + Escape(name) + "=" + Escape(value);
    return WebRequest(url, std::span(reinterpret_cast<const std::uint8_t*>(body.data()), body.size()));
}

bool IsReachable() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return false;
    bool isReachable = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next) {
        constexpr unsigned kUp = IFF_UP | IFF_RUNNING;
        // An interface may have no address at all. IPv6 link-local addresses don't count below,
        // since an interface gives itself one without a network behind it.
        if (!one->ifa_addr || (one->ifa_flags & kUp) != kUp || (one->ifa_flags & IFF_LOOPBACK)) continue;
        const auto* v6 = reinterpret_cast<const sockaddr_in6*>(one->ifa_addr);
        if (one->ifa_addr->sa_family == AF_INET ||
            (one->ifa_addr->sa_family == AF_INET6 && !IN6_IS_ADDR_LINKLOCAL(&v6->sin6_addr)))
            isReachable = true;
    }
    freeifaddrs(all);
    return isReachable;
}

bool OpenInBrowser(std::string_view url) {
    constexpr std::string_view kSchemes[] = {"http://", "https://", "mailto:"};
    // The size test keeps strncasecmp within the view and refuses a bare scheme with nothing after
    // it.
    const bool isAllowed =
        std::any_of(std::begin(kSchemes), std::end(kSchemes), [&](std::string_view scheme) {
            return url.size() > scheme.size() && strncasecmp(url.data(), scheme.data(), scheme.size()) == 0;
        });
    if (!isAllowed) return false;
    // A query may hold the key of an account. In a headless run the log stands for the browser.
    log::Line("Browser: " + std::string(clock::IsVirtual() ? url : url.substr(0, url.find('?'))));
    return clock::IsVirtual() ||
           SDL_OpenURL(std::string(url).c_str()) == 0;  // nobody looks at a headless run
}

bool OpenFolder(std::string_view path) {
    std::error_code error;
    // Fails for a missing path and resolves links, so the desktop gets an absolute path to an
    // existing directory.
    const std::filesystem::path folder = std::filesystem::canonical(path, error);
    if (error || !std::filesystem::is_directory(folder, error)) return false;
    log::Line("Folder: " + folder.string());
    return clock::IsVirtual() || SDL_OpenURL(folder.c_str()) == 0;
}

}  // namespace host::web
