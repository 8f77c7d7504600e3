#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/Log.h"

#include <optional>
#include <vector>

/// Small things that all requests and replies are made of.
namespace tarvex::Wire {

/// None makes a GET; an empty one is still posted.
using Body = std::optional<ByteView>;
using Parts = std::vector<Bytes>;

bool StartsWith(ByteView bytes, std::string_view prefix);
/// What follows "OK" or the two letters of an error, and their separator.
ByteView AfterStatus(ByteView reply);
/// Into parts that each follow their length, or else one part. Throws for a length that isn't there.
Parts Cut(ByteView body, bool split);
std::optional<Bytes> Copy(const Body& body);

/// As RFC 3986 has it: letters, digits and "-._~" stay.
Text Escape(const Text& text);
/// "login" for "https://host/cgi/login.php?id=5": all of an address that may be logged.
Text ScriptName(const Text& url);
/// The application's package after its last dot.
Text ShortPackageName();
/// Random, in the usual form with hyphens.
Text MakeGuid();
/// Year, month, day, hour, minute and second, with the five texts between them.
Text FormatTime(std::int64_t millis, const std::array<Text, 5>& between);

/// None for anything but a number of that type.
template <class T>
std::optional<T> TryParse(const Text& text, int radix = 10);

/// For what runs by itself and has nobody to tell: a failure is logged, and false.
template <class Work>
bool Try(const Text& what, Work&& work) {
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        Log::Info(what, error);
        return false;
    }
}

}  // namespace tarvex::Wire
