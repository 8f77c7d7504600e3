#include "online/http/Servers.h"

#include "base/app/dialogs/Dialog.h"
#include "base/input/Canvas.h"
#include "framework/core/NoServerException.h"

namespace tarvex {

void Servers::Require() {
    if (!Exist()) throw NoServerException();
}

void Servers::OpenPage(const Text& url) {
    if (Exist())
        Canvas::OpenBrowser(url);
    else
        Dialog::Ask(Dialog::DIALOG_INFO, u"確認", NoServerException::kText);
}

}  // namespace tarvex
