#pragma once

#include "base/port/TarvexException.h"

namespace tarvex {

/// The player has asked for something that needs a server, and none is configured. Trying again won't help.
class NoServerException : public TarvexException {
  public:
    static constexpr Text kText = u"サーバーが設定されていないため\nこの機能は使えません。";

    NoServerException() : TarvexException(u"no server", kText, nullptr) {}
    Text Name() const override { return u"NoServerException"; }
};

}  // namespace tarvex
