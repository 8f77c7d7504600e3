#pragma once

#include "host/Device.h"

namespace tarvex {

/// The display's density and its size in the pixels that are drawn. UI thread.
class DisplayMetrics {
  public:
    static inline float Density = host::device::kDensity;  // 1 = 160 dots per inch
    static inline float ScaledDensity = Density;           // for fonts
    static inline int DensityDPI = host::device::kDpi;
    static inline float XDPI = host::device::kDpi, YDPI = host::device::kDpi;
    static int WidthPixels();
    static int HeightPixels();
    // Until it is measured the next time
    static void SetWidthPixels(int pixels) noexcept { width_ = pixels; }
    static void SetHeightPixels(int pixels) noexcept { height_ = pixels; }

    /// Measures anew: once a second, and after a change of the resolution.
    static void Update();

  private:
    static inline int width_ = -1, height_ = -1;  // -1: not measured yet
};

}  // namespace tarvex
