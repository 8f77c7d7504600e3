/*
 * Checks what Http::Connect makes of replies, failures and addresses: the OK or NG line, the
 * cutting into parts, the error kept for later, timeouts, retries and rewritten hosts. Requests
 * that reach the server run on a worker through OnWorker or Begin and End, while the test thread
 * serves it and moves the clock.
 */
#include "host/Dialogs.h"
#include "host/Web.h"
#include "online/http/Web.h"
#include "tests/online/Online.h"

namespace tarvex::framework {
namespace {

using HttpTest = Online;

/// The parts between "|", or the error with its code.
std::string Outcome(const Text& url, const Http::Options& options) {
    try {
        std::string all;
        for (const Bytes& part : Http::Connect(url, {}, options))
            all += "|" + StringOf(part);
        return all;
    } catch (const Exception& error) {
        // The code is read inside the catch, on the thread that made the request, because errors
        // are kept by thread.
        return Concat(Http::GetErrorCode(), u" ", error.Message()).ToUtf8();
    }
}

TEST_F(HttpTest, ChecksAndCutsReplies) {
    Launch();
    // With check the OK line is taken off and NG becomes an error; without it the reply comes
    // through whole, as in "|NG\n1". With split an empty part still counts, so the parts "ab" and
    // "" give "|ab|", while "OK\n" alone gives no part.
    const struct {
        std::string reply;
        bool check, split;
        const char* outcome;
    } rows[] = {
        {"OK", true, false, "|"},
        {"OK\nabc", true, false, "|abc"},
        {"OK\n", true, true, ""},
        {"OK\n" + StandIn::Part("ab") + StandIn::Part(""), true, true, "|ab|"},
        {"NG\n1", false, false, "|NG\n1"},
        {"O", true, false, "-98 response 1 bytes"},
        {"NG\n3\nno", true, false, "3 http error"},
        {"NG\n", true, false, "-98 http error"},
        {"OK\n" + StandIn::Int(-1), true, true, "-98 damaged reply"},
        {"OK\n" + StandIn::Int(INT32_MAX), true, true, "-98 "},
        {StandIn::kBreakdown, false, false, "-98 500"},
        {std::string(host::web::kMaxReply + 1, 'x'), false, false, "-98 "},
    };
    for (const auto& row : rows) {
        server_.On("a", row.reply);
        const std::string outcome = OnWorker([&] { return Outcome(Url("/a.php"), {row.check, row.split}); });
        // An expectation that starts with "-" is compared as a prefix: "-98 " accepts whatever
        // message follows the code. The others must match in full.
        EXPECT_EQ(row.outcome[0] == '-' ? outcome.substr(0, std::strlen(row.outcome)) : outcome, row.outcome);
    }
    EXPECT_EQ(server_.Last("a")["_ts"].size(), 14u);
}

TEST_F(HttpTest, AnErrorBelongsToTheThreadThatAskedAndElseToTheLast) {
    Launch();
    const auto textOf = [&](const std::string& reply) {
        server_.On("a", reply);
        // The comma runs the request for its side effect and then reads the text on the same
        // worker.
        return OnWorker([&] { return Outcome(Url("/a.php"), {true}), Http::GetErrorText(); });
    };
    // The first three characters are cut off, angle brackets turn round and the line break becomes
    // a space.
    EXPECT_EQ(textOf("<html>\n<b>"), u"ml) (b)");
    EXPECT_TRUE(textOf("NG\n").Contains(u"電波状況"));
    EXPECT_EQ(textOf("NG\n2\nback|soon"), u"back\nsoon");
    // This worker has made no request of its own, so it sees the last error, the 2 from another
    // thread.
    EXPECT_EQ(OnWorker(Http::GetErrorCode), 2);
    EXPECT_EQ(Http::PopErrorCode(), 2);
    EXPECT_EQ(Http::GetErrorCode(), 0);
}

TEST_F(HttpTest, ASlowServerTimesOutOrIsInterrupted) {
    Launch();
    const auto held = Hold("slow");
    auto first = Begin([&] { return Outcome(Url("/slow.php"), {}); });
    AwaitRequest("slow");
    Http::Interrupt();
    EXPECT_EQ(End(first), "-98 interrupted");

    auto second = Begin([&] { return Outcome(Url("/slow.php"), {}); });
    AwaitRequest("slow", 2);
    Await([&] {
        // Each round moves the host clock on by 60 seconds and gives the worker 20 ms of real
        // time, so the timeout comes quickly.
        return Pass(60), second.wait_for(std::chrono::milliseconds(20)) == std::future_status::ready;
    });
    EXPECT_EQ(End(second), "-98 timeout");
}

TEST_F(HttpTest, OnlyAFailedTransportIsOfferedForARetry) {
    Launch();
    // The request being answered is already counted, so the first gets the breakdown and the
    // second the NG. Two answers are queued, yet the NG isn't tried again.
    server_.On("a",
               [&](const auto&) { return server_.Requests("a").size() < 2 ? StandIn::kBreakdown : "NG\n5"; });
    host::dialogs::AddAnswer(0);
    host::dialogs::AddAnswer(0);
    EXPECT_EQ(OnWorker([&] { return Outcome(Url("/a.php"), {.check = true, .retry = true}); }),
              "5 http error");
    EXPECT_EQ(server_.TakeScripts(), "a a");
}

TEST_F(HttpTest, AddressesAreSecureEscapedAndNeverLoop) {
    Launch("movedHosts = old.example>new.example");
    EXPECT_EQ(Http::GetHttpsUrl(u"http://old.example/a"), u"https://new.example/a");
    EXPECT_EQ(Http::GetHttpsUrl(u"http://127.0.0.1:80/a"), u"http://127.0.0.1:80/a");
    // What stands before "@" is not the host; this address leads to far.example and must become
    // https.
    EXPECT_EQ(Http::GetHttpsUrl(u"http://localhost:1@far.example/"), u"https://localhost:1@far.example/");
    EXPECT_THROW(Http::Connect(Url("/NULLGWDOCOMO"), {}, false), port::IOException);
    EXPECT_EQ(StringOf(Web::CgiGetScore(u"1")), "OK\n0,0");
    EXPECT_EQ(server_.TakeScripts(), "");
    OnWorker([] { Web::CgiRegistScore(u"1&s=9", u"5", nullptr); });
    // Escaping keeps "&s=9" inside m; unescaped it would start a second s beside the real 5.
    EXPECT_EQ(server_.Last("regist_score")["m"], "1&s=9");
    EXPECT_EQ(server_.Last("regist_score")["s"], "5");
}

}  // namespace
}  // namespace tarvex::framework
