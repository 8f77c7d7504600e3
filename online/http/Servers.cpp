/*
 * Guards what needs a server: without a Base address Require throws, while OpenPage only writes to
 * the log.
 */
#include "online/http/Servers.h"

#include "base/input/Canvas.h"
#include "base/port/Log.h"
#include "framework/core/NoServerException.h"

namespace tarvex {

void Servers::Require() {
    if (!Exist()) throw NoServerException();
}

void Servers::OpenPage(const Text& url) {
    if (Exist())
        Canvas::OpenBrowser(url);
    else
        Log::Info(u"no server to open a page of");
}

}  // namespace tarvex
