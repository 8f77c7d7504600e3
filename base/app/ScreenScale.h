#pragma once

#include "base/types/Size.h"

#include <limits>

namespace tarvex {

/// The base viewport that the game is laid out for, the scale at which it is drawn, the resolution and the
/// orientation of the screen. Scales are in percent. UI thread.
class ScreenScale {
  public:
    ScreenScale(const ScreenScale&) = delete;
    ScreenScale& operator=(const ScreenScale&) = delete;

    Size GetViewport() const noexcept { return viewport_; }
    void SetViewport(int width, int height) noexcept { viewport_ = {width, height}; }

    /// Pixels a unit: the fixed one, unless there is none or `forceAuto` asks for what suits the screen. That
    /// is whole at native resolution.
    float GetScaleRatio(bool forceAuto = false) const;
    /// At native resolution; NaN for none.
    void SetScaleRatio(float scaleRatio) noexcept { fixedScaleRatio_ = scaleRatio; }

    /// Of the display's own resolution.
    float GetResolutionScaleRatio() const noexcept { return resolutionScaleRatio_; }
    /// Comes into force when the screen has the new size.
    void SetResolutionScaleRatio(float scaleRatio);
    /// About half the native size of the short side, in whole steps of 240 pixels.
    float GetHalfResolutionScaleRatio() const;

    /// Pixels for the application, at the present and at native resolution.
    int GetWidth() const;
    int GetHeight() const;
    int GetWidth2() const;
    int GetHeight2() const;
    /// The screen is wider than high; always so in the editor and for the desktop store.
    bool IsSide() const;

    bool IsTablet() const;
    int GetSystemBarHeight() const;

    /// 0 portrait, 1 landscape right, 2 upside down, 3 landscape left.
    int GetOrientation() const;
    /// Also takes 90, 180 and 270. Any other number lets the screen turn by itself.
    void SetOrientation(int orientation);
    bool IsAutoOrientation() const noexcept { return autoOrientation_; }
    void ResetOrientation() { SetOrientation(defaultOrientation_); }
    static constexpr bool GetRotateCheck() noexcept { return false; }
    static constexpr void SetRotateCheck(bool /*flag*/) noexcept {}

    /// A desktop window is used up to 2.5 times its height.
    static void SetScreenLimit(bool enable) noexcept { screenLimit_ = enable; }
    static bool IsScreenLimit() noexcept { return screenLimit_; }

  protected:
    ScreenScale() = default;
    ~ScreenScale() = default;

    void KeepDefaultOrientation() { defaultOrientation_ = GetOrientation(); }
    /// Applies what was asked for once the screen has the size. In each part of the frame.
    void UpdateResolution();
    /// Nothing is painted while the size changes and for 10 calls after that.
    bool IsResolutionChanging() const noexcept { return change_.pending || change_.wait > 0; }
    /// Counts one of those calls.
    void SkipPaint() noexcept { change_.wait -= change_.wait > 0; }

  private:
    Size viewport_{240, 240};
    float fixedScaleRatio_ = std::numeric_limits<float>::quiet_NaN();
    float resolutionScaleRatio_ = 100;
    struct Change {
        bool pending = false;
        Size size;
        float scaleRatio = 100;
        int wait = 0;  // calls
        long long since = 0;
    };
    Change change_;
    int defaultOrientation_ = 0;
    bool autoOrientation_ = true;

    static inline bool screenLimit_ = false;
};

}  // namespace tarvex
