/*
 * Builds what a player is told about an error: translated advice for a refused permission, and a
 * choice of text for errors in general.
 */
#include "base/port/TarvexException.h"

#include "base/port/strings/Localisation.h"

namespace tarvex {
namespace {

Text Advice(NotPermitException::PermissionType type) {
    if (type == NotPermitException::PermissionType::Storage)
        return u"権限：ストレージを許可して起動し直してください。<br>※ゲームの保存に必要となります。";
    return u"アプリの設定画面から「アプリの権限」をすべてオンにして再起動して下さい。";
}

}  // namespace

NotPermitException::NotPermitException(PermissionType type, const Text& message, std::exception_ptr inner)
    : NotPermitException(type, message, Concat(GetLocalisation().LT(Advice(type), nullptr), u"<br>", message),
                         std::move(inner)) {}

Text ReasonOf(const std::exception& error) {
    const auto* known = dynamic_cast<const Exception*>(&error);
    const auto* told = dynamic_cast<const TarvexException*>(&error);
    // What it advises is meant for phones.
    if (told && !dynamic_cast<const NotPermitException*>(&error)) return told->DisplayMessage();
    // A NotPermitException gets here as well and gives its technical message without the advice;
    // what isn't an Exception of ours is described instead.
    return known ? known->Message() : port::Describe(error);
}

}  // namespace tarvex
