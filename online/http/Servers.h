#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <vector>

namespace tarvex {

/// Where the services are, and what is agreed with them. Set once, before any worker starts.
struct Servers {
    /// Scheme, host and port of all but the game server and the analytics; empty: there are no services.
    static inline Text Base = u"";
    /// Empty: page views aren't counted.
    static inline Text Analytics = u"";
    /// Old host names with the present ones.
    static inline std::vector<std::pair<Text, Text>> HTTP_TO_HTTPS;

    // Constants of the protocol. They are no secrets and protect nothing.
    static inline Bytes QueryKey{0x4B, 0x1D, 0x72}, TextKey{0x36, 0x6E, 0x0B, 0x59};
    static inline std::int32_t PostMark = 0x454E4421;
    static inline Text SupportSegment = u"Wq3vLm8Z";

    static bool Exist() { return !Base.IsEmpty(); }
    /// Throws NoServerException unless they do.
    static void Require();
    /// Of the maker's web site, for the browser. Nothing happens without a server.
    static void OpenPage(const Text& url);
};

}  // namespace tarvex
