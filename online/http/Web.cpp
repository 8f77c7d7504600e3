/*
 * Builds the addresses of the score scripts from Config and fetches them with a blocking GET. The
 * functions that return an address work without a server, while those that fetch throw
 * NoServerException before any request is made.
 */
#include "online/http/Web.h"

#include "base/port/Config.h"
#include "online/http/Http.h"
#include "online/http/Servers.h"

namespace tarvex::Web {
namespace {

Text WithVersion(const Text& script, const Text& m) {
    // Joined with "&", so the script's address needs a "?" of its own.
    return Concat(script, u"&ver=", Config::APPLI_VERSION, MakeQuery(u"&m=", m));
}

Bytes Fetch(const Text& url) {
    Servers::Require();
    return Http::Connect(url, std::nullopt, false);
}

}  // namespace

Text MakeQuery(const Text& query, const Text& param) {
    // The name goes in as it is and only the value is escaped: "&s=" and "a b" give "&s=a%20b". A
    // null value leaves out the name too.
    return param ? query + Wire::Escape(param) : Text(u"");
}

Text CgiRegistScoreURL(const Text& m, const Text& s, const Text& r) {
    return Concat(WithVersion(Config::URL_REGIST_SCORE, m), MakeQuery(u"&s=", s), MakeQuery(u"&r=", r));
}

Text CgiGetScoreURL(const Text& m) {
    return WithVersion(Config::URL_GET_SCORE, m);
}

Text CgiRankingURL(const Text& m, const Text& r, const Text& p) {
    return Concat(WithVersion(Config::URL_RANKING, m), MakeQuery(u"&r=", r), MakeQuery(u"&p=", p));
}

Bytes CgiRegistScore(const Text& m, const Text& s, const Text& r) {
    return Fetch(CgiRegistScoreURL(m, s, r));
}

Bytes CgiGetScore(const Text& m) {
    return Fetch(CgiGetScoreURL(m));
}

Bytes CgiRanking(const Text& m, const Text& r, const Text& p) {
    return Fetch(CgiRankingURL(m, r, p));
}

}  // namespace tarvex::Web
