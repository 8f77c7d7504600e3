/*
 * Gives errors of the user interface a type of their own, with Exception's constructors and one
 * status, -1, for all of them.
 */
#pragma once

#include "base/port/Core.h"

namespace tarvex {

/// An error of the user interface.
class UIException : public Exception {
  public:
    static constexpr int UNDEFINED = 0, ILLEGAL_STATE = 1, NO_RESOURCES = 2, BUSY_RESOURCE = 3;
    static constexpr int UNSUPPORTED_FORMAT = 4;

    using Exception::Exception;
    Text Name() const override { return u"UIException"; }
    static constexpr int GetStatus() noexcept { return -1; }
};

}  // namespace tarvex
