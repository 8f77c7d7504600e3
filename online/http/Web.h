#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

/// The scripts for scores, asked directly: with a plain query and without a login. The requests block, and
/// give the reply as it is.
/// Nothing in this game uses it.
namespace tarvex::Web {

/// "&m=" and the value; nothing for a null one.
Text MakeQuery(const Text& query, const Text& param);

Text CgiRegistScoreURL(const Text& m, const Text& s, const Text& r);
Text CgiGetScoreURL(const Text& m);
Text CgiRankingURL(const Text& m, const Text& r, const Text& p);

Bytes CgiRegistScore(const Text& m, const Text& s, const Text& r);
Bytes CgiGetScore(const Text& m);
Bytes CgiRanking(const Text& m, const Text& r, const Text& p);

}  // namespace tarvex::Web
