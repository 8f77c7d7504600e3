/*
 * Sends real requests to small servers on the loopback and checks what arrives there and what
 * comes back. The plain server runs on a thread of its own and hands each request to a function of
 * the test, while the encrypted one comes from httplib with a certificate made on the spot.
 * Requests run in the background, so the tests wait until they are done before they read the error
 * or the bytes. Redirects, size limits and requests given up halfway are covered too.
 */
#include "host/Web.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <httplib.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

/// The program calls this one in place of the library's, and so trusts the certificate that a test has made.
CURL* curl_easy_init() {
    // RTLD_NEXT finds the function that this one hides, in the library loaded after the program.
    // Looking it up by its plain name could find this one again and recurse without end.
    static const auto real = reinterpret_cast<CURL* (*)()>(dlsym(RTLD_NEXT, "curl_easy_init"));
    CURL* curl = real();
    // The file is made by the test with encryption. Plain requests do not need it, so it may be
    // missing for them.
    curl_easy_setopt(curl, CURLOPT_CAINFO, "certificate.pem");
    return curl;
}

namespace host::web {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

// Answers each request on the loopback with what `reply` makes of it.
class Server {
  public:
    using Reply = std::function<std::string(const std::string& request)>;

    // Port 0 lets the system pick a free one, which getsockname then tells. Listening starts
    // before the thread does, so a client can connect as soon as the constructor returns, even if
    // nothing has been accepted yet.
    explicit Server(Reply reply)
        : reply_(std::move(reply)), socket_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(socket_, reinterpret_cast<sockaddr*>(&address), size);
        listen(socket_, 8);
        getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
        url_ = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
        thread_ = std::thread([this] {
            // Serves one client after another. The close stands in the step of the loop, so it
            // also happens when Serve returns early.
            for (int client; (client = accept(socket_, nullptr, nullptr)) >= 0; close(client))
                Serve(client);
        });
    }
    ~Server() {
        // Makes the waiting accept fail, which ends the loop of the thread. The socket is closed
        // only after the join, so that its number cannot be given to another file while the thread
        // still uses it.
        shutdown(socket_, SHUT_RDWR);
        thread_.join();
        close(socket_);
    }

    const std::string& Url() const { return url_; }

  private:
    void Serve(int client) {
        std::string request;
        char buffer[4096];
        // TCP may deliver a request in several pieces, so it reads on until head and body are
        // complete, or leaves without a reply if the client goes away.
        while (!IsWhole(request)) {
            const ssize_t size = recv(client, buffer, sizeof buffer, 0);
            if (size <= 0) return;
            request.append(buffer, static_cast<std::size_t>(size));
        }
        const std::string reply = reply_(request);
        for (std::size_t sent = 0; sent < reply.size();) {
            // A client that gives up closes its end in the middle of a reply. With MSG_NOSIGNAL
            // that is an error of send, where otherwise SIGPIPE would end the test program. One
            // call may also send just a part.
            const ssize_t size = send(client, reply.data() + sent, reply.size() - sent, MSG_NOSIGNAL);
            if (size <= 0) return;
            sent += static_cast<std::size_t>(size);
        }
    }
    static bool IsWhole(const std::string& request) {
        const std::size_t end = request.find("\r\n\r\n");
        if (end == std::string::npos) return false;
        const std::size_t length = request.find("Content-Length: ");
        // Without the header, find gives npos, which is greater than any end, so the head alone is
        // the whole request. With an end at 60 and a length of 5, the request is whole at 60 + 4 +
        // 5 = 69 bytes. The 16 skips the name, the colon and the space.
        return length > end || request.size() >= end + 4 + std::stoul(request.substr(length + 16));
    }

    Reply reply_;
    int socket_;
    std::string url_;
    std::thread thread_;
};

std::string Reply(std::string_view status, std::string_view body, std::string_view header = "") {
    // The server answers one request per connection and says so. An additional header has to bring
    // its own line break.
    return "HTTP/1.1 " + std::string(status) + "\r\nConnection: close\r\n" + std::string(header) +
           "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + std::string(body);
}

void Wait(const WebRequest& request) {
    while (!request.IsDone())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

std::string Body(const WebRequest& request) {
    return {request.Bytes().begin(), request.Bytes().end()};
}

class WebTest : public testing::Test {
  protected:
    // Keeps curl from sending requests for the loopback through a proxy set in the environment.
    WebTest() { setenv("no_proxy", "127.0.0.1", 1); }
};

TEST_F(WebTest, SendsWhatItWasGivenAndNothingElse) {
    // Sends the request back as the body of the reply, so the test can read exactly what went over
    // the wire.
    const Server echo([](const std::string& request) { return Reply("200 OK", request); });

    const WebRequest get(echo.Url() + "path?x=1");
    Wait(get);
    EXPECT_EQ(get.Error(), "");
    EXPECT_THAT(Body(get), AllOf(HasSubstr("GET /path?x=1 HTTP/1.1\r\n"), Not(HasSubstr("Cookie")),
                                 Not(HasSubstr("User-Agent"))));

    // The zero in the middle shows that the body is sent by its length and not as a C string. For
    // the same reason the expected text is given its length of 7.
    const std::vector<std::uint8_t> bytes = {'a', 0, 'b'};
    const WebRequest post(echo.Url(), bytes);
    Wait(post);
    EXPECT_THAT(Body(post), AllOf(HasSubstr("POST / "), HasSubstr(std::string("\r\n\r\na\0b", 7)),
                                  Not(HasSubstr("Expect"))));

    // An empty body is still a POST with a length of 0, and must not turn into a GET.
    const WebRequest empty(echo.Url(), std::span<const std::uint8_t>());
    Wait(empty);
    EXPECT_THAT(Body(empty), AllOf(HasSubstr("POST / "), HasSubstr("Content-Length: 0\r\n")));

    // The space and the & inside a value are escaped, so they cannot be taken for a separator, and
    // the character is sent as its three UTF-8 bytes.
    const WebRequest form = PostForm(echo.Url(), {{"name", "a b&c"}, {"text", "日"}});
    Wait(form);
    EXPECT_THAT(Body(form), AllOf(HasSubstr("application/x-www-form-urlencoded"),
                                  HasSubstr("\r\n\r\nname=a%20b%26c&text=%E6%97%A5")));
}

TEST_F(WebTest, TellsWhatWentWrong) {
    const Server server([](const std::string& request) {
        if (request.starts_with("GET /file"))
            return Reply("302 Found", "", "Location: file:///etc/hostname\r\n");
        if (request.starts_with("GET /moved")) return Reply("302 Found", "old", "Location: /new\r\n");
        if (request.starts_with("GET /new")) return Reply("200 OK", "new");
        if (request.starts_with("GET /huge")) return Reply("200 OK", std::string(kMaxReply + 1, 'x'));
        // Head and body make 58 + 10 = 68 bytes. Cut at 65, the reply promises ten bytes and
        // delivers seven before the connection closes.
        if (request.starts_with("GET /short")) return Reply("200 OK", "1234567890").substr(0, 65);
        return Reply("404 Not Found", "gone");
    });
    const auto get = [&](std::string_view url) {
        const WebRequest request(url);
        Wait(request);
        return std::pair(request.Error(), Body(request));
    };
    // An error status is told as the error, yet the body that came with it is kept.
    EXPECT_EQ(get(server.Url() + "none"), std::pair(std::string("404 Not Found"), std::string("gone")));
    // A redirect is followed, and the body of the first reply does not mix with that of the
    // second.
    EXPECT_EQ(get(server.Url() + "moved"), std::pair(std::string(), std::string("new")));
    // A redirect to a local file, a reply one byte over the limit, a reply cut short, a local
    // file, a port where no server is expected, an unknown scheme and an empty address.
    for (const std::string& url : {server.Url() + "file", server.Url() + "huge", server.Url() + "short",
                                   std::string("file:///etc/hostname"), std::string("http://127.0.0.1:1/"),
                                   std::string("nonsense://x"), std::string()}) {
        const auto [error, body] = get(url);
        EXPECT_NE(error, "") << url;
        // Also holds for the oversized reply: what was received of it before the error is not
        // handed out.
        EXPECT_LT(body.size(), 100u) << url;
    }
    // Neither a local file nor a text that looks like a command line option may be passed on to a
    // browser.
    EXPECT_FALSE(OpenInBrowser("file:///etc/hostname"));
    EXPECT_FALSE(OpenInBrowser("--help"));
}

TEST_F(WebTest, AnEncryptedRequestStaysEncrypted) {
    ASSERT_EQ(
        std::system("openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -subj /CN=test "
                    "-addext subjectAltName=IP:127.0.0.1 -keyout key.pem -out certificate.pem 2>log"),
        0);
    httplib::SSLServer encrypted("certificate.pem", "key.pem");
    const std::string url = "https://127.0.0.1:" + std::to_string(encrypted.bind_to_any_port("127.0.0.1"));
    const Server plain([&](const std::string& request) {
        return request.starts_with("GET /up") ? Reply("302 Found", "", "Location: " + url + "/end\r\n")
                                              : Reply("200 OK", "readable by all");
    });
    const auto redirect = [](const std::string& to) {
        return [to](const httplib::Request&, httplib::Response& reply) { reply.set_redirect(to); };
    };
    encrypted.Get("/moved", redirect("/end"));
    encrypted.Get("/down", redirect(plain.Url()));
    encrypted.Get("/end", [](const httplib::Request&, httplib::Response& reply) {
        reply.set_content("secret", "text/plain");
    });
    std::thread thread([&] { encrypted.listen_after_bind(); });
    // The thread needs a moment to start. Going on earlier could also let the stop at the end come
    // before the server runs.
    while (!encrypted.is_running())
        std::this_thread::yield();

    // Redirects that stay encrypted or become so are followed to the end.
    for (const std::string& from : {url + "/moved", plain.Url() + "up"}) {
        const WebRequest request(from);
        Wait(request);
        EXPECT_EQ(request.Error(), "") << from;
        EXPECT_EQ(Body(request), "secret") << from;
    }
    // A redirect from encrypted to plain is refused, and the plain body is not returned. substr(5)
    // takes off "https", so the same address is tried with the scheme in capitals, which must not
    // get round the rule.
    for (const std::string scheme : {"https", "HTTPS"}) {
        const WebRequest request(scheme + url.substr(5) + "/down");
        Wait(request);
        EXPECT_NE(request.Error(), "");
        EXPECT_EQ(Body(request), "");
    }
    encrypted.stop();
    thread.join();
}

TEST_F(WebTest, ARequestCanBeGivenUp) {
    const Server server([](const std::string&) { return Reply("200 OK", std::string(1 << 20, 'x')); });
    // Each request is destroyed at once, possibly while its reply of a megabyte is still on the
    // way. That must neither hang nor crash.
    for (int i = 0; i < 10; i++)
        WebRequest(server.Url());
    WebRequest moved = WebRequest(server.Url());
    // Assigning over a request that is under way gives up the old one, and the new one must still
    // arrive in full after the move.
    moved = WebRequest(server.Url());
    Wait(moved);
    EXPECT_EQ(moved.Bytes().size(), std::size_t{1} << 20);
}

}  // namespace
}  // namespace host::web
