#pragma once

#include "base/port/Core.h"

namespace tarvex::framework {

/// What was being done, for the report of a crash in this frame.
class ErrorInfo {
  public:
    static void AddErrorInfo(const Text& s) {
        errorExtention_ = errorExtention_.IsEmpty() ? s : Concat(errorExtention_, u"\n", s);
    }
    static void ClearErrorInfo() { errorExtention_ = u""; }

  protected:
    static inline Text errorExtention_;
};

}  // namespace tarvex::framework
