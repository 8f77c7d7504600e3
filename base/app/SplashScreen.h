#pragma once

#include <cstdint>

namespace tarvex {

/// The maker's logo, which desktop-store builds show for three seconds before any form.
class SplashScreen {
  public:
    SplashScreen();

    void Draw();
    bool IsDisposed() const noexcept { return isDisposed_; }

  private:
    std::int64_t beginTime_ = 0;
    int bkVSyncCount_, bkTargetFrameRate_;
    bool isDisposed_ = false;
};

}  // namespace tarvex
