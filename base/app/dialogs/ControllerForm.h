#pragma once

#include "base/app/dialogs/LibraryFormBase.h"

namespace tarvex {

/// Explains the cursor that a game controller moves.
/// Nothing in this game uses it.
class ControllerForm : public LibraryFormBase {
  public:
    ControllerForm() : LibraryFormBase(FORMID_CONTROLLER) {}

    /// Shows it, once in a run.
    static void Start();

    Text ClassName() const override { return u"ControllerForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

  protected:
    bool OnTouchEvent(TouchEvent& e) override;

  private:
    static constexpr int FRAME_MAX = 24;
    static inline bool disp = false;

    int frame_ = 0;
};

}  // namespace tarvex
