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

}  // namespace tarvex
