#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace httplib {
class Server;
}

namespace support {

/// The maker's services on a port of this machine, as far as a client can tell. It refuses a request whose
/// digests or end mark are wrong. A script answers "OK" and nothing more, unless it is told otherwise.
class StandIn {
  public:
    struct Request {
        std::string path, script;                  // "/android/gm25/cgi/login.php", "login"
        std::map<std::string, std::string> query;  // unscrambled
        std::string body;                          // without the end mark
        bool isPost = false;

        std::string operator[](const std::string& name) const {
            return query.contains(name) ? query.at(name) : "";
        }
    };
    using Answer = std::function<std::string(const Request&)>;
    /// As an answer: the status 500.
    static constexpr const char* kBreakdown = "breakdown";

    StandIn();
    ~StandIn();

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(port_); }
    /// Runs on a thread of the server.
    void On(const std::string& script, Answer answer);
    void On(const std::string& script, const std::string& reply) {
        On(script, [reply](const Request&) { return reply; });
    }

    /// Those of a script, or all.
    std::vector<Request> Requests(const std::string& script = "") const;
    Request Last(const std::string& script) const;
    /// The scripts that were asked since the last time, between blanks.
    std::string TakeScripts();

    static std::string Int(int value);
    /// After its length.
    static std::string Part(const std::string& bytes) { return Int(static_cast<int>(bytes.size())) + bytes; }

  private:
    std::string Handle(const Request& request);

    std::unique_ptr<httplib::Server> server_;
    int port_ = 0;
    std::thread thread_;
    mutable std::mutex lock_;
    std::map<std::string, Answer> answers_;
    std::vector<Request> requests_;
    std::size_t taken_ = 0;
    int players_ = 0;
};

}  // namespace support
