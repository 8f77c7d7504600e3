/*
 * Runs an HTTP server on a loopback port within the test process and answers by script name. The
 * handlers set up in the constructor pass a request through ReadRequest, which unscrambles the
 * query and checks the digests, and then to Handle, which records it and runs the answer given by
 * On. The server's threads and the test share the answers and the recorded requests, so both are
 * reached under lock_.
 */
#include "tests/online/StandIn.h"

#include "base/port/strings/Encoding.h"
#include "online/http/Servers.h"

#include <httplib.h>

#include <filesystem>

namespace support {
namespace {

std::string DigestOf(const std::string& bytes) {
    return tarvex::MD5::GetValue(tarvex::Bytes(bytes.begin(), bytes.end())).ToUtf8();
}

/// False for one that a real server would refuse.
bool ReadRequest(const httplib::Request& sent, StandIn::Request& request) {
    // The script is the file's name without its extension: "/cgi/login.php" gives "login".
    request = {sent.path, std::filesystem::path(sent.path).stem(), {}, sent.body, sent.method == "POST"};
    httplib::Params pairs;
    httplib::detail::parse_query_text(sent.target.substr(sent.target.find('?') + 1), pairs);
    request.query.insert(pairs.begin(), pairs.end());
    // The mark is the last four bytes. It is cut off before the digest "_3" is compared, since
    // that covers the body alone.
    const bool isMarked = request.body.ends_with(StandIn::Int(tarvex::Servers::PostMark));
    if (isMarked) request.body.resize(request.body.size() - 4);
    // Without "_1" the plain query is all there is, and no digest is compared.
    if (!request.query.contains("_1")) return true;

    const tarvex::Bytes scrambled = tarvex::Base64::Decode(tarvex::Text::FromUtf8(request["_1"])).value();
    std::string plain;
    // The key's three bytes repeat: byte 4 is combined with key byte 1.
    for (std::size_t i = 0; i < scrambled.size(); i++)
        plain += static_cast<char>(scrambled[i] ^ tarvex::Servers::QueryKey[i % 3]);
    pairs.clear();
    httplib::detail::parse_query_text(plain, pairs);
    for (const auto& [name, value] : pairs)
        request.query[name] = value;
    // "_2" is the digest of "_1" as it was sent, still in Base64, not of the unscrambled pairs.
    return request["_2"] == DigestOf(request["_1"]) &&
           (!request.isPost || (isMarked && request["_3"] == DigestOf(request.body)));
}

}  // namespace

StandIn::StandIn() : server_(std::make_unique<httplib::Server>()) {
    On("login", [this](const Request& request) {
        // Handle has let go of lock_ before it runs an answer; if it still held it, this would
        // deadlock.
        const std::lock_guard lock(lock_);
        // Players without an id get 7001, 7002 and so on.
        const std::string user =
            request["userid"].empty() ? std::to_string(7001 + players_++) : request["userid"];
        return "OK\n100\n1700000000000\n" + user + "\n9" + user + "\n3\n\n12,0xFFFFFFFF,word";
    });
    const auto respond = [this](const httplib::Request& sent, const std::string* body,
                                httplib::Response& response) {
        httplib::Request whole = sent;
        if (body) whole.body = *body;
        Request request;
        const std::string reply = ReadRequest(whole, request) ? Handle(request) : "NG\n3\nchecksum";
        response.status = reply == kBreakdown ? 500 : 200;
        response.set_content(reply, "application/octet-stream");
    };
    server_->Get(".*",
                 [=](const httplib::Request& sent, httplib::Response& to) { respond(sent, nullptr, to); });
    server_->Post(
        ".*", [=](const httplib::Request& sent, httplib::Response& to, const httplib::ContentReader& read) {
            std::string body;
            read([&](const char* data, std::size_t size) { return body.append(data, size), true; });
            respond(sent, &body, to);
        });
    server_->set_keep_alive_max_count(1);
    // Bound before the thread starts, so port_ is settled by the time Url() can be called.
    port_ = server_->bind_to_any_port("127.0.0.1");
    thread_ = std::thread([this] { server_->listen_after_bind(); });
    while (!server_->is_running())
        std::this_thread::yield();
}

StandIn::~StandIn() {
    server_->stop();
    thread_.join();
}

void StandIn::On(const std::string& script, Answer answer) {
    const std::lock_guard lock(lock_);
    answers_[script] = std::move(answer);
}

std::string StandIn::Handle(const Request& request) {
    std::unique_lock lock(lock_);
    requests_.push_back(request);
    // A script without an answer gets an empty entry here, which leads to the plain "OK\n". The
    // copy lets the answer run unlocked, so it may itself call On or Requests.
    const Answer answer = answers_[request.script];
    lock.unlock();
    return answer ? answer(request) : "OK\n";
}

std::vector<StandIn::Request> StandIn::Requests(const std::string& script) const {
    const std::lock_guard lock(lock_);
    std::vector<Request> found = requests_;
    std::erase_if(found, [&](const Request& request) { return !script.empty() && request.script != script; });
    return found;
}

StandIn::Request StandIn::Last(const std::string& script) const {
    const std::vector<Request> all = Requests(script);
    return all.empty() ? Request() : all.back();
}

std::string StandIn::TakeScripts() {
    const std::lock_guard lock(lock_);
    std::string scripts;
    // taken_ is the index of the first request not yet reported. After "login" and "save" this
    // gives "login save", and the next call gives an empty string.
    for (; taken_ < requests_.size(); taken_++)
        scripts += (scripts.empty() ? "" : " ") + requests_[taken_].script;
    return scripts;
}

// Highest byte first, always four bytes, zeros included: 258 becomes 0, 0, 1, 2.
std::string StandIn::Int(int value) {
    return {static_cast<char>(value >> 24), static_cast<char>(value >> 16), static_cast<char>(value >> 8),
            static_cast<char>(value)};
}

}  // namespace support
