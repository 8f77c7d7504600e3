/*
 * Takes replies apart and makes the texts that requests are built from. For a checked reply the
 * caller tests the status with StartsWith, skips it with AfterStatus and hands the rest to Cut.
 * The functions keep nothing between calls.
 */
#include "online/http/Wire.h"

#include "base/app/LaunchFacts.h"
#include "base/io/StreamUtil.h"
#include "base/port/InputStream.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/port/time/JCalendar.h"

#include <random>

namespace tarvex::Wire {

bool StartsWith(ByteView bytes, std::string_view prefix) {
    return std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()).starts_with(prefix);
}

ByteView AfterStatus(ByteView reply) {
    // "OK\nabc" leaves "abc". A reply of just "OK" leaves an empty view, where a fixed 3 would
    // reach past its end.
    return reply.subspan(std::min<std::size_t>(reply.size(), 3));
}

Parts Cut(ByteView body, bool split) {
    // One part even for an empty body, so a caller without split may take front(). With split an
    // empty body gives no parts.
    if (!split) return {Bytes(body.begin(), body.end())};
    // An empty part costs six times its bytes, so a hostile reply mustn't be made of nothing else.
    constexpr std::size_t kMostParts = 1 << 20;
    Parts parts;
    for (InputStream stream(body); stream.Available() > 0;) {
        const int length = StreamUtil::ReadInt(stream);
        // A negative length is refused before Take sees it. The count is tested before the part is
        // added, so exactly 1,048,576 parts still pass.
        if (length < 0 || parts.size() == kMostParts) throw port::IOException(u"damaged reply");
        const ByteView part = stream.Take(length);
        parts.emplace_back(part.begin(), part.end());
    }
    return parts;
}

// The view doesn't own its bytes, so a copy is needed to outlast the caller's buffer. None stays
// distinct from empty.
std::optional<Bytes> Copy(const Body& body) {
    if (!body) return std::nullopt;
    return Bytes(body->begin(), body->end());
}

Text Escape(const Text& text) {
    constexpr std::u16string_view kDigits = u"0123456789ABCDEF";
    TextBuilder escaped;
    // Goes by UTF-8 bytes, so "é" becomes "%C3%A9". The byte is unsigned because a negative one
    // would index outside kDigits.
    for (const unsigned char byte : text.ToUtf8()) {
        if ((byte < 128 && std::isalnum(byte)) || std::string_view("-._~").find(byte) != std::string::npos)
            escaped.Add(static_cast<char16_t>(byte));
        else
            escaped.Add(u'%').Add(kDigits[byte >> 4]).Add(kDigits[byte & 15]);
    }
    return escaped.Build();
}

Text ScriptName(const Text& url) {
    // The query goes first, so that its slashes and dots don't count.
    std::u16string_view name = url.View().substr(0, url.View().find_first_of(u"?&"));
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole name stays.
    name.remove_prefix(name.rfind(u'/') + 1);
    return Text(name.substr(0, name.rfind(u'.')));
}

Text ShortPackageName() {
    const Text package = LaunchFacts::GetPackageName();
    return package.Substring(package.LastIndexOf(u'.') + 1);
}

Text MakeGuid() {
    std::random_device source;  // not the run's seed: two installations must never share one
    std::u16string guid = u"xxxxxxxx-xxxx-4xxx-axxx-xxxxxxxxxxxx";
    for (char16_t& digit : guid) {
        // Only the x are replaced; the fixed 4 and a mark a random UUID of version 4.
        if (digit == u'x') digit = u"0123456789abcdef"[source() % 16];
    }
    return Text(guid);
}

Text FormatTime(std::int64_t millis, const std::array<Text, 5>& between) {
    // In the device's time zone, so the same moment gives different texts in different zones.
    const JCalendar time(millis, JTimeZone::GetDefault());
    // Months count from 0 here, so January needs the + 1 to come out as "01".
    const int fields[] = {time.Get(JCalendar::MONTH) + 1, time.Get(JCalendar::DAY_OF_MONTH),
                          time.Get(JCalendar::HOUR_OF_DAY), time.Get(JCalendar::MINUTE),
                          time.Get(JCalendar::SECOND)};
    TextBuilder text;
    text.Add(time.Get(JCalendar::YEAR));
    for (std::size_t i = 0; i < between.size(); i++)
        text.Add(between[i]).Add(StringUtil::Format(fields[i], 2, u'0'));
    return text.Build();
}

template <class T>
std::optional<T> TryParse(const Text& text, int radix) {
    try {
        return Parse<T>(text, radix);
    } catch (const Exception&) {
        return std::nullopt;
    }
}
// The template's body is in this source, so a further type needs its own line here, or its callers
// won't link.
template std::optional<std::int32_t> TryParse(const Text&, int);
template std::optional<std::int64_t> TryParse(const Text&, int);

}  // namespace tarvex::Wire
