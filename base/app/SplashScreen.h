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
    void DrawLogo(int alpha) const;

    std::int64_t beginTime_ = -1;  // of the first draw
    int bkVSyncCount_, bkTargetFrameRate_;
    bool isDisposed_ = false;
};

}  // namespace tarvex
