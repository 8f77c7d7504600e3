#pragma once

#include "base/port/Core.h"

#include <atomic>

namespace tarvex {

class Graphics;
class PlatformObject;

struct AdSize {
    static constexpr int BANNER = 0, FULL_BANNER = 1, LEADERBOARD = 2, MEDIUM_RECTANGLE = 3;
    static constexpr int SMART_BANNER = 4, WIDE_SKYSCRAPER = 5, SAFEAREA_BANNER = 6;
};

/// The one banner, which the canvas makes while Config::ADMOB_ENABLE is on.
class AdMobView {
  public:
    static void Start();
    static bool IsStart();
    static bool IsLoad();
    static void Dispose();
    /// In the pixels that are drawn; also while there is none.
    static int GetAdHeight();
    /// The canvas makes it anew there.
    static void SetAdmobPosition(int pos);

  private:
    static inline int adHeight_ = -1;
};

/// An advert over the whole screen.
class InterstitialAd {
  public:
    enum class State { None = -1, Load, Loaded, Show, Close, Error = 10 };
    static constexpr int COUNTDOWN_MILISECOND = 4000;

    InterstitialAd() { isEnabledCountDown_ = true; }

    /// One, or one for each language: "@ja one @en another".
    void SetAdUnitId(const Text& adUnitId);
    /// False when the platform has no adverts.
    bool Load();
    State GetState() const;
    bool IsLoaded() const;
    /// Waits until it has loaded, counts down, and waits until it is closed. On a worker.
    void Show();
    void Dispose() { object_ = nullptr; }

    static void DisableShowLoading() { showLoading_ = false; }
    static void SetEnabledCountDown(bool enabled) { isEnabledCountDown_ = enabled; }
    /// The countdown or the notice that it loads, over all forms.
    static void DrawLoading(Graphics& g);

  private:
    Text adUnitId_;
    Ref<PlatformObject> object_;
    static inline std::atomic<bool> showLoading_ = false, showCountDown_ = false, isEnabledCountDown_ = false;
    static inline std::atomic<std::int64_t> showCountBegin_ = 0;
};

}  // namespace tarvex
