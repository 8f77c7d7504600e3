#pragma once

#include "framework/core/FormEngine.h"

namespace tarvex::framework {

/// Turns what opened notifications brought into gifts, and shows gifts when the game may be interrupted.
class TfGameFormEngine : public FormEngine {
  public:
    virtual bool IsEventExecutable() const { return true; }

    void PostUpdate() override;
};

}  // namespace tarvex::framework
